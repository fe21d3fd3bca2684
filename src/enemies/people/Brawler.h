#pragma once

#include "enemies/creatures/Creature.h"

// Somebody on foot who runs at his target and strikes it, now and then with his whole weight behind the blow.
class Brawler : public Creature {
 public:
  int lungesOneIn = 5;  // 0: never

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  void bite() override;
};
