#pragma once
// Sound. A clip is named by its recipe in data/sound (see docs/sound.md) or by `loadFile`.
#include <string>
#include <string_view>

#include "engine/object.h"

namespace engine {

enum class SoundGroup { Master, Music, Effect, Background, Button };

// A source that follows its object. Every field may be written at any time.
class Sound final : public Component {
 public:
  std::string clip;  // a change is heard at the next play()
  float volume = 1, pitch = 1;
  bool loop = false, mute = false;
  bool autoplay = true;  // whenever it is switched on
  float range = 30;      // silent this far from the listener; 0: heard everywhere alike
  SoundGroup group = SoundGroup::Effect;

  void play();  // from the beginning
  void stop();
  bool isPlaying() const;
  float position() const;  // seconds into the clip
  void position(float seconds);

  void fields(Fields&) override;
  void validate(Problems&) override;
  void enabled() override;
  void lateFrame() override;
  void disabled() override;  // a loop stops, a single sound rings out

 private:
  std::uint32_t voice_ = 0;
  bool due_ = false;
};

namespace sound {

void play(std::string_view clip, SoundGroup = SoundGroup::Effect, float volume = 1);  // heard everywhere alike
void playAt(std::string_view clip, Vec2 place, float volume = 1);
void listener(Vec2 place);
void groupVolume(SoundGroup, float decibels);  // -100 to 0
float groupVolume(SoundGroup);
bool exists(std::string_view clip);
float duration(std::string_view clip);

// Reads an OGG file in the background; when it is Ready, `clip` names it.
enum class FileState { Loading, Ready, Failed };
void loadFile(const std::string& clip, const std::string& path);
FileState fileState(std::string_view clip);

}  // namespace sound
}  // namespace engine
