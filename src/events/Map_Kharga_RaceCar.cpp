/*
 * Runs the Kharga race on top of RaceTrack, with one main course and two short cuts for the
 * rivals. Its checkpoints keep a static table of passes by checkpoint and slot, which ReTurn()
 * sizes before each race, and compare it with the laps of the car. The referees look at the cars
 * once a second and add to one list of warnings in the shared race state, through which they can
 * put a car out.
 */
#include "events/Map_Kharga_RaceCar.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/Vocabulary.h"
#include "engine/sound.h"
#include "events/RaceCars.h"
#include "events/RaceCheckpoint.h"
#include "hud/UI_fire.h"
#include "party/Game_Hunter.h"

COMPONENT(Map_Kharga_RaceCar);

namespace {

constexpr int kGearRaceQuest = 56;
constexpr int kLastWarning = 3;

const script::Flags flags{{"Kharga_RaceCar_Ready", &Map_Kharga_RaceCar::state.RaceCar_Ready}};

}  // namespace

void Map_Kharga_RaceCar::fields(Fields& f) {
  RaceTrack::fields(f);
  f("Pos_List", Pos_List);
  f("PosShortCut_List_1", PosShortCut_List_1);
  f("PosShortCut_List_2", PosShortCut_List_2);
}

void Map_Kharga_RaceCar::validate(Problems& problems) {
  RaceTrack::validate(problems);
  problems.require(!Pos_List.empty() && !PosShortCut_List_1.empty() && !PosShortCut_List_2.empty(),
                   "it needs a course and two short cuts");
}

void Map_Kharga_RaceCar::ReTurn() {
  RaceTrack::ReTurn();
  // One row for each checkpoint, all at zero. The checkpoints index it by their ID without a
  // check, so it must be filled before a car reaches one.
  RaceCar_Check_Value.assign(state.Check_max(), {});
  Warning_PlayerFiring = false;
}

void Map_Kharga_RaceCar::giveCourse(Object& rival) const {
  RaceCar& car = rival.get<RaceCar>();
  car.Pos_List_1 = Pos_List;
  car.Pos_List_2 = PosShortCut_List_1;
  car.Pos_List_3 = PosShortCut_List_2;
}

void Map_Kharga_RaceCar::racing() { expire(Warning_PlayerFiring, Warning_PlayerFiring_timer, 2); }

// The winner is let in at the gear race.
void Map_Kharga_RaceCar::playerWins(int place) {
  const std::string quest = FeederTask_all::sideKey(kGearRaceQuest);
  // Only a quest that has not begun is set, so winning again never throws back its progress.
  if (place == 1 && plain().getInt(quest) < 1) plain().setInt(quest, 1);
}

// It may be passed in any order, once a lap. The last one completes the lap.
class Map_Kharga_RaceCar_CheckObj : public RaceCheckpoint {
 public:
  Map_Kharga_RaceCar_CheckObj() : RaceCheckpoint(Map_Kharga_RaceCar::state) {}

 protected:
  int shownNumber() const override { return ID + 1; }
  // A pass lifts this checkpoint's count above the laps, and it counts again only when the laps
  // have caught up: at 0 laps the first pass makes it 1, and the next needs lap 1.
  bool counts(int slot) const override { return race.RaceCar_Check_NowRun[slot] >= passes(slot); }

  void pass(int slot) override {
    ++passes(slot);
    const bool isLast = ID == race.Check_max() - 1;
    int& laps = race.RaceCar_Check_NowRun[slot];
    if (isLast && laps < race.RaceCar_FinishMax) ++laps;
    // The laps must be raised first. With 6 checkpoints and one lap done, ID 3 gives 6 + 4 = 10;
    // the last one, ID 5, makes it two laps and gives 12 + 0, as the remainder keeps it from
    // counting twice.
    race.steps[slot] = laps * race.Check_max() + (ID + 1) % race.Check_max();
    // Asks for the passes of this last checkpoint: in a race of three laps the third one finishes.
    if (isLast && passes(slot) >= race.RaceCar_FinishMax)
      race.finish(slot);
    else
      UI_fire::Banner(passText(slot));
  }

 private:
  // A reference into the static table, so pass() can count up through it.
  int& passes(int slot) const { return Map_Kharga_RaceCar::RaceCar_Check_Value[ID][slot]; }
};
COMPONENT(Map_Kharga_RaceCar_CheckObj);

// A referee on his tower, who looks along his up. Whoever shoots before his eyes is warned, and the third time he is
// out.
class Map_Kharga_RaceCar_LookObj : public Component {
 public:
  void frame() override {
    if (!hasPassed(timer, 1)) return;
    for (int slot = 1; slot < Race::kSlots; ++slot)
      if (const Ref<Object>& car = race.RaceCar_obj[slot]; car && sees(*car)) watch(slot, *car);
  }

 private:
  // He sees up to 20 units far, and only near the direction of his up.
  bool sees(const Object& car) const {
    const Vec2 way = car.place() - object().place();
    return length(way) <= 20 && isWithinAngle(object().up(), way, 40);
  }

  void watch(int slot, Object& car) {
    if (slot == race.playersSlot()) {
      if (!Map_Kharga_RaceCar::Warning_PlayerFiring || !warn(slot, car, join("第", slot, "号选手"))) return;
      // Cleared with the warning, so that one shot is not punished again at the next look or by
      // another referee.
      Map_Kharga_RaceCar::Warning_PlayerFiring = false;
      Game_Hunter::HunterGaE(-1);
    } else if (auto* rival = car.find<Npc_RaceCar>()) {
      // Set for each rival in view, whether he shoots or not.
      rival->IsInLook = true;
      if (rival->Firing && warn(slot, car, rival->Name)) rival->Firing = false;
    }
  }

  // No: he is out already.
  bool warn(int slot, Object& car, const std::string& name) {
    // All referees share this count, so warnings from different towers add up. The first two only
    // show a banner, the third puts the car out, and after that nothing more is said.
    int& warnings = race.Warning_List[slot];
    if (warnings >= kLastWarning) return false;
    ++warnings;
    mark(car, "Prefabs/Tip_Find_obj");
    sound::playAt("referee_whistle", object().place());
    if (warnings < kLastWarning) {
      UI_fire::Banner(join("第", warnings, "次警告！", name, "请不要扰乱比赛！"));
      return true;
    }
    UI_fire::Banner(join("第", warnings, "次警告！第", slot, "号选手取消资格！"));
    mark(car, "Prefabs/Tip_Close");
    race.dropOut(slot);
    // The camera turns only to a rival who is put out within 10 units of the player, never to the
    // player's own car.
    if (slot != race.playersSlot() && distance(car.place(), Game::Player_Pos) <= 10) MainCamera::LookAtTag(car.place());
    return true;
  }

  static void mark(Object& car, const char* sign) {
    instantiate(load(sign), car.place(), 0, car.parent()).parent(&car);
  }

  Race& race = Map_Kharga_RaceCar::state;
  float timer = 0;
};
COMPONENT(Map_Kharga_RaceCar_LookObj);
