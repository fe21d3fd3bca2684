#pragma once
#include <string>
#include <vector>

#include "engine/engine.h"

class RoleAttributes;

// Keeps a unit's target: the nearest of the side it hunts, unless a taunt, an order or the player's lock says
// otherwise. Whether that target is near enough to chase or shoot at is the unit's own affair.
class Find_TagObj : public Component {
 public:
  static constexpr float Nowhere = 1e9f;  // the distance to no target

  std::string Tag_tagName;  // the side it hunts, "Apc" or "Npc"; another value written here resets it
  float ViewDistance = 0;   // with a target beyond this, an enemy looks round half as often
  Ref<Object> Tag_obj;      // the target
  float ToTag_obj_distance = Nowhere;
  float ToTag_obj_distance_max = Nowhere;  // what a candidate must beat
  float ToTag_timer = 0;                   // s since the last search
  float ToTag_timerMax = 0;
  Ref<Object> Taunt_Tag_obj;  // an attacker that it goes for instead, for 6 to 15 s
  float Taunt_Tag_obj_timer = 0;
  Ref<Object> Team_Tag_obj;            // the target that the player ordered
  bool TagLock_NpcObjOff = false;      // it ignores the player's lock
  bool IsCancelNeutral = false;        // it picks a fight with neutral units
  float IsCancelNeutral_Distance = 0;  // that come this near; 0 stands for 5
  bool IsCancelNeutral_tip = false;    // it just did; cleared by the unit's script
  bool relieveHide = false;            // it sees hidden units
  float See_Num = 0;                   // how far it can lock, or heeds the player's lock; 0: always

  void Input(const std::string& huntedSide, float viewDistance);
  // The candidates of its searches; none before the first.
  const std::vector<Ref<Object>>& Tag_obj_all() const;

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;

 private:
  std::string Tag_tagName_Now;  // the side it was last reset for
  Ref<Object> Team_TagTip;      // the line to the ordered target
  Ref<Object> lockSeen;         // the player's lock in the last frame
  bool relieveCheck = false;    // relieveHide has been rolled
  const std::vector<Ref<Object>>* candidates = nullptr;

  void reset();
  void endTaunt();
  void followTaunt();
  void endOrder();
  void dropTarget();
  void settle();
  void huntParty();
  void searchParty();
  void rollKeenEye();
  bool wouldAttack(const RoleAttributes& member, float away) const;
  void provoke(RoleAttributes& member);
  bool mayKeepPartyTarget() const;
  bool heedsLock() const;
  bool isOpponent(const RoleAttributes& enemy) const;
  void huntEnemies();
  bool heedsOrder() const;
  void followOrder();
  bool isOutOfReach(const Object& enemy) const;
  float atEdgeOfSight(float away) const;
  void searchEnemies();
  bool mayFightEnemy(const Object& enemy) const;
  bool heedsTaunt() const;
  void checkEnemyTarget();
  bool sees(const Object& enemy) const;
  bool mayLock(const Object& enemy) const;
  void moveLock();
};
