#include "save/TitleCamp.h"

#include <algorithm>

#include "core/Pacing.h"

namespace {
constexpr float kDaySpeed = 0.05f;
}

COMPONENT(TitleCamp);

void TitleCamp::Figure::fields(Fields& f) {
  f("object", object);
  f("keys", keys);
  f("lightsFire", lightsFire);
}

void TitleCamp::fields(Fields& f) {
  f("figures", figures);
  f("Gouhuo_day", Gouhuo_day);
  f("Gouhuo_fire", Gouhuo_fire);
  f("Guangshu_1", Guangshu_1);
  f("Guangshu_2", Guangshu_2);
  f("Noa", Noa);
  f("Noa_di", Noa_di);
  f("Star", Star);
}

void TitleCamp::started() {
  object().eachBelow<Sprite>([this](Sprite& picture) {
    if (picture.object().tag() == "Day") byDay.emplace_back(picture);
    if (picture.object().tag() == "Night") byNight.emplace_back(picture);
  });
}

void TitleCamp::lateFrame() {
  BG_timer += (timer_Return == 0 ? kDaySpeed : -kDaySpeed) * frameTime();
  if (BG_timer >= 1) timer_Return = 1;
  if (BG_timer <= 0) timer_Return = 0;
  light(BG_timer);

  for (const Figure& figure : figures) {
    const bool here = std::ranges::all_of(figure.keys, [](const std::string& key) { return plain().getInt(key) == 1; });
    figure.object->activate(here);
    if (here && figure.lightsFire) Gouhuo_on = true;
  }
  Gouhuo_day->activate(Gouhuo_on);

  if (!hasPassed(Star_cd, 40)) return;
  Star_cd = float(randomInt(0, 35));
  Star.at(randomInt(0, int(Star.size())))->play("Star_on");
}

void TitleCamp::light(float day) {
  const float night = 1 - day;
  for (const Ref<Sprite>& picture : byDay) picture->colour.a = day;
  for (const Ref<Sprite>& picture : byNight) picture->colour.a = night;
  Noa->colour.a = clamp(night, 0.2f, 0.7f);
  Noa_di->colour.a = clamp(night, 0, 1) - 0.3f * day - 0.1f;
  Gouhuo_fire->colour = {1, 0.6f, 0, night};
  Guangshu_1->colour = Guangshu_2->colour = {1, 1, 1, std::max(0.f, day - 0.2f) * 0.15f};
}
