#include "areas/objects/Scene_CanHit_obj.h"

COMPONENT(Scene_CanHit_obj);
