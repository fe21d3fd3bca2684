#pragma once
// Places, angles, colours and the arithmetic that balance tables rely on.
// Angles are degrees, counter-clockwise; an object at angle 0 looks up.
#include <cmath>
#include <cstdint>
#include <iterator>
#include <string_view>

namespace engine {

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kRadiansPerDegree = kPi / 180;

struct Vec2 {
  float x = 0, y = 0;

  constexpr Vec2& operator+=(Vec2 b) { return *this = {x + b.x, y + b.y}; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = {x - b.x, y - b.y}; }
  constexpr Vec2& operator*=(float k) { return *this = {x * k, y * k}; }
  friend constexpr bool operator==(Vec2, Vec2) = default;
};
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
constexpr Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
constexpr Vec2 operator*(float k, Vec2 a) { return a * k; }
constexpr Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
constexpr Vec2 scaled(Vec2 a, Vec2 by) { return {a.x * by.x, a.y * by.y}; }
constexpr float dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
constexpr float cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
constexpr float squaredLength(Vec2 a) { return dot(a, a); }
inline float length(Vec2 a) { return std::sqrt(dot(a, a)); }
inline float distance(Vec2 a, Vec2 b) { return length(a - b); }
Vec2 normalized(Vec2);  // no length stays no length
Vec2 rotated(Vec2, float degrees);
Vec2 direction(float angle);  // the up axis of something at this angle
Vec2 moveToward(Vec2 from, Vec2 to, float most);

// An upright rectangle from its corner with the smallest coordinates.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect around(Vec2 centre, Vec2 size) {
    return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
  }
  constexpr Vec2 centre() const { return {x + width / 2, y + height / 2}; }
  constexpr Vec2 size() const { return {width, height}; }
  constexpr bool contains(Vec2 p) const { return p.x >= x && p.x <= x + width && p.y >= y && p.y <= y + height; }
  friend constexpr bool operator==(Rect, Rect) = default;
};

// Unclamped: a colour reads back exactly as it was written.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static constexpr Color rgb(std::uint32_t hex, float alpha = 1) {
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, alpha};
  }
  static bool parse(std::string_view digits, Color& into);  // RRGGBB or RRGGBBAA
  constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend constexpr bool operator==(Color, Color) = default;
};
constexpr Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }

// The lower bound is tested first; the bounds take the value's type.
template <class T, class Low, class High>
constexpr T clamp(T value, Low low, High high) {
  return value < T(low) ? T(low) : value > T(high) ? T(high) : value;
}
// `share` is held between 0 and 1.
constexpr float mix(float a, float b, float share) { return a + (b - a) * clamp(share, 0, 1); }
constexpr Vec2 mix(Vec2 a, Vec2 b, float share) { return {mix(a.x, b.x, share), mix(a.y, b.y, share)}; }
constexpr Color mix(Color x, Color y, float share) {
  return {mix(x.r, y.r, share), mix(x.g, y.g, share), mix(x.b, y.b, share), mix(x.a, y.a, share)};
}
float moveToward(float from, float to, float most);

int toInt(double);  // truncates toward zero and saturates; NaN is 0
inline constexpr int kMostCount = 999'999'999;
constexpr int clampCount(std::int64_t n) { return int(clamp(n, 0, kMostCount)); }  // money, experience, totals
// Every level adds a tenth. Single precision at every operation; the scaled value is truncated.
constexpr float levelFactor(int level) { return float(level) / 10 + 1; }
int scaleByLevel(int base, int level);

float wrapAngle(float);                               // into [0, 360)
float angleBetween(float from, float to);             // the shorter way, -180 to 180
float heading(Vec2 from, Vec2 to, float old = 0);     // puts the up axis on `to`; equal points keep `old`
float turnToward(float angle, float to, float most);  // the shorter way; lands exactly

// A rotation as the z and w of a quaternion, for rules that nudge these parts.
struct HalfAngle {
  float z = 0, w = 1;

  static HalfAngle of(float angle);
  float angle() const;
};

// The one generator of everything that changes the game; play scripts repeat exactly.
void seedRandom(std::uint64_t);
int randomInt(int from, int below);       // an empty or inverted range gives `from`
float randomFloat(float from, float to);  // both ends included
bool oneIn(int n);                        // 0 and 1 mean always

// One entry of a list that is not empty.
const auto& anyOf(const auto& list) { return list[randomInt(0, int(std::size(list)))]; }

// A generator of one's own, for looks and sounds that must not disturb the game's draws.
class Dice {
 public:
  explicit Dice(std::uint64_t seed = 1) : state_(seed) {}
  std::uint64_t next();
  int whole(int from, int below);
  float between(float from, float to);

 private:
  std::uint64_t state_;
};

}  // namespace engine
