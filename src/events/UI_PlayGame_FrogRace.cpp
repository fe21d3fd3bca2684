// The page of the frog race: the view of the track, a strip that shows who leads, a card for each lane, and the stake.
#include "core/Pacing.h"
#include "engine/ui/ui.h"
#include "events/PlayGame_FrogRace.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"

namespace {

using Race = PlayGame_FrogRace;

class UI_PlayGame_FrogRace : public Component {
 public:
  void started() override {
    const Vec2 topLeft = UI_fire::UI_Game_ViewPort_TopLeftTag->place();
    const Vec2 bottomRight = UI_fire::UI_Game_ViewPort_BottomRightTag->place();
    auto& view = ui::widget<ui::CameraView>(object(), "Track");
    view.camera = UI_fire::UI_Game_ViewPort_CameraTag;
    view.size = {bottomRight.x - topLeft.x, topLeft.y - bottomRight.y};
    view.object().localPlace((topLeft + bottomRight) / 2);
  }

  void lateFrame() override {
    if (!Race::isPageOpen()) return;
    for (int number = 1; number <= Race::kLanes; ++number) showLane(number);
    ui::write(object(), "label_WinningProbability", join("胜率 ", winRate(), "%"));
    ui::write(object(), "label_round", join("第 ", Race::Round, " 回合"));
    ui::write(object(), "label_GameCoin",
              join(Race::canPayStake() ? "[FFFFFF]" : "[FF0000]", secure().getInt(Race::kCoin), "[FFFFFF]/",
                   Race::GameCoin, " 游戏机硬币"));
  }

 private:
  static std::string winRate() {
    if (Race::Round_Max_FrogRace < 1) return "-";
    return withDecimals(clamp(float(Race::Win_Round_FrogRace) / float(Race::Round_Max_FrogRace) * 100, 0, 100), 0);
  }

  void showLane(int number) {
    constexpr float Scene_ToMove = 27.67f;
    const Race::Lane& lane = Race::lane(number);

    Object& card = ui::part(object(), join("Lane", number));
    ui::write(card, "label_name", join(number, "号：", lane.Apc_Name));
    ui::write(card, "label_tip", lane.Apc_Tip);
    ui::show(card, "Backed", Race::UseID == number);
    ui::image(card, "Frog").art = lane.on_temp == 0 ? "" : join("frog_", lane.on_temp, "_sit");

    Object& marker = ui::part(object(), join("Tip_", number));
    const float from = ui::part(object(), "Tip_start").localPlace().x,
                to = ui::part(object(), "Tip_end").localPlace().x;
    marker.localPlace({mix(from, to, (lane.Apc_Run + Race::kTrackEnd) / Scene_ToMove), marker.localPlace().y});
  }
};
COMPONENT(UI_PlayGame_FrogRace);

class UI_PlayGame_FrogRace_button : public Component {
 public:
  void fields(Fields& f) override { f("Num", Num); }

  void lateFrame() override {
    expire(on, on_timer, 0.3f);
    const Face face = Num == kStart ? startFace() : laneFace();
    auto& button = object().get<ui::Button>();
    button.text = face.text;
    button.usable = face.usable;
  }

  void pressed() override {
    if (std::exchange(on, true)) return;
    if (Race::Start_on) {
      if (Num == kStart && Race::Over_on && !Race::ReWard_on) Race::ReStart_on = true;
    } else if (Num != kStart) {
      Race::UseID = Num;
      Race::User_on = true;
    } else if (Race::User_on && Race::canPayStake()) {
      Game_Items::Get_Items(Race::kCoin, -Race::GameCoin, false);
      Race::Start_on = true;
    }
  }

 private:
  static constexpr int kStart = 0;

  struct Face {
    const char* text;
    bool usable = false;
  };

  static Face startFace() {
    if (Race::ReWard_on) return {"结算成绩"};
    if (Race::ReStart_on) return {"准备中"};
    if (Race::Start_on) return Race::Over_on ? Face{"继续", true} : Face{"游戏进行中"};
    if (!Race::User_on) return {"请押注"};
    return Race::canPayStake() ? Face{"开始游戏", true} : Face{"硬币不足"};
  }

  Face laneFace() const {
    if (Race::UseID == Num) return {"押注"};
    return Race::Start_on || on ? Face{"-"} : Face{"选择", true};
  }

  int Num = kStart;  // or the lane that it backs
  bool on = false;   // it has just been pressed
  float on_timer = 0;
};
COMPONENT(UI_PlayGame_FrogRace_button);

}  // namespace
