#pragma once
// What keeps a long game quick and small.
#include <string_view>

namespace engine {

// Lets go of a template that nobody will copy soon, with its file. Whoever asks for it again has it read anew.
void forgetTemplate(std::string_view path);
// In play another thread does `work` ahead of the first who needs it. What goes wrong is found again by that one.
void workAhead(void (*work)());

}  // namespace engine
