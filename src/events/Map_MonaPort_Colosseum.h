#pragma once

#include <array>
#include <string>
#include <vector>

#include "dialogue/Apc_NpcSay.h"
#include "engine/draw/animator.h"
#include "engine/draw/world_text.h"
#include "events/Bracket.h"

class RoleAttributes;

// Things that rise from sockets in the ring when a fight needs salt. One kind at a time, the same in every socket.
class ColosseumDevices : public Component {
 public:
  int Device_ID = 0;  // the kind that is wanted, from 1; 0: none

  int kinds() const { return int(devices.size()); }
  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void lateFrame() override;

 private:
  void Device_State(const char* state);
  bool clearSockets();
  void raise();

  std::vector<Ref<Animator>> Device_all;   // the sockets, with the states "toon" and "tooff"
  std::vector<Ref<Object>> devices;        // their templates, by kind
  std::vector<Ref<Object>> Device_objTag;  // what stands in the sockets
  int Device_ID_Now = 0;
  bool Device_on = false;  // the sockets are as they should be
  float Device_timer = 0;
};

// The tournament of Mona port. Eight groups of beasts and machines are drawn and meet in eight matches, a minute apart,
// and the stands bet on them. The field itself, its devices and the wares of a sponsor see to it that nobody gets
// bored. Whoever watches cannot be hurt, but his bets are void once he leaves.
class Map_MonaPort_Colosseum : public Component {
 public:
  // One side of the match.
  struct Team {
    Ref<Object> Pos;               // where it comes in
    Ref<Object> Tip_GroupingTeam;  // marks its fighters
    std::vector<Ref<Object>> obj;  // they, the fallen ones too until they are cleared away
    int freshHealth = 0;           // what they had in their best moment, all together

    void fields(Fields& f);
    int health() const;
    int standing() const;
    RoleAttributes* weakest() const;  // of those who stand
  };
  struct Squad {
    int slot = 0, count = 0;  // of one kind
    const std::string& name() const;
  };
  using Group = std::vector<Squad>;

  static constexpr const char* kPrize = "Colosseum_StakeReWard";  // won and not yet collected

  int Colosseum_VS_TeamID = 0;   // the match that is awaited or fought, 1 to 8; 0 between tournaments
  bool Colosseum_Start = false;  // it is being fought
  float Wait_timer = 0;          // s until it begins
  float Fight_timer = 0;         // s on the scoreboard; the fight outlasts them
  Bracket bracket;
  std::array<Group, Bracket::kGroups + 1> groups;        // by number; entry 0 stays empty
  Stakes Colosseum_StakeList, Colosseum_StakeList_Temp;  // placed, and being chosen at the machine
  Team ATeam, BTeam;                                     // red and blue

  static Map_MonaPort_Colosseum* present();  // none in any other area

  const Group& groupAt(int place) const { return groups[bracket.groupAt(place)]; }  // empty until it is decided
  std::string redLetter() const { return Bracket::letter(bracket.groupAt(match().red)); }
  std::string blueLetter() const { return Bracket::letter(bracket.groupAt(match().blue)); }
  bool isOpenForBets(int match) const;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  // What the field does to the fighters when they take too long.
  struct Hazard {
    float from = 0;   // s left on the scoreboard
    Ref<Object> obj;  // off until then
    std::string call;

    void fields(Fields& f);
  };

  const Bracket::Match& match() const { return Bracket::match(Colosseum_VS_TeamID); }

  void ClearScene();
  void SetColosseum();
  void await();
  void begin();
  void send(Team& team, int number, const Group& group);
  void enter(Object& fighter, const Team& team, int number);
  void fight();
  void workHazards();
  void treatLuckyOne();
  void OverColosseum(bool redWins);
  void settleBets();
  void rest();
  void showStage();
  void postDoorKeeper();
  void showFight();
  void spareAudience();
  void callOut(const std::string& text) const;

  Ref<WorldText> Timer_obj;  // the scoreboard
  std::vector<Hazard> hazards;
  Ref<ColosseumDevices> devices;
  Ref<Object> Buff_TagObj_Effect;

  bool Colosseum_on = false;  // the show
  Ref<Object> Scene_Effect_obj, Scene_Effect_start_obj, Scene_Effect_over_obj;
  Ref<Object> Apc_Master_obj;
  std::vector<Ref<Object>> Apc_DanceGirl_obj;
  Ref<Apc_NpcSay> Apc_CloseDoor_obj;
  std::array<Ref<Object>, 2> CloseDoor_Pos;  // beside the door, and in it

  float Clear_timer = 0, Check_timer = 0, Device_Roll_timer = 0, Buff_Roll_timer = 0;
  int Buff_TagValue = 0;            // treats in this match
  std::vector<Ref<Object>> spared;  // the player's bodies, wherever he has left them
};
