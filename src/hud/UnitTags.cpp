#include "hud/UnitTags.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "vehicles/Vehicle.h"

COMPONENT(UI_Tip_TagHp_obj);
COMPONENT(NoEdgeMark);
COMPONENT(UI_Tip_TagPos_obj);

namespace {

constexpr float kRefreshPeriod = 0.02f;
constexpr float kTopBars = 84;                    // markers keep below the health bars and the name of the map
constexpr Vec2 kSmallMap{80, 36};                 // in the right corner also below the small map, so much further down
constexpr float kButtons = 18;                    // and on the right beside the buttons
constexpr std::string_view kStranger = "？？？";  // the name of somebody who has not been met yet

// In the interface's terms: pixels from the middle of the screen, y up.
Vec2 onScreen(const Object& unit) {
  const Camera* view = Camera::main();
  if (!view) return {kParkedBeyond, kParkedBeyond};
  const Vec2 pixel = view->toScreen(unit.drawnPose().place);
  return {pixel.x - screen::size().x / 2, screen::size().y / 2 - pixel.y};
}

bool canBeTagged(const RoleAttributes& stats) {
  return stats.object().isActive() && !stats.TagObj && !stats.IsHide && stats.CanLock;
}

bool settingCovers(const RoleAttributes& stats) {
  const int setting = UI_fire::Tip_TagHp_on;
  return setting == 3 || (setting == 1 && stats.UserType == "Apc") || (setting == 2 && stats.UserType == "Npc");
}

}  // namespace

void UI_Tip_TagHp_obj::fields(Fields& f) {
  f("TagObj", TagObj);
  f("label_name", label_name);
  f("Hp_bar", Hp_bar);
}

void UI_Tip_TagHp_obj::lateFrame() {
  const RoleAttributes* stats = statsOf(TagObj);
  if (!stats) return destroy(object());
  const bool wanted = settingCovers(*stats) && canBeTagged(*stats) && stats->On;
  if (wanted) object().localPlace(onScreen(*TagObj));

  if (!hasPassed(timer, kRefreshPeriod)) return;
  refresh(*stats, wanted && Rect::around({}, screen::size() - Vec2{80, 0}).contains(object().localPlace()));
}

void UI_Tip_TagHp_obj::refresh(const RoleAttributes& stats, bool shown) {
  label_name->object().activate(shown);
  Hp_bar->object().activate(shown && !stats.IsImmune_Hit);
  if (!shown) return;
  const int team = stats.GroupingTeamID;
  const std::string& colour = team == 1 ? UI_All::Color_Red : team == 2 ? UI_All::Color_Blue : UI_All::Color_White;
  label_name->text = colour + text::literal(stats.Name);
  Hp_bar->fillArt = stats.UserType == "Apc" ? "tagbar_top_green" : "tagbar_top_red";
  Hp_bar->value = barShare(stats.Hp, stats.Hp_max);
}

void UI_Tip_TagPos_obj::fields(Fields& f) {
  f("TagObj", TagObj);
  f("Tip", Tip);
  f("IsShowDistance", IsShowDistance);
  f("DistanceMax", DistanceMax);
  f("NoDestroy", NoDestroy);
  f("label_name", label_name);
  f("arrow", arrow);
}

void UI_Tip_TagPos_obj::lateFrame() {
  const RoleAttributes* stats = statsOf(TagObj);
  if (!stats) {
    if (!NoDestroy) destroy(object());
    return;
  }
  if (!hasPassed(timer, kRefreshPeriod)) return;
  refresh(*stats);
}

// A parked vehicle is switched off, and that is just when the player looks for it.
bool UI_Tip_TagPos_obj::isLive(const RoleAttributes& stats) const {
  return ToPlayer <= DistanceMax && canBeTagged(stats) && (stats.On || TagObj->find<Vehicle>()) &&
         !TagObj->find<NoEdgeMark>();
}

// Companions trail in one direction, so their texts are stacked, away from the nearer edge.
float UI_Tip_TagPos_obj::liftClearOfOthers() const {
  constexpr Vec2 kText{260, 24};
  std::vector<Vec2> taken;  // by all other arrows, and by the older texts
  bool isOlder = true;
  for (const Object* sibling : object().parent()->children()) {
    isOlder = isOlder && sibling != &object();
    const auto* other = sibling->find<UI_Tip_TagPos_obj>();
    if (!other || other == this || !other->arrow->isActive()) continue;
    taken.push_back(sibling->localPlace());
    if (isOlder) taken.push_back(sibling->localPlace() + other->label_name->object().localPlace());
  }

  const Vec2 place = object().localPlace();
  const float step = place.y > 0 ? -kText.y : kText.y;
  float y = place.y;
  const auto isInTheWay = [&](Vec2 other) {
    return std::abs(other.x - place.x) < kText.x && std::abs(other.y - y) < kText.y - 1;
  };
  for (auto other = taken.begin(); (other = std::ranges::find_if(taken, isInTheWay)) != taken.end();)
    y = other->y + step;
  return y - place.y;
}

void UI_Tip_TagPos_obj::refresh(const RoleAttributes& stats) {
  const Vec2 edge = Vec2{583, 342} + screen::margin();
  ToPlayer = distance(TagObj->place(), MainCamera::MainCamera_Pos);
  const Vec2 target = onScreen(*TagObj);
  const bool isOffScreen = std::abs(target.x) >= edge.x || std::abs(target.y) >= edge.y;
  const bool shown = isOffScreen && !UI_NpcSay::NpcSay_on && isLive(stats);
  arrow->activate(shown);
  label_name->text.clear();
  if (shown) {
    const float x = clamp(target.x, leftColumn - edge.x, edge.x - kButtons);
    const float top = edge.y - kTopBars - (x > edge.x - kSmallMap.x ? kSmallMap.y : 0);
    const Vec2 place{x, clamp(target.y, -edge.y, top)};
    object().localPlace(place);
    arrow->localAngle(heading({}, target));

    // The text stands on the inner side of the arrow.
    const bool onTheRight = place.x > 0;
    label_name->object().localPlace({onTheRight ? -20.f : 20.f, liftClearOfOthers()});
    label_name->pivot.x = onTheRight ? 1 : 0;
    label_name->align = onTheRight ? Align::Right : Align::Left;
    label_name->text = text::literal(Tip) + (IsShowDistance ? withDecimals(ToPlayer, 1) + "m" : "");
  }
  if (Tip.empty() || Tip == kStranger) Tip = stats.Name;
}
