#include "save/Game_Save.h"

COMPONENT(Game_Save);
