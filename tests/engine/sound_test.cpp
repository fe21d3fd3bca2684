#include "engine/sound.h"

#include "engine/audio/mixer.h"
#include "engine/audio/recipe.h"
#include "support/testing.h"

namespace {

// The loudest sample on the left and on the right, over some frames.
Vec2 listen(int frames = 60) {
  Vec2 peak;
  std::vector<float> stereo(1600);
  for (int frame = -2; frame < frames; ++frame) {
    runFrames(1);
    audio::mixInto(stereo);
    for (std::size_t i = 0; frame >= 0 && i < stereo.size(); i += 2)
      peak = {std::max(peak.x, stereo[i]), std::max(peak.y, stereo[i + 1])};
  }
  return peak;
}

}  // namespace

TEST(Sound, IsHeardFromItsSideWithinItsRangeAndAtItsGroupsVolume) {
  audio::listenWithoutDevice();
  Object& hum = spawn("{sound: {clip: laser_hum, loop: true}}", {8, 0});
  const Vec2 near = listen();
  EXPECT_GT(near.y, near.x * 1.5f);
  sound::groupVolume(SoundGroup::Effect, -20);
  EXPECT_NEAR(listen().y, near.y / 10, near.y / 50);
  hum.place({31, 0});
  EXPECT_EQ(listen(), Vec2{});
}

TEST(Sound, ALoopEndsWithItsObjectAndABangRingsOut) {
  audio::listenWithoutDevice();
  destroy(spawn("{sound: {clip: laser_hum, loop: true}}"), 0.1f);
  listen();
  EXPECT_EQ(listen(), Vec2{});
  destroy(spawn("{sound: {clip: explosion}}"));
  EXPECT_GT(listen().x, 0.1f);
}

TEST(Sound, KeepsItsTimeWithoutADevice) {
  Sound& bang = spawn("{sound: {clip: explosion}}").get<Sound>();
  runSeconds(sound::duration("explosion") - 0.1f);
  EXPECT_TRUE(bang.isPlaying());
  runSeconds(0.2f);
  EXPECT_FALSE(bang.isPlaying());
}

TEST(Sound, EveryClipCanBeHeard) {
  for (auto [name, recipe] : audio::recipes()) {
    recipe.beats = std::min(recipe.beats, 8.f);  // of music, the opening will do
    const audio::Samples samples = render(recipe);
    double energy = 0;
    for (const double value : samples.values) energy += value * value;
    EXPECT_NEAR(float(samples.frames()) / audio::kRate, recipe.duration(), 0.001) << name;
    EXPECT_GT(std::sqrt(energy / samples.values.size()), 300) << name;
  }
}
