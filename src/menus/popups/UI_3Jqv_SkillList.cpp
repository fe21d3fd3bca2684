/*
 * Shows the skills of one tab in a popup and carries out its buttons: learning, changing the tab,
 * opening the list and paying for a reset. The buttons change the shared statics or the saved
 * values and then call Game::Game_AllReTurn(). The list itself is redrawn only when ReTurn is set,
 * and lateFrame() clears that request as it reads it. While redrawing, fillRow() gives each row's
 * button the skill that a later press will learn.
 */
#include "menus/popups/UI_3Jqv_SkillList.h"

#include "core/Game.h"
#include "engine/ui/ui.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "items/Game_Items.h"
#include "party/Game_Hunter.h"

COMPONENT(UI_3Jqv_SkillList);

namespace {

constexpr const char* kTabs[] = {"Skill_Tank", "Skill_Human", "Skill_Assist"};  // how their skills' keys begin

int pointsEarned() { return Player_1::Hunter_Lv * Player_1::kPointsPerLevel; }

void learn(const HunterSkill& skill) {
  if (skill.level() >= skill.LvMax) return UI_All::Tip(UI_All::Color_Red + "技能已满级");
  if (Player_1::skillPoints() < skill.SpNeed) return UI_All::Tip(UI_All::Color_Red + "技能点不足");
  plain().setInt(skill.key + "_Lv", skill.level() + 1);
  // The result is held between 0 and the points that the hunter's level has earned. With 5 points
  // and a cost of 3, 2 are stored, provided at least 2 were earned.
  plain().setInt("Skill_Points", clamp(Player_1::skillPoints() - skill.SpNeed, 0, pointsEarned()));
}

void buyReset() {
  // A reset that is already pending is not charged a second time.
  if (Game_Hunter::ReSkill) return;
  UI_All::OpenOrClose_UI(UI_All::SkillReset, false);
  const std::string fragments = "Items_MemoryFragments";
  // The price is one fragment for each point earned, so it rises with the hunter's level, however
  // few points were spent.
  if (const int held = Game_Items::GetNum(fragments); held < pointsEarned()) {
    return UI_All::Tip(join(UI_All::Color_White, Game_Items::nameOf(fragments), "不足[", UI_All::Color_Red, held,
                            UI_All::Color_White, "/", pointsEarned(), "]"));
  }
  Game_Hunter::ReSkill = true;
  Game_Items::Get_Items(fragments, -pointsEarned(), false);
}

class UI_3Jqv_SkillList_button : public Component {
 public:
  enum Role { kRow = 0, kOpen = 10000, kAskReset = 10001, kReset = 99999 };  // 1 to 3 are the tabs

  int Num = kRow;
  const HunterSkill* skill = nullptr;  // of a row

  void fields(Fields& f) override { f("Num", Num); }

  void pressed() override {
    switch (Num) {
      case kRow: learn(*skill); break;
      case kOpen: UI_3Jqv_SkillList::on = true; break;
      case kAskReset: UI_All::OpenOrClose_UI(UI_All::SkillReset, true); break;
      case kReset: buyReset(); break;
      // A tab button's number is the tab itself, so 2 shows the second tab.
      default: UI_3Jqv_SkillList::TabNum = Num;
    }
    Game::Game_AllReTurn();
  }
};
COMPONENT(UI_3Jqv_SkillList_button);

void fillRow(Object& row, const HunterSkill& skill) {
  const bool mastered = skill.level() >= skill.LvMax;
  const bool learnable = !mastered && Player_1::skillPoints() >= skill.SpNeed;
  ui::image(row, "Icon").art = ui::artOr(skill.key, "Items_0");
  ui::write(row, "Name", join(UI_All::Color_Yellow, "Lv.", skill.level(), " ", skill.Name));
  ui::write(row, "Tip", UI_All::Color_Grey + skill.Tip());
  // The casts keep the fraction: level 2 of 5 fills the bar to 0.4.
  ui::bar(row, "Level").value = float(skill.level()) / float(skill.LvMax);

  Object& button = ui::part(row, "Choose");
  button.get<ui::Button>().usable = learnable;
  // This points at the entry of Game_Hunter::skills() itself, so the entries must stay in place
  // while the row can be pressed.
  button.get<UI_3Jqv_SkillList_button>().skill = &skill;
  ui::write(button, "Caption",
            (learnable ? UI_All::Color_White : UI_All::Color_Grey) + (mastered ? "已满级" : join(skill.SpNeed, " sp")));
}

}  // namespace

void UI_3Jqv_SkillList::started() {
  on = false;
  TabNum = 1;
}

void UI_3Jqv_SkillList::lateFrame() {
  // A change of `on` or TabNum becomes visible only with this request, since even opening and
  // closing the panel happens below it.
  if (!std::exchange(ReTurn, false)) return;
  Object& panel = object().at("Popup");
  panel.activate(on);
  if (!on) return;

  ui::write(panel, "Points", join(Player_1::skillPoints()));
  for (int tab = 1; tab <= 3; ++tab) {
    // The exchange yields the tab's earlier state. The list jumps to the top when the tab changes,
    // but keeps its place when a skill is learned.
    const bool wasChosen = std::exchange(ui::button(panel, join("Tab", tab)).selected, tab == TabNum);
    if (tab == TabNum && !wasChosen) ui::widget<ui::ScrollView>(panel, "List").toTop();
  }

  std::vector<const HunterSkill*> shown;
  for (const HunterSkill& skill : Game_Hunter::skills())
    if (skill.key.starts_with(kTabs[clamp(TabNum, 1, 3) - 1])) shown.push_back(&skill);
  const std::vector<Object*> rows = ui::rows(ui::part(panel, "List"), load("skill_row"), shown.size());
  for (std::size_t i = 0; i < rows.size(); ++i) fillRow(*rows[i], *shown[i]);
}
