/*
 * Collects textured quads and sends them to OpenGL ES in batches. `quad` hands out room for four
 * corners; they wait in `state` until `flush` draws them in one call, which happens when the
 * texture changes, the room runs out or a function is about to change the clip, target, shader or
 * blending. Whatever changes such a setting must therefore flush first, or waiting quads would be
 * drawn with the new one. Lights and effects draw into pictures of their own, which their end
 * functions lay over the target below. `open` comes before all drawing, and `beginFrame` sets the
 * window size that the rest depends on.
 */
#include "engine/draw/gpu.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <stdexcept>
#include <string>
#include <utility>

namespace engine::gpu {
namespace {

constexpr int kMostQuads = 16384;  // as many as 16-bit indices reach
// Lights are drawn at a quarter of the window's width and height and stretched back smoothly: 1920
// by 1080 needs only 481 by 271.
constexpr int kLightCoarseness = 4;

// Places are in window pixels with y down, GL wants -1 to 1 with y up: in a window of 800 by 600,
// (0, 0) becomes (-1, 1) and (800, 600) becomes (1, -1). The same numbers fit the smaller light
// picture, as its viewport does the shrinking.
constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 uvIn;
layout(location = 2) in vec4 tintIn;
uniform vec2 window;
out vec2 uv;
out vec4 tint;
void main() {
  uv = uvIn;
  tint = tintIn;
  gl_Position = vec4(place.x / window.x * 2.0 - 1.0, 1.0 - place.y / window.y * 2.0, 0.0, 1.0);
})";

// The product must have its colour already multiplied by its alpha, as blendAsPaint expects.
constexpr const char* kPictureShader = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
in vec2 uv;
in vec4 tint;
out vec4 colour;
void main() { colour = texture(picture, uv) * tint; })";

// The tint carries the strengths: grey, blur, vignette.
constexpr const char* kEffectShader = R"(#version 300 es
precision highp float;
uniform sampler2D picture;
in vec2 uv;
in vec4 tint;
out vec4 colour;
void main() {
  vec2 outward = uv - 0.5;
  vec3 seen = texture(picture, uv).rgb;
  if (tint.g > 0.0) {
    for (int i = 1; i < 8; ++i) seen += texture(picture, uv - outward * tint.g * 0.025 * float(i)).rgb;
    seen /= 8.0;
  }
  seen = mix(seen, vec3(dot(seen, vec3(0.299, 0.587, 0.114))), tint.r);
  colour = vec4(seen * (1.0 - tint.b * smoothstep(0.25, 0.75, length(outward))), 1.0);
})";

// Fills a shape whose ragged outline lies where `depth` passes zero. The tint is no colour here:
// red is the depth before fraying, green a brightness, blue the depth used for the lifted top. A
// width above zero folds the depth to make a second outline: at width 2 a depth of 1.5 counts as
// 0.5. A slope above zero brings angular bumps and a shaded edge, a height above zero the rock
// face. Dividing the derivatives by `pixel` makes `rise` independent of the zoom. The order of
// `style` is that of the table in beginCoat.
constexpr const char* kCoatShader = R"(#version 300 es
precision highp float;
precision highp int;
uniform sampler2D picture;
uniform vec4 style[5];
in vec2 uv;
in vec4 tint;
out vec4 colour;

float hashed(vec2 corner) {
  uvec2 whole = uvec2(ivec2(corner) + 65536);
  uint bits = whole.x * 0x8da6b343u ^ whole.y * 0xd8163841u;
  bits = (bits ^ bits >> 15) * 0x846ca68bu;
  return float(bits >> 16) / 32768.0 - 1.0;
}

// Between -1 and 1 over a net of triangles: flat in each for rock, else rounded.
float bumps(vec2 place, bool angular) {
  place = mat2(0.93, 0.87, 0.37, -0.78) * place;
  vec2 corner = floor(place), share = place - corner;
  vec2 middle = share.x > share.y ? vec2(1.0, 0.0) : vec2(0.0, 1.0);
  vec3 weights = vec3(1.0 - max(share.x, share.y), abs(share.x - share.y), min(share.x, share.y));
  if (!angular) weights = weights * weights / dot(weights, weights);
  return dot(weights, vec3(hashed(corner), hashed(corner + middle), hashed(corner + 1.0)));
}

float fray(vec2 place, vec2 drift, float grain, bool angular) {
  return 0.75 * bumps((place - drift) / grain, angular) + 0.25 * bumps(place * 3.1 / grain, angular);
}

// The brightness of a rock face at a share `up` of its height: columns, broken by ledges and darker toward the foot.
float rockFace(float up, float facing, float pixel) {
  float across = uv.x * 1.7 + 0.45 * bumps(vec2(uv.x * 0.8, uv.y * 1.1), true);
  float column = floor(across);
  float along = (uv.y + 0.25 * bumps(vec2(uv.x * 1.4, 0.0), true)) * 0.85 + hashed(vec2(column, 0.0));
  vec2 within = fract(vec2(across, along));
  float light = 0.6 + 0.07 * hashed(vec2(column, floor(along))) + 0.13 * facing;
  light *= within.x < 0.22 ? 1.2 : within.x > 0.76 ? 0.84 : 1.0;
  light *= within.y > 0.9 ? 1.28 : 1.0;
  float joint = min(min(within.x, 1.0 - within.x) / 1.7, within.y / 0.85);
  return light * mix(0.55, 1.0, smoothstep(0.012, 0.012 + pixel, joint)) * (0.68 + 0.42 * up);
}

void main() {
  vec4 paint = style[0], rim = style[1];
  vec2 tile = style[2].xy, drift = style[2].zw;
  float width = style[3].x, rough = style[3].y, grain = style[3].z, soft = style[3].w;
  float slope = style[4].x, pixel = style[4].y, height = style[4].z;

  bool rock = slope > 0.0;
  float depth = tint.r + rough * fray(uv, drift, grain, rock);
  vec2 rise = vec2(dFdx(depth), dFdy(depth)) / pixel;
  if (width > 0.0) depth = min(depth, width - depth);

  vec4 seen = texture(picture, (uv - drift) / tile * vec2(1.0, -1.0));
  vec3 rgb = seen.rgb * paint.rgb * tint.g;
  if (height > 0.0) {
    // The top is the outline lifted by the height, but never beyond the outline itself: nothing hides behind a cliff.
    float top = min(depth, tint.b + rough * fray(uv - vec2(0.0, height), drift, grain, true)) - slope;
    float facing = clamp(floor(rise.x * 2.0 + 0.5) / 2.0, -1.0, 1.0) - min(rise.y, 0.0);
    float lip = 1.0 - smoothstep(0.1, 0.1 + pixel, top);
    rgb *= mix(rockFace(depth / (depth - min(top, -0.001)), facing, pixel), 1.0 + 0.22 * lip, smoothstep(0.0, pixel, top));
    rgb = mix(rgb, rim.rgb, 0.7 * rim.a * (1.0 - smoothstep(0.012, 0.012 + pixel, abs(top))));
  } else if (rock) {
    float light = floor(dot(rise, vec2(0.6, -0.8)) * 2.5 + 0.5) / 2.5;
    float face = 1.0 - smoothstep(slope - pixel, slope + pixel, depth);
    rgb *= mix(1.0, (0.62 + 0.2 * depth / slope) * (1.0 + 0.3 * clamp(light, -1.2, 1.2)), face);
    rgb *= 1.0 + 0.16 * (1.0 - face) * (1.0 - smoothstep(slope + 0.07, slope + 0.07 + pixel, depth));
  }
  rgb = mix(rgb, rim.rgb * seen.a, rim.a * (1.0 - smoothstep(0.045, 0.045 + pixel, depth)));
  float edge = max(soft, pixel * 0.7);
  colour = vec4(rgb, seen.a) * paint.a * smoothstep(-edge, edge, depth);
})";

// A picture to draw into. The one without a framebuffer is the window.
struct Target {
  GLuint framebuffer = 0, texture = 0;
  int width = 0, height = 0;
};

using Clock = std::chrono::steady_clock;

// All that the functions share. One object, so that `close` can put everything back with a single
// assignment.
struct State {
  GLuint pictureProgram = 0, effectProgram = 0, coatProgram = 0, layout = 0, buffers[2] = {};
  Target window, lights, scene;
  // `belowLights` is where drawing went before beginLights, so that endLights can return to it, be
  // it the window or the scene.
  Target *target = nullptr, *belowLights = nullptr;
  std::vector<Vertex> vertices;
  // `waitingQuads` counts what was sent since the last glFinish in this frame, unlike `quads`,
  // which have not been sent yet.
  int quads = 0, waitingQuads = 0;
  Texture texture = 0;
  // In window pixels, y down and not yet rounded; applyClip turns it into a scissor box.
  Rect clip;
  Texture kept = 0;
  Rect keptPiece;
  // `blind` throws batches away instead of drawing them; `hasDrawn` tells whether a batch was sent
  // since `release` last waited for the driver.
  bool countOverdraw = false, blind = false, isWarm = false, hasDrawn = false;
  screen::Statistics statistics;
  Clock::time_point frameStart;
  Clock::duration inDriver{};
} state;

// Time spent in its scope is the driver's, not ours.
struct DriverTime {
  Clock::time_point start = Clock::now();
  // Scopes within each other would count the same time twice, so beginLights closes its own before
  // it calls `clear`.
  ~DriverTime() { state.inDriver += Clock::now() - start; }
};

// The compile results are not asked for: a shader that failed to compile makes the linking fail,
// and that is reported.
GLuint link(const char* fragmentShader) {
  const GLuint program = glCreateProgram();
  for (const auto& [kind, source] :
       {std::pair{GL_VERTEX_SHADER, kVertexShader}, {GL_FRAGMENT_SHADER, fragmentShader}}) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    // GL only marks it for now; it goes when the program does.
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  GLint linked = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &linked);
  if (!linked) {
    char log[1024] = "";
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    throw std::runtime_error(std::string("The graphics driver refuses a shader: ") + log);
  }
  return program;
}

// Without bytes the texture has its size but no defined content. It stays bound afterwards, which
// does no harm to drawing, as `flush` binds its own texture each time.
Texture makeTexture(int width, int height, const void* bytes, GLint wrap) {
  Texture texture = 0;
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, bytes);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  return texture;
}

// Does nothing while the size is the same, so it can be called every frame. The framebuffer is
// made once and only gets a new texture. It may be left bound, so drawInto has to follow.
void resize(Target& target, int width, int height) {
  if (target.width == width && target.height == height) return;
  glDeleteTextures(1, &target.texture);
  if (!target.framebuffer) glGenFramebuffers(1, &target.framebuffer);
  target = {target.framebuffer, makeTexture(width, height, nullptr, GL_CLAMP_TO_EDGE), width, height};
  glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target.texture, 0);
}

Rect wholeWindow() { return {0, 0, float(state.window.width), float(state.window.height)}; }

void applyClip() {
  // The clip belongs to the window, while the light picture has its own, smaller pixels; it is
  // therefore drawn without a clip, and the clip applies once it is laid over the target.
  const Rect box = state.target == &state.lights ? wholeWindow() : state.clip;
  // The edges are rounded, not the width, so that boxes that touch still touch afterwards.
  const int left = toInt(std::round(box.x)), right = toInt(std::round(box.x + box.width));
  const int top = toInt(std::round(box.y)), bottom = toInt(std::round(box.y + box.height));
  // Scissor boxes count from the bottom: in a window 600 high, a box from 100 to 150 starts at
  // 450.
  glScissor(left, state.window.height - bottom, std::max(0, right - left), std::max(0, bottom - top));
}

void drawInto(Target& target) {
  state.target = &target;
  glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
  glViewport(0, 0, target.width, target.height);
  applyClip();
}

// Cuts the quad by each side of the clip in turn, keeping what lies inward. At a right edge of
// 100, a line from x 80 to x 120 has the distances 20 and -20, so it is cut at 20 / 40, its
// middle.
float areaWithinClip(const Vertex* corners) {
  std::vector<Vec2> outline{corners[0].place, corners[1].place, corners[2].place, corners[3].place};
  const Rect box = state.clip;
  const std::pair<Vec2, float> sides[] = {
      {{1, 0}, box.x}, {{0, 1}, box.y}, {{-1, 0}, -box.x - box.width}, {{0, -1}, -box.y - box.height}};
  for (const auto& [inward, limit] : sides) {
    std::vector<Vec2> kept;
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const Vec2 from = outline[i], to = outline[(i + 1) % outline.size()];
      const float a = dot(from, inward) - limit, b = dot(to, inward) - limit;
      if (a >= 0) kept.push_back(from);
      if ((a >= 0) != (b >= 0)) kept.push_back(mix(from, to, a / (a - b)));
    }
    outline = std::move(kept);
  }
  // The sum over the corners is twice the area, with a sign that depends on which way round they
  // go.
  float twice = 0;
  for (std::size_t i = 0; i < outline.size(); ++i) twice += cross(outline[i], outline[(i + 1) % outline.size()]);
  return std::abs(twice) / 2;
}

void flush() {
  // Dropping the quads here spares every caller of `quad` a test.
  if (state.blind) state.quads = 0;
  if (state.quads == 0) return;
  const DriverTime time;
  if (state.countOverdraw) {
    // Divides by the window's area twice: once to make the quad's area a share of the window, once
    // to weigh it by the size of the target. A quad over the whole window thus adds 1, but only
    // about 0.06 in the light picture.
    const float share = float(state.target->width * state.target->height) / float(state.window.width) /
                        float(state.window.height) / float(state.window.width * state.window.height);
    for (int i = 0; i < state.quads; ++i) state.statistics.overdraw += areaWithinClip(&state.vertices[i * 4]) * share;
  }
  glBindTexture(GL_TEXTURE_2D, state.texture);
  // New storage for each batch, so the driver need not wait until earlier draws have read the old
  // one.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(sizeof(Vertex)) * 4 * state.quads, state.vertices.data(), GL_STREAM_DRAW);
  glDrawElements(GL_TRIANGLES, 6 * state.quads, GL_UNSIGNED_SHORT, nullptr);
  // A software renderer keeps all that it is told until it draws: too much for the map of a large area.
  if ((state.waitingQuads += state.quads) > kMostQuads) {
    glFinish();
    state.waitingQuads = 0;
  }
  state.hasDrawn = true;
  state.statistics.drawCalls += 1;
  state.statistics.triangles += 2 * state.quads;
  state.quads = 0;
}

// Lays a whole target over the current one. Its rows start at the bottom, hence the flipped y. It
// flushes at once, so that the caller may change blending or shader right after it.
void cover(const Target& with, Tint tint) {
  const Vec2 size = wholeWindow().size();
  Vertex* corner = quad(with.texture);
  for (const Vec2 uv : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
    *corner++ = {{uv.x * size.x, (1 - uv.y) * size.y}, uv, tint};
  flush();
}

// Each program has its own uniforms, and the window can change between frames, so the size is
// given anew at every switch.
void use(GLuint program) {
  glUseProgram(program);
  glUniform2f(glGetUniformLocation(program, "window"), float(state.window.width), float(state.window.height));
}

// The colour is added unscaled, since it has its alpha multiplied in; colour with an alpha of 0
// therefore adds light.
void blendAsPaint() { glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); }

}  // namespace

// Needs a current GL context. Vertex array, buffers and blending are set here once and stay bound;
// later functions count on that.
void open() {
  state.pictureProgram = link(kPictureShader);
  state.effectProgram = link(kEffectShader);
  state.coatProgram = link(kCoatShader);
  // Full size from the start, so the pointers that `quad` returns never move.
  state.vertices.resize(kMostQuads * 4);

  std::vector<GLushort> indices;
  // The same for every batch, so written once: quad 1 gets 4 5 6, 4 6 7.
  for (int quad = 0; quad < kMostQuads; ++quad)
    for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(GLushort(quad * 4 + corner));
  glGenVertexArrays(1, &state.layout);
  glBindVertexArray(state.layout);
  glGenBuffers(2, state.buffers);
  glBindBuffer(GL_ARRAY_BUFFER, state.buffers[0]);
  // This binding is stored in the vertex array; the one above stays with the context, where
  // `flush` fills it.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, state.buffers[1]);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(GLushort)), indices.data(), GL_STATIC_DRAW);
  const auto attribute = [](GLuint index, GLint floats, std::size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, floats, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(offset));
  };
  // The numbers are the locations in the vertex shader.
  attribute(0, 2, offsetof(Vertex, place));
  attribute(1, 2, offsetof(Vertex, uv));
  attribute(2, 4, offsetof(Vertex, tint));
  glEnable(GL_BLEND);
  glEnable(GL_SCISSOR_TEST);
  blendAsPaint();
}

void close() { state = {}; }  // the context takes its objects with it

Texture blankTexture(int width, int height) {
  const DriverTime time;
  return makeTexture(width, height, nullptr, GL_CLAMP_TO_EDGE);
}

Texture repeatingTexture(const Image& image) {
  const DriverTime time;
  const Texture texture = makeTexture(image.width, image.height, image.bytes.data(), GL_REPEAT);
  // Smaller copies keep a pattern from flickering when it is seen from afar. They are derived from
  // the full picture, so it has to be uploaded first.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
  glGenerateMipmap(GL_TEXTURE_2D);
  return texture;
}

// Does not flush: waiting quads with this texture will show the new content, so only places that
// none of them uses may be written.
void write(Texture texture, int x, int y, const Image& image) {
  const DriverTime time;
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.bytes.data());
}

void release(Texture texture) {
  // Waiting quads may still need the texture.
  flush();
  const DriverTime time;
  // The flag is cleared, so releasing several textures in a row waits only once.
  if (std::exchange(state.hasDrawn, false)) glFinish();  // or the driver keeps its memory until the next one is there
  glDeleteTextures(1, &texture);
}

int largestTexture() {
  GLint size = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
  return size;
}

void blind(bool on) {
  // Quads from before the switch are still treated by the old setting.
  flush();
  state.blind = on;
}

void beginFrame(int width, int height, bool countOverdraw) {
  state.frameStart = Clock::now();
  state.inDriver = {};
  state.statistics = {};
  state.quads = state.waitingQuads = 0;
  state.countOverdraw = countOverdraw;
  state.window = {0, 0, width, height};
  // Set before drawInto, which turns it into the scissor box; otherwise the clear below would stop
  // at the last frame's clip.
  state.clip = wholeWindow();
  const DriverTime time;
  use(state.pictureProgram);
  drawInto(state.window);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

screen::Statistics endFrame() {
  // First, so that the last batch is in the counts and its time is taken off as the driver's.
  flush();
  state.statistics.ownSeconds = std::chrono::duration<double>(Clock::now() - state.frameStart - state.inDriver).count();
  return state.statistics;
}

void finish() { glFinish(); }

// Reads the bound framebuffer without flushing, so endFrame comes first.
Image readFrame() {
  Image image(state.window.width, state.window.height);
  if (image.bytes.empty()) return image;
  glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.bytes.data());
  // GL gives the bottom row first, so the rows swap places, top with bottom; with an odd height
  // the middle one stays.
  for (int y = 0; y < image.height / 2; ++y)
    std::swap_ranges(image.at(0, y), image.at(0, y) + image.width * 4, image.at(0, image.height - 1 - y));
  for (std::size_t i = 3; i < image.bytes.size(); i += 4) image.bytes[i] = 255;
  return image;
}

// The caller must fill all four corners, going round the quad, before it calls anything that may
// flush: the quad is already counted, and its place still holds old corners.
Vertex* quad(Texture texture) {
  if (texture != state.texture || state.quads == kMostQuads) flush();
  state.texture = texture;
  return &state.vertices[4 * state.quads++];
}

void clip(Rect box) {
  // An unchanged clip must not break up the batch.
  if (box == state.clip) return;
  flush();
  state.clip = box;
  applyClip();
}

Rect clip() { return state.clip; }

// GL clears only within the scissor box, so this fills the clip and not the whole target.
void clear(Color colour) {
  flush();
  const DriverTime time;
  glClearColor(colour.r, colour.g, colour.b, 1);
  glClear(GL_COLOR_BUFFER_BIT);
}

// Copies a piece of the current target, with whole pixels expected in `piece`. While blind nothing
// has been drawn, so the earlier copy is left as it is.
void keep(Rect piece) {
  flush();
  if (state.blind) return;
  const DriverTime time;
  // One pixel is enough: this only sets filter and wrapping, and the copy below brings its own
  // size.
  if (!state.kept) state.kept = makeTexture(1, 1, nullptr, GL_CLAMP_TO_EDGE);
  state.keptPiece = piece;
  glBindTexture(GL_TEXTURE_2D, state.kept);
  glCopyTexImage2D(GL_TEXTURE_2D, 0, GL_RGB, int(piece.x), state.window.height - int(piece.y + piece.height),
                   int(piece.width), int(piece.height), 0);
}

// False means that the caller has to draw the piece itself. The copy has no alpha and so covers
// what lies below; its rows start at the bottom, hence 1 - share.y.
bool paintKept(Rect piece) {
  if (!state.kept || piece != state.keptPiece) return false;
  Vertex* vertex = quad(state.kept);
  for (const Vec2 share : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}})
    *vertex++ = {Vec2{piece.x, piece.y} + scaled(piece.size(), share), {share.x, 1 - share.y}, {1, 1, 1, 1}};
  return true;
}

// Until endCoat, quads go through the coat shader, which reads the tint as depths and brightness.
// The rows of the table must match the order in which the shader unpacks `style`.
void beginCoat(const CoatStyle& style) {
  flush();
  const DriverTime time;
  use(state.coatProgram);
  const float numbers[5][4] = {{style.colour.r, style.colour.g, style.colour.b, style.colour.a},
                               {style.rim.r, style.rim.g, style.rim.b, style.rim.a},
                               {style.tile.x, style.tile.y, style.drift.x, style.drift.y},
                               {style.width, style.rough, style.grain, style.soft},
                               {style.slope, style.pixel, style.height, 0}};
  glUniform4fv(glGetUniformLocation(state.coatProgram, "style"), 5, numbers[0]);
}

void endCoat() {
  flush();
  const DriverTime time;
  use(state.pictureProgram);
}

void beginLights(Color dark) {
  flush();
  state.belowLights = state.target;
  {
    const DriverTime time;
    resize(state.lights, state.window.width / kLightCoarseness + 1, state.window.height / kLightCoarseness + 1);
    drawInto(state.lights);
  }
  // Leaves an alpha of 1, all dark. From here a light of 0.5 on 0.5 gives 0.75, as it only fills
  // part of what is missing to 1, and a lamp with an alpha of 0.25 leaves 0.75 of the darkness.
  clear(dark);
  // Lamps add up toward daylight, never beyond; the alpha keeps how much has stayed dark.
  glBlendFuncSeparate(GL_ONE_MINUS_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
}

void endLights(Color haze) {
  flush();
  {
    const DriverTime time;
    drawInto(*state.belowLights);
  }
  // Multiplies what is below by the light: 0.8 under a light of 0.5 becomes 0.4. The target's own
  // alpha stays.
  glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
  cover(state.lights, {1, 1, 1, 1});
  if (haze.r + haze.g + haze.b > 0) {
    // Adds the light once more, tinted by the haze and weakened by the alpha, so most where much
    // darkness is left: light 0.6, haze 0.1 and darkness 0.5 add 0.03.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    cover(state.lights, {haze.r, haze.g, haze.b, 1});
  }
  // The rest of the drawing counts on this blending.
  blendAsPaint();
}

// The effect shader reads several places of the picture for one pixel, and a target cannot be read
// while it is drawn into; so the scene is collected in a picture of its own.
void beginEffects() {
  flush();
  resize(state.scene, state.window.width, state.window.height);
  drawInto(state.scene);
  clear({0, 0, 0, 1});
}

// Goes to the window, whatever was the target before. The strengths travel in the tint, held to 0
// to 1, and the result is opaque and replaces what is there.
void endEffects(float grey, float blur, float vignette) {
  flush();
  drawInto(state.window);
  use(state.effectProgram);
  cover(state.scene, {clamp(grey, 0, 1), clamp(blur, 0, 1), clamp(vignette, 0, 1), 1});
  use(state.pictureProgram);
}

// Drivers often finish a shader only at its first draw, so this uses each program and blending
// once, before a stutter would show. It works once until `close`, needs the window size from
// beginFrame, and covers the window with an empty scene, so it belongs before the frame's own
// drawing.
void warmUp() {
  if (std::exchange(state.isWarm, true)) return;
  const Texture plain = blankTexture(1, 1), repeating = repeatingTexture(Image(1, 1));
  // All four corners lie on one point, so a draw call is made but no pixel is touched.
  const auto touch = [](Texture texture) { std::fill_n(quad(texture), 4, Vertex{}); };
  beginEffects();
  touch(repeating);
  beginCoat({});
  touch(repeating);
  endCoat();
  beginLights({});
  touch(plain);
  endLights({1, 1, 1, 1});
  endEffects(1, 0, 0);
  release(plain);
  release(repeating);
}

}  // namespace engine::gpu
