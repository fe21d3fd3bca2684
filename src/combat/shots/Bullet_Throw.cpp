#include "combat/shots/Bullet_Throw.h"

#include "combat/Effects.h"
#include "combat/aim/Sides.h"
#include "combat/shots/Shots.h"
#include "core/Pacing.h"

COMPONENT(Bullet_Throw);

void Bullet_Throw::fields(Fields& f) {
  f("Name", Name);
  f("Atk_Num", Atk_Num);
  f("speed", speed);
  f("Dead_timer", Dead_timer);
  f("Effect_baozha", Effect_baozha);
  f("Box_tab", Box_tab);
}

void Bullet_Throw::started() {
  object().layer(Layer::SmallUnit);
  launch(object(), speed);
}

void Bullet_Throw::lateFrame() {
  if (Hit_on) return;
  Hit_on = hasPassed(timer, Dead_timer);
  if (Box_tab && timer >= Dead_timer / 2 && !std::exchange(Box_tab_on, true)) Box_tab->trigger(!Box_tab->trigger());
  if (!Hit_on) return;
  spawnAt(Effect_baozha, object());
  destroy(object());
}
