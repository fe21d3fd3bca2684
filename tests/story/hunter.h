#pragma once
// The newcomer grown up: he finds his own way, circles what shoots at him, keeps his tank in order with what he earns,
// and sets out again after a defeat. He still has only the stick, the keys and the buttons.
#include "areas/newcomer.h"

class Hunter : public Newcomer {
 public:
  // What he was doing is given up.
  struct Defeat {};
  struct OutOfSupplies {};
  using Condition = std::function<bool()>;

  // What kind of player he is.
  struct Habits {
    bool obeys = false;        // he leaves the star ant until he is better prepared, never stays out without armour,
                               // and drives off when the stone rover's head is upon him
    bool opensCrates = false;  // the ten that he sets out with
    bool idles = false;        // for a third of the time
  };

  Habits habits;
  bool sparesShells = false;  // for a boss: he drives past what he can
  int defeats = 0, supplyRuns = 0;
  std::function<void(const std::string&)> note = [](const std::string&) {};

  using Newcomer::wanted;

  // On the road (hunter_on_the_road.cpp).
  void goTo(const std::string& area);
  void goTo(Vec2 goal, float within, const Condition& isDone = {});
  void talkTo(int figure);
  void openChest(int number);
  void scavenge(const std::string& area, Vec2 parking);             // on foot, in the heaps beside it
  void huntHere(const std::string& name, const Condition& isDone);  // or until none is left
  void duel(const std::string& boss, Vec2 ground);                  // he keeps to that ground, and lets it come
  void silenceTheCannon();
  void crossTheLocks();
  void changeBody();
  void revive();
  void settle();  // until nothing is left to read and the area stands

  // In town and in the menus (hunter_in_town.cpp).
  void visit(const std::string& town);
  bool isReady() const;   // for a boss
  bool hasPacks() const;  // of armour, for two minutes of it
  static std::string belongings();

 private:
  static const char* armourPack();  // the size that he carries by now

  void glance();
  void idle();
  void passGate(const std::string& toArea, bool intoTown);
  bool skirmish(Vec2 goal);
  void shootAt(const Object& foe, bool locks);
  void circle(const Object& foe, Vec2 ground);
  void steerAlong(Way& way);
  void backOff();
  void patchUp();
  Pathfinder::Dislike dislikes(Vec2 goal) const;

  bool fax(const std::string& town);
  bool tryPress(const std::string& button);
  bool pressInRow(const std::string& text, const std::string& button);
  void dismissTips();
  void closeMenus();
  void claimBounties();
  void repairAndSupply();
  void openCrates();
  void defendOnFoot();
  void sellScrap();
  void buyPacks();
  void buyParts();
  void reform();
  bool mountTheBest();
  void openPart(const char* tab, const std::string& part);
  void learnSkills();
  void bindQuickKeys();

  bool isHomebound = false;  // he is on his way to supplies already
  float lastPack = 0, idledAt = 0;
};
