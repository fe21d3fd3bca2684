#include "areas/train_line/Map_InTrain.h"

COMPONENT(Map_InTrain);
