#include "core/view/VisualEffects.h"

#include "core/Game.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite.h"

COMPONENT(BlackWhite_Shader);
COMPONENT(Effect_Chongji);
COMPONENT(ScaleSet);
COMPONENT(Effect_Material);
COMPONENT(Effect_NightLight);

namespace {

void grow(Object& object, float by, float least, float most) {
  const Vec2 scale = object.localScale();
  object.localScale(Vec2{clamp(scale.x + by, least, most), clamp(scale.y + by, least, most)});
}

}  // namespace

void BlackWhite_Shader::fields(Fields& f) { f("grayScaleAmount", grayScaleAmount); }

void BlackWhite_Shader::lateFrame() {
  if (Game::Dead) grayScaleAmount = clamp(grayScaleAmount + frameTime(), 0, 1);
  object().get<ScreenEffect>().grey = grayScaleAmount;
}

void BlackWhite_Shader::disabled() { object().get<ScreenEffect>().grey = 0; }

void Effect_Chongji::fields(Fields& f) {
  f("TagValue", TagValue);
  f("Speed", Speed);
}

void Effect_Chongji::step() {
  if (TagValue <= 0) TagValue = 10;
  grow(object(), Speed * frameTime(), 0, TagValue);
  destroy(object(), object().localScale().x >= TagValue ? 0 : 1);
}

void ScaleSet::fields(Fields& f) {
  f("Tag_obj", Tag_obj);
  f("min_Scale", min_Scale);
  f("max_Scale", max_Scale);
  f("MinToMax", MinToMax);
  f("Speed", Speed);
}

void ScaleSet::started() {
  if (!Tag_obj) Tag_obj = object();
  float& from = MinToMax ? min_Scale : max_Scale;
  if (from == 0) from = Tag_obj->localScale().x;
}

void ScaleSet::lateFrame() {
  if (!Tag_obj) return;
  const float scale = Tag_obj->localScale().x;
  if (MinToMax ? scale < max_Scale : scale > min_Scale)
    grow(*Tag_obj, (MinToMax ? Speed : -Speed) * frameTime(), min_Scale, max_Scale);
}

void Effect_Material::fields(Fields& f) {
  f("Material", Material);
  f("Offset_x_Speed", Offset_x_Speed);
  f("Offset_y_Speed", Offset_y_Speed);
}

void Effect_Material::lateFrame() {
  if (Material.empty()) return;
  x += Offset_x_Speed * frameTime();
  y += Offset_y_Speed * frameTime();
  material(Material).offset = {x, y};
}

void Effect_NightLight::frame() { On = Game::InNight_on || Game::InSide_on; }
