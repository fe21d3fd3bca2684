#include "core/InitializeAds.h"

#include <algorithm>

#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "hud/buttons/UI_button_ads.h"
#include "menus/counters/UI_2Jqv_Hotel.h"

COMPONENT(InitializeAds);
COMPONENT(AdvertClip);

namespace {

constexpr int kSecondsApart = 30;

void tell(const char* text) {
  if (!UI_2Jqv_Hotel::Sleeping) UI_All::Tip(UI_All::Color_White + text);
}

// Every month has 31 days and every year 365: good enough to tell half a minute.
std::int64_t calendarSeconds(const platform::DateTime& time) {
  return time.year * 31'536'000ll + time.month * 2'678'400 + time.day * 86'400 + time.hour * 3'600 + time.minute * 60 +
         time.second;
}

}  // namespace

void InitializeAds::GetTime(bool Save) {
  NowTimer_all = calendarSeconds(platform::now());
  if (Save) SaveTimer_all = NowTimer_all;
  TimeValue = int(std::min<std::int64_t>(std::abs(SaveTimer_all - NowTimer_all), kSecondsApart));
}

void InitializeAds::CheckReady() {
  Check_on = true;
  if (IsInitialize && IsReady) return;
  PlacementId_num = (PlacementId_num + 1) % int(PlacementId.size());
  myPlacementId = PlacementId[PlacementId_num];
}

void InitializeAds::fields(Fields& f) { f("Clip_obj", Clip_obj); }

void InitializeAds::started() {
  gameId = setting<std::string>("advertGameId");
  adverts::initialise(gameId, *this);
}

void InitializeAds::frame() {
  if (std::exchange(on, false)) serveRequest();

  if (UI_fire::UI_open) {
    const int second = platform::now().second;
    if (std::exchange(AutoCheck_Second, second) != second && --AutoCheck <= 0) {
      adverts::initialise(gameId, *this);
      CheckReady();
      AutoCheck = 10;
    }
  }
  if (std::exchange(Check_on, false)) {
    LoadRewardedAd();
    IsReady = true;  // until the service says otherwise
  }
}

void InitializeAds::serveRequest() {
  tell("尝试播放广告视频");
  CheckReady();
  GetTime(false);
  if (Game_EventTimer::AdsWait_Finish < Game_EventTimer::kAdvertsInWindow && TimeValue >= kSecondsApart &&
      IsInitialize && IsReady)
    ShowRewardedVideo();
  else
    tell("没有广告资源T_T");
}

void InitializeAds::ShowRewardedVideo() {
  if (IsInitialize && IsReady)
    ShowRewardedAd();
  else
    LoadRewardedAd();
}

void InitializeAds::LoadRewardedAd() { adverts::load(myPlacementId, *this); }
void InitializeAds::ShowRewardedAd() { adverts::show(myPlacementId, *this); }

void InitializeAds::advertLoaded(const std::string& placement, bool success) {
  if (!success || placement == myPlacementId) IsReady = success;
}

void InitializeAds::advertStarted(const std::string& /*placement*/) { instantiate(*Clip_obj, {}); }

void InitializeAds::advertEnded(const std::string& placement, bool completed) {
  if (completed && placement == myPlacementId) {
    Game::Game_AdsGetReWard();
    Game_EventTimer::AdsWait_Finish += 1;
    GetTime(true);
  }
  on = Game::Stop = UI_button_ads::on = false;
}

void AdvertClip::started() { ui::onClick(object(), "Skip", adverts::skip); }

void AdvertClip::frame() {
  if (!adverts::isShowing()) return destroy(object());
  const float left = adverts::clipSecondsLeft();
  const float played = 1 - left / adverts::kClipSeconds;
  ui::label(object(), "Countdown").text = join(toInt(std::ceil(left)), " 秒后获得奖励");
  ui::bar(object(), "Progress").value = played;

  const std::vector<Object*>& cards = ui::part(object(), "Cards").children();
  const int count = int(cards.size());
  for (int card = 0; card < count; ++card) cards[card]->activate(card == clamp(toInt(played * count), 0, count - 1));
}
