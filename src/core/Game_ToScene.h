#pragma once

#include <string>

#include "engine/engine.h"

// Who a passage is made for (the third argument of ToScene).
enum Passage : int { kByLand = 0, kOnFootOnly = 1, kShipsOnly = 2 };

// What lies behind it (the fourth).
enum Destination : int { kTown = 0, kArea = 1, kNowhere = 2 };

// The one road to another area: at once, or after a second's teleport effect when IsFixed is set beforehand.
// It only raises the cover and names the target; the old area removes itself and Game loads the next.
class Game_ToScene : public Component {
 public:
  static inline std::string TagScene_ID, TagOutDian_ID;  // the pending request
  static inline int User_Num = 0;                        // its Passage
  static inline int TownOrScene = 0;                     // its Destination; a town becomes the recovery point
  static inline bool IsFixed = false;                    // the next request is a teleport
  static inline bool IsPointFax = false;                 // which ends at the hunter's recorded point
  static inline float Wait_timer = 0;
  static inline Ref<Object> OutDream_obj;     // template: the flash over the whole screen
  static inline Ref<Object> FixedEffect_obj;  // template: the glow round each traveller

  static void ToScene(const std::string& scene, const std::string& arrival, int passage, int destination);
  static void GoScene(const std::string& scene, const std::string& arrival, int passage, int destination);
  static void OutDream();  // wakes the stored body at its stored place
  // From the moment a change begins until the cover lifts over the new area.
  static bool isUnderWay();

  Ref<Object> OutDream_obj_tag, FixedEffect_obj_tag;

  void fields(Fields& f) override;
  void started() override;
  void frame() override;
};
