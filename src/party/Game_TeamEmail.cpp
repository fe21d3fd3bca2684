#include "party/Game_TeamEmail.h"

COMPONENT(Game_TeamEmail);
