#pragma once
// The only part that talks to OpenGL: textures, one batch of quads, and the two passes over the whole picture.
// Places are pixels of the window, origin top left.
#include <cstdint>
#include <vector>

#include "engine/draw/screen.h"

namespace engine::gpu {

using Texture = unsigned;

// Colours are premultiplied, so paint and light share one batch: light is a colour without alpha.
struct Tint {
  float r, g, b, a;
};
inline Tint tint(Color colour, bool additive = false) {
  const auto positive = [](float value) { return value > 0 ? value : 0; };
  const float alpha = colour.a < 1 ? positive(colour.a) : 1;
  return {positive(colour.r) * alpha, positive(colour.g) * alpha, positive(colour.b) * alpha, additive ? 0 : alpha};
}

struct Vertex {
  Vec2 place, uv;
  Tint tint;
};

// Premultiplied RGBA, top row first.
struct Image {
  Image(int width = 0, int height = 0) : width(width), height(height), bytes(std::size_t(width) * height * 4) {}
  std::uint8_t* at(int x, int y) { return &bytes[(std::size_t(y) * width + x) * 4]; }
  const std::uint8_t* at(int x, int y) const { return &bytes[(std::size_t(y) * width + x) * 4]; }
  int width, height;
  std::vector<std::uint8_t> bytes;
};

void open();  // with a current context
void close();

Texture blankTexture(int width, int height);
Texture repeatingTexture(const Image&);
void write(Texture, int x, int y, const Image&);
void release(Texture);
int largestTexture();

void warmUp();     // drivers finish a program when it first draws: all of them do now, in an empty picture
void blind(bool);  // while it is on, nothing is drawn
void beginFrame(int width, int height, bool countOverdraw);
screen::Statistics endFrame();
void finish();  // returns when the driver has drawn all of it
Image readFrame();

// Room for one quad, corners in order round it; to be filled before the next call.
Vertex* quad(Texture);
void clip(Rect);
Rect clip();
void clear(Color);  // within the clip

// One piece of the picture so far can be kept, and painted again in later frames where it was.
void keep(Rect);
bool paintKept(Rect);  // false: that piece is not the one kept

// Between these two, quads are the edge of a coat: `uv` is the place in the world, `tint.r` the depth inside that
// edge, `tint.g` the brightness, `tint.b` the depth of the place that lies `height` further south.
struct CoatStyle {
  Color colour, rim;
  Vec2 tile, drift;
  float width, rough, grain, soft, slope, height;
  float pixel;  // in units
};
void beginCoat(const CoatStyle&);
void endCoat();

// What is drawn between these two brightens `dark`; the picture so far is then multiplied by the result, and
// `haze` is laid over what has stayed dark.
void beginLights(Color dark);
void endLights(Color haze);

// What is drawn between these two reaches the window through the effects.
void beginEffects();
void endEffects(float grey, float blur, float vignette);

}  // namespace engine::gpu
