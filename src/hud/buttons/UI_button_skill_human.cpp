// The hunter's action buttons. They pay his stamina, count the cooldowns and raise his requests.
#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "hero/Player_1.h"
#include "hero/ZB_Player_1_SecondaryWeapon_1.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/buttons/FootButton.h"

namespace {

using Hero = Player_1;

RoleAttributes& body() { return Game::Player_human_obj_Tag->get<RoleAttributes>(); }

bool isHunterPlayed() { return !Game::ActionStop && Game::User_Num == kHunter && !Hero::isBetweenAreas(); }

bool isHunterAble() { return isHunterPlayed() && !Game::Dead && !Game::Player_State_Inaction; }

bool pay(int stamina) {
  if (body().Mp < stamina) return false;
  body().Mp -= stamina;
  return true;
}

class UI_button_skill_human : public FootButton {
 public:
  enum Role { Attack, WeaponSkill, Dodge, Secondary, Grab, Use, Reaction, Jump };

  Ref<ui::Image> InstantaneousReaction_Bar;  // a ring: the reaction that is left
  Ref<ui::Image> charge;                     // a ring: the strength gathered, or the spin

  void fields(Fields& f) override {
    FootButton::fields(f);
    f("InstantaneousReaction_Bar", InstantaneousReaction_Bar);
    f("charge", charge);
  }

  void frame() override {
    HudButton::frame();
    if (isHunterAble() && !Game::IsScene_Catch_on) hold(isHeld());
  }

  void lateFrame() override {
    FootButton::lateFrame();
    if (!isHunterPlayed()) return letGo();
    if (!coolsDown(frameTime() * (Game::InstantaneousReaction_Useing ? 5.f : 1.f))) showState();
    if (Num == WeaponSkill) runWeaponSkill();
    if (Num == Reaction) runReaction();
    if (isHunterAble()) return;
    button().usable = false;
    letGo();
  }

  void disabled() override { letGo(); }

 private:
  Key key() const override {
    using Keys = UI_2Jqv_SetKeyCode;
    return std::array{Keys::Skill_0,
                      Keys::Skill_1,
                      Keys::Skill_2,
                      Keys::Skill_3,
                      Keys::Skill_4,
                      Keys::Skill_5,
                      Keys::Skill_InstantaneousReaction,
                      Keys::Skill_6}
        .at(Num);
  }

  PadButton padButton() const override {
    return std::array{kPadX, kPadY, kPadB, kPadRightShoulder, kPadUp, kPadA, kPadDown, kPadLeftShoulder}.at(Num);
  }

  bool hearsKey() const override { return isHunterPlayed(); }

  int cost() const {
    switch (Num) {
      case WeaponSkill: return Hero::Skill_Mp;
      case Secondary: return Hero::SecondaryWeapon_Mp;
      case Dodge: return 3;
      case Jump: return 1;
      default: return 0;
    }
  }

  // Why it cannot be used; nothing when it can.
  std::string_view refusal() const {
    if (body().Mp < cost()) return "气力";
    const bool allowed = Num == Attack        ? Hero::Hit_can
                         : Num == WeaponSkill ? Hero::Weapon_can
                                              : Num != Secondary || Hero::SecondaryWeapon_can;
    if (!allowed) return "限制";
    return Num == Secondary && ZB_Player_1_SecondaryWeapon_1::WaitBack ? "回收" : "";
  }

  // The wounded are ready again sooner.
  void coolDown(float seconds = 1) {
    const float health = float(body().Hp) / float(std::max(body().Hp_max, 1));
    longest = timer = clamp(health * seconds - Hero::Title_SkillCD, 0.1f, seconds);
  }

  void request(bool& flag, float cooldown = 1) {
    if (Hero::Firing || timer > 0 || !refusal().empty()) return;
    pay(cost());
    flag = true;
    coolDown(cooldown);
  }

  void click() override {
    if (!isHunterAble() || std::exchange(on, true)) return;
    if (endsGrip(Num == Grab || Num == Use, Hero::Firing)) return;
    switch (Num) {
      case Attack:
        if (!Game::Safe_on && !Hero::Hit_on) Hero::Hit_on_cd = Hero::kShotInterval;
        break;
      case WeaponSkill:
        if (!Hero::Skill_IsLoop && !Hero::Skill_IsEnergyStorage) request(Hero::Skill_on, Hero::Skill_HitCD);
        break;
      case Dodge: return request(Hero::Flying);
      case Secondary: return request(Hero::Human_SecondaryWeapon_on);
      case Jump: return request(Hero::Jumping);
      case Grab:
        if (!Game::IsScene_Catch_obj || Hero::Hit_on) break;
        Game::IsScene_Catch_on = true;
        letGo();  // his hands are full: what he held down is not heard any more
        break;
      case Use: Game::IsUse_IsByUse |= Game::IsUse_obj && !Hero::Hit_on; break;
    }
  }

  void hold(bool held) {
    const bool isPaidFor = Num == WeaponSkill && Hero::Skill_Hitting;  // until its clock asks again
    const bool wanted = held && timer <= 0 && !Hero::Flying && (isPaidFor || refusal().empty());
    if (Num == Attack) {
      Hero::IsRun = wanted && Game::Safe_on;
      Hero::Hit_on = wanted && !Game::Safe_on && !Hero::Firing;
    } else if (Num == WeaponSkill && Hero::Skill_IsEnergyStorage) {
      Hero::Skill_IsEnergyStorageing = wanted;
    } else if (Num == WeaponSkill && Hero::Skill_IsLoop && wanted != Hero::Skill_Hitting) {
      if (!wanted) return endLoop();
      Hero::Skill_Hitting = pay(cost());
      Mp_timer = -1;
    }
  }

  void endLoop() {
    Hero::Skill_Hitting = false;
    Hero::Skill_IsLoop_SpeedUp_value = 0;
    coolDown();
  }

  void runWeaponSkill() {
    if (Hero::Skill_Hitting && (Mp_timer += frameTime()) >= 1) {
      Mp_timer = Hero::Skill_IsLoop_SpeedUp_value * 0.2f;
      if (!pay(cost()) || body().Mp < cost()) endLoop();
    }

    float& power = Hero::Skill_IsEnergyStorage_power;
    if (Hero::Skill_IsEnergyStorageing) {
      power = std::min(power + 30 * frameTime(), 100.f);
      Hero::Weapon_HitNum_timer = 0;
    } else if (power > 0 && !isHeld() && !Hero::Skill_on) {
      request(Hero::Skill_on, Hero::Skill_HitCD);
    }
    charge->amount = std::max(power / 100, Hero::Skill_IsLoop_SpeedUp_value / 5);
  }

  void runReaction() {
    slide(button().usable = Hero::IsInstantaneousReaction_on);
    const bool reacts = button().usable && isHeld() && Game::InstantaneousReaction_PlayerValue > 0 && !spent;
    spent = isHeld() && !reacts && button().usable;  // an empty gauge wants a new press
    Game::InstantaneousReaction_Useing = reacts;
    InstantaneousReaction_Bar->amount = Game::InstantaneousReaction_PlayerValue / Game::kFullReaction;
    InstantaneousReaction_Bar->colour = {1, 1, 1, reacts ? 1 : 0.1f};
  }

  void showState() {
    on = false;
    const std::string_view reason = refusal();
    const bool waitsForHands = Num == WeaponSkill || Num == Dodge || Num == Secondary || Num == Jump;
    button().usable = reason.empty() && !(waitsForHands && Hero::Firing);
    if (label_CD) label_CD->text = reason.empty() ? "" : join("[FF0000]", reason);

    if (Num == WeaponSkill) showWeapon("Human_Weapon_", Hero::Human_Weapon_Num);
    if (Num == Secondary) showWeapon("Human_SecondaryWeapon_", Hero::Human_SecondaryWeapon_Num);
    if (Num == Grab) offerGrab();
    if (Num == Use) Game::Safe_on ? offerUse(373, 274) : offerUse(307, 218.8f);
  }

  void showWeapon(std::string_view kind, int number) {
    if (std::exchange(weaponShown, number) != number) button().icon = join(kind, number);
  }

  void letGo() {
    Hero::Hit_on = Hero::IsRun = Hero::Skill_Hitting = Hero::Skill_IsEnergyStorageing = false;
    Hero::Skill_IsEnergyStorage_power = Hero::Skill_IsLoop_SpeedUp_value = 0;
    if (Num == Reaction) Game::InstantaneousReaction_Useing = false;
  }

  float Mp_timer = 0;  // toward the next payment of a weapon that keeps firing
  bool on = false;     // pressed, until the cooldown is over
  bool spent = false;
  int weaponShown = 0;
};
COMPONENT(UI_button_skill_human);

}  // namespace
