// The small animals of the farms, and what Nina makes of them: she dreads rats, and cattle and ducks are hers.
#include <algorithm>

#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "enemies/creatures/Creature.h"
#include "enemies/creatures/NinasFright.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "items/Items_Collection_GetBox.h"
#include "party/Game_Hunter.h"
#include "party/Game_Team.h"

namespace {

constexpr int kNinaScreams = 100023;
constexpr float kFrightRange = 10;
constexpr int kNinaIsAwayAtStage = 32;
constexpr int kCowsThatCallNina = 3;
constexpr int kGoodStanding = 10;  // from this good-evil value on ducks trust the hunter
constexpr float kCalmSpeed = 0.3f;
constexpr float kMilkingCueSeconds = 10;

// Where she comes running to her animals.
struct Farm {
  const char* area;
  Vec2 gate;
};
constexpr Farm kRoofFarm{"Scene_NewGrey_Top", {-7.5f, 27.7f}}, kFogFarm{"Scene_Fog_inRoom", {10.7f, -2.3f}};

Object* ninaInTeam() { return Game_Team::Apc[Game_Team::slotOf(Game_Team::rowOf("Nina"))].get(); }

void bringAngryNina(Vec2 place) { instantiate(*Npc_all::Npc_Nina_Fight, place); }

void callNinaTo(const Farm& farm) {
  if (Game::TagScene_ID == farm.area) bringAngryNina(farm.gate);
}

}  // namespace

// Not by the world's list, which lags: the blow that angered her may also be the one that kills.
bool isNinaAngry() {
  return std::ranges::any_of(peekTagged(Tag::Npc), [](const Object* unit) {
    const auto* stats = unit->find<RoleAttributes>();
    return stats && stats->Name == "愤怒的尼娜";
  });
}

bool frightenNina(const Object& rat) {
  const Object* nina = ninaInTeam();
  if (!nina || distance(nina->place(), rat.place()) > kFrightRange) return false;
  MainCamera::LookAtTag(nina->place());
  UI_NpcSay::Say(kNinaScreams);
  return true;
}

// It minds its own business until it is hit. Then its bite bleeds, and the sight of it drives Nina out of the team.
class Npc_Mouse_1 : public Creature {
 protected:
  void chase(Object& target) override {
    if (stats().Reward_on) frightenNina(object());
    Creature::chase(target);
  }
};
COMPONENT(Npc_Mouse_1);

// One of Nina's animals. While it is calm it gives what its collection spot holds, if it has one.
class Livestock : public Creature {
 protected:
  virtual void avenge() = 0;  // Nina has heard of its death

  bool hasYield() const { return spot && spot->GetValueMax > 0; }
  bool IsStay_on() const { return visitor && visitor == Game::Player_obj; }
  bool isWorkedAt() const { return Game::Collecton_obj == object(); }

  void prepared() override {
    Creature::prepared();
    spot = object().find<Items_Collection_GetBox>();
  }

  void wasHit() override {
    Creature::wasHit();
    Object* nina = ninaInTeam();
    if (!nina) return;
    const Vec2 place = nina->place();
    nina->activate(false);
    Game_Team::Feel("Nina", -5);
    Game_Team::RelieveApc("Nina", false);
    UI_fire::Tip(UI_fire::Color_White, join("居然碰我的", stats().Name, "！"), place, 2);
    bringAngryNina(place);
  }

  void rest() override {
    stroll.bySpeed = !isPeaceful();
    stroll.speed = isPeaceful() ? kCalmSpeed : 1;
    Creature::rest();
  }

  void always() override {
    if (spot) spot->CanGet = isPeaceful();
  }

  void bumped(Object& other) override {
    if (!isWorkedAt()) Creature::bumped(other);
  }

  void touching(Object& other) override {
    if (other.tag() == Tag::Player) visitor = other;
    Creature::touching(other);
  }

  void parted(Object& other) override {
    if (visitor == other) visitor = nullptr;
  }

  void die() override {
    if (spot) spot->CanGet = false;
    if (!isNinaAngry() && !Game_Team::isHired("Nina") && plain().getInt("Task_Main_ID") != kNinaIsAwayAtStage) {
      Game_Team::Feel("Nina", -1);
      avenge();
    }
    Game_Hunter::HunterGaE(-1);
    Creature::die();
  }

 private:
  Ref<Object> visitor;  // the player's body that it touches
  Ref<Items_Collection_GetBox> spot;
};

// It stands still to be milked, and plods after whoever carries green grass.
class Npc_cow : public Livestock {
 public:
  static inline int Cow_life = 0;  // cows killed since the last one was born

 protected:
  void prepared() override {
    Livestock::prepared();
    Cow_life = 0;
  }

  void everySecond() override {
    Livestock::everySecond();
    GreenGrass_value = secure().getInt("Items_GreenGrass");
    if (GreenGrass_value < 1 || !oneIn(20)) return;
    shout("哞..", 1);
    sound::playAt("cow_moo", object().place());
  }

  void rest() override {
    if (on) return Livestock::rest();
    if (isWorkedAt()) {
      if (hasPassed(CowMilk_timer, kMilkingCueSeconds)) UI_fire::Say_CowMilk_on = true;
      return play("Wait");
    }
    if (IsStay_on() && Game::User_Num == kHunter && hasYield()) return play("Wait");
    if (GreenGrass_value > 0 && hasYield() && Game::Player_obj) return amble(Game::Player_obj->place());
    Livestock::rest();
  }

  void avenge() override {
    if (++Cow_life < kCowsThatCallNina) return;
    Cow_life = 0;
    callNinaTo(kRoofFarm);
    callNinaTo(kFogFarm);
  }

 private:
  int GreenGrass_value = 0;
  float CowMilk_timer = 0;
};
COMPONENT(Npc_cow);

// It lets a good man take its eggs. Anybody else it follows about and pecks, unprovoked.
class Npc_Duck : public Livestock {
 protected:
  bool isPeaceful() const override { return !on && Game_Hunter::Hunter_GaE >= kGoodStanding; }

  void GetRoleAttributes() override {
    Livestock::GetRoleAttributes();
    AtkUp = 0;  // a peck is a peck
    AtkRateUp = 0;
  }

  void act() override {
    if (!on) Tag_obj = Game::Player_obj;
    Livestock::act();
  }

  void rest() override {
    if (!isPeaceful() || !(isWorkedAt() || IsStay_on())) return Livestock::rest();
    play("Wait");
    if (!isWorkedAt() && hasPassed(timer_run, kStrollSeconds)) choosePoint();
  }

  void bite() override {
    Livestock::bite();
    play("Hit");
  }

  void avenge() override { callNinaTo(kFogFarm); }
};
COMPONENT(Npc_Duck);
