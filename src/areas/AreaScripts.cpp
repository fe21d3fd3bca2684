#include "areas/AreaScripts.h"

COMPONENT(Map_Apc_Open);
COMPONENT(Map_InTrain);
COMPONENT(Map_NewGrey_Lift);
COMPONENT(Map_ShipInRoom);
