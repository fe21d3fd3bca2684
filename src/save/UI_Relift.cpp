#include "save/UI_Relift.h"

#include "core/Pacing.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_fire.h"
#include "save/StoredSettings.h"
#include "save/UI_loading.h"

namespace {

constexpr int kAwake = 2;  // the one roll of three that works
constexpr float kShockInterval = 2;

const char* remarkAfter(int shocks) {
  if (shocks < 4 || shocks > 16) return "嗞嗞！加大能量！";
  if (shocks < 6) return "嗞嗞！";
  if (shocks < 8) return "醒不来了么？！";
  if (shocks < 10) return "有点焦的样子..";
  return shocks < 15 ? "加油啊..别轻易放弃啊" : "真香..";
}

}  // namespace

COMPONENT(UI_Relift);

void UI_Relift::started() {
  timeScale(1);  // he may have died in slow motion
  ui::label(object(), "label_hit").text = "啊……新鲜的尸体呀!";
  HitMax = plain().getInt("HitMax");
  Font_Num = applyStoredFont();
  applyStoredVolumes();
}

void UI_Relift::lateFrame() {
  if (temp == kAwake) return close();
  if (hasPassed(temp_timer, kShockInterval)) shock();
}

void UI_Relift::shock() {
  temp = randomInt(0, 3);
  instantiate(*say1, say1->place(), say1->angle());
  const char* temp_string = remarkAfter(Hit++);
  ui::label(object(), "label_hit").text = join("第 ", Hit, " 次电击！", temp_string);
  if (Hit > HitMax) plain().setInt("HitMax", HitMax = Hit);
  if (UI_fire::ZhenDong_Open == 1) platform::vibrate();
}

void UI_Relift::close() {
  const float since = Tip_Relift_timer += frameTime();
  ui::label(object(), "label_hit").text = since < 5 ? "哈哈哈成功了！好好珍惜吧！" : "";
  const std::pair<float, const char*> steps[] = {{2, "Tip_Relift_Line1"},
                                                 {2, "Tip_Relift_Line2"},
                                                 {3, "Tip_Relift_bai"},
                                                 {5, "Tip_Relift_Up"},
                                                 {5, "Tip_Relift_Down"}};
  for (const auto& [from, part] : steps)
    if (since >= from) ui::tween(object(), part).play(true);
  if (since >= 8 && !on) UI_loading::on = on = true;
}
