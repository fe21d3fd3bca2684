// The settings page: play time and whereabouts, the switches, and the ways to the game's community.
#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Locations.h"
#include "dialogue/FeederTask_all.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "hud/buttons/UI_button_ads.h"
#include "items/Notices.h"
#include "menus/UI_2Jqv.h"
#include "menus/VehicleView.h"
#include "menus/popups/UI_3Jqv_Mima.h"
#include "save/StoredSettings.h"
#include "vehicles/Vehicle.h"

namespace {

// These are references to UI_All's colour codes, not copies, so UI_All's strings must outlive
// their use here.
const std::string& White = UI_All::Color_White;
const std::string& Yellow = UI_All::Color_Yellow;
const std::string& Blue = UI_All::Color_Blue;
const std::string& Grey = UI_All::Color_Grey;

// Where things are.

std::string coordinates(Vec2 cell, Vec2 place) {
  constexpr float kCellSize = 50;
  // A cell without coordinates counts as the origin, so that the marker value isn't multiplied
  // into a false position. Otherwise cell and place are added up and scaled down: cell 3 with
  // place 12 gives (150 + 12) * 0.1, shown as 16.2.
  const Vec2 shown = ((cell.x == Game::kNoCoordinates ? Vec2{} : cell * kCellSize) + place) * 0.1f;
  return join(Grey, "  [", withDecimals(shown.x, 1), ":", withDecimals(shown.y, 1), "]");
}

// Reads one parking record from the plain store. The area "回收中" is returned bare, since a vehicle
// in that state has no position worth showing; an area with no stored name becomes "-" and still
// gets coordinates.
std::string parkedAt(const Parking& spot) {
  const std::string area = plain().getText(spot.key("mapName"), "-");
  if (area == "回收中") return area;
  const Vec2 cell{plain().getFloat(spot.key("Coordinates_X")), plain().getFloat(spot.key("Coordinates_Y"))};
  return area + coordinates(cell, {plain().getFloat(spot.key("x")), plain().getFloat(spot.key("y"))});
}

std::string vehicleLine(const std::string& name, const std::string& where) {
  return join(White, "·", text::literal(name), "位置：", Yellow, where, "\n");
}

// Builds the text afresh on each call: time, date and the player's place, then a line for each
// vehicle parked elsewhere. The vehicle being driven is left out where User_Num tells it, because
// the first lines already give its position.
std::string whereabouts() {
  // Indoors the map cell is dropped, so the coordinates shown come from the position within the
  // room alone.
  const Vec2 cell = Game::InSide_on ? Vec2{} : Vec2{Game::Coordinates_X, Game::Coordinates_Y};
  std::string lines =
      join(White, "游戏时间：", Yellow, clockText(Game_EventTimer::Game_timer), "\n", Game::Game_date, "\n", White,
           "·当前地图：", Yellow, UI_fire::Town_name, coordinates(cell, Game::Player_Pos), "\n");
  if (Game::User_Num != kOwnTank) {
    const std::string name = secure().getText("RwTankName");
    lines += vehicleLine(name.empty() ? "战车" : name, parkedAt(Parking("Tank")));
  }
  // The number is also the index into Player_RentTank_all_Tag, and 0 stands for no rental, which
  // is why it is tested before the lookup.
  const int rented = storedTemplateID("User_RentTankID", Game::Player_RentTank_all_Tag);
  if (rented != 0 && Game::User_Num != kRentedTank)
    lines += vehicleLine(Game::Player_RentTank_all_Tag[rented]->get<Vehicle>().Name, parkedAt(Parking("RentTank")));
  // Ship slots count from 1. A ship on its way home gets a fixed text in place of its parking
  // record.
  for (int id = 1; id < Game::kShipSlots; ++id) {
    if (!isShipAway(id)) continue;
    lines += vehicleLine(secure().getText(join("Ship", id, "_Name")),
                         isShipSailingHome(id) ? "自动返航中" : parkedAt(Parking::ofShip(id)));
  }
  return lines;
}

// What the buttons do, by their numbers.

// Two buttons share the place of a switch: the one that would change it is shown.
struct Choice {
  const char* key;
  int* mirror;  // the static that the game reads, if there is one
  int value;

  // The mirror wins over the stored setting, so choose() has to write both. Button 5 holds while
  // KeyCode_Num is 1: the page then hides it and shows button 6. A value that neither button of a
  // pair has leaves both visible.
  bool holds() const { return (mirror ? *mirror : plain().getInt(key)) == value; }
};

// Keyed by button number. The numbers here, in kLinks and in kDeeds must not overlap, because
// pressed() looks in all three tables and would carry out every match.
const std::map<int, Choice> kChoices = {
    {5, {"KeyCode_Num", &Game::KeyCode_Num, 1}},
    {6, {"KeyCode_Num", &Game::KeyCode_Num, 0}},
    {9, {"ZhenDong_Open", &UI_fire::ZhenDong_Open, 0}},
    {10, {"ZhenDong_Open", &UI_fire::ZhenDong_Open, 1}},
    {13, {"Font_Num", &UI_All::Font_Num, 0}},
    {14, {"Font_Num", &UI_All::Font_Num, 1}},
    {41, {"KeyCode_8Dir", &Game::KeyCode_8Dir, 0}},
    {42, {"KeyCode_8Dir", &Game::KeyCode_8Dir, 1}},
    {44, {"PostProcessing_on", nullptr, 1}},
    {45, {"PostProcessing_on", nullptr, 0}},
};

struct Link {
  const char* tip;
  const char* address;  // the name of its setting
};

const std::map<int, Link> kLinks = {
    {1, {"社区频道", "communityChannel"}},
    {2, {"网盘下载", "cloudDownload"}},
    {11, {"视频-开发日志", "videoChannel"}},
    {23, {"短视频-开发日志", "shortVideoChannel"}},
    {35, {"维基百科", "wiki"}},
    {36, {"桌面商店", "desktopStore"}},
    {37, {"手机商店", "phoneStore"}},
    {38, {"下载站", "downloadSite"}},
    {39, {"玩家论坛", "forum"}},
};

// Shows the tip first and the grey notice after it if openLink() reports failure. The address is
// the name of a setting, not the address itself.
void follow(const std::string& tip, const char* address) {
  UI_All::Tip(tip);
  if (!openLink(address)) UI_All::Tip(Grey + kNoAddress);
}

void joinGroup() { follow("官方玩家交流群:" + setting<std::string>("communityGroup"), "communityGroupAddress"); }

// Steps 0, 1, 2, 3, 4 and back to 0; a stored value outside that range also goes to 0. The mode is
// saved before ScreenTab(), which gets no argument to tell it the new mode.
void nextScreenMode() {
  const int mode = plain().getInt(kScreenModeKey, kFirstScreenMode);
  plain().setInt(kScreenModeKey, mode >= 0 && mode <= 3 ? mode + 1 : 0);
  Game::ScreenTab();
}

void nextHealthBarMode() {
  // A reference, so the assignment below changes the game's static directly; the store is then
  // brought into line. Modes run 0 to 3, and 3 or an invalid value leads to 0.
  int& mode = UI_fire::Tip_TagHp_on;
  mode = mode >= 0 && mode <= 2 ? mode + 1 : 0;
  plain().setInt("Tip_TagHp_on", mode);
}

void resetPosition() {
  // A stored 0 under MainKey forbids the reset, and the player gets only the refusal.
  if (plain().getInt(FeederTask_all::MainKey) == 0) return UI_All::Tip(Grey + "这里可不能重置位置……");
  UI_All::Tip(Grey + "又卡图了吗……");
  Game::RePos();
}

void quit() {
  notice::warn("退出游戏");
  platform::quit();
}

// The entries are plain function pointers, so a deed can't capture anything and has to work on
// statics.
const std::map<int, void (*)()> kDeeds = {
    {4, [] { UI_All::OpenOrClose_UI(UI_All::SaveData, true); }},
    {7, [] { UI_All::OpenOrClose_UI(UI_All::Volume, true); }},
    {12, joinGroup},
    {22, [] { UI_button_ads::on = true; }},
    {24, nextScreenMode},
    {25, [] { UI_3Jqv_Mima::on = true; }},
    {26, [] { UI_All::Tip("作者留言板"); }},
    {27, quit},
    {34, resetPosition},
    {40, [] { UI_All::OpenOrClose_UI(UI_All::Contribution, true); }},
    {43, nextHealthBarMode},
};

// The 8-direction setting matters only for the keyboard scheme, so it is looked at last.
const char* schemeName() {
  if (Game::KeyCode_Num != kKeyboard) return Game::KeyCode_Num == kJoystick ? "摇杆移动" : "点击移动";
  return Game::KeyCode_8Dir == 0 ? "鼠键8方向+手柄控制" : "鼠键自动方向+手柄控制";
}

const char* healthBarModeName() {
  // The order must match the numbers that nextHealthBarMode() steps through: 2 reads "仅敌方". An
  // out-of-range mode such as 7 reads as "关闭" rather than indexing past the array.
  constexpr const char* kNames[] = {"关闭", "仅己方", "仅敌方", "全部"};
  const int mode = UI_fire::Tip_TagHp_on;
  return kNames[mode >= 0 && mode < std::ssize(kNames) ? mode : 0];
}

// One component plays two parts. With Num 0 it is the page, which writes the texts and decides
// which buttons are visible; with another number it is a button, which skips the drawing and only
// reacts to presses.
class UI_2Jqv_AboutApp : public Component {
 public:
  int Num = 0;  // 0 on the page itself, otherwise the number of a button

  void fields(Fields& f) override { f("Num", Num); }

  // Checks link buttons only. An empty address passes, since follow() has a message for a link
  // that can't be opened.
  void validate(Problems& problems) override {
    if (!kLinks.contains(Num)) return;
    const auto address = setting<std::string>(kLinks.at(Num).address);
    problems.require(address.empty() || address.starts_with("http"), "its address is no web page");
  }

  // These two texts are written once, unlike those of lateFrame(), which can change while the page
  // is open.
  void started() override {
    if (Num != 0) return;
    ui::write(object(), "label_text3", Blue + setting<std::string>("noteToPlayers"));
    ui::write(object(), "label_textVersion", join(Grey, "[ ", platform::version(), " ]"));
  }

  void lateFrame() override {
    if (Num != 0) return;
    ui::write(object(), "label_text1", whereabouts());
    ui::write(object(), "label_text2",
              join(White, "操作模式：", Blue, schemeName(), White, "\n当前视频积分：", Blue,
                   secure().getInt("Ad_videoScore")));
    ui::write(object(), "HealthBars/Value", healthBarModeName());
    ui::write(object(), "button_SetIsFullScreen_obj/Value", screenModeName());

    // The first three parts belong to the keyboard scheme and "Scheme" to the others, so the two
    // sets are never shown together.
    const bool keys = Game::KeyCode_Num == kKeyboard;
    for (const char* forKeys : {"Steering", "button_SetKeyCode_obj", "button_SetIsFullScreen_obj"})
      ui::show(object(), forKeys, keys);
    ui::show(object(), "Scheme", !keys);
    // The page, not the button, switches visibility: a hidden button could not be relied on to
    // bring itself back. This needs eachBelow to reach inactive buttons too.
    ui::part(object(), "ButtonSet_Grid_obj").eachBelow<UI_2Jqv_AboutApp>([](UI_2Jqv_AboutApp& button) {
      if (kChoices.contains(button.Num)) button.object().activate(!kChoices.at(button.Num).holds());
    });
  }

  void pressed() override {
    if (kChoices.contains(Num)) choose(kChoices.at(Num));
    if (kLinks.contains(Num)) follow(kLinks.at(Num).tip, kLinks.at(Num).address);
    if (kDeeds.contains(Num)) kDeeds.at(Num)();
  }

 private:
  // Sets the static first, then the store, and asks for the redraw last, so that whatever redraws
  // finds both already changed.
  static void choose(const Choice& choice) {
    if (choice.mirror) *choice.mirror = choice.value;
    plain().setInt(choice.key, choice.value);
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_2Jqv_AboutApp);

// Page 20 has no name in UI_2Jqv::Page; it is opened by its number.
const JoinPage noticePage(20, "公告", "Panel_Notice");

// A button of the notice. Whichever it is, it closes the page.
class UI_2Jqv_Notice : public Component {
 public:
  int Num = 0;

  void fields(Fields& f) override { f("Num", Num); }

  // The addresses are the same settings that kLinks uses. A number without a test, such as 2, just
  // closes the frame. The redraw is requested after `on` is cleared, so it finds the frame closed.
  void pressed() override {
    if (Num == 1) follow("攻略评论", "downloadSite");
    if (Num == 3) follow("视频-开发日志", "videoChannel");
    if (Num == 4) follow("短视频-开发日志", "shortVideoChannel");
    if (Num == 5) joinGroup();
    UI_2Jqv::on = false;
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_2Jqv_Notice);

}  // namespace
