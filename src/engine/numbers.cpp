/*
 * Does the arithmetic of places, angles and random draws that game rules build on. Angles pass
 * through one wrapping function, so results that are directions lie in [0, 360). The free random
 * functions share one generator, whose results depend on the seed and on the order and number of
 * draws.
 */
#include "engine/numbers.h"

#include <charconv>
#include <limits>

namespace engine {

Vec2 normalized(Vec2 v) {
  const float size = length(v);
  // Anything shorter than 0.00001 counts as having no direction, which also avoids dividing by 0.
  return size > 1e-5f ? v / size : Vec2{};
}

Vec2 rotated(Vec2 v, float degrees) {
  if (degrees == 0) return v;
  const float c = std::cos(degrees * kRadiansPerDegree), s = std::sin(degrees * kRadiansPerDegree);
  return {v.x * c - v.y * s, v.x * s + v.y * c};
}

Vec2 direction(float angle) { return rotated({0, 1}, angle); }

Vec2 moveToward(Vec2 from, Vec2 to, float most) {
  const float way = distance(from, to);
  // Returns `to` itself on arrival, so callers can compare for equality. The test for 0 keeps a
  // negative `most` from dividing by 0.
  return way <= most || way == 0 ? to : from + (to - from) * (most / way);
}

float moveToward(float from, float to, float most) {
  return std::abs(to - from) <= most ? to : to > from ? from + most : from - most;
}

bool Color::parse(std::string_view digits, Color& into) {
  if (digits.size() != 6 && digits.size() != 8) return false;
  std::uint32_t hex = 0;
  const char* end = digits.data() + digits.size();
  // Parsing stops at the first letter that is not a hex digit, so reaching the end proves all were
  // valid. On failure `into` is untouched.
  if (std::from_chars(digits.data(), end, hex, 16).ptr != end) return false;
  into = digits.size() == 6 ? rgb(hex) : rgb(hex >> 8, float(hex & 255) / 255);
  return true;
}

int toInt(double value) {
  using Limits = std::numeric_limits<int>;
  // NaN is asked for first because it passes through clamp unchanged, and converting it to int is
  // undefined.
  return std::isnan(value) ? 0 : int(clamp(value, Limits::min(), Limits::max()));
}

// For example, 15 at level 3 is 15 * 1.3 = 19.5 and gives 19.
int scaleByLevel(int base, int level) { return toInt(float(base) * levelFactor(level)); }

float wrapAngle(float angle) {
  if (angle >= 0 && angle < 360) return angle;
  angle = std::fmod(angle, 360.f);
  if (angle < 0) angle += 360;
  return angle < 360 ? angle : 0;  // a hair below 0 rounds up to 360; NaN ends here too
}

float angleBetween(float from, float to) {
  // From 10 to 350 the difference 340 becomes -20. Exactly opposite angles give 180, not -180.
  const float way = wrapAngle(to - from);
  return way > 180 ? way - 360 : way;
}

float heading(Vec2 from, Vec2 to, float old) {
  if (from == to) return old;
  // The x difference is reversed because angles run counter-clockwise from up: a point straight to
  // the right gives -90, wrapped to 270.
  return wrapAngle(float(std::atan2(double(from.x - to.x), double(to.y - from.y)) * (180 / M_PI)));
}

float turnToward(float angle, float to, float most) {
  const float way = angleBetween(angle, to);
  return wrapAngle(std::abs(way) <= most ? to : way > 0 ? angle + most : angle - most);
}

HalfAngle HalfAngle::of(float angle) {
  const float half = angle * kRadiansPerDegree / 2;
  return {std::sin(half), std::cos(half)};
}

// Only the ratio of z to w counts, so nudged parts need not have length 1.
float HalfAngle::angle() const { return wrapAngle(2 * std::atan2(z, w) / kRadiansPerDegree); }

std::uint64_t Dice::next() {
  std::uint64_t bits = state_ += 0x9e3779b97f4a7c15;
  bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
  bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
  return bits ^ bits >> 31;
}

int Dice::whole(int from, int below) {
  if (below <= from) return from;
  // Counted in 64 bits, as the width of a range of ints can exceed an int. An empty range has
  // returned above without using up a draw.
  return int(from + std::int64_t(next() % std::uint64_t(std::int64_t(below) - from)));
}

float Dice::between(float from, float to) {
  if (!(to > from)) return from;
  // The top 24 bits divided by their largest value give a share from 0 to 1 with both ends
  // possible.
  const double share = double(next() >> 40) / ((1 << 24) - 1);
  return float(from + (double(to) - from) * share);
}

static Dice& gameDice() {
  static Dice dice;
  return dice;
}

void seedRandom(std::uint64_t seed) { gameDice() = Dice(seed); }
int randomInt(int from, int below) { return gameDice().whole(from, below); }
float randomFloat(float from, float to) { return gameDice().between(from, to); }
bool oneIn(int n) { return randomInt(0, n) == 0; }

}  // namespace engine
