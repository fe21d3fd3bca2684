#include "party/Game_Pet.h"

COMPONENT(Game_Pet);
