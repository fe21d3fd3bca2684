#pragma once

#include "vehicles/FittedGun.h"
#include "vehicles/Vehicle.h"

// A vehicle whose file says what it carries, and which fires its guns itself: a rented tank or a ship.
class FittedVehicle : public Vehicle {
 public:
  // The model.
  int ID = 0;
  std::string Tip;  // its description
  int Use_Lv = 0;
  int Size = 2;
  float Rate = 0;  // the share of every bounty that the rental service keeps
  int Miss = 0, CritValue = 0, DebuffResist = 0;
  bool Immune_Debuff_Def = false, Immune_Debuff_Engine = false, Immune_Debuff_Move = false, Immune_Debuff_Auto = false,
       Immune_Debuff_Corrosion = false, Immune_Debuff_Ice = false, Immune_Debuff_Emp = false;
  int TankMass = 100;

  // Its guns, by slot, and its turrets.
  std::vector<FittedGun> guns;
  PerSlot<float> Fire_Weapon_Cd_Max{}, Fire_Weapon_cdTemp{};  // of a held gun: s between shots, and s gathered
  PerSlot<bool> Weapon_CanToSky{};                            // its next shot goes for a flier
  float Fire_Range_temp = 0;                                  // added to every range
  std::vector<Ref<Object>> Paotai_obj;
  std::vector<float> Paotai_obj_ClampRot;  // degrees that each swings to either side; 0 or missing: all round
  std::vector<float> Paotai_obj_startRot;  // how each rests on the hull
  std::vector<float> Paotai_rot_z;         // the heading that each wants
  float Tag_BodySize = 0;
  bool Tag_IsInSky = false;
  bool InSeeRot_on = false;  // the last turret points at the target
  bool Hitting = false;      // it is in recoil

  std::string SpecialWeaponID, SpecialWeapon_Name;
  bool SpecialWeapon_on = false, SpecialWeapon_can = false;
  float SpecialWeapon_cd = 6;
  int SpecialWeapon_Bullet = 0, SpecialWeapon_BulletMax = 0;
  std::string AuxiliaryDeviceID, AuxiliaryDevice_Name;
  bool AuxiliaryDevice_on = false, AuxiliaryDevice_can = false;
  float AuxiliaryDevice_cd = 6;

  // Works out what its parts add up to.
  virtual void Check();
  void ReTurnView() override;
  // The share of its model's reload that the hunter's skill saves a slot.
  float reloadSkill(int slot) const;

  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  Ref<Object> Light;
  Ref<Object> Effect_track;

  // Once, when it is made: Check, and the turrets' rests.
  void assemble();
  // Health, armour, shells and durabilities stand in the plain store under "<prefix>Hp" and so on.
  void storeAsNew(const std::string& prefix, int health, int armour) const;
  void loadLiveValues(const std::string& prefix);
  void saveLiveValues();  // what has changed since
  // Check, the view, `park` for one that is not driven, and the stats anew.
  void rebuild();
  // Its loss costs rental score: so much for each level at the whole share, and 10000.
  void chargeForLoss(int perLevel) const;

  virtual void park() {}
  virtual void useDevice() {}  // in every step, after the guns
  // Parts whose stats the kind of vehicle changes, before they are added up.
  virtual void tuneParts() {}
  bool isRecoiling() const override { return Hitting; }
  void endRecoil() override { Hitting = false; }
  bool usesFitting() const override { return SpecialWeapon_on || AuxiliaryDevice_on; }
  void restTurrets() override;

 private:
  void readWeapon(int slot);
  void workFittings() final;
  bool isInRange(int slot) const;
  bool isServed(FittedGun::Needs needs) const;
  void workGun(int slot);
  Shooter shooter(int slot);
  void aimTurrets() final;
  void swing(std::size_t turret, float wanted, float most);
};
