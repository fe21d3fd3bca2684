#pragma once
// Pictures and glyphs share a few large textures (only backdrops get their own), so that a frame needs few draw calls.
#include "engine/draw/gpu.h"

namespace engine::atlas {

struct Region {
  gpu::Texture texture = 0;
  Vec2 from, to;  // top left and bottom right

  Vec2 at(Vec2 share) const { return from + scaled(to - from, share); }
};

inline constexpr int kLargestSide = 2040;
Region add(const gpu::Image&);
const Region& white();

// Changes whenever the atlas is emptied; regions of an earlier one are void.
int generation();
// Too much has piled up, and the last clearing was long ago. What is still wanted comes back by itself.
bool isOverfull();
void clear();
void close();  // after `clear`, when the screen goes

}  // namespace engine::atlas
