#pragma once

#include <string>

#include "engine/engine.h"

// The combat dog's lasting state, and the maker of its two bodies. Whoever gives the hunter the dog sets User_Pet_Num
// and raises both requests; the rest is read from the stores, and the player is asked for a name.
class Game_Pet : public Component {
 public:
  enum Order : int { kFollow, kAttack, kDefend };

  static inline bool ReTurn = false;     // request: recompute and save
  static inline bool ReTurn_on = false;  // request: create the dog's bodies anew

  static inline int User_Pet_Num = 0;        // 0 no pet, 1 the dog
  static inline int User_Pet_State_Num = 0;  // its Order
  static inline std::string Pet_Name;
  static inline std::string Pet_iconName;
  static inline int Pet_Lv = 0;
  static inline int Pet_Exp = 0;
  static inline int Pet_ExpNext = 0;
  static inline int Pet_State = 0;  // condition, 1 to 5
  static inline std::string Pet_StateString;
  static inline int Pet_Value_ActionPower = 0;  // stamina
  static inline int Pet_Value_ActionPowerMax = 0;
  static inline int Pet_Value_LikePower = 0;  // affection, 0 to 100
  static inline int Pet_Atk = 0;
  static inline int Pet_ArmsAtk = 0;
  static inline float Pet_Speed = 0;
  static inline float Pet_See_Value = 0;
  static inline int Pet_Skin = 0;
  static inline int Pet_ZB_Head_Num = 0, Pet_ZB_Arms_Num = 0, Pet_ZB_Body_Num = 0, Pet_ZB_Claw_Num = 0;
  static inline int Pet_Dead = 0;     // times it was lost
  static inline std::string Pet_Say;  // its idle line in the menu

  static inline bool InTank_on = false;       // it rides on the tank
  static inline Vec2 Apc_ComeBack_V3;         // where the walking dog is to reappear
  static inline Vec2 Pet_v3;                  // where the walking dog is
  static inline Ref<Object> Pet_obj_Tag;      // the walking dog
  static inline Ref<Object> Pet_Sit_obj_Tag;  // the dog seated on the tank

  static void Save_Exp(int Value);  // one level at most; the next recompute looks for another
  // Through its eyes the hunter can speak to nobody: it barks instead. Yes: he does look through them.
  static bool barksAt(const Object& listener);
  static float gunInterval() { return 0.8f - 0.06f * float(Pet_State); }

  Ref<Object> Apc_Pet_1_obj, Apc_Pet_1_SitTank_obj;  // the templates of its bodies

  void fields(Fields& f) override;
  void started() override;
  void lateFrame() override;

 private:
  void load();
  void recompute();
  void makeBodies();

  float timer = 3;  // s since the last recompute
  bool isLoaded = false;
};
