/*
 * Packs images into shared textures and tells where each one lies. `add` gives a large image its
 * own texture and sends the others through `withRim` to a place that `shelfFor` finds or opens.
 * New shelves continue from the last one in the list, so its order matters. `clear` forgets the
 * shelves and raises the generation, by which holders of a Region learn that it is void.
 */
#include "engine/draw/atlas.h"

#include <algorithm>
#include <cstring>

#include "engine/world.h"

namespace engine::atlas {
namespace {

// A page is filled column by column, each from the top with shelves. The first one is enough for most areas, and those
// after it have a single column.
constexpr int kPageHeight = 2048, kColumnWidth = 1024, kFirstPageWidth = 3 * kColumnWidth;
constexpr int kLargestShared = 640;
// The first page is not counted. A later page has 2,097,152 pixels, so the sixteenth exceeds this
// if there are no large images.
constexpr std::size_t kMostPixels = 32'000'000;
constexpr std::uint64_t kFramesBetweenClearings = 600;

struct Shelf {
  gpu::Texture texture;
  int x, y, height, used;
};

gpu::Texture firstPage = 0;  // outlasts a clearing: a new one would cost the frame that follows
std::vector<gpu::Texture> textures;
std::size_t pixels = 0;  // of those
std::vector<Shelf> shelves;
int firstPageWidth = 0;
int currentGeneration = 1;
std::uint64_t clearedAt = 0;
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

gpu::Texture newTexture(int width, int height) {
  pixels += std::size_t(width) * height;
  return textures.emplace_back(gpu::blankTexture(width, height));
}

int widthOf(gpu::Texture page) { return page == firstPage ? firstPageWidth : kColumnWidth; }

Shelf& shelfFor(int width, int height) {
  Shelf* best = nullptr;
  for (Shelf& shelf : shelves) {
    // A shelf may be up to half as high again plus 8: an image 40 high accepts shelves from 40 to
    // 68, which limits the waste.
    const bool fits =
        shelf.height >= height && shelf.height <= height * 3 / 2 + 8 && shelf.used + width <= kColumnWidth;
    if (fits && (!best || shelf.height < best->height)) best = &shelf;
  }
  if (best) return *best;

  // Rounded up to a multiple of 8, so 42 opens a shelf of 48 that slightly higher images can
  // share.
  height = (height + 7) / 8 * 8;
  Shelf next = shelves.empty() ? Shelf{} : shelves.back();
  next = {next.texture, next.x, next.y + next.height, height, 0};
  if (next.y + height > kPageHeight) next = {next.texture, next.x + kColumnWidth, 0, height, 0};
  // Past the last column, or with no shelf yet. After a clearing the list is empty too, so the
  // first page is used again instead of a new texture.
  if (!next.texture || next.x >= widthOf(next.texture)) {
    firstPageWidth = std::min(kFirstPageWidth, gpu::largestTexture());
    if (!firstPage) firstPage = gpu::blankTexture(firstPageWidth, kPageHeight);
    next = {shelves.empty() ? firstPage : newTexture(kColumnWidth, kPageHeight), 0, 0, height, 0};
  }
  return shelves.emplace_back(next);
}

}  // namespace

Region add(const gpu::Image& image) {
  if (std::max(image.width, image.height) > kLargestShared) {
    const gpu::Texture own = newTexture(image.width, image.height);
    gpu::write(own, 0, 0, image);
    return {own, {0, 0}, {1, 1}};
  }
  const gpu::Image rimmed = withRim(image);
  Shelf& shelf = shelfFor(rimmed.width, rimmed.height);
  gpu::write(shelf.texture, shelf.x + shelf.used, shelf.y, rimmed);
  // One pixel in from the shelf's place, past the rim. It must be worked out before `used` grows.
  const Vec2 corner{float(shelf.x + shelf.used + 1), float(shelf.y + 1)};
  shelf.used += rimmed.width;
  const Vec2 texel{1 / float(widthOf(shelf.texture)), 1 / float(kPageHeight)};
  return {shelf.texture, scaled(corner, texel), scaled(corner + Vec2{float(image.width), float(image.height)}, texel)};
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

bool isOverfull() { return pixels > kMostPixels && frameCount() > clearedAt + kFramesBetweenClearings; }

void clear() {
  // The first page is not in this list and so survives; new images simply overwrite it.
  for (const gpu::Texture texture : textures) gpu::release(texture);
  textures.clear();
  pixels = 0;
  shelves.clear();
  whiteRegion = {};
  clearedAt = frameCount();
  ++currentGeneration;
}

void close() { firstPage = 0; }

}  // namespace engine::atlas
