// Turns recipes into samples.
#include <algorithm>
#include <cstring>
#include <span>

#include "engine/audio/recipe.h"

namespace engine::audio {
namespace {

using Signal = std::vector<float>;
constexpr float kTau = 2 * kPi;
constexpr int kBlock = 16;      // samples between two looks at pitch, filters and envelope
constexpr float kSeam = 0.25f;  // s over which the end of a looped noise fades into its beginning
constexpr float kRingOut = 4;   // s that notes and the room may sound on past the end of a score

std::size_t samplesIn(float seconds) { return std::size_t(std::max(seconds, 0.f) * kRate); }

// Glides through a list of frequencies, evenly to the ear.
float along(const std::vector<float>& list, float share) {
  if (list.size() < 2) return list.empty() ? 0 : list[0];
  // The share stops short of 1 so that i + 1 stays inside the list. With three entries a share of
  // 0.75 gives place 1.5, halfway from the second to the third.
  const float place = clamp(share, 0, 0.9999f) * float(list.size() - 1);
  const auto i = std::size_t(place);
  // Equal steps multiply by equal factors: halfway from 200 to 800 lies 400, not 500. The entries
  // must be above 0.
  return list[i] * std::pow(list[i + 1] / list[i], place - float(i));
}

// Keeps two states from sample to sample and yields the low or the high part of the input. tune
// changes only the coefficients, so the cutoff can move from block to block while the states run
// on.
class Filter {
 public:
  void tune(float hertz, float resonance) {
    // The tangent runs off to infinity at half the sample rate, so the frequency is held at 0.47
    // of it.
    g_ = std::tan(kPi * std::min(hertz / kRate, 0.47f));
    k_ = 1 / resonance;
    a_ = 1 / (1 + g_ * (g_ + k_));
  }
  float pass(float in, bool high) {
    const float band = a_ * (one_ + g_ * (in - two_)), low = two_ + g_ * band;
    one_ = 2 * band - one_, two_ = 2 * low - two_;
    return high ? in - k_ * band - low : low;
  }

 private:
  float g_ = 0, k_ = 1, a_ = 1, one_ = 0, two_ = 0;
};

// The voice of one stroke. The phase and the string's past are its own, but the dice are borrowed
// and must outlive it.
class Oscillator {
 public:
  Oscillator(Layer::Wave wave, Dice& dice) : wave_(wave), dice_(dice) {}

  // `rate` is in cycles a sample, `shift` in cycles.
  float next(float rate, float shift) {
    phase_ += rate;
    phase_ -= std::floor(phase_);
    switch (wave_) {
      // Only the sine heeds `shift`, so a layer's bend changes no other wave.
      case Layer::Wave::Sine: return std::sin(kTau * (phase_ + shift));
      case Layer::Wave::Triangle: return 1 - 4 * std::abs(phase_ - 0.5f);
      case Layer::Wave::Saw: return saw(phase_, rate);
      // Two saws half a cycle apart cancel their slopes: at phase 0.25 this is -0.5 - 0.5 = -1, at
      // 0.75 it is 0.5 + 0.5 = 1.
      case Layer::Wave::Square: return saw(phase_, rate) - saw(phase_ < 0.5f ? phase_ + 0.5f : phase_ - 0.5f, rate);
      case Layer::Wave::Noise: return dice_.between(-1, 1);
      // Here the rate is the chance of a click in each sample, so a pitch of 20 gives about 20
      // clicks a second.
      case Layer::Wave::Crackle: return dice_.between(0, 1) < rate ? dice_.between(-8, 8) : 0;
      case Layer::Wave::String: return string(rate);
    }
    return 0;
  }

 private:
  // The jump is rounded off, or high notes would whistle.
  static float saw(float phase, float rate) {
    // Only phases within one `rate` of the jump are bent. At phase 0 the sum is -1 + 1 = 0 and
    // just before 1 it nears 1 - 1 = 0, so both sides meet. The rate must be above 0.
    const float after = std::max(1 - phase / rate, 0.f), before = std::max(1 - (1 - phase) / rate, 0.f);
    return 2 * phase - 1 + after * after - before * before;
  }

  // A pluck that runs round a delay as long as one cycle and grows duller with every round.
  float string(float rate) {
    // The averaging below adds half a sample of delay, which is taken off here. At a rate of 0.01
    // the delay is 99.5, and the weights 0.5, 1 and 0.5 on the samples 99, 100 and 101 back centre
    // on 100.
    const float delay = std::max(1 / rate - 0.5f, 2.f), part = delay - std::floor(delay);
    const std::size_t whole = std::size_t(delay), now = past_.size();
    // While fewer than whole + 2 samples exist, the pluck itself is written: a triangle that peaks
    // at a fifth of the cycle, roughened by dice. The reads below need that many.
    if (now < whole + 2) {
      const float rise = phase_ < 0.2f ? phase_ / 0.2f : (1 - phase_) / 0.8f;
      return past_.emplace_back((rise - 0.5f) * 1.4f + dice_.between(-0.4f, 0.4f));
    }
    const float* at = &past_[now - whole];
    // The weights add up to 0.998, so every round loses a little and the string dies away.
    return past_.emplace_back(0.499f * (at[0] * (1 - part) + at[-1] + at[-2] * part));
  }

  Layer::Wave wave_;
  Dice& dice_;
  float phase_ = 0;
  Signal past_;
};

// Multiplies separate curves: a straight attack, an exponential decay towards sustain, a release
// that begins at `held`, and the tremolo. The release is squared, so halfway through it a quarter
// of the level is left. The floors of 1e-4 keep an attack or release of 0 from dividing by 0.
float envelope(const Layer& layer, float time, float held) {
  const float rise = std::min(time / std::max(layer.attack, 1e-4f), 1.f);
  const float fall = layer.decay > 0 ? std::exp(-std::max(time - layer.attack, 0.f) / layer.decay) : 1;
  const float end = 1 - clamp((time - held) / std::max(layer.release, 1e-4f), 0, 1);
  const float wobble = 1 - layer.tremolo[1] * (0.5f - 0.5f * std::cos(kTau * layer.tremolo[0] * time));
  return layer.gain * rise * mix(layer.sustain, 1, fall) * end * end * wobble;
}

// Adds one stroke to what `out` already holds and lengthens it where needed, so strokes may
// overlap. Oscillator, filters and bend phase run on from block to block; only their settings are
// renewed.
void addStroke(Signal& out, const Layer& layer, float start, float held, float tuning, Dice& dice) {
  Oscillator oscillator(layer.wave, dice);
  Filter low, high;
  float bendPhase = 0;
  const std::size_t first = samplesIn(start), count = samplesIn(held + layer.release);
  // The last block may run up to 15 samples past `count`, and the extra kBlock leaves room for
  // them.
  out.resize(std::max(out.size(), first + count + kBlock));
  for (std::size_t i = 0; i < count; i += kBlock) {
    const float time = float(i) / kRate, share = time / (layer.glide > 0 ? layer.glide : held);
    const float vibrato = 1 + layer.vibrato[1] * std::sin(kTau * layer.vibrato[0] * time);
    // The lower limit keeps the divisions by the rate in saw and string finite, and the upper one
    // stays below half the sample rate.
    const float rate = clamp(along(layer.pitch, share) * tuning * vibrato / kRate, 1e-6f, 0.45f);
    // The oscillator takes its shift in cycles, so a depth in radians is divided by kTau.
    const float bend = layer.bend[1] * (layer.bend[2] > 0 ? std::exp(-time / layer.bend[2]) : 1) / kTau;
    // `to` is the next block's `from`, so the straight line between them leaves no step at the
    // edge of a block.
    const float from = envelope(layer, time, held), to = envelope(layer, time + float(kBlock) / kRate, held);
    // A stroke that has faded to nothing ends early. The attack must be over because it starts
    // from 0, and tremolo rules this out because it can touch 0 and come back.
    if (time > layer.attack && layer.decay > 0 && from < 1e-4f && layer.tremolo[1] == 0) break;
    if (!layer.low.empty()) low.tune(along(layer.low, share), layer.resonance);
    if (!layer.high.empty()) high.tune(along(layer.high, share), layer.resonance);
    for (int k = 0; k < kBlock; ++k) {
      bendPhase += rate * layer.bend[0];
      float value = oscillator.next(rate, bend == 0 ? 0 : bend * std::sin(kTau * bendPhase));
      if (layer.drive > 0) value = std::tanh(value * layer.drive);
      if (!layer.low.empty()) value = low.pass(value, false);
      if (!layer.high.empty()) value = high.pass(value, true);
      out[first + i + k] += value * (from + (to - from) * float(k) / kBlock);
    }
    bendPhase -= std::floor(bendPhase);
  }
}

// A stroke that ends by itself, unlike what hums or hisses all along.
bool isBeat(const Layer& layer) {
  return layer.length > 0 || layer.every > 0 || (layer.decay > 0 && layer.sustain == 0);
}

// With `beats` the strokes that end by themselves go there.
Signal renderLayers(const std::vector<Layer>& layers, float seconds, float tuning, Signal* beats = nullptr) {
  Signal out;
  Dice dice(layers.size());
  for (const Layer& layer : layers)
    for (int i = 0; i < std::max<int>(layer.times, layer.steps.size()); ++i) {
      const float start = layer.at + layer.every * (float(i) + dice.between(0, layer.scatter));
      const float semitones = layer.steps.empty() ? 0 : layer.steps[i % layer.steps.size()];
      // A layer without a length sounds until `seconds`. A stroke that would start after that gets
      // a negative `held` and is skipped.
      const float held = layer.length > 0 ? layer.length : seconds - start;
      const float stray = dice.between(-layer.scatter, layer.scatter) * 3;
      Signal& signal = beats && isBeat(layer) ? *beats : out;
      // `tuning` multiplies the layer's pitch list: effects pass 1, so their lists are in hertz,
      // while notes pass their own frequency and the lists act as ratios. The filters' lists are
      // not scaled.
      if (held > 0) addStroke(signal, layer, start, held, tuning * std::exp2((semitones + stray) / 12), dice);
    }
  return out;
}

// A delay line that goes round.
struct Ring {
  Signal values;
  std::size_t at = 0;
  float dull = 0;

  explicit Ring(int length) : values(length) {}
  // Hands out the oldest value. The caller reads it and stores the new one in its place, which
  // comes round again after values.size() calls.
  float& next() {
    float& value = values[at];
    at = at + 1 == values.size() ? 0 : at + 1;
    return value;
  }
};

// Echoes from four walls, smeared; `side` detunes them, so that left and right differ. They are computed piece by
// piece: a tune takes tens of megabytes as it is.
void addRoom(Signal& signal, float amount, float tail, int side) {
  if (amount <= 0) return;
  // The rings outlive the pieces, or the echoes would break off every 4096 samples. The signal
  // keeps its length, so the caller must add space for the tail beforehand.
  std::vector<Ring> walls, smears;
  for (const int length : {1051, 1327, 1523, 1801}) walls.emplace_back(length + side * 37);
  for (const int length : {401, 163, 59}) smears.emplace_back(length + side * 11);
  std::array<float, 4096> wet;
  for (std::size_t start = 0; start < signal.size(); start += wet.size()) {
    const std::span<float> dry(&signal[start], std::min(wet.size(), signal.size() - start));
    wet.fill(0);
    for (Ring& ring : walls) {
      // One round lasts values.size() / kRate seconds, so after `tail` seconds this factor alone
      // has brought an echo down to a thousandth.
      const float keep = std::pow(0.001f, float(ring.values.size()) / kRate / tail);
      for (std::size_t i = 0; i < dry.size(); ++i) {
        float& echo = ring.next();
        wet[i] += echo;
        ring.dull += (echo - ring.dull) * 0.55f;
        echo = dry[i] + ring.dull * keep + 1e-12f;  // never so small that the processor slows down
      }
    }
    for (Ring& ring : smears)
      for (std::size_t i = 0; i < dry.size(); ++i) {
        float& past = ring.next();
        const float in = wet[i] + past * 0.6f;
        // The same 0.6 fed back and forward spreads the echoes in time without favouring any
        // pitch.
        wet[i] = past - in * 0.6f;
        past = in;
      }
    for (std::size_t i = 0; i < dry.size(); ++i) dry[i] += wet[i] * amount * 0.25f;
  }
}

// A gentle shelf that rises between 1 and 4 kHz.
void addTreble(Signal& signal, float decibels) {
  // 6 dB gives about 1, which doubles what differs from the dulled copy, and 0 dB gives 0, which
  // changes nothing.
  const float more = std::pow(10.f, decibels / 20) - 1;
  float dull = 0;
  for (float& value : signal) {
    dull += (value - dull) * 0.35f + 1e-12f;
    value += (value - dull) * more;
  }
}

// Packed in the place of the first channel, and copied when the others are gone.
Samples interleave(std::vector<Signal> channels, float factor) {
  const std::size_t count = channels.size(), frames = channels[0].size();
  char* const packed = reinterpret_cast<char*>(channels[0].data());
  for (std::size_t i = 0; i < frames; ++i) {
    std::array<std::int16_t, 2> frame;
    for (std::size_t side = 0; side < count; ++side)
      frame[side] = std::int16_t(32767 * clamp(channels[side][i] * factor, -1, 1));
    // With at most two channels a frame takes no more than the 4 bytes of one float, so the
    // writing never overtakes the reading: sample i is already in `frame`.
    std::memcpy(packed + i * count * sizeof frame[0], frame.data(), count * sizeof frame[0]);
  }
  channels.resize(1);
  Samples samples{.values = std::vector<std::int16_t>(frames * count), .channels = int(count)};
  std::memcpy(samples.values.data(), packed, samples.values.size() * sizeof samples.values[0]);
  return samples;
}

float peakOf(const std::vector<Signal>& channels) {
  float peak = 1e-6f;
  for (const Signal& channel : channels)
    for (const float value : channel) peak = std::max(peak, std::abs(value));
  return peak;
}

// How much two stretches swing together, from -1 to 1.
float likeness(std::span<const float> one, std::span<const float> other) {
  float together = 0, power = 1e-12f, otherPower = 1e-12f;
  for (std::size_t i = 0; i < one.size(); ++i)
    together += one[i] * other[i], power += one[i] * one[i], otherPower += other[i] * other[i];
  return together / std::sqrt(power * otherPower);
}

// What rings on past the end of a round is heard at the beginning of the next.
void wrap(Signal& signal, std::size_t size) {
  for (std::size_t i = size; i < signal.size(); ++i) signal[i % size] += signal[i];
  signal.resize(size);
}

// The end fades over into the beginning. A hum meets itself in step there, and would swell with every round.
void closeLoop(Signal& signal, std::size_t size) {
  const std::size_t seam = signal.size() - size;
  const float alike = std::max(likeness({&signal[0], seam}, {&signal[size], seam}), 0.f);
  for (std::size_t i = 0; i < seam; ++i) {
    // At i = 0 only signal[size] is heard, which follows signal[size - 1], so the jump back is
    // smooth. The squares of `in` and `out` add up to 1, which keeps the power of unlike noise.
    // Equal stretches would reach 1.414 times their level halfway, and the divisor is 1.414 there
    // too.
    const float share = float(i) / float(seam), in = std::sqrt(share), out = std::sqrt(1 - share);
    signal[i] = (signal[i] * in + signal[size + i] * out) / std::sqrt(1 + 2 * alike * in * out);
  }
  signal.resize(size);
}

Signal renderLoop(const Recipe& recipe) {
  const std::size_t size = samplesIn(recipe.seconds), seam = std::min(samplesIn(kSeam), size / 2);
  // Hums are rendered kSeam too long, so that closeLoop has something to fade. Beats are kept
  // apart because their tails are wrapped round whole instead.
  Signal beats, signal = renderLayers(recipe.layers, recipe.seconds + kSeam, 1, &beats);
  signal.resize(size + seam);
  addRoom(signal, recipe.room, 1.2f, 0);
  closeLoop(signal, size);
  beats.resize(std::max(beats.size(), size) + (recipe.room > 0 ? samplesIn(kRingOut) : 0));
  addRoom(beats, recipe.room, 1.2f, 0);
  wrap(beats, size);
  for (std::size_t i = 0; i < size; ++i) signal[i] += beats[i];
  return signal;
}

Signal renderOnce(const Recipe& recipe) {
  const std::size_t size = samplesIn(recipe.seconds), end = std::min(samplesIn(kSeam), size / 2);
  Signal signal = renderLayers(recipe.layers, recipe.seconds, 1);
  signal.resize(size);
  addRoom(signal, recipe.room, 1.2f, 0);
  // Counts back from the last sample, which becomes 0. The factor 3 leaves the fade only the last
  // third of the stretch.
  for (std::size_t i = 0; i < end; ++i) signal[size - 1 - i] *= std::min(float(i) / float(end) * 3, 1.f);
  return signal;
}

Samples renderEffect(const Recipe& recipe) {
  std::vector<Signal> mono{recipe.loop ? renderLoop(recipe) : renderOnce(recipe)};
  const float factor = recipe.volume / peakOf(mono);
  return interleave(std::move(mono), factor);
}

void addTrack(std::vector<Signal>& stereo, const Recipe& recipe, const Track& track) {
  // A pan of -1 gives the angle 0 and the left side alone, and 0 gives 0.707 on both sides, so the
  // power is the same wherever the track sits.
  const float beat = 60 / recipe.tempo, turn = (track.pan + 1) * kPi / 4;
  // Notes of equal key and length are rendered once. Force is no part of the key, as it is applied
  // later as gain.
  std::map<std::pair<float, float>, Signal> played;
  Dice hand(track.notes.size());  // no player strikes twice alike
  float length = 0;
  const std::vector<Note> notes = recipe.notesOf(track, length);
  for (float start = 0; length > 0 && start < recipe.beats - 0.01f; start += length)
    for (const Note& note : notes) {
      // This ends the pass rather than skipping one note, which counts on notes sorted by beat.
      if (start + note.beat >= recipe.beats) break;
      Signal& sound = played[{note.key, note.beats}];
      if (sound.empty())
        sound = renderLayers(instruments().at(track.instrument), note.beats * beat * 0.94f,
                             440 * std::exp2((note.key - 69) / 12));
      const float gain = track.gain * note.force * hand.between(0.88f, 1);
      const float left = gain * std::cos(turn), right = gain * std::sin(turn);
      const std::size_t first = samplesIn((start + note.beat) * beat + hand.between(0, 0.006f));
      for (std::size_t i = 0; i < sound.size() && first + i < stereo[0].size(); ++i)
        stereo[0][first + i] += sound[i] * left, stereo[1][first + i] += sound[i] * right;
    }
}

Samples renderScore(const Recipe& recipe) {
  const std::size_t size = samplesIn(recipe.duration());
  std::vector<Signal> stereo(2);
  for (Signal& signal : stereo) signal.resize(size + samplesIn(kRingOut));
  for (const Track& track : recipe.tracks) addTrack(stereo, recipe, track);
  for (const int side : {0, 1}) {
    Signal& signal = stereo[side];
    // The room comes before wrap, so that its tail too is carried to the beginning of a loop.
    addRoom(signal, recipe.room, 2.2f, side);
    addTreble(signal, recipe.treble);
    if (recipe.loop) wrap(signal, size);
    signal.resize(size);
  }
  // One factor serves both sides, or the balance between them would shift.
  const float factor = recipe.volume / peakOf(stereo);
  return interleave(std::move(stereo), factor);
}

}  // namespace

Samples render(const Recipe& recipe) { return recipe.tracks.empty() ? renderEffect(recipe) : renderScore(recipe); }

}  // namespace engine::audio
