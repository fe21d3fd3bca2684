/*
 * Keeps whatever was killed away for a time or for good, and hands out the part it leaves. Absence
 * and Prize both build the keys of their records in plain() from the name Kill. An absence also
 * sets an event timer, and that timer decides unless the absence is for good.
 */
#include "bosses/Spoils.h"

#include "core/Game_EventTimer.h"
#include "dialogue/Script.h"
#include "items/Game_TankWeapon.h"
#include "party/Game_Hunter.h"

namespace {

constexpr int kSureRate = 100, kPrizeRate = 5;  // percent
constexpr int kSkins = 5;

std::string timerKey(const std::string& Kill) { return Kill + "_Timer"; }

}  // namespace

void Absence::fields(Fields& f) {
  f("seconds", seconds);
  f("forGood", forGood);
}

void Absence::requireTimer(Problems& problems, const std::string& Kill) const {
  problems.require(forGood || Game_EventTimer::named(timerKey(Kill)), "there is no timer " + timerKey(Kill));
}

bool Absence::isRunning(const std::string& Kill) const {
  // A save that was carried to another device has lost the mark, but not its list of kills.
  if (forGood) return plain().getInt(timerKey(Kill)) > 0 || plain().getInt("Kill_" + Kill) > 0;
  // A name without a timer counts as not running.
  const int* left = Game_EventTimer::named(timerKey(Kill));
  return left && *left > 0;
}

void Absence::begin(const std::string& Kill) const {
  if (int* left = Game_EventTimer::named(timerKey(Kill))) *left = seconds;
  // isRunning() reads this mark when the absence is for good, so seconds must be above 0 there
  // too.
  plain().setInt(timerKey(Kill), seconds);
}

void Prize::fields(Fields& f) {
  f("Type", Type);
  f("ID", ID);
  f("materials", materials);
  f("spread", spread);
  f("sureAtFirst", sureAtFirst);
}

void Prize::validate(Problems& problems) const {
  problems.require(script::exists(script::Kind::Part, join(Type, ID)), join("prize: there is no part ", Type, ID));
}

void Prize::give(const std::string& Kill) const {
  // This key ends in _Kill, while the one in isRunning() begins with Kill_; they are separate
  // records.
  const bool isFirstKill = plain().getInt(Kill + "_Kill") == 0;
  if (isFirstKill) plain().setInt(Kill + "_Kill", 1);
  draw(isFirstKill);
}

void Prize::draw(bool isFirstKill) const {
  // With materials 2, spread 3 and a skill of 1 the draw is 0 to 3, so the count is 2 to 5.
  const int count = materials + randomInt(0, Game_Hunter::Skill_AssistItemsGetNum + spread);
  const int skin = randomInt(0, kSkins);
  Game_TankWeapon::GetWeapon(Type, ID, count, isFirstKill && sureAtFirst ? kSureRate : kPrizeRate, skin);
}
