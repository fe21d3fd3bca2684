/*
 * Measures sound as numbers, without a loudspeaker. Some tests spawn sounds, run frames and take
 * the peaks of what the mixer puts out through listen(); they call listenWithoutDevice() first.
 * Others render recipes directly and judge length, power or the balance of low and high tones.
 */
#include <algorithm>

#include "engine/sound.h"

#include "engine/audio/mixer.h"
#include "engine/audio/recipe.h"
#include "support/testing.h"

namespace {

// The loudest sample on the left and on the right, over some frames.
Vec2 listen(int frames = 60) {
  Vec2 peak;
  std::vector<float> stereo(1600);
  // The first two frames are mixed but not measured, which gives a change made just before time to
  // take effect.
  for (int frame = -2; frame < frames; ++frame) {
    runFrames(1);
    audio::mixInto(stereo);
    for (std::size_t i = 0; frame >= 0 && i < stereo.size(); i += 2)
      peak = {std::max(peak.x, stereo[i]), std::max(peak.y, stereo[i + 1])};
  }
  return peak;
}

// The mean power of a clip's first channel, and the shares of it below 200 Hz and above 2 kHz.
struct Balance {
  double power = 0, bass = 0, treble = 0;

  explicit Balance(const std::string& clip) {
    const audio::Samples samples = render(audio::recipes().at(clip));
    // One pass yields the low and the high part together, with one and two carried from sample to
    // sample. 1.414, about the root of 2, keeps the passband flat, and the tangent in g puts the
    // cutoff at the wanted frequency.
    struct TwoPoles {
      double g, one = 0, two = 0, low = 0, high = 0;
      void hear(double in) {
        const double band = (one + g * (in - two)) / (1 + g * (g + 1.414));
        low = two + g * band, high = in - 1.414 * band - low;
        one = 2 * band - one, two = 2 * low - two;
      }
    } lower{std::tan(kPi * 200 / audio::kRate)}, upper{std::tan(kPi * 2000 / audio::kRate)};
    // Steps over whole frames, so only the first channel is read.
    for (std::size_t i = 0; i < samples.values.size(); i += samples.channels) {
      const double value = samples.values[i];
      lower.hear(value), upper.hear(value);
      power += value * value, bass += lower.low * lower.low, treble += upper.high * upper.high;
    }
    // The shares need the total power, so they are taken before it is turned into a mean.
    bass /= power, treble /= power, power /= double(samples.frames());
  }
};

}  // namespace

TEST(Sound, IsHeardFromItsSideWithinItsRangeAndAtItsGroupsVolume) {
  audio::listenWithoutDevice();
  Object& hum = spawn("{sound: {clip: laser_hum, loop: true}}", {8, 0});
  const Vec2 near = listen();
  // The hum lies to the east, so the right side, kept in y, must be clearly louder.
  EXPECT_GT(near.y, near.x * 1.5f);
  sound::groupVolume(SoundGroup::Effect, -20);
  // -20 decibels are a tenth of the amplitude.
  EXPECT_NEAR(listen().y, near.y / 10, near.y / 50);
  hum.place({31, 0});
  EXPECT_EQ(listen(), Vec2{});
}

TEST(Sound, ALoopEndsWithItsObjectAndABangRingsOut) {
  audio::listenWithoutDevice();
  destroy(spawn("{sound: {clip: laser_hum, loop: true}}"), 0.1f);
  // Lets the 0.1 seconds run out; the next listen() must then be wholly silent.
  listen();
  EXPECT_EQ(listen(), Vec2{});
  // Destroyed at once, yet heard: a clip that does not loop plays to its end without its object.
  destroy(spawn("{sound: {clip: explosion}}"));
  EXPECT_GT(listen().x, 0.1f);
}

TEST(Sound, KeepsItsTimeWithoutADevice) {
  Sound& bang = spawn("{sound: {clip: explosion}}").get<Sound>();
  // No mixing happens here, so the end of the clip must follow from the game's time.
  runSeconds(sound::duration("explosion") - 0.1f);
  EXPECT_TRUE(bang.isPlaying());
  runSeconds(0.2f);
  EXPECT_FALSE(bang.isPlaying());
}

TEST(Sound, ALoopIsAsLoudWhereItStartsOver) {
  // A steady tone, and eight beats a quarter second apart that fill the loop of two seconds
  // exactly.
  const audio::Layer hum{.pitch = {110}}, beats{.pitch = {440}, .decay = 0.05f, .times = 8, .every = 0.25f};
  for (const audio::Layer& layer : {hum, beats}) {
    const audio::Samples samples = audio::render({.seconds = 2, .loop = true, .layers = {layer}});
    // Compares the first quarter second with the second. A start that lacked what still rings from
    // the end of the loop would be weaker.
    double power[2] = {};
    for (int i = 0; i < audio::kRate / 2; ++i)
      power[i / (audio::kRate / 4)] += double(samples.values[i]) * samples.values[i];
    EXPECT_NEAR(power[0] / power[1], 1, 0.1);
  }
}

TEST(Sound, EveryClipCanBeHeard) {
  // A copy, because the beats are shortened below.
  for (auto [name, recipe] : audio::recipes()) {
    recipe.beats = std::min(recipe.beats, 8.f);  // of music, the opening will do
    const audio::Samples samples = render(recipe);
    double energy = 0;
    for (const double value : samples.values) energy += value * value;
    EXPECT_NEAR(float(samples.frames()) / audio::kRate, recipe.duration(), 0.001) << name;
    EXPECT_GT(std::sqrt(energy / samples.values.size()), 300) << name;
  }
}

TEST(Sound, CarriesOnSmallSpeakersAndTheNightIsQuiet) {
  std::map<std::string, double> power;
  for (const char* clip : {"BGM_MapWorld", "BGM_MapWorldNight", "BGM_MapCave", "BGM_Fight", "engine_tank"}) {
    const Balance balance(clip);
    EXPECT_LT(balance.bass, 0.5) << clip;
    EXPECT_GT(balance.treble, 0.08) << clip;  // what so soft a filter reads of a tenth
    power[clip] = balance.power;
  }
  // The night may have at most 0.6 of the day's mean power.
  EXPECT_LT(power["BGM_MapWorldNight"], power["BGM_MapWorld"] * 0.6);
}
