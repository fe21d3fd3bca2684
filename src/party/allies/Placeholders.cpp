// People who never take the field. They have a name here and nothing else.
#include "engine/engine.h"

class Apc_Maga_1 : public Component {};
COMPONENT(Apc_Maga_1);
class Apc_Mesko_1 : public Component {};
COMPONENT(Apc_Mesko_1);
class Apc_Ampera_1 : public Component {};
COMPONENT(Apc_Ampera_1);
class Apc_Barzel_1 : public Component {};
COMPONENT(Apc_Barzel_1);
class Apc_Bennett_1 : public Component {};
COMPONENT(Apc_Bennett_1);
class Apc_Berg_1 : public Component {};
COMPONENT(Apc_Berg_1);
class Apc_Beth_1 : public Component {};
COMPONENT(Apc_Beth_1);
class Apc_Bornz_1 : public Component {};
COMPONENT(Apc_Bornz_1);
class Apc_Vodovu_1 : public Component {};
COMPONENT(Apc_Vodovu_1);
class Apc_EliaTank_1 : public Component {};
COMPONENT(Apc_EliaTank_1);
class Apc_Jeff_1 : public Component {};
COMPONENT(Apc_Jeff_1);
class Apc_Rani_1 : public Component {};
COMPONENT(Apc_Rani_1);
