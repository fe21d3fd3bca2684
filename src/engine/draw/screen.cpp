/*
 * Owns the window and its OpenGL context and runs the drawing of a frame. open() sets up SDL,
 * window, context and gpu in that order, and close() takes them down in reverse, also after a
 * failure halfway. draw() first deals with pictures to be dropped or prepared, then paints the
 * cameras' views and the overlay; present() shows the result. The window's size is kept apart from
 * the context, so the logical size is known even while nothing is open.
 */
#include "engine/draw/screen.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/draw/canvas.h"
#include "engine/draw/draw.h"
#include "engine/draw/painter.h"
#include "engine/platform.h"
#include "engine/world.h"

namespace engine::screen {
namespace {

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
Vec2 pixels{kWidth, kHeight};  // of the window
bool pretendsFullScreen = false;
Statistics lastFrame;
bool countOverdraw = false, forgetting = false, returning = false, spreading = false;
std::string lastScene;

bool isShown() { return window && std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen"; }

// The smaller ratio, so that kWidth by kHeight fits into the window both ways.
float pixelsPerPoint() { return std::min(pixels.x / kWidth, pixels.y / kHeight); }

[[noreturn]] void fail(const std::string& what) {
  // Read before close(), whose SDL calls could replace the message.
  const std::string reason = SDL_GetError();
  close();
  throw std::runtime_error(what + (reason.empty() ? "" : ": " + reason));
}

void drawWorld() {
  float grey = 0, blur = 0, vignette = 0;
  for (const ScreenEffect* effect : ScreenEffect::running()) {
    // Of several running effects the strongest value counts; they do not add up.
    grey = std::max(grey, effect->grey);
    blur = std::max(blur, effect->blur);
    vignette = std::max(vignette, effect->vignette);
  }
  const bool effects = grey + blur + vignette > 0;
  if (effects) gpu::beginEffects();
  for (const Camera* camera : Camera::shown()) canvas::view(*camera, camera->box());
  if (effects) gpu::endEffects(grey, blur, vignette);
}

}  // namespace

// At least kWidth by kHeight, and longer on the side where the window has room: twice kWidth by
// kHeight pixels gives just that, at one pixel a point.
Vec2 size() {
  const Vec2 exact = pixels / pixelsPerPoint();
  return {std::round(exact.x), std::round(exact.y)};
}

void open(bool onDisplay) {
  if (isOpen()) return;
  // The override priority beats the SDL_VIDEODRIVER variable of the environment.
  if (!onDisplay) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("There is no display to open a window on");
  // Without a display SDL falls back on a driver that shows nothing.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  // Such a driver is accepted only if the environment names one; otherwise the player would face a
  // running program without a window.
  if (onDisplay && (driver == "offscreen" || driver == "dummy") && !SDL_getenv("SDL_VIDEODRIVER")) {
    // Drops an older message, which fail() would give as the reason.
    SDL_ClearError();
    fail("There is no display to open a window on");
  }

  // SDL reads these attributes when it creates the window and the context, so they must come
  // first.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
    SDL_GL_SetAttribute(channel, 8);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  window = SDL_CreateWindow("Gearfall", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(pixels.x), int(pixels.y),
                            SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!window) fail("The window cannot be opened");
  SDL_SetWindowMinimumSize(window, 320, 180);
  context = SDL_GL_CreateContext(window);
  if (!context) fail("The graphics driver offers no OpenGL ES 3.0");
  SDL_GL_SetSwapInterval(onDisplay ? 1 : 0);
  gpu::open();
  // The system may have granted another size than the one asked for.
  followWindow();
}

bool isOpen() { return context != nullptr; }

void close() {
  if (context) {
    // Textures and buffers can be freed only while their context exists, hence before it is
    // deleted.
    Art::releaseAll();
    atlas::close();
    gpu::close();
    SDL_GL_DeleteContext(context);
  }
  if (window) SDL_DestroyWindow(window);
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
  context = nullptr;
  window = nullptr;
}

void fullScreen(bool on) {
  // Remembered for isFullScreen(), which has no real window to ask when nothing is shown.
  pretendsFullScreen = on;
  if (isShown()) SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void resize(Vec2 wanted) {
  if (!isShown()) return;
  SDL_SetWindowSize(window, int(wanted.x), int(wanted.y));
  SDL_SetWindowPosition(window, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
}

bool isFullScreen() {
  return isShown() ? (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0 : pretendsFullScreen;
}
Vec2 windowSize() { return pixels; }

void followWindow() {
  int width = 0, height = 0;
  if (window) SDL_GetWindowSize(window, &width, &height);
  // A size of zero is ignored, since it would make pixelsPerPoint() zero and a divisor of it.
  if (width > 0 && height > 0) pixels = {float(width), float(height)};
}

void simulateWindow(Vec2 wanted) {
  // Only a changed size closes the window; the next open() creates it with the new one.
  if (std::exchange(pixels, wanted) != wanted) close();
}

void advance() {
  Animator::advanceAll(frameTime());
  Drawable::advanceAll(frameTime());
}

void draw(const std::function<void()>& overlay) {
  int width = 0, height = 0;
  // The drawable size is in real pixels, which on dense displays outnumber those of `pixels`.
  SDL_GL_GetDrawableSize(window, &width, &height);
  // Leaves the flags below untouched, so a pending release waits for the next frame that can be
  // drawn.
  if (width <= 0 || height <= 0) return;
  const Rect box{0, 0, float(width), float(height)};
  Painter::canvas() = Painter(box);
  Art::windowScale(Painter::canvas().scale());
  const bool isFirst = sceneName() != lastScene;
  // Happens before anything of this frame is painted, so no quad refers to a released picture.
  if (isFirst || forgetting || atlas::isOverfull()) Art::releaseAll();
  // Tested before it is set below, which puts the return of memory one draw later.
  if (std::exchange(returning, false)) platform::returnMemory();
  if (forgetting) {  // an area is gone with all that it had
    Art::forgetPrepared();
    returning = true;  // with the next frame: this one has the cover's pictures to make
  }
  // The first frame of a scene does its work at once; only later ones may spread it.
  Art::spreadWork(spreading && !isFirst);
  lastScene = sceneName();
  forgetting = false;

  Art::catchUp();
  gpu::beginFrame(width, height, countOverdraw);
  gpu::clip(box);
  if (spreading && !isFirst) gpu::warmUp();
  const auto paint = [&] {
    drawWorld();
    if (overlay) overlay();
  };
  // `paint` is handed over here and runs again below, so the overlay must bear being called more
  // than once for one frame.
  if (isFirst && spreading) Art::prepareFor(paint);
  paint();
  lastFrame = gpu::endFrame();
}

void spreadWork(bool on) { spreading = on; }

// Without a display nothing would wait for the driver, and frames would pile up in its memory.
void present() {
  SDL_GL_SwapWindow(window);
  if (!isShown()) gpu::finish();
}

bool savePicture(const std::string& path) {
  gpu::Image image = gpu::readFrame();
  // The surface borrows the image's bytes without copying, so `image` must outlive it; freeing the
  // surface leaves them alone, and SDL_FreeSurface accepts null.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(image.bytes.data(), image.width, image.height, 32,
                                                            image.width * 4, SDL_PIXELFORMAT_RGBA32);
  const bool saved = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  SDL_FreeSurface(surface);
  return saved;
}

Vec2 toLogical(Vec2 windowPixel) { return windowPixel / pixelsPerPoint(); }

std::vector<std::string> visibleTexts() {
  std::vector<const WorldText*> seen;
  const std::vector<Camera*> cameras = Camera::shown();
  for (const Drawable* drawable : Drawable::all()) {
    const auto* label = dynamic_cast<const WorldText*>(drawable);
    // any_of lists a label once, however many cameras see it.
    if (label && std::ranges::any_of(cameras, [&](const Camera* camera) {
          return camera->sees(label->object()) && label->inView(Painter(*camera, camera->box()));
        }))
      seen.push_back(label);
  }
  // Sorting by serial gives the texts an order that does not depend on that of Drawable::all().
  std::ranges::sort(seen, {}, &WorldText::serial);
  std::vector<std::string> texts;
  for (const WorldText* label : seen) texts.push_back(text::withoutTags(label->text));
  return texts;
}

// Only sets a flag: the pictures go at the start of the next draw().
void forgetPictures() { forgetting = true; }
bool hasArt(const std::string& name) { return Art::exists(name); }

const Statistics& statistics() { return lastFrame; }
void measureOverdraw(bool on) { countOverdraw = on; }

}  // namespace engine::screen
