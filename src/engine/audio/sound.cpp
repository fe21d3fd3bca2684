/*
 * Plays clips, computed from recipes or read from Ogg files, as voices mixed into one stereo
 * stream. Once a frame advance copies the sources' settings into their voices, works out the gains
 * and attaches finished samples; mixInto, on the device's thread, reads those samples and moves
 * the cursors. The two meet at the voices, under one mutex, while the clips and group volumes
 * belong to the game's thread. Clips are made on further threads and arrive through shared
 * futures, so a voice may keep time before it can be heard.
 */
#include "engine/sound.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <future>
#include <mutex>
#include <thread>

#include "engine/audio/mixer.h"
#include "engine/audio/recipe.h"
#include "engine/data.h"
#include "engine/texts.h"
#include "engine/world_state.h"

namespace engine {
namespace {

using audio::Samples;
constexpr int kDeviceRate = 48000;
constexpr int kMostAlike = 5;      // voices of one clip at a time
constexpr float kMixerLag = 0.3f;  // s that a finished voice is kept for the device to catch up
constexpr float kKeptClip = 1;     // s; longer ones leave the memory when nobody has wanted them for so long:
constexpr float kForgottenAfter = 10;
constexpr std::size_t kLargestFile = 100'000'000;  // samples

using Made = std::shared_future<std::shared_ptr<const Samples>>;

struct Clip {
  const audio::Recipe* recipe = nullptr;  // none: a file
  Made made;
  double wantedAt = 0;

  std::shared_ptr<const Samples> samples() const {
    // Asks without waiting: a clip still being made gives null, and the frame goes on.
    return made.valid() && made.wait_for(std::chrono::seconds(0)) == std::future_status::ready ? made.get() : nullptr;
  }
  float duration() const {
    if (recipe) return recipe->duration();
    // A file has length 0 until it is read, whereas a recipe knows its length before anything is
    // computed.
    const auto read = samples();
    return read ? float(read->frames()) / float(read->rate) : 0;
  }
};

struct Voice {
  std::uint32_t id = 0;
  Clip* clip = nullptr;
  Ref<Sound> source;
  Vec2 place;
  float volume = 1, pitch = 1, range = 0, detune = 1;
  bool loop = false, stopped = false;
  SoundGroup group = SoundGroup::Effect;
  double position = 0, sinceEnd = 0;  // s, by the game's clock

  // The mixer's side.
  std::shared_ptr<const Samples> samples;
  // Apart from position, which runs from the start: the cursor rests until there are samples, so a
  // late clip is still heard from its beginning.
  double cursor = 0;  // s
  // Left and right: what the next block ends with, and what the last one ended with.
  float wanted[2] = {}, gains[2] = {};

  bool isOver() const { return stopped || (!loop && position >= clip->duration()); }
};

enum class Output { None, Device, Caller };

struct Mixer {
  std::mutex mutex;  // guards the voices
  std::vector<Voice> voices;
  std::uint32_t lastId = 0;
  // Voices keep pointers into this map. Its nodes do not move and none is erased; an entry is
  // replaced in place.
  std::map<std::string, Clip, std::less<>> clips;
  std::array<float, 5> decibels{};
  Vec2 listener;
  Output output = Output::None;
  SDL_AudioDeviceID device = 0;
  Dice dice;
};

Mixer& mixer() {
  static Mixer& one = *new Mixer;
  return one;
}

Clip* findClip(std::string_view name) {
  if (const auto known = mixer().clips.find(name); known != mixer().clips.end()) return &known->second;
  const auto recipe = audio::recipes().find(name);
  return recipe == audio::recipes().end() ? nullptr : &(mixer().clips[recipe->first] = {&recipe->second});
}

Clip& clipOrBeep(std::string_view name) {
  if (Clip* clip = findClip(name)) return *clip;
  warnOnce(join("there is no sound \"", name, '"'));
  static const audio::Recipe beep{.seconds = 0.15f, .volume = 0.2f, .layers = {{.pitch = {880}}}};
  // The beep is kept under the empty name. Handing on what was already made saves computing it
  // again for the next missing sound.
  return mixer().clips[""] = {&beep, mixer().clips[""].made};
}

// In play the work is done on a thread; tests and scripts must not depend on how long it takes.
Made inBackground(std::function<std::shared_ptr<const Samples>()> work) {
  std::packaged_task task(std::move(work));
  // Unlike one from std::async, this future does not block when it is dropped, so a clip can be
  // replaced while its work is still running.
  Made made = task.get_future();
  if (World::get().inRealTime)
    std::thread(std::move(task)).detach();
  else
    task();
  return made;
}

void prepare(Clip& clip) {
  // Renewed even when the clip is already made, since advance goes by it in forgetting clips.
  clip.wantedAt = realTime();
  if (!clip.made.valid())
    clip.made = inBackground([recipe = clip.recipe] {
      static std::mutex computing;  // one tune at a time: each takes tens of megabytes until it is done
      std::unique_lock alone(computing, std::defer_lock);
      if (!recipe->tracks.empty()) alone.lock();
      return std::make_shared<Samples>(audio::render(*recipe));
    });
}

std::shared_ptr<const Samples> readOgg(const std::string& path) {
  OggVorbis_File file;
  if (ov_fopen(path.c_str(), &file) != 0) return nullptr;
  auto samples = std::make_shared<Samples>();
  samples->channels = ov_info(&file, -1)->channels;
  samples->rate = int(ov_info(&file, -1)->rate);
  std::int16_t block[4096];
  long size;
  while ((size = ov_read(&file, reinterpret_cast<char*>(block), sizeof block, 0, 2, 1, nullptr)) > 0 &&
         samples->values.size() < kLargestFile)
    samples->values.insert(samples->values.end(), block, block + size / 2);
  ov_clear(&file);
  // A size of 0 means the end was reached. A read error leaves it negative and the size limit
  // leaves it positive, and both give null instead of half a clip.
  return size == 0 && samples->frames() > 0 ? samples : nullptr;
}

float gainOf(SoundGroup group) {
  const float decibels = mixer().decibels[int(group)];
  // -20 dB gives 0.1 and 0 dB gives 1; from -80 dB down it is silence.
  return decibels <= -80 ? 0 : std::pow(10.f, decibels / 20);
}

void follow(Voice& voice) {
  const Sound* source = voice.source.get();
  // A loop has no end of its own, so it stops with its source. Other voices play on with the last
  // values they were given.
  if (voice.loop && !(source && source->isRunning())) voice.stopped = true;
  if (!source || voice.stopped) return;
  voice.place = source->object().place();
  voice.volume = source->mute ? 0 : source->volume;
  voice.pitch = source->pitch > 0 ? std::min(source->pitch, 8.f) : 0;
  voice.range = source->range;
  voice.group = source->group;
  // A voice that is over stays over, even if its source is set to loop afterwards.
  if (!voice.isOver()) voice.loop = source->loop;
}

void setGains(Voice& voice) {
  float gain = voice.stopped ? 0 : clamp(voice.volume, 0, 2) * gainOf(SoundGroup::Master), pan = 0;
  if (voice.group != SoundGroup::Master) gain *= gainOf(voice.group);
  if (voice.loop && voice.group == SoundGroup::Effect && timeScale() == 0) gain = 0;  // engines rest in the menu
  if (voice.range > 0) {
    const Vec2 away = voice.place - mixer().listener;
    // The factor 1.15 gives full volume over the first 13% of the range. Halfway out, nearness is
    // 0.575, and its square leaves a third of the gain.
    const float nearness = clamp((1 - length(away) / voice.range) * 1.15f, 0, 1);
    gain *= nearness * nearness;
    pan = clamp(away.x / 14, -0.7f, 0.7f);
  }
  // Written this way round, the test also turns a gain that is not a number into silence.
  if (!(gain > 0)) gain = pan = 0;
  voice.wanted[0] = gain * std::min(1 - pan, 1.f);
  voice.wanted[1] = gain * std::min(1 + pan, 1.f);
  // A clip is computed once somebody can hear it, and being heard renews its stamp each frame.
  if (gain > 0 && voice.clip->recipe) prepare(*voice.clip);
  // The voice shares ownership of its samples, so it can finish even if the clip is forgotten
  // meanwhile.
  if (voice.samples || !(voice.samples = voice.clip->samples())) return;
  if (voice.cursor == 0 && !voice.loop) std::ranges::copy(voice.wanted, voice.gains);  // a bang does not fade in
}

std::uint32_t start(std::string_view name, Voice voice) {
  Mixer& all = mixer();
  voice.clip = &clipOrBeep(name);
  const float vary = voice.clip->recipe ? voice.clip->recipe->vary : 0;
  // A vary of 0.1 gives a factor between 0.9 and 1.1, drawn once for the whole voice.
  voice.detune = all.dice.between(1 - vary, 1 + vary);
  voice.id = ++all.lastId;
  follow(voice);
  const std::lock_guard lock(all.mutex);
  all.voices.push_back(voice);
  return voice.id;
}

// Runs `call` on a voice that is still going.
template <class Call>
bool withVoice(std::uint32_t id, Call&& call) {
  // The mutex does not nest: `call` must not start a voice or look one up.
  const std::lock_guard lock(mixer().mutex);
  // The search needs the voices sorted by id. They are, because ids rise, new voices go to the end
  // and erasing keeps the order.
  const auto found = std::ranges::lower_bound(mixer().voices, id, {}, &Voice::id);
  if (found == mixer().voices.end() || found->id != id || found->isOver()) return false;
  call(*found);
  return true;
}

void mixVoice(Voice& voice, std::span<float> stereo) {
  const Samples& samples = *voice.samples;
  const std::size_t count = stereo.size() / 2, frames = samples.frames();
  // In frames of the clip for one frame of the device: 32000 / 48000, or two thirds, at normal
  // pitch.
  const double stride = double(voice.pitch) * voice.detune * samples.rate / kDeviceRate;
  double cursor = voice.cursor * samples.rate;
  const bool silent = voice.gains[0] + voice.gains[1] + voice.wanted[0] + voice.wanted[1] == 0;
  // An unheard voice still moves on, so it comes back at the right place.
  if (silent) cursor += stride * double(count);
  for (std::size_t i = 0; i < count && !silent; ++i, cursor += stride) {
    if (cursor >= double(frames) && !voice.loop) break;
    if (cursor >= double(frames)) cursor = std::fmod(cursor, double(frames));
    // The last frame blends into the first, which closes a loop without a gap.
    const auto at = std::size_t(cursor), next = at + 1 == frames ? 0 : at + 1;
    for (const int side : {0, 1}) {
      // A mono clip gives its one channel to both sides.
      const std::int16_t* channel = &samples.values[std::min(side, samples.channels - 1)];
      const float value = mix(channel[at * samples.channels], channel[next * samples.channels], float(cursor - at));
      // The gain slides from the old value to the new one across the block, as a sudden step would
      // click.
      stereo[2 * i + side] += value / 32768 * mix(voice.gains[side], voice.wanted[side], float(i) / float(count));
    }
  }
  voice.cursor = cursor / samples.rate;
  std::ranges::copy(voice.wanted, voice.gains);
}

}  // namespace

COMPONENT(Sound);

void Sound::fields(Fields& f) {
  f("clip", clip);
  f("volume", volume);
  f("pitch", pitch);
  f("loop", loop);
  f("mute", mute);
  f("autoplay", autoplay);
  f("range", range);
  f("group", group, {"master", "music", "effect", "background", "button"});
}

void Sound::validate(Problems& problems) {
  problems.require(clip.empty() || sound::exists(clip), join("there is no sound \"", clip, '"'));
}

void Sound::play() {
  // A loop or a piece of music replaces itself, while a single shot may overlap the one before.
  if (loop || group == SoundGroup::Music) stop();
  withVoice(voice_, [](Voice& voice) { voice.source = nullptr; });  // the last shot rings out
  due_ = false;
  if (!clip.empty() && object().inWorld()) voice_ = start(clip, {.source = this});
}

void Sound::stop() {
  due_ = false;
  withVoice(voice_, [](Voice& voice) { voice.stopped = true; });
}

bool Sound::isPlaying() const {
  return due_ || withVoice(voice_, [](Voice&) {});
}

float Sound::position() const {
  double seconds = 0;
  withVoice(voice_, [&](Voice& voice) { seconds = voice.position; });
  return float(seconds);
}

void Sound::position(float seconds) {
  // An autoplay still pending is started first, so that there is a voice to move.
  if (due_) play();
  withVoice(voice_, [&](Voice& voice) { voice.position = voice.cursor = seconds > 0 ? seconds : 0; });
}

void Sound::enabled() { due_ = autoplay && !clip.empty(); }

void Sound::lateFrame() {
  if (due_) play();  // not at once: the spawner may still write its fields
}

void Sound::disabled() {
  if (loop || group == SoundGroup::Music || closing()) stop();
  // stop has cleared due_ for loops and music. What is left is a single shot whose object was
  // disabled before its first lateFrame, and it is still heard.
  if (due_) play();
}

namespace sound {

void play(std::string_view clip, SoundGroup group, float volume) {
  if (!clip.empty()) start(clip, {.volume = volume, .group = group});
}

void playAt(std::string_view clip, Vec2 place, float volume) {
  if (!clip.empty()) start(clip, {.place = place, .volume = volume, .range = 30});
}

void listener(Vec2 place) { mixer().listener = place; }
void groupVolume(SoundGroup group, float decibels) { mixer().decibels[int(group)] = clamp(decibels, -100, 0); }
float groupVolume(SoundGroup group) { return mixer().decibels[int(group)]; }
bool exists(std::string_view clip) { return findClip(clip); }

float duration(std::string_view name) {
  const Clip* clip = findClip(name);
  return clip ? clip->duration() : 0;
}

void loadFile(const std::string& clip, const std::string& path) {
  // A file takes the place of a recipe of the same name, because findClip looks here first.
  mixer().clips[clip] = {nullptr, inBackground([path] { return readOgg(path); })};
}

FileState fileState(std::string_view name) {
  const Clip* clip = findClip(name);
  // This answers for files alone; a recipe's clip counts as failed.
  if (!clip || clip->recipe) return FileState::Failed;
  if (clip->made.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return FileState::Loading;
  return clip->samples() ? FileState::Ready : FileState::Failed;
}

}  // namespace sound

namespace audio {

void open() {
  SDL_AudioSpec wanted{.freq = kDeviceRate, .format = AUDIO_F32SYS, .channels = 2, .samples = 1024};
  wanted.callback = [](void*, Uint8* bytes, int size) {
    mixInto({reinterpret_cast<float*>(bytes), size / sizeof(float)});
  };
  // No changes to the format are allowed, so SDL converts if it must, and kDeviceRate holds for
  // the mixer.
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
      !(mixer().device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0)))
    return warnOnce(join("no sound: ", SDL_GetError()));
  mixer().output = Output::Device;

  // Short clips are computed ahead, one after the other. A longer one takes no more than a frame when it is wanted.
  std::vector<std::packaged_task<std::shared_ptr<const Samples>()>> tasks;
  // The futures are in place before the thread starts, so prepare finds them and computes no clip
  // twice.
  for (const auto& [name, recipe] : recipes())
    if (recipe.duration() < kKeptClip)
      findClip(name)->made =
          tasks.emplace_back([&made = recipe] { return std::make_shared<Samples>(render(made)); }).get_future();
  std::thread([all = std::move(tasks)]() mutable {
    for (auto& task : all) task();
  }).detach();
  SDL_PauseAudioDevice(mixer().device, 0);
}

void close() {
  // Closing waits for a running callback, which needs the mutex, so it must not be held here.
  // Clearing the id makes a second close harmless.
  if (mixer().device) SDL_CloseAudioDevice(std::exchange(mixer().device, 0));
  mixer().output = Output::None;
}

void listenWithoutDevice() { mixer().output = Output::Caller; }

void advance() {
  Mixer& all = mixer();
  const std::lock_guard lock(all.mutex);
  std::erase_if(all.voices, [](const Voice& voice) { return voice.sinceEnd > kMixerLag; });
  for (Voice& voice : all.voices) {
    follow(voice);
    voice.position += realFrameTime() * voice.pitch;
    if (const float length = voice.clip->duration(); voice.loop && length > 0 && voice.position >= length)
      voice.position = std::fmod(voice.position, length);
    if (voice.isOver()) voice.sinceEnd += realFrameTime();
  }
  // Up to here time passes the same with or without a device; the rest serves the ear.
  if (all.output == Output::None) return;

  std::map<const Clip*, int> alike;
  // From the newest to the oldest, so that a sixth audible voice of a clip silences the oldest.
  // The left gain is enough to test, as pan leaves at least 0.3 of it.
  for (auto voice = all.voices.rbegin(); voice != all.voices.rend(); ++voice) {
    setGains(*voice);
    if (voice->wanted[0] > 0 && ++alike[voice->clip] > kMostAlike) voice->wanted[0] = voice->wanted[1] = 0;
  }
  // Files are left out, since they have no recipe to be made from again.
  for (auto& [name, clip] : all.clips)
    if (clip.recipe && clip.made.valid() && clip.duration() >= kKeptClip &&
        realTime() > clip.wantedAt + kForgottenAfter)
      clip.made = {};
}

void mixInto(std::span<float> stereo) {
  // mixVoice adds to what is there, so the block has to start from silence.
  std::ranges::fill(stereo, 0.f);
  const std::lock_guard lock(mixer().mutex);
  for (Voice& voice : mixer().voices)
    if (voice.samples) mixVoice(voice, stereo);
  for (float& value : stereo) value = std::tanh(value * 0.8f);  // a battle grows dense, never harsh
}

}  // namespace audio
}  // namespace engine
