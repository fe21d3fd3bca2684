// The side quests in the order of the road, each with what the one before has left behind, on the save that the main
// story ends with. Minutes long, and run on demand: see docs/scripts.md.
#include <unistd.h>

#include "core/Game_EventTimer.h"
#include "items/Game_Items.h"
#include "story/saves.h"
#include "story/wayfarer.h"
#include "vehicles/Player_Tow.h"

namespace {

class SideQuests : public testing::TestWithParam<int>, public Wayfarer {
 protected:
  struct Chapter {
    const char* name;
    void (*play)();
  };
  static const std::vector<Chapter> kChapters;

  static void goToFloor(int floor) { go(join("NewGrey_CityB", floor, 'F'), "NewGrey_Lift"); }
  static void goToFarm() { go("NewGrey_Top", "NewGrey_inRoom"); }
  static void goToBar() { go("NewGrey_inRoom", "NewGrey_CityB1F"); }

  // ---- Lado ----

  static void mendEliasTank() {
    constexpr int kElia = 2;
    inTank();
    go("Lado_ForestPath", "Lado");
    talkUntil(kElia, 1, 1, "好吧");
    lend("Items_repairkit0", 1);
    talkUntil(kElia, 1, 9999);
    runSeconds(1);
    check(!figure(kElia), "Elia has not left");
  }

  // ---- the Grey base ----

  static void bringMilk() {
    constexpr int kLeo = 17, kLenika = 21;
    inTank();
    go("NewGrey_Down", "NewGrey_MonsterTunnel1");
    onFoot();
    goToFloor(2);
    talkUntil(kLeo, 5, 1, "接受");
    goToFarm();
    gather("Items_CowMilk", 6);
    goToFloor(2);
    talkUntil(kLeo, 5, 9999);
    talk(kLenika, "接受");
    talk(kLenika);
    checkQuest(8, 9999);
  }
  static void takeLeoToTheSewer() {
    constexpr int kLeo = 17, kEtira = 18, kDickel = 16;
    goToFloor(2);
    talkUntil(kLeo, 59, 2);
    talk(kLeo);
    check(Game_Team::isHired("Leo"), "Leo does not come along");
    talk(kEtira);
    goToFloor(1);
    talkUntil(kDickel, 11, 1);
    go("NewGrey_Sewer1F", "NewGrey_Down");
    play("at 20 4\nstick 0 1\nuntil area Scene_NewGrey_Sewer2F within 15\nwait 3\nat -7 0");
    fight([] { return quest(11) == 2; });
    goToFloor(1);
    talkUntil(kDickel, 11, 9999);
  }

  // Five meals make a cook of him.
  static void fillBanbansPot() {
    constexpr int kBanban = 40, kTara = 41;
    lend("Items_Rag", 2);
    goToFloor(1);
    talkUntil(kTara, 17, 9999);
    const std::map<int, std::pair<const char*, const char*>> menus{{14, {"Items_Plant_1", "Items_Fish_1"}},
                                                                   {15, {"Items_Plant_2", "Items_Fish_2"}},
                                                                   {16, {"Items_Plant_3", "Items_Fish_3"}}};
    lend("Items_Bait", 60);
    lend("Items_FishingRod", 4);
    Game_EventTimer::Save_FogGame_PlantTemp = 200;  // the plantation has been left alone for long
    go("Fog_Plant", "Fog");
    for (const auto& [number, menu] : menus) gather(menu.first, 4);
    go("Fog", "NewGrey_Top");
    for (const auto& [number, menu] : menus) gather(menu.second, 3);
    goToFarm();
    std::set<int> served;
    for (int talks = 0; talks < 200 && served.size() < menus.size(); ++talks) {
      talk(kBanban);
      for (const auto& [number, menu] : menus)
        if (quest(number) == 9999 && served.insert(number).second)
          for (const char* item : {menu.first, menu.second}) lend(item, 200);
    }
    check(served.size() == menus.size(), "the pot is not full");
  }

  // ---- the coast of Rock ----

  static void buryTheHunter() {
    inTank();
    go("RockSeaside1F", "Rock");
    talkAbout(9032);
    checkQuest(6, 2);
    go("Rock", "RockSeaside1F");
    play("stick 0 1\nwait 6\nstick off\nwait 1");
    check(bool(Player_Tow::Tank_Tow_obj), "the coffin is lost");
    onFoot();
    use(Player_Tow::Tank_Tow_obj, "the coffin");
    readOn();
    checkQuest(6, 9999);
    checkQuest(9, 1);
  }
  static void helpEliaInTheDrain() {
    constexpr int kEliaAtHome = 104;
    onFoot();
    go("RockSeasideVillage", "RockSeaside2");
    talkUntil(kEliaAtHome, 43, 3);
    awaitQuest(43, 5);
    walkInto("RockSeasideVillage_Sewer1F", {-2, 13}, 0);
    awaitQuest(43, 6);
    play("at -0.6 6.6");
    awaitQuest(43, 8);
    play("at 1 3");
    fight([] { return quest(43) == 10; });
    settle();
    go("RockSeasideVillage", "RockSeasideVillage_Sewer1F");
    awaitQuest(43, 11);
    talk(kEliaAtHome);
  }

  // ---- the train line ----

  static void killTheAmoeba() {
    inTank();
    go("Garbage_MineB1F", "Garbage");
    play("at 10 9\nwait 1\nkey E");
    fight([] { return plain().getInt("Boss_Amoeba_Kill") > 0; });
  }
  static void beatKaluo() {
    constexpr int kKaluoInTheRing = 36, kKaluoBeaten = 37;
    onFoot();
    goToFloor(3);
    talkUntil(kKaluoInTheRing, 4, 1);
    if (Game_Team::isHired("Leo")) sendHome("Leo");
    go("Fog", "NewGrey_Top");
    play("at 0 -22");
    fight([] { return quest(4) >= 2; }, "Npc_Kaluo");
    awaitQuest(4, 3);
    goToFloor(3);
    talkUntil(kKaluoBeaten, 4, 9999);
  }
  static void getMelissaOut() {
    constexpr int kMelissa = 76;
    onFoot();
    go("BenoliResearch1F", "Benoli");
    talkAbout(100110, "是的");
    go("BenoliResearch5F", "BenoliResearch4F");
    talkUntil(kMelissa, 32, 3);
    runSeconds(6);
    fight([] { return quest(32) == 4; }, "Npc_Boss_KingCobra_1");
    const auto isThere = [] { return std::ranges::count(rootObjects(), "Apc_Melissa_1", &Object::name) > 0; };
    hearUntil([&] { return !isThere() && !figure(kMelissa); }, "she does not leave");
  }
  static void breakTheSiege() {
    constexpr int kLukaAtTheStation = 43;
    inTank();
    go("TrainWar", "Train");
    play("at 0 9");
    fight([] { return Game_EventTimer::Event_TrainWar_Timer > 0; });
    go("Train", "TrainWar");
    talkUntil(kLukaAtTheStation, 7, 1);
  }

  // ---- Ur ----

  static void findLukasLeader() {
    constexpr int kLukaReporting = 46, kLukaAtHisBench = 49, kLeland = 9055, kCid = 55;
    onFoot();
    const auto goToOffices = [] { go("UR_Verdict2F", "UR_Verdict_Lift"); };
    goToOffices();
    talkUntil(kLukaReporting, 7, 3);
    talkAbout(kLeland);
    talkUntil(kLukaReporting, 7, 9999);
    goToOffices();
    talk(kLukaAtHisBench);
    check(Game_Team::isHired("Luka"), "Luka does not come along");
    goBy("Train", "OutDian_Scene_Train_To_Out");
    talkUntil(kCid, 13, 5);
  }
  static void huntTheNinthApostle() {
    constexpr int kLouisOnWatch = 33;
    inTank();
    go("UrDesert", "UR");
    onFoot();
    talk(kLouisOnWatch);
    awaitQuest(10, 3);
    const Object& fortress = bossCalled("Boss_Apostle9");
    const Vec2 rope = fortress.toWorld({0, -9.8f});
    play(join("at ", rope.x, ' ', rope.y));
    play("until area Scene_Apostle9_inRoom1F within 20");
    for (int floor = 2; floor <= 5; ++floor)
      walkInto(join("Apostle9_inRoom", floor, 'F'), {0, floor % 2 == 0 ? -7.f : 7.f}, floor % 2 == 0 ? 180 : 0);
    play("at 0 -1");
    fight([] { return quest(10) == 4; }, "Npc_Boss_Apostle9_eyes");
    for (int floor = 4; floor >= 1; --floor)
      walkInto(join("Apostle9_inRoom", floor, 'F'), {0, floor % 2 == 0 ? 7.f : -7.f}, floor % 2 == 0 ? 0 : 180);
    walkInto("UrDesert", {0, 7}, 0);
    awaitQuest(10, 5);
    inTank();
    fight([] { return quest(10) == 9999; }, "Npc_Boss_Apostle9");
  }
  static void bringRochesterStones() {
    inTank();
    go("UR_Verdict1F", "UR");
    lend("Items_MeteoriteStone", 53);
    talkUntil(74, 31, 9999);
  }

  // ---- the friends of the Grey base, now that they know him ----

  static void findLinasBracelet() {
    constexpr int kLina = 15, kLinaAtThePiano = 71, kLinaAtTheGraves = 72;
    onFoot();
    goToFloor(2);
    talkUntil(kLinaAtThePiano, 2, 1);
    goToFarm();
    talkUntil(kLinaAtTheGraves, 2, 3);
    goToFloor(2);
    talkUntil(kLina, 2, 5);
    inTank();
    go("NewGrey_Top", "Fog");
    digUp({26.5f, 12});
    check(count("Items_SilverBracelet") == 1, "no bracelet");
    onFoot();
    goToFloor(2);
    talkUntil(kLina, 2, 9999, "给她");
    talk(kLina);
    check(Game_Team::isHired("Lina"), "Lina does not come along");
  }
  static void nurseTheDog() {
    constexpr int kPasiya = 45;
    sleepUntil(9, 2);
    inTank();
    goBy(plain().getText("Tombstone_FeederTask_00006_MapID").substr(6), "OutDian_Scene_RockSeaside1F_To_Rock");
    talkAbout(9035);
    checkQuest(9, 3);
    onFoot();
    goToFloor(4);
    talkUntil(kPasiya, 9, 6);
    go("NewGrey_Sewer1F", "NewGrey_Down");
    gather("Items_PeristalticCell", 5);
    goToFloor(4);
    talkUntil(kPasiya, 9, 7);
    sleepUntil(9, 8);
    talk(kPasiya);
    checkQuest(9, 9999);
    play("wait 1\ntype \"波奇\"\npress \"确定\"\nuntil text \"以后就叫你波奇吧\" within 3");
    settle();
    play("until units 波奇 == 1 within 3");
  }
  static void welcomeTheFirstTeam() {
    constexpr int kLeoInTheBar = 79, kPalu = 81, kLouisAtTheDock = 83;
    play("protected Hunter_GaE 100\nplain Apc_Louis_feel 100\nwait 1");  // months of milk and meals, and of her company
    onFoot();
    goBy("Fog", "OutDian_Scene_Fog_To_Out");
    checkQuest(33, 1);
    go("NewGrey_Down", "NewGrey_MonsterTunnel3");
    talkAbout(100117);
    checkQuest(33, 2);
    goBy("NewGrey_inRoom", "OutDian_Scene_NewGrey_Down_To_NewGrey_inRoom_Down");
    awaitQuest(33, 3);
    talk(kLeoInTheBar);
    talk(kPalu);
    checkQuest(33, 5);
    goToFloor(6);
    awaitQuest(33, 6);
    goToFloor(6);
    talkUntil(kLouisAtTheDock, 33, 8);
    for (const auto& [item, number] :
         {std::pair{"Items_BossMaterial1", 30}, {"Items_Scrap", 100}, {"Items_Screw", 100}})
      lend(item, number);
    talkUntil(kLouisAtTheDock, 33, 9999, "是的");
    check(count("Items_ShipKey1") == 1, "no key to the ship");
  }
  static void bringPaluHisArm() {
    constexpr int kAdam = 20, kPalu = 81;
    lend("Items_Iron", 30);
    lend("Items_Screw", 30);
    goToFloor(4);
    awaitQuest(58, 2);
    goToFloor(4);
    talk(kPalu);
    awaitQuest(58, 4);
    talkUntil(kAdam, 58, 6);
    sleepUntil(58, 7);
    goToFloor(4);
    awaitQuest(58, 8);
    goToBar();
    talk(kPalu);
    check(Game_Team::isHired("Palu"), "Palu does not come along");
  }
  static void amuseKalan() {
    constexpr int kKalan = 78;
    goToBar();
    talkUntil(kKalan, 60, 2);
    talk(kKalan);
    check(Game_Team::isHired("Kalan"), "Kalan does not come along");
  }

  static Object& bossCalled(const std::string& kill) {
    for (Object* unit : rootObjects()) {
      Object* found = nullptr;
      unit->eachBelow<Enemy>([&](Enemy& enemy) {
        if (enemy.Kill == kill && enemy.hasStarted()) found = &enemy.object();
      });
      if (found) return *found;
    }
    throw std::runtime_error("there is no " + kill);
  }
  static void sleepUntil(int number, int stage) {
    for (int night = 0; night < 60 && quest(number) != stage; ++night) Game::Roll();
    checkQuest(number, stage);
  }
  // What he would have bought or found on the way.
  static void lend(const std::string& item, int number) {
    if (count(item) < number) Game_Items::Get_Items(item, number - count(item), false);
  }
  // Hears whoever has something to say meanwhile.
  static void hearUntil(const Condition& holds, const std::string& fault) {
    for (int second = 0; second < 90 && !holds(); ++second) {
      runSeconds(1);
      settle();
    }
    check(holds(), fault);
  }
  static void awaitQuest(int number, int stage) {
    hearUntil([&] { return quest(number) == stage; }, join("quest ", number, " waits for ", stage));
  }

  static void strengthen() {
    play(R"(protected Hunter_Lv 10
plain Human_Hp 20000
plain Human_Weapon_1_AtkRate 1000.0
plain Fupao3_Atk_Value 90000
plain Fupao3_Range 20
plain Fupao3_CanToSky 1
plain Chassis1_HpMax_Value 900000
plain Hp 900000)");
  }
};

const std::vector<SideQuests::Chapter> SideQuests::kChapters{{"elia", mendEliasTank},
                                                             {"milk", bringMilk},
                                                             {"sewer", takeLeoToTheSewer},
                                                             {"kitchen", fillBanbansPot},
                                                             {"burial", buryTheHunter},
                                                             {"drain", helpEliaInTheDrain},
                                                             {"amoeba", killTheAmoeba},
                                                             {"duel", beatKaluo},
                                                             {"institute", getMelissaOut},
                                                             {"siege", breakTheSiege},
                                                             {"luka", findLukasLeader},
                                                             {"fortress", huntTheNinthApostle},
                                                             {"stones", bringRochesterStones},
                                                             {"bracelet", findLinasBracelet},
                                                             {"dog", nurseTheDog},
                                                             {"ship", welcomeTheFirstTeam},
                                                             {"arm", bringPaluHisArm},
                                                             {"kalan", amuseKalan}};

TEST_P(SideQuests, DISABLED_ArePlayedOnTheSaveOfTheMainStory) {
  alarm(0);
  const StorySaves saves(GetParam());
  std::ofstream log(saves.file("side_quests"));
  const char* from = std::getenv("STORY_FROM");
  const auto first =
      std::ranges::find(kChapters, from ? from : "elia", [](const Chapter& one) { return std::string(one.name); });
  ASSERT_NE(first, kChapters.end()) << "no chapter " << from;

  play(join("seed ", GetParam(), '\n',
            saves.read(first == kChapters.begin() ? "stage9999" : join("before_", first->name))));
  strengthen();
  play("start world\nwait 5");
  for (auto chapter = first; chapter != kChapters.end(); ++chapter) {
    settle();
    saves.write(join("before_", chapter->name));
    try {
      chapter->play();
    } catch (const std::exception& error) {
      log << chapter->name << ": " << error.what() << std::endl;
      play("shot " + saves.file("stuck.png"));
      throw;
    }
    log << chapter->name << " is done" << std::endl;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, SideQuests, testing::Values(1, 2, 3), testing::PrintToStringParamName());

}  // namespace
