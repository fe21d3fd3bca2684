#include "save/SaveMembers.h"

#include <algorithm>
#include <span>

#include "core/Locations.h"
#include "dialogue/Script.h"
#include "engine/engine.h"
#include "items/Game_TankWeapon.h"
#include "save/Value.h"

namespace {

using namespace rules;
using Entry = SaveMember::Entry;
using Names = std::initializer_list<const char*>;

constexpr int kFull = 999'999'999;  // health and ammunition that nothing has touched; a time that was never set
constexpr int kShips = 12, kCompanions = 300, kMailSlots = 10, kKillNames = 1000, kQuests = 1000;

// Towns, bosses and items stand in the order of the format, which is not that of the game's own tables. What is new in
// a table follows at the end of its list.
constexpr const char* kTowns[] = {"Lado", "Beaubourg", "MacaVillage", "Aola", "Rock",     "Fog",
                                  "UR",   "Train",     "Garbage",     "Vine", "Sun",      "Kharga",
                                  "Bart", "LodiaCoc",  "Carla",       "Gova", "MonaPort", "HasaRanch"};

constexpr const char* kWantedBosses[] = {"StarAnt",
                                         "StoneRover",
                                         "DesertCrocodile",
                                         "DeathTruck",
                                         "MachineCrab",
                                         "RageTank",
                                         "GarbageLord",
                                         "Amoeba",
                                         "GeminiShark",
                                         "Ufo",
                                         "SandWorm",
                                         "BatteryTyrannosaurus",
                                         "WarshipBrontosaurus",
                                         "BurstDrill",
                                         "ReformMammothQueen",
                                         "SnowMonsterKing",
                                         "ThunderstormMeteorologicalCloud"};

constexpr const char* kItems[] = {"zhupaoNeed",
                                  "fupaoNeed",
                                  "seNeed",
                                  "cpuNeed",
                                  "powerNeed",
                                  "chassisNeed",
                                  "wallet1",
                                  "wallet2",
                                  "wallet3",
                                  "Armoredbag1",
                                  "Armoredbag2",
                                  "Armoredbag3",
                                  "muppet",
                                  "repairkit0",
                                  "repairkit1",
                                  "repairkit2",
                                  "hp1",
                                  "hp2",
                                  "hp3",
                                  "hp4",
                                  "hp5",
                                  "chuanzhenNeed",
                                  "Chest",
                                  "BossSeal",
                                  "Game",
                                  "SpecialSkill_1",
                                  "SpecialSkill_2",
                                  "SpecialSkill_3",
                                  "SpecialSkill_4",
                                  "SpecialSkill_5",
                                  "SpecialSkill_6",
                                  "SpecialSkill_7",
                                  "SpecialSkill_8",
                                  "SpecialSkill_9",
                                  "SpecialSkill_10",
                                  "SpecialSkill_11",
                                  "SpecialSkill_12",
                                  "SpecialSkill_13",
                                  "SpecialSkill_14",
                                  "Map",
                                  "Key",
                                  "Key1",
                                  "CowMilk",
                                  "TurtleMeat",
                                  "TurtleShell",
                                  "FormicAcid",
                                  "CrabMeat",
                                  "WornTyre",
                                  "Coin",
                                  "Pebble",
                                  "PeristalticCell",
                                  "GreenCell",
                                  "GlowStones",
                                  "Rag",
                                  "PureWater",
                                  "MuddyWater",
                                  "Camouflage",
                                  "Olefin",
                                  "AirConditioner",
                                  "Gasoline",
                                  "Radar",
                                  "Ornithocopros",
                                  "Lead",
                                  "Wrench",
                                  "OldElectron",
                                  "Screw",
                                  "Scrap",
                                  "CocProve",
                                  "MaraudersID",
                                  "GodSadBracelet",
                                  "ArbiterLock",
                                  "Rose",
                                  "TigerFood",
                                  "StrongHair",
                                  "VariationFish",
                                  "Iron",
                                  "StrongAntLegs",
                                  "AStiffTurtleShell",
                                  "ShinyAlligatorSkin",
                                  "MemoryMetal",
                                  "PowerfulGenerator",
                                  "GiantCrabPincers",
                                  "BurningCircuitBoard",
                                  "UnknownMetal",
                                  "Mima",
                                  "GameCoin",
                                  "PaintRed",
                                  "PaintBlack",
                                  "PaintWhite",
                                  "PaintBlue",
                                  "PaintCamouflage",
                                  "PaintGold",
                                  "PaintGreen",
                                  "PaintGrey",
                                  "PaintYellow",
                                  "Human_Hp1",
                                  "Human_Hp2",
                                  "Human_Hp3",
                                  "Human_Hp4",
                                  "Human_Power",
                                  "GameExchange",
                                  "Goods",
                                  "SuperalloyTeeth",
                                  "SparePartsKit",
                                  "ReturnGaE",
                                  "MemoryFragments",
                                  "CombatData",
                                  "ChomperSeed",
                                  "Plant_1",
                                  "Plant_2",
                                  "Plant_3",
                                  "Bait",
                                  "FishingRod",
                                  "Fish_1",
                                  "Fish_2",
                                  "Fish_3",
                                  "DustMask",
                                  "PowerFuel",
                                  "FixedPointFax",
                                  "RedCrystal",
                                  "SilverBracelet",
                                  "BrokenPhoto",
                                  "AirshipRecorder",
                                  "Board",
                                  "StrangeNucleus",
                                  "GreenGrass",
                                  "Dandelion",
                                  "IronStone",
                                  "DuckEgg",
                                  "AlbumenPowder",
                                  "ArmoredbagAll1",
                                  "ArmoredbagAll2",
                                  "ArmoredbagAll3",
                                  "TankUseData",
                                  "BossMaterial1",
                                  "BossMaterial2",
                                  "ObsidianStone",
                                  "DiamondStone",
                                  "MeteoriteStone",
                                  "BenoliResearchNote1",
                                  "BenoliResearchNote2",
                                  "TorinayaDate",
                                  "TorinayaSample",
                                  "ShipKey1",
                                  "ShipKey2",
                                  "ShipKey3",
                                  "ShipKey4",
                                  "ShipKey5",
                                  "ShipKey6",
                                  "ShipKey7",
                                  "ShipKey8",
                                  "ShipKey9",
                                  "ShipKey10",
                                  "ShipKey11",
                                  "ShipKey12",
                                  "Milk",
                                  "Beer",
                                  "RedWine",
                                  "OctopusLeg",
                                  "FreshFish",
                                  "MammothIvory",
                                  "ThickMeat",
                                  "BigMammothIvory",
                                  "Gold",
                                  "CampingTent",
                                  "Chocolates",
                                  "Ice",
                                  "blubber",
                                  "MaraudersIDCassia",
                                  "DamagedAntEggs",
                                  "IntactAntEggs",
                                  "PaintIronGrey",
                                  "MoonCake",
                                  "SpecialSkill_15",
                                  "BlackSteelRock",
                                  "LensRedCrystal",
                                  "LensBlueCrystal",
                                  "LensYellowCrystal",
                                  "LensGreenCrystal",
                                  "LensBlackCrystal",
                                  "LensAtkLv1",
                                  "LensScatterLv1",
                                  "LensSizeLv1",
                                  "LensConsumeLv1",
                                  "LensAtkLv2",
                                  "LensScatterLv2",
                                  "LensSizeLv2",
                                  "LensConsumeLv2",
                                  "LensAtkLv3",
                                  "LensScatterLv3",
                                  "LensSizeLv3",
                                  "LensConsumeLv3",
                                  "LensSizeLv4",
                                  "RyanNote",
                                  "SancheilNote",
                                  "SpecialSkill_16",
                                  "CaptainEagleFlute",
                                  "BlueCrystal",
                                  "YellowCrystal",
                                  "GreenCrystal",
                                  "BlackCrystal",
                                  "PurpleCrystal",
                                  "SpecialSkill_17",
                                  "SpecialSkill_18",
                                  "SpecialSkill_19",
                                  "SpecialSkill_20",
                                  "SpecialSkill_21",
                                  "SpecialSkill_22",
                                  "SpecialSkill_23",
                                  "SpecialSkill_24",
                                  "SpecialSkill_25",
                                  "SpecialSkill_26",
                                  "SpecialSkill_27",
                                  "SpecialSkill_28",
                                  "SpecialSkill_29",
                                  "SpecialSkill_30",
                                  "SancheilRecorder",
                                  "NuclearBattery",
                                  "Sugar",
                                  "Cigarette",
                                  "Corn",
                                  "SweetPotato",
                                  "Jar",
                                  "Coffee",
                                  "LensPurpleCrystal",
                                  "UtatokID",
                                  "Cola",
                                  "IceCola"};

struct Listed {
  std::vector<std::string> format, table;

  Listed(const char* prefix, std::span<const char* const> names, std::vector<std::string> inTable)
      : table(std::move(inTable)) {
    for (const char* name : names) format.push_back(join(prefix, name));
  }

  std::vector<std::string> all() const {
    std::vector<std::string> names = format;
    for (const std::string& name : table)
      if (std::ranges::count(format, name) == 0) names.push_back(name);
    return names;
  }
};

std::vector<std::string> idsIn(const char* table) {
  std::vector<std::string> ids;
  for (const Node& row : dataFile(table).items) ids.push_back(row.find("id")->text);
  return ids;
}

Listed items() { return {"Items_", kItems, idsIn("tables/items")}; }
Listed wantedBosses() { return {"", kWantedBosses, idsIn("tables/bounties")}; }
Listed towns() {
  std::vector<std::string> keys;
  for (const KnownTown& town : knownTowns()) keys.push_back(town.key);
  return {"Town_Save_", kTowns, std::move(keys)};
}

const DataCheck check("export record", [](Problems& problems) {
  for (const Listed& names : {items(), wantedBosses(), towns()})
    for (const std::string& name : names.format)
      problems.require(std::ranges::count(names.table, name) > 0,
                       join("exports have ", name, ", which the game's tables have lost or renamed"));
  for (const auto& [quest, texts] : script::quests().side)
    problems.require(quest < kQuests, join("no export has room for quest ", quest));
});

// The companions stand at their rows of the roster; a row without an id is not carried.
std::vector<std::string> TeamApc_ID() {
  std::vector<std::string> ids(kCompanions);
  for (const Node& character : dataFile("tables/roster").items)
    if (const Node* id = character.find("id")) ids.at(parseInt(character.find("row")->text).value()) = id->text;
  ids[138] = "Vodovu";  // the file format has always had him there
  return ids;
}

// Adds members to the table, all of one store.
class Members {
 public:
  Members(std::vector<SaveMember>& table, Store& store) : table_(table), store_(store) {}

  // A single value, under the key of its name.
  SaveMember& one(const std::string& name, const Rule& rule, const std::optional<Scalar>& absent = {}) {
    return table_.emplace_back(SaveMember{name, &store_, rule, 0, {{0, name, absent.value_or(rule.blank)}}});
  }

  void each(Names names, const Rule& rule, const std::optional<Scalar>& absent = {}) {
    for (const char* name : names) one(name, rule, absent);
  }

  // An array; `keyOf` gives the key of each place, or nothing.
  SaveMember& array(const std::string& name, int length, const std::function<std::string(int)>& keyOf, const Rule& rule,
                    const std::optional<Scalar>& absent = {}) {
    SaveMember& member = table_.emplace_back(SaveMember{name, &store_, rule, length});
    for (int index = 0; index < length; ++index)
      if (std::string key = keyOf(index); !key.empty())
        member.entries.push_back({index, std::move(key), absent.value_or(rule.blank)});
    return member;
  }

 private:
  std::vector<SaveMember>& table_;
  Store& store_;
};

// Keys with the index between two texts, from place 0 or from place 1 on.
auto from0(const std::string& before, const std::string& after = {}) {
  return [=](int index) { return join(before, index, after); };
}
auto from1(const std::string& before, const std::string& after = {}) {
  return [=](int index) { return index == 0 ? "" : join(before, index, after); };
}

class Table {
 public:
  std::vector<SaveMember> members;

  Table() {
    addPlayer();
    addOwnTank();
    addLoadout();
    for (const parts::Kind kind : parts::Kinds) addStorage(kind);
    addHunter();
    addRentedTank();
    addShips();
    addPet();
    addItems();
    addQuestsAndParty();
    addBosses();
    addKills();
    addEvents();
    addServices();
    addPlaces();
    addLast();
  }

 private:
  Members open{members, plain()}, sealed{members, secure()};

  void addPlayer() {
    sealed.one("Name", playerName()).isRequired = true;
    sealed.one("Game_timer", playTime());
    open.one("Game_DateTimer", count());
    sealed.one("GameOver_save", count());
    open.one("Dead_save", flag());
    open.one("User_Num", storedBody());
    open.one("User_ShipID", whole(0, kShips));
    open.one("User_RentTankID", whole(0, 9));
    open.one("User_RentShipID", whole(0, 4));
    sealed.one("Gold", count());
    open.one("GetReWard_temp", count());
    sealed.one("Ad_videoScore", count());
    for (const char* body : {"Now", "Human", "Tank"}) {
      open.one(join("TagScene_ID_", body), area(), "Scene_Lado");
      open.one(join("TagOutDian_ID_", body), arrival(), "OutDian_Scene_Lado_To_Out");
    }
    for (const char* body : {"Ship", "RentTank"}) {
      open.one(join("TagScene_ID_", body), area());
      open.one(join("TagOutDian_ID_", body), arrival());
    }
    open.each({"save_Coordinates_X", "save_Coordinates_Y"}, measure());
    open.array("OpenMap_Coordinates_List", 122, from1("OpenMap_Coordinates_List"), digits(163, '1'),
               std::string(163, '0'));
    open.one("RollValue", whole(0, 100)).entries[0].key = "Game_RollValue";
    open.one("HitMax", count());
    for (const std::string& town : towns().all()) sealed.one(town, count());
  }

  void addParking(const char* vehicle) {
    for (const char* pose : {"x", "y", "rot", "PaotaiRot"}) open.one(join("save_", vehicle, "_", pose), measure());
    open.one(join("save_", vehicle, "_mapID"), area());
    open.one(join("save_", vehicle, "_mapName"), caption(), "-");
    for (const char* axis : {"X", "Y"}) open.one(join("save_", vehicle, "_Coordinates_", axis), measure());
  }

  void addOwnTank() {
    sealed.one("RwTankName", caption());
    sealed.one("Kill_Boss_All", count());
    open.one("TaskKill_Boss_All", count());
    sealed.one("Kill_Num", count());
    open.one("Hp", balance(), 99'999'999);
    open.one("Sp", balance(), 500);
    open.one("Skill_SpecialWeaponID", itemOfType("特殊弹"));
    open.one("Skill_AuxiliaryDeviceID", itemOfType("辅助装置"));
    open.one("Tank_Color_ID", whole(0, 9));
    for (const char* body : {"Tank", "Human", "Ship"})
      for (const int key : {1, 2}) open.one(join("QuickKey_", key, "_", body), item());
    addParking("Tank");
  }

  void addLoadout() {
    for (const parts::Kind kind : parts::Kinds) {
      const std::string word = parts::word(kind);
      for (Entry& entry : open.array("Use_WeaponList_" + word, 3, from0("Use_" + word + "_"), instance(kind)).entries)
        entry.absent = parts::instanceKey(kind, entry.index);
    }
    open.array("Player_WeaponList", 3, from0("Player_WeaponList_"), weaponInstance()).dependentDefault =
        [](const Value& record, int mount) { return record.at("Use_WeaponList_" + parts::word(parts::Kinds[mount])); };
    open.array("Player_WeaponList_SetPos", 3, from0("Player_WeaponList_", "_SetPos"), whole(0, 8));
    sealed.one("Items_TankUseData_UseExp", count());
    open.each({"Zhupao_Link", "Fupao_Link", "Se_Link"}, flag());
    open.one("Use_SpecialWeapon_SelectNum", whole(-1, 2), -1);
    open.one("Use_AuxiliaryDevice_NeedID", fuel());
    open.one("Use_AuxiliaryDevice_Power", whole(-100, 100));
  }

  void addStorage(parts::Kind kind) {
    const auto property = [&](Members& store, const std::string& name, const Rule& rule,
                              const std::optional<Scalar>& absent = {}) -> SaveMember& {
      const std::string list = "TankWeaponList_" + parts::word(kind);
      return store.array(list + name, Game_TankWeapon::ListMax, from0(list, name), rule, absent);
    };
    const bool chassis = kind == parts::Kind::Chassis;
    property(sealed, "_Id", model(kind));
    property(open, "_Lock", flag());
    property(sealed, "_Lv", whole(0, parts::MaxLevel));
    if (parts::isWeapon(kind)) property(sealed, "_Bullet", count());
    if (chassis) {
      property(sealed, "_UseExp_Lv", whole(0, parts::MaxLevel));
      property(sealed, "_UseExp_Exp", count());
      property(sealed, "_UseExp_Timer", amount());
    } else {
      property(sealed, "_Naijiu", whole(0, 100));
    }
    property(sealed, "_Skin", whole(0, 99));
    property(sealed, "_LvUpRate", whole(0, 4));
    if (!chassis) return;
    property(sealed, "_CanSetWeaponPos", mountCode(), parts::NoMountCode).importAs =
        [](const Value&, const Entry& entry, const Scalar& code) {
          secure().setText(entry.key, parts::checkedMountCode(std::get<std::string>(code)));
        };
  }

  void addHunter() {
    constexpr int kMostPoints = 30;
    open.one("Human_Hp", balance(), 9'999'999);
    sealed.one("Hunter_Lv", whole(1, 10), 1);
    sealed.each({"Hunter_exp", "Hunter_KillNum"}, count());
    sealed.one("Hunter_GaE", whole(-100, 100));
    open.one("Human_Weapon_Num", whole(1, 12), 1);
    open.one("Human_SecondaryWeapon_Num", whole(1, 4), 1);
    sealed.array("Human_Weapon_Have", 30, from1("Human_Weapon_", "_Have"), flag());
    sealed.array("Human_SecondaryWeapon_Have", 30, from1("Human_SecondaryWeapon_", "_Have"), flag());
    open.one("Skill_Points", whole(0, kMostPoints)).dependentDefault = [](const Value& record, int) {
      return Scalar(toInt(3.0 * record.whole("Hunter_Lv")));
    };
    for (const char* skill :
         {"TankCrit",          "TankCritValue",    "TankSuperCrit",      "TankMoveSpeed",   "TankRotSpeed",
          "TankZhupaoCD",      "TankFupaoSpeedUp", "TankSeCD",           "TankSpecialCD",   "HumanCrit",
          "HumanCritValue",    "HumanAtkValue",    "HumanMpValue",       "HumanMissValue",  "AssistPriceDown",
          "AssistItemsGetNum", "AssistSee",        "AssistArmoredReply", "AssistBuffValue", "AssistDebuffValue",
          "AssistUseItemsCD"})
      open.one(join("Skill_", skill, "_Lv"), whole(0, kMostPoints));
    for (int slot = 1; const char* first : {"AtkLv1", "ScatterLv1", "SizeLv1", "ConsumeLv1", "BlueCrystal"}) {
      open.one(join("HumanWeapon5_SetList_", slot), lens(slot == 5), join("Items_Lens", first));
      ++slot;
    }
  }

  // The last blow to a part of a ship or a rented tank may be stored before it is cut to 0.
  static Rule wear() { return whole(-kFull, 100); }

  void addRentedTank() {
    sealed.one("RentTank_RtScore", count());
    open.one("RentTank_ReTurn", flag());
    sealed.one("RentTank_Kill_Num", count());
    open.one("RentTank_UseExp_Lv", whole(0, parts::MaxLevel));
    open.one("RentTank_UseExp_Exp", count());
    open.one("RentTank_UseExp_Timer", amount());
    open.each({"RentTank_Hp", "RentTank_Sp"}, balance(), kFull);
    open.array("RentTank_Bullet_Weapon", 3, from0("RentTank_Bullet_Weapon_"), balance(), kFull);
    open.array("RentTank_Naijiu_Weapon", 3, from0("RentTank_Naijiu_Weapon_"), wear(), 100);
    open.each({"RentTank_Naijiu_Cpu", "RentTank_Naijiu_Power"}, wear(), 100);
    addParking("RentTank");
    open.one("save_RentTank_GetSceneID", berth());
  }

  void addShips() {
    const auto perShip = [](Members& store, const std::string& stem, const char* property, const Rule& rule,
                            const std::optional<Scalar>& absent = {}) -> SaveMember& {
      return store.array(stem + property, kShips + 1, from1(stem, property), rule, absent);
    };
    const auto perWeapon = [&](const char* property, const Rule& rule, int absent) {
      const auto keyOf = [&](int index) {
        return index < 10 || index % 10 > 2 ? "" : join("Ship", index / 10, property, "_", index % 10);
      };
      open.array(join("Ship", property), (kShips + 1) * 10, keyOf, rule, absent);
    };
    const auto ofHome = [&](const char* property, const Rule& rule, const std::optional<Scalar>& absent = {}) {
      perShip(open, "Ship", property, rule, absent).isCarried = [](const Value& record, int ship) {
        return !record.text("Ship_StartMapID", ship).empty();
      };
    };

    perShip(sealed, "Ship", "_Have", flag());
    open.one("RentShipID_Before", whole(0, 4));
    perShip(sealed, "Ship", "_Name", caption());
    for (const char* property : {"_Hp", "_Sp"}) perShip(open, "Ship", property, balance(), kFull);
    perWeapon("_Bullet_Weapon", balance(), kFull);
    perWeapon("_Naijiu_Weapon", wear(), 100);
    for (const char* property : {"_Naijiu_Cpu", "_Naijiu_Power"}) perShip(open, "Ship", property, wear(), 100);
    for (const char* property : {"_x", "_y", "_rot"}) perShip(open, "save_Ship", property, measure());
    perShip(open, "save_Ship", "_mapID", berth());
    perShip(open, "save_Ship", "_mapName", caption(), "-");
    for (const char* property : {"_Coordinates_X", "_Coordinates_Y"}) perShip(open, "save_Ship", property, measure());
    for (const char* property : {"_StartPos_x", "_StartPos_y", "_StartRot_z"}) ofHome(property, measure());
    ofHome("_StartMapID", berth());
    ofHome("_StartMapName", caption(), "-");
    perShip(open, "Ship", "_AutoBack_on", flag());
    perShip(open, "Ship", "_AutoBack_timer", balance());
    open.each({"save_Ship_OutPos_x", "save_Ship_OutPos_y"}, measure());
    open.each({"save_Ship_NauticalMileValue", "Ship_Use_Timer"}, amount());
    sealed.one("Ship_KillNum", count());
  }

  void addPet() {
    open.one("User_Pet_Num", flag());
    sealed.one("Pet_Name", caption());
    open.one("Pet_Lv", whole(1, 10), 1);
    open.one("Pet_Exp", count());
    open.one("Pet_State", whole(0, 5), 3);
    open.one("Pet_Value_ActionPower", balance(), 100);
    open.one("Pet_Value_LikePower", whole(0, 100), 50);
    open.each({"Pet_Skin", "Pet_ZB_Head_Num", "Pet_ZB_Arms_Num", "Pet_ZB_Body_Num", "Pet_ZB_Claw_Num"}, whole(0, 99));
    open.one("Pet_Dead", count(), 1);
  }

  void addItems() {
    const std::string unmarked(1010, '0');
    sealed.each({"Save_Items_Hide_Num", "Save_Items_Display_Num", "Save_Items_Collection_Num"}, marks(), unmarked);
    open.one("Save_FogGame_PlantNum", digits(103, '3'), "1" + std::string(102, '0'));
    sealed.one("Save_Password_Num", marks(), unmarked);
    open.one("ItemsAll_Initialization", flag());
    for (const std::string& id : savedItems()) sealed.one(id, count());
  }

  void addQuestsAndParty() {
    open.one("Task_Main_ID", count());
    open.array(
        "FeederTask_Num_Save", kQuests, [](int quest) { return join("FeederTask_", padded(quest, 5), "_Save"); },
        count());

    const std::vector<std::string> ids = TeamApc_ID();
    const auto perCompanion = [&](const char* name, const char* before, const char* after, const Rule& rule,
                                  int absent = 0) {
      const auto keyOf = [&](int row) { return ids[row].empty() ? "" : before + ids[row] + after; };
      open.array(name, kCompanions, keyOf, rule, absent);
    };
    perCompanion("TeamApc_Have", "Apc_", "_Have", flag());
    perCompanion("TeamApc_On", "Apc_", "_on", flag());
    perCompanion("TeamApc_Hp", "Apc_", "_Hp", balance(), kFull);
    perCompanion("TeamApc_TankHp", "Apc_", "_TankHp", balance(), kFull);
    perCompanion("TeamApc_Feel", "Apc_", "_feel", whole(0, 100));
    perCompanion("TeamApc_Email", "Email_", "", flag());
    perCompanion("TeamApc_TankOff", "Apc_", "_TankOff", flag());
    perCompanion("TeamApc_TankOver", "Apc_", "_TankOver", flag());
    open.array(
        "TeamApc_IsKnow", kCompanions, [&](int row) { return ids[row].empty() ? "" : join("Team_ApcIsKnow_", row); },
        flag());
    open.one("Now_TankOrHuman", flag());
    open.one("TeamEmail_Open", count());

    const auto perLetter = [&](const char* property, const Rule& rule) {
      const auto keyOf = [&](int index) {
        const std::string& id = ids[index / kMailSlots];
        return id.empty() ? "" : join("Email_", id, property, index % kMailSlots);
      };
      open.array(join("Email_SendTagName", property, "List"), kCompanions * kMailSlots, keyOf, rule).isCarried =
          [](const Value& record, int index) { return record.whole("TeamApc_Email", index / kMailSlots) == 1; };
    };
    perLetter("_Message_", letter());
    perLetter("_SendOrGet_", flag());
    perLetter("_MessageTime_", caption());

    for (const char* follower : {"SlaveGirl", "SlaveBoy"}) {
      open.one(join(follower, "_Name"), caption());
      open.one(join(follower, "_Have"), flag());
      open.one(join("Apc_", follower, "_Hp"), balance(), kFull);
      open.one(join("Apc_", follower, "_inTank"), flag());
    }
  }

  // The fights store whole seconds as floats, and 1e9 for none; the record has them as whole numbers.
  void addFightTime(const std::string& name) {
    SaveMember& time = open.one(name, count(), kFull);
    time.exportAs = [](const std::string& key) { return Scalar(std::min(plain().getInt(key, kFull), kFull)); };
    time.importAs = [](const Value&, const Entry& entry, const Scalar& seconds) {
      plain().setFloat(entry.key, float(std::get<int>(seconds)));
    };
  }

  void addBosses() {
    const auto addBoss = [&](const std::string& boss) {
      open.one(join("Boss_", boss, "_Timer"), balance());
      open.one(join("Boss_", boss, "_Kill"), count());
    };
    for (const std::string& wanted : wantedBosses().all()) {
      addBoss(wanted);
      open.one(join("Boss_", wanted, "_WantedSave"), count());
      addFightTime(join("Boss_", wanted, "_KillTimerBest"));
      addFightTime(join("Boss_", wanted, "_KillTimerNow"));
    }
    for (const char* other :
         {"WaterGhost", "Artillery", "Apostle9", "Apostle9_eyes", "Mouse", "Nilotes", "Apostle11", "KingCobra",
          "BurstBombAnt", "ShadowBulletAnt", "GiantBladeLeafCutterAnt", "CarlaAntQueen"})
      addBoss(other);
  }

  // The list ends at its first gap: the names after it have been blanked by the time they are asked about.
  void addKills() {
    open.array("Kill_NpcName", kKillNames, from0("Kill_NpcName_"), killName()).isCarried = [](const Value& record,
                                                                                              int index) {
      return !record.text("Kill_NpcName", index).empty() &&
             !record.text("Kill_NpcName", std::max(index - 1, 0)).empty();
    };
    SaveMember& kills = open.array("Kill_NpcName_Value", kKillNames, from0("Kill_NpcName_Value_"), count());
    kills.isCarried = [](const Value& record, int index) { return !record.text("Kill_NpcName", index).empty(); };
    kills.importAs = [](const Value& record, const Entry& entry, const Scalar& kills) {
      plain().setInt(entry.key, std::get<int>(kills));
      // An import over a longer list can leave a name twice; the game counts on in the first.
      const std::vector<Scalar>& names = record.all("Kill_NpcName");
      if (std::ranges::find(names, names[entry.index]) - names.begin() == entry.index)
        plain().setInt("Kill_" + std::get<std::string>(names[entry.index]), std::get<int>(kills));
    };
  }

  void addRace(const std::string& race) {
    open.one("Save_" + race + "_timer", balance());
    open.one("Save_" + race + "_value", count());
    open.one(race + "_ReWard", digits(4, '9'), "1111");
    open.one(race + "_BestName", caption());
    open.one(race + "_BestTimer", amount(), 1e9f);
    open.array(race + "_TopName", 4, from1(race + "_TopName_"), caption());
    open.array(race + "_TopTimer", 4, from1(race + "_TopTimer_"), amount());
  }

  void addEvents() {
    open.one("Event_TrainWar_Timer", balance());
    open.one("Event_TrainWar_Finish", count());
    open.each({"Event_UrPredator_Find_Timer", "Save_FogGame_PlantTemp", "Save_FogGame_Plant_timer"}, balance());
    for (const char* party : {"Militia", "Coc", "Hunter"}) open.one(join("Carla_KingAntNest_ToMeet_", party), count());
    open.one("Save_Sun_Fight_timer", balance());
    open.one("Save_Sun_Fight_value", count());
    open.one("FeederTask_00018_Save_winner", caption(), "希德");
    open.one("BenoliResearchDoor_state", digits(5, '1'), "00000");
    open.one("Save_BenoliResearch_timer", balance());
    open.one("BartMilitaryBase_state", count());
    open.each({"Save_BartMilitaryBase_timer", "Save_MonaPortColosseum_timer"}, balance());
    sealed.one("Colosseum_StakeReWard", count());
    open.one("LodiaPredatorDoor_state", digits(5, '1'), "00000");
    open.one("CarlaArsenalDoor_state", digits(30, '1'), std::string(30, '0'));
    open.each({"Carla_Arsenal_NumberOfGoods", "Items_SancheilRecorder_value", "SpaceObservationTower_Finish",
               "SpaceObservationTower_on"},
              count());
    addRace("Kharga_RaceCar");
    addRace("Kharga_MechanicalTrack_RaceCar");
  }

  void addServices() {
    // The town that has ordered a tow is a text, for which this member has no room; the order's spot tells it.
    open.one("TankTrailer_TagTownID", count(), kFull).importAs = [](const Value& record, const Entry& entry,
                                                                    const Scalar&) {
      const int spot = record.whole("TankTrailer_OutDianID");
      const auto town = std::ranges::find(knownTowns(), spot, &KnownTown::trailerSpot);
      plain().setText(entry.key, spot == 0 ? "" : town->gate.area);
    };
    open.one("TankTrailer_TagTownName", caption(), "-");
    open.each({"IsTankTrailer_timer", "IsTankTrailer_timerMax"}, balance());
    open.one("TankTrailer_OutDianID", trailerSpot());
    open.each({"ChuanzhenNeedReserve_timer", "Save_AdsWait_timer"}, balance());
    open.one("AdsWait_Finish", count());
    open.one("Scene_Lift_FNum", whole(1, 99), 1);
  }

  // What roams the desert begins at a spot of its own while its keys are missing; a place of 0, 0 says that they were.
  void addRoamer(Names pose) {
    for (const char* name : pose)
      open.one(name, measure()).importAs = [](const Value& record, const Entry& entry, const Scalar& value) {
        const std::string place = entry.key.starts_with("Utatok") ? "Utatok_Pos_" : "Apostle9_V3_";
        if (record.at(place + "x") == entry.absent && record.at(place + "y") == entry.absent)
          return plain().erase(entry.key);
        plain().setFloat(entry.key, std::get<float>(value));
      };
  }

  void addPlaces() {
    addRoamer({"Apostle9_V3_x", "Apostle9_V3_y", "Apostle9_V3_rotZ"});
    open.each({"Apostle9_Door_V3_x", "Apostle9_Door_V3_y"}, measure());
    addRoamer({"Utatok_Pos_x", "Utatok_Pos_y", "Utatok_Rot_z"});
    open.each({"Utatok_Door_OutDian_x", "Utatok_Door_OutDian_y"}, measure());
    open.one("FixedPointFax_mapName", caption(), "-");
    open.one("Scene_FixedPointFax", area());
    open.each({"FixedPointFax_Csys_x", "FixedPointFax_Csys_y"}, measure());
    open.one("Tombstone_FeederTask_00006_MapID", area(), "Scene_UrSea1");
    open.one("Tombstone_FeederTask_00006_Rot", measure(), 98.36685f);
    open.one("Tombstone_FeederTask_00006_X", measure(), 63.9f);
    open.one("Tombstone_FeederTask_00006_Y", measure(), -84.9f);
  }

  void addLast() {
    open.each({"Win_Round_FrogRace", "Round_Max_FrogRace"}, count());
    open.each({"MobileStation_PlayerTankIsIn", "MobileStation_PlayerRentTankIsIn", "VersionRepair_50133"}, flag());
    sealed.each({"Contribution_Ads_Value", "Contribution_Steam_on"}, count());
    sealed.array("Contribution_Get", 100, from1("Contribution_Get_"), count());
    sealed.array("Contribution_On", 100, from1("Contribution_On_"), count());
    SaveMember& newest = sealed.one("App_Version", version());
    newest.entries[0].key = "AppVersionID";
    newest.importAs = [](const Value&, const Entry&, const Scalar&) {};  // it tells of the device, not of the game
  }
};

}  // namespace

const std::vector<SaveMember>& saveMembers() {
  static const std::vector<SaveMember> members = std::move(Table().members);
  return members;
}

const std::vector<std::string>& savedItems() {
  static const std::vector<std::string> ids = items().all();
  return ids;
}
