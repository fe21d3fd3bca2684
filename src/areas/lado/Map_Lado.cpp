#include "areas/lado/Map_Lado.h"

COMPONENT(Map_Lado);

void Map_Lado::fields(Fields& f) {
  f("Lado_inRoom_RentTank_on_obj", Lado_inRoom_RentTank_on_obj);
  f("Lado_inRoom_RentTank_off_obj", Lado_inRoom_RentTank_off_obj);
  f("Lado_MountainRange_obj", Lado_MountainRange_obj);
}

void Map_Lado::started() {
  if (Lado_inRoom_RentTank_on_obj && Lado_inRoom_RentTank_off_obj) {
    const bool renting = secure().getInt("GameOver_save") >= 5;
    Lado_inRoom_RentTank_on_obj->activate(renting);
    Lado_inRoom_RentTank_off_obj->activate(!renting);
  }
  if (Lado_MountainRange_obj) Lado_MountainRange_obj->activate(plain().getInt("FeederTask_00042_Save") > 6);
}
