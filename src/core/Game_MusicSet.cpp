#include "core/Game_MusicSet.h"

#include "core/Game.h"
#include "engine/platform.h"
#include "engine/sound.h"

COMPONENT(Game_MusicSet);

namespace {

const char* const kHelp =
    "格式OGG、命名格式：  开场：BGM_Start.ogg |野外：BGM_MapWorld.ogg |洞穴：BGM_MapCave.ogg |工厂：BGM_MapFactory.ogg "
    "|"
    "基地：BGM_MapBase.ogg |酒吧：BGM_MapBar.ogg |城镇：BGM_MapTown.ogg |赛车：BGM_MapRaceCar.ogg |"
    "斗兽场：BGM_MapColosseum.ogg |回忆：BGM_MapDreamStory.ogg |游戏机：BGM_InGame.ogg |普通战斗：BGM_Fight.ogg |"
    "精英级战斗：BGM_EliteFight.ogg |特殊级战斗：BGM_RareFight.ogg |领主级战斗：BGM_BossFight.ogg |"
    "世界级战斗：BGM_NoaFight.ogg |阵亡：BGM_Dead.ogg ";

std::string ownClip(const std::string& track) { return "own_" + track; }

bool mayUseFiles() {
  for (const char* permission :
       {"android.permission.WRITE_EXTERNAL_STORAGE", "android.permission.READ_EXTERNAL_STORAGE"}) {
    if (platform::hasPermission(permission)) continue;
    platform::requestPermission(permission);
    return false;
  }
  return true;
}

}  // namespace

void Game_MusicSet::started() {
  Can = mayUseFiles();
  if (!Can) return;
  FilePath = platform::persistentFolder() + "/Gearfall_MusicMod";
  TxtPath = FilePath + "/Music_List.txt";
  platform::createFolder(FilePath);

  if (IsStartScene) {
    platform::writeFile(TxtPath, kHelp);
    GetPlayingMusic("BGM_Start");
  } else {
    for (const auto& [name, track] : Game::kTracks) GetPlayingMusic(name);
  }
}

void Game_MusicSet::GetPlayingMusic(const std::string& Name) {
  const std::string file = FilePath + "/" + Name + ".ogg";
  if (!Can || !platform::fileExists(file)) return;
  sound::loadFile(ownClip(Name), file);
  loading.push_back(Name);
}

void Game_MusicSet::frame() {
  std::erase_if(loading, [this](const std::string& track) {
    const sound::FileState state = sound::fileState(ownClip(track));
    if (state == sound::FileState::Ready) install(track);
    return state != sound::FileState::Loading;
  });
}

void Game_MusicSet::install(const std::string& track) {
  Sound& music = object().get<Sound>();
  if (IsStartScene) music.clip = ownClip(track);
  for (const auto& [name, field] : Game::kTracks)
    if (name == track) object().get<Game>().*field = ownClip(track);
  if (track == "BGM_MapWorld") object().get<Game>().BGM_MapWorldNight = ownClip(track);  // one file for day and night
  if (!music.clip.empty()) music.play();
}
