/*
 * Keeps two lists of the drawables that are switched on: all of them, and those that want a call
 * each frame. Each drawable remembers its slot in both, so it can leave without a search. Leaving
 * shuffles the lists, so the order of first switching on is held by the serial instead.
 */
#include "engine/draw/drawable.h"

#include <map>

namespace engine {
namespace {

// Never destroyed: components may outlive the statics.
std::vector<Drawable*>& shown = *new std::vector<Drawable*>;
std::vector<Drawable*>& advancing = *new std::vector<Drawable*>;
std::uint64_t lastSerial = 0;

}  // namespace

Drawable::~Drawable() { withdraw(); }

void Drawable::enabled() {
  if (slot_ >= 0) return;
  // Given once and kept when switched off and on again.
  if (serial_ == 0) serial_ = ++lastSerial;
  slot_ = int(shown.size());
  shown.push_back(this);
  if (!advances()) return;
  advancingSlot_ = int(advancing.size());
  advancing.push_back(this);
}

void Drawable::disabled() { withdraw(); }

void Drawable::withdraw() {
  const auto leave = [this](std::vector<Drawable*>& list, int Drawable::*slot) {
    if (this->*slot < 0) return;
    // The last one fills the gap: when B leaves A B C D, the list becomes A D C. The slot is
    // cleared last, since the leaver may itself be the last.
    list[this->*slot] = list.back();
    list.back()->*slot = this->*slot;
    list.pop_back();
    this->*slot = -1;
  };
  leave(shown, &Drawable::slot_);
  leave(advancing, &Drawable::advancingSlot_);
}

const std::vector<Drawable*>& Drawable::all() { return shown; }

void Drawable::advanceAll(float seconds) {
  for (Drawable* drawable : advancing) drawable->advance(seconds);
}

Material& material(const std::string& name) {
  static std::map<std::string, Material> all;
  // An unknown name gets the defaults; map entries never move, so references stay good.
  return all[name];
}

}  // namespace engine
