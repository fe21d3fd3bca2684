#include "areas/seas/Map_ShipInRoom.h"

COMPONENT(Map_ShipInRoom);
