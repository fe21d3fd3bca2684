// The betting machine: the tournament as a board on which the player picks winners, and the prize of his last bets.
#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "engine/ui/ui.h"
#include "events/Map_MonaPort_Colosseum.h"
#include "hud/Popups.h"
#include "hud/UI_All.h"

namespace {

using Colosseum = Map_MonaPort_Colosseum;

const std::string &White = UI_All::Color_White, &Grey = UI_All::Color_Grey, &Red = UI_All::Color_Red,
                  &Blue = UI_All::Color_Blue, &Yellowish = UI_All::Color_Yellowish;

constexpr int kPlaces = 16;  // on which one can bet

int waitingPrize() { return secure().getInt(Colosseum::kPrize); }

Stakes::Side sideOf(int place) {
  return Bracket::match(Bracket::matchAt(place)).red == place ? Stakes::Red : Stakes::Blue;
}

std::string matchLine(const Colosseum& arena) {
  if (arena.Colosseum_VS_TeamID == 0)
    return join("[ ", clockText(Game_EventTimer::Save_MonaPortColosseum_timer), " ]\n即将开启新的赛事");
  const bool waits = arena.Wait_timer > 0;
  return join(Red, arena.redLetter(), "组", White, " 对战 ", Blue, arena.blueLetter(), "组\n", White, "[ ",
              stopwatchText(waits ? arena.Wait_timer : arena.Fight_timer), waits ? " ]  后即将开始" : " ] 正在进行中");
}

std::string betLine(const Colosseum& arena) {
  if (const int prize = waitingPrize(); prize > 0)
    return join(Yellowish, "获得奖金", prize, "金币\n", UI_All::Color_Orange, "请尽快领取");
  if (arena.Colosseum_VS_TeamID == 0) return Grey + "当前没有赛事，无法押注";

  const Stakes& chosen = arena.Colosseum_StakeList_Temp;
  const std::string hope = chosen.isEmpty() ? "" : join(Grey, "（预计可获得", chosen.prize(), "金币）");
  if (!arena.Colosseum_StakeList.isEmpty())
    return join(UI_All::Color_Orange, "已押", chosen.count(), "注", hope, "\n", UI_All::Color_Green, "待结算赛果");
  return join(Blue, "选择", chosen.count(), "/", Bracket::kMatches + 1 - arena.Colosseum_VS_TeamID, "注", hope, "\n",
              Yellowish, "需支付", chosen.cost(), "金币");
}

std::string namesOf(const Colosseum& arena, int place) {
  const bool isOn = arena.Colosseum_VS_TeamID != 0;
  const std::string& colour = isOn ? White : Grey;
  const Colosseum::Group& group = arena.groupAt(place);
  if (group.empty()) return !isOn ? colour + "-" : sideOf(place) == Stakes::Red ? Red + "预选红队" : Blue + "预选蓝队";
  const Colosseum::Squad &first = group.front(), &second = group.back();
  if (group.size() == 1) return join(colour, first.name(), " ", first.count);
  if (first.name() == second.name()) return join(colour, first.name(), " ", first.count + second.count);
  return join(colour, first.name(), " ", first.count, "\n", second.name(), " ", second.count);
}

void fillChoice(ui::Button& button, const Colosseum& arena, int place) {
  const int match = Bracket::matchAt(place);
  const bool isChosen = arena.Colosseum_StakeList_Temp[match] == sideOf(place);
  const bool isOpen = isChosen || (arena.Colosseum_StakeList.isEmpty() && arena.isOpenForBets(match));
  button.usable = isOpen && waitingPrize() < 1 && arena.Colosseum_VS_TeamID != 0;
  button.pictures = {!button.usable ? "UI_button_select_off"
                     : isChosen     ? "UI_button_select_on"
                                    : "UI_button_select_over"};
  ui::write(button.object(), "label_text", namesOf(arena, place));
  ui::write(button.object(), "label_TeamID", Bracket::letter(arena.bracket.groupAt(place)));
}

void fill(Object& panel) {
  const Colosseum* arena = Colosseum::present();
  if (!arena) return;
  ui::write(panel, "Match", matchLine(*arena));
  ui::write(panel, "Bet", betLine(*arena));
  for (int place = 1; place <= kPlaces; ++place) fillChoice(ui::button(panel, join("Choice", place)), *arena, place);
  for (int match = 1; match <= Bracket::kMatches; ++match) {
    const bool isDecided = arena->bracket.isDecided(match);
    ui::show(panel, join("Ready", match), match == arena->Colosseum_VS_TeamID);
    ui::show(panel, join("Red", match, "/Lit"), isDecided && arena->bracket.redWon(match));
    ui::show(panel, join("Blue", match, "/Lit"), isDecided && !arena->bracket.redWon(match));
  }

  ui::Button& bet = ui::button(panel, "BetAndCollect");
  const bool canCollect = waitingPrize() > 0;
  bet.usable = canCollect || (arena->Colosseum_VS_TeamID != 0 && arena->Colosseum_StakeList.isEmpty());
  bet.text = canCollect ? UI_All::Color_Yellow + "领取奖励" : (bet.usable ? White : Grey) + "押注";
}

// Choices that were not paid for are dropped, however the machine is left.
void dropChoices() {
  if (Colosseum* arena = Colosseum::present()) arena->Colosseum_StakeList_Temp = arena->Colosseum_StakeList;
}

const JoinPopup popup({.id = UI_All::Colosseum, .fill = fill, .forget = dropChoices});

void collect(int prize) {
  Game::GetGold(prize);
  UI_All::Tip(join(Yellowish, "获得 ", prize, "金币"));
  secure().setInt(Colosseum::kPrize, 0);
}

void bet(Colosseum& arena) {
  if (arena.Colosseum_VS_TeamID == 0) return UI_All::Tip("当前没有赛事，无法押注");
  if (!arena.Colosseum_StakeList.isEmpty()) return;
  Stakes& chosen = arena.Colosseum_StakeList_Temp;
  for (int match = 1; match <= Bracket::kMatches; ++match)
    if (!arena.isOpenForBets(match)) chosen[match] = Stakes::None;  // it has begun since
  if (chosen.isEmpty()) return UI_All::Tip("未选择押注");
  if (const int missing = chosen.cost() - secure().getInt("Gold"); missing > 0)
    return UI_All::Tip(join("条件不足\n缺少 ", missing, "金币"));
  Game::GetGold(-chosen.cost());
  arena.Colosseum_StakeList = chosen;
  UI_All::Tip("押注成功");
}

class UI_Scene_Colosseum_button : public Component {
 public:
  static constexpr int kBetAndCollect = 1001;
  int Num = 0;  // or the place on the board that it stands for

  void fields(Fields& f) override { f("Num", Num); }

  void pressed() override {
    Colosseum* arena = Colosseum::present();
    if (!arena) return;
    if (Num != kBetAndCollect)
      choose(*arena);
    else if (const int prize = waitingPrize(); prize > 0)
      collect(prize);
    else
      bet(*arena);
    Game::Game_AllReTurn();
  }

 private:
  // A second press takes the choice back.
  void choose(Colosseum& arena) const {
    if (!arena.Colosseum_StakeList.isEmpty() || arena.Colosseum_VS_TeamID == 0) return;
    Stakes::Side& chosen = arena.Colosseum_StakeList_Temp[Bracket::matchAt(Num)];
    chosen = chosen == sideOf(Num) ? Stakes::None : sideOf(Num);
  }
};
COMPONENT(UI_Scene_Colosseum_button);

}  // namespace
