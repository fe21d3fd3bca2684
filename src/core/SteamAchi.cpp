#include "core/SteamAchi.h"

COMPONENT(SteamAchi);
COMPONENT(SteamManager);
COMPONENT(FootWalking_Set);
