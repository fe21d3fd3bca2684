#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/engine.h"

// The template of a unit, whose file is read when it is first asked for.
class UnitSlot {
 public:
  UnitSlot() = default;
  explicit UnitSlot(std::string name) : name(std::move(name)) {}

  Object* get() const { return name.empty() ? nullptr : findTemplate(name); }
  Object& operator*() const { return load(name); }

 private:
  std::string name;
};

// The registry of every unit that can be created by number. Spawn points ask by id and pass that id's gate; a script
// that needs a unit whatever the gate says reads its slot and copies the template itself.
class Npc_all : public Component {
 public:
  static int slotCount();  // by data/tables/unit_slots.yaml

  // The templates by spawn id. They outlive the world scene. Slot 0 stands for nobody.
  static inline auto slots = std::deque<UnitSlot>(190);  // those with a name below; the table may have more

  // Creates the unit of a spawn id unless its gate is closed. An id that has no slot means slot 0.
  static void Npc_Instantiate(int Npc_ID, Vec2 Npc_v3, float Npc_Rot);

  // The template of a slot whatever its gate says; none when there is no such slot.
  static Object* templateOf(int slot);
  static const std::string& nameOf(int slot);  // of its template

  std::vector<UnitSlot> Npc_Obj_temp;  // the templates in slot order, as data/tables/unit_slots.yaml names them

  void created() override;

  // The slots by name.
  static inline UnitSlot& Null_obj = slots[0];
  static inline UnitSlot& Npc_ant_1 = slots[1];
  static inline UnitSlot& Npc_ant_2 = slots[2];
  static inline UnitSlot& Npc_ant_3 = slots[3];
  static inline UnitSlot& Npc_gemasixiao = slots[4];
  static inline UnitSlot& Npc_Rover1 = slots[5];
  static inline UnitSlot& Npc_tank_1 = slots[6];
  static inline UnitSlot& Npc_tank_2 = slots[7];
  static inline UnitSlot& Npc_tank_3 = slots[8];
  static inline UnitSlot& Npc_tank_4 = slots[9];
  static inline UnitSlot& Npc_tank_5 = slots[10];
  static inline UnitSlot& Npc_Predator1 = slots[11];
  static inline UnitSlot& Npc_paotai_1 = slots[12];
  static inline UnitSlot& Npc_Amoeba_1 = slots[13];
  static inline UnitSlot& Npc_dilei = slots[14];
  static inline UnitSlot& Npc_Amoeba_2 = slots[15];
  static inline UnitSlot& Npc_BubbleBomb = slots[16];
  static inline UnitSlot& Npc_MarauderTank = slots[17];
  static inline UnitSlot& Npc_AlarmRobot = slots[18];
  static inline UnitSlot& Npc_DesertCrocodile = slots[19];
  static inline UnitSlot& Npc_Mouse_1 = slots[20];
  static inline UnitSlot& Npc_SandWorm_1 = slots[21];
  static inline UnitSlot& Npc_MarauderAtcTank = slots[22];
  static inline UnitSlot& Npc_Boss_MarauderLandShip = slots[23];
  static inline UnitSlot& Npc_SandWorm_2 = slots[24];
  static inline UnitSlot& Npc_DreamGuard_1 = slots[25];
  static inline UnitSlot& Npc_DreamGuard_2 = slots[26];
  static inline UnitSlot& Npc_DreamSoldiers_1 = slots[27];
  static inline UnitSlot& Npc_DreamSoldiers_2 = slots[28];
  static inline UnitSlot& Npc_Chomper = slots[29];
  static inline UnitSlot& Npc_ArmoredCentrosaurus = slots[30];
  static inline UnitSlot& Npc_ArmoredRaptors = slots[31];
  static inline UnitSlot& Npc_Boss_MachineCrab = slots[32];
  static inline UnitSlot& Npc_Boss_Nina = slots[33];
  static inline UnitSlot& Npc_forklift1 = slots[34];
  static inline UnitSlot& Npc_Boss_DeathTruck = slots[35];
  static inline UnitSlot& Npc_Boss_DesertCrocodile = slots[36];
  static inline UnitSlot& Npc_Nina_Fight = slots[37];
  static inline UnitSlot& Npc_Kaluo = slots[38];
  static inline UnitSlot& Npc_Boss_StarAnt = slots[39];
  static inline UnitSlot& Npc_Boss_UFO_Aola = slots[40];
  static inline UnitSlot& Npc_Boss_Apostle9_eyes = slots[41];
  static inline UnitSlot& Npc_Boss_WarshipBrontosaurus = slots[42];
  static inline UnitSlot& Npc_Boss_BatteryTyrannosaurus = slots[43];
  static inline UnitSlot& Npc_Boss_SandWorm = slots[44];
  static inline UnitSlot& Npc_Boss_Mouse = slots[45];
  static inline UnitSlot& Npc_cow = slots[46];
  static inline UnitSlot& Npc_Boss_Amoeba = slots[47];
  static inline UnitSlot& Npc_Boss_GarbageLord = slots[48];
  static inline UnitSlot& Npc_Boss_GeminiShark_1 = slots[49];
  static inline UnitSlot& Npc_Boss_GeminiShark_2 = slots[50];
  static inline UnitSlot& Apc_TrainWar_Tank = slots[51];
  static inline UnitSlot& Npc_Boss_StoneRover = slots[52];
  static inline UnitSlot& Npc_Boss_Apostle9 = slots[53];
  static inline UnitSlot& Npc_Boss_RageTank = slots[54];
  static inline UnitSlot& Npc_Boss_WarDog = slots[55];
  static inline UnitSlot& Apc_Police1 = slots[56];
  static inline UnitSlot& Npc_XiEn = slots[57];
  static inline UnitSlot& Npc_TuoQi = slots[58];
  static inline UnitSlot& Npc_JiaJi = slots[59];
  static inline UnitSlot& Npc_LaAo = slots[60];
  static inline UnitSlot& Npc_Boss_Artillery = slots[61];
  static inline UnitSlot& Npc_paotai_2 = slots[62];
  static inline UnitSlot& Npc_paotai_3 = slots[63];
  static inline UnitSlot& Npc_MusicCar_1 = slots[64];
  static inline UnitSlot& Npc_Ufo_1 = slots[65];
  static inline UnitSlot& Npc_Ufo_2 = slots[66];
  static inline UnitSlot& Npc_GroundMecha = slots[67];
  static inline UnitSlot& Apc_UfoHunter_Tank = slots[68];
  static inline UnitSlot& Apc_UfoHunter_ToSkyTank_1 = slots[69];
  static inline UnitSlot& Apc_UfoHunter_ToSkyTank_2 = slots[70];
  static inline UnitSlot& Npc_tank_10 = slots[71];
  static inline UnitSlot& Npc_Bandit = slots[72];
  static inline UnitSlot& Npc_BanditLeader = slots[73];
  static inline UnitSlot& Npc_Boss_BurstDrill = slots[74];
  static inline UnitSlot& Npc_ApostleAerocraft_1 = slots[75];
  static inline UnitSlot& Npc_MarauderTank_InTrain = slots[76];
  static inline UnitSlot& Npc_Duck = slots[77];
  static inline UnitSlot& Npc_Predator2 = slots[78];
  static inline UnitSlot& Npc_Predator3 = slots[79];
  static inline UnitSlot& Npc_Boss_Nilotes = slots[80];
  static inline UnitSlot& Npc_Boss_AncientBat = slots[81];
  static inline UnitSlot& Npc_Boss_Apostle11_obj = slots[82];
  static inline UnitSlot& Apc_RwSister = slots[83];
  static inline UnitSlot& Npc_DreamMachineCorps = slots[84];
  static inline UnitSlot& Apc_Dream_Tank_1 = slots[85];
  static inline UnitSlot& Npc_Boss_KingCobra = slots[86];
  static inline UnitSlot& Npc_CowMin = slots[87];
  static inline UnitSlot& Npc_BirdAttack = slots[88];
  static inline UnitSlot& Npc_BridBomb = slots[89];
  static inline UnitSlot& Npc_OctopusCannon = slots[90];
  static inline UnitSlot& Npc_PredatorMotorBoat = slots[91];
  static inline UnitSlot& Npc_WarKillerWhale = slots[92];
  static inline UnitSlot& Npc_Mammoth = slots[93];
  static inline UnitSlot& Npc_Boss_MammothKing = slots[94];
  static inline UnitSlot& Npc_Boss_MammothQueen = slots[95];
  static inline UnitSlot& Npc_Boss_RageMammothKing = slots[96];
  static inline UnitSlot& Npc_Boss_ReformMammothQueen = slots[97];
  static inline UnitSlot& Npc_Mammoth1 = slots[98];
  static inline UnitSlot& Npc_FlightGuard = slots[99];
  static inline UnitSlot& Npc_Boss_DefenseDevicePaotai = slots[100];
  static inline UnitSlot& Npc_Boss_DefensiveArmor = slots[101];
  static inline UnitSlot& Npc_ElectricInsect = slots[102];
  static inline UnitSlot& Npc_ArmoredSweeper = slots[103];
  static inline UnitSlot& Npc_Boss_MothershipWhale = slots[104];
  static inline UnitSlot& Npc_TurtleHelicopter = slots[105];
  static inline UnitSlot& Npc_SeaRover1 = slots[106];
  static inline UnitSlot& Npc_MarauderTankG = slots[107];
  static inline UnitSlot& Npc_PredatorScience1 = slots[108];
  static inline UnitSlot& Npc_Boss_Cassia = slots[109];
  static inline UnitSlot& Npc_Lolotte = slots[110];
  static inline UnitSlot& Npc_Clara = slots[111];
  static inline UnitSlot& Npc_Greg = slots[112];
  static inline UnitSlot& Npc_DefenseRobot1 = slots[113];
  static inline UnitSlot& Npc_MarauderAerocraft = slots[114];
  static inline UnitSlot& Npc_RotateLadderDefenseRobot = slots[115];
  static inline UnitSlot& Npc_MarauderArmorG = slots[116];
  static inline UnitSlot& Npc_PredatorStandby = slots[117];
  static inline UnitSlot& Npc_Boss_SuperArmsRover = slots[118];
  static inline UnitSlot& Npc_KnightAnt = slots[119];
  static inline UnitSlot& Apc_autoTank_1 = slots[120];
  static inline UnitSlot& Apc_autoTank_2 = slots[121];
  static inline UnitSlot& Npc_CometAnt = slots[122];
  static inline UnitSlot& Npc_Boss_BurstBombAnt = slots[123];
  static inline UnitSlot& Npc_Boss_ShadowBulletAnt = slots[124];
  static inline UnitSlot& Npc_Boss_GiantBladeLeafCutterAnt = slots[125];
  static inline UnitSlot& Npc_Boss_CarlaAntQueen = slots[126];
  static inline UnitSlot& Apc_ElvisTank_1 = slots[127];
  static inline UnitSlot& Apc_MalinTank_1 = slots[128];
  static inline UnitSlot& Apc_SarkTank_1 = slots[129];
  static inline UnitSlot& Apc_VodovuTank_1 = slots[130];
  static inline UnitSlot& Apc_BethTank_1 = slots[131];
  static inline UnitSlot& Apc_AmperaTank_1 = slots[132];
  static inline UnitSlot& Apc_BarzelTank_1 = slots[133];
  static inline UnitSlot& Apc_BergTank_1 = slots[134];
  static inline UnitSlot& Apc_BornzTank_1 = slots[135];
  static inline UnitSlot& Apc_BennettTank_1 = slots[136];
  static inline UnitSlot& Apc_JeffTank_1 = slots[137];
  static inline UnitSlot& Apc_RaniTank_1 = slots[138];
  static inline UnitSlot& Npc_AntGirl_1 = slots[139];
  static inline UnitSlot& Apc_Swallowed_1 = slots[140];
  static inline UnitSlot& Scene_SandStorm = slots[141];
  static inline UnitSlot& Scene_ThunderCloud = slots[142];
  static inline UnitSlot& Scene_Tornado = slots[143];
  static inline UnitSlot& Npc_PrismMecha = slots[144];
  static inline UnitSlot& Npc_Boss_MarauderWarShip = slots[145];
  static inline UnitSlot& Npc_VortexAntLion = slots[146];
  static inline UnitSlot& Npc_Hyena = slots[147];
  static inline UnitSlot& Npc_VaranusGriseus = slots[148];
  static inline UnitSlot& Apc_EndWing = slots[149];
  static inline UnitSlot& Npc_Boss_WarColossus_Wait = slots[150];
  static inline UnitSlot& Npc_Boss_WarColossus = slots[151];
  static inline UnitSlot& Apc_SlaveGirl = slots[152];
  static inline UnitSlot& Apc_SlaveBoy = slots[153];
  static inline UnitSlot& Npc_DesertTiger = slots[154];
  static inline UnitSlot& Npc_ArmoredTransportVehicle = slots[155];
  static inline UnitSlot& Npc_AntiAircraftVehicle = slots[156];
  static inline UnitSlot& Npc_TransportVehicle = slots[157];
  static inline UnitSlot& Npc_Boss_WaterGhost = slots[158];
  static inline UnitSlot& Apc_Elia_1 = slots[159];
  static inline UnitSlot& Npc_Rogue1 = slots[160];
  static inline UnitSlot& Npc_JellyFish = slots[161];
  static inline UnitSlot& Npc_Boss_IronArmoredCannon = slots[162];
  static inline UnitSlot& Npc_PredatorMoto1 = slots[163];
  static inline UnitSlot& Npc_WildBear = slots[164];
  static inline UnitSlot& Npc_SwampCrab = slots[165];
  static inline UnitSlot& Town_Utatok = slots[166];
  static inline UnitSlot& Apc_MeskoTank_1 = slots[167];
  static inline UnitSlot& Apc_ElonTank_1 = slots[168];
  static inline UnitSlot& Npc_MeskoTank = slots[169];
  static inline UnitSlot& Npc_ElonTank = slots[170];
  static inline UnitSlot& Npc_Mesko = slots[171];
  static inline UnitSlot& Npc_Elon = slots[172];
  static inline UnitSlot& Npc_Boss_Maga = slots[173];
  static inline UnitSlot& Npc_SnowMonster = slots[174];
  static inline UnitSlot& Npc_WhiteBear = slots[175];
  static inline UnitSlot& Npc_BlackBear = slots[176];
  static inline UnitSlot& Npc_WhiteRhinoceros = slots[177];
  static inline UnitSlot& Npc_NrHeavyMecha = slots[178];
  static inline UnitSlot& Npc_Boss_SnowMonsterKing = slots[179];
  static inline UnitSlot& Npc_SnipeTank = slots[180];
  static inline UnitSlot& Npc_ScoutBee = slots[181];
  static inline UnitSlot& Npc_MissileShark = slots[182];
  static inline UnitSlot& Npc_NrHoneycombDefenseMachine = slots[183];
  static inline UnitSlot& Npc_BoxingKangaroo = slots[184];
  static inline UnitSlot& Npc_Boss_GiantDeerTank = slots[185];
  static inline UnitSlot& Npc_Boss_ThunderstormMeteorologicalCloud = slots[186];
  static inline UnitSlot& Npc_BlackMokey = slots[187];
  static inline UnitSlot& Npc_ArmedBlackMokey = slots[188];
  static inline UnitSlot& Npc_ArmedSnowMonster = slots[189];
};
