#include "party/Game_Team.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"

COMPONENT(Game_Team);

namespace {

struct Character {
  int row = 0, sex = 0;
  std::string id, name, icon, job, title, family;

  void fields(Fields& f) {
    f.required("row", row);
    f("id", id);
    f("name", name);
    f.required("icon", icon);
    f("sex", sex);
    f("job", job);
    f("title", title);
    f("family", family);
  }
};

const std::vector<Character>& roster() {
  static const auto characters = readTable<std::vector<Character>>("tables/roster");
  return characters;
}

constexpr int kEve = 6, kNina = 99, kGirlFollower = 155, kBoyFollower = 156;
constexpr int kFirstOldComrade = 100, kLastOldComrade = 117;

std::string knownKey(int row) { return join("Team_ApcIsKnow_", row); }

void markKnown(int row) {
  Game_Team::Team_ApcIsKnow.at(row) = 1;
  plain().setInt(knownKey(row), 1);
}

// Those whom the hunter needs no introduction to.
void markOldAcquaintances() {
  markKnown(kEve);
  if (plain().getInt(knownKey(0)) == 1) plain().setInt(knownKey(kNina), 1);  // the main story meets her as row 0
  for (int row = kFirstOldComrade; row <= kLastOldComrade; ++row) markKnown(row);
  for (const int row : {kGirlFollower, kBoyFollower}) plain().setInt(knownKey(row), 1);
}

}  // namespace

void Game_Team::GetTeamApc_View() {
  for (const Character& character : roster()) {
    Team_ApcID.at(character.row) = character.id;
    Team_ApcName[character.row] = character.name;
    Team_ApcFirstName[character.row] = character.family;
    Team_ApcIconName[character.row] = character.icon;
    Team_ApcSex[character.row] = character.sex;
    Team_ApcJob[character.row] = character.job;
    Team_ApcTitle[character.row] = character.title;
  }
  for (const int row : {kGirlFollower, kBoyFollower}) Team_ApcName[row] = plain().getText(Team_ApcID[row] + "_Name");
  markOldAcquaintances();
  for (const char* sender : {"Kharga_RaceCar", "Shop"}) plain().setInt(join("Email_", sender, "_Answer"), 1);
}

void Game_Team::IsKnow(int ID) {
  markKnown(ID);
  ReadApcName();
}

int Game_Team::rowOf(const std::string& id) {
  for (const Character& character : roster())
    if (!id.empty() && character.id == id) return character.row;
  return -1;
}

void Game_Team::ReadApcName() {
  GetTeamApc_View();
  for (int row = 0; row < ListMax; ++row) {
    if (plain().getInt(knownKey(row)) != 0) continue;
    const std::string& id = Team_ApcID[row];
    if (plain().getInt(key(id, "Have")) == 1 || plain().getInt("Email_" + id) == 1)
      markKnown(row);
    else
      Team_ApcName[row] = "？？？";
  }
}

void Game_Team::Hunter::Conscience::fields(Fields& f) {
  f("least", least);
  f("from", from);
  f("below", below);
  f("most", most);
}

void Game_Team::Hunter::fields(Fields& f) {
  f.required("id", id);
  f.required("name", name);
  f.required("foot", Team_Apc_obj);
  f.required("vehicle", Team_ApcTank_obj);
  f.required("unlockedBy", unlockedBy);
  f("unlockedAt", unlockedAt);
  f("feel", feel);
  f("conscience", conscience);
  f("gift", gift);
  f("farewell", farewell);
  f("colour", colour);
}

const std::vector<Game_Team::Hunter>& Game_Team::hunters() {
  static const auto eight = readTable<std::vector<Hunter>>("tables/companions");
  return eight;
}

const Game_Team::Hunter* Game_Team::hunter(const std::string& id) {
  const auto found = std::ranges::find(hunters(), id, &Hunter::id);
  return found == hunters().end() ? nullptr : &*found;
}

int Game_Team::slotOf(int row) {
  for (int slot = 1; slot <= kMostMembers; ++slot)
    if (const auto* member = statsOf(Apc[slot]); member && member->ApcID == row) return slot;
  return 0;
}
