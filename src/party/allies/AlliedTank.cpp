#include "party/allies/AlliedTank.h"

#include "combat/aim/Find_TagObj.h"
#include "core/Game.h"
#include "hud/UI_fire.h"

COMPONENT(AlliedTank);

void AlliedTank::Circling::fields(Fields& f) {
  f.required("R1", R1);
  f.required("R2", R2);
}

void AlliedTank::fields(Fields& f) {
  ArmedTank::fields(f);
  f("attacksWithin", attacksWithin);
  f("circling", circling);
  f("lastWords", lastWords);
  f("amongWalls", amongWalls);
}

void AlliedTank::act() {
  if (amongWalls && hasPassed(sinceLook, 0.2f)) {
    const auto isHidden = [&](const Ref<Object>& enemy) {
      return enemy && castRay(object().place(), enemy->place(), wallsFor(object()));
    };
    isTargetHidden = isHidden(Tag_obj);
    object().get<Find_TagObj>().TagLock_NpcObjOff = isHidden(Game::TagLock_NpcObj);
  }
  if (isTargetHidden) {
    holdFire();
    rest();
  } else {
    ArmedTank::act();
  }
  if (amongWalls) giveWay();
}

Vec2 AlliedTank::wayTo(const Object& leader) {
  return amongWalls ? footprints.next(object(), leader.place()) : ArmedTank::wayTo(leader);
}

void AlliedTank::steer() {
  if (!circling) return ArmedTank::steer();
  Firing = true;
  const float angle = toTag_V3 <= circling->R2 ? 180 : toTag_V3 <= circling->R1 ? 60 : 0;
  Rot_z = headingTo(Tag_V3) + (reversal.Speed_RD ? swerve() : aside(angle));
}

void AlliedTank::die() {
  call(lastWords, 1);
  ArmedTank::die();
}

void AlliedTank::call(const std::string& words, int level) const {
  UI_fire::Tip(UI_fire::Color_White, words, object().place(), level);
}
