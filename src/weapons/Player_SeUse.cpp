#include "weapons/Player_SeUse.h"

#include "combat/shots/Bullet_Track.h"
#include "core/behaviours/Lifetimes.h"
#include "party/Game_Hunter.h"
#include "vehicles/Player.h"

COMPONENT(Player_SeUse);

void Player_SeUse::fields(Fields& f) {
  WeaponSlot::fields(f);
  f("Waves", Waves);
  f("WaveGap", WaveGap);
}

float Player_SeUse::cooldownSkill() const { return Game_Hunter::Skill_TankSeCD; }

bool Player_SeUse::isUsable() const { return WeaponSlot::isUsable() && tank().Naijiu_Cpu >= 1; }

void Player_SeUse::payForLaunch() {
  requested() = false;
  --shells();
}

void Player_SeUse::launchAndPay() {
  beginShot();
  arm();
  launch();
  payForLaunch();
}

void Player_SeUse::pattern() {
  CanFire = isReady();
  if (!CanFire || !requested()) return;
  launchAndPay();
  recoil(Recoil);
}

void Player_SeUse::launch() {
  Fire_Effect(*Hitdian.front());
  for (int wave = 0; wave < Waves; ++wave) {
    const float wait = WaveGap * float(wave);
    for (const Ref<Object>& tube : Hitdian) {
      Object& missile = Shots->release("Fly", *tube);
      if (Bullet_Track* track = missile.find<Bullet_Track>()) track->Wait_Timer = wait;
      if (Shots->object().child("Glow"))
        Shots->release("Glow", missile, &missile).get<DestroyAdd2>().timer = wait + 0.5f;
    }
  }
}
