#include "core/view/MainCamera.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/view/VisualEffects.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "engine/sound.h"
#include "engine/ui/controls.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"

COMPONENT(MainCamera);

namespace {

bool isNewLook = false;  // a point or an object has been asked for since the last frame

constexpr int kMainView = 1, kClosest = -3;
constexpr float kMapShare = 0.35f;  // units from the middle of the small map to its edge, for each of a row's map size

struct ScreenShape {
  float from = 0, to = 0, size = 0;
  ui::Joystick::Layout joystick{};
  float map = 0;

  void fields(Fields& f) {
    f.required("from", from);
    f.required("to", to);
    f.required("size", size);
    f.required("offset", joystick.offset);
    f.required("zoneRadius", joystick.zoneRadius);
    f.required("touchSize", joystick.touchSize);
    f.required("deadZone", joystick.deadZone);
    f.required("map", map);
  }
};

const ScreenShape& shapeOf(float ratio) {
  static const auto shapes = readTable<std::vector<ScreenShape>>("tables/screens");
  for (const ScreenShape& shape : shapes)
    if (ratio >= shape.from && ratio <= shape.to) return shape;
  return shapes.back();
}

const DataCheck check("screens", [](Problems&) { shapeOf(1); });

bool isOnFootPlace() { return Game::Tank_Or_Human == 1 || Game::HumanFight_on; }

Vec2 followPoint() {
  if (Game::Pet_UseSee_on && Game_Pet::Pet_obj_Tag) return Game_Pet::Pet_obj_Tag->place();
  const Ref<Object>& ordered = Game_Team::SetMovePos_obj;
  if (ordered && ordered->isActive() && ordered->place().x < Game::kOutOfWorld) return ordered->place();
  return Game::Player_obj ? Game::Player_obj->place() : Game::Player_Pos;
}

}  // namespace

void MainCamera::fields(Fields& f) {
  f("MC_Num", MC_Num);
  f("View_Camera", View_Camera);
  f("Effect_Camera", Effect_Camera);
  f("Map_Camera", Map_Camera);
  f("PostProcessing_obj", PostProcessing_obj);
  f("look_move_obj", look_move_obj);
}

void MainCamera::LookAtTag(Vec2 V3) {
  Look_tag_timer = 0;
  Tag_v3 = V3;
  if (V3 == Game::Null_V3) return;
  Tag_obj = nullptr;  // drawn to both, the view would hang between them
  isNewLook = true;
}

void MainCamera::LookAtTagObj(Ref<Object> Obj) {
  if (const auto* stats = statsOf(Obj); stats && stats->IsBoss) IsBossOn_obj = Obj;
  Look_tag_timer = 0;
  Tag_obj = Obj;
  if (!Obj) return;
  Tag_v3 = Game::Null_V3;
  isNewLook = true;
}

void MainCamera::LookAtSpeaker(const Object& speaker) {
  if (!Game::IsFire && distance(speaker.place(), Game::Player_Pos) >= 2) LookAtTag(speaker.place());
}

const char* MainCamera::stepKey() {
  if (isOnFootPlace()) return "MC_Human";
  return Game::inTank() ? "MC_Tank" : Game::User_Num == kShip ? "MC_Ship" : "MC_Human";
}

void MainCamera::MC_Set(int value) {
  MC_NowValue = value;
  plain().setInt(stepKey(), value);
  ReTurn_on = true;
}

void MainCamera::started() {
  if (!View_Camera) View_Camera = object();
  View_Camera->get<Camera>().size = 5;
  MC_temp = MC_temp_Rate = 0;
  MC_temp_EarthquakeUp = 0;
  ReTurn_on = true;
  Tag_v3 = Game::Null_V3;
  spectacle.reset();
  readScreen();
  setGreyScale(false);
  if (MC_Num != kMainView) return;

  Map_Camera_Tag = Map_Camera;
  readZoomSteps();
  MC_NowValue = std::max({kClosest, MC_Human, MC_Tank, MC_Ship});
  ReTurnJoystickMap();
}

void MainCamera::frame() {
  if (MC_Num == kMainView) MianCamera_Rot = object().angle();
}

void MainCamera::lateFrame() {
  if (Game::Dead) setGreyScale(true);
  if (PostProcessing_obj) PostProcessing_obj->activate(plain().getInt("PostProcessing_on") != 0);
  if (MC_Num == kMainView) {
    followAndLook();
    object().place(withinSquare(object().place(), {}, Game::kWorldReach));
    sound::listener(object().place());
  }
  glideZoom();
  if (Game::Player_obj) chooseZoomStep();
  if (ReTurn_on || screenSize() != Vec2{X, Y}) refresh();
  if (Game::Scene_TagObj != NowScene_obj) {
    NowScene_obj = Game::Scene_TagObj;
    IsBossOn_obj = nullptr;
  }
}

void MainCamera::setGreyScale(bool on) {
  for (const Ref<Object>& camera : {View_Camera, Effect_Camera})
    if (auto* grey = camera ? camera->find<BlackWhite_Shader>() : nullptr) grey->enable(on);
}

void MainCamera::followAndLook() {
  MainCamera_Pos = object().place();
  if (spectacle) watched = spectacle->middle;
  watching = moveToward(watching, spectacle ? 1 : 0, frameTime());
  Tag_player_v3 = mix(followPoint(), watched, watching * watching * (3 - 2 * watching));
  if (Tag_v3 == Game::Null_V3 && !Tag_obj) {
    object().place(Tag_player_v3);
    see_tag_on = Look_ReTurn = false;
    Look_ReTurn_CheckTimer = 0;
    return;
  }

  if (!look_move_objTag) {
    look_move_objTag = instantiate(*look_move_obj, Tag_player_v3);
  } else {
    if (!std::exchange(Look_ReTurn, true)) look_move_objTag->place(Tag_player_v3);
    object().place(look_move_objTag->place());
    if (std::exchange(isNewLook, false)) see_tag_on = false;  // or one asked for on the way back would be lost
    if (Tag_v3 != Game::Null_V3) lookAtPoint();
    if (Tag_obj) lookAtObject();
  }

  // No look keeps the player from his own surroundings for long, unless somebody is talking.
  Look_ReTurn_CheckTimer += frameTime();
  if (Look_ReTurn_CheckTimer >= 5 && !UI_NpcSay::NpcSay_on) {
    Look_ReTurn_CheckTimer = 0;
    LookAtTag(Game::Null_V3);
    Tag_obj = nullptr;
  }
}

void MainCamera::lookAtPoint() {
  Object& marker = *look_move_objTag;
  marker.move(marker.up() * (look_move_speed * 2 * frameTime()));
  const Vec2 target = see_tag_on ? Tag_player_v3 : Tag_v3;
  look_move_rot = heading(marker.place(), target, look_move_rot);
  look_move_speed = distance(marker.place(), target);
  const bool there = look_move_speed <= 0.1f;
  if (!there) marker.angle(look_move_rot);

  if (!see_tag_on)
    see_tag_on = there && hasPassed(Look_tag_timer, UI_NpcSay::NpcSay_on ? 2 : 0);
  else if (there || Game::IsFire || hasPassed(Look_tag_timer, 2))
    LookAtTag(Game::Null_V3);
}

void MainCamera::lookAtObject() {
  Object& marker = *look_move_objTag;
  const Vec2 target = see_tag_on ? Tag_player_v3 : Tag_obj->place();
  look_move_speed = clamp(distance(marker.place(), target), 1, 3) * (Game::IsFire && !see_tag_on ? 2 : 1);
  marker.place(mix(marker.place(), target, frameTime() * look_move_speed));

  if (see_tag_on) {
    if (distance(marker.place(), target) <= 1.5f || Game::IsFire || hasPassed(Look_tag_timer, 2)) LookAtTagObj(nullptr);
    return;
  }
  // Once the boss has been seen, its followers get no more than a glance.
  const bool glance = IsBossOn_obj && IsBossOn_obj != Tag_obj;
  if (const auto* stats = Tag_obj->find<RoleAttributes>(); glance && stats && !stats->IsBoss) marker.place(target);
  const float hold = glance ? 0.3f : Game::IsFire ? 1 : 2;
  see_tag_on = distance(marker.place(), target) <= 1.5f && hasPassed(Look_tag_timer, hold);
}

void MainCamera::glideZoom() {
  MC_NowValue = clamp(MC_NowValue, kClosest, MC_temp_Rate + 6);
  MC_temp = clamp(MC_temp, kClosest, MC_temp_Rate + (Game::Safe_on ? -2 : 6));
  const float wanted = MC_temp_EarthquakeUp + float(spectacle ? std::max(MC_temp, spectacle->step) : MC_temp);
  if (MC_value == wanted) return;
  MC_value = moveToward(MC_value, wanted, 10 * frameTime());
  ReTurnMainCamera();
}

void MainCamera::readZoomSteps() {
  MC_Human = plain().getInt("MC_Human");
  MC_Tank = plain().getInt("MC_Tank");
  MC_Ship = plain().getInt("MC_Ship");
}

void MainCamera::chooseZoomStep() {
  const auto* stats = Game::Player_obj->find<RoleAttributes>();
  const int size = stats ? stats->BodySize : 0;
  const auto use = [](int& step, int widest) { MC_temp = step = clamp(step, kClosest, widest + MC_temp_Rate); };

  readZoomSteps();
  if (isOnFootPlace())
    use(MC_Human, -1);
  else if (Game::IsReactionTiming)
    MC_temp = Game::inTank() ? -1 : Game::User_Num == kShip ? 0 : -2;
  else if (Game::inTank())
    use(MC_Tank, size + 1);
  else if (Game::User_Num == kShip)
    use(MC_Ship, size + 3);
  else
    use(MC_Human, -1);
}

Vec2 MainCamera::screenSize() const { return View_Camera->get<Camera>().box().size(); }

void MainCamera::readScreen() {
  const Vec2 screen = screenSize();
  X = screen.x;
  Y = screen.y;
  XY = X / std::max(Y, 1.f);
}

void MainCamera::refresh() {
  readScreen();
  ReTurnMainCamera();
  if (MC_Num != kMainView) return;
  ReTurn_on = false;
  ReTurnJoystickMap();
  plain().setInt("MC_Human", MC_Human);
  plain().setInt("MC_Tank", MC_Tank);
  plain().setInt("MC_Ship", MC_Ship);
}

void MainCamera::ReTurnMainCamera() {
  if (MC_Num != 0 && MC_Num != kMainView) return;
  for (const Ref<Object>& camera : {View_Camera, Effect_Camera})
    if (camera) camera->get<Camera>().size = (MC_value * 0.25f + 1) * shapeOf(XY).size;
}

void MainCamera::ReTurnJoystickMap() {
  const ScreenShape& shape = shapeOf(XY);
  ui::Joystick::layout = shape.joystick;
  if (Map_Camera) Map_Camera->get<Camera>().size = shape.map * kMapShare;
}
