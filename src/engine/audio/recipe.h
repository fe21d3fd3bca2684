#pragma once
// How a clip is made; docs/sound.md explains every field.
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/fields.h"

namespace engine::audio {

inline constexpr int kRate = 32000;

struct Samples {
  std::vector<std::int16_t> values;  // interleaved
  int channels = 1, rate = kRate;

  std::size_t frames() const { return values.size() / channels; }
};

// One oscillator with its filters and its envelope.
struct Layer {
  enum class Wave { Sine, Triangle, Square, Saw, Noise, Crackle, String };

  Wave wave = Wave::Sine;
  std::vector<float> pitch{1}, low, high;  // Hz, gliding from one to the next; in an instrument, pitch is a factor
  float glide = 0;                         // s for the whole of these lists; 0: the layer's length
  float resonance = 0.7f;
  float gain = 1, drive = 0;
  float at = 0, length = 0;  // s; length 0: to the end of the clip or note
  float attack = 0.002f, decay = 0, sustain = 0, release = 0.03f;
  std::array<float, 2> vibrato{}, tremolo{};  // Hz, depth
  std::array<float, 3> bend{};                // by a second sine: its ratio, its depth, its decay
  int times = 1;
  float every = 0, scatter = 0;
  std::vector<float> steps;  // semitones, one for each repeat

  void fields(Fields&);
};

struct Track {
  std::string instrument, notes;
  float gain = 1, pan = 0, step = 0.5f;  // step: the beats of a note that gives no length
  int transpose = 0;

  void fields(Fields&);
};

struct Note {
  float beat, beats, key, force;  // key 69 is A4
};

struct Recipe {
  float seconds = 1, volume = 0.7f, room = 0, vary = 0;
  bool loop = false;
  std::vector<Layer> layers;

  float tempo = 0, beats = 0;  // of a score
  float treble = 0;            // dB more for its highest overtones
  std::map<std::string, std::string> phrases;
  std::vector<Track> tracks;

  float duration() const { return tracks.empty() ? seconds : beats * 60 / tempo; }
  // The track once through, and how many beats that takes. Throws DataError.
  std::vector<Note> notesOf(const Track&, float& length) const;
  void fields(Fields&);
};

const std::map<std::string, Recipe, std::less<>>& recipes();
const std::map<std::string, std::vector<Layer>>& instruments();

Samples render(const Recipe&);

}  // namespace engine::audio
