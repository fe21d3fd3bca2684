#pragma once

#include <vector>

#include "areas/objects/Scene_Device.h"
#include "core/PlayerInTown.h"
#include "core/view/Markers.h"
#include "engine/engine.h"

class UnitSlot;

// Utatok, a town on tracks. In the great desert it travels under the sand, below a storm of its own, and comes up for
// whoever holds its card. On three of its decks the same class leads through the story of those who live there.
class Map_Utatok : public Component {
 public:
  enum Role : int { Ship = 1, GroundFloor, ManagementRoom, DuelDeck };

  // The town's story with the player, as far as the ship and its decks have a hand in it.
  static constexpr const char* kQuest = "FeederTask_00046_Save";
  enum Stage : int { Hunted = 9, Ambushed, Unlocked, CalledUpstairs, Duel = 19, DuelWon, LastAsGuest };
  static int stage() { return plain().getInt(kQuest); }
  static bool isWaiting() { return stage() >= Ambushed && stage() <= LastAsGuest; }  // it stays where he left it

  static inline bool Use_on = false;    // request: link the ship to the player
  static inline bool Link_on = false;   // it has answered, and comes to him
  static inline bool Apc_Show = false;  // a conversation shows the hunters of the town, and their leader

  int Num = Ship;  // a Role

  // ---- the ship ----

  // What it wants. Its hunters may want it too: their Find_FollowTagObj names the ship.
  bool Stop = false;       // to halt
  bool Door_open = false;  // to have its door open, once it stands
  bool Sneak_on = true;    // to be under the sand

  bool huntersHaveSpoken = false;  // to the player, since it sent them out

  Ref<Object> Town_obj;  // all of it that stands above the sand,
  Ref<Object> Wake_obj;  // and what shows of it while it is below
  Ref<Animator> treads;
  std::vector<Ref<Collider>> Town_Collider;
  Ref<Object> Stop_Smoke_obj;             // while it looks for ground to halt on
  Ref<Object> Sneak_Effect_obj;           // the sand that it throws up when it surfaces or dives
  int X_min = -150, X_max = 150;          // where it travels
  int Y_min = -100, Y_max = 100;          //
  Ref<Object> Door_on_obj, Door_off_obj;  // the open and the closed gangway
  Ref<Object> Door_OutDian;               // where one comes out
  std::vector<Ref<Object>> posts;         // beside it, for the two tanks that it lends
  Ref<Object> SandStorm_obj;
  Ref<Line_SetTag> Line_Tag;  // to the player, while they are linked
  Ref<Object> Tip_obj;        // its mark on the map

  // ---- the decks ----

  Ref<Scene_Device> Door_Device_obj1, Door_Device_obj2, Door_Device_obj3;  // the panels of the ground floor
  Ref<Object> Box_1F_obj;                                                  // there only during the ambush
  Ref<Object> Debuff_Emp_obj;               // template of the field that throws companions out of their vehicles
  Ref<Object> Npc_Mesko_pos, Npc_Elon_pos;  // where the two hunters wait
  Ref<Object> Apc_Mesko_obj, Apc_Elon_obj;  // as friends
  Ref<Object> Apc_Maga_obj;                 // the leader as a friend
  Ref<Object> Npc_Maga_pos;                 // where she begins the duel
  std::vector<Ref<PlayerInTown>> Door_obj;  // the exits of the duel deck
  Ref<Object> Apc_all;                      // who stands round it otherwise
  Ref<Object> Player_pos;                   // where the player is after the duel

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void lateFrame() override;
  void destroyed() override {
    Link_on = false;
    leaveDeck();
  }

 private:
  // ---- Map_Utatok.cpp ----

  bool isChanging = false;  // it is coming up or going down
  float timer = 0;          // s of that
  float risen = 0;          // how much of it stands above the sand

  bool Stop_Can = false;  // it has found clear ground, and stands
  float Stop_Can_Check_timer = 0;
  bool Save = false;          // this halt has been stored
  float Check_timer = 0;      // s halted, under way or without a course
  Vec2 TagPos;                // where it is going; Game::Null_V3 when nowhere
  float Rot_z = 0;            // the heading there
  bool Tip_otherPos = false;  // it has been pointed out in this area

  bool Apc_Come = false;  // its two tanks have come out to help,
  Ref<Object> Apc_MeskoTank_obj, Apc_ElonTank_obj;
  bool Npc_Come = false;  // or to hunt
  Ref<Object> Npc_MeskoTank_obj, Npc_ElonTank_obj;
  float Check_NpcPos_timer = 0;

  void shipFields(Fields& f);
  void validateShip(Problems& problems);
  void launch();
  void raiseStorm();
  void sail();
  void driveOn();
  void chooseCourse();
  float toPlayer() const;
  bool isClear(Vec2 place) const;
  bool isReachable(Vec2 place) const;
  void Stop_Can_Check();
  void MoveSave() const;

  void answerCall();
  void workDoor();
  void showDoor(bool open);
  void stand();
  void moveOn();
  void churn() const;
  void surfaceOrDive();
  void showHeight();
  void keepInView();
  void makeWay();
  void Utatok_Show();
  void Utatok_Sneak();
  void setSolid(bool up);
  void keepLink();
  void dock();
  void disconnect();
  void send(const UnitSlot& unit, Ref<Object>& tank, Vec2 place, const Object& post) const;
  void sendEscort();
  void recallEscort();
  void sendHunters();
  void waitForGuest();

  // ---- Map_Utatok_Decks.cpp ----

  bool isAmbushed = false;  // the two hunters were sent against him on this visit
  Ref<Object> Npc_Mesko_obj, Npc_Elon_obj;
  Ref<Object> Debuff_Emp_objTag;           // the field that is up
  float Debuff_Emp_UseTimer = 0;           // s toward the next
  float TeamTankOff_timer = 0;             // s toward the next companion who is thrown out
  bool Door_Device_obj2_autoOpen = false;  // the bulkhead was opened for him on this visit

  bool Npc_Maga_on = false;  // the duel is being fought
  Ref<Object> Npc_Maga_obj;

  void deckFields(Fields& f);
  void validateDeck(Problems& problems);
  void enterDeck();
  void watchDeck();
  void enterGroundFloor();
  void ambush();
  void defend(bool on) const;
  void openBulkhead() const;
  void watchGroundFloor();
  void pulse();
  void endAmbush();
  void beginDuel();
  void endDuel();
  void closeExits(bool closed) const;
  void leaveDeck();
};
