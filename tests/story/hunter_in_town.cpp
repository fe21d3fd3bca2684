/*
 * Turns what the hunter has earned into a tank that can fight on, using only buttons and keys. A
 * visit opens his crates, takes him to town by fax or road, collects bounties, supplies and
 * improves the tank on the town's page, and then closes it to use the tank's own menu. Decisions
 * come from the stores and the live tank, while the changes are made by pressing what is on the
 * screen. A missing button is mostly passed over, so steps that must succeed look at the stores
 * afterwards and throw. Whatever opens the menu with Escape counts on no other menu being open.
 */
#include <algorithm>

#include "core/Locations.h"
#include "engine/ui/interface.h"
#include "engine/ui/ui.h"
#include "hero/Player_1.h"
#include "items/Game_Items.h"
#include "items/TankParts.h"
#include "menus/counters/Reform.h"
#include "party/Game_Hunter.h"
#include "story/hunter.h"

namespace {

// Parts, reforms and packs all leave at least this much, so the second repairAndSupply of a visit
// still has gold to spend.
constexpr int kKeptForShells = 300;  // gold

int gold() { return secure().getInt("Gold"); }

// The instance of this model in his store, the mounted one before a spare; empty if he has none.
std::string owned(const std::string& model) {
  // The first spare is kept until a mounted instance turns up, and a spare never displaces that
  // one. With a spare in slot 2 and the mounted one in slot 5, slot 5 is the answer.
  std::string found;
  for (int slot = 0; slot < 20; ++slot)
    if (const std::string part = parts::instanceKey(parts::kindOf(model), slot);
        parts::modelOf(part) == model && (found.empty() || parts::isMounted(part)))
      found = part;
  return found;
}

// The model to buy, the one to dismantle for it, the menu tab that lists both, and the button of
// the mounting place. A null mount means that no place has to be chosen.
struct Upgrade {
  const char *model, *replaces, *tab, *mount;
};
// In the order in which he would buy them.
constexpr Upgrade kUpgrades[] = {{"Power3", "Power1", "引擎", nullptr},
                                 {"Fupao3", "Fupao1", "副炮", "Mount1"},
                                 {"Zhupao3", "Zhupao1", "主炮", "Mount0"}};

}  // namespace

std::string Hunter::belongings() {
  const Player& own = *Player::own();
  std::string text = join("driving ", own.UseExp_Lv, ", health ", own.stats().Hp, "/", own.Hp_max, ", armour ",
                          own.stats().Sp, "/", own.Sp_max, ",");
  for (int slot = 0; slot < Vehicle::kSlots; ++slot)
    text += join(" ", own.Id_Weapon[slot], "+", own.Lv_Weapon[slot], " (", own.Bullet_Weapon[slot], ")");
  return text + join(" ", own.Id_Power, "+", own.Lv_Power, " ", own.Id_Chassis, "+", own.Lv_Chassis, ", packs ",
                     Game_Items::GetNum("Items_hp1"), " and ", Game_Items::GetNum(armourPack()), ", gold ", gold());
}

// Counting, buying and key binding all ask here, so they change size together at stage 26. From
// then on, any Items_Armoredbag2 left over no longer count as packs.
const char* Hunter::armourPack() { return stage() < 26 ? "Items_Armoredbag2" : "Items_Armoredbag3"; }

// All limits are strict: 46 shells and 4 Items_hp1 are the least that will do, and from stage 28
// also 2 armour packs. repairAndSupply and buyPacks aim higher than this, so a visit with enough
// gold satisfies it.
bool Hunter::isReady() const {
  return stats().Sp > stats().Sp_max / 2 && tank().Bullet_Weapon[kMainGun] > 45 &&
         Game_Items::GetNum("Items_hp1") > 3 && (stage() < 28 || Game_Items::GetNum(armourPack()) > 1);
}

bool Hunter::hasPacks() const { return Game_Items::GetNum(armourPack()) > 2; }

// ---- buttons ----

bool Hunter::tryPress(const std::string& button) {
  // True means only that the button was there and has been pressed, not that it had any effect.
  // The wait gives the page time to change before the next button is looked for.
  if (!ui::findButton(button)) return false;
  press(button);
  wait(0.5f);
  return true;
}

// Where every row has a button of that name: the one beside this text.
bool Hunter::pressInRow(const std::string& text, const std::string& button) {
  Object* found = nullptr;
  for (Object* root : rootObjects())
    root->eachBelow<ui::Label>([&](ui::Label& label) {
      // Only the end of the label has to match, so text in front of the name does no harm. If
      // several rows match, the last one found wins.
      if (label.isRunning() && label.text.ends_with(text) && label.object().parent()->child(button))
        found = label.object().parent()->child(button);
    });
  if (!found) return false;
  // findButton searches by name, which all rows share, so this button bears a name of its own for
  // the lookup. It gets the old one back before the tap, because frames run from there on.
  const std::string name = std::exchange(found->name, "the one");
  const std::optional<Vec2> place = ui::findButton(found->name);
  found->name = name;
  if (place) play(join("tap ", place->x, " ", place->y));
  wait(0.5f);
  return place.has_value();
}

void Hunter::dismissTips() {
  while (read()) {
  }
}

void Hunter::closeMenus() {
  // Tips are read before every look at UI_open, so that Escape meets the menu and not a tip lying
  // over it.
  for (dismissTips(); UI_fire::UI_open; dismissTips()) {
    key("Escape");
    wait(0.5f);
  }
}

// ---- the town's page ----

void Hunter::visit(const std::string& town) {
  isHomebound = true;
  if (habits.opensCrates) openCrates();
  // The fax is tried first. When it is not to be had, or has not brought him there, he drives.
  if (Game::TagScene_ID != town && !fax(town)) goTo(town);
  mountTheBest();
  passGate(town, true);
  isHomebound = false;
  wait(2);
  dismissTips();
  // Bounties come first because they bring gold, and supplies come before parts and reforms so
  // that those cannot use up the gold for shells. Skills and quick keys wait until the town's page
  // is closed, and the keys also need the packs just bought.
  claimBounties();
  repairAndSupply();
  buyParts();
  buyPacks();
  reform();
  repairAndSupply();
  closeMenus();
  settle();
  learnSkills();
  bindQuickKeys();
  if (mountTheBest()) return visit(town);  // a stronger engine carries more armour, and a new gun comes empty
  // Only in Scene_Lado does he go on until he is fit to leave: with half his armour or less, or
  // with 10 shells or fewer, he scavenges and comes back. Elsewhere he leaves with what he could
  // afford.
  if (town != "Scene_Lado" || (stats().Sp > stats().Sp_max / 2 && tank().Bullet_Weapon[kMainGun] > 10)) return;
  scavenge("Scene_Lado", {17.4f, 0});
  visit(town);
}

void Hunter::claimBounties() {
  for (const std::string boss : {"StarAnt", "DesertCrocodile", "StoneRover", "DeathTruck", "MachineCrab", "RageTank",
                                 "GeminiShark", "Amoeba", "SandWorm", "BurstDrill"}) {
    // Only a boss that is beaten and not yet paid for is looked up. One that has no button on this
    // page is passed over.
    if (plain().getInt("Boss_" + boss + "_Kill") == 0 || plain().getInt("Boss_" + boss + "_WantedSave") == 1) continue;
    tryPress(boss);
    tryPress("领奖金");
    dismissTips();
  }
}

void Hunter::repairAndSupply() {
  if (tryPress("战车修理店"))
    for (const std::string& part :
         {tank().Name_Weapon[0], tank().Name_Power, tank().Name_Cpu, tank().Name_Weapon[1], tank().Name_Weapon[2]})
      pressInRow(part, "Mend");
  dismissTips();
  if (tryPress("战车补给店"))
    for (const char* button : {"全部补满", "FillArmour", "Fill1", "Fill2", "Fill3"})
      press(button);  // or as much as he can
  // One pack for each press, until he has 60 shells. The limit of 60 presses ends the loop when a
  // press adds nothing; if the shop has not opened, there is no Pack1 and nothing happens.
  for (int i = 0; i < 60 && tank().Bullet_Weapon[kMainGun] < 60 && ui::findButton("Pack1"); ++i) press("Pack1");
  dismissTips();
}

void Hunter::buyPacks() {
  if (!tryPress("战车道具店")) return;
  const std::tuple<const char*, int, int> wishes[] = {// how many, and the gold that he would rather keep
                                                      {"Items_hp1", stage() < 12 ? 5 : 12, kKeptForShells},
                                                      {"Items_chuanzhenNeed", stage() < 12 ? 0 : 2, kKeptForShells},
                                                      {armourPack(),
                                                       stage() < 15   ? 0
                                                       : stage() < 26 ? 3
                                                                      : 5,
                                                       stage() < 26 ? 6000 : 1500}};
  for (const auto& [item, wish, kept] : wishes) {
    // The smaller of what he lacks and what he can pay for. Wishing for 12 and holding 7, with
    // 1000 gold, 300 kept and a price of 100, he buys min(5, 7) = 5. Gold is read anew for each
    // item, so earlier wishes come first.
    const int count = std::min(wish - Game_Items::GetNum(item), (gold() - kept) / secure().getInt(join(item, "_buy")));
    if (count < 1 || !tryPress(Game_Items::nameOf(item))) continue;
    // The dialog starts at one, so count - 1 presses are enough.
    for (int i = 1; i < count; ++i) press("More");
    tryPress("买入");
    dismissTips();
  }
}

void Hunter::buyParts() {
  for (const Upgrade& upgrade : kUpgrades) {
    // A spare counts as owned, so no model is bought twice. A part for 2000 needs 2300 gold, and
    // one that is too dear does not keep him from a later one. mountTheBest puts it on at the end
    // of the visit.
    if (!owned(upgrade.model).empty() || gold() < plain().getInt(join(upgrade.model, "_Buy")) + kKeptForShells)
      continue;
    if (tryPress("战车装备店") && pressInRow(parts::nameOf(upgrade.model), "Buy")) dismissTips();
  }
}

void Hunter::reform() {
  const auto isAffordable = [](const std::string& part) {
    const Bill bill = UI_2Jqv_TankReform::stepPrice(parts::modelOf(part), parts::reformLevel(part));
    return bill.canBePaid() && gold() >= bill.gold + kKeptForShells;
  };
  const std::pair<const char*, std::string> tabs[] = {{"Weapon1", parts::weaponOn(0)},
                                                      {"Weapon3", parts::weaponOn(2)},
                                                      {"Chassis", parts::inUse(parts::Kind::Chassis)},
                                                      {"Engine", parts::inUse(parts::Kind::Power)},
                                                      {"Weapon2", parts::weaponOn(1)},
                                                      {"Cpu", parts::inUse(parts::Kind::Cpu)}};
  // Earlier tabs have the first claim on gold and materials. The price depends on the level
  // reached, so it is asked again before each of at most ten steps.
  for (const auto& [tab, part] : tabs)
    for (int step = 0; step < 10 && isAffordable(part) && tryPress("战车改造店"); ++step) {
      tryPress(tab);
      tryPress("改造");
      dismissTips();
    }
}

// ---- the tank's own menu ----

bool Hunter::fax(const std::string& town) {
  const KnownTown* known = knownTown(town);
  // The town has to be one that knownTown lists, as its entry is used at once.
  if (secure().getInt(known->key) != 1 || Game_Items::GetNum("Items_chuanzhenNeed") < 1) return false;
  input::feed::stick({});
  key("Escape");
  wait(0.5f);
  if (tryPress("传真")) tryPress(known->name);
  closeMenus();
  wait(1);
  // The world may have gone on while the menu was open, so he can have died meanwhile.
  if (Game::Dead) throw Defeat();
  settle();
  return Game::TagScene_ID == town;
}

// And the purses that were in them. News may open over the list, or in the moment when he calls the menu.
void Hunter::openCrates() {
  int misses = 0;
  for (const char* item : {"Items_Goods", "Items_wallet1", "Items_wallet2", "Items_wallet3"})
    while (const int before = Game_Items::GetNum(item)) {
      if (!ui::findButton(item)) {
        closeMenus();
        key("Escape");
        wait(0.5f);
        tryPress("物品仓库");
      }
      if (tryPress(item)) tryPress("使用");
      dismissTips();
      // Misses are counted over all items together, and the fourth one gives up. Without that, an
      // item that stays shut would keep the loop going for ever.
      if (Game_Items::GetNum(item) == before && ++misses > 3)
        throw std::runtime_error(report(join(item, " stays shut")));
    }
  closeMenus();
}

void Hunter::sellScrap() {
  for (const char* item : {"Items_Scrap", "Items_Screw", "Items_WornTyre", "Items_OldElectron", "Items_Gasoline"}) {
    if (Game_Items::GetNum(item) < 1) continue;
    key("Escape");
    wait(0.5f);
    tryPress("物品仓库");
    if (tryPress(item) && tryPress("出售")) {
      for (int i = Game_Items::GetNum(item); i > 1; --i) press("More");
      tryPress("卖出");
    }
    closeMenus();
  }
}

// Leaves the menu open at the part, for the caller to act on and close. Missing buttons are not
// reported, so the caller has to check the outcome.
void Hunter::openPart(const char* tab, const std::string& part) {
  key("Escape");
  wait(0.5f);
  for (const std::string& button : {std::string("战车装备"), std::string(tab), part}) tryPress(button);
}

// What a new part replaces is taken apart for its materials.
bool Hunter::mountTheBest() {
  bool changed = false;
  for (const Upgrade& upgrade : kUpgrades) {
    const std::string part = owned(upgrade.model);
    // During a fight nothing is changed; the part stays a spare until a later call.
    if (part.empty() || parts::isMounted(part) || Game::IsFire) continue;
    openPart(upgrade.tab, part);
    if (upgrade.mount) tryPress(upgrade.mount);
    tryPress("装备");
    closeMenus();
    if (!parts::isMounted(part)) throw std::runtime_error(report(join(upgrade.model, " cannot be mounted")));
    // Looked up only now that the new part is on and the old one is out of use.
    openPart(upgrade.tab, owned(upgrade.replaces));
    tryPress("Dismantle");
    tryPress("Confirm");
    closeMenus();
    changed = true;
  }
  return changed;
}

// The first skill in the list that is below its maximum and affordable is taken, and the choice is
// made again after each level. A later skill thus gets points while an earlier one is too dear.
// Each round has to raise a level, or it throws instead of looping.
void Hunter::learnSkills() {
  const auto next = []() -> const HunterSkill* {
    for (const char* key : {"Skill_TankMoveSpeed", "Skill_TankCrit", "Skill_HumanAtkValue"})
      if (const HunterSkill& skill = *std::ranges::find(Game_Hunter::skills(), key, &HunterSkill::key);
          skill.level() < skill.LvMax && Player_1::skillPoints() >= skill.SpNeed)
        return &skill;
    return nullptr;
  };
  if (!next()) return;
  key("Escape");
  wait(0.5f);
  tryPress("角色属性");
  tryPress("技能");
  while (const HunterSkill* skill = next()) {
    const int before = skill->level();
    tryPress(skill->key.starts_with("Skill_Human") ? "Tab2" : "Tab1");
    pressInRow(skill->Name, "Choose");
    if (skill->level() == before) throw std::runtime_error(report(skill->key + " cannot be learnt"));
  }
  closeMenus();
}

void Hunter::bindQuickKeys() {
  for (const auto& [number, item] : {std::pair{1, "Items_hp1"}, {2, armourPack()}}) {
    // A key is bound anew only when its item changes, as the second one does at stage 26, and only
    // while he holds at least one.
    if (Game_Items::GetNum(item) < 1 || plain().getText(join("QuickKey_", number, "_Tank")) == item) continue;
    key("Escape");
    wait(0.5f);
    for (const std::string& button : {std::string("物品仓库"), std::string(item), join("QuickKey", number)})
      if (!tryPress(button)) throw std::runtime_error(report("no button " + button));
    closeMenus();
  }
}
