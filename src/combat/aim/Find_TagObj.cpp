#include "combat/aim/Find_TagObj.h"

#include <algorithm>

#include "combat/Effects.h"
#include "combat/aim/UnitIndex.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/view/Markers.h"

COMPONENT(Find_TagObj);

namespace {

constexpr float kFarthest = 100;  // a target beyond this is dropped
constexpr float kAtOnce = 1e9f;   // on the search clock
constexpr float kUsualSight = 20;

UnitIndex allies(Game::Apc_all), enemies(Game::Npc_all);

// The nearest unit that beats a bar; of two as near, the earlier in the list.
struct Nearest {
  float bar;
  Object* unit = nullptr;
  int position = 0;

  void offer(Object& candidate, int at, float away) {
    if (away < bar || (unit && away == bar && at < position)) *this = {away, &candidate, at};
  }
};

}  // namespace

void Find_TagObj::fields(Fields& f) {
  f("Tag_tagName", Tag_tagName);
  f("ViewDistance", ViewDistance);
  f("Taunt_Tag_obj", Taunt_Tag_obj);
  f("Team_Tag_obj", Team_Tag_obj);
  f("TagLock_NpcObjOff", TagLock_NpcObjOff);
  f("IsCancelNeutral", IsCancelNeutral);
  f("IsCancelNeutral_Distance", IsCancelNeutral_Distance);
  f("relieveHide", relieveHide);
  f("See_Num", See_Num);
}

void Find_TagObj::Input(const std::string& huntedSide, float viewDistance) {
  Tag_tagName = Tag_tagName_Now = huntedSide;
  ViewDistance = viewDistance;
}

const std::vector<Ref<Object>>& Find_TagObj::Tag_obj_all() const {
  static const std::vector<Ref<Object>> none;
  return candidates ? *candidates : none;
}

void Find_TagObj::started() { reset(); }

void Find_TagObj::frame() {
  if (Tag_tagName != Tag_tagName_Now) reset();
}

void Find_TagObj::reset() {
  Tag_tagName_Now = Tag_tagName;
  Tag_obj = nullptr;
  endTaunt();
  ToTag_obj_distance = ToTag_obj_distance_max = Nowhere;
  ToTag_timerMax = 1;
  ToTag_timer = Game::Safe_on ? 0 : kAtOnce;
}

void Find_TagObj::lateFrame() {
  if (Game::ActionStop) return;
  if (IsCancelNeutral && IsCancelNeutral_Distance == 0) IsCancelNeutral_Distance = 5;
  if (Tag_tagName == Side::Apc) huntParty();
  if (Tag_tagName == Side::Npc) huntEnemies();
  if (Game::Player_obj != object()) return;
  if (Game::TagLock_Tab) moveLock();
  if (Game::TagLock_NpcObj && !sees(*Game::TagLock_NpcObj)) Game::TagLock_NpcObj = nullptr;
}

bool Find_TagObj::sees(const Object& enemy) const {
  return enemy.isActive() && distance(object().place(), enemy.place()) <= See_Num;
}

void Find_TagObj::endTaunt() {
  Taunt_Tag_obj = nullptr;
  Taunt_Tag_obj_timer = float(randomInt(-5, 5));
}

void Find_TagObj::followTaunt() {
  Tag_obj = Taunt_Tag_obj;
  if (hasPassed(Taunt_Tag_obj_timer, 10)) endTaunt();
}

// He does not go on to where its target stood.
void Find_TagObj::endOrder() {
  if (!std::exchange(Team_Tag_obj, nullptr)) return;
  if (auto* own = object().find<RoleAttributes>()) own->MovePos = {};
}

void Find_TagObj::dropTarget() {
  Tag_obj = nullptr;
  ToTag_timer = kAtOnce;
}

// Once the target has moved away, the next search is open to everybody again.
void Find_TagObj::settle() {
  if (ToTag_obj_distance > ToTag_obj_distance_max) ToTag_obj_distance_max = Nowhere;
  if (Tag_obj && !Game::InTown) return;
  Tag_obj = nullptr;
  ToTag_obj_distance = ToTag_obj_distance_max = Nowhere;
}

void Find_TagObj::huntParty() {
  if (Taunt_Tag_obj) {
    followTaunt();
  } else if (hasPassed(ToTag_timer, ToTag_timerMax)) {
    searchParty();
  }

  if (Tag_obj) {
    ToTag_obj_distance = distance(object().place(), Tag_obj->place());
    if (!mayKeepPartyTarget()) {
      dropTarget();
      endTaunt();
    }
  }
  settle();
  if (!Tag_obj) {
    if (const auto* own = object().find<RoleAttributes>(); own && own->IsBoss) ToTag_timer = kAtOnce;
  }
  ToTag_timerMax = ToTag_obj_distance > ViewDistance ? 2 : 1;
}

void Find_TagObj::rollKeenEye() {
  const auto* own = object().find<RoleAttributes>();
  if (std::exchange(relieveCheck, true) || !own) return;
  if (own->IsBoss || (own->IsRare && randomInt(0, 100) <= 50) || (own->IsElite && randomInt(0, 100) <= 10))
    relieveHide = true;
}

bool Find_TagObj::wouldAttack(const RoleAttributes& member, float away) const {
  return &member.object() != &object() && (!member.IsHide || relieveHide) &&
         (!member.IsNeutral || (IsCancelNeutral && away <= IsCancelNeutral_Distance));
}

void Find_TagObj::provoke(RoleAttributes& member) {
  if (!std::exchange(member.IsNeutral, false)) return;
  IsCancelNeutral_tip = true;
  spawnPrefab("Tip_Find_obj", object().place()).parent(&object());
}

void Find_TagObj::searchParty() {
  rollKeenEye();
  const Vec2 place = object().place();
  if (auto* player = statsOf(Game::Player_obj)) {
    const float away = distance(place, Game::Player_Pos);
    if (away < ToTag_obj_distance_max && wouldAttack(*player, away)) {
      Tag_obj = Game::Player_obj;
      ToTag_obj_distance_max = away;
      provoke(*player);
    }
  }

  candidates = &Game::Apc_all;
  const float provokes = IsCancelNeutral ? IsCancelNeutral_Distance : 0;
  Nearest nearest{ToTag_obj_distance_max};
  float reach = std::max(nearest.bar, provokes);
  allies.around(place, reach, [&](Object& unit, int position, float away) {
    auto* member = unit.find<RoleAttributes>();
    if (!member || member->Hp <= 0 || !wouldAttack(*member, away)) return;
    provoke(*member);
    nearest.offer(unit, position, away);
    reach = std::max(nearest.bar, provokes);
  });
  ToTag_obj_distance_max = nearest.bar;
  if (nearest.unit) Tag_obj = nearest.unit;
}

bool Find_TagObj::mayKeepPartyTarget() const {
  const Object& target = *Tag_obj;
  const auto* stats = target.find<RoleAttributes>();
  return stats && stats->Hp > 0 && (!stats->IsHide || relieveHide) && isPartyTag(target.tag()) && target.isActive() &&
         !(Game::Dead && Game::Player_obj == target) && &target != &object() && ToTag_obj_distance <= kFarthest;
}

// A lock on somebody whom nobody may fight, peaceful or dug in, leaves everybody free to fight the others; so does one
// on a flyer for the companions that can't hit it, and one beyond their sight.
bool Find_TagObj::heedsLock() const {
  if (TagLock_NpcObjOff || !Game::TagLock_NpcObj || !mayFightEnemy(*Game::TagLock_NpcObj)) return false;
  const Object& locked = *Game::TagLock_NpcObj;
  return Game::Player_obj == object() || (!isOutOfReach(locked) && (See_Num == 0 || sees(locked)));
}

void Find_TagObj::huntEnemies() {
  // A new lock calls everybody in. Whoever is sent at another enemy after that goes for him.
  const bool isNewLock = std::exchange(lockSeen, Game::TagLock_NpcObj) != Game::TagLock_NpcObj;
  if (heedsLock()) {
    if (isNewLock) endOrder();
    Tag_obj = Game::TagLock_NpcObj;
  }
  if (Taunt_Tag_obj && !heedsTaunt()) endTaunt();
  if (Taunt_Tag_obj) followTaunt();
  followOrder();
  if (hasPassed(ToTag_timer, 0.5f)) searchEnemies();
  if (Tag_obj) checkEnemyTarget();
  settle();
}

// Whoever was sent at a flyer that he can't hit fights the others until it lands.
bool Find_TagObj::heedsOrder() const { return Team_Tag_obj && !isOutOfReach(*Team_Tag_obj); }

void Find_TagObj::followOrder() {
  if (Team_Tag_obj && !mayFightEnemy(*Team_Tag_obj)) endOrder();
  if (heedsOrder()) Tag_obj = Team_Tag_obj;
  if (Team_Tag_obj && !Team_TagTip) {
    Team_TagTip = spawnPrefab("Team_TagTip", object().place(), object().angle());
    Team_TagTip->parent(&object());
  }
  if (!Team_TagTip) return;
  Line_SetTag& line = Team_TagTip->get<Line_SetTag>();
  line.StartTag_obj = object();
  line.EndTag_obj = Team_Tag_obj;
}

// Teams that fight each other are nobody else's enemies.
bool Find_TagObj::isOpponent(const RoleAttributes& enemy) const {
  if (enemy.GroupingTeamID == 0) return true;
  const auto* own = object().find<RoleAttributes>();
  return own && own->GroupingTeamID != 0 && own->GroupingTeamID != enemy.GroupingTeamID;
}

bool Find_TagObj::isOutOfReach(const Object& enemy) const {
  const auto *stats = enemy.find<RoleAttributes>(), *own = object().find<RoleAttributes>();
  return stats && stats->IsInSky && !Game::InSide_on && !(own && own->CanToSky != 0);
}

// Flyers that it can't hit come after all others in sight, the nearest first. Only the player's sight may be shorter
// than usual, as it tells whether he is in a fight; anybody else would stay below the flyer.
float Find_TagObj::atEdgeOfSight(float away) const {
  const float sight = Game::Player_obj == object() ? See_Num : std::max(See_Num, kUsualSight);
  return std::max(away, sight - 1 + away / kFarthest);
}

void Find_TagObj::searchEnemies() {
  candidates = &Game::Npc_all;
  if (Tag_obj && isOutOfReach(*Tag_obj)) ToTag_obj_distance_max = Nowhere;
  Nearest nearest{ToTag_obj_distance_max};
  enemies.around(object().place(), nearest.bar, [&](Object& unit, int position, float away) {
    const auto* enemy = unit.find<RoleAttributes>();
    if (!enemy || &unit == &object() || enemy->Hp < 1 || enemy->IsNeutral || !isOpponent(*enemy)) return;
    nearest.offer(unit, position, isOutOfReach(unit) ? atEdgeOfSight(away) : away);
  });
  if (!nearest.unit) return;
  ToTag_obj_distance_max = nearest.bar;
  if (Tag_obj && Tag_obj->tag() == Tag::Lock) ToTag_obj_distance = nearest.bar;
  if (!heedsLock() && !heedsOrder() && !Taunt_Tag_obj) Tag_obj = nearest.unit;
}

bool Find_TagObj::mayFightEnemy(const Object& enemy) const {
  if (!enemy.isActive() || &enemy == &object()) return false;
  if (enemy.tag() == Tag::Lock) return true;
  const auto* stats = enemy.find<RoleAttributes>();
  return enemy.tag() == Tag::Npc && !(stats && (stats->Hp < 1 || stats->IsNeutral || !isOpponent(*stats))) &&
         distance(object().place(), enemy.place()) <= kFarthest;
}

// The fallen provoke nobody, nor does the party a machine that is confused, nor a flyer whoever can't hit it. And whom
// the player has locked, or sent a companion at, goes first, whoever cries for help.
bool Find_TagObj::heedsTaunt() const {
  const bool isChosen = heedsOrder() || (Game::Player_obj == object() && heedsLock());
  return !isChosen && mayFightEnemy(*Taunt_Tag_obj) && !isOutOfReach(*Taunt_Tag_obj);
}

void Find_TagObj::checkEnemyTarget() {
  if (!mayFightEnemy(*Tag_obj)) return dropTarget();
  if (Tag_obj->tag() != Tag::Lock) ToTag_obj_distance = distance(object().place(), Tag_obj->place());
}

bool Find_TagObj::mayLock(const Object& enemy) const {
  const auto* stats = enemy.find<RoleAttributes>();
  return stats && stats->CanLock && sees(enemy) && mayFightEnemy(enemy);
}

// The target comes first, then one after the other, round and round.
void Find_TagObj::moveLock() {
  Game::TagLock_Tab = false;
  if (!candidates) return;
  const bool isLocked = bool(Game::TagLock_NpcObj);
  const std::vector<Ref<Object>>& units = *candidates;
  const std::size_t last = std::ranges::find(units, isLocked ? Game::TagLock_NpcObj : Tag_obj) - units.begin();
  for (std::size_t i = 0; i < units.size(); ++i) {
    const Ref<Object>& enemy = units[(last + isLocked + i) % units.size()];
    if (!enemy || !mayLock(*enemy)) continue;
    Game::TagLock_NpcObj = enemy;
    return;
  }
}
