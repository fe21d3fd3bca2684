// Writes a clip as a WAV file, for whoever works on its recipe.
#include <iostream>

#include "engine/audio/recipe.h"
#include "engine/platform.h"

using namespace engine;

static std::string wavOf(const audio::Samples& samples) {
  std::string wav;
  const auto put = [&](std::size_t number, int bytes) {
    for (int i = 0; i < bytes; ++i) wav += char(number >> 8 * i);
  };
  const std::size_t size = samples.values.size() * 2;
  wav += "RIFF", put(36 + size, 4), wav += "WAVEfmt ", put(16, 4), put(1, 2), put(samples.channels, 2);
  put(samples.rate, 4), put(samples.rate * samples.channels * 2, 4), put(samples.channels * 2, 2), put(16, 2);
  wav += "data", put(size, 4);
  for (const std::int16_t value : samples.values) put(std::uint16_t(value), 2);
  return wav;
}

int main(int count, char** arguments) try {
  const auto recipe = count == 3 ? audio::recipes().find(arguments[1]) : audio::recipes().end();
  if (recipe != audio::recipes().end()) return platform::writeFile(arguments[2], wavOf(render(recipe->second))) ? 0 : 1;
  std::cerr << "usage: sound CLIP FILE.wav, with one of these clips:\n";
  for (const auto& [name, unused] : audio::recipes()) std::cout << name << '\n';
  return 2;
} catch (const DataError& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
