#include "hud/buttons/UI_button_ads.h"

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/InitializeAds.h"
#include "engine/platform.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"

COMPONENT(UI_button_ads);

void UI_button_ads::fields(Fields& f) {
  f("Num", Num);
  f("Panel_3Jqv_Tip_ads", Panel_3Jqv_Tip_ads);
  f("Label_tip", Label_tip);
  f("label_tip2", label_tip2);
  f("label_text2", label_text2);
}

void UI_button_ads::lateFrame() {
  if (!UI_fire::UI_open) return;
  if (Num == kPopup) fillPopup();
  if (Num == kWatch) showReadiness();
}

void UI_button_ads::fillPopup() {
  Panel_3Jqv_Tip_ads->activate(on);
  if (!on) return;
  Label_tip->text = !platform::isOnline()   ? "[FF0000FF]【未连上任何网络】"
                    : platform::isMetered() ? "[FF0000FF]【当前使用移动网络，注意流量！】"
                                            : "[00FF37FF]【已连上Wi-Fi】";
  const int missing = Game_Items::GetReWard_temp_Tag - plain().getInt("GetReWard_temp");
  label_tip2->text = "观看打赏视频可以随机获得道具哦\n" +
                     (missing > 1 ? join("（还有", missing, "次将获得零件箱奖励）") : "（下次将获得零件箱奖励）");
}

void UI_button_ads::showReadiness() {
  constexpr int kQuota = 20, kInterval = 30, kQuotaWait = 900;
  InitializeAds::GetTime(false);
  auto& button = object().get<ui::Button>();
  std::string& status = label_text2->text;
  button.usable = false;
  if (!InitializeAds::IsInitialize || !InitializeAds::IsReady) {
    status = UI_All::Color_Red + "[没有广告资源]";
  } else if (Game_EventTimer::AdsWait_Finish >= kQuota) {
    status = join(UI_All::Color_Red, "[广告冷却中...", kQuotaWait - Game_EventTimer::Save_AdsWait_timer, "]");
  } else if (InitializeAds::TimeValue < kInterval) {
    status = join(UI_All::Color_Grey, "[ 间隔....", kInterval - InitializeAds::TimeValue, " ]");
  } else {
    status = UI_All::Color_Green + "[已加载广告资源]";
    button.usable = true;
  }
  button.text = (button.usable ? UI_All::Color_Yellow : UI_All::Color_Grey) + "观看视频";
}

void UI_button_ads::pressed() {
  InitializeAds::CheckReady();
  if (Num == kWatch) Game::Game_OpenADS(0);
  if (Num == kCancel || Num == kClose) on = false;
}
