#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/adverts.h"
#include "engine/engine.h"

// Shows a rewarded advert when the player asks for one and the quota allows: twenty to a window, 30 s apart.
class InitializeAds : public adverts::Listener {
 public:
  static inline const std::array<std::string, 5> PlacementId = {"rewardedVideo", "Rewarded_Android_Bidding",
                                                                "Rewarded_Android_Bidding2", "Android_Rewarded",
                                                                "Android_Rewarded2"};
  static inline std::string myPlacementId = "rewardedVideo";  // the one in use
  static inline int PlacementId_num = 0;
  static inline bool on = false;                                   // request: show one
  static inline bool IsInitialize = false;                         // the service has answered
  static inline bool IsReady = false;                              // the placement counts as loaded
  static inline bool Check_on = false;                             // a readiness check is pending
  static inline std::int64_t SaveTimer_all = 0, NowTimer_all = 0;  // the last view and now, in calendar seconds
  static inline int TimeValue = 0;                                 // s since the last view, at most 30

  static void GetTime(bool Save);  // Save: a view has just been completed
  static void CheckReady();        // moves on to the next placement unless this one is ready

  void ShowRewardedVideo();
  void LoadRewardedAd();
  void ShowRewardedAd();

  Ref<Object> Clip_obj;  // template of the screen that shows the clip

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void advertsInitialised(bool success) override { IsInitialize = success; }
  void advertLoaded(const std::string& placement, bool success) override;
  void advertStarted(const std::string& placement) override;
  void advertEnded(const std::string& placement, bool completed) override;

 private:
  void serveRequest();

  std::string gameId;
  int AutoCheck = 5;         // s of open menu until the service is asked again
  int AutoCheck_Second = 0;  // the second last seen on the device's clock
};

// The screen of the house clip: a few cards of advice, a countdown and a way out. It goes when the clip ends.
class AdvertClip : public Component {
 public:
  void started() override;
  void frame() override;
};
