// The main story from an empty save to its end, by input alone. The whole of it takes minutes and is run on demand:
// see docs/scripts.md.
#include <unistd.h>

#include "core/ClockText.h"
#include "story/hunter.h"
#include "story/saves.h"

namespace {

constexpr int kTheEnd = 9999, kMostDefeats = 12;
constexpr int kLuka = 1, kNinaOnTheRoad = 10, kNinaInTheBar = 11;
constexpr int kGoldenAntsChest = 6, kNurseryChest = 7, kArmourPlatesChest = 10, kLukasPacksChest = 15,
              kAdvanceChest = 20, kRaidersChest = 111, kBarrelsChest = 113;
const std::string kLado = "Scene_Lado", kBeaubourg = "Scene_Beaubourg", kMaca = "Scene_MacaVillage",
                  kAola = "Scene_Aola";
constexpr Vec2 kPoliceYard{37, 14};  // in Beaubourg

// He does what the quest log says, and what a player does on the side.
class Playthrough {
 public:
  Hunter hunter;
  // Grows in earnIn alone, and by completed trips only.
  float secondsGrinding = 0;

  // Tries the present stage again and again until the wanted one is reached. Hunter's two
  // exceptions do not end the story: they set needsTown, and the next pass starts with a visit.
  void playUntil(
      int stage, const std::function<void()>& stageBegins = [] {}) {
    for (int attempts = 0, last = -1; hunter.stage() < stage; ++attempts) {
      // last starts at -1, so the first pass counts as a new stage too and calls stageBegins.
      if (std::exchange(last, hunter.stage()) != hunter.stage()) attempts = 0, stageBegins();
      // Thirteen passes may be spent on one stage, the fourteenth throws. The defeats are counted
      // over the whole story.
      if (attempts > 12 || hunter.defeats > kMostDefeats) throw std::runtime_error(hunter.report("he gives up"));
      hunter.givesUpAt = hunter.seconds + 30 * 60;
      try {
        if (needsTown && hunter.stage() < 3) hunter.openChest(kAdvanceChest);
        if (needsTown) hunter.visit(homeTown());
        // Cleared only after the visit has come to its end. If the visit is broken off by a
        // defeat, he still needs the town.
        needsTown = false;
        // A visit can itself move the story on. Then the plan for the old stage is void, and the
        // next pass looks again.
        if (hunter.stage() == last) advance();
      } catch (const Hunter::Defeat&) {
        hunter.revive();
        needsTown = true;
      } catch (const Hunter::OutOfSupplies&) {
        ++hunter.supplyRuns;
        hunter.note(hunter.report("out of supplies"));
        needsTown = true;
      }
    }
  }

 private:
  // The nearest that sells everything. The stone rover lives half way between the two.
  std::string homeTown() const {
    // Lado below stage 15 and from 18 to 20, Beaubourg for 15 to 17 and from 21 on. At stage 19 he
    // stays in Beaubourg if he is there already.
    const int stage = hunter.stage();
    if (stage == 19 && Game::TagScene_ID == kBeaubourg) return kBeaubourg;
    return stage < 15 || (stage >= 18 && stage <= 20) ? kLado : kBeaubourg;
  }

  void huntIn(const std::string& area) {
    // Taken before the drive, since arriving may already advance the story. In that case there is
    // nothing left to hunt.
    const int stage = hunter.stage();
    hunter.goTo(area);
    if (hunter.stage() == stage) hunter.huntHere(Hunter::wanted.at(stage), [&] { return hunter.stage() > stage; });
  }
  // Its prey is back once he has been in town.
  void huntRound(const std::string& town) {
    const int stage = hunter.stage();
    huntIn(town);
    if (hunter.stage() == stage) hunter.visit(town);
  }
  void talkIn(const std::string& area, int figure) {
    hunter.goTo(area);
    hunter.talkTo(figure);
  }
  void beReadyIn(const std::string& town) {
    if (!hunter.isReady()) hunter.visit(town);
  }

  void meetTheStarAnt() {
    // One who does not obey fights at once; the other drives up and waits for the stage to pass 4.
    if (!hunter.habits.obeys) return fightTheStarAnt();
    goDownToTheStarAnt();
    hunter.goTo({14, -5}, 1, [&] { return hunter.stage() > 4; });
  }
  void fightTheStarAnt() {
    goDownToTheStarAnt();
    hunter.duel("Npc_Boss_StarAnt", {14, -5});
  }
  void goDownToTheStarAnt() {
    hunter.goTo("Scene_Lado_AntB2F");
    hunter.openChest(kNurseryChest);
  }
  // Whenever he is well supplied. Its bounty pays for the north.
  void takeRevenge() {
    // Does nothing once the ant has been beaten or while he is badly supplied, so several stages
    // can call it freely.
    if (plain().getInt("Boss_StarAnt_Kill") > 0 || !hunter.isReady()) return;
    fightTheStarAnt();
    hunter.visit(kLado);
  }
  // Scout cars pay for what he lacks.
  void earnIn(const std::string& area, const std::string& town, int shellsForTheWayHome) {
    const float since = hunter.seconds;
    hunter.goTo(area);
    // With a limit of 6 he breaks off when 5 shells are left. With 0, as round Beaubourg, the hunt
    // lasts until no scout car is left or glance sends him back.
    hunter.huntHere("NR侦查车", [&] { return Hunter::tank().Bullet_Weapon[0] < shellsForTheWayHome; });
    hunter.visit(town);
    secondsGrinding += hunter.seconds - since;
  }
  void stockUpInLado() {
    beReadyIn(kLado);
    // Stage 8 shares this method but skips the grinding. Four rounds are the limit, after which he
    // goes as he is.
    for (int round = 0; hunter.stage() == 10 && round < 4 && !hunter.isReady(); ++round)
      earnIn("Scene_Lado_North1", kLado, 6);
    takeRevenge();
  }
  // What the welder of Lado tells whom the stone rover has beaten.
  void stripPatrolCars() {
    hunter.scavenge(kBeaubourg, kPoliceYard);
    hunter.visit(kBeaubourg);
  }
  void stockUpInBeaubourg() {
    hunter.visit(kBeaubourg);
    for (int round = 0; round < 8 && !hunter.isReady(); ++round) earnIn(kBeaubourg, kBeaubourg, 0);
  }

  // Makes one attempt at the present stage and promises no progress; playUntil compares the
  // stages. In the comma chains the order counts, as chests and shops come before the fight they
  // are meant for.
  void advance() {
    const int stage = hunter.stage();
    const auto isPast = [&] { return hunter.stage() > stage; };
    hunter.sparesShells = stage == 19 || stage == 28;
    // A stage without a case does nothing here, so playUntil runs out of attempts and gives up.
    switch (stage) {
      case 0: return hunter.playThePrologue(), hunter.arrive(kLado);
      case 1: return hunter.openChest(kAdvanceChest), hunter.visit(kLado);
      case 2: return huntRound(kLado);
      case 3: return hunter.goTo("Scene_Lado_AntB1F");
      case 4: return meetTheStarAnt();
      case 5:
      case 12: return hunter.visit(kLado);
      case 6:
        // The upper floor comes first, and the lower one is skipped if that was enough.
        for (const char* floor : {"Scene_Lado_AntB1F", "Scene_Lado_AntB2F"})
          if (!isPast()) {
            huntIn(floor);
            hunter.openChest(kGoldenAntsChest);
          }
        return;
      case 7:
        hunter.visit(kLado), takeRevenge();
        return hunter.goTo("Scene_Lado_North1"), hunter.goTo({0, -22}, 2, isPast);
      case 8:
      case 10:
        stockUpInLado();
        huntIn("Scene_Lado_North1");
        // Prey left over means another visit to town before the next attempt.
        needsTown = !isPast();
        return;
      case 9:
      case 11: return talkIn(kLado, kLuka);
      case 13: return takeRevenge(), hunter.goTo("Scene_Lado_ForestPath");
      case 14:
      case 17: return hunter.visit(kBeaubourg);
      case 15: return huntRound(kBeaubourg);
      case 16:
        return hunter.openChest(kRaidersChest), hunter.openChest(kBarrelsChest), stockUpInBeaubourg(),
               hunter.duel("Npc_Boss_DesertCrocodile", {-14, -16});
      case 18:
      case 20: return hunter.openChest(kArmourPlatesChest), hunter.visit(kLado), talkIn(kLado, kLuka);
      case 19:
        beReadyIn(homeTown());
        // One who obeys and has no packs earns them in the police yard before he faces the stone
        // rover.
        if (hunter.habits.obeys && !hunter.hasPacks()) stripPatrolCars();
        hunter.goTo("Scene_Lado_ForestCave1F");
        hunter.openChest(kArmourPlatesChest), hunter.openChest(kLukasPacksChest);
        return hunter.duel("Npc_Boss_StoneRover", {12, 8});
      case 21: return hunter.visit(kBeaubourg), hunter.goTo(kMaca);
      case 22: return hunter.visit(kMaca);
      case 23: return huntRound(kMaca);
      case 24: return hunter.visit(kMaca), hunter.goTo("Scene_Artillery1F");
      case 25: return hunter.goTo("Scene_Artillery1F"), hunter.silenceTheCannon();
      case 26: return hunter.visit(kMaca), hunter.goTo(kAola);
      case 27: return hunter.visit(kAola);
      case 28:
      case 29:
        stockUpInBeaubourg();
        hunter.visit(kAola);
        hunter.goTo({60, -58}, 40);
        return hunter.duel("Npc_Boss_Nina", {54, -52});
      case 30:
      case 31: return talkIn(kAola, kNinaOnTheRoad);
      case 32: return talkIn("Scene_NewGrey_MonsterTunnel2", kNinaOnTheRoad);
      case 33: return talkIn("Scene_NewGrey_inRoom", kNinaInTheBar);
      case 34:
        // He may come out of the bar on foot, and has to fetch the tank before he sets off.
        if (!Game::inTank()) hunter.goTo("Scene_NewGrey_Down"), hunter.changeBody();
        return hunter.visit("Scene_Fog");
    }
  }

  bool needsTown = false;
};

// At the gate of Beaubourg with a full purse, a tank that has seen the first hour, and at this stage.
void setOut(Hunter& hunter, int stage) {
  hunter.beginNewGame(1);
  // Gold, level and stage are written before the travel, so the area is entered with them in
  // place.
  play(join("protected Gold 48000\nprotected TankWeaponList_Chassis0_UseExp_Lv 10\nplain Task_Main_ID ", stage,
            "\ntravel Scene_Beaubourg OutDian_Scene_Beaubourg_To_Out"));
  hunter.settle();
  // Counted from the start of his clock, whereas playUntil sets a fresh limit for each attempt.
  hunter.givesUpAt = 20 * 60;
}

TEST(TheRoad, HoldsTheMaterialsForTwoReformsByTheTimeTheCrocodileIsPaidFor) {
  Hunter hunter;
  setOut(hunter, 17);
  hunter.visit(kBeaubourg);  // an engine part for his thanks, and three out of the old engine
  hunter.openChest(kBarrelsChest);
  // Sets the purse to a known sum, whatever the first visit has spent.
  secure().setInt("Gold", 20000);
  hunter.visit(kBeaubourg);
  EXPECT_EQ(hunter.tank().Id_Power, "Power3");
  EXPECT_EQ(hunter.tank().Lv_Power, 1);
  EXPECT_EQ(hunter.tank().Lv_Weapon[0], 1);
}

TEST(TheRoad, LeadsUpAgainFromNothing) {
  Hunter hunter;
  setOut(hunter, 8);
  play(
      "protected Gold 0\nprotected Save_Items_Collection_Num \"01111\"\n"
      "travel Scene_Lado OutDian_Scene_Lado_To_Out");
  hunter.settle();
  // Taken from him after he has settled, so that he stands in Lado with neither armour nor shells
  // nor gold when the clock starts.
  hunter.stats().Sp = 0;
  hunter.tank().Bullet_Weapon = {};
  const float since = hunter.seconds;
  hunter.visit(kLado);
  EXPECT_EQ(hunter.stats().Sp, hunter.stats().Sp_max);
  EXPECT_GT(hunter.tank().Bullet_Weapon[0], 10);
  EXPECT_LT(hunter.seconds - since, 5 * 60);
  EXPECT_EQ(hunter.defeats, 0);
}

TEST(TheRoad, LeadsPastAYardThatPaysForASecondTry) {
  Hunter hunter;
  setOut(hunter, 19);
  // The zeros push the four marks to places 117 to 120 of the string.
  play("protected Gold 0\nprotected Save_Items_Collection_Num \"" + std::string(117, '0') +
       "1111\"\ntravel Scene_Beaubourg OutDian_Scene_Lado_ForestPath_To_Beaubourg");
  hunter.settle();
  const float since = hunter.seconds;
  hunter.scavenge(kBeaubourg, kPoliceYard);
  EXPECT_TRUE(hunter.hasPacks());
  EXPECT_GE(secure().getInt("Gold"), 800);
  EXPECT_LT(hunter.seconds - since, 2 * 60);
}

TEST(TheRoad, EndsAtTheGateOfTheFogTown) {
  Playthrough story;
  setOut(story.hunter, 33);
  // He is fitted out in Beaubourg first, then put down near the end of the road.
  story.hunter.visit(kBeaubourg);
  play("travel Scene_NewGrey_Down OutDian_Scene_NewGrey_MonsterTunnel1_To_NewGrey_Down");
  story.playUntil(kTheEnd);
  EXPECT_EQ(story.hunter.defeats, 0);
}

class MainStory : public testing::TestWithParam<int> {};

TEST_P(MainStory, DISABLED_IsPlayedToItsEnd) {
  alarm(0);  // it may take longer than a test is given
  const StorySaves saves(GetParam());
  std::ofstream log(saves.file("log"));

  Playthrough story;
  Hunter& hunter = story.hunter;
  if (const char* player = std::getenv("STORY_PLAYER")) {
    // Looks for the words anywhere in the text: "obeys crates" switches on two habits and leaves
    // idling off. Without the variable the hunter's own defaults stay.
    const auto does = [habits = std::string_view(player)](const char* one) { return habits.find(one) != habits.npos; };
    hunter.habits = {.obeys = does("obeys"), .opensCrates = does("crates"), .idles = does("idles")};
  }
  hunter.note = [&](const std::string& line) {
    // std::endl flushes each line, so the log is complete up to the point where a run breaks off.
    log << clockText(toInt(hunter.seconds), 2) << "  " << line << std::endl;
  };
  if (const char* stage = std::getenv("STORY_FROM")) {
    play(join("seed ", GetParam(), '\n', saves.read(join("stage", stage)), "start world\nwait 5"));
    hunter.settle();
  } else {
    hunter.beginNewGame(GetParam());
  }

  const char* last = std::getenv("STORY_TO");
  const char* from = std::getenv("STORY_FROM");
  // With STORY_FROM set to "_x" he starts from "stage_x" and writes "stage9_x" and so on, leaving
  // the saves of the main run as they are.
  const std::string branch = from && *from == '_' ? from : "";  // it has saves of its own
  const auto noteStage = [&] {
    if (hunter.longestLull > 30) hunter.note(join("lull of ", toInt(hunter.longestLull), " s: ", hunter.lullEndedAt));
    // Begins afresh, so each stage reports its own longest lull.
    hunter.longestLull = 0;
    hunter.note(join("stage ", hunter.stage(), ": ", Hunter::belongings()));
    // Saved as the stage begins, so that a later run can start from it through STORY_FROM.
    saves.write(join("stage", hunter.stage(), branch));
  };
  try {
    story.playUntil(last ? std::stoi(last) : kTheEnd, noteStage);
  } catch (const std::exception& error) {
    // Defeats and supply runs are dealt with in playUntil; what arrives here has ended the story.
    // It is logged with a picture and thrown on, so the test fails.
    hunter.note(error.what());
    play("shot " + saves.file("stuck.png"));
    throw;
  }
  // playUntil stops as soon as the last stage is reached and does not announce it, so it is noted
  // and saved here.
  noteStage();
  hunter.note(join("the end: ", hunter.defeats, " defeats, ", hunter.supplyRuns, " times back for supplies, ",
                   toInt(story.secondsGrinding), " s of grinding"));
}

// Range leaves out its end, hence the + 1: three seeds give 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(Seeds, MainStory, testing::Range(1, storySeeds() + 1), testing::PrintToStringParamName());

}  // namespace
