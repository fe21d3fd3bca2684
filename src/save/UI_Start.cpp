#include "save/UI_Start.h"

#include "core/Game.h"
#include "core/Locations.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "save/Game_Save.h"
#include "save/StoredSettings.h"
#include "save/UI_loading.h"

namespace {

constexpr float kPreloadAfter = 3, kFadeSeconds = 5;

// Where the player will find himself; empty in a dream.
std::string firstArea() {
  if (secure().getInt("Town_Save_Lado") == 0) return "Scene_Start";
  const std::string_view body = locationNameOf(plain().getInt("User_Num"));
  return body.empty() ? "" : Location::stored(body, Location::home()).area;
}

}  // namespace

COMPONENT(UI_Start);

void UI_Start::Show_Tip(const std::string& text) {
  Panel_Tip_on = true;
  Tip = text;
}

void UI_Start::started() {
  ui::label(object(), "label_Version").text =
      join("版本：", platform::version(), "\n玩家交流群：", setting<std::string>("communityGroup"));
  for (const char* permission : {"android.permission.INTERNET", "android.permission.ACCESS_NETWORK_STATE",
                                 "android.permission.ACCESS_WIFI_STATE"})
    platform::requestPermission(permission);
  applyStoredVolumes();

  timeScale(1);
  Game::ActionStop = false;
  GameStart = IsCanRead = false;
  Panel_Read_on = Panel_Read_CopyBuffer_on = Panel_DeleteData_on = Panel_Tip_on = false;
  Read_SaveTip = UI_All::Color_Grey + "请点击搜索按钮";
  LoadResource_on = !GameStart_Can;
}

void UI_Start::lateFrame() {
  Font_Num = applyStoredFont();
  if (GameStart && !Game_Save::IsReading) handOver();
  if (LoadResource_on) {
    LoadResource_timer += frameTime();
    if (LoadResource_timer >= kPreloadAfter) LoadTagScene();
  }
  showPanels();
}

void UI_Start::handOver() {
  ui::tween(object(), "Sprite_Baidi").play(true);
  Start_timer += frameTime();
  if (Start_timer >= kFadeSeconds && !on) UI_loading::on = on = true;
}

void UI_Start::showPanels() {
  Object& screen = object();
  const bool named = !secure().getText("Name").empty();
  ui::show(screen, "Panel_Input_Name", !named);
  ui::show(screen, "Panel_Start", named);
  ui::label(screen, "LoadText").text = GameStart_Can ? "" : "等待场景加载中...";

  if (Game_Save::IsReading) Panel_Read_on = false;
  ui::show(screen, "Panel_Read", Panel_Read_on);
  if (Panel_Read_on) {
    ui::label(screen, "label_Read_Tip").text =
        join(UI_All::Color_Grey, "默认存档路径：", text::literal(Game_Save::JsonPath()));
    ui::label(screen, "label_Read_SaveTip").text = Read_SaveTip;
  }
  ui::show(screen, "Panel_Read_CopyBuffer", Panel_Read_CopyBuffer_on);
  if (Panel_Read_CopyBuffer_on) ui::write(screen, "label_Read_CopyBuffer_Tip", Game_Save::pastedStatus());
  ui::show(screen, "Panel_DeleteData", Panel_DeleteData_on);
  ui::show(screen, "Panel_Tip", Panel_Tip_on);
  ui::label(screen, "label_Tip").text = Tip;
}

// Asked in every frame until the area has been read.
void UI_Start::LoadTagScene() {
  const std::string path = areaPath(firstArea());
  if (hasTemplate(path) && !preload(path)) return;
  LoadResource_on = false;
  GameStart_Can = true;
}
