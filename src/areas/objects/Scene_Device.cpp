#include "areas/objects/Scene_Device.h"

COMPONENT(Scene_Device);
