#include <utility>

#include "bosses/story/StoryBoss.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/randomOffset.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"

namespace {

// The eyes of the fortress, rooted in its core. They look slowly from side to side, shoot where they look, and blow
// away whoever crowds them. The room burns once they are close to death, and for as long as they are out.
class Npc_Boss_Apostle9_eyes : public StoryBoss {
 public:
  static inline Ref<Npc_Boss_Apostle9_eyes> standing;  // the ones in this area

  Ref<Object> All_rot;      // what turns
  Ref<Object> Boss_AT_obj;  // shown while they fight
  std::vector<Attack> Skill1;
  std::vector<Ref<Object>> HitDian;
  Ref<Object> glare;  // before a shot
  Ref<Object> reach;  // of the blast that clears the ground round them, a second before it
  Attack Chongji_obj, Scene_Fire_obj, Baozha_InRoom;

  void fields(Fields& f) override {
    StoryBoss::fields(f);
    f("All_rot", All_rot);
    f("Boss_AT_obj", Boss_AT_obj);
    f("Skill1", Skill1);
    f("HitDian", HitDian);
    f("glare", glare);
    f("reach", reach);
    f("Chongji_obj", Chongji_obj);
    f("Scene_Fire_obj", Scene_Fire_obj);
    f("Baozha_InRoom", Baozha_InRoom);
  }

  void validate(Problems& problems) override {
    StoryBoss::validate(problems);
    problems.require(All_rot && Boss_AT_obj && glare && reach, "they need All_rot, Boss_AT_obj, glare and reach");
    problems.require(Skill1.size() == 3 && HitDian.size() == 3, "they need three kinds of shots and three muzzles");
  }

  // Their wreck repeats itself.
  void pressed() override {
    if (Dead && !Game::ActionStop && !Game::IsFire && !Game::Player_State_Inaction) UI_NpcSay::Say(9036);
  }

 private:
  static constexpr int kPatience = 99;  // crowding that they put up with

  static bool areOut() { return Game_EventTimer::Boss_Apostle9_eyes_Timer >= 1; }

  void prepared() override {
    StoryBoss::prepared();
    standing = *this;
    if (!areOut()) return;
    Dead = true;
    stats().On = false;
    stats().Hp = 0;
    object().tag(deathTag);
    All_rot->localAngle(plain().getFloat("Save_All_rot_z"));
    Npc_an->play("Dead");
    burnRoom();
  }

  bool staysAway() const override { return false; }  // the wreck is there
  bool losesSight() const override { return false; }

  void wasHit() override { Chongji_temp += randomInt(1, 3); }

  void everySecond() override {
    StoryBoss::everySecond();
    if (Rage_power >= 3) burnRoom();
  }

  void burnRoom() {
    if (!std::exchange(Scene_Effect_on, true)) Scene_Fire_obj.release(shooter(), object());
  }

  void holdFire() override {
    Boss_AT_obj->activate(false);
    glare->activate(false);
    reach->activate(false);
  }

  void fight(Object&) override {
    Boss_AT_obj->activate(true);
    look();
    repel();
    shoot();
  }

  void look() {
    if (hasPassed(All_rot_timer, 3)) {
      All_rot_timer = float(randomInt(0, 2));
      All_rot_z = oneIn(2) ? 70 : -70;
    }
    const float angle = angleBetween(0, All_rot->localAngle());
    All_rot->localAngle(moveToward(angle, All_rot_z, 10 * MoveSpeed_rate * frameTime()));
  }

  void touching(Object& other) override {
    if (isPartyTag(other.tag())) Chongji_temp += 10;
  }

  void repel() {
    const bool isCrowded = toTag_V3 <= 3.5f || Chongji_temp > kPatience;
    const bool isDue = isCrowded && hasPassed(Chongji_timer, 2);
    reach->activate(isCrowded && Chongji_timer > 1);
    if (!isDue) return;
    Chongji_temp = randomInt(0, 50);
    Chongji_obj.release(shooter(), object());
    shout("驱逐目标！", 1);
  }

  void shoot() {
    const float wait = 9 / Rage_power;
    const bool isDue = hasPassed(Skill1_CD, wait);
    glare->activate(!isDue && Skill1_CD > wait - 1);
    if (!isDue) return;
    // The first kind and the middle eye come up twice as often as the others.
    const std::size_t kind = std::size_t(randomInt(0, 4)) % 3, eye = std::size_t(randomInt(0, 4)) % 3;
    Skill1[kind].release(shooter(), *HitDian[eye]);
    shout("攻击目标！", 1);
  }

  void die() override {
    plain().setFloat("Save_All_rot_z", All_rot->localAngle());
    shout("上传入侵者信息！", 1);
    burnRoom();
    Dead_on = true;
    StoryBoss::die();
  }

  void whileDead() override {
    if (!Dead_on) return;
    if (hasPassed(Dead_on_cd, 0.3f)) {
      Dead_on_cd = float(randomInt(0, 2)) / 10;
      Shooter blind = shooter();
      blind.side = Side::All;
      instantiate(Baozha_InRoom.arm(blind), object().place() + randomOffset(300, 0.01f));
      ShakeCamera::quake();
    }
    if (hasPassed(Dead_timer, 4)) Dead_on = false;
  }

  float All_rot_z = 70, All_rot_timer = 0;
  int Chongji_temp = 0;  // how crowded they feel
  float Chongji_timer = 0;
  float Skill1_CD = 0;
  bool Scene_Effect_on = false;  // the room burns
  bool Dead_on = false;
  float Dead_timer = 0, Dead_on_cd = 0;
};
COMPONENT(Npc_Boss_Apostle9_eyes);

// The bulkhead behind whoever has come before the eyes. It stays shut until they are out.
class Npc_Boss_Apostle9_eyes_Box : public Component {
 public:
  Ref<Object> Box, Box_csys;  // and the mark that it slides to

  void fields(Fields& f) override {
    f.required("Box", Box);
    f.required("Box_csys", Box_csys);
  }

  void lateFrame() override {
    if (Game::ActionStop) return;
    const Ref<Npc_Boss_Apostle9_eyes> eyes = Npc_Boss_Apostle9_eyes::standing;
    const bool Firing = eyes && eyes->Seeing && !eyes->Dead;
    Box->activate(Firing);
    if (!Firing) return;
    const Vec2 place = Box->localPlace();
    Box->localPlace({place.x, moveToward(place.y, Box_csys->localPlace().y, 2 * frameTime())});
  }
};
COMPONENT(Npc_Boss_Apostle9_eyes_Box);

}  // namespace
