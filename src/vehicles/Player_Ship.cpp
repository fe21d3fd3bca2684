#include "vehicles/Player_Ship.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/text.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/popups/UI_3Jqv_ReName.h"
#include "party/Game_Hunter.h"
#include "vehicles/Berth.h"

COMPONENT(Player_Ship);

namespace {

constexpr float kFarewell = 3;  // s for which a ship that is sent home is still seen

}  // namespace

Player_Ship::Player_Ship() {
  traits = {.trained = false,
            .firstFragileSlot = 1,
            .wearArmoured = 100,
            .wearBare = 40,
            .tapTurning = 0.5f,
            .slowingHampersPointing = false,
            .halfAttackUpward = false,
            .turretsHoldInFight = true};
}

void Player_Ship::fields(Fields& f) {
  FittedVehicle::fields(f);
  f("Have_InRoom", Have_InRoom);
  f("InSide_HumanMax", InSide_HumanMax);
  f("InSide_TankSize", InSide_TankSize);
  f("StartMap", StartMap);
  f("StartMapName", StartMapName);
  f("StartPos", StartPos);
  f("StartRot", StartRot);
  f("StartCoordinates_X", StartCoordinates_X);
  f("StartCoordinates_Y", StartCoordinates_Y);
  f("OutPos_obj", OutPos_obj);
  f("Bridge_an", Bridge_an);
  f("Player_an_obj", Player_an_obj);
  f("Effect_track_qian", Effect_track_qian);
}

void Player_Ship::validate(Problems& problems) {
  FittedVehicle::validate(problems);
  problems.require(Bridge_an && Bridge_an->has("On") && Bridge_an->has("Off"),
                   "its gangway needs the states On and Off");
  problems.require(InSide_HumanMax >= 1 && InSide_HumanMax <= 4, "a ship carries 1 to 4 people");
  problems.require(InSide_TankSize >= 0 && InSide_TankSize <= 3, "a hold takes vehicles up to size 3");
}

bool Player_Ship::isRented() const { return ID == Game::kRentedShipID; }

Berth Player_Ship::factoryBerth() const {
  return {StartMap, StartMapName, StartPos, StartRot, {StartCoordinates_X, StartCoordinates_Y}};
}

void Player_Ship::SetStartPos() const {
  if (const Berth berth = factoryBerth(); berth.isSet()) berth.assign(ID);
}

void Player_Ship::ReStartPos(bool IsAll) {
  if (const Berth berth = factoryBerth(); berth.isSet()) berth.moor(ID);
  if (IsAll) storeAsNew(key(""), kMostCount, kMostCount);
  plain().setFloat(Parking::ofShip(ID).key("PaotaiRot"), 0);
  restTurrets();
}

void Player_Ship::CheckHave() { Have = Have || secure().getInt(key("Have")) == 1; }

void Player_Ship::GetHave() {
  if (Have || isRented() || secure().getInt("Items_ShipKey1") < 1) return;
  UI_All::Tip(join(UI_All::Color_Yellow, "获得了", UI_All::Color_Blue, Name.empty() ? "船舰" : text::literal(Name),
                   UI_All::Color_Yellow, "的启动权限"));
  secure().setInt(key("Have"), 1);
  Have = true;
}

void Player_Ship::Check() {
  FittedVehicle::Check();
  // For the cabin, which has no ship's body to ask.
  plain().setInt(key("HpMax"), Hp_max);
  plain().setInt(key("SpMax"), Sp_max);
  for (int slot = 0; slot < kSlots; ++slot) plain().setText(key(join("Id_Weapon", slot)), Id_Weapon[slot]);
  plain().setText(key("Id_Cpu"), Id_Cpu);
  plain().setText(key("Id_Power"), Id_Power);
  plain().setText(key("Id_Chassis"), Id_Chassis);
}

void Player_Ship::started() {
  readPapers();
  AutoBack_on = plain().getInt(key("AutoBack_on")) != 0;
  assemble();
  resetIfDue();
  loadLiveValues(key(""));
  stats().PosOnlyInWater = true;
  NauticalMileValue = plain().getFloat("save_Ship_NauticalMileValue");
  Use_timer = plain().getFloat("Ship_Use_Timer");

  const Parking spot = Parking::ofShip(ID);
  KeyCode_Rot_z = plain().getFloat(spot.key("rot"));
  object().pose(Now_Pos = spot.place(), KeyCode_Rot_z);
  Game::Player_Ship_all_Tag[ID] = object();
  refresh();  // one that does not belong here is gone before it is seen
}

void Player_Ship::readPapers() {
  if (isRented()) {
    if (secure().getInt("Items_ShipKey2") >= 1) secure().setInt(key("Have"), 1);
    CheckHave();
    CanShow = Have;
    RentShipID = plain().getInt("User_RentShipID");
    secure().setText(key("Name"), Name);
    return;
  }
  CheckHave();
  CanShow = Have || plain().getInt("FeederTask_00033_Save") > 0 || secure().getInt("Items_ShipKey1") > 0;
  Name = secure().getText(key("Name"));
  if (!Have || !Berth::of(ID).isSet()) SetStartPos();
}

void Player_Ship::resetIfDue() {
  const bool isAnotherModel = isRented() && plain().getInt("RentShipID_Before") != RentShipID;
  if (isAnotherModel) plain().setInt("RentShipID_Before", RentShipID);
  const bool isNew = isAnotherModel || (!isRented() && !Have) || plain().getInt(key("Hp"), kMostCount) < 1;
  if (isNew || Parking::ofShip(ID).area().empty()) ReStartPos(isNew);
}

void Player_Ship::lateFrame() {
  if (object().isDoomed()) return;
  if (!Tip_on && CanShow && Have && !Name.empty()) {
    Tip_on = true;
    UI_fire::Tip_otherPos(object(), Name, true, 999);
  }
  workGangway();
  if (AutoBack_wait > 0) sailOff();
  refreshViewWhenDue();
  if (ReTurn) refresh();

  RoleAttributes& own = stats();
  own.Hp = clamp(own.Hp, 0, Hp_max);
  own.Sp = clamp(own.Sp, 0, Sp_max);
  if (isDriven() && Name.empty() && !UI_3Jqv_ReName::on) {
    UI_3Jqv_ReName::on = true;
    UI_3Jqv_ReName::Num = UI_3Jqv_ReName::kSailedShip;
  }
  if (upkeep()) {
    keepLog();
    setSpeeds();
    refreshAttacks();
    if (own.Hp < 1) sink();
  }
  if (own.Hp >= 1) saveLiveValues();  // the store has a lost ship back in its berth, and whole
}

void Player_Ship::workGangway() {
  if (!isDriven()) {
    // Nobody boards a ship that the tide has left on the sand: it could neither sail nor land him again.
    if (Bridge_state != kRaised || AutoBack_on || !stats().IsInWater) return;
    Bridge_state = kGoingDown;
    Wait = true;
    return lowerGangway();
  }
  if (!Wait) {
    if (Bridge_state == kGoingDown && !Dead) lowerGangway();
    return;
  }

  Body& body = object().get<Body>();
  body.kind = Body::Kind::Kinematic;
  body.velocity = {};
  letGoOfControls();
  KeyCode_Rot_z = object().angle();
  if (Dead || stats().State_Inaction) {
    Bridge_state = kComingUp;
    OutPos = {};
  }
  if (Bridge_state == kGoingDown && OutPos != Vec2{}) {
    Game::Tab_OffOn = true;
    Game::Game_AllReTurn();
  } else if (Bridge_state == kComingUp) {
    Bridge_state = kRaised;
    Bridge_an->play("Off");
    Wait = false;
  }
}

void Player_Ship::lowerGangway() {
  Bridge_an->play("On");
  OutPos = {};
}

void Player_Ship::refresh() {
  ReTurn = false;
  CheckHave();
  rebuild();
  Player_an_obj->activate(isDriven());
  if (!isDriven()) return;
  GetHave();
  plain().setInt("Now_TankOrHuman", 1);
}

void Player_Ship::park() {
  if (!AutoBack_on && plain().getInt(key("AutoBack_on")) == 1 && !UI_NpcSay::NpcSay_on) {
    AutoBack_on = true;
    Bridge_an->play("Off");
    if (distance(Game::Player_Pos, object().place()) <= 10) {
      AutoBack_wait = kFarewell;
      showEngine(true);
      sound::playAt("ship_horn", object().place());
    }
  }
  if (AutoBack_wait > 0) return;
  const bool isReplaced = isRented() && RentShipID != plain().getInt("User_RentShipID");
  if (!CanShow || AutoBack_on || isReplaced || !standAt(Parking::ofShip(ID))) destroy(object());
}

void Player_Ship::sailOff() {
  AutoBack_wait -= frameTime();
  object().move(object().up() * (Move_SpeedValue * (1 - AutoBack_wait / kFarewell) * frameTime()));
  if (AutoBack_wait > 0) return;
  UI_NpcSay::SayOn("（" + text::literal(Name) + "离开了）");
  MainCamera::LookAtTag(object().place());
  ReTurn = true;
}

void Player_Ship::keepLog() {
  const Vec2 afloatAt = stats().SavePos;
  const bool isKnown = afloatAt != Game::Null_V3 && afloatAt != Vec2{};  // not between two areas
  if (hasPassed(SavePos_timer, 3) && isKnown) Parking::ofShip(ID).storePose(afloatAt, object().angle());

  if (!hasPassed(timer, 1)) return;
  plain().setFloat("Ship_Use_Timer", Use_timer = plain().getFloat("Ship_Use_Timer") + 1);
  if (distance(object().place(), Now_Pos) < 1) return;
  Now_Pos = object().place();
  NauticalMileValue = plain().getFloat("save_Ship_NauticalMileValue") + 0.01f;  // one log for all ships
  plain().setFloat("save_Ship_NauticalMileValue", NauticalMileValue);
}

void Player_Ship::setSpeeds() {
  MoveRot_Speed = Rot_Speed_InHit * (Move_SpeedValue * 0.5f + 1) * (Size >= 4 ? 15.f : 30.f);
  Move_Speed = Move_SpeedValue * MoveSpeed_rate * Move_Speed_InHit;
  // Let go of, it glides on for a moment; a tapped spot is where it is to stop.
  const bool glides = RunToEnd && !isDriving() && !Wait && !Game::BackUp && distance(object().place(), MovePos_Now) > 1;
  if (glides) object().get<Body>().velocity += object().up() * (0.4f * std::max(MoveSpeed_Before, 0.f));
  changeGear(2.f / float(Size), 1);
}

void Player_Ship::sink() {
  ReTurnCD = 1;
  Dead = Game::Dead = true;
  blowUp();
  stats().Debuff_TankNoDown(10);
  ReStartPos(true);
  chargeForLoss(30'000);
  Game::Game_AllReTurn();
}

void Player_Ship::mend() {
  regenerate(Hp_max / 1000, randomInt(1, 5));
  if (SpHpUp_timer == 0) AutoRepair();
}

void Player_Ship::AutoRepair() {
  for (int* durability : {&Naijiu_Weapon[0], &Naijiu_Weapon[1], &Naijiu_Weapon[2], &Naijiu_Cpu, &Naijiu_Power})
    if (oneIn(20)) *durability = clamp(*durability + 1, 0, 100);
}

void Player_Ship::setView() {
  const int perSize = 6 + (Game::IsFire ? 2 : 0) + (Game::Player_Sniper ? 2 : 0);
  Game::SeeValue = See_Num = clamp((Game_Hunter::Skill_AssistSee + 1) * float(Size * perSize + 10), 0, 40);
  Game::CritValue = 1.5f;
  Game::SuperCrit = Game::Player_Sniper ? 40 : 20;
  object().get<Body>().mass = float(TankMass);
}

// The wake is left by the way it makes, so it stays on and fades by itself when the engine stops.
void Player_Ship::showEngine(bool running) {
  Sound& engine = object().get<Sound>();
  engine.mute = !running;
  engine.pitch = 0.8f + 0.25f * clamp(MoveSpeed_Before / std::max(Move_SpeedValue, 1.f), 0, 1);
  Effect_track->activate(isDriven() || AutoBack_wait > 0);
  Effect_track_qian->activate(isDriven() && !Game::BackUp);
}
