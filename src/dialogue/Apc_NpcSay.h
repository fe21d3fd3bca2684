#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/engine.h"

namespace engine {
class Animator;
}

// A figure the player can talk to: a person of the story, a passer-by, a shopkeeper, a sign or a machine. It is there
// only while the story has it there, may stroll about, and speaks when it is tapped or used.
class Apc_NpcSay : public Component {
 public:
  static inline int thisTask_Num = 0;  // the figure that wears the main quest's marker; 0: none

  // Its row in data/dialogue/selector.yaml; 100001 to 100006 are terminals, 100007 is the observer post.
  int Apc_NpcSay_Num = 0;
  int thisSay_Num = 0;  // its own conversation
  int Say_temp = 0;     // its last random draw
  int Near_Num = 0;     // a tap works 0 from anywhere, 1 only from within its trigger, otherwise never

  // It stays at these stages of the main quest, or, when the first is not 0, of a side quest.
  int minTask_Num = 0, maxTask_Num = 0;
  int minFeederTask_Num = 0, maxFeederTask_Num = 0;  // it is there one stage before the first already
  std::string FeederTask_Save;

  // A figure with this name is a passer-by: it speaks the lines below instead of the script.
  std::string PasserbyName, PasserbyIcon, PasserbySay;
  std::vector<std::string> PasserbySay_Roll;  // one is drawn as the remark
  struct Lines {
    std::vector<std::string> names, icons, lines;
    std::vector<int> effects;
  };
  std::array<Lines, 3> lists;
  std::string OwnName;  // under which any other figure says its remark when it has no conversation

  bool IsOpenShop = false, IsOpenShopRent = false;
  bool IsNoOut = false;  // a trader who stays at night and in a fight
  int ShopType = 0;      // 0 trades, otherwise it only shows its goods
  std::vector<std::string> ItemsName, NeedItemsName;
  std::vector<int> ItemsValue, NeedItemsValue;
  int ShopRentType = 0;  // 1 tanks, 2 ships, 0 nothing
  std::vector<int> RentID;
  Ref<Object> Rent_TagScene_Obj;  // the area to which it delivers; gives the next two
  std::string Rent_TagSceneID, Rent_TownName;
  float Rent_Pos_x = 0, Rent_Pos_y = 0, Rent_Rot_z = 0, Rent_Coordinates_X = 0, Rent_Coordinates_Y = 0;

  std::vector<std::string> ShoutSay_Roll;     // one is called out every 21 to 30 s
  std::vector<Ref<Object>> ShoutAddObj_Roll;  // one is spawned likewise

  int Move_on = 0;          // 1: it walks
  Ref<Object> Move_TagObj;  // to this; without one, round its start
  float Move_Speed = 0, Rot_Speed = 0, Move_Range = 0;
  bool IsInLand = false, IsInSky = false, IsInWater = false, IsInLandAndWater = false, IsInHumanAndWater = false;
  Ref<engine::Animator> Npc_an;  // with the states "Move" and "Wait"

  Ref<Object> Tip_apc, MapTip_obj, Tip_Use_obj;  // quest marker, map marker and use hint; made when not given
  bool IsStay_on = false;                        // the player's body is within its trigger

  void NpcSay();
  // Opens its own conversation; without one it says its remark, if it has any.
  void speakForItself();
  void SetLayer(int ID);
  void ClearTip();

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void step() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void pressed() override;
  void lateFrame() override;
  void disabled() override { ClearTip(); }

 private:
  void check();
  bool isInItsWindow() const;
  void shout();
  void leaveIfUnsafe();
  void say(const std::string& line, int lifetime = 2) const;
  void complainOfHit();

  void speakScript();
  void speakAsPasserby();
  void drawRemark();
  void offerGoods() const;
  void offerRental() const;

  void stroll();
  void follow();
  void walkTo(Vec2 target, float speed);
  void play(const char* state);

  float ReTurnCD = 1;     // s since the last check; the first comes at once
  float toPlayer_V3 = 0;  // distance from the player at that check
  int ShoutSay_timer = 0, ShoutAddObj_timer = 0;

  Vec2 Start_v3, run_on_tag;  // where it began, and where it strolls to
  float timer_run = 0;        // s toward the next such place
  bool Move_TagObj_IsStay_on = false;
  bool Waitting = false;  // it has bumped into something and pauses
  float Wait_cd = 0;
};
