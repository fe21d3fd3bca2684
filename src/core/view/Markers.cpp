#include "core/view/Markers.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/view/MainCamera.h"
#include "engine/draw/line.h"
#include "engine/draw/world_text.h"

COMPONENT(Line_SetTag);
COMPONENT(Lock_tag);
COMPONENT(Lock_tip);
COMPONENT(OtherPos_tip);

void Line_SetTag::fields(Fields& f) {
  f("StartTag_obj", StartTag_obj);
  f("EndTag_obj", EndTag_obj);
  f("List_obj", List_obj);
  f("Material_Tag", Material_Tag);
  f("Material_Tag_offset_X", Material_Tag_offset_X);
  f("Material_Tag_offset_Y", Material_Tag_offset_Y);
  f("Offset_speed", Offset_speed);
}

void Line_SetTag::started() {
  if (Offset_speed == 0) Offset_speed = 5;
}

void Line_SetTag::lateFrame() {
  Line& line = object().get<Line>();
  const bool between =
      List_obj.empty() && StartTag_obj && EndTag_obj && StartTag_obj->isActive() && EndTag_obj->isActive();
  const bool through = !List_obj.empty() && !StartTag_obj && !EndTag_obj;
  line.enable(between || through);

  if (between) {
    line.between(StartTag_obj->place(), EndTag_obj->place());
    Material_Tag_V2_x = distance(StartTag_obj->place(), EndTag_obj->place());
    if (Material_Tag) line.tile = 1;
    scroll(line.material, 5);
  } else if (through) {
    line.points.resize(List_obj.size());
    for (std::size_t i = 0; i < List_obj.size(); ++i)
      if (List_obj[i]) line.points[i] = List_obj[i]->place();
    scroll(line.material, Offset_speed);
  }
}

// All lines of that material move with it.
void Line_SetTag::scroll(const std::string& name, float speed) {
  if (name.empty()) return;
  if (Material_Tag_offset_X) material(name).offset.x = X += speed * frameTime();
  if (Material_Tag_offset_Y) material(name).offset.y = Y += speed * frameTime();
}

void Lock_tag::started() { Game::TagLock_NpcObj = object(); }

void Lock_tag::lateFrame() {
  if (!Game::Player_Sniper || Game::TagLock_NpcObj != object() || Game::IsFire) destroy(object());
}

void Lock_tip::fields(Fields& f) { f("Tip_Pos", Tip_Pos); }

void OtherPos_tip::fields(Fields& f) {
  f("OtherObj", OtherObj);
  f("Tip", Tip);
  f("IsShowDistance", IsShowDistance);
  f("DistanceMax", DistanceMax);
  f("NoDestroy", NoDestroy);
  f("Scale", Scale);
  f("Min_X", Min_X);
  f("Max_X", Max_X);
  f("Min_Y", Min_Y);
  f("Max_Y", Max_Y);
}

void OtherPos_tip::lateFrame() {
  if (!OtherObj || !OtherObj->isActive()) {
    if (!NoDestroy) destroy(object());
    return;
  }
  if (const auto* stats = statsOf(Game::Player_obj))
    PlayerSize = float(stats->BodySize) + (Game::User_Num == kShip ? 0.5f : 0);

  std::string& text = object().get<WorldText>().text;
  const Vec2 way = OtherObj->place() - Game::Player_Pos;
  const float ToPlayer = length(way);
  if (ToPlayer <= PlayerSize * 7 + 4 || ToPlayer > DistanceMax) return text.clear();

  const float zoom = float(MainCamera::MC_temp + 4);
  object().localScale(Scale * zoom);
  object().localPlace({clamp(way.x, Min_X * zoom, Max_X * zoom), clamp(way.y, Min_Y * zoom, Max_Y * zoom)});
  text = IsShowDistance ? join(Tip, withDecimals(ToPlayer, 1), "m") : Tip;
}
