/*
 * Reads the recipes of clips and turns the text of a score into timed notes. A track's words go
 * through ScoreReader, which follows phrases recursively and moves one running beat forward.
 * Scores are tried out while their file is being read, so a wrong word is reported with its place;
 * the check named "sound" later compares the lengths. Recipes and instruments are loaded on first
 * use and then stay for good.
 */
#include "engine/audio/recipe.h"

#include <sstream>

#include "engine/data.h"
#include "engine/texts.h"

namespace engine::audio {
namespace {

// "C4", "F#3", "Bb2"; "x" is a stroke on a drum.
std::optional<float> keyOf(std::string_view name) {
  if (name == "x") return 69;
  // The letter's place in the string is its semitone above C, with blanks for the black keys. C4
  // gives 12 * 5 + 0 = 60, and Bb2 gives 12 * 3 + 11 - 1 = 46.
  const std::size_t letter = name.size() < 2 ? name.npos : std::string_view("C D EF G A B").find(name[0]);
  if (letter == name.npos) return std::nullopt;
  const int shift = name[1] == '#' ? 1 : name[1] == 'b' ? -1 : 0;
  const std::optional<int> octave = parseInt(name.substr(shift ? 2 : 1));
  return octave ? std::optional<float>(12 * (*octave + 1) + int(letter) + shift) : std::nullopt;
}

class ScoreReader {
 public:
  ScoreReader(const Recipe& recipe, const Track& track) : recipe_(recipe), track_(track) {}
  std::vector<Note> notes;
  float beat = 0;

  void read(const std::string& text, int transpose, int depth) {
    std::istringstream words(text);
    for (std::string word; words >> word;)
      if (word != "|") readWord(word, transpose, depth);
  }

 private:
  // Takes "*4", ":1.5" or "^-2" off the end of a word.
  static float takeSuffix(std::string& word, char mark, float absent) {
    const std::size_t at = word.rfind(mark);
    const std::optional<float> number = at == word.npos ? std::nullopt : parseFloat(word.substr(at + 1));
    if (number) word.erase(at);
    return number.value_or(absent);
  }

  void readWord(std::string word, int transpose, int depth) {
    // Suffixes come off from the end, so they are written in the order force, length, shift,
    // repeats. With a step of 0.5, "A4!:2^-12*3" is three notes of key 57, one beat long each, at
    // force 1.3.
    const int times = int(takeSuffix(word, '*', 1));
    transpose += int(takeSuffix(word, '^', 0));
    const float beats = takeSuffix(word, ':', 1) * track_.step;
    const float force = word.ends_with('!') ? 1.3f : word.ends_with('?') ? 0.55f : 1;
    if (force != 1) word.pop_back();
    const auto phrase = recipe_.phrases.find(word);
    for (int i = 0; i < times; ++i) {
      // A phrase takes over the shift and the repeats, but not the length or the force. The depth
      // limit ends a phrase that contains itself: at the eighth level its name is tried as a note,
      // which normally throws.
      if (phrase != recipe_.phrases.end() && depth < 8) {
        read(phrase->second, transpose, depth + 1);
        continue;
      }
      // The notes of a chord such as "C4+E4" share one beat. A rest adds no note, but the beat
      // still moves on.
      for (const std::string& name : word == "-" ? std::vector<std::string>() : split(word, '+')) {
        const std::optional<float> key = keyOf(name);
        if (!key) throw DataError(join('"', name, "\" is neither a note nor a phrase"));
        notes.push_back({beat, beats, *key + transpose, force});
      }
      beat += beats;
    }
  }

  const Recipe& recipe_;
  const Track& track_;
};

const DataCheck scores("sound", [](Problems& problems) {
  for (const auto& [name, recipe] : recipes()) {
    // This also catches a score without a tempo, whose division by zero gives no finite length.
    problems.require(recipe.duration() > 0 && recipe.duration() < 600, name + " has no sensible length");
    for (const Track& track : recipe.tracks) {
      float length = 0;
      recipe.notesOf(track, length);
      // The track must fit into the piece a whole number of times: 8 beats in 32 make 4 rounds,
      // while 12 make 2.67 and are reported.
      const float rounds = recipe.beats / length;
      problems.require(length > 0 && std::abs(rounds - std::round(rounds)) < 1e-3f,
                       join(name, ": ", track.instrument, " has ", length, " beats, the piece ", recipe.beats));
    }
  }
});

}  // namespace

void Layer::fields(Fields& f) {
  // The names stand in the order of Layer::Wave; a new wave goes to the same place in both.
  f("wave", wave, {"sine", "triangle", "square", "saw", "noise", "crackle", "string"});
  f("pitch", pitch);
  f("low", low);
  f("high", high);
  f("glide", glide);
  f("resonance", resonance);
  f("gain", gain);
  f("drive", drive);
  f("at", at);
  f("length", length);
  f("attack", attack);
  f("decay", decay);
  f("sustain", sustain);
  f("release", release);
  f("vibrato", vibrato);
  f("tremolo", tremolo);
  f("bend", bend);
  f("times", times);
  f("every", every);
  f("scatter", scatter);
  f("steps", steps);
}

void Track::fields(Fields& f) {
  f.required("instrument", instrument);
  f.required("notes", notes);
  f("gain", gain);
  f("pan", pan);
  f("step", step);
  f("transpose", transpose);
}

void Recipe::fields(Fields& f) {
  f("seconds", seconds);
  f("volume", volume);
  f("room", room);
  f("vary", vary);
  f("loop", loop);
  f("layers", layers);
  f("tempo", tempo);
  f("beats", beats);
  f("treble", treble);
  f("phrases", phrases);
  f("tracks", tracks);
  // Nothing from here on may call recipes(), which is still building its map while these fields
  // are read.
  if (!f.source()) return;

  // Found now, while file and line are known, and not by the thread that computes the piece.
  try {
    for (const Track& track : tracks) {
      if (!instruments().contains(track.instrument))
        throw DataError(join("there is no instrument \"", track.instrument, '"'));
      float length = 0;
      notesOf(track, length);
    }
  } catch (const DataError& error) {
    f.source()->fail(join(f.source()->key, ": tracks: ", error.what()));
  }
}

std::vector<Note> Recipe::notesOf(const Track& track, float& length) const {
  ScoreReader reader(*this, track);
  reader.read(track.notes, track.transpose, 0);
  length = reader.beat;
  return reader.notes;
}

const std::map<std::string, Recipe, std::less<>>& recipes() {
  // Never freed, so that pointers to recipes stay good, even for a thread still computing when the
  // program ends.
  static const auto& all = *[] {
    auto* read = new std::map<std::string, Recipe, std::less<>>;
    for (const std::string& file : dataFilesIn("sound"))
      if (file != "instruments") Fields::read(dataFile("sound/" + file), *read);
    return read;
  }();
  return all;
}

const std::map<std::string, std::vector<Layer>>& instruments() {
  using Instruments = std::map<std::string, std::vector<Layer>>;
  static const auto& all = *new Instruments(readTable<Instruments>("sound/instruments"));
  return all;
}

}  // namespace engine::audio
