#include "dialogue/Apc_NpcSay.h"

#include <algorithm>

#include "combat/aim/Sides.h"
#include "core/Game.h"
#include "core/Game_Scene.h"
#include "core/view/MainCamera.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/Script.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "engine/draw/animator.h"
#include "engine/draw/art.h"
#include "engine/draw/text.h"
#include "engine/draw/world_text.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/UseTarget.h"
#include "menus/popups/UI_Scene_Transfer.h"
#include "party/Game_Pet.h"
#include "vehicles/Player_Tow.h"

COMPONENT(Apc_NpcSay);

namespace {

constexpr int kNinaInTheBase = 11, kTouchyRobot = 23, kArenaBoard = 65;
constexpr int kFirstTerminal = 100001, kLastTerminal = 100006, kObserverPost = 100007;
constexpr int kTerminalPrompt = 100050;

constexpr float kStrollTime = 20, kPause = 3, kArrived = 0.5f;
constexpr float kMapDepth = -199.64f;

// Counts one check; true every 21 to 30 of them.
bool isDue(int& checks) {
  if (++checks < 30) return false;
  checks = randomInt(0, 10);
  return true;
}

// What the list lacks is left empty, what does not fit is left out.
template <class T, std::size_t N>
void fillSlots(std::array<T, N>& slots, const std::vector<T>& list, std::size_t most = N) {
  slots = {};
  std::copy_n(list.begin(), std::min({list.size(), most, N}), slots.begin());
}

void spreadLayer(Object& parent, int layer) {
  for (Object* child : parent.children()) {
    if (child->layer() == Layer::Default) child->layer(layer);
    spreadLayer(*child, layer);
  }
}

std::string lastWinner() { return text::literal(plain().getText("FeederTask_00018_Save_winner", "希德")); }
const script::Questions questions{{"lastWinner", {}, [](const script::Call&) { return lastWinner(); }}};

}  // namespace

void Apc_NpcSay::fields(Fields& f) {
  f("Apc_NpcSay_Num", Apc_NpcSay_Num);
  f("thisSay_Num", thisSay_Num);
  f("Near_Num", Near_Num);
  f("minTask_Num", minTask_Num);
  f("maxTask_Num", maxTask_Num);
  f("minFeederTask_Num", minFeederTask_Num);
  f("maxFeederTask_Num", maxFeederTask_Num);
  f("FeederTask_Save", FeederTask_Save);
  f("PasserbyName", PasserbyName);
  f("PasserbyIcon", PasserbyIcon);
  f("PasserbySay", PasserbySay);
  f("PasserbySay_Roll", PasserbySay_Roll);
  f("PasserbyName_List", lists[0].names);
  f("PasserbyIcon_List", lists[0].icons);
  f("PasserbySay_List", lists[0].lines);
  f("PasserbySay_SayObjID", lists[0].effects);
  f("PasserbyName_List_2", lists[1].names);
  f("PasserbyIcon_List_2", lists[1].icons);
  f("PasserbySay_List_2", lists[1].lines);
  f("PasserbySay_SayObjID_2", lists[1].effects);
  f("PasserbyName_List_3", lists[2].names);
  f("PasserbyIcon_List_3", lists[2].icons);
  f("PasserbySay_List_3", lists[2].lines);
  f("PasserbySay_SayObjID_3", lists[2].effects);
  f("OwnName", OwnName);
  f("IsOpenShop", IsOpenShop);
  f("IsOpenShopRent", IsOpenShopRent);
  f("IsNoOut", IsNoOut);
  f("ShopType", ShopType);
  f("ItemsName", ItemsName);
  f("ItemsValue", ItemsValue);
  f("NeedItemsName", NeedItemsName);
  f("NeedItemsValue", NeedItemsValue);
  f("ShopRentType", ShopRentType);
  f("RentID", RentID);
  f("Rent_TagScene_Obj", Rent_TagScene_Obj);
  f("Rent_TagSceneID", Rent_TagSceneID);
  f("Rent_TownName", Rent_TownName);
  f("Rent_Pos_x", Rent_Pos_x);
  f("Rent_Pos_y", Rent_Pos_y);
  f("Rent_Rot_z", Rent_Rot_z);
  f("Rent_Coordinates_X", Rent_Coordinates_X);
  f("Rent_Coordinates_Y", Rent_Coordinates_Y);
  f("ShoutSay_Roll", ShoutSay_Roll);
  f("ShoutAddObj_Roll", ShoutAddObj_Roll);
  f("Move_on", Move_on);
  f("Move_TagObj", Move_TagObj);
  f("Move_Speed", Move_Speed);
  f("Rot_Speed", Rot_Speed);
  f("Move_Range", Move_Range);
  f("IsInLand", IsInLand);
  f("IsInSky", IsInSky);
  f("IsInWater", IsInWater);
  f("IsInLandAndWater", IsInLandAndWater);
  f("IsInHumanAndWater", IsInHumanAndWater);
  f("Npc_an", Npc_an);
  f("Tip_apc", Tip_apc);
  f("MapTip_obj", MapTip_obj);
  f("Tip_Use_obj", Tip_Use_obj);
}

void Apc_NpcSay::validate(Problems& problems) {
  problems.require(thisSay_Num == 0 || script::exists(script::Kind::ConversationId, thisSay_Num),
                   join("there is no conversation ", thisSay_Num));
  problems.require(minFeederTask_Num == 0 || !FeederTask_Save.empty(), "minFeederTask_Num needs FeederTask_Save");
  problems.require(Apc_NpcSay_Num != kNinaInTheBase || (minFeederTask_Num == 0 && minTask_Num >= 32),
                   "before stage 32, figure 11 would skip most of the main story");

  Art::require(problems, PasserbyIcon);
  for (const auto& list : lists)
    for (const std::string& portrait : list.icons) Art::require(problems, portrait);

  const std::size_t goods = ItemsName.size();
  problems.require(goods <= UI_All::ShopMan_ItemsName.size(), "too many goods");
  problems.require(RentID.size() <= UI_All::ShopMan_RentID.size(), "too many vehicles to rent");
  problems.require(ItemsValue.size() == goods && NeedItemsName.size() == goods && NeedItemsValue.size() == goods,
                   "the four lists of goods differ in length");
  for (const auto* items : {&ItemsName, &NeedItemsName})
    for (const std::string& item : *items)
      problems.require(item == "Gold" || script::exists(script::Kind::Item, item), "there is no item " + item);
}

void Apc_NpcSay::started() {
  Object& self = object();
  Start_v3 = run_on_tag = self.place();
  timer_run = kStrollTime;
  ShoutSay_timer = randomInt(0, 10);
  ShoutAddObj_timer = randomInt(0, 10);

  if (!Tip_apc) Tip_apc = instantiate(load("Prefabs/Tip_apcSay_obj"), self.place(), 0, &self);
  Tip_apc->activate(false);
  if (!MapTip_obj) {
    MapTip_obj = instantiate(load("Prefabs/map_Apc"), self.place(), self.angle(), &self);
    MapTip_obj->depth(kMapDepth);
  }
  if (Body* body = self.find<Body>()) body->freezeRotation = true;
  if (Rent_TagScene_Obj) {
    Rent_TagSceneID = Rent_TagScene_Obj->name;
    Rent_TownName = Rent_TagScene_Obj->get<Game_Scene>().Scene_Name;
  }

  SetLayer(IsInLand            ? Layer::LargeUnit
           : IsInSky           ? Layer::Sky
           : IsInWater         ? Layer::WaterUnit
           : IsInLandAndWater  ? Layer::LandAndWater
           : IsInHumanAndWater ? Layer::HumanAndWater
                               : Layer::SmallUnit);
  if (Move_Speed <= 0) Move_Speed = 0.1f;
  if (Rot_Speed <= 0) Rot_Speed = 1000;
  if (Move_Range <= 0) Move_Range = 3;
}

void Apc_NpcSay::SetLayer(int ID) {
  object().layer(ID);
  spreadLayer(object(), ID);
}

void Apc_NpcSay::ClearTip() { withdrawUse(object(), Tip_Use_obj); }

void Apc_NpcSay::lateFrame() {
  if (UI_fire::UI_open) return;
  ReTurnCD += frameTime();
  if (ReTurnCD >= 1) check();
  if (!isRunning()) return;
  const bool inReach = IsStay_on && (playerIsVehicle() || Game::Player_HitInfo_Obj == object());
  if (!offersUse(object(), Tip_Use_obj, inReach)) return;
  turnToEachOther(object());
  pressed();
}

void Apc_NpcSay::check() {
  ReTurnCD = 0;
  toPlayer_V3 = distance(Game::Player_Pos, object().place());
  if (!isInItsWindow() || script::isAbsent(Apc_NpcSay_Num)) return object().activate(false);

  Tip_apc->activate(minFeederTask_Num == 0 && Apc_NpcSay_Num != 0 && Apc_NpcSay_Num == thisTask_Num);
  if (WorldText* board = Apc_NpcSay_Num == kArenaBoard ? object().find<WorldText>() : nullptr)
    board->text = lastWinner();
  shout();
  if ((IsOpenShop || IsOpenShopRent) && !IsNoOut) leaveIfUnsafe();
}

bool Apc_NpcSay::isInItsWindow() const {
  if (minFeederTask_Num != 0) {
    const int stage = plain().getInt(FeederTask_Save);
    return stage >= minFeederTask_Num - 1 && stage <= maxFeederTask_Num;
  }
  const int stage = plain().getInt(FeederTask_all::MainKey);
  return stage >= minTask_Num && stage <= maxTask_Num;
}

void Apc_NpcSay::shout() {
  if (!ShoutSay_Roll.empty() && isDue(ShoutSay_timer)) say(anyOf(ShoutSay_Roll));
  if (!ShoutAddObj_Roll.empty() && isDue(ShoutAddObj_timer))
    instantiate(*anyOf(ShoutAddObj_Roll), object().place(), object().angle());
}

void Apc_NpcSay::leaveIfUnsafe() {
  const bool fightNearby = Game::IsFire && toPlayer_V3 <= 10;
  if (fightNearby) say("哎呀呀，要打起来了，快跑！");
  if (Game::InNight_on) say("天黑了，没人来看看嘛..");
  if (fightNearby || Game::InNight_on) destroy(object());
}

void Apc_NpcSay::say(const std::string& line, int lifetime) const {
  UI_fire::Tip(UI_fire::Color_White, line, object().place(), lifetime);
}

// Whoever keeps shooting at the robot shakes a gift code out of it now and then.
void Apc_NpcSay::complainOfHit() {
  static const std::vector<std::string> remarks = [] {
    std::vector<std::string> all = {"Stop!Are you crazy?",     "我可是会生气的啊", "从未见过如此.....",
                                    "我很忙的- -，别挡着路啊", "警告！",           "警告！再打要叫警卫了！",
                                    "（机器发出奇怪的声音……）"};
    const auto codes = setting<std::vector<std::string>>("giftCodes");
    std::copy_n(codes.begin(), std::min<std::size_t>(codes.size(), 6), std::back_inserter(all));
    return all;
  }();
  Say_temp = randomInt(0, 100);
  if (Say_temp < std::ssize(remarks)) return say(remarks[Say_temp], 1);
  say("请停止攻击", 0);
}

void Apc_NpcSay::pressed() {
  if (Game::ActionStop || UI_NpcSay::NpcSay_on || Game::User_Observer || Game::Player_State_Inaction) return;
  if (Near_Num != 0 && Near_Num != 1) return;
  if (Near_Num == 1 && !IsStay_on) return Game::note("距离太远");

  if (!Game_Pet::barksAt(object())) NpcSay();
  MainCamera::LookAtSpeaker(object());
}

void Apc_NpcSay::NpcSay() {
  if (Game::ActionStop) return;
  if (PasserbyName.empty()) return speakScript();
  speakAsPasserby();
}

void Apc_NpcSay::speakScript() {
  const int id = Apc_NpcSay_Num;
  if (const script::Actions* choice = script::findChoiceOfTalk(id)) {
    choice->run(this);
  } else if (id >= kFirstTerminal && id <= kLastTerminal) {
    UI_NpcSay::Say(kTerminalPrompt);
    UI_Scene_Transfer::UseTransferID_temp = id - kFirstTerminal + 1;
  } else if (id == kObserverPost) {
    if (!Game::User_Observer) Game::User_ObserverSet(0, 0, 12, 2);
  } else {
    speakForItself();
  }
}

void Apc_NpcSay::speakForItself() {
  if (thisSay_Num != 0) return UI_NpcSay::Say(thisSay_Num);
  drawRemark();
  if (!PasserbySay.empty()) UI_NpcSay::SayOn(OwnName.empty() ? UI_NpcSay::Nobody : OwnName, PasserbyIcon, PasserbySay);
}

void Apc_NpcSay::drawRemark() {
  if (!PasserbySay_Roll.empty()) PasserbySay = anyOf(PasserbySay_Roll);
}

void Apc_NpcSay::speakAsPasserby() {
  drawRemark();
  if (lists[0].lines.empty() || (!PasserbySay.empty() && oneIn(2))) {
    UI_NpcSay::SayOn(PasserbyName, PasserbyIcon, PasserbySay);
    if (IsOpenShop) offerGoods();
    if (IsOpenShopRent && ShopRentType != 0) offerRental();
    return;
  }
  const auto drawn = [&](int list) { return !lists[list].lines.empty() && oneIn(2); };
  const Lines& list = lists[drawn(1) ? 1 : drawn(2) ? 2 : 0];
  UI_NpcSay::SayListOn(list.names, list.icons, list.lines, int(list.lines.size()), list.effects);
}

void Apc_NpcSay::offerGoods() const {
  UI_NpcSay::IsOpenShop = true;
  UI_All::ShopMan_Type = ShopType;
  const std::size_t priced = std::min({ItemsValue.size(), NeedItemsName.size(), NeedItemsValue.size()});
  fillSlots(UI_All::ShopMan_ItemsName, ItemsName, priced);
  fillSlots(UI_All::ShopMan_ItemsValue, ItemsValue);
  fillSlots(UI_All::ShopMan_NeedItemsName, NeedItemsName);
  fillSlots(UI_All::ShopMan_NeedItemsValue, NeedItemsValue);
}

void Apc_NpcSay::offerRental() const {
  UI_NpcSay::IsOpenShop_Rent = true;
  UI_All::ShopMan_Rent_Type = ShopRentType;
  UI_All::ShopMan_Rent_TagSceneID = Rent_TagSceneID;
  UI_All::ShopMan_Rent_TownName = Rent_TownName;
  UI_All::ShopMan_Rent_Pos_x = Rent_Pos_x;
  UI_All::ShopMan_Rent_Pos_y = Rent_Pos_y;
  UI_All::ShopMan_Rent_Rot_z = Rent_Rot_z;
  UI_All::ShopMan_Rent_Coordinates_X = Rent_Coordinates_X;
  UI_All::ShopMan_Rent_Coordinates_Y = Rent_Coordinates_Y;
  fillSlots(UI_All::ShopMan_RentID, RentID);
}

void Apc_NpcSay::contactBegin(const Contact& contact) {
  if (!contact.own.trigger()) return;
  contactStay(contact);
  const std::string& tag = contact.object.tag();
  if (Move_on == 1 && (tag == Tag::Scene || tag == Tag::Player)) {
    timer_run = kStrollTime;
    Waitting = true;
    play("Wait");
  }
  if (Apc_NpcSay_Num == kTouchyRobot && tag == Tag::ApcHit) complainOfHit();
}

void Apc_NpcSay::contactStay(const Contact& contact) {
  if (!contact.own.trigger()) return;
  const Object& other = contact.object;
  const bool towsIt = Game::Player_tank_obj_Tag == other && Player_Tow::Tank_Tow_obj == object();
  if (Game::Player_obj == other && other.tag() == Tag::Player && !towsIt) IsStay_on = true;
  if (Move_TagObj == other) Move_TagObj_IsStay_on = true;
}

void Apc_NpcSay::contactEnd(const Contact& contact) {
  if (contact.own.trigger() && Move_TagObj == contact.object) Move_TagObj_IsStay_on = false;
}

void Apc_NpcSay::step() {
  IsStay_on = false;  // until the next contact: a vehicle that was left standing here is the player no longer
  if (Game::ActionStop || Move_on != 1) return;
  const Body* body = object().find<Body>();
  if (!body) return;

  if (Waitting || body->kind == Body::Kind::Kinematic)
    play("Wait");
  else if (Move_TagObj)
    follow();
  else
    stroll();

  if (Waitting && (Wait_cd += kStepTime) >= kPause) {
    Wait_cd = 0;
    Waitting = false;
  }
}

void Apc_NpcSay::stroll() {
  if (distance(object().place(), run_on_tag) <= kArrived)
    play("Wait");
  else
    walkTo(run_on_tag, Move_Speed);

  if ((timer_run += kStepTime) < kStrollTime) return;
  timer_run = float(randomInt(0, 10));
  run_on_tag = Start_v3 + Vec2{randomFloat(-Move_Range, Move_Range), randomFloat(-Move_Range, Move_Range)};
}

// It stops where it touches its target; toward one that cannot be touched it slows down.
void Apc_NpcSay::follow() {
  const bool touchable = Move_TagObj->find<Collider>();
  const float way = distance(object().place(), Move_TagObj->place());
  if (touchable ? Move_TagObj_IsStay_on : way <= kArrived) return play("Wait");
  walkTo(Move_TagObj->place(), !touchable && way <= 2 ? Move_Speed / 2 : Move_Speed);
}

void Apc_NpcSay::walkTo(Vec2 target, float speed) {
  Object& self = object();
  self.angle(turnToward(self.angle(), heading(self.place(), target, self.angle()), Rot_Speed * kStepTime));
  play("Move");
  walk(self, self.up() * speed * kStepTime);
}

void Apc_NpcSay::play(const char* state) {
  if (Npc_an) Npc_an->play(state);
}
