#include "enemies/people/Brawler.h"
#include "enemies/people/Gunman.h"

class Npc_Bandit : public Gunman {};  // of the desert, with a machine pistol
COMPONENT(Npc_Bandit);

class Npc_Rogue1 : public Brawler {};  // of the ruins, with a length of pipe
COMPONENT(Npc_Rogue1);
