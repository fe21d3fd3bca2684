#pragma once

#include <deque>
#include <optional>

#include "engine/engine.h"

// The way that the player has lately come. Whoever has lost sight of him finds the way round corners by it.
class Footprints {
 public:
  static void leave(Vec2 place);  // every frame
  static void wipe() { prints.clear(); }

  // One follower's view of them.
  class Reader {
   public:
    // Where to head for: the goal while the way there is free, otherwise the newest print that can be reached.
    Vec2 next(const Object& follower, Vec2 goal);

   private:
    std::optional<Vec2> detour;
    float sinceLook = 1;
  };

 private:
  static inline std::deque<Vec2> prints;  // the newest first
};

// For the follower's whole width, or nearly.
bool isWayFree(const Object& follower, Vec2 to);

// The heading for one who wants to go there: straight on, or round the player and his parked tank where they stand in
// between.
float headingPastPlayer(const Object& walker, Vec2 goal);
// The same for one who wants to go `way` units along `wanted`.
float headingPastPlayer(const Object& walker, float wanted, float way);

// He stands as near to the player's body as one does to a friend.
bool isAtPlayersSide(const Object& walker);
