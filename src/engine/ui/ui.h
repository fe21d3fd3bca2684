#pragma once
// All widgets, and short ways from a panel's root to those in it. See docs/interface.md.
#include <functional>
#include <string_view>

#include "engine/ui/button.h"
#include "engine/ui/containers.h"
#include "engine/ui/controls.h"
#include "engine/ui/tween.h"
#include "engine/ui/widget.h"

namespace engine::ui {

// The nearest descendant of that name, active or not; "Row/Name" looks for Name within Row, "" is the root.
// One that is not there is a fault.
Object& part(Object& root, std::string_view name);

template <class T>
T& widget(Object& root, std::string_view name) {
  return part(root, name).get<T>();
}
inline Label& label(Object& root, std::string_view name) { return widget<Label>(root, name); }
inline Image& image(Object& root, std::string_view name) { return widget<Image>(root, name); }
inline Button& button(Object& root, std::string_view name) { return widget<Button>(root, name); }
inline Bar& bar(Object& root, std::string_view name) { return widget<Bar>(root, name); }
inline Tween& tween(Object& root, std::string_view name) { return widget<Tween>(root, name); }

inline void write(Object& root, std::string_view name, std::string text) { label(root, name).text = std::move(text); }
inline void show(Object& root, std::string_view name, bool shown = true) { part(root, name).activate(shown); }
void onClick(Object& root, std::string_view name, std::function<void()> handler);

// Shows exactly `count` children of the list, making those it lacks from the template, and returns them.
std::vector<Object*> rows(Object& list, const Object& rowTemplate, std::size_t count);

// The picture of that name if there is one, else the stand-in.
std::string artOr(const std::string& art, const std::string& standIn);

}  // namespace engine::ui
