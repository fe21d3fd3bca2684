#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Lets the player replace any track with an OGG file of his own, named like the track. A file that is missing or
// cannot be played leaves the built-in one. It sits beside the music source, in the title scene and in the world.
class Game_MusicSet : public Component {
 public:
  bool IsStartScene = false;  // writes the help file, and loads only the title's track
  bool Can = true;            // the device lets us at its files
  std::string FilePath, TxtPath;

  void GetPlayingMusic(const std::string& Name);  // begins to load that track's file

  void fields(Fields& f) override { f("IsStartScene", IsStartScene); }
  void started() override;
  void frame() override;

 private:
  void install(const std::string& track);

  std::vector<std::string> loading;
};
