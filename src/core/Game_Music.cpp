// Which track plays.
#include <algorithm>

#include "core/Game.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"

const std::array<std::pair<const char*, Game::Track>, 16> Game::kTracks = {{
    {"BGM_MapWorld", &Game::BGM_MapWorld},
    {"BGM_MapCave", &Game::BGM_MapCave},
    {"BGM_MapFactory", &Game::BGM_MapFactory},
    {"BGM_MapBase", &Game::BGM_MapBase},
    {"BGM_MapBar", &Game::BGM_MapBar},
    {"BGM_MapTown", &Game::BGM_MapTown},
    {"BGM_MapDreamStory", &Game::BGM_MapDreamStory},
    {"BGM_MapRaceCar", &Game::BGM_MapRaceCar},
    {"BGM_MapColosseum", &Game::BGM_MapColosseum},
    {"BGM_InGame", &Game::BGM_InGame},
    {"BGM_Fight", &Game::BGM_Fight},
    {"BGM_EliteFight", &Game::BGM_EliteFight},
    {"BGM_RareFight", &Game::BGM_RareFight},
    {"BGM_BossFight", &Game::BGM_BossFight},
    {"BGM_NoaFight", &Game::BGM_NoaFight},
    {"BGM_Dead", &Game::BGM_Dead},
}};

// The track that is playing already goes on.
void Game::play(Track track) {
  Sound& music = object().get<Sound>();
  if (music.clip == this->*track && music.isPlaying()) return;
  music.clip = this->*track;
  music.play();
}

// The hour of arrival decides: dusk and dawn never cut a tune off.
void Game::chooseAreaMusic() {
  static constexpr Track byID[] = {&Game::BGM_MapWorld, &Game::BGM_MapCave,       &Game::BGM_MapFactory,
                                   &Game::BGM_MapBase,  &Game::BGM_MapBar,        &Game::BGM_MapRaceCar,
                                   &Game::BGM_MapTown,  &Game::BGM_MapDreamStory, &Game::BGM_InGame,
                                   &Game::BGM_Fight,    &Game::BGM_BossFight,     &Game::BGM_NoaFight};
  BGM_ID_Before = BGM_ID;
  BGM_MapNow = byID[BGM_ID >= 0 && BGM_ID < std::ssize(byID) ? BGM_ID : 0];
  if (BGM_MapNow == &Game::BGM_MapWorld && InNight_on) BGM_MapNow = &Game::BGM_MapWorldNight;
  BGM_musicTime = 0;
}

// None: whatever plays goes on.
Game::Track Game::trackOfTheTick() {
  if (BGM_specificID == "RaceCar") return &Game::BGM_MapRaceCar;
  if (BGM_specificID == "Colosseum") return &Game::BGM_MapColosseum;
  if (!std::exchange(BGM_specificID, "").empty()) return nullptr;
  if (UI_fire::tip_on && !IsFire) return BGM_MapNow;

  if (Noa_on || Boss_on) {
    Boss_on_timer = -5;
    return Noa_on ? &Game::BGM_NoaFight : &Game::BGM_BossFight;
  }
  if (++Boss_on_timer < 0) return nullptr;
  return RareFight_on ? &Game::BGM_RareFight : EliteFight_on ? &Game::BGM_EliteFight : &Game::BGM_Fight;
}

void Game::playMusicOfTheTick() {
  if (BGM_MapNow && BGM_ID != BGM_ID_Before) chooseAreaMusic();  // the area changed its mind when it started

  if (!UI_fire::UI_open) {
    if (const Track track = trackOfTheTick()) play(track);
    Sound& music = object().get<Sound>();
    // Going back by a frame or two would only be heard as a click.
    if (BGM_musicTime >= 1 && std::abs(music.position() - BGM_musicTime) > 0.1f)
      music.position(clamp(BGM_musicTime, 0, std::max(0.f, sound::duration(music.clip) - 0.01f)));
    BGM_musicTime = 0;
  }
  Boss_on = Noa_on = RareFight_on = EliteFight_on = false;
}

// In a town it is the tune that plays anyway, and nobody is to hear the same bars twice.
void Game::playMenuMusic() {
  const Track track = PlayGame_on && UI_fire::UI_Num == 2 ? &Game::BGM_InGame : &Game::BGM_MapTown;
  if (object().get<Sound>().clip != this->*track) rememberMusicPosition();
  play(track);
}

void Game::rememberMusicPosition() {
  const float position = object().get<Sound>().position();
  if (BGM_musicTime == 0 && position >= 1) BGM_musicTime = position;
}
