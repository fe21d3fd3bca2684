#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "vehicles/Player_Ship.h"

COMPONENT(Player_Ship_Pos);

void Player_Ship_Pos::fields(Fields& f) {
  f("Ship_obj", Ship_obj);
  f("Num", Num);
  f("TagObj", TagObj);
  f("Tip_Arrow_obj", Tip_Arrow_obj);
}

void Player_Ship_Pos::reset(bool down) {
  IsCanRideUse = Num != kProbe;
  if (Num != kGangway) return;
  Check = true;
  IsStay_on = false;
  timer = 0;
  if (Ship_obj) ship().Wait = down;
}

void Player_Ship_Pos::FalseUse() {
  IsCanRideUse = Check = false;
  ship().OutPos = {};
}

void Player_Ship_Pos::frame() {
  if (Num != kGangway) return;
  showOffer();
  Tip_Arrow_obj->localAngle(ship().isDriven() ? 0 : 180);
  if (ship().isDriven() && ship().Bridge_state == Player_Ship::kGoingDown && ship().Wait) judgeLanding();
}

void Player_Ship_Pos::showOffer() {
  if (Game::IsRideUse_obj == Ship_obj && !IsStay_on) Game::IsRideUse_obj = nullptr;
  const bool offered = Game::IsRideUse_obj == Ship_obj;
  if (offered && !Tip_CanIn_obj)
    Tip_CanIn_obj = instantiate(load("Prefabs/Tip_CanIn_obj"), object().place(), 0, &object());
  if (Tip_CanIn_obj) Tip_CanIn_obj->activate(offered);
}

void Player_Ship_Pos::judgeLanding() {
  timer += frameTime();
  if (timer >= 1) Check = false;
  if (timer <= 1.2f) return;
  timer = 0;
  if (IsCanRideUse && ship().stats().IsInWater) {
    ship().OutPos = object().place();
    return;
  }
  ship().Bridge_state = Player_Ship::kComingUp;
  ship().OutPos = {};
  Game::note("没有适合的升降处", 2);
}

void Player_Ship_Pos::contactStay(const Contact& contact) {
  if (&contact.own.object() != &object()) return;
  const std::string& tag = contact.object.tag();
  if (Num == kPlanks) {
    TagObj->IsStay_on |= tag == Tag::Player;
    return;
  }
  if (Num == kGangway && tag == Tag::Player) IsStay_on = IsCanRideUse = true;

  // What stands on the gangway of a parked ship keeps nobody from boarding.
  Player_Ship_Pos& gangway = Num == kProbe ? *TagObj : *this;
  const bool isBadGround = isSceneTag(tag) || (Num == kGangway && (tag == Tag::Water || tag == "Untagged"));
  if (isBadGround && gangway.Check && ship().isDriven()) gangway.FalseUse();
}

void Player_Ship_Pos::contactEnd(const Contact& contact) {
  if (contact.object.tag() == Tag::Player) (Num == kPlanks ? *TagObj : *this).IsStay_on = false;
}
