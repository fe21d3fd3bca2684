#include "areas/objects/Scene_Catch_obj.h"

COMPONENT(Scene_Catch_obj);
