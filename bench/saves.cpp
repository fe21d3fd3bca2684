// An export and an import with the way to the disk, and what any text may cost whoever pastes it.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "app/script.h"
#include "engine/loop.h"
#include "engine/platform.h"
#include "hud/UI_All.h"
#include "items/Game_TankWeapon.h"
#include "save/Game_Save.h"
#include "save/SaveMembers.h"
#include "save/UI_Start.h"
#include "support/stage.h"

namespace {

// Every item held, every slot filled, everybody's mailbox full and three hundred kinds of enemy met.
struct LateGame {
  LateGame() {
    loop::persistentFolder(folder);
    openStores(folder);
    secure().setText("Name", "阿铁");
    secure().setInt("Game_timer", 360'000);
    for (const std::string& id : savedItems()) secure().setInt(id, 99);
    for (const parts::Kind kind : parts::Kinds)
      for (int slot = 0; slot < Game_TankWeapon::ListMax; ++slot)
        secure().setText(parts::instanceKey(kind, slot) + "_Id", parts::word(kind) + "9");
    for (int name = 0; name < 300; ++name) plain().setText(join("Kill_NpcName_", name), join("enemy_", name));
    for (const SaveMember& member : saveMembers())
      for (const SaveMember::Entry& entry : member.entries) {
        if (member.name == "TeamApc_Email") plain().setInt(entry.key, 1);
        if (member.name == "Email_SendTagName_Message_List")
          plain().setText(entry.key, "明天早上在拉多镇的酒吧门口见，别迟到");
      }
    // Written out here, so that the first measured pass does not pay for the setup's own writes.
    flushStores();
  }
  // The controller goes first, while the stores are still open, and the stores are closed before
  // their folder is deleted.
  ~LateGame() {
    destroy(controller);
    runFrames(1);
    UI_All::OpenOrClose_UI(UI_All::GeneralTip, false);
    closeStores();
    std::filesystem::remove_all(folder);
  }
  // Members are initialised before the constructor's body runs, so the folder exists by the time
  // the stores are opened in it.
  std::string folder = makeTemporaryFolder();
  Object& controller = spawn("Game_Save: {}");
};

void SaveExport(benchmark::State& state) {
  const LateGame game;
  for (auto _ : state) Game_Save::SaveJsonData();
  state.counters["pages"] = Game_Save::CopyBuffer_Max;
}

void SaveImport(benchmark::State& state) {
  const LateGame game;
  // One export supplies the file that each pass of the loop reads back.
  Game_Save::SaveJsonData();
  for (auto _ : state) {
    // Emptying the stores is not part of an import, so it is left out of the time, along with the
    // flush that would otherwise fall to the import.
    state.PauseTiming();
    plain().clear(), secure().clear();
    flushStores();
    state.ResumeTiming();
    Game_Save::Read_Data(0, platform::readFile(Game_Save::JsonPath()).value());
    // Read_Data is judged by the static IsCanRead, with the reason in Read_SaveTip. ReadJsonData
    // is the second half of the import and is timed as well.
    if (!UI_Start::IsCanRead) state.SkipWithError(UI_Start::Read_SaveTip.c_str());
    game.controller.get<Game_Save>().ReadJsonData();
  }
}

void SaveImportOfAMillionObjects(benchmark::State& state) {
  const LateGame game;
  std::string json = "[";
  for (int i = 0; i < 1'000'000; ++i) json += "{},";
  // The closing {} takes the last comma, which makes 1,000,001 objects. The text is built and
  // encrypted once, so that only Read_Data is timed.
  const std::string text = Game_Save::Encrypt(json + "{}]");
  for (auto _ : state) Game_Save::Read_Data(0, text);
}

}  // namespace

// Real time counts the waiting for the disk, which processor time would miss. The benchmark of a
// million objects reads its text from memory and does without it.
BENCHMARK(SaveExport)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(SaveImport)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(SaveImportOfAMillionObjects)->Unit(benchmark::kMillisecond);
