#include "party/allies/Apc_RwSister.h"

#include "dialogue/Vocabulary.h"

static const script::Questions questions{
    {"sisterDistance", {}, [](const script::Call&) { return Apc_RwSister::ToPlayer; }}};
