#include "core/PlayerInTown.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Arrival.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "hero/Walker.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/UI_qv_town.h"
#include "vehicles/Vehicle.h"

COMPONENT(PlayerInTown);

namespace {

constexpr float kMarkerDepth = -101;  // only the map's camera sees it

// Where he steers, though he may still be turning that way.
Vec2 course() {
  const Object& body = *Game::Player_obj;
  if (const auto* walker = body.find<Walker>())
    return walker->isWalking() ? direction(walker->Rot_z) * (walker->Dir_BackUp ? -1.f : 1.f) : Vec2{};
  const auto* vehicle = body.find<Vehicle>();
  const bool isUnderWay = vehicle && (vehicle->isDriving() || vehicle->Running_Back);
  return isUnderWay ? direction(vehicle->Rot_z) * (Game::BackUp ? -1.f : 1.f) : Vec2{};
}

bool steersAlong(Vec2 way) { return dot(course(), way) > 0.1f; }  // not who only steps aside

void refuse(const std::string& why) {
  Game::note(why);
  UI_fire::Say_error_on = true;
}

}  // namespace

void PlayerInTown::fields(Fields& f) {
  f("TagScene_ID", TagScene_ID);
  f("TagOutDian_ID", TagOutDian_ID);
  f("TagScene_Obj", TagScene_Obj);
  f("TagOutDian_Obj", TagOutDian_Obj);
  f("TownOrScene", TownOrScene);
  f("TrainStation_ID", TrainStation_ID);
  f("Transfer_ID", Transfer_ID);
  f("User_Num", User_Num);
  f("inSize", inSize);
  f("No_ByIsFire", No_ByIsFire);
  f("IsNeedWait", IsNeedWait);
  f("NeedTimer", NeedTimer);
  f("Effect", Effect);
  f("ShowTip", ShowTip);
  f("IsCircular", IsCircular);
  f("Tip_obj", Tip_obj);
  f("IsClose", IsClose);
  f("IsClose_Tip", IsClose_Tip);
  f("IsClose_FootTip", IsClose_FootTip);
}

void PlayerInTown::validate(Problems& problems) {
  if (IsClose || TownOrScene == kNowhere || TagScene_ID.empty() || TagOutDian_ID.empty()) return;
  if (const std::string fault = Arrival::faultOf({TagScene_ID, TagOutDian_ID}); !fault.empty()) problems.add(fault);
}

void PlayerInTown::started() {
  On = true;
  if (IsNeedWait && NeedTimer == 0) NeedTimer = 10;
  if (TagScene_ID.empty() && TagScene_Obj) TagScene_ID = TagScene_Obj->name;
  if (TagOutDian_ID.empty() && TagOutDian_Obj) TagOutDian_ID = TagOutDian_Obj->name;
  if (TagScene_ID.empty() || TagOutDian_ID.empty()) TownOrScene = kNowhere;
  if (ShowTip && !IsNeedWait && !Game::InSide_on && !Tip_obj) makeMarker();
}

void PlayerInTown::makeMarker() {
  Object& gate = object();
  if (TownOrScene == kTown) {
    Tip_obj = instantiate(load("Prefabs/map_OutDian_Town"), gate.place());
  } else {
    const std::string name = join("Prefabs/map_OutDian", IsCircular ? "" : "Sea", TownOrScene == kArea ? "" : "Off");
    Tip_obj = instantiate(load(name), gate.place(), gate.angle());
    Tip_obj->parent(&gate);
    if (!IsCircular) Tip_obj->localScale(1);
  }
  Tip_obj->depth(kMarkerDepth);
}

void PlayerInTown::destroyed() { destroy(Tip_obj); }

void PlayerInTown::contactBegin(const Contact& other) {
  if (Game::Player_obj != other.object) return;
  isKnockedAt = On && lastBody != Game::User_Num && !UI_fire::ToNextScene_heidi_on;
  const Vec2 place = Game::Player_obj->place();
  wayIn = normalized(other.own.nearestPoint(place) - place);
  const bool isRecoiling = dot(Game::Player_obj->get<Body>().velocity, Game::Player_obj->up()) < 0;
  isShovedIn = (Game::IsFire || Game::Boss_on || isRecoiling) && (No_ByIsFire || !wantsOut());
  if (!isShovedIn) open();
}

// Stairs and hatches are entered from the side, too.
bool PlayerInTown::wantsOut() const { return steersAlong(object().up()) || steersAlong(wayIn); }

void PlayerInTown::open() {
  if (On) return;
  On = true;
  lastBody = Game::User_Num;
  if (turnsEverybodyAway() || (TownOrScene == kArea && IsNeedWait)) return;

  if (TownOrScene == kNowhere) return refuse("地图未开放，请等待后续更新");
  if (TownOrScene != kArea && TownOrScene != kTown) return;
  if (!admitsBody()) return ErrorTip();
  if (TownOrScene == kTown)
    enterTown();
  else
    leave();
}

bool PlayerInTown::turnsEverybodyAway() {
  const auto* stats = Game::Player_obj->find<RoleAttributes>();
  const bool isOnHisWay = Game_ToScene::IsFixed || Game::InTown;
  if (isOnHisWay || Game::ActionStop || (stats && !stats->AirFall_SceneID.empty())) return true;
  if (No_ByIsFire && Game::IsFire)
    refuse("先解决眼前的战斗吧！");
  else if (IsClose && Game::User_Num == kHunter && !IsClose_FootTip.empty())
    refuse(IsClose_FootTip);
  else if (IsClose)
    refuse(IsClose_Tip.empty() ? "无法脱离" : IsClose_Tip);
  else if (Game::IsInDream_on)
    Game::note("不要放弃你的梦！继续睡");
  else
    return false;
  return true;
}

bool PlayerInTown::admitsBody() const {
  const int body = Game::User_Num;
  const bool rightKind = (User_Num == kByLand && (Game::inTank() || body == kHunter)) ||
                         (User_Num == kOnFootOnly && body == kHunter) || (User_Num == kShipsOnly && body == kShip);
  return rightKind && !bodyTooLarge();
}

bool PlayerInTown::bodyTooLarge() const {
  return inSize != 0 && Game::Player_obj->get<RoleAttributes>().BodySize > inSize;
}

bool PlayerInTown::reaches(const Object& tank) const {
  constexpr float kBeside = 0.5f;  // where he would stand, he touches a gate that is so near
  const Vec2 place = tank.place();
  return isRunning() && User_Num == kByLand && !IsClose && !IsNeedWait &&
         distance(object().get<Collider>().nearestPoint(place), place) < kBeside;
}

void PlayerInTown::ErrorTip() {
  if (User_Num == kByLand && Game::User_Num == kShip) Game::note("仅陆地通行，无法进入");
  if (User_Num == kOnFootOnly && Game::inTank()) Game::note("请下车，否则无法进入");
  if (User_Num == kShipsOnly && Game::User_Num != kShip) Game::note("仅船舰通行，无法进入");
  if (bodyTooLarge()) Game::note("体型过大，无法进入");
  UI_fire::Say_error_on = true;
}

void PlayerInTown::leave() {
  UI_fire::To_on = true;
  Game_ToScene::ToScene(TagScene_ID, TagOutDian_ID, User_Num, TownOrScene);
}

// The change waits behind the town's page until the player closes it.
void PlayerInTown::enterTown() {
  UI_fire::UI_open = UI_qv_town::Refresh = true;
  UI_fire::UI_Num = 1;
  UI_qv_town::Tag_Num = 0;
  Game::TrainStation_ID = TrainStation_ID;
  Game::Transfer_ID = Transfer_ID;

  const KnownTown* town = knownTown(TagScene_ID);
  if (Game::inTank() && town && secure().getInt(town->key) != 1) {
    secure().setInt(town->key, 1);
    GetTown(town->name);
  }
  Game_ToScene::ToScene(TagScene_ID, TagOutDian_ID, User_Num, TownOrScene);
  if (User_Num == kOnFootOnly) plain().setInt("Now_TankOrHuman", 1);
  Game::OtherPosReTurn(Game::Player_obj->place());
}

void PlayerInTown::GetTown(const std::string& TownName) {
  UI_All::Tip("获得 " + TownName + " 坐标信息");  // the town's page would hide a floating text
  UI_fire::Say_right_on = true;
}

void PlayerInTown::contactStay(const Contact& other) {
  if (Game::Player_obj != other.object) return;
  if (!On && (isShovedIn ? wantsOut() : isKnockedAt)) {
    isShovedIn = No_ByIsFire && Game::IsFire;  // he is refused, but need not come again when the fight is over
    isKnockedAt = false;
    open();
  }
  if (!IsNeedWait || std::exchange(stayCounted, true)) return;
  const bool toLandfill = TagScene_ID == "Scene_RockCanyon_Landfill";  // a belt carries people there, fight or no fight
  const bool isHeldInFight = isShovedIn && Game::Boss_on && !toLandfill;
  if (Game_ToScene::IsFixed || Game::ActionStop || No_ByIsFire || IsClose || isHeldInFight) return;
  timer += frameTime();
  if (timer < NeedTimer || TS_on) return;
  timer = 0;

  // Nothing stirs in the landfill while its lord is dead, and no ship gets there.
  const bool barred = toLandfill && (plain().getInt("Boss_GarbageLord_Timer") > 0 || Game::User_Num == kShip);
  if (TownOrScene != kArea || barred) return;
  TS_on = true;
  if (Effect) instantiate(*Effect, object().place(), object().angle());
}

void PlayerInTown::lateFrame() {
  if (TS_on && hasPassed(TS_wait_timer, 1)) {
    TS_on = false;
    leave();
  }
  if (On && hasPassed(On_timer, 3)) On = false;
}
