#include "party/Game_Hunter.h"

#include <algorithm>

#include "core/Game.h"
#include "hero/Player_1.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"

COMPONENT(Game_Hunter);

namespace {

struct TitleBonus {
  int Atk = 0, Def = 0;
  float Speed = 0;
  int HpMax = 0, HpUp = 0, MpMax = 0, MpUp = 0;
  float SkillCD = 0;
  int Crit = 0;

  void fields(Fields& f) {
    f("Atk", Atk), f("Def", Def), f("Speed", Speed), f("HpMax", HpMax), f("HpUp", HpUp);
    f("MpMax", MpMax), f("MpUp", MpUp), f("SkillCD", SkillCD), f("Crit", Crit);
  }
};

struct TitleBand {
  int upTo = 0;                                     // the highest good-evil value in it
  std::array<std::array<std::string, 5>, 3> names;  // by way of fighting, then by level

  void fields(Fields& f) { f("upTo", upTo), f("names", names); }
};

struct Rank {
  float above = 0;
  std::string name;

  void fields(Fields& f) { f("above", above), f("name", name); }
};

struct Titles {
  std::map<int, TitleBonus> bonuses;
  std::vector<TitleBand> bands;
  std::vector<Rank> ranks;

  void fields(Fields& f) { f("bonuses", bonuses), f("bands", bands), f("ranks", ranks); }
};

const Titles& titles() {
  static const auto table = readTable<Titles>("tables/hunter_titles");
  return table;
}

const DataCheck check("hunter titles", [](Problems&) { titles(); });

const std::string& rankOf(float ratio) {
  const std::vector<Rank>& ranks = titles().ranks;
  if (ratio >= ranks.front().above) return ranks.front().name;
  const auto found = std::ranges::find_if(ranks, [&](const Rank& rank) { return ratio > rank.above; });
  return (found == ranks.end() ? ranks.back() : *found).name;
}

const std::string& titleOf(int goodness, float shareOnFoot, int level) {
  const auto& bands = titles().bands;
  const auto band = std::ranges::find_if(bands, [&](const TitleBand& each) { return goodness <= each.upTo; });
  const int way = (shareOnFoot > 0.33f) + (shareOnFoot > 0.66f);
  return (band == bands.end() ? bands.back() : *band).names[way][clamp(level / 2 - 1, 0, 4)];
}

void wearTitle(int level, int goodness) {
  const int Title_ID = (goodness > 64 ? 200 : goodness < -64 ? 300 : 100) + level - 3;
  const bool hasTitle = level >= 4 && level <= Player_1::kTopLevel;
  const TitleBonus bonus = hasTitle ? titles().bonuses.at(Title_ID) : TitleBonus();
  Player_1::Title_Atk = bonus.Atk;
  Player_1::Title_Def = bonus.Def;
  Player_1::Title_Speed = bonus.Speed;
  Player_1::Title_HpMax = bonus.HpMax;
  Player_1::Title_HpUp = bonus.HpUp;
  Player_1::Title_MpMax = bonus.MpMax;
  Player_1::Title_MpUp = bonus.MpUp;
  Player_1::Title_SkillCD = bonus.SkillCD;
  Player_1::Title_Crit = bonus.Crit;
}

}  // namespace

int HunterSkill::level() const { return plain().getInt(key + "_Lv"); }

std::string HunterSkill::Tip() const {
  const int learnt = clamp(level(), 0, LvMax);
  const float shown = float(learnt) * factor * (std::holds_alternative<float*>(value) ? 100.f : 1.f);
  std::string tip = replaceAll(text, "<n>", join(std::lround(shown)));
  tip = replaceAll(tip, "<p>", join(learnt * 100));
  return replaceAll(tip, "<q>", join(learnt));
}

const std::vector<HunterSkill>& Game_Hunter::skills() {
  // clang-format off
  static const std::vector<HunterSkill> all = {
      {"Skill_TankCrit", &Skill_TankCrit, "精准射击", 3, 1, 5, "提高战车攻击暴击几率 <n>%"},
      {"Skill_TankCritValue", &Skill_TankCritValue, "精准射击-强化", 3, 1, 0.1f, "提高战车攻击的暴击伤害 <n>%"},
      {"Skill_TankSuperCrit", &Skill_TankSuperCrit, "致命射击【主炮】", 3, 2, 0.1f, "提高战车主炮攻击间不容发几率 <n>%"},
      {"Skill_TankMoveSpeed", &Skill_TankMoveSpeed, "引擎改良", 3, 2, 0.2f, "提高战车移动速度 <n>"},
      {"Skill_TankRotSpeed", &Skill_TankRotSpeed, "搜索目标", 3, 2, 30, "提高战车瞄准速度 <n>"},
      {"Skill_TankZhupaoCD", &Skill_TankZhupaoCD, "快速填装【主炮】", 3, 2, 0.1f, "减少战车主炮填装间隔 <n>%"},
      {"Skill_TankFupaoSpeedUp", &Skill_TankFupaoSpeedUp, "超频射击【副炮】", 3, 2, 0.1f, "减少战车副炮射击间隔 <n>%"},
      {"Skill_TankSeCD", &Skill_TankSeCD, "快速填装【S-E】", 3, 2, 0.1f, "减少战车S-E填装间隔 <n>%"},
      {"Skill_TankSpecialCD", &Skill_TankSpecialCD, "快速填装【特殊弹/辅助装置】", 3, 2, 0.1f,
       "减少战车特殊弹辅助装置填装间隔  <n>%"},
      {"Skill_HumanCrit", &Skill_HumanCrit, "精准射击", 3, 1, 5, "提高人物攻击暴击几率 <n>%"},
      {"Skill_HumanCritValue", &Skill_HumanCritValue, "精准射击-强化", 3, 1, 0.1f, "提高人物攻击的暴击伤害 <n>%"},
      {"Skill_HumanAtkValue", &Skill_HumanAtkValue, "武器精通", 3, 2, 30, "提高人物的基础攻击力 <n>"},
      {"Skill_HumanMpValue", &Skill_HumanMpValue, "气息调整", 3, 2, 20, "提高人物的气力值上限 <n>"},
      {"Skill_HumanMissValue", &Skill_HumanMissValue, "瞬时反应", 3, 2, 5, "提高人物的闪避几率 <n>%"},
      {"Skill_AssistPriceDown", &Skill_AssistPriceDown, "商会知识", 1, 10, 0.2f, "与商会进行交易时获得价格优惠 <n>%"},
      {"Skill_AssistItemsGetNum", &Skill_AssistItemsGetNum, "女神眷顾", 1, 10, 2, "提高特殊掉落<p>%，战利品获得上限 +<q>"},
      {"Skill_AssistSee", &Skill_AssistSee, "猎鹰之眼", 3, 2, 0.1f, "提高战斗视野范围 <n>%"},
      {"Skill_AssistArmoredReply", &Skill_AssistArmoredReply, "机械修理", 3, 1, 1, "非战斗时自动回复装甲 <n>/s"},
      {"Skill_AssistDebuffValue", &Skill_AssistDebuffValue, "破坏者", 3, 2, 0.2f, "提高对敌减益系状态的持续时间 <n>%"},
      {"Skill_AssistUseItemsCD", &Skill_AssistUseItemsCD, "巧手", 3, 2, 0.1f, "减少消耗品使用间隔 <n>%"},
  };
  // clang-format on
  return all;
}

void Game_Hunter::HunterGaE(int Value) {
  Player_1::Hunter_GaE = secure().getInt("Hunter_GaE") + Value;
  if (Value > 0) Game::note(join("善恶值 +", Value), 1);
  if (Value < 0) UI_fire::Tip(UI_fire::Color_Red, join("善恶值 -", -Value), Game::Player_Pos, 1);
  secure().setInt("Hunter_GaE", Player_1::Hunter_GaE);
}

void Game_Hunter::started() { ReTurn = true; }

void Game_Hunter::lateFrame() {
  if (!std::exchange(ReTurn, false)) return;
  readRecord();
  readSkills();
}

void Game_Hunter::readRecord() {
  Hunter_lv = clamp(secure().getInt("Hunter_Lv", 1), 1, Player_1::kTopLevel);
  Hunter_exp = secure().getInt("Hunter_exp");
  Hunter_expNext = Player_1::experienceToLeave(Hunter_lv);
  Hunter_GaE = secure().getInt("Hunter_GaE");

  const auto count = [](const char* key) { return float(secure().getInt(key)); };
  const float onFoot = count("Hunter_KillNum"), bosses = count("Kill_Boss_All");
  Hunter_kill = (onFoot + 100 * bosses) / ((bosses + count("GameOver_save") + float(Hunter_lv)) * 100 + onFoot);
  Hunter_power_name = onFoot < 1 ? "--" : rankOf(Hunter_kill);

  // It takes a thousand kills more on one side than on the other to be known for tank or boots.
  const float Hunter_power_temp = (onFoot + 1000) / (onFoot + count("Kill_Num") + 2000);
  Hunter_name = titleOf(Hunter_GaE, Hunter_power_temp, Hunter_lv);
  wearTitle(Hunter_lv, Hunter_GaE);
}

void Game_Hunter::readSkills() {
  std::int64_t Skill_PointsMax = 0;
  for (const HunterSkill& skill : skills()) {
    Skill_PointsMax += std::int64_t(skill.level()) * skill.SpNeed;
    const float effect = float(clamp(skill.level(), 0, skill.LvMax)) * skill.factor;
    std::visit([&]<class T>(T* value) { *value = T(effect); }, skill.value);
  }

  const int earned = Hunter_lv * Player_1::kPointsPerLevel;
  const bool addsUp = Skill_PointsMax <= earned && plain().getInt("Skill_Points", earned) + Skill_PointsMax == earned;
  if (!std::exchange(ReSkill, false) && addsUp) return;

  plain().setInt("Skill_Points", earned);
  for (const HunterSkill& skill : skills()) plain().setInt(skill.key + "_Lv", 0);
  plain().setInt("Skill_AssistBuffValue_Lv", 0);
  UI_All::Tip(UI_All::Color_White + "技能已重置");
  readSkills();
  Game::Game_AllReTurn();  // tank and hunter have built on the old values
}
