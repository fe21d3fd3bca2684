#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// What storm clouds have in common: bolts that strike one by one, each on a clock of its own.
class Lightning : public Component {
 public:
  Ref<Object> User_obj;                        // whose the strikes are
  std::vector<Ref<Object>> ThunderEffect_obj;  // the bolts
  Ref<Object> Hit_obj;                         // template of a strike
  Ref<Object> Warning_obj;                     // template that marks its place a second before

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  struct Storm {
    std::string side;
    int attack;
    float interval;        // a bolt rests between one and two of these
    int scatter;           // of the strikes, in tenths of a unit
    const Object* target;  // none: it strikes round itself
    float reach;           // a target farther off is spared
  };

  void thunder(const Storm& storm);  // once a step

 private:
  struct Bolt {
    float Hit_cd = 0;
    Vec2 aim;  // where it strikes next, from the centre
    Ref<Object> warning;
  };
  std::vector<Bolt> bolts;

  void warn(Bolt& bolt, bool due, Vec2 place);
};
