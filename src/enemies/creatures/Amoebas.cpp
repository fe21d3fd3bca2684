#include "enemies/creatures/Creature.h"

namespace {
constexpr int kAttackPerGeneration = 30;
constexpr float kSmallestSpeedBonus = 0.5f;
constexpr float kBank = 5;  // how far it may have come from where it last stood dry
}  // namespace

// It sucks the life out of what it touches. Killed, it divides into two smaller and quicker ones, down to the first
// generation. Its file gives Exp, Gold, health and defence for that one; they grow with Amoeba_Num.
class Amoeba : public Creature {
 public:
  int Amoeba_Num = 1;
  Ref<Object> Amoeaba_obj;      // the next smaller generation
  std::vector<Drop> rareDrops;  // likelier by Amoeba_Num

  void fields(Fields& f) override {
    Creature::fields(f);
    f("Amoeba_Num", Amoeba_Num);
    f("Amoeaba_obj", Amoeaba_obj);
    f("rareDrops", rareDrops);
  }

  void validate(Problems& problems) override {
    Creature::validate(problems);
    const Amoeba* next = Amoeaba_obj ? Amoeaba_obj->find<Amoeba>() : nullptr;
    problems.require(Amoeba_Num == (next ? next->Amoeba_Num + 1 : 1), "Amoeaba_obj is not the next smaller generation");
  }

 protected:
  void prepare() override {
    for (int* number : {&Exp, &Gold, &stats().Hp_max, &stats().Def_value}) *number *= Amoeba_Num;
    teeth.Atk += kAttackPerGeneration * Amoeba_Num;
    stats().BodySize = Amoeba_Num > 3 ? 3 : 2;
    for (Drop& drop : rareDrops) drop.rate /= Amoeba_Num;
    drops.insert(drops.begin(), rareDrops.begin(), rareDrops.end());
    Creature::prepare();
    Speed_temp += kSmallestSpeedBonus / float(Amoeba_Num);
  }

  // A hit keeps it from biting, but not from creeping on.
  void runOn() override {
    turn(turnRate);
    if (Firing) return;
    play("Run");
    advance(Speed);
  }

  void die() override {
    if (Amoeaba_obj) divide();
    Creature::die();
  }

  // The whole family counts as one kill.
  void recordKill() override {
    if (Amoeba_Num == largest()) Creature::recordKill();
  }

 private:
  // On dry ground: a half that had a foot in the water from the first would be taken for drowned.
  void divide() const {
    shout("细胞分裂", 1);
    const Vec2 here = object().place(), dry = stats().SavePos;
    const Vec2 place = distance(here, dry) < kBank ? dry : here;
    for (int half = 0; half < 2; ++half)
      instantiate(*Amoeaba_obj, place, object().angle()).get<Amoeba>().BeHit_InOut = Seeing;
  }

  virtual int largest() const { return 1; }  // the generation that spawn points create
};
COMPONENT(Amoeba);

class Npc_Amoeba_1 : public Amoeba {
  int largest() const override { return 4; }
};
COMPONENT(Npc_Amoeba_1);

class Npc_Amoeba_2 : public Amoeba {
  int largest() const override { return 5; }
};
COMPONENT(Npc_Amoeba_2);
