#include "areas/carla/Map_Utatok.h"

#include "core/Game.h"
#include "dialogue/Vocabulary.h"

// What conversations ask of the sand ship, and tell it.
namespace {

const script::Flags flags{
    {"Utatok_Use_on", &Map_Utatok::Use_on},
    {"Utatok_Link_on", &Map_Utatok::Link_on},
    {"Utatok_Apc_Show", &Map_Utatok::Apc_Show},
};

const script::Questions questions{
    {"aboardUtatok", {}, [](const script::Call&) { return Game::TagScene_ID.starts_with("Scene_Utatok"); }},
};

}  // namespace
