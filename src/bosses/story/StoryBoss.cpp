#include "bosses/story/StoryBoss.h"

#include "core/Game.h"
#include "dialogue/Script.h"
#include "items/Game_Items.h"
#include "party/Game_Hunter.h"
#include "party/Game_Team.h"

namespace {

script::Expression conditionOf(const Node& node) { return script::Expression::condition(node.text, node); }

void perform(const Node* effects) {
  if (effects) script::readEffects(*effects).run();
}

}  // namespace

COMPONENT(StoryBoss);

void StoryBoss::Materials::fields(Fields& f) {
  f.required("item", item);
  f("fewest", fewest);
}

void StoryBoss::fields(Fields& f) {
  Boss::fields(f);
  f("absentIf", absentIf);
  f("onSighting", onSighting);
  f("onDefeat", onDefeat);
  f("away", away);
  f("notesKill", notesKill);
  f("materials", materials);
  f("prize", prize);
  f("lastWords", lastWords);
  f("roster", roster);
  f("watchful", watchful);
  f("neutral", neutral);
  f("on", on);
}

void StoryBoss::validate(Problems& problems) {
  Boss::validate(problems);
  if (away) away->requireTimer(problems, Kill);
  if (materials)
    problems.require(script::exists(script::Kind::Item, materials->item), "there is no item " + materials->item);
  problems.require(roster < Game_Team::ListMax, join("the roster has no row ", roster));

  const std::size_t mentioned = script::mentions().size();
  if (absentIf) conditionOf(*absentIf);
  for (const Node* effects : {onSighting, onDefeat})
    if (effects) script::readEffects(*effects);
  script::checkMentions(problems, mentioned);
}

// A copy that was called in and pays nothing is always there.
bool StoryBoss::staysAway() const {
  if (!alwaysPays && !stats().Reward_on) return false;
  return (away && away->isRunning(Kill)) || (absentIf && conditionOf(*absentIf).holds());
}

void StoryBoss::GetRoleAttributes() {
  Boss::GetRoleAttributes();
  if (neutral) stats().IsNeutral = !on;
  if (watchful) timer = 1;
}

void StoryBoss::wasHit() {
  Boss::wasHit();
  on = true;
}

void StoryBoss::everySecond() {
  Boss::everySecond();
  if (roster < 0) return;
  stats().Name = Game_Team::Team_ApcName[roster];
  stats().IconName = Game_Team::Team_ApcIconName[roster];
}

void StoryBoss::introduce() {
  Boss::introduce();
  perform(onSighting);
}

// One that is only rare counts as a boss all the same.
void StoryBoss::recordKill() { Game::SaveNpcDead(Kill, true); }

void StoryBoss::pay() {
  if (away) away->begin(Kill);
  if (prize) prize->draw(plain().getInt(Kill + "_Kill") == 0 && notesKill);
  if (notesKill) plain().setInt(Kill + "_Kill", 1);
  if (materials) {
    const int count = materials->fewest + randomInt(0, Game_Hunter::Skill_AssistItemsGetNum);
    Game_Items::Get_Items(materials->item, count, true);
  }
  say(lastWords);
  perform(onDefeat);
  Boss::pay();
}
