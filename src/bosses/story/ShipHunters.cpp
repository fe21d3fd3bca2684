// Mesko and Elon, who get out of their tanks where the player has followed them into their ship.
#include "bosses/story/ShipHunter.h"
#include "combat/shots/Bullet_AddForce.h"
#include "core/Game.h"

// Between the bursts of his guns, bombs come that stop where their target stands.
class Rival : public ShipHunter {
 public:
  bool Defense_State = false;  // he dodges every hit, and not only half of them
  Gun bombs;
  Skill throwing;  // of one bomb, or of as many as there is time for

  void fields(Fields& f) override {
    ShipHunter::fields(f);
    f("Defense_State", Defense_State);
    f("bombs", bombs);
    f("throwing", throwing);
  }

 private:
  static constexpr float kFarthest = 10;

  void standDown() override { Game::Boss_on = false; }
  bool dodges() const override { return Defense_State || ShipHunter::dodges(); }

  void useSkills() override {
    if (fireBurst(Roll_on)) beginFiring();
    throwBombs();
  }

  void throwBombs() {
    if (recharges(throwing, Roll_on, !Firing) || toTag_V3 > throwing.reach) return;
    bombs.cool();
    const bool throws = canFire(bombs);
    if (throws) {
      bombs.arm(shooter()).get<Bullet_AddForce>().Speed = clamp(toTag_V3, 0.1f, kFarthest);
      bombs.fire(shooter());
      hasten(bombs);
      Npc_an->restart("Hit");
      beginFiring();
    }
    const bool isOver = throwing.lasts > 0 ? hasPassed(throwing.timer, throwing.lasts) : throws;
    if (!isOver) return;
    throwing.on = false;
    throwing.timer = float(randomInt(0, throwing.headStart));
  }
};
COMPONENT(Rival);

class Npc_Mesko : public Rival {};  // loud, broad, and with one great bomb at a time
COMPONENT(Npc_Mesko);

class Npc_Elon : public Rival {};  // he would rather be elsewhere, and hardly a hit finds him
COMPONENT(Npc_Elon);
