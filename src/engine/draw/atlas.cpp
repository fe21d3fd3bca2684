#include "engine/draw/atlas.h"

#include <algorithm>
#include <cstring>

namespace engine::atlas {
namespace {

constexpr std::size_t kPagesKept = 2;
constexpr int kFramesBetweenTidying = 600;

struct Shelf {
  gpu::Texture texture;
  int y, height, used;
};

std::vector<gpu::Texture> pages;
std::vector<Shelf> shelves;
int pageSize = 0, pageUsed = 0;
int currentGeneration = 1, framesSinceClear = 0;
Region whiteRegion;

// The outermost pixels once more all round, so that filtering never reaches a neighbour.
gpu::Image withRim(const gpu::Image& image) {
  gpu::Image rimmed(image.width + 2, image.height + 2);
  for (int y = 0; y < rimmed.height; ++y) {
    const int row = clamp(y - 1, 0, image.height - 1);
    std::memcpy(rimmed.at(0, y), image.at(0, row), 4);
    std::memcpy(rimmed.at(1, y), image.at(0, row), std::size_t(image.width) * 4);
    std::memcpy(rimmed.at(image.width + 1, y), image.at(image.width - 1, row), 4);
  }
  return rimmed;
}

Shelf& shelfFor(int width, int height) {
  Shelf* best = nullptr;
  for (Shelf& shelf : shelves) {
    const bool fits = shelf.height >= height && shelf.height <= height * 3 / 2 + 8 && shelf.used + width <= pageSize;
    if (fits && (!best || shelf.height < best->height)) best = &shelf;
  }
  if (best) return *best;

  height = (height + 7) / 8 * 8;
  if (pages.empty() || pageUsed + height > pageSize) {
    pageSize = std::min(4096, gpu::largestTexture());
    pages.push_back(gpu::blankTexture(pageSize));
    pageUsed = 0;
  }
  shelves.push_back({pages.back(), pageUsed, height, 0});
  pageUsed += height;
  return shelves.back();
}

}  // namespace

Region add(const gpu::Image& image) {
  const gpu::Image rimmed = withRim(image);
  Shelf& shelf = shelfFor(rimmed.width, rimmed.height);
  gpu::write(shelf.texture, shelf.used, shelf.y, rimmed);
  const Vec2 corner{float(shelf.used + 1), float(shelf.y + 1)};
  shelf.used += rimmed.width;
  return {shelf.texture, corner / float(pageSize),
          (corner + Vec2{float(image.width), float(image.height)}) / float(pageSize)};
}

const Region& white() {
  if (!whiteRegion.texture) {
    gpu::Image image(2, 2);
    std::ranges::fill(image.bytes, 255);
    whiteRegion = add(image);
  }
  return whiteRegion;
}

int generation() { return currentGeneration; }

void tidy() {
  if (++framesSinceClear > kFramesBetweenTidying && pages.size() > kPagesKept) clear();
}

void clear() {
  for (const gpu::Texture page : pages) gpu::release(page);
  pages.clear();
  shelves.clear();
  whiteRegion = {};
  framesSinceClear = 0;
  ++currentGeneration;
}

}  // namespace engine::atlas
