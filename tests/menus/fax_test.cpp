// The hunter's fixed-point fax from one area to another.
#include "hero/on_foot.h"
#include "items/Human_Weapon_all.h"
#include "save/round_trip.h"

namespace {

// He records a spot in the yard, walks to Lado and has himself sent back.
void faxBackToTheYard() {
  startOnFoot();
  play("at 12 -9\nwait 0.2");
  Human_Weapon_all::SetFixedPointFax();
  play("travel Scene_Lado OutDian_Scene_Lado_To_Out\nwait 3");
  Human_Weapon_all::GoFixedPointFax();
}

TEST(FixedPointFax, AGameExportedAfterItGoesOnAtTheSpot) {
  carrySave([] {
    faxBackToTheYard();
    ASSERT_TRUE(runUntil([] { return standsIn("Scene_TestYard"); }));
    play("wait 1\nexpect near 12 -9 0.5");
  });
  play("expect area Scene_TestYard\nexpect near 12 -9 0.5");
}

TEST(FixedPointFax, WhoLeavesTheGameWhileItChargesHasArrived) {
  carrySave(faxBackToTheYard);
  play("expect area Scene_TestYard\nexpect near 12 -9 0.5");
}

}  // namespace
