#include "areas/objects/Map_NewGrey_Lift.h"

COMPONENT(Map_NewGrey_Lift);
