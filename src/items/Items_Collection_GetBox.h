#pragma once

#include <string>
#include <vector>

#include "engine/draw/sprite.h"
#include "items/UseTarget.h"

// A place where the hunter gathers something by working at it for some seconds: plants, ore, scrap, fish.
// Every chance here is "one in so many"; 0 and 1 mean always.
class Items_Collection_GetBox : public UseTarget {
 public:
  static inline std::string Save_Items_Collection_Num;  // "1" for every saved spot that holds something

  // Its stock.
  int Instantiate_ByValueMax = 0;  // chance that the spot is there at all
  int GetValueMax = 1;             // gatherings left
  float GetValue_ReTurnTimer = 0;  // s until an empty spot regains one; 0: never
  bool DestroyByOver = true;       // it goes with its last gathering
  int SaveID = 0;                  // its place in the saved text; 0: not saved
  int TimeMax = 30;                // s between the tries of an empty saved spot to grow back
  Ref<Sprite> Hide_obj;            // what there is to gather
  bool CanGet = true;              // switched by a creature that carries the spot

  // What it gives: one of each list, and of that from min to below max.
  std::vector<std::string> GetItems, OtherGetItems;
  int GetItems_min = 1, GetItems_max = 1;
  int OtherRoll = 0;  // chance of the second item
  int OtherGetItems_min = 1, OtherGetItems_max = 1;

  // What it takes.
  std::string NeedItems_1, NeedItems_2;      // tools
  int DestroyRoll_1 = 0, DestroyRoll_2 = 0;  // chance that a gathering wears one out
  std::string DestroyIfHave;                 // an item that is lost if the hunter has it
  float NeedTimer = 10;                      // s of work
  bool FalseByFire = true;                   // a fight interrupts it
  int User = 0;                              // 1: so does getting into a vehicle
  bool NoNeedAngle = false;                  // it need not be faced

  std::string StartTip = "开始采集", FinishTip = "已采集完毕";
  std::vector<std::string> Say;  // the hunter's remarks at work

  void SetValueMax(int value);  // restocks a saved spot
  void IsStart();               // begins the work
  void IsFalse();               // interrupts it

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  void started() override;
  void pressed() override;
  void lateFrame() override;
  void disabled() override;

 protected:
  bool isForVehicles() const override { return false; }
  bool needsFacing() const override { return !NoNeedAngle; }

 private:
  bool isEmpty() const { return GetValueMax < 1; }
  void showStock();
  void regrow();
  void workASecond();
  bool stopIfHindered();
  void finish();

  float timer = 0;                       // s towards the next try to grow back
  float GetValue_ReTurnTimer_timer = 0;  // s towards the next gathering
  float Check_timer = 0;                 // s towards the next second of work
  float Get_timer = 0;                   // s of work done
};
