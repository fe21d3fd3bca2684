/*
 * The ants' behaviour is all in the header; this only registers them.
 */
#include "enemies/creatures/Ants.h"

COMPONENT(Npc_ant_1);
COMPONENT(Npc_ant_2);
COMPONENT(Npc_ant_3);
