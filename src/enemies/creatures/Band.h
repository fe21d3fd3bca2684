#pragma once

// How near a target is, in whole-number shares of a creature's sight: within all of it, a half, a third, a quarter.
enum class Band { Beyond, Outer, Middle, Inner, Close };

inline Band bandOf(float range, int sight) {
  if (range > float(sight)) return Band::Beyond;
  if (range > float(sight / 2)) return Band::Outer;
  if (range > float(sight / 3)) return Band::Middle;
  return range > float(sight / 4) ? Band::Inner : Band::Close;
}

// The degrees by which one that spirals in on its target heads past it.
inline float spiralAngle(Band band) {
  return band == Band::Outer ? 30 : band == Band::Middle ? 60 : band == Band::Inner ? 100 : 0;
}

inline constexpr float kSpiralSideSeconds = 5;  // then it goes round the other way
