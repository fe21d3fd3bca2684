// What those get who watch the videos: the shop for advert points, and the supporters' achievements.
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "items/Notices.h"
#include "menus/counters/Stock.h"

namespace {

struct Prize {
  std::string ware;
  int count = 1;  // of an item
  int price = 0;  // in points
};

const std::map<int, Prize> kPrizes = {
    {4, {"Items_GameCoin", 100, 90}}, {7, {"Items_Goods", 100, 150}}, {8, {"Items_MemoryFragments", 30, 30}},
    {9, {"Zhupao5", 1, 300}},         {10, {"Zhupao12", 1, 600}},     {11, {"Zhupao14", 1, 300}},
    {12, {"Se12", 1, 300}},           {13, {"Cpu9", 1, 600}},         {14, {"Fupao15", 1, 600}},
    {15, {"Chassis15", 1, 600}},      {16, {"Power16", 1, 300}},      {17, {"Se18", 1, 600}},
};

// A tab, or the button in a prize's row.
class UI_3Jqv_ShopAds_button : public Component {
 public:
  bool IsTabButton = false;
  int TabNum = 0;
  int Num = 0;  // its prize

  void fields(Fields& f) override {
    f("IsTabButton", IsTabButton);
    f("TabNum", TabNum);
    f("Num", Num);
  }

  void started() override {
    if (!kPrizes.contains(Num)) return;
    const auto& [ware, count, price] = kPrizes.at(Num);
    Object& row = *object().parent();
    showWare(row, ware, join(UI_All::Color_Blue, price, " 积分"));
    ui::write(row, "label_name", join(UI_All::Color_Yellow, nameOfWare(ware), count > 1 ? join(" ", count, "个") : ""));
  }

  void lateFrame() override {
    object().get<ui::Button>().selected = IsTabButton && UI_All::Panel_3Jqv_ShopAds_TabNum == TabNum;
  }

  void pressed() override {
    if (IsTabButton) UI_All::Panel_3Jqv_ShopAds_TabNum = TabNum;
    if (!kPrizes.contains(Num)) return;
    const auto& [ware, count, price] = kPrizes.at(Num);
    if (secure().getInt("Ad_videoScore") < price) return notice::refuse("条件不足");
    if (handOver(ware, count)) Game_Items::SetAd_videoScore(-price);
  }
};
COMPONENT(UI_3Jqv_ShopAds_button);

struct Achievement {
  std::string caption, condition;
  const char* counter;  // a protected key
  int goal;
  Prize reward;
};

const std::map<int, Achievement> kAchievements = {
    {1, {"广告商", "观看打赏视频次数到达100", "Contribution_Ads_Value", 100, {"Items_Goods", 100}}},
    {3, {"蒸汽玩家", "在桌面版本，击杀任意1个BOSS怪物", "Contribution_Steam_on", 1, {"Fupao16"}}},
    {4, {"广告商2", "观看打赏视频次数到达200", "Contribution_Ads_Value", 200, {"Fupao5"}}},
    {5, {"广告商3", "观看打赏视频次数到达500", "Contribution_Ads_Value", 500, {"Fupao5"}}},
};

class UI_3Jqv_Contribution_button : public Component {
 public:
  int ID = 1;

  void fields(Fields& f) override { f("ID", ID); }
  void enabled() override { refresh(); }

  void pressed() override {
    const Achievement& deed = kAchievements.at(ID);
    if (is("Get")) {
      UI_All::Tip(join(UI_All::Color_Grey, "--- 已获得奖励 ---\n", deed.condition, "\n", Tip_ReWard()));
    } else if (!is("On")) {
      UI_All::Tip(join(UI_All::Color_Grey, deed.condition, UI_All::Color_Blue, "\n", Tip_ReWard()));
    } else if (handOver(deed.reward.ware, deed.reward.count)) {
      secure().setInt(key("Get"), 1);
      UI_All::Tip(UI_All::Color_Yellow + "感谢你的支持！");
    }
    refresh();
  }

 private:
  std::string key(const char* state) const { return join("Contribution_", state, "_", ID); }
  bool is(const char* state) const { return secure().getInt(key(state)) != 0; }

  std::string Tip_ReWard() const {
    const Prize& reward = kAchievements.at(ID).reward;
    return join("[奖励：", nameOfWare(reward.ware), reward.count > 1 ? join(" × ", reward.count) : "", "]");
  }

  // The mark of a waiting reward follows the unlocking by one refresh.
  void refresh() {
    const Achievement& deed = kAchievements.at(ID);
    ui::image(object(), "icon").art = is("Get") ? "qv_ui_achieve_button_on" : "qv_ui_achieve_button_off";
    ui::Label& caption = ui::label(object(), "label_text");
    caption.text = deed.caption;
    caption.colour = is("Get") ? Color{} : Color::rgb(0x8F8268);
    ui::show(object(), "Tip_obj", is("On") && !is("Get"));
    ui::write(object(), "Deed", deed.condition);
    ui::write(object(), "Reward", Tip_ReWard());
    if (secure().getInt(deed.counter) >= deed.goal) secure().setInt(key("On"), 1);
  }
};
COMPONENT(UI_3Jqv_Contribution_button);

}  // namespace
