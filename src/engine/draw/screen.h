#pragma once
// The window, and one frame of drawing.
#include <functional>
#include <string>
#include <vector>

#include "engine/numbers.h"

namespace engine::screen {

inline constexpr float kWidth = 1280, kHeight = 720;

// A resizable window, or a picture in memory. Throws std::runtime_error when there is no display.
void open(bool window);
bool isOpen();
void close();
// These two leave a picture in memory alone.
void fullScreen(bool on);
void resize(Vec2 pixels);

// Moves animators, particles and trails on by one frame. Needs no open screen.
void advance();
// All cameras, then the overlay, which draws through engine::canvas.
void draw(const std::function<void()>& overlay);
// From now on the cameras wait for no picture, except in a scene's first frame; see Art::spreadWork.
void spreadWork(bool on);
void present();
// The frame last drawn, as PNG; call it before present().
bool savePicture(const std::string& path);

Vec2 toLogical(Vec2 windowPixel);
// World texts that some camera shows, without their colour tags.
std::vector<std::string> visibleTexts();
// A good moment to free the pictures that have piled up, since the whole view is about to change.
void forgetPictures();
bool hasArt(const std::string& name);

struct Statistics {
  int drawCalls = 0;
  int triangles = 0;
  float overdraw = 0;     // painted area over the screen's; only counted after measureOverdraw(true)
  double ownSeconds = 0;  // of draw(), less the time inside the graphics driver
};
const Statistics& statistics();  // of the frame last drawn
void measureOverdraw(bool on);

}  // namespace engine::screen
