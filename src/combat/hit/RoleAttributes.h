#pragma once
#include <array>
#include <string>
#include <vector>

#include "combat/aim/Sides.h"
#include "engine/draw/sprite.h"
#include "engine/engine.h"

// The stats of a unit of any side: who it is, how much it can take, and every buff and ailment on it. It also keeps the
// unit's tint, shadow, map marker and prompts. It never plays a death: the unit's own script watches Hp for that.
class RoleAttributes : public Component {
 public:
  // Identity and side.
  bool On = true;        // off: damage, healing, buffs and most debuffs are refused
  float ReTurnCD = 1;    // s towards the next one-second tick
  std::string UserType;  // a UnitKind, or empty for something that only talks
  std::string Name;
  std::string ID;
  std::string IconName;
  int ApcID = 0;  // row of the roster that supplies Name, ID, IconName and Job
  std::string Job;
  std::string TeamSet_StateTemp;  // a companion's pending order state
  std::string TeamSet_StateNow;   // and the one shown
  bool IsInvincible = false;
  bool IsBoss = false;
  bool IsRare = false;
  bool IsElite = false;
  bool IsMechanics = false;
  bool IsInSky = false;
  bool IsScene = false;  // part of the scenery: refuses buffs and most debuffs
  bool IsNeutral = false;
  bool IsNeutral_Cancel = false;  // a neutral body has run over somebody
  bool IsHide = false;            // burrowed or camouflaged
  bool IsHideInWater = false;     // submerged
  bool IsInMobileStation = false;
  std::string Roles_Type1;  // rank and kind, as the target bar shows them
  std::string Roles_Type2;
  std::string HitTag;  // the side it gives its shots; swapped while it is confused
  std::string Start_FindTag;
  std::string Start_HitTag;
  int GroupingTeamID = 0;  // in a group fight, members of one group leave each other alone
  int BodySize = 0;        // 1 to 4

  // What it stands on.
  bool IsInHuman = false;
  bool IsInLand = false;
  bool IsInWater = false;
  bool IsInSceneBian = false;
  bool IsInAirFall = false;
  bool IsInIce = false;
  bool IsStay_on = false;                    // the player's body touches it
  bool IsStay_SceneAndSceneBian_on = false;  // it touches an obstacle, or ground that it may not stand on

  // Where it can go.
  bool IsInLandAndWater = false;
  bool IsInHumanAndWater = false;
  bool PosOnlyInWater = false;
  int CanToLand = 0;
  int CanToSky = 0;
  int CanToInWater = 0;

  // Health.
  int Sp = 0;  // armour points of the player's vehicle, lost before health
  int Sp_max = 0;
  int Hp = 0;
  int Hp_max = 0;
  int Mp = 0;  // the hunter's energy
  int Mp_max = 0;
  bool HpUp_ByDead = false;  // healing works on the dead too
  float Rage_power = 1;      // 1 to 4, rising as health falls: hardens defence and resistance
  bool Rage_InNight = false;
  bool Rage_InNightByHpDown = false;

  // Defence.
  int Def_value = 0;
  int Def_all_temp = 0;  // defence points with rage and buffs
  float Def_all = 0;     // the share of a hit that they take away
  float Def_SpHp = 1;    // 1.5 for the player's vehicle once its armour is gone
  int Def_view = 0;      // the figure that the screens show
  int BeHit_Down_value = 0;
  int BeHit_Down = 0;  // taken off every hit, with rage and buffs
  int Miss_value = 0;
  int Miss_min = 0;  // chance to dodge in percent, with smoke and ailments
  int Debuff_resist_value = 0;
  int Debuff_resist = 0;     // one debuff in so many lands, and it is weaker by half a percent for each
  int SuperCrit_resist = 0;  // percent off the chance of a super-critical hit

  // The last hit.
  enum HitKind { NormalHit = 1, CriticalHit, SuperCriticalHit, ShieldedHit, DodgedHit };
  bool BeHit_On = false;  // read and cleared by the unit's script
  int BeHit_Atk = 0;
  int BeHit_TipType = 0;  // a HitKind
  bool DeadBySnipe = false;

  // Immunities.
  bool IsImmune_Hit = false;
  bool IsImmune_Hit_Tip = false;  // hits still arrive, so that the player is told they do nothing
  bool IsImmune_Debuff = false;
  bool Immune_Debuff_Def = false;
  bool Immune_Debuff_Engine = false;
  bool Immune_Debuff_Move = false;
  bool Immune_Debuff_Auto = false;
  bool Immune_Debuff_Dizzy = false;  // and sleep
  bool Immune_Debuff_Corrosion = false;
  bool Immune_Debuff_Poison = false;  // strong poison too
  bool Immune_Debuff_Fire = false;
  bool Immune_Debuff_Blood = false;
  bool Immune_Debuff_Ice = false;  // and freezing
  bool Immune_Debuff_Emp = false;
  bool Immune_Debuff_InIce = false;  // it does not slide

  // What the unit's script multiplies and adds.
  float MoveSpeed_rate = 0;
  float RotSpeed_rate = 0;
  bool State_Inaction = false;  // stunned, asleep, frozen or shut down

  // The buff table: one slot for each source and type. It grows up to Buff_MaxList slots and is never compacted.
  int Buff_MaxList = 100;
  std::vector<std::string> Buff_UserName;
  std::vector<std::string> Buff_TypeName;
  std::vector<float> Buff_Value;
  std::vector<float> Buff_Timer;

  // Its sums.
  int Buff_AtkUp_Value = 0;
  float Buff_AtkRateUp_Value = 0;
  int Buff_DefUp_Value = 0;
  float Buff_DefRateUp_Value = 0;
  float Buff_MoveSpeed_rateUp = 0;
  float Buff_RotSpeed_rateUp = 0;
  float Buff_WeaponCD_Value = 0;  // -1 to 1, as the next two; a positive value shortens the cooldown
  float Buff_SpecialWeaponCD_Value = 0;
  float Buff_AuxiliaryDeviceCD_Value = 0;
  bool Debuff_Def_on = false;  // armour break
  float Debuff_Def_timer = 0;
  float Debuff_Def_rateDown = 0;
  bool Debuff_Move_on = false;  // slowed
  float Debuff_Move_timer = 0;
  float Debuff_MoveSpeed_rateDown = 0;
  bool Debuff_Corrosion_on = false;
  float Debuff_Corrosion_timer = 0;
  int Debuff_Corrosion_value = 0;
  bool Debuff_Poison_on = false;
  float Debuff_Poison_timer = 0;
  int Debuff_Poison_value = 0;
  bool Debuff_SuperPoison_on = false;
  float Debuff_SuperPoison_timer = 0;
  int Debuff_SuperPoison_value = 0;
  bool Debuff_Fire_on = false;
  float Debuff_Fire_timer = 0;
  int Debuff_Fire_value = 0;
  bool Debuff_Blood_on = false;  // bleeding; it also halves healing
  float Debuff_Blood_timer = 0;
  int Debuff_Blood_value = 0;
  bool Debuff_UnMiss_on = false;  // dodges less
  float Debuff_UnMiss_timer = 0;
  int Debuff_UnMiss_value = 0;

  // Buffs with a timer of their own.
  int Buff_AThood_Value = 0;  // shield points, lost before anything else
  float Buff_AThood_timer = 0;
  Ref<Object> Buff_AThood_obj;
  float Buff_Power_timer = 0;
  float InSmoke_tiemr = 0;

  // Ailments with a timer of their own.
  bool Debuff_Engine_on = false;  // a vehicle cannot drive
  float Debuff_Engine_timer = 0;
  bool Debuff_Auto_on = false;  // a vehicle's automatic weapons stop
  float Debuff_Auto_timer = 0;
  bool Debuff_Dizzy_on = false;
  float Debuff_Dizzy_timer = 0;
  bool Debuff_Sleep_on = false;
  float Debuff_Sleep_timer = 0;
  bool Debuff_Ice_on = false;  // chilled
  float Debuff_Ice_timer = 0;
  bool Debuff_Freeze_on = false;  // frozen solid
  float Debuff_Freeze_timer = 0;
  int Debuff_Freeze_Value = 0;  // chill built up towards freezing
  Ref<Object> Debuff_Freeze_obj;
  bool Debuff_Emp_on = false;  // a machine is shut down
  float Debuff_Emp_timer = 0;
  Ref<Object> Debuff_Electric_obj;
  bool Debuff_TankNoDown_on = false;  // a vehicle can be neither boarded nor left
  float Debuff_TankNoDown_timer = 0;
  bool Debuff_Confusion_on = false;  // it hunts and hits its own side
  float Debuff_Confusion_timer = 0;
  float Debuff_Scene_Move_timer = 0;  // wading through sand or mud
  float Debuff_Scene_MoveSpeed_rateDown = 0;
  bool IsCaught = false;  // held by a trap, which must say so again after every tick
  bool IsImmuneCaught = false;
  float IsImmuneCaught_timer = 0;

  // The last instant damage of each sort.
  int Debuff_Deadly_value = 0;
  int Debuff_Destroy_value = 0;
  int Debuff_SuperCritResist_value = 0;
  int Debuff_Damage_value = 0;  // waits for the player's tank to turn it into damaged parts

  // The body.
  float Start_LinearDrag = 0;
  float Start_AngularDrag = 0;
  bool Start_DragSetMin = true;  // the drags are at least 1
  float Drag_SetRate = 1;
  float Drag_SetRate_timer = 0;
  float FreezeRotation_timer = 0;  // s since something set it spinning
  Vec2 Start_localScale{1, 1};
  Vec2 InIce_Forward;
  Vec2 InIce_LastPos;
  float InIce_SpeedValue = 0;  // the last frame's travel
  float InIce_Value = 0;       // slide still to come
  bool IsLoser = false;        // so weak that a bigger machine crushes it
  bool Pressure_on = false;    // old enough to be crushed
  float Pressure_timer = 0;
  bool SavePos_on = false;
  Vec2 SavePos;                 // where it last stood on ground of its own
  Ref<Object> NowScene_obj;     // the area it last saw
  std::string AirFall_SceneID;  // the area it is falling into
  bool AirFall_on = false;
  float AirFall_timer = 0;

  // Its look.
  std::vector<Ref<Sprite>> Sprite_all;  // the pictures that tints apply to
  Color Sprite_Color_default{1, 1, 1, 1};
  Color Sprite_Color_behit{1, 0.9f, 0.9f, 1};
  Color Sprite_Color_red{1, 0.6f, 0.6f, 1};
  Color Sprite_Color_blue{0.5f, 0.8f, 1, 1};
  Color Sprite_Color_grey{0.5f, 0.5f, 0.5f, 1};
  Color Sprite_Color_purple{0.9f, 0.6f, 1, 1};
  Color Sprite_Color{0, 0, 0, 0};  // the tint in force
  float Sprite_timer = 0;          // s until it fades
  float Sprite_size = 0;           // size of the ice around it in hundredths of a unit; 0: that of its picture
  bool IsAlpha = false;            // request: be translucent
  float Sprite_Alpha = 1;
  Ref<Sprite> Sprite_Shadow;  // the pictures that cast its shadows
  Ref<Sprite> Sprite_Shadow_other;
  Ref<Object> Shadow_obj;
  Ref<Object> Shadow_obj_other;
  bool Canying_on = false;  // request: leave after-images for a moment
  float Canying_cd = 0;
  float Canying_timer = 0;
  int SuperArmor_value = 0;  // pulses left, during which nothing pushes it
  float SuperArmor_cd = 0;
  Ref<Object> SuperArmor_obj_Tag;  // the last pulse
  Ref<Object> an_Rot_obj;          // a turning part, for the unit's script

  // Markers and prompts.
  bool CanLock = true;       // may be locked as a target, and shows on the map
  Ref<Object> Tip_Type_obj;  // the map marker
  std::string Tip_Type;      // the tag it was made for
  Ref<Object> MapTip_obj;    // a townsperson's marker
  bool TipTag_obj_on = false;
  Vec2 MovePos;  // where a companion was sent
  Ref<Object> Move_Tip;
  bool Move_TipOn = false;
  Ref<Object> Tip_TeamUse_obj;
  Ref<Object> Tip_Use_obj;
  bool IsUseTip_On = false;    // the unit's script wants the use prompt
  bool IsUseTip_Back = false;  // and hears here that the player used it
  bool IsCanRideUse = false;   // a vehicle that can be boarded
  Ref<Object> Tip_CanIn_obj;

  // Talk.
  int NpcSay_Num = 0;                    // its conversation, or
  std::vector<std::string> NpcSay_List;  // remarks to pick from
  bool NpcSay_List_ShowName = true;
  bool NpcSay_NeedNear = false;
  bool MistakenHit_Say_on = true;  // it may complain about friendly fire
  std::vector<std::string> MistakenHit_Say_obj;

  // For the unit's script and the shots that meet it.
  bool Skill_Ready = false;
  bool Skill_Use = false;
  bool IsFindDanger = false;
  bool IsKeepFight = false;
  bool IsUsing = false;
  bool RemoveTeamHitInFiring = false;         // in a fight, friendly shots pass through it
  bool IsBeAllHit = false;                    // shots of every side hurt it
  std::vector<Ref<Object>> CanHit_Other_obj;  // arrows and charges that stick in it
  int CanHit_Other_timer = 0;

  // One piece of a bigger unit passes its hits on to this host.
  Ref<Object> TagObj;
  float HitValueToTag_Rate = 1;

  // Death.
  Ref<Object> Dead_obj;  // template that takes its place
  Ref<Object> Dead_Fire_obj;
  bool Reward_on = true;
  bool GetItems_on = false;  // a boss's material has been rolled

  // May be called again whenever the stats change: only a unit without health is refilled.
  void Input(const std::string& userType, const std::string& name, const std::string& iconName, int hpMax,
             bool isInvincible, bool isBoss, bool isMechanics, bool isInSky, int bodySize, int defence, int dodge,
             int flatReduction, int debuffResist, bool immuneDef = false, bool immuneEngine = false,
             bool immuneMove = false, bool immuneAuto = false, bool immuneDizzy = false, bool immuneCorrosion = false,
             bool immunePoison = false, bool immuneBlood = false, bool immuneIce = false, bool immuneEmp = false);
  // Works out everything that follows from the base stats, rage, buffs and ailments.
  void RoleAttributes_ReTurn();
  // Moves the unit to a physics layer, with those of its parts that have none of their own.
  void SetLayer(int layer);
  // Makes the map marker anew.
  void TipType(const std::string& Type);
  void ClearTip();
  // Adds a picture to those that are tinted.
  void Sprite_Set(Ref<Sprite> sprite);
  void Sprite_ReTurn(Color color, float timer);

  // A hit: spread, shield, dodge, defence and criticals.
  void HpDown(int Value, int Crit, bool SuperCrit, bool isNpcView, Ref<Object> HitByObj, int SuperCrit_Value);
  // Damage that nothing wards off; its number is shown behind Tip.
  void HpDownIsReal(int Value, const std::string& color, const std::string& Tip);
  // Repairs a machine by about Value, and heals the living by ten times as much.
  void HpUp(int Value);
  // Shows the unit in the target bar.
  void NpcView();
  void MistakenHit_Say();
  void BeHitCancelBuff();

  // Buffs. Rates are fractions; different sources add up, one source keeps its best.
  void MoveSpeedUp(float Value, float Timer, const std::string& UserName);
  void DefRateUp(float Value, float Timer, const std::string& UserName);
  void AtkRateUp(float Value, float Timer, const std::string& UserName);
  void RotSpeedUp(float Value, float Timer, const std::string& UserName);
  void AtkUp(int Value, float Timer, const std::string& UserName);
  void DefUp(int Value, float Timer, const std::string& UserName);
  void WeaponCD(float Value, float Timer, const std::string& UserName);
  void SpecialWeaponCD(float Value, float Timer, const std::string& UserName);
  void AuxiliaryDeviceCD(float Value, float Timer, const std::string& UserName);
  void InSmoke(float Timer);
  void AThood(int Value, float Timer);
  void PowerTimer(float Timer);
  // Lets every buff and ailment run out.
  void ClearBuff();
  // The status tick: so many seconds pass. With 0 it only adds everything up again.
  void ReTurn_Buff(int timer);
  void BeHitCancel_Debuff_Fire(int timer);
  void BeHitCancel_Debuff_Ice(int timer);

  // Debuffs that can be resisted. With IsAbs they always land; isNpcView shows the unit in the target bar.
  void Debuff_Def(float Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_Engine(float Timer, bool isNpcView, bool IsAbs);
  void Debuff_Move(float Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName,
                   float MultipleMax);
  void Debuff_Auto(float Timer, bool isNpcView, bool IsAbs);
  void Debuff_Dizzy(float Timer, bool isNpcView, bool IsAbs);
  void Debuff_Sleep(float Timer, bool isNpcView, bool IsAbs);
  void Debuff_Corrosion(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_Poison(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_SuperPoison(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_Fire(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_Blood(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_UnMiss(int Value, float Timer, bool isNpcView, bool IsAbs, const std::string& UserName);
  void Debuff_Ice(float Timer, int Value, bool isNpcView, bool IsAbs, const std::string& UserName);  // time first!
  void Debuff_Emp(float Timer, bool isNpcView, bool IsAbs);
  void Debuff_Confusion(float Timer, bool isNpcView, bool IsAbs);

  // Those that always land.
  void Debuff_Freeze(float Timer);
  void Debuff_TankNoDown(float Timer);
  void Debuff_Scene_Move(float Value, float Timer);
  void SetDrag_SetRate(float Rate, float Timer);
  void Debuff_Damage(int Value);
  void ImmuneCaught(float Timer);

  // Instant damage, which bosses shrug off.
  void Debuff_Deadly(float Rate);
  void Debuff_Destroy(float Rate, int Value);
  void Debuff_SuperCritResist(int Value);

  // Notes an arrow or a charge in the first free slot of CanHit_Other_obj, if there is one.
  void noteStuck(Object& projectile);

  void fields(Fields& f) override;
  void enabled() override;
  void started() override;
  void frame() override;
  void step() override;
  void lateFrame() override;
  void contactBegin(const Contact& contact) override;
  void contactStay(const Contact& contact) override;
  void contactEnd(const Contact& contact) override;
  void pressed() override;
  void disabled() override;
  void destroyed() override;

 private:
  struct Ailment;  // whom a debuff spares, and what it is called

  bool IsNeutral_before = false;  // as they were when the map marker was made
  bool IsHide_before = false;
  bool IsHideInWater_before = false;
  std::string givenTag;                     // by its file or by the tick, and so the tick's to change
  bool tableIsOpen = false;                 // the buff table takes nothing before the unit's first tick
  float flashLeft = -1;                     // s for which a hit still lights it up; it rests a moment below 0
  std::array<Ref<Object>, 8> ailmentSigns;  // flames, bubbles and stars that show what ails it

  RoleAttributes* host() const;
  bool isFighter() const;  // of the player's party or of the enemy
  void say(const std::string& colour, const std::string& text, int lifeLevel = 2) const;
  int homeLayer() const;
  void noteSides();
  void enterArea();
  void forgetGround();

  // RoleAttributes_Damage.cpp
  void takeHit(int blow, int Crit, bool SuperCrit, bool isNpcView, int SuperCrit_Value);
  void loseArmour(int blow);
  void showHit(bool armoured);
  void recordHit(Ref<Object> HitByObj);
  void showInTargetBar(const std::string& name, const std::string& colour) const;

  // RoleAttributes_Buffs.cpp
  static std::string percent(float rate);
  int smokeDodge() const { return 80 - 20 * BodySize; }
  bool takesBuffs() const { return On && !IsScene && !TagObj; }
  int slotFor(const std::string& user, std::string_view type);
  bool isFresh(int slot) const { return Buff_UserName[slot].empty() && Buff_Timer[slot] <= 0; }
  void fill(int slot, const std::string& user, std::string_view type, float value, float seconds);
  void addBuff(std::string_view type, float value, float seconds, const std::string& user, const std::string& tip);
  void changeCooldown(std::string_view type, float value, float seconds, const std::string& user, const char* what);
  void tick(int seconds);
  void sumTable(int seconds);
  void tickShield(int seconds);
  void tickParalysis(int seconds);
  void tickConfusion(int seconds);
  void tickWounds(int seconds);
  void tickDrag(int seconds);

  // RoleAttributes_Debuffs.cpp
  float strengthLeft() const;
  float pointsLeft(int value) const { return std::trunc(strengthLeft() * float(value)); }
  float durationLeft(float seconds) const;
  template <class Effect>
  void afflict(const Ailment& ailment, float Timer, bool isNpcView, bool IsAbs, Effect effect);
  void prolong(float& timer, float seconds, const char* name);
  void addDebuff(std::string_view type, float value, float seconds, const std::string& user, const std::string& tip);

  // RoleAttributes_Upkeep.cpp
  void rollBossMaterial();
  void rageAtNight();
  void slideOnIce();
  void lockRotation();
  void crashLand();
  void keepToOwnGround();
  bool isOwn(const Contact& contact) const;
  void beCrushedBy(Object& other);
  bool isBlockedBy(const std::string& tag) const;
  void spreadFire(Object& other);

  // RoleAttributes_Looks.cpp
  void findPictures();
  void tintHit();
  void flash();
  Sprite* mainPicture() const { return Sprite_all.empty() ? nullptr : Sprite_all[0].get(); }
  Object& wear(std::string_view effect, float effectSize, float ownSize = 0);
  void showAilments();
  void castShadows();
  void leaveAfterImages();
  void pulseSuperArmour();
  void mirror(const RoleAttributes& whole);

  // RoleAttributes_Prompts.cpp
  bool canTalk() const { return NpcSay_Num != 0 || !NpcSay_List.empty(); }
  void showPrompt(Ref<Object>& prompt, std::string_view name, bool shown);
  void showOrders();
  void offerUse();
  void offerBoarding();
  void toggleLock();
  void talk();
};

// None for an object that is gone or has no stats.
inline RoleAttributes* statsOf(const Ref<Object>& unit) { return unit ? unit->find<RoleAttributes>() : nullptr; }
