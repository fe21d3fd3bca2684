// What the developer must mend while the game goes on.
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <csignal>
#include <cstdio>
#include <mutex>
#include <set>

#include "engine/loop.h"
#include "engine/texts.h"
#include "engine/world_state.h"

namespace engine {
namespace {

// Counts repeated faults too, though their message is printed once.
int faults = 0;

// The set is deliberately left allocated, so it can still be used while static objects are
// destroyed at exit.
bool isNew(const std::string& text) {
  static std::mutex mutex;
  static auto& said = *new std::set<std::string>;
  const std::lock_guard lock(mutex);
  return said.insert(text).second;
}

// The offset counts from where the module was loaded, so it stays the same from run to run.
// Functions without an exported symbol have no name here.
std::string describe(void* address) {
  Dl_info info{};
  dladdr(address, &info);
  const auto offset = static_cast<char*>(address) - static_cast<char*>(info.dli_fbase);
  char place[32];
  std::snprintf(place, sizeof place, " at 0x%tx", offset);
  return (info.dli_sname ? readableName(info.dli_sname) : "a local function") + place;
}

// The nearest caller that is not one of the engine's accessors.
std::string culpritFunction() {
  void* frames[10];
  const int count = backtrace(frames, std::size(frames));
  bool past = false;
  for (int i = 0; i < count; ++i) {
    std::string name = describe(frames[i]);
    // Looks just at the part before the parameters, so an accessor's type among a function's
    // arguments doesn't count.
    const auto is = [&](const char* part) { return name.substr(0, name.find('(')).find(part) != name.npos; };
    if (past && !is("engine::Ref<") && !is("engine::Object::")) return name;
    // Set after the test above, so that readNone itself isn't named as the culprit.
    past |= is("engine::readNone");
  }
  return "an unknown place";
}

}  // namespace

// The demangler allocates with malloc, hence the free; a name it can't read gives null and is used
// as it stands.
std::string readableName(const char* mangled) {
  char* plain = abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr);
  std::string name = plain ? plain : mangled;
  std::free(plain);
  return name;
}

void readNone(const std::type_info& wanted) {
  throw NoneError(join("no ", readableName(wanted.name()), " is there, in ", culpritFunction()));
}

void reportSlip(const Component* culprit, const std::exception& error) {
  ++faults;
  const std::string type = culprit ? culprit->type().name : "the interface";
  // The object's name is not part of the key, so the same error on fifty copies prints one line,
  // with the first one's name.
  if (!isNew(type + error.what())) return;
  std::fprintf(stderr, "fault: %s on \"%s\": %s\n", type.c_str(), culprit ? culprit->object().name.c_str() : "",
               error.what());
}

void reportFault(const std::string& text) {
  ++faults;
  warnOnce("fault: " + text);
}

void warnOnce(const std::string& text) {
  if (isNew(text)) std::fprintf(stderr, "%s\n", text.c_str());
}

int loop::faultCount() { return faults; }

void loop::printStackOnCrash() {
#ifndef __SANITIZE_ADDRESS__  // which has a better report of its own
  for (const int number : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS})
    std::signal(number, [](int raised) {
      // The default action is restored first, so a second crash with this signal in here ends the
      // process instead of calling the handler again, and so does the raise at the end.
      std::signal(raised, SIG_DFL);
      void* frames[24];
      const int count = backtrace(frames, std::size(frames));
      std::fprintf(stderr, "the game crashed (signal %d) in:\n", raised);
      // Skips the handler itself and the frame through which the system called it.
      for (int i = 2; i < count; ++i) std::fprintf(stderr, "  %.150s\n", describe(frames[i]).c_str());
      std::raise(raised);
    });
#endif
}

}  // namespace engine
