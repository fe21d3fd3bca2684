#include "bosses/story/StoryBoss.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "items/Game_Items.h"

// The stranger in the crater means no harm: it looks at its visitor, and lets itself be killed. What it holds out with
// its last strength begins a story.
class Npc_Boss_ET : public StoryBoss {
  void die() override {
    object().get<Body>().kind = Body::Kind::Kinematic;
    StoryBoss::die();
    plain().setInt("FeederTask_00021_Save", 1);
    UI_NpcSay::Say(100074);
    MainCamera::LookAtTagObj(object());
    Game_Items::Get_Items("Items_AirshipRecorder", 1, true);
  }
};
COMPONENT(Npc_Boss_ET);
