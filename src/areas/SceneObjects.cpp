#include "areas/SceneObjects.h"

COMPONENT(Scene_Catch_obj);
COMPONENT(Scene_Device);
COMPONENT(Scene_Use_obj);
COMPONENT(Scene_CanHit_obj);
