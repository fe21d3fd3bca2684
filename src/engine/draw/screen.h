#pragma once
// The window, and one frame of drawing.
#include <functional>
#include <string>
#include <vector>

#include "engine/numbers.h"

namespace engine::screen {

// What the interface is laid out for.
inline constexpr float kWidth = 1280, kHeight = 720;
// The logical screen has the window's shape and just holds that layout: it is wider or higher, never smaller.
Vec2 size();
inline Rect whole() { return {0, 0, size().x, size().y}; }
inline Vec2 margin() { return (size() - Vec2{kWidth, kHeight}) / 2; }  // between the layout and each edge

// A resizable window, or a picture in memory. Throws std::runtime_error when there is no display.
void open(bool window);
bool isOpen();
void close();
// These two leave a picture in memory alone.
void fullScreen(bool on);
void resize(Vec2 pixels);
bool isFullScreen();
Vec2 windowSize();
// Takes note of the size that the player has given the window.
void followWindow();
// The size of the picture in memory, for play scripts. It closes one that is open.
void simulateWindow(Vec2 pixels);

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
