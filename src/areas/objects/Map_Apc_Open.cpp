#include "areas/objects/Map_Apc_Open.h"

COMPONENT(Map_Apc_Open);
