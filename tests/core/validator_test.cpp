#include <algorithm>
#include <filesystem>

#include "app/script.h"
#include "engine/platform.h"
#include "support/testing.h"

TEST(Validator, FindsWhatWouldOnlyShowInPlay) {
  const struct {
    const char *file, *content, *complaint;
  } planted[] = {
      {"units/drop", "{extends: Npc_ant_1, Npc_ant_1: {drops: [Items_FormicAcit]}}", "no item Items_FormicAcit"},
      {"units/prize", "{extends: Npc_Boss_StarAnt, Npc_Boss_StarAnt: {prize: [Fupau, 3]}}", "no part Fupau3"},
      {"units/timer", "{extends: Npc_Boss_StarAnt, Npc_Boss_StarAnt: {Kill: Boss_Star}}", "no timer Boss_Star_Timer"},
      {"units/box", "{extends: Npc_Boss_StarAnt, Npc_Boss_StarAnt: {Hit_box: {shots: none}}}", "Hit_box has no shots"},
      {"units/state",
       "{extends: Npc_ant_1, Npc_ant_1: {Npc_an: ./Legs}, children: {Legs: {states: {Wait: {}, Rnu: {}}}}}",
       "lacks the state Run"},
      {"units/Npc_Hyaena", "{extends: Npc_Hyena}", "Npc_Hyaena.yaml:1: neither a slot"},
      {"units/face", "{extends: Npc_ant_1, RoleAttributes: {IconName: Npc_9001}}", "Npc_9001"},
      {"units/passer", "{extends: figure_person, Apc_NpcSay: {PasserbyIcon: Npc_9002}}", "Npc_9002"},
      {"areas/door",
       "{extends: gate, PlayerInTown: {TagScene_ID: Scene_Lado, TagOutDian_ID: OutDian_Scene_Start_To_Out}}",
       "lies in Scene_Start, not in Scene_Lado"},
      {"areas/visit", "{Map_Apc_Open: {FeederTask_Save: Stage, Num: 3, Npc_InstantiateID: 1}}", "cannot spawn slot 1"},
      {"arrivals/OutDian_Scene_Lado_To_Ladu", "{}", "Scene_Ladu, which is missing"},
  };
  const std::filesystem::path folder = makeTemporaryFolder();
  for (const auto& each : planted) {
    const std::filesystem::path file = folder / join(each.file, ".yaml");
    std::filesystem::create_directories(file.parent_path());
    platform::writeFile(file, each.content);
  }
  addDataFolder(folder);

  const std::vector<std::string> problems = validateData();
  std::filesystem::remove_all(folder);
  for (const auto& each : planted)
    EXPECT_TRUE(std::ranges::any_of(problems, [&](const std::string& said) {
      return said.find(each.complaint) != said.npos;
    })) << each.file;
}
