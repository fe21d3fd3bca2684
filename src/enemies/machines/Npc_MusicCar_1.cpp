#include "core/Game.h"
#include "enemies/machines/Machine.h"

namespace {
constexpr float kCheerEvery = 30, kCheerSeconds = 10, kCheerRate = 0.5f;
constexpr int kCheerAttack = 50, kCheerHealing = 500;
}  // namespace

// The raiders' stage on wheels. It keeps its distance and plays its side into a frenzy; its loudspeakers hurt only
// those who come right up to them.
class Npc_MusicCar_1 : public Machine {
 public:
  Ref<Object> Bullet_buff;  // seen and heard at each cheer
  float Buff_cd = 0;        // s of fighting since the last

  void fields(Fields& f) override {
    Machine::fields(f);
    f("Bullet_buff", Bullet_buff);
    f("BeHit_InOut", BeHit_InOut);
  }

  void validate(Problems& problems) override {
    Machine::validate(problems);
    problems.require(bool(Bullet_buff), "Bullet_buff is not set");
  }

 protected:
  void prepared() override {
    Machine::prepared();
    if (BeHit_InOut) stayAngryFor(1004);
  }

  void chase(Object& target) override {
    Machine::chase(target);
    if (hasPassed(Buff_cd, kCheerEvery)) cheer();
  }

  void steer() override {
    Rot_z = headingTo(Tag_V3) + swerve();
    if (toTag_V3 <= float(See_Num / 2)) reversal.Speed_RD = true;
  }

  void workGun() override {
    gun.warn(toTag_V3 < float(See_Num / 3 + 1));
    if (toTag_V3 < float(See_Num / 3)) work(gun);
  }

 private:
  void cheer() const {
    const std::string& Name = stats().Name;
    for (const Ref<Object>& unit : Game::Npc_all) {
      RoleAttributes* fan = statsOf(unit);
      if (!fan || distance(unit->place(), object().place()) >= float(See_Num)) continue;
      fan->MoveSpeedUp(kCheerRate, kCheerSeconds, Name);
      fan->DefRateUp(kCheerRate, kCheerSeconds, Name);
      fan->AtkUp(kCheerAttack, kCheerSeconds, Name);
      if (!fan->IsMechanics) fan->HpUp(kCheerHealing);
    }
    shout(Name + "：来吧，战斗吧！");
    instantiate(*Bullet_buff, object().place());
  }
};

COMPONENT(Npc_MusicCar_1);
