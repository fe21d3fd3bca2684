#include "areas/objects/Scene_Use_obj.h"

COMPONENT(Scene_Use_obj);
