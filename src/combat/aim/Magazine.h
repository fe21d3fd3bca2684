#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/engine.h"

// Who fires, and with what strength, at the moment of a shot.
struct Shooter {
  Ref<Object> user;
  std::string side;
  std::string name;  // the source of its debuffs: hits of one gun refresh each other instead of adding up
  int attack = 0, crit = 0;
  int attackUp = 0;        // what a unit's buffs add to every attack,
  float attackRateUp = 0;  // and the share by which they raise it then
  bool superCrit = false;
  int superCritValue = 0;
  bool toSky = false, penetrate = false;
  float debuffLength = 1;  // the hunter's skill
  int level = 0;           // of the weapon's reform
  float cooldown = 0;
  std::optional<float> range;  // none: as the shot's file says
  Ref<Object> target;          // for missiles
  std::optional<float> life;   // s that they fly

  int strength(int base) const { return toInt((attackRateUp + 1) * float(attackUp + base)); }
};

// An ailment that a shot hands out. In a file: [kind, seconds, value], or by name with the rarer fields.
struct ShotDebuff {
  enum Kind {
    Def,
    Move,
    Fire,
    Poison,
    Blood,
    Ice,
    UnMiss,
    Dizzy,
    Emp,
    Engine,
    Auto,
    Sleep,
    Confusion,
    SuperCritResist,
    Corrosion,
    SuperPoison,
    Deadly,
    Destroy,
    SuckBlood
  };

  Kind kind = Def;
  float seconds = 0;
  float value = 0;     // for one that does damage, a share of the attack
  bool exact = false;  // the hunter's skill does not lengthen it
  float perLevel = 0;
  int roll = 0, rollStep = 1;  // 0 to roll - 1 steps are added to the value (to the seconds of a confusion)
  float stacksTo = 0;          // repeated slowing adds up to this
  int points = 0;              // damage that does not depend on the attack

  void fields(Fields& f);
};

// What one piece of a shot takes from the shooter. Speeds and strengths stand in the piece's own components.
struct Payload {
  enum Pierce { AsShooter, Always, Never };
  enum Crits { AllCrits, NoSuperCrit, NoCrit };

  int Atk = 0;                 // an attack of its own, in place of the shooter's
  int Crit = 0;                // likewise
  float share = 1;             // of the attack
  bool fixed = false;          // an area that hits again and again,
  bool everyCooldown = false;  // as often as the weapon could fire
  bool sky = true;             // false: it stays on the ground, whatever the target
  bool skyFlight = true;       // false: it hits fliers but does not climb
  Pierce pierce = AsShooter;
  Crits crits = AllCrits;
  bool ownerless = false;  // a mine: nobody is credited with it
  float range = 0;         // 0: the shooter's
  std::string suffix;      // makes its debuffs add to those of the other pieces
  std::vector<ShotDebuff> debuffs;

  void fields(Fields& f);
  // Arms a template, or something that is out already.
  void arm(Object& piece, const Shooter& shooter) const;
};

// The ammunition of a weapon or a unit. Its object's children are the pieces of a shot (a shell and its blast, say),
// linked among themselves; it names those that are armed before each shot. A shooter works on a copy of its own.
class Magazine : public Component {
 public:
  static Magazine& copyFor(const Object& source, const Component& owner);

  Object& piece(std::string_view name) const { return object().at(name); }
  const Payload& payload(const std::string& name) const { return payloads.at(name); }
  void arm(const Shooter& shooter) const;
  // A copy of a piece at the place and heading of a muzzle.
  Object& release(std::string_view name, const Object& muzzle, Object* parent = nullptr) const;

  void fields(Fields& f) override { f.whole(payloads); }
  void validate(Problems& problems) override;

 private:
  std::map<std::string, Payload> payloads;
};

// A place beside this one, up to `reach` away on each axis, in ten steps.
Vec2 scattered(Vec2 place, float reach);
