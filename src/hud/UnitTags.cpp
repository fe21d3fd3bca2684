#include "hud/UnitTags.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/interface.h"
#include "hud/HudScreen.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "vehicles/Vehicle.h"

COMPONENT(UI_Tip_TagHp_obj);
COMPONENT(NoEdgeMark);
COMPONENT(UI_Tip_TagPos_obj);

namespace {

constexpr float kRefreshPeriod = 0.02f;
constexpr float kTopBars = 84;  // markers keep below the health bars and the name of the map
constexpr float kArrow = 32, kTextHeight = 24, kTextAside = 20, kTextGap = 10;
constexpr std::string_view kStranger = "？？？";  // the name of somebody who has not been met yet

// In the interface's terms: pixels from the middle of the screen, y up.
Vec2 onScreen(const Object& unit) {
  const Camera* view = Camera::main();
  if (!view) return {kParkedBeyond, kParkedBeyond};
  const Vec2 pixel = view->toScreen(unit.drawnPose().place);
  return {pixel.x - screen::size().x / 2, screen::size().y / 2 - pixel.y};
}

// Where the HUD's bars and buttons stand on the logical screen. They come and go, but not all the time.
const std::vector<Rect>& hudBoxes() {
  constexpr int kAboveMarkers = 2, kBelowNotices = 29;
  static std::vector<Rect> boxes;
  static double readAt = -1;
  if (realTime() > readAt + 0.2 || readAt < 0) {
    readAt = realTime();
    boxes = ui::takenBoxes(kAboveMarkers, kBelowNotices);
  }
  return boxes;
}

Rect boxAt(Vec2 fromMiddle, Vec2 size) {
  return Rect::around(screen::size() / 2 + Vec2{fromMiddle.x, -fromMiddle.y}, size);
}

// How far something must go that way until nothing is under it.
float wayOut(const std::vector<Rect>& taken, Rect box, Vec2 way) {
  constexpr float kStep = 4, kFarthest = 300;
  float gone = 0;
  for (; gone < kFarthest; gone += kStep) {
    if (std::ranges::none_of(taken, [&](Rect other) { return overlap(other, box); })) break;
    box.x += kStep * way.x;
    box.y -= kStep * way.y;
  }
  return gone;
}

// Beside what stands at the edge, towards the middle, with room for the texts of three companions.
Vec2 besideHud(Vec2 place) {
  const Vec2 aside{place.x > 0 ? -1.f : 1.f, 0}, inwards{0, place.y > 0 ? -1.f : 1.f};
  const Rect box = boxAt(place + inwards * kTextHeight, {kArrow, kArrow + 2 * kTextHeight});
  const float x = wayOut(hudBoxes(), box, aside), y = wayOut(hudBoxes(), box, inwards);
  return place + (x <= y ? aside * x : inwards * y);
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

// The text stands on the inner side of the arrow.
Rect UI_Tip_TagPos_obj::textBox() const {
  const Vec2 place = object().localPlace() + label_name->object().localPlace();
  const float width = text::measure(label_name->text, {.size = label_name->font}).x;
  return boxAt(place + Vec2{(0.5f - label_name->pivot.x) * width, 0}, {width + kTextGap, kTextHeight});
}

// Companions trail in one direction, so their texts are stacked, away from the nearer edge.
float UI_Tip_TagPos_obj::liftClearOfOthers() const {
  std::vector<Rect> taken = hudBoxes();  // and by all other arrows, and by the older texts
  bool isOlder = true;
  for (const Object* sibling : object().parent()->children()) {
    isOlder = isOlder && sibling != &object();
    const auto* other = sibling->find<UI_Tip_TagPos_obj>();
    if (!other || other == this || !other->arrow->isActive()) continue;
    taken.push_back(boxAt(sibling->localPlace(), {kArrow, kArrow}));
    if (isOlder) taken.push_back(other->textBox());
  }
  const float way = object().localPlace().y > 0 ? -1 : 1;
  return way * wayOut(taken, textBox(), {0, way});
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
    object().localPlace(besideHud({clamp(target.x, -edge.x, edge.x), clamp(target.y, -edge.y, edge.y - kTopBars)}));
    arrow->localAngle(heading({}, target));

    const bool onTheRight = object().localPlace().x > 0;
    label_name->pivot.x = onTheRight ? 1 : 0;
    label_name->align = onTheRight ? Align::Right : Align::Left;
    label_name->text = text::literal(Tip) + (IsShowDistance ? withDecimals(ToPlayer, 1) + "m" : "");
    const Vec2 beside{onTheRight ? -kTextAside : kTextAside, 0};
    label_name->object().localPlace(beside);
    label_name->object().localPlace(beside + Vec2{0, liftClearOfOthers()});
  }
  if (Tip.empty() || Tip == kStranger) Tip = stats.Name;
}
