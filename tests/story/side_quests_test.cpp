// The side quests in the order of the road, each with what the one before has left behind, on the save that the main
// story ends with. Minutes long, and run on demand: see docs/scripts.md.
#include <unistd.h>

#include <algorithm>
#include <random>

#include "areas/objects/Scene_JopUse_obj.h"
#include "areas/sealed_base_visitor.h"
#include "core/Game_EventTimer.h"
#include "events/Map_Kharga_MechanicalTrack_RaceCar.h"
#include "events/Map_Kharga_RaceCar.h"
#include "events/racer.h"
#include "items/Game_Items.h"
#include "items/Items_Hide_GetBox.h"
#include "save/round_trip.h"
#include "story/hunter.h"
#include "story/saves.h"
#include "story/wayfarer.h"
#include "vehicles/Player_Tow.h"

namespace {

class SideQuests : public testing::TestWithParam<int>, public Wayfarer {
 protected:
  struct Chapter {
    std::string name;
    void (*play)();
    std::vector<std::string> needs = {};
  };
  static const std::vector<Chapter> kChapters;

  static void goToFloor(int floor) { go(join("NewGrey_CityB", floor, 'F'), "NewGrey_Lift"); }
  static void goToFarm() { go("NewGrey_Top", "NewGrey_inRoom"); }
  static void goToBar() { go("NewGrey_inRoom", "NewGrey_CityB1F"); }

  // ---- the board in every town ----

  static void hunt(const std::string& boss, const char* area, const char* from, Vec2 ground, float reach = 9) {
    inTank();
    go(area, from);
    play(join("at ", ground.x, ' ', ground.y, "\nwait 1"));
    fight([&] { return plain().getInt("Boss_" + boss + "_Kill") > 0; }, "Npc_Boss_" + boss, reach);
  }
  static void huntTheDeathTruck() { hunt("DeathTruck", "BeaubourgHighway1", "Beaubourg", {12, 0}); }
  static void huntTheRageTank() { hunt("RageTank", "Rock", "RockCanyon", {8, 22}); }
  static void huntTheSharks() { hunt("GeminiShark", "RockSeaside2", "RockCanyon", {0, 12}, 6); }
  static void huntTheCrab() { hunt("MachineCrab", "Garbage", "TrainDesert1", {33, 1}); }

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
    talkUntil(kLenika, 8, 9999, "接受");
  }
  // Etira is glad to be rid of him.
  static void callLeo() {
    constexpr int kLeo = 17;
    if (Game_Team::isHired("Leo")) return;
    onFoot();
    goToFloor(2);
    talkUntil(kLeo, 59, 2);
    hire("Leo", kLeo);
  }
  // Those who go with a man of no name, as far as he knows them.
  static void callFriends() {
    constexpr int kNina = 11, kLukaAtHisBench = 49;
    callLeo();
    onFoot();
    if (!Game_Team::isHired("Nina")) {
      goToBar();
      hire("Nina", kNina);
    }
    if (quest(7) < 9999 || Game_Team::isHired("Luka")) return;
    go("UR_Verdict2F", "UR_Verdict_Lift");
    hire("Luka", kLukaAtHisBench);
  }
  static void takeLeoToTheSewer() {
    constexpr int kEtira = 18, kDickel = 16;
    callLeo();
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
    lend("Items_Scrap", 1);
    onFoot();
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
    settle();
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
    if (hasOwnPurse) lead({6, 11});  // he needs his friends
    for (int attempt = 0; attempt < 5 && !unit("Npc_Boss_Amoeba"); ++attempt) {
      shakeOff();
      play("at 10 9\nwait 1\nkey E\nwait 1");
      settle();
      runSeconds(2);
    }
    fight([] { return plain().getInt("Boss_Amoeba_Kill") > 0; }, "Npc_Boss_Amoeba", 6, 5);
  }
  static void beatKaluo() {
    constexpr int kKaluoInTheRing = 36, kKaluoBeaten = 37;
    onFoot();
    goToFloor(3);
    talkUntil(kKaluoInTheRing, 4, 1);
    sendEverybodyHome();
    go("Fog", "NewGrey_Top");
    play("at 0 -22");
    hearUntil([] { return bool(unit("Npc_Kaluo")); }, "Kaluo does not come");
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
    if (quest(32) < 3) talkUntil(kMelissa, 32, 3);
    runSeconds(6);
    fight([] { return quest(32) == 4; }, "Npc_Boss_KingCobra_1");
    const auto isThere = [] { return std::ranges::count(peekTagged(Tag::Apc), "Apc_Melissa_1", &Object::name) > 0; };
    hearUntil([&] { return !isThere() && !figure(kMelissa); }, "she does not leave");
  }
  static void breakTheSiege() {
    constexpr int kLukaAtTheStation = 43;
    inTank();
    go("TrainWar", "Train");
    play("at 0 -2");  // behind the trench, between the two guns
    const char* ship = "Npc_Boss_MarauderLandShip";
    const auto isOver = [] { return Game_EventTimer::Event_TrainWar_Timer > 0; };
    fight([&] { return isOver() || (unit(ship) && !unit("Npc_Predator1")); }, "", kHisGround);
    fight(isOver, ship);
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
    hire("Luka", kLukaAtHisBench);
    goBy("Train", "OutDian_Scene_Train_To_Out");
    talkUntil(kCid, 13, 5);
  }
  static void huntTheNinthApostle() {
    if (Game_EventTimer::Boss_Apostle9_eyes_Timer < 1) putOutItsEyes();
    inTank();
    if (Game::TagScene_ID != "Scene_UrDesert") go("UrDesert", "UR");
    constexpr float kBlast = 12.5f;  // the ring that it draws round itself
    fight([] { return quest(10) == 9999; }, "Npc_Boss_Apostle9", 10, kBlast);
  }
  static void putOutItsEyes() {
    constexpr int kLouisOnWatch = 33;
    const bool knowsNina = plain().getInt(FeederTask_all::MainKey) >= 30;
    inTank();
    go("UrDesert", "UR");
    onFoot();
    if (knowsNina && quest(10) < 3) {
      talk(kLouisOnWatch);
      awaitQuest(10, 3);
    }
    for (int attempt = 0; attempt < 10 && Game::TagScene_ID == "Scene_UrDesert"; ++attempt)
      for (const float behind : {-14.f, -9.8f}) {  // it walks on, and its rope with it
        const Vec2 place = bossCalled("Boss_Apostle9").toWorld({0, behind});
        play(join("at ", place.x, ' ', place.y, "\nwait 1"));
        if (behind < -10) runSeconds(3), settle();
      }
    play("until area Scene_Apostle9_inRoom1F within 20");
    for (int floor = 2; floor <= 5; ++floor)
      walkInto(join("Apostle9_inRoom", floor, 'F'), {0, floor % 2 == 0 ? -7.f : 7.f}, floor % 2 == 0 ? 180 : 0);
    play("at 0 -1");
    constexpr float kFlames = 5.5f;  // they burn in a ring round it
    fight([] { return Game_EventTimer::Boss_Apostle9_eyes_Timer > 0; }, "Npc_Boss_Apostle9_eyes", 9, kFlames);
    for (int floor = 4; floor >= 1; --floor)
      walkInto(join("Apostle9_inRoom", floor, 'F'), {0, floor % 2 == 0 ? 7.f : -7.f}, floor % 2 == 0 ? 0 : 180);
    walkInto("UrDesert", {0, 7}, 0);
    awaitQuest(10, 5);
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
    hire("Lina", kLina);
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
  // She hears how people speak of him. Nothing tells as fast as milk.
  static void winLouisOver() {
    constexpr int kLenika = 21;
    const auto isWonOver = [] { return count("Hunter_GaE") > 99 && plain().getInt("Apc_Louis_feel") > 99; };
    hearUntil([] { return plain().getInt("Apc_Louis_Have") == 1; }, "Louis does not know him");
    onFoot();
    if (!hasOwnPurse) {
      secure().setInt("Hunter_GaE", 100);
      Game_Team::Feel("Louis", 100);
      Game::Game_AllReTurn();
      runSeconds(1);
    }
    while (!isWonOver()) {
      goToFarm();
      gather("Items_CowMilk", 75);
      goToFloor(2);
      while (!isWonOver() && (quest(8) != 1 || count("Items_CowMilk") >= 5)) talk(kLenika, "接受");
    }
    goBy("Fog", "OutDian_Scene_Fog_To_Out");
    checkQuest(33, 1);
  }
  static void welcomeTheFirstTeam() {
    constexpr int kPalu = 81, kLouisAtTheDock = 83;
    onFoot();
    go("NewGrey_Down", "NewGrey_MonsterTunnel3");
    talkAbout(100117);
    checkQuest(33, 2);
    goBy("NewGrey_inRoom", "OutDian_Scene_NewGrey_Down_To_NewGrey_inRoom_Down");
    awaitQuest(33, 3);
    talkUntil(kPalu, 33, 5);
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
    onFoot();
    lend("Items_Iron", 30);
    lend("Items_Screw", 30);
    goToFloor(4);
    sendEverybodyHome();  // Leo will be needed there
    awaitQuest(58, 2);
    goToFloor(4);
    talk(kPalu);
    awaitQuest(58, 4);
    talkUntil(kAdam, 58, 6);
    sleepUntil(58, 7);
    goToFloor(4);
    awaitQuest(58, 8);
    goToBar();
    hire("Palu", kPalu);
  }
  static void amuseKalan() {
    constexpr int kKalan = 78;
    onFoot();
    goToBar();
    talkUntil(kKalan, 60, 2);
    hire("Kalan", kKalan);
  }

  // ---- Alpha and Aola ----

  static void listenToTheWatcher() {
    constexpr int kWatcher = 54;
    onFoot();
    go("AlphaInstitute1F", "AlphaWaterFall");
    talkUntil(kWatcher, 12, 3);
  }
  static void huntTheScout() {
    constexpr int kBartley = 63;
    inTank();
    go("AolaPlain1", "Aola");
    talkUntil(kBartley, 19, 1);
    for (int round = 0; round < 30 && quest(19) == 1; ++round) {  // it follows whoever it has seen
      constexpr Vec2 kPost{17.5f, 25};
      if (const Ref<Object> scout = unit("Npc_Boss_UFO_Aola")) {
        const Vec2 nearIt = moveToward(scout->place(), kPost, 10);
        play(join("at ", nearIt.x, ' ', nearIt.y, "\nwait 3"));
      }
      play(join("at ", kPost.x, ' ', kPost.y));
      runSeconds(15);
      settle();
    }
    runSeconds(10);
    for (int talks = 0; talks < 5 && quest(19) < 4; ++talks) talk(kBartley, "合作");
    fight([] { return quest(19) > 4; });
    if (quest(19) > 5) talkUntil(kBartley, 19, 9999);  // his friends were faster
    hearUntil([] { return !figure(kBartley); }, "Bartley does not leave");
  }
  static void meetTheEleventhApostle() {
    inTank();
    for (int visit = 0; visit < 20 && !unit("Npc_Boss_AncientBat"); ++visit) {
      hearUntil([] { return Game::InNight_on; }, "night does not fall", 24 * 60);
      go("BeaForest_MountainRange3", "BeaForest_MountainRange2");
      play("at -16 -20\nwait 3");
    }
    fight([] { return quest(23) == 2; }, "Npc_Boss_AncientBat");
    for (int attempt = 0; attempt < 60 && quest(23) < 5; ++attempt) {
      settle();
      runSeconds(2);
      if (const Ref<Object> apostle = unit("Npc_Boss_Apostle11_obj"); apostle && !Game::IsFire) {
        play(join("at ", apostle->place().x, ' ', apostle->place().y + 3.5f, "\nwait 1"));
        tap(apostle->place());
        settle("是的");
      }
    }
    fight([] { return quest(23) >= 6; }, "Npc_Boss_Apostle11_obj");
    awaitQuest(23, 10);
  }

  // ---- Sun ----

  static constexpr int kTournamentFee = 30'000;

  // Beside his friends, before he stands alone. The sword is all that he needs.
  static void fightTheBesiegers() {
    constexpr int kReadyForThem = 7;
    carry(Player_1::kSword);
    for (int visit = 0; visit < 20 && secure().getInt("Hunter_Lv") < kReadyForThem; ++visit) {
      inTank();
      go("Sun", "SunDesert1");
      if (count("Gold") > kTournamentFee + 15'000) lend("Items_Human_Hp3", 3);
      play("at -24 -33\nwait 3");
      onFoot();
      fight([] { return !unit("Npc_MarauderAtcTank"); }, "Npc_MarauderAtcTank");
    }
  }
  // From the girl with the dates, who sells what the gladiators take.
  static void buyMedicine(int gold) {
    lend("Items_Human_Hp3", std::min(12, count("Items_Human_Hp3") + gold / 5000));
    lend("Items_Human_Power", std::min(8, count("Items_Human_Power") + gold / 9000));
    lend("Items_Human_Hp1", std::min(15, gold / 4000));
  }
  // The small medicine is the cheapest, for those who have time.
  static void tendHisWounds() {
    const RoleAttributes& own = Player_1::own()->stats();
    for (int second = 0; second < 300 && own.Hp < own.Hp_max * 9 / 10; ++second) {
      if (UI_fire::Human_HPup_CD <= 0) takePack(1, {"Items_Human_Hp1"});
      runSeconds(1);
    }
  }
  static void winTheTournament() {
    constexpr int kOrganiser = 64, kXiEn = 66;
    if (hasOwnPurse) fightTheBesiegers();
    onFoot();
    sendEverybodyHome();
    go("Sun_inRoom", "Sun");
    lendGold(kTournamentFee);
    if (hasOwnPurse) {
      buyMedicine(count("Gold") - kTournamentFee);
      Game_EventTimer::Save_Sun_Fight_timer = 0;  // he has waited
    }
    talk(kOrganiser, "试试");
    loadTheLauncher(60);  // the last of them strikes it back
    for (int stage = 1; stage <= 4; ++stage) {
      check(plain().getInt("Save_Sun_Fight_value") == stage, join("the tournament does not get to fight ", stage));
      if (hasOwnPurse) tendHisWounds();
      talk(kOrganiser, "开始吧");
      fight([&] { return plain().getInt("Save_Sun_Fight_value") > stage; }, "", hasOwnPurse ? kHisGround : 9);
      runSeconds(6);
      if (!hasOwnPurse || stage > 1) continue;
      go("Sun_inRoom", "Sun");  // she is at home again
      talkUntil(kXiEn, 54, 4);
      carry(Player_1::kBow);
    }
    loadTheLauncher(1000);
    talk(kOrganiser);
    checkQuest(20, 1);
  }
  static void learnArcheryAndBoxing() {
    constexpr int kXiEn = 66, kKen = 114, kTuoQi = 115;
    onFoot();
    go("Sun_inRoom", "Sun");
    talkUntil(kXiEn, 54, 4);
    sleepUntil(55, 2);
    go("Sun_inRoom", "Sun");
    talkUntil(kKen, 55, 3);
    fight([] { return quest(55) >= 4; });
    awaitQuest(55, 5);
    talkUntil(kTuoQi, 55, 6);
    talk(kTuoQi);
    fight([] { return quest(55) == 7; }, "", 1.2f);
    talkUntil(kTuoQi, 55, 8);
  }
  static void digUpTheStrangersGun() {
    constexpr int kStranger = 70;
    onFoot();
    go("Sun_inRoom", "Sun");
    talk(kStranger);
    checkQuest(23, 11);
    inTank();
    goBy("Sun", "OutDian_Scene_Sun_To_Out");
    play("at 20 -19\nwait 3");
    shakeOff();  // some raiders have heard of it too
    digUp({20, -16});
    checkQuest(23, 12);
  }
  static void robTheBandits() {
    inTank();
    go("SunDesert1", "Kharga");
    play("at 15 -24");
    fight([] { return quest(22) == 1; });
    runSeconds(4);
    go("SunDesert1", "Kharga");
    play("at 15 -24");
    fight([] { return plain().getInt("Boss_BurstDrill_Kill") > 0; });
  }
  static void putTheAlienToRest() {
    inTank();
    go("UrDesert1", "TrainDesert1");
    play("at 8 20\nwait 3");
    fight([] { return quest(21) == 1; }, "Npc_Boss_ET");
    hearUntil([] { return count("Items_AirshipRecorder") == 1; }, "it gives nothing");
  }

  // ---- behind the mountains of Lado, and the coast of Lodia ----

  static void digATunnel() {
    constexpr int kGoba = 96;
    inTank();
    go("Lado_MountainRange1", "MonaMountainRange1");
    talkUntil(kGoba, 42, 2, "接受");
    lend("Items_BossMaterial1", 30);
    lend("Items_DiamondStone", 30);
    talkUntil(kGoba, 42, 3, "是的");
    sleepUntil(42, 4);
    go("Lado_MountainRange1", "MonaMountainRange1");
    talkUntil(kGoba, 42, 5);
    sleepUntil(42, 6);
    go("Lado_MountainRange1", "MonaMountainRange1");
    play("at 15.4 -6");
    awaitQuest(42, 7);
    go("Lado", "Lado_MountainRange1");
    talkUntil(kGoba, 42, 8);
  }
  static void chaseCassia() {
    onFoot();
    if (quest(37) < 4) climbTheLadder();
    go("LodiaPredator_Top", "LodiaPredator_RotateLadder");
    fight([] { return quest(37) == 5; });
    hearUntil([] { return count("Items_MaraudersIDCassia") == 1; }, "no card");
  }
  static void climbTheLadder() {
    go("LodiaSeaside3", "LodiaSeaside2");
    walkInto("LodiaPredator_1F_Centre", {0, 23}, 0);
    walkInto("LodiaPredator_1F_Left", {-14.8f, -3}, 270);
    awaitQuest(37, 3);
    play("at 2.4 0.6");
    fight([] { return plain().getInt("Kill_Lolotte") > 0 && plain().getInt("Kill_Clara") > 0; });
    walkInto("LodiaPredator_1F_Centre", {-15, -7.8f}, 180);
    walkInto("LodiaPredator_1F_Right", {14.8f, -3}, 90);
    release("Ramp/Lock");
    walkInto("LodiaPredator_2F_Centre", {10, 6.2f}, 0);
    release("Ladder/Lock");
    walkInto("LodiaPredator_RotateLadder", {0, 8}, 0);
    if (hasOwnPurse) carry(Player_1::kSword);
    fight([] { return quest(37) == 4; });
  }
  static void openTheVault() {
    inTank();
    go("LodiaPredator_1F_Centre", "LodiaSeaside3");
    play("at 0 2\nstick 0 1\nwait 5\nstick off");
    talkUntil(94, 39, 1, "是");
    talkUntil(94, 39, 2);
  }

  // ---- Carla ----

  static void killTheAntQueen() {
    inTank();
    goBy("Carla", "OutDian_Scene_Carla_KingAntNestB4F1_To_Carla");
    walkInto("Carla_KingAntNestB4F1", Game::Player_Pos, 0);
    const std::tuple<const char*, Vec2, int> floors[] = {{"BurstBombAnt", {20, 27}, 0},
                                                         {"ShadowBulletAnt", {18, -33}, 180},
                                                         {"GiantBladeLeafCutterAnt", {22, -23}, 180}};
    int floor = 1;
    for (const auto& [general, hole, bearing] : floors) {
      fight([&] { return plain().getInt(join("Boss_", general, "_Kill")) > 0; }, join("Npc_Boss_", general));
      walkInto(join("Carla_KingAntNestB4F", ++floor), hole, bearing);
    }
    walkInto("Carla_KingAntNestB4F5", {17, -14}, 90);
    walkInto("Carla_KingAntNestB4F6", {12, -17}, 180);
    walkInto("Carla_KingAntNestB4F7", {-17, -12}, 270);
    fight([] { return quest(40) == 1; }, "Npc_Boss_CarlaAntQueen");
    walkInto("Carla_KingAntNestB4F8", {0, 24}, 0);
    check(quest(40) > 1, "the nest is not closed");
  }
  static void buildTheLaserGun() {
    constexpr int kAmi = 98, kRyan = 99, kVov = 100;
    onFoot();
    go("Carla_ArsenalDoctor", "Carla_ArsenalB2F");
    checkQuest(41, 1);
    openChest(901);
    check(count("Items_Rose") > 0, "no rose");
    const auto goUp = [] { go("Carla_Arsenal1F", "Carla_ArsenalB2F"); };
    const auto goDown = [] { go("Carla_ArsenalB2F", "Carla_Arsenal1F"); };
    lend("Items_Pebble", 150);
    goUp();
    talkUntil(kAmi, 41, 2);
    talkUntil(kRyan, 41, 4);
    goDown();
    talkUntil(kVov, 41, 6, "是");
    goUp();
    talkUntil(kRyan, 41, 7, "是");
    talkUntil(kRyan, 41, 9);
    talkUntil(kRyan, 41, 11, "有的");
    goDown();
    talkUntil(kVov, 41, 13);
    goUp();
    talkUntil(kAmi, 41, 15);
    check(count("Human_Weapon_5_Have") == 1, "no laser gun");
  }
  static void grindALensOfEveryColour() {
    constexpr int kRyan = 99;
    onFoot();
    go("Carla_Arsenal1F", "Carla_ArsenalB2F");
    plain().setText("HumanWeapon5_SetList_5", "");  // the blue one came with the gun, and is lost
    for (const auto& [number, colour] :
         {std::pair{47, "Red"}, {48, "Blue"}, {49, "Yellow"}, {50, "Green"}, {51, "Black"}, {52, "Purple"}}) {
      lend(join("Items_", colour, "Crystal"), 30);
      lend("Items_Pebble", 50);
      talkUntil(kRyan, number, 2, "接受");
      talkUntil(kRyan, number, 0);
      check(count(join("Items_Lens", colour, "Crystal")) > 0, join("no ", colour, " lens"));
    }
  }

  // ---- the far north, and the great desert ----

  // One machine after the other, by whoever has that trade.
  static void mendEverything() {
    for (const Ref<Object>& machine : present<Scene_JopUse_obj>([](const auto& one) { return !one.Finish; })) {
      const Ref<Scene_JopUse_obj> repair = machine->get<Scene_JopUse_obj>();
      for (int attempt = 0; attempt < 8 && !repair->Finish; ++attempt) {
        Game::OtherPosReTurn(Game::Player_Pos);
        use(machine, "a broken machine");
        settle();
        runUntil([&] { return repair->Finish || !repair->Using; }, 60);
        settle();
      }
      check(repair->Finish, repair->User_TipText + " is not mended");
    }
  }
  static void wakeTheTower() {
    hireTheMechanic();
    goToBar();
    hire("Kalan", 78);
    go("Palenque_SpaceObservationTowerB1F", "Palenque_SpaceObservationTower_Lift");
    mendEverything();
    SealedBaseVisitor::switchOn({0, -1.9f}, 4);
    check(plain().getInt("SpaceObservationTower_Finish") == 1, "the tower has no power");
    settle();
    runSeconds(3);
    play("at 0 -3.4\nstick 0 0.1\nwait 0.3\nstick off\nkey E\nwait 0.5");
    settle("是");
    check(plain().getInt("SpaceObservationTower_on") == 1, "the tower is silent");
  }
  enum Pirien { kAtTheBase = 88, kInTown = 90, kOnTheIce = 91, kBeaten = 92 };
  static void goToTheIce() { go("BartIceField1", "BartIslands"); }
  static void goToBartsTown() { go("BartIslands", "BartIceField1"); }
  static void tradeInMammoths() {
    hireTheMechanic();
    inTank();
    goToTheIce();
    play("at -12 -16");
    fight([] { return quest(34) == 1; }, "Npc_Boss_MammothQueen");
    sleepUntil(34, 2);
    goToBartsTown();
    talkUntil(kInTown, 34, 3);
    goToTheIce();
    walkInto("BartMilitaryBase1F", {20, 33}, 0);
    for (int talks = 0; talks < 3 && quest(34) < 5; ++talks) talk(kAtTheBase);
    awaitQuest(34, 6);
    talkUntil(kAtTheBase, 35, 2, "接受委托");
  }
  static void clearTheSealedBase() {
    hireTheMechanic();
    inTank();
    go("BartMilitaryBaseB3F", "BartMilitaryBase_Lift");
    play("at 0 -2");
    fight([] { return plain().getInt("BartMilitaryBase_state") == 1; }, "Npc_Boss_DefenseDevicePaotai", 6);

    onFoot();
    goBy("BartMilitaryBaseB4F", "OutDian_Scene_BartMilitaryBaseHuman_Lift_To_BartMilitaryBaseB4F1");
    mendEverything();
    for (const char* panel : {"First/Panel", "Second/Panel"})
      SealedBaseVisitor::switchOn(SealedBaseVisitor::part(panel).place(), 3);
    checkQuest(34, 9);
    inTank();
    go("BartMilitaryBaseB8F", "BartMilitaryBaseB7F");
    SealedBaseVisitor::switchOn(SealedBaseVisitor::part("Desk").place(), 4);
    play("at 0 -9\nwait 4");
    fight([] { return quest(34) == 10; }, "Npc_Boss_DefensiveArmor", 2);
    go("BartMilitaryBase1F", "BartMilitaryBaseB2F");
    talkUntil(kAtTheBase, 35, 3);

    sleepUntil(34, 12);
    goToBartsTown();
    talk(kInTown);
    goToTheIce();
    for (int talks = 0; talks < 40 && quest(34) < 14; ++talks) talk(kOnTheIce);  // midnight may take it further at once
    sleepUntil(34, 16);
    goToTheIce();
    for (int talks = 0; talks < 40 && quest(34) < 18; ++talks) talk(kBeaten);
    sleepUntil(34, 9999);
  }
  static void remakeTheOldGun() {
    constexpr int kVov = 100, kMaga = 110;
    const auto goToVov = [] { go("Carla_ArsenalB2F", "Carla_Arsenal1F"); };
    inTank();
    seekTheColossus();
    fight([] { return plain().getInt("Kill_Boss_WarColossus") > 0; }, "Npc_Boss_WarColossus");
    goToVov();
    onFoot();
    talkUntil(kVov, 46, 1, "是");
    talk(kVov);  // and she walks over to her table
    awaitQuest(46, 4);
    talkUntil(kVov, 46, 6);
    inTank();
    seekTheColossus();
    recordUpTo(100);
    goToVov();
    talkUntil(kVov, 46, 8, "接受");
    seekTheColossus();
    recordUpTo(50);
    play("wait 3");
    fight([] { return quest(46) == 9; }, "Npc_Boss_WarColossus");

    go("CarlaDesert4", "Carla");
    play("at Utatok_Door_OutDian_x Utatok_Door_OutDian_y\nwait 3");
    hearUntil([] { return unit("Npc_MeskoTank") || unit("Npc_ElonTank"); }, "nobody comes out of the storm");
    for (const char* hunter : {"Npc_MeskoTank", "Npc_ElonTank"}) fight([=] { return !unit(hunter); }, hunter);
    runSeconds(6);
    play("at Utatok_Door_OutDian_x Utatok_Door_OutDian_y");
    const Vec2 ship{plain().getFloat("Utatok_Pos_x"), plain().getFloat("Utatok_Pos_y")};
    const Vec2 besideTheGangway = Game::Player_Pos + rotated(normalized(Game::Player_Pos - ship), 60) * 5;
    play(join("at ", besideTheGangway.x, ' ', besideTheGangway.y));
    onFoot();
    const auto isLetIn = [] { return Game::TagScene_ID == "Scene_Utatok1F"; };
    for (int attempt = 0; attempt < 8 && !isLetIn(); ++attempt) {
      shakeOff();
      if (isLetIn()) break;  // the fight has led him up the gangway
      play("at Utatok_Door_OutDian_x Utatok_Door_OutDian_y\nstick toward Utatok_Pos_x Utatok_Pos_y 1");
      runUntil(isLetIn, 4);
    }
    play("until area Scene_Utatok1F within 20\nstick off");
    awaitQuest(46, 10);
    play("at 0 5.5");
    fight([] { return quest(46) >= 11; });  // his friends may have been faster
    talkUntil(kMaga, 46, 12);
    go("Utatok4F_inRoom_BuildInRoom1", "Utatok4F");
    awaitQuest(46, 13);
    talkUntil(kMaga, 46, 19, "走吧");
    go("Utatok2F", "Utatok3F");
    play("at 0 0");
    fight([] { return quest(46) == 20; });
    settle();
    go("Utatok4F_inRoom_BuildInRoom1", "Utatok4F");
    talkUntil(kMaga, 46, 22);
    go("Utatok1F", "Utatok2F");
    walkInto("CarlaDesert4", {0, -9}, 180);

    inTank();
    goToVov();
    talkUntil(kVov, 46, 25, "交出");
    talkUntil(kVov, 46, 26);
  }
  // It takes minutes under its guns. He is spared all but the first and the last of them.
  static void recordUpTo(int share) {
    const std::string progress = "Items_SancheilRecorder_value";
    for (const int from : {0, share - 2}) {
      plain().setInt(progress, from);
      for (int second = 0; second < 120 && plain().getInt(progress) <= from + 1; ++second) {
        if (const Ref<Object> colossus = unit("Npc_Boss_WarColossus")) {
          const Vec2 place = colossus->toWorld({0, -8});
          play(join("at ", place.x, ' ', place.y));
        }
        runSeconds(1);
        settle();
      }
    }
    check(plain().getInt(progress) >= share, "the recorder sees nothing");
  }
  // At its hours, and not on every day.
  static void seekTheColossus() {
    for (int visit = 0; visit < 40; ++visit) {
      go("CarlaDesert4", "Carla");
      play("at -60 -32\nwait 12");  // it takes its time to get up
      if (unit("Npc_Boss_WarColossus")) return;
      runSeconds(120);
    }
    check(false, "the colossus does not come");
  }
  static void hireTheMechanic() {
    onFoot();
    sendEverybodyHome();
    goToFloor(2);
    hire("Leo", 17);
  }

  // ---- what else the road has ----

  static void openTheFaxLine() {
    onFoot();
    const auto sendHimself = [](const std::string& to) {
      play(R"(at 1.6 0.9
key W 0.5
key E
until text "是否设置人用传真机？" within 2
press "设置"
until text "已连接" within 2
press "选择"
wait 0.3
press "启动"
until text "[已启动]" within 2
key Escape
wait 0.3
at 0 2.4)");
      play(join("until area ", to, " within 12\nwait 2"));
    };
    go("Beaubourg_inRoom_BuildInRoom10", "Beaubourg_inRoom");
    sendHimself("Scene_Lado_inRoom_BuildInRoom5");
    checkQuest(36, 1);
    sendHimself("Scene_Beaubourg_inRoom_BuildInRoom10");
  }
  static void winBothRaces() {
    inTank();
    plain().setFloat(Player::own()->Id_Power + "_MoveSpeed_Value", 5);
    Game::Game_AllReTurn();
    for (const auto& [race, area, fee] :
         {std::tuple{&Map_Kharga_RaceCar::state, "Scene_Kharga_RaceCar", 100'000},
          {&Map_Kharga_MechanicalTrack_RaceCar::state, "Scene_Kharga_MechanicalTrack_RaceCar", 500'000}}) {
      lendGold(fee);
      Racer driver(*race, area);
      for (int talks = 0; talks < 4 && !race->RaceCar_Ready; ++talks) driver.askAtDesk();  // shots drown out the first
      check(race->RaceCar_Ready, "the race does not begin");
      runSeconds(10.5f);
      driver.drive();
      check(race->order()[0] == race->playersSlot(), "he has not won");
      driver.awaitPrizes();
      settle();
      checkQuest(56, 1);
    }
  }
  static void putToSea() {
    inTank();
    sendEverybodyHome();
    go("Fog", "NewGrey_Top");
    play("at 10.6 54.9\nwait 1\nkey Tab\nwait 2");
    play("type \"灰鲸\"");
    closeTips();
    check(Game::User_Num == kShip, "he does not get aboard");
    go("FogSea1", "Fog");
    play("stick 90 1\nwait 5\nstick off");
    check(Game::User_Num == kShip, "he is not at sea");
    go("Fog", "FogSea1");
    play("at 20 54.9\nstick 90 1\nwait 3\nstick off\nkey R");  // the gangway is at the stern
    for (int step = 0; step < 15 && !Game::inTank(); ++step)
      play("stick 90 1\nwait 4\nstick off\nwait 1\nkey Tab\nwait 4");
    check(Game::inTank(), "he does not get ashore");
    go("Fog", "NewGrey_Top");  // or the next time he gets out he is aboard again
  }

  // Whoever has become a friend is at home, comes along for the asking, and goes again.
  static void callOnEverybody() {
    onFoot();
    sendEverybodyHome();
    const std::tuple<const char*, int, void (*)()> friends[] = {{"Nina", 11, goToBar},
                                                                {"Kalan", 78, goToBar},
                                                                {"Palu", 81, goToBar},
                                                                {"Lina", 15, [] { goToFloor(2); }},
                                                                {"Leo", 17, [] { goToFloor(2); }},
                                                                {"Kaluo", 37, [] { goToFloor(3); }},
                                                                {"Louis", 39, [] { goToFloor(3); }}};
    for (const auto& [id, number, goThere] : friends) {
      goThere();
      hire(id, number);
      sendHome(id);
    }
  }

  // There is room for three, and all eight can live with a decent man who is no saint.
  static void hire(const std::string& id, int number) {
    if (Game_Team::Apc_ComeBack_Max > 2) sendEverybodyHome();
    if (!hasOwnPurse) secure().setInt("Hunter_GaE", 50);
    Game::Game_AllReTurn();
    runSeconds(1);
    talk(number);
    check(Game_Team::isHired(id) || hasOwnPurse, id + " does not come along");
  }
  static void release(const char* lock) {
    for (int attempt = 0; attempt < 4 && !UI_NpcSay::NpcSay_on; ++attempt)  // his last arrow may throw him back
      use(Game::Scene_TagObj->at(lock), lock);
    play(
        "until text \"是否进入操作？\" within 1\nwait 0.2\npress \"是的\"\nwait 0.3\npress \"关闭\"\nwait 0.3\nkey "
        "Escape\nwait 0.3");
  }
  static Ref<Object> unit(const std::string& name) {
    for (Object* one : peekTagged(Tag::Npc))
      if (one->name.starts_with(name)) return one;
    return nullptr;
  }
  static void lendGold(int sum) {
    if (!hasOwnPurse) secure().setInt("Gold", std::max(sum, count("Gold")));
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
  // What he would have bought or found on the way. On his own purse he buys it.
  static void lend(const std::string& item, int number) {
    const int missing = number - count(item);
    if (missing < 1) return;
    if (hasOwnPurse) {
      const int price = missing * secure().getInt(item + "_buy");
      check(price > 0 && count("Gold") >= price, join("he cannot pay for ", missing, ' ', item));
      Game::GetGold(-price);
    }
    Game_Items::Get_Items(item, missing, false);
  }
  // Hears whoever has something to say meanwhile.
  static void hearUntil(const Condition& holds, const std::string& fault, int patience = 300) {
    for (int second = 0; second < patience && !holds(); ++second) {
      runSeconds(1);
      settle();
    }
    check(holds(), fault);
  }
  static void awaitQuest(int number, int stage) {
    hearUntil([&] { return quest(number) >= stage; }, join("quest ", number, " waits for ", stage));
  }

  static void carry(int weapon) {
    plain().setInt("Human_Weapon_Num", weapon);
    Player_1::Human_Weapon_Num = weapon;
    Game::Game_AllReTurn();
    runSeconds(0.2f);
  }
  static void loadTheLauncher(float rate) {
    if (hasOwnPurse) return;
    plain().setFloat("Human_Weapon_1_AtkRate", rate);
    Game::Game_AllReTurn();
  }
  // At the chapter that is asked for, or at this one.
  void beginAt(const std::string& usual) {
    alarm(0);
    const char* asked = std::getenv("STORY_FROM");
    const std::string name = asked ? asked : usual;
    first = std::ranges::find(kChapters, name, &Chapter::name);
    if (first == kChapters.end()) throw std::runtime_error("no chapter " + name);
  }
  std::string savedBefore(const Chapter& chapter) const {
    const char* branch = std::getenv("STORY_BRANCH");  // such as _early
    return saves.read(&chapter == &kChapters.front() ? join("stage9999", branch ? branch : "")
                                                     : "before_" + chapter.name);
  }
  void playOn() const {
    std::ofstream log(saves.file("side_quests"));
    for (auto chapter = first; chapter != kChapters.end(); ++chapter) tell(*chapter, "before_" + chapter->name, log);
  }
  void tell(const Chapter& chapter, const std::string& save, std::ofstream& log) const {
    const std::string mark = "Story_" + chapter.name;  // the save remembers what has been played
    if (plain().getInt(mark) == 1) return;
    settle();
    saves.write(save);
    try {
      chapter.play();
    } catch (const std::exception& error) {
      log << chapter.name << ": " << error.what() << std::endl;
      play("shot " + saves.file("stuck.png"));
      throw;
    }
    plain().setInt(mark, 1);
    log << chapter.name << " is done" << std::endl;
  }

  // ---- on his own purse ----

  // A chapter, who goes along, and the areas on the way to it, each with the one that he comes from. He opens whatever
  // chests he finds there.
  struct Outing {
    std::string chapter;
    void (*callCompany)();
    int packs = 0;  // the large ones of either kind, which Ur sells
    std::vector<std::pair<std::string, std::string>> way = {};
  };
  static const std::vector<Outing> kOutings;

  static void lookRound(const std::string& area, const std::string& from) {
    inTank();
    go(area, from);
    const std::string& opened = Items_Display_GetBox::Save_Items_Display_Num;
    for (const Ref<Object>& chest : present<Items_Display_GetBox>([&](const Items_Display_GetBox& one) {
           return !one.NeedPassword && (one.This_Num >= std::ssize(opened) || opened[one.This_Num] != '1');
         }))
      openChest(chest->get<Items_Display_GetBox>().This_Num);
    for (const Ref<Object>& cache : present<Items_Hide_GetBox>([](const auto&) { return true; })) digUp(cache->place());
  }
  // In Beaubourg, where every part can be seen to.
  void seeToTheTank() {
    if (Game::Dead) hunter.revive();
    inTank();
    goBy("Beaubourg", "OutDian_Scene_Beaubourg_To_Out");
    for (const char* parcel : {"Items_Goods", "Items_SparePartsKit", "Items_wallet1", "Items_wallet2", "Items_wallet3"})
      for (; count(parcel) > 0; settle()) {
        Game_Items::UseItems(parcel);
        runSeconds(0.2f);
      }
    hunter.visit("Scene_Beaubourg");
    lend("Items_Human_Hp3", std::min(10, count("Gold") / 8000));
    for (const int weapon : {3, 2})  // on foot the strongest for its price in power
      if (secure().getInt(join("Human_Weapon_", weapon, "_Have")) == 1) {
        plain().setInt("Human_Weapon_Num", weapon);
        break;
      }
    Game::Game_AllReTurn();
  }
  // Until it is done, or he gives up.
  bool setOut(const Outing& outing, std::ostream& log) {
    constexpr int kMostTries = 3;
    for (int attempt = 0; attempt < kMostTries; ++attempt) {
      const float rested = hunter.seconds;
      seeToTheTank();
      log << toInt(hunter.seconds - rested) << " s in Beaubourg" << std::endl;
      const double since = realTime();
      const auto note = [&](const char* outcome) {
        log << outing.chapter << ' ' << outcome << " after " << toInt(float(realTime() - since))
            << " s: " << Hunter::belongings() << std::endl;
      };
      try {
        for (const auto& [area, from] : outing.way) lookRound(area, from);
        if (!outing.way.empty()) seeToTheTank();
        for (const char* pack : {"Items_hp3", "Items_Armoredbag3"})
          lend(pack, std::min(outing.packs, count("Gold") / 6000));
        outing.callCompany();
        note("begins");
        std::ranges::find(kChapters, outing.chapter, &Chapter::name)->play();
        note("is done");
        return true;
      } catch (const Defeat&) {
        note("is lost");
      }
    }
    return false;
  }

  Hunter hunter;
  const StorySaves saves{GetParam()};
  std::vector<Chapter>::const_iterator first;

  static void strengthen() {
    plain().setFloat("Human_Weapon_1_AtkRate", 1000);
    play(R"(protected Hunter_Lv 10
plain Human_Hp 20000
plain Human_Weapon_1_Mp 0
plain Fupao3_Atk_Value 90000
plain Fupao3_Range 20
plain Fupao3_CanToSky 1
plain Chassis1_HpMax_Value 900000
plain Hp 900000)");
  }
};

const std::vector<SideQuests::Chapter> SideQuests::kChapters{
    {"truck", huntTheDeathTruck},
    {"rage", huntTheRageTank},
    {"crab", huntTheCrab},
    {"sharks", huntTheSharks},
    {"elia", mendEliasTank},
    {"milk", bringMilk},
    {"sewer", takeLeoToTheSewer, {"milk"}},
    {"kitchen", fillBanbansPot},
    {"burial", buryTheHunter},
    {"drain", helpEliaInTheDrain, {"elia"}},
    {"amoeba", killTheAmoeba},
    {"duel", beatKaluo, {"amoeba"}},
    {"institute", getMelissaOut},
    {"siege", breakTheSiege},
    {"luka", findLukasLeader, {"siege"}},
    {"fortress", huntTheNinthApostle},
    {"stones", bringRochesterStones},
    {"bracelet", findLinasBracelet, {"fortress"}},
    {"dog", nurseTheDog, {"burial"}},
    {"louis", winLouisOver, {"milk", "fortress"}},
    {"ship", welcomeTheFirstTeam, {"louis"}},
    {"arm", bringPaluHisArm, {"dog", "ship"}},
    {"kalan", amuseKalan, {"duel", "ship"}},
    {"watcher", listenToTheWatcher, {"fortress"}},
    {"scout", huntTheScout},
    {"bat", meetTheEleventhApostle},
    {"arena", winTheTournament},
    {"champions", learnArcheryAndBoxing, {"arena"}},
    {"gun", digUpTheStrangersGun, {"bat"}},
    {"bandits", robTheBandits},
    {"alien", putTheAlienToRest},
    {"tunnel", digATunnel},
    {"cassia", chaseCassia},
    {"vault", openTheVault, {"cassia"}},
    {"queen", killTheAntQueen},
    {"laser", buildTheLaserGun, {"queen"}},
    {"lenses", grindALensOfEveryColour, {"laser"}},
    {"fax", openTheFaxLine},
    {"races", winBothRaces},
    {"sea", putToSea, {"ship"}},
    {"friends", callOnEverybody, {"sewer", "bracelet", "arm", "kalan"}},
    {"tower", wakeTheTower, {"sewer", "kalan"}},
    {"mammoths", tradeInMammoths, {"sewer"}},
    {"armour", clearTheSealedBase, {"mammoths"}},
    {"remake", remakeTheOldGun, {"tower", "laser"}}};

const std::vector<SideQuests::Outing> SideQuests::kOutings{
    {"truck", callLeo},
    {"crab", callLeo, 0, {{"BeaubourgHighway1", "Beaubourg"}, {"Train", "Beaubourg"}, {"TrainDesert1", "Train"}}},
    {"rage", callLeo},
    {"fortress",
     callLeo,
     10,
     {{"UrDesert1", "TrainDesert1"}, {"Quicksand", "UrDesert1"}, {"UrDesert", "UR"}, {"UR", "UrDesert"}}},
    {"siege", callFriends, 10},
    {"luka", callFriends},
    {"amoeba", callFriends, 10},
    {"institute", callFriends, 10},
    {"sharks", callFriends, 10},
    {"arena", callFriends, 0, {{"Sun", "UrDesert"}}},
    {"cassia", callFriends},
    {"milk", sendEverybodyHome},
    {"louis", sendEverybodyHome}};

TEST_P(SideQuests, DISABLED_ArePlayedOnTheSaveOfTheMainStory) {
  beginAt("truck");
  play(join("seed ", GetParam(), '\n', savedBefore(*first)));
  strengthen();
  play("start world\nwait 5");
  playOn();
}

// The save is exported and deleted in the menu, imported on the title, and played on from there.
TEST_P(SideQuests, DISABLED_ArePlayedOnAfterAnImport) {
  beginAt("watcher");
  inAnEarlierLife([&] {
    play(savedBefore(*first));
    play("start world\nwait 5");
    settle();
    play(R"(key Escape
press "游戏设置"
press "存档工具"
wait 0.2
press "导出存档"
until text "导出存档成功" within 1
expect no text "无法导入"
press "确定"
wait 0.3
press "Close"
wait 0.3
press "删除存档"
wait 11)");
    runScript("press \"确定\"");  // which ends the program
  });
  play("expect protected Gold absent");
  importFromTheTitle();
  strengthen();
  Game::Game_AllReTurn();
  playOn();
}

// As far as one does not need the other. STORY_ORDER is another order. The save before the chapter that failed is
// any_order.play, and STORY_FROM plays that chapter alone on it.
TEST_P(SideQuests, DISABLED_ArePlayedInAnyOrder) {
  const char *asked = std::getenv("STORY_FROM"), *order = std::getenv("STORY_ORDER");
  beginAt("truck");
  play(join("seed ", GetParam(), '\n', asked ? saves.read("any_order") : savedBefore(*first)));
  strengthen();
  play("start world\nwait 5");
  std::ofstream log(saves.file("any_order"));
  if (asked) return tell(*first, "any_order", log);

  std::mt19937 dice(order ? std::stoi(order) : GetParam());
  std::vector<Chapter> ahead = kChapters;
  while (!ahead.empty()) {
    std::ranges::shuffle(ahead, dice);
    const auto next = std::ranges::find_if(ahead, [&](const Chapter& one) {
      return std::ranges::none_of(ahead,
                                  [&](const Chapter& other) { return std::ranges::count(one.needs, other.name) > 0; });
    });
    tell(*next, "any_order", log);
    ahead.erase(next);
  }
}

// Whatever can be done while the main story is young must leave the main story whole: STORY_FROM=_early plays that on.
TEST_P(SideQuests, DISABLED_ArePlayedBeforeTheMainStoryEnds) {
  beginAt("truck");
  play(join("seed ", GetParam(), '\n', saves.read("stage15")));
  strengthen();
  play("start world\nwait 5");
  std::ofstream log(saves.file("early"));
  std::set<std::string> late{"milk", "kitchen", "duel", "bracelet", "dog",
                             "ship", "luka",    "elia", "siege"};  // or need one of them
  for (const Chapter& chapter : kChapters) {
    const auto isLate = [&](const std::string& name) { return late.contains(name); };
    if (isLate(chapter.name) || std::ranges::any_of(chapter.needs, isLate))
      late.insert(chapter.name);
    else
      tell(chapter, "early", log);
  }
  inTank();
  goBy("Beaubourg", "OutDian_Scene_Beaubourg_To_Out");
  saves.write("stage_early");
}

// Nothing is lent to him. The log tells what he set out with, and how he fared.
TEST_P(SideQuests, DISABLED_ArePlayedOnHisOwnPurse) {
  alarm(0);
  hasOwnPurse = true;
  const char* asked = std::getenv("STORY_FROM");
  auto outing = std::ranges::find(kOutings, asked ? asked : kOutings.front().chapter, &Outing::chapter);
  play(join("seed ", GetParam(), '\n', saves.read(asked ? "purse_" + outing->chapter : "stage9999")));
  play("start world\nwait 5");
  std::ofstream log(saves.file("purse"));
  std::string givenUp;
  for (; outing != kOutings.end(); ++outing) {
    if (Game::Dead) hunter.revive();
    settle();
    saves.write("purse_" + outing->chapter);
    if (!setOut(*outing, log)) givenUp += outing->chapter + ' ';
  }
  EXPECT_EQ(givenUp, "");
}

INSTANTIATE_TEST_SUITE_P(Seeds, SideQuests, testing::Range(1, storySeeds() + 1), testing::PrintToStringParamName());

}  // namespace
