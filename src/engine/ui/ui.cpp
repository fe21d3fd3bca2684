#include "engine/ui/ui.h"

#include "engine/draw/screen.h"
#include "engine/world.h"

namespace engine::ui {
namespace {

Object* nearestNamed(Object& root, std::string_view name) {
  static std::vector<Object*> waiting;
  waiting.assign(1, &root);
  for (std::size_t i = 0; i < waiting.size(); ++i) {
    for (Object* child : waiting[i]->children()) {
      if (child->name == name) return child;
      waiting.push_back(child);
    }
  }
  return nullptr;
}

}  // namespace

Object& part(Object& root, std::string_view name) {
  if (name.empty()) return root;
  const std::size_t slash = name.find('/');
  Object* found = nearestNamed(root, name.substr(0, slash));
  if (!found) return root.at(name);  // says what is missing
  return slash == name.npos ? *found : part(*found, name.substr(slash + 1));
}

void onClick(Object& root, std::string_view name, std::function<void()> handler) {
  button(root, name).onClick = std::move(handler);
}

std::vector<Object*> rows(Object& list, const Object& rowTemplate, std::size_t count) {
  while (list.children().size() < count) instantiateIn(rowTemplate, list);
  std::vector<Object*> all = list.children();
  for (std::size_t i = 0; i < all.size(); ++i) all[i]->activate(i < count);
  all.resize(count);
  return all;
}

std::string artOr(const std::string& art, const std::string& standIn) { return screen::hasArt(art) ? art : standIn; }

}  // namespace engine::ui
