#include "vehicles/Player_RentTank.h"

#include "combat/hit/Buff_EarthquakeUp.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "engine/draw/particles.h"
#include "engine/sound.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"
#include "items/TankParts.h"
#include "party/Game_Hunter.h"

COMPONENT(Player_RentTank);

namespace {

constexpr const char* kKeys = "RentTank_";
constexpr int kFuseSeconds = 3;

// What walking makes of an engine.
constexpr float IsMultileggedMecha_MaxPowerValue = 0.5f, IsMultileggedMecha_MoveSpeedValue = -0.5f;
constexpr float IsMultileggedMecha_RotSpeedValue = 300;

// A mount that has lost its rider: it runs straight on and fades.
class Apc_Organism_Out_obj : public Component {
 public:
  void fields(Fields& f) override {
    f("Speed", Speed);
    f("An_obj", An_obj);
  }

  void step() override {
    if (Game::ActionStop) return;
    An_obj->play("Run");
    object().place(object().place() + object().up() * (Speed * frameTime()));
    if (hasPassed(Out_timer, 5)) return destroy(object());
    An_obj->object().eachBelow<Sprite>([&](Sprite& part) { part.colour.a = 1 - 0.2f * Out_timer; });
  }

 private:
  float Speed = 0;
  Ref<Animator> An_obj;
  float Out_timer = 0;
};
COMPONENT(Apc_Organism_Out_obj);

}  // namespace

void Player_RentTank::fields(Fields& f) {
  FittedVehicle::fields(f);
  f("SpeedStart", SpeedStart);
  f("SpeedMax", SpeedMax);
  f("MoveSpeed_min", MoveSpeed_min);
  f("MoveSpeed_StartAcceleration_on", MoveSpeed_StartAcceleration_on);
  f("Effect_slow", Effect_slow);
  f("Ride_An_obj", Ride_An_obj);
  f("Organism_Out_obj", Organism_Out_obj);
  f("Rider_human_ride_Obj", Rider_human_ride_Obj);
  f("Rider_human_ride_Pos", Rider_human_ride_Pos);
}

void Player_RentTank::validate(Problems& problems) {
  FittedVehicle::validate(problems);
  for (const char* state : {"Wait", "Run", "Back", "Dead"})
    problems.require(!Ride_An_obj || Ride_An_obj->has(state), join("Ride_An_obj lacks the state ", state));
}

bool Player_RentTank::isRented() const {
  return ID == plain().getInt("User_RentTankID") && Game::Player_RentTank_obj_Tag == object();
}

void Player_RentTank::started() {
  if (!isRented()) return;
  UseExp_timer = plain().getFloat("RentTank_UseExp_Timer");
  UI_fire::Tip_otherPos(object(), Name, true, 999);
  assemble();
  if (plain().getInt("RentTank_ReTurn") == 1) {
    plain().setInt("RentTank_ReTurn", 0);
    plain().setFloat("save_RentTank_PaotaiRot", 0);
    storeAsNew(kKeys, Hp_max, Sp_max);
  }
  loadLiveValues(kKeys);
  Dead = stats().Hp < 1;  // the game was left during the countdown, and the loss is paid for

  // Only now: a new mecha comes with the armour that its engine could carry on wheels.
  const std::string kind = plain().getText(Id_Chassis + "_Type");
  IsMultileggedMecha = kind == "机甲";
  IsOrganism = traits.alive = kind == "生物";
  if (IsOrganism) Immune_Debuff_Engine = Immune_Debuff_Auto = Immune_Debuff_Emp = true;
  if (AuxiliaryDeviceID == "Jump") AuxiliaryDevice_Name = "跳跃";

  Game::Player_RentTank_paotai_obj = Paotai_obj.empty() ? nullptr : Paotai_obj.front();
  stats().IsCanRideUse = true;
  rebuild();
}

void Player_RentTank::tuneParts() {
  if (!IsMultileggedMecha) return;
  Move_SpeedValue += IsMultileggedMecha_MoveSpeedValue * (Move_SpeedValue - Game_Hunter::Skill_TankMoveSpeed);
  const float carried = levelFactor(Lv_Power) * float(plain().getInt(Id_Power + "_Max_Value"));
  Max_Power = Use_Lv * 50 + toInt((IsMultileggedMecha_MaxPowerValue + 1) * carried);
}

void Player_RentTank::lateFrame() {
  if (!isRented()) return destroy(object());
  refreshViewWhenDue();
  if (std::exchange(ReTurn, false)) rebuild();
  RoleAttributes& own = stats();
  own.Hp = Dead ? 0 : clamp(own.Hp, 0, Hp_max);
  own.Sp = clampCount(own.Sp);

  if (upkeep()) {
    updateSpeeds();
    if (own.Hp < 1 && !Game::Dead) die();
  }
  showRider();
  countDrivingTime();
  saveLiveValues();
  if (Dead && !End) IsOrganism ? runAway() : countDown();
}

void Player_RentTank::ColseOther() {
  // The spot that the walking hunter has tapped is not the vehicle's to drop.
  if (isDriven()) Game::Move_TagPos = Game::Null_V3;
}

void Player_RentTank::park() {
  const Parking spot("RentTank");
  if (!standAt(spot)) return;
  const float aim = plain().getFloat(spot.key("PaotaiRot"));
  if (Lock_paotai_rot || aim == 0) return restTurrets();
  for (const Ref<Object>& turret : Paotai_obj) turret->angle(aim);
}

void Player_RentTank::useDevice() {
  if (AuxiliaryDeviceID != "Jump") return;
  AuxiliaryDevice_can = !object().find<Buff_EarthquakeUp>() && !Game::Player_Sniper;
  if (!AuxiliaryDevice_can || !std::exchange(AuxiliaryDevice_on, false)) return;

  auto& leap = object().add<Buff_EarthquakeUp>();
  leap.Input({.peak = 1.02f, .rise = 0.5f});
  leap.IsJump = true;
  if (!isDriving()) return;
  Body& body = object().get<Body>();
  body.velocity += object().up() * (3 * clamp(1 - clamp(body.mass - 100, 1, 600) / 600, 0.2f, 1));
  stats().Canying_on = true;
}

void Player_RentTank::setView() {
  setTankView(TankMass, Game_Hunter::Skill_AssistSee);
  Fire_Range_temp = (Game::Boss_on ? 2.f : 0.f) + (Game::Player_Sniper ? 2.f : 0.f);
}

// The marks that it has left stay when it stops.
void Player_RentTank::showEngine(bool running) {
  object().get<Sound>().mute = !running;
  if (Effect_track)
    Effect_track->eachBelow<Particles>([&](Particles& marks) { marks.emitting = running && !Game::BackUp; });
  if (Effect_slow) Effect_slow->activate(running && !engineWorks());
}

void Player_RentTank::showRider() {
  if (isDriven() && Rider_human_ride_Obj && Rider_human_ride_Pos && !Rider_human_ride_TagObj)
    Rider_human_ride_TagObj = instantiateIn(*Rider_human_ride_Obj, *Rider_human_ride_Pos);
  if (Rider_human_ride_TagObj) Rider_human_ride_TagObj->activate(isDriven());

  if (!Ride_An_obj) return;
  if (isDriven() && stats().State_Inaction) return Ride_An_obj->play("Dead");
  Ride_An_obj->play(!isDriven() || !isUnderWay() ? "Wait" : Game::BackUp ? "Back" : "Run");
}

void Player_RentTank::countDrivingTime() {
  if (isDriven() && !UI_fire::UI_open && hasPassed(timer, 1)) plain().setFloat("RentTank_UseExp_Timer", ++UseExp_timer);
}

void Player_RentTank::updateSpeeds() {
  MoveRot_Speed = (IsMultileggedMecha ? IsMultileggedMecha_RotSpeedValue : 0) +
                  Rot_Speed_InHit * SpOverload * (Move_SpeedValue * 0.5f + 1) * 100;
  shiftGearbox(SpeedStart, SpeedMax);
  weighArmour(false);
  runAuxiliaryEngine(MoveSpeed_min);
  burstFromStandstill(MoveSpeed_StartAcceleration_on);
  Move_Speed = Move_SpeedValue * MoveSpeed_rate * Move_Speed_InHit * Change_MoveSpeed *
               MoveSpeed_StartAcceleration_value * (isLabouring() ? 0.5f * SpOverload : 1);
  changeGear(2, clamp(0.5f, MoveSpeed_min, 1));
  refreshAttacks();
}

void Player_RentTank::die() {
  Dead = true;
  Game::IsReactionTime_CD = 5;
  Game::IsReactionTiming = Game::BulletTime_on = true;
  Game::BulletTime = 0.1f;
  chargeForLoss(15'000);
}

void Player_RentTank::runAway() {
  End = Game::BulletTime_on = true;
  notice::floatAt("（" + Name + "抛下你离开了）", object().place());
  instantiate(*Organism_Out_obj, object().place(), object().angle());
  clearRental();
}

void Player_RentTank::countDown() {
  ColseOther();
  if (object().place() == Game::Null_V3) return clearRental();  // it burns out in another area
  if (Game_ToScene::isUnderWay()) return;
  Effect_dead_fire->activate(true);
  // Scope, ice, bombs or the blast that throws it up would keep the hatch shut, and a ship takes no wreck aboard.
  if (isDriven()) {
    Game::Player_Sniper = stats().Debuff_TankNoDown_on = false;
    Game::IsRideUse_obj = nullptr;
  }
  if (!hasPassed(Dead_timer, kFuseSeconds)) {
    const int left = kFuseSeconds - toInt(Dead_timer);
    if (std::exchange(Dead_tip, left) != left) notice::floatAt(join("爆炸倒计时：", left), object().place());
    return;
  }
  End = true;
  blowUp();
  if (!isDriven()) return clearRental();
  Game::Game_AllReTurn();
  Game::Dead = true;  // the rental ends when he wakes
}

void Player_RentTank::clearRental() {
  if (Game::User_Num == kRentedTank) {
    Game::leaveTank();
    Game::Player_obj = Game::Player_human_obj_Tag;  // at once, or the world would miss its body
  }
  plain().setInt("User_RentTankID", 0);
  plain().setText("save_RentTank_GetSceneID", "");
  const Parking spot("RentTank");
  spot.storeArea("", "-");
  spot.storePose({}, 0);
  if (const Ref<Object> body = std::exchange(Game::Player_RentTank_obj_Tag, nullptr)) {
    const auto& rental = body->get<Player_RentTank>();
    rental.storeAsNew(kKeys, rental.Hp_max, rental.Sp_max);
    destroy(body);
  }
  Game::Game_AllReTurn();
}
