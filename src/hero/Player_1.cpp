// The hunter's numbers: level, stats, recovery, death.
#include "hero/Player_1.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "engine/sound.h"
#include "hero/HunterFigure.h"
#include "hud/Steering.h"
#include "items/Game_Items.h"
#include "items/Human_Weapon_all.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player_Ship.h"

COMPONENT(Player_1);

namespace {

constexpr int kFull = 999'999'999;

bool isAirFoul() { return Game::AirPollution_on && !Game::InSide_on && !Player_1::isBetweenAreas(); }

}  // namespace

Player_1* Player_1::own() {
  return Game::Player_human_obj_Tag ? Game::Player_human_obj_Tag->find<Player_1>() : nullptr;
}

bool Player_1::isBetweenAreas() { return Game::InTown || !Game::Scene_TagObj; }

int Player_1::skillPoints() { return plain().getInt("Skill_Points", Hunter_Lv * kPointsPerLevel); }

void Player_1::Save_Exp(int Value) {
  Hunter_exp = secure().add("Hunter_exp", Value);
  if (Hunter_Lv >= kTopLevel || Hunter_exp < experienceToLeave(Hunter_Lv)) return;

  Hunter_exp -= experienceToLeave(Hunter_Lv);
  Hunter_expNext = experienceToLeave(++Hunter_Lv);
  secure().setInt("Hunter_Lv", Hunter_Lv);
  secure().setInt("Hunter_exp", Hunter_exp);
  const int most = Hunter_Lv * kPointsPerLevel;
  plain().setInt("Skill_Points", clamp(std::min(skillPoints(), most) + kPointsPerLevel, 0, most));
  ReTurn = Game_Hunter::ReTurn = true;

  sound::play("level_up");
  UI_fire::Tip(UI_fire::Color_Yellow, join("猎人等级 Lv.", Hunter_Lv), Game::Player_Pos, 2);
}

HunterFigure& Player_1::figure() const { return Player_obj->get<HunterFigure>(); }

void Player_1::fields(Fields& f) {
  Walker::fields(f);
  f("Tip_map_player", Tip_map_player);
  f("Tip_map_wolf", Tip_map_wolf);
  f("Tip_PetSeeOut", Tip_PetSeeOut);
  f("Default_Bullet_obj", Default_Bullet_obj);
  f("Hit_hitdian", Hit_hitdian);
  f("Human_Weapon_obj", Human_Weapon_obj);
  f("Skill_HitDian", Skill_HitDian);
  f("Human_SecondaryWeapon_obj", Human_SecondaryWeapon_obj);
  f("SW_Hit_hitdian", SW_Hit_hitdian);
}

void Player_1::created() {
  const auto takeOwn = [this](Ref<Object>& shot) { shot = ownTemplate(*shot, *this); };
  takeOwn(Default_Bullet_obj);
  for (auto& [weapon, blows] : Human_Weapon_obj) std::ranges::for_each(blows, takeOwn);
  for (auto& [weapon, thrown] : Human_SecondaryWeapon_obj) takeOwn(thrown);
}

void Player_1::started() {
  IsRun = Firing = false;
  Hit_can = Weapon_can = SecondaryWeapon_can = true;
  Human_Weapon_Num = clamp(plain().getInt("Human_Weapon_Num", 1), 1, kWeapons);
  Human_SecondaryWeapon_Num = clamp(plain().getInt("Human_SecondaryWeapon_Num", 1), 1, kSecondaryWeapons);
  stats().Hp = plain().getInt("Human_Hp", kFull);
  stats().Mp = plain().getInt("Human_Mp", kFull);
  ReTurn = Human_Weapon_all::ReTurn = true;
  Skill_ReTurn();
  if (!isControlled()) park();
}

Walker::Gait Player_1::gait() const {
  return {.speed = Human_MoveSpeed,
          .timeFactor = InstantaneousReaction_speed,
          .attacking = Hit_on,
          .busy = Firing,
          .dodging = Flying};
}

bool Player_1::canAct() const { return !Game::ActionStop && !Dead && isControlled() && !stats().State_Inaction; }

void Player_1::step() {
  if (!canAct()) return;
  breathe();
  trackTarget();
  lookUp();
  if (Game::IsScene_Catch_on)
    useGrip();
  else if (!Game::Safe_on)
    fight();
  animate();
  if (Game::Pet_UseSee_on || InTown_on) return;
  walkToTappedSpot();
  walkByKeys();
}

void Player_1::frame() {
  if (canAct() && !Game::Pet_UseSee_on && !InTown_on) walkByStick();
}

void Player_1::contactStay(const Contact& contact) {
  // He may arrive in an area just where he has parked.
  const RoleAttributes* touched = statsOf(contact.object);
  if (contact.solid() && touched && touched->IsCanRideUse && contact.other.contains(object().place()))
    return climbOutOf(contact.object);

  if (contact.solid() || !isControlled() || Game::IsRideUse_obj || Dead || Game::Pet_UseSee_on) return;
  if (stats().State_Inaction || stats().Debuff_TankNoDown_on) return;
  const auto* gangway = contact.object.find<Player_Ship_Pos>();
  const RoleAttributes* ride = gangway ? statsOf(gangway->Ship_obj) : touched;
  if (ride && (gangway ? gangway->IsCanRideUse : ride->IsCanRideUse) && !ride->Debuff_TankNoDown_on)
    Game::IsRideUse_obj = ride->object();
}

void Player_1::lateFrame() {
  if (!Game::ActionStop && !isControlled() && object().place() != Game::Null_V3) park();
  if (std::exchange(ReTurn, false)) refresh();
  RoleAttributes& own = stats();
  own.Hp = clamp(own.Hp, 0, Human_HpMax);
  own.Mp = clamp(own.Mp, 0, Human_MpMax);
  if (isControlled()) {
    showOnHud();
    if (!Dead) upkeep();
  }
  recover();
  if (std::exchange(storedHp, own.Hp) != own.Hp) plain().setInt("Human_Hp", own.Hp);
  if (std::exchange(storedMp, own.Mp) != own.Mp) plain().setInt("Human_Mp", own.Mp);
  followWeapons();
}

void Player_1::park() {
  leaveWorld();
  for (const Ref<Object>& marker : {Tip_map_player, Tip_map_wolf, Tip_PetSeeOut}) marker->activate(false);
  IsRun = Firing = false;
  Skill_ReTurn();
}

// On the first side that has dry ground and room for him, and near enough to get in again. If none has, behind it.
void Player_1::climbOutOf(const Object& vehicle) {
  const auto isInTheWay = [](const Collider* thing) {
    return thing->trigger() ? thing->object().tag() == Tag::Water : !dynamicBodyOf(thing->object());
  };
  for (const float side : {90.f, 270.f, 0.f, 180.f}) {
    const Vec2 way = direction(vehicle.angle() + side);
    const Vec2 edge = vehicle.get<Collider>().nearestPoint(vehicle.place() + way * 10);
    const Vec2 spot = vehicle.place() + way * (dot(edge - vehicle.place(), way) + 0.3f);
    object().pose(spot, vehicle.angle() + side);
    if (std::ranges::none_of(overlapCircle(spot, 0.25f, {.ignore = &vehicle}), isInTheWay)) return;
  }
}

void Player_1::refresh() {
  Hunter_Lv = clamp(secure().getInt("Hunter_Lv", 1), 1, kTopLevel);
  Hunter_exp = secure().getInt("Hunter_exp");
  Hunter_expNext = experienceToLeave(Hunter_Lv);
  Hunter_KillNum = secure().getInt("Hunter_KillNum");
  Hunter_GaE = clamp(secure().getInt("Hunter_GaE"), -100, 100);
  secure().setInt("Hunter_GaE", Hunter_GaE);

  Human_HpMax = Title_HpMax + Hunter_Lv * Hunter_Lv * 255 + 3000;
  Human_MpMax = Title_MpMax + Game_Hunter::Skill_HumanMpValue + 100;
  Human_Atk = Title_Atk + Hunter_Lv * 30 + Game_Hunter::Skill_HumanAtkValue + 120;
  Human_Crit = Title_Crit + Game_Hunter::Skill_HumanCrit;
  Human_MoveSpeed_value = Title_Speed + 1.5f;
  AssistDebuff = Game_Hunter::Skill_AssistDebuffValue + 1;
  const int Def_all_Value = Title_Def + Hunter_Lv * 50 + 400;
  if (Hunter_exp >= Hunter_expNext) Save_Exp(0);

  RoleAttributes& own = stats();
  const int health = std::min(own.Hp, Human_HpMax);
  own.Input(UnitKind::Player, Game::Player_Name, "", Human_HpMax, false, false, false, false, 1, Def_all_Value,
            Game_Hunter::Skill_HumanMissValue, 0, Game_Hunter::Hunter_lv);
  own.Hp = health;  // Input refills the dead
  own.Mp_max = Human_MpMax;
  object().get<Find_TagObj>().Input(Tag::Npc, 40);

  GetRoleAttributes();
  Human_MoveSpeed = own.MoveSpeed_rate * Human_MoveSpeed_value * (Game::Safe_on ? 0.5f : 1);
}

void Player_1::GetRoleAttributes() {
  RoleAttributes& own = stats();
  Human_Def = own.Def_view;
  own.CanToSky = Weapon_CanToSky;
  object().get<Find_TagObj>().See_Num = See_Num;
  if (!isControlled()) return;

  if (std::exchange(own.BeHit_On, false)) {
    feelHit();
    if (!own.State_Inaction) figure().flinch();
    if (own.IsNeutral) dropDisguise();
  }
  if (own.State_Inaction) {
    Skill_ReTurn();
    figure().play("Dead-" + An_state);
  }
  Game::Player_State_Inaction = own.State_Inaction;
}

void Player_1::showOnHud() {
  showVitals();
  const bool throughPet = Game::Pet_UseSee_on;
  if (areHandsFull()) Running_Joystick = false;
  if (isPanelOpen() && !throughPet) Game::Running_OnClick = false;
  object().tag(throughPet ? Tag::Scene : Tag::Player);
  Tip_map_player->activate(!throughPet);
  Tip_map_wolf->activate(throughPet);
  Tip_PetSeeOut->activate(throughPet);
}

void Player_1::upkeep() {
  RoleAttributes& own = stats();
  GetRoleAttributes();
  Game::CritValue = 1.5f + Game_Hunter::Skill_HumanCritValue;
  Game::IsFire = toTag_V3 <= See_Num || own.Debuff_Confusion_on;
  if (!Game::Pet_UseSee_on) endFinishedWalk();
  if (followTown()) Skill_ReTurn();
  setSpeeds();
  runActionClocks();
  lookOut();

  IsInstantaneousReaction_on = own.Buff_Power_timer > 0;
  if (IsInstantaneousReaction_on) own.Canying_on = true;
  if (own.IsNeutral && (Hit_on || Skill_Hitting || Human_SecondaryWeapon_on || own.IsNeutral_Cancel)) dropDisguise();
  steady();
  InstantaneousReaction_speed = IsSkill_SpeedUp * (Game::InstantaneousReaction_Useing ? 5.f : 1.f);
  figure().pace(InstantaneousReaction_speed);
  if (own.Hp < 1) die();
}

void Player_1::setSpeeds() {
  Human_MoveSpeed = stats().MoveSpeed_rate * Human_MoveSpeed_value;
  Rot_Speed = 1000;
  if (!Game::Safe_on && !Game::IsScene_Catch_on) return;

  if (!Game::IsScene_Catch_on || !Game::IsScene_Catch_obj || isHeldByCatcher()) {
    Human_MoveSpeed = clamp(IsRun ? Human_MoveSpeed : Human_MoveSpeed / 2, 0, 3);
  } else {
    Human_MoveSpeed *= paceUnderLoad(0.1f, 0.5f);
  }
}

void Player_1::lookOut() {
  Game::SeeValue = See_Num = clamp((Game_Hunter::Skill_AssistSee + 1) * (BeHit_InOut ? 16.f : 14.f), 0, 40);
  stayAlert();
}

void Player_1::die() {
  InstantaneousReaction_speed = 1;
  figure().pace(1);
  figure().play("Dead-" + An_state);
  Skill_ReTurn();
  stats().Mp = 0;
  Game::InstantaneousReaction_Useing = false;
  Game::BulletTime_on = true;
  Game::Game_AllReTurn();
  Dead = Game::Dead = true;
}

int Player_1::staminaGain() const {
  const int Human_Power_MpUp = IsInstantaneousReaction_on ? 5 : 1;
  return Human_Power_MpUp + Title_MpUp + (Game::IsFire ? 0 : 2);
}

// On foot and in good air this and breathe() take turns: health once a second, stamina twice. They cannot share a
// clock, for steps and frames keep time, and the same one would always be first.
void Player_1::recover() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  if (Dead || (isAirFoul() && !(body && body->IsMechanics)) || !hasPassed(OutSide_timer, 1)) return;
  RoleAttributes& own = stats();
  own.Mp = std::min(own.Mp + staminaGain(), Human_MpMax);
  if (Game::IsFire) return;
  own.Hp = std::min(own.Hp + Human_HpMax / 500 + Title_HpUp, Human_HpMax);
}

void Player_1::breathe() {
  if (!hasPassed(breathTimer, 1)) return;
  stats().Mp += staminaGain();
  if (!isAirFoul()) return;
  if (secure().getInt("Items_DustMask") < 1)
    stats().Hp -= Human_HpMax / 1000;
  else if (oneIn(200))
    Game_Items::Get_Items("Items_DustMask", -1, false);
}
