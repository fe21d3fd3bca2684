#include "menus/counters/UI_2Jqv_Hunter.h"

#include <algorithm>

#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "dialogue/FeederTask_all.h"
#include "engine/draw/art.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Notices.h"

COMPONENT(UI_2Jqv_Hunter);

struct Bounty {
  std::string id, portrait, name, tip;
  int gold = 0;
  int afterQuest = 0;  // it is not posted before this side quest is done

  void fields(Fields& f) {
    f.required("id", id);
    f.required("portrait", portrait);
    f.required("name", name);
    f.required("gold", gold);
    f.required("tip", tip);
    f("afterQuest", afterQuest);
  }

  std::string key(const char* property) const { return join("Boss_", id, "_", property); }
  std::string poster() const { return "wanted_" + id; }
  bool isKilled() const { return plain().getInt(key("Kill")) == 1; }
  bool isClaimed() const { return plain().getInt(key("WantedSave")) != 0; }
  bool canBeClaimed() const { return isKilled() && !isClaimed(); }
};

namespace {

constexpr int kQuestDone = 9999;
constexpr float kNoRecord = 1e9f;

const std::vector<Bounty>& bounties() {
  static const auto table = readTable<std::vector<Bounty>>("tables/bounties");
  return table;
}

const DataCheck check("bounties", [](Problems& problems) {
  for (const Bounty& boss : bounties()) {
    Art::require(problems, boss.poster());
    problems.require(Game_EventTimer::named(boss.key("Timer")), boss.id + " has no timer");
  }
});

const Bounty& bountyOn(const std::string& id) { return *std::ranges::find(bounties(), id, &Bounty::id); }
const Bounty& chosen() { return bountyOn(UI_2Jqv_Hunter::Wanted_Id); }

std::string bestTime(float seconds) {
  return seconds <= 0 ? "瞬间击杀" : seconds < kNoRecord ? clockText(toInt(seconds), 2) : kNoClock;
}

// The saucer was hunted together with Bartley if it is claimed at this step of his quest.
void claim(const Bounty& boss) {
  const std::string quest = FeederTask_all::sideKey(19);
  const bool shared = boss.id == "Ufo" && plain().getInt(quest) == 5;
  const int gold = shared ? boss.gold / 2 : boss.gold;
  if (secure().getInt("Gold") > kMostCount - gold) return notice::refuse("金币已经拿不下了");

  UI_fire::Say_inTeam_on = true;
  UI_All::Tip(join("感谢 ", text::literal(Game::Player_Name), shared ? "和巴特莱" : "", " 为世界作出的贡献\n获得 ",
                   gold, "金币"));
  Game::GetGold(gold);
  plain().setInt(boss.key("WantedSave"), 1);
  if (shared) plain().setInt(quest, kQuestDone);
}

class UI_2Jqv_Hunter_button : public Component {
 public:
  std::string Wanted_Id;  // none on the claim button

  void lateFrame() override { object().get<ui::Button>().selected = Wanted_Id == UI_2Jqv_Hunter::Wanted_Id; }

  void pressed() override {
    if (!Wanted_Id.empty())
      UI_2Jqv_Hunter::Wanted_Id = Wanted_Id;
    else if (chosen().canBeClaimed())
      claim(chosen());
    UI_2Jqv_Hunter::ReTurn = true;
  }
};
COMPONENT(UI_2Jqv_Hunter_button);

}  // namespace

// The board is pinned up once: those at large first, then those crossed out.
void UI_2Jqv_Hunter::created() {
  std::vector<Bounty> posted = bounties();
  std::erase_if(posted, [](const Bounty& boss) {
    return boss.afterQuest != 0 && plain().getInt(FeederTask_all::sideKey(boss.afterQuest)) < kQuestDone;
  });
  std::ranges::stable_sort(posted, {}, &Bounty::isKilled);

  const std::vector<Object*> entries = ui::rows(ui::part(object(), "Board"), *button_WantedSelect, posted.size());
  for (std::size_t i = 0; i < entries.size(); ++i) {
    const Bounty& boss = posted[i];
    entries[i]->name = boss.id;
    entries[i]->get<UI_2Jqv_Hunter_button>().Wanted_Id = boss.id;
    ui::image(*entries[i], "icon").art = ui::artOr(boss.portrait, boss.poster());
    ui::show(*entries[i], "Finish_tip", boss.isKilled());
  }
  Wanted_Id = posted.front().id;
  ui::write(object(), "label_WantedList_Tip", join("通缉中 ", posted.size()));
}

void UI_2Jqv_Hunter::lateFrame() {
  if (std::exchange(ReTurn, false)) refresh();
}

void UI_2Jqv_Hunter::refresh() {
  int due = 0;
  for (Object* entry : ui::part(object(), "Board").children()) {
    const bool pays = bountyOn(entry->name).canBeClaimed();
    ui::show(*entry, "Due", pays);
    due += pays;
  }
  ui::write(object(), "Unclaimed", due > 0 ? join("可领奖 ", due) : "");
  showPoster(chosen());
  showRecords(chosen());
}

void UI_2Jqv_Hunter::showPoster(const Bounty& boss) {
  ui::image(object(), "icon_Wanted").art = boss.poster();
  ui::write(object(), "label_name", boss.name);
  ui::write(object(), "label_wanted",
            boss.isKilled() ? "已击破" : join(boss.gold / 1000, ",", padded(boss.gold % 1000, 3), "G"));
  ui::show(object(), "Crossed", boss.isKilled());
}

void UI_2Jqv_Hunter::showRecords(const Bounty& boss) {
  std::string tip = "情报：" + boss.tip;
  if (boss.isKilled() && boss.isClaimed()) {
    const int away = *Game_EventTimer::named(boss.key("Timer"));
    tip += join("\n[", away > 0 ? "重生时间: " + clockText(away, 2) : "赏金首已出现", "]");
  }
  ui::write(object(), "label_Tip", tip);

  const float best = plain().getFloat(boss.key("KillTimerBest"), kNoRecord);
  const float last = plain().getFloat(boss.key("KillTimerNow"), kNoRecord);
  ui::show(object(), "Records", boss.isKilled());
  ui::write(object(), "label_timerBest", "最高纪录 " + bestTime(best));
  ui::write(object(), "label_timerNow", "击杀时间 " + (last != kNoRecord ? clockText(toInt(last), 2) : kNoClock));
  ui::show(object(), "Button_Reward_obj", boss.canBeClaimed());
}
