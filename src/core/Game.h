#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/engine.h"

// The numbers of the bodies a player can control (Game::User_Num). Any other number gives the empty body.
enum BodyNumber : int {
  kOwnTank = 0,
  kHunter = 1,
  kFirstDreamer = 2,
  kSecondDreamer = 3,
  kShip = 4,
  kRentedTank = 5,
  kThirdDreamer = 6,
};

// How the player steers (Game::KeyCode_Num).
enum ControlScheme : int { kTapToMove, kJoystick, kKeyboard };

// The world controller. Its statics are the blackboard on which everybody reads who is played, where, and whether
// the world stands still; they outlive a reload of the world scene.
class Game : public Component {
 public:
  static inline const Vec2 Null_V3{9999999, 9999999};  // "no position"
  static inline const Vec2 Zero_V3{0, 0};
  static constexpr float kOutOfWorld = 999999;  // an x beyond this has been moved out of the world
  static constexpr float kWorldReach = 300;     // every area lies within this square round the origin
  static constexpr float kNoCoordinates = 1e9f;
  static constexpr int kShipSlots = 13;
  static constexpr int kRentedShipID = 2;
  static constexpr int kMapRows = 121, kMapColumns = 161;  // cells of the world map, counted from 1
  static constexpr float kFullReaction = 360;              // frames of the hunter's instant reaction
  static constexpr const char* kHomeArea = "Scene_Lado";
  static constexpr const char* kHomeArrival = "OutDian_Scene_Lado_To_Out";

  // The controlled body.
  static inline int User_Num = 0;  // a BodyNumber
  static inline Ref<Object> Player_obj;
  static inline Vec2 Player_Pos;
  static inline std::string Player_Name;
  static inline bool Dead = false;
  static inline bool Player_State_Inaction = false;  // the body cannot act
  static inline bool Player_Sniper = false;          // the sniper aim is on
  static inline float SeeValue = 0;                  // view range
  static inline float CritValue = 0;                 // damage multiplier of a critical hit
  static inline int SuperCrit = 0;                   // super-critical chance in percent
  static inline bool Player_IsKeepHit = false;       // the player's damage landed since the last tick
  static inline bool IsFire = false;                 // the body is in a fight
  static inline Ref<Object> TagLock_NpcObj;          // the locked target
  static inline bool TagLock_Tab = false;            // request: lock the next target
  static inline Vec2 Move_TagPos;                    // tap-to-move destination; Null_V3 when none
  static inline float Running_ByOutDian_Rot = 0;     // heading kept while rolling off an arrival point
  static inline float Running_ByOutDian_timer = 0;   // s left of that
  static inline bool BackUp = false;                 // reversing
  static inline bool Running_OnClick = false;        // running by tap or button

  // All the bodies there are.
  static inline Ref<Object> Player_tank_obj_Tag;
  static inline Ref<Object> Player_tank_paotai_obj_Tag;  // its turret
  static inline Ref<Object> Player_human_obj_Tag;
  static inline Ref<Object> Player_RentTank_obj_Tag;
  static inline Ref<Object> Player_RentTank_paotai_obj;            // its turret
  static inline std::vector<Ref<Object>> Player_RentTank_all_Tag;  // templates by rent id
  static inline std::vector<Ref<Object>> Player_Ship_obj_all_Tag;  // templates by ship id
  static inline std::vector<Ref<Object>> Player_RentShip_all_Tag;  // templates by rent-ship id
  static inline Ref<Object> Player_Ship_obj_Tag;                   // the current ship
  static inline std::vector<Ref<Object>> Player_Ship_all_Tag = std::vector<Ref<Object>>(kShipSlots);  // by ship id
  static inline bool Player_Ship_ReTurn = false;                        // request: make the area's ships again
  static inline Ref<Object> Zhupao_obj_Tag, Fupao_obj_Tag, Se_obj_Tag;  // holders of the three kinds of weapon
  static inline Ref<Object> Main_Camera_obj;

  // Pauses and fights.
  static inline bool Stop = false;         // paused for a panel or a conversation
  static inline bool ActionStop = false;   // Stop, Dead or OnGrid: every unit and action button stands still
  static inline bool OnGrid = false;       // a race is about to start
  static inline bool PlayGame_on = false;  // a mini-game panel is open
  static inline bool Boss_on = false;      // the four kinds of fight choose the music; their units raise them each tick
  static inline bool Noa_on = false;
  static inline bool RareFight_on = false;
  static inline bool EliteFight_on = false;
  static inline bool BulletTime_on = false;                   // slow motion is running
  static inline float BulletTime = 0;                         // its time scale, rising to 1
  static inline bool IsReactionTime_on = false;               // the tank's reaction feature is switched on
  static inline int IsReactionTime_CD = 0;                    // s until it may trigger again
  static inline bool IsReactionTiming = false;                // its slow motion is running
  static inline bool InstantaneousReaction_Useing = false;    // the hunter's instant reaction is running
  static inline float InstantaneousReaction_PlayerValue = 0;  // its energy, 0 to 360
  static inline bool IsSceneHit_on = false;                   // a scene-wide attack happened since the last tick
  static inline bool IsApcSkill_on = false;                   // request: alert the enemies nearby
  static inline int Boss_toStartMax = 0;                      // how far a boss may stray from its start
  static inline int Npc_toStartMax = 0;                       // the same for ordinary enemies
  static inline int Npc_DestroyTimer = 15;                    // s a dead enemy lies about
  static inline int SeeOut = 40;                              // roaming decorations rest beyond this distance
  static inline int ApcTeamSeeOut = 14;                       // companions engage within this distance
  static inline int Game_Def = 100;                           // defence constant of the damage formula
  static inline std::vector<Ref<Object>> Apc_all, Npc_all;    // everything tagged "Apc" and "Npc" at the last tick
  static inline std::array<int, 4> Dps_atk{}, Dps_behit{};    // damage dealt and taken: the player, companions 1 to 3

  // The place.
  static inline std::string TagScene_ID;                    // the area to be in
  static inline std::string TagOutDian_ID;                  // the arrival point in it
  static inline Ref<Object> Scene_TagObj;                   // the loaded area; none makes it load
  static inline Vec2 Scene_TagObj_PlayerOutdian = Null_V3;  // where the body arrived; Null_V3 until it has
  static inline bool InTown = false;                        // a scene change is settling
  static inline bool InSide_on = false;                     // an interior
  static inline bool Safe_on = false;                       // a safe zone
  static inline bool HumanFight_on = false;                 // the hunter fights on foot here
  static inline int Tank_Or_Human = 0;                      // 1: an area for people on foot
  static inline bool InShip_on = false;                     // inside a ship
  static inline bool NoMap_on = false;
  static inline bool IsInDream_on = false;
  static inline bool AirPollution_on = true;
  static inline bool LimitOfVision = false;
  static inline bool TeamEmail_ApcCome = true;  // companions called by mail may come here
  static inline int Weather_ID = 0;
  static inline bool Weather_ReTurn = false;  // request: apply the weather again
  static inline bool Weather_Clear = false;   // a scene trigger has cleared the sky
  static inline bool InNight_on = false;
  static inline float InNight_alpha = 0;  // darkness the night overlay moves toward
  static inline std::string InNight_text;
  static inline bool Seaside_on = false;     // high tide
  static inline int BGM_ID = 0;              // the area's music
  static inline std::string BGM_specificID;  // music forced by an event: "RaceCar" or "Colosseum"
  static inline int TrainStation_ID = 0;     // the station the player stands at; 0 none
  static inline int Transfer_ID = 0;         // the transfer point likewise
  static inline float Coordinates_X = kNoCoordinates, Coordinates_Y = kNoCoordinates;  // the area on the world map
  static inline std::array<std::string, kMapRows + 1> OpenMap_Coordinates_List;        // explored cells, rows 1 to 121
  static inline Vec2 Sectorise_Pos = Null_V3;                                          // centre of the body's leash
  static inline float Sectorise_Pos_Distance = 0;                                      // its length
  static inline Vec2 Sectorise_Pos_ReTurnCsys = Null_V3;                               // where a stray body is put
  static inline int AutoBack_Timer_Min = 30, AutoBack_Timer_Max = 86400;               // s a ship takes to sail home
  static inline int ShipCallBackID = 0;

  // What the player can reach.
  static inline Ref<Object> Player_HitInfo_Obj;  // the interactive thing straight ahead
  static inline Ref<Object> IsRideUse_obj;       // the vehicle that can be boarded now
  static inline bool Tab_OffOn = false;          // request: get in or out
  static inline Ref<Object> IsUse_obj;           // what the use button would act on
  static inline bool IsUse_IsByUse = false;      // it has been pressed
  static inline bool IsScene_Catch_on = false;   // the hunter is grabbing something
  static inline Ref<Object> IsScene_Catch_obj;
  static inline bool IsScene_Catch_IsBeCatch = false;  // and holds it
  static inline Ref<Object> Collecton_obj;             // the collection spot being worked
  static inline bool Pet_UseSee_on = false;            // looking through the pet's eyes
  static inline bool Pet_UseSee_can = false;
  static inline bool User_OnlyOne = false;  // the party is reduced to the body alone

  // The calendar.
  static inline int Game_date_year = 0, Game_date_month = 0, Game_date_day = 0;
  static inline int Game_date_hour = 0, Game_date_minute = 0;
  static inline std::string Game_date;  // the coloured line of the status page
  static inline int RollValue = 0;      // the night's random number, 0 to 99

  // Observer mode.
  static inline bool User_Observer = false;
  static inline Vec2 User_Observer_IsSeting_pos = Null_V3;  // where the body is held
  static inline float User_Observer_IsSeting_rot = 0;
  static inline Vec2 User_Observer_pos;            // centre of the square the camera may roam
  static inline float User_Observer_distance = 0;  // half its width
  static inline int User_MC_temp_Rate = 0;         // extra zoom-out allowed meanwhile
  static inline bool User_Observer_Camera_Pos_Up = false, User_Observer_Camera_Pos_Down = false;
  static inline bool User_Observer_Camera_Pos_Left = false, User_Observer_Camera_Pos_Right = false;

  // Settings and requests.
  static inline int KeyCode_Num = kJoystick;  // a ControlScheme
  static inline int KeyCode_8Dir = 0;         // keys move in eight directions
  static inline bool ReTurn = false;          // request: tick now, and store settings and timers
  static inline bool GC_ReTurn_on = false;    // track marks and debris clear themselves while it is set

  // Asks everybody whose view depends on the body, the party or the equipment to refresh.
  static void Game_AllReTurn();
  static void User_OnlyOne_State(bool State);
  static void ScreenTab();  // applies the stored screen mode
  static bool inTank() { return User_Num == kOwnTank || User_Num == kRentedTank; }
  // A white floating text at the player; it lives 1 s at level 1 and 2 s at level 2.
  static void note(const std::string& text, int level = 2);

  // Rewards and records.
  static void Reward(int Exp, int Gold, Vec2 Pos);
  static void GetGold(int Value);  // negative to spend
  static void SaveNpcDead(const std::string& NpcName, bool IsBoss);
  static void Boss_SetKillTimer(const std::string& Name, int Boss_KillTimer);
  static void Roll();  // draws the number of the night
  static void Game_OpenADS(int Ads);
  static void Game_AdsGetReWard();

  // Places.
  static void OtherPosReTurn(Vec2 Pos);                                     // calls companions and pet to Pos
  static void SectorisePos(Vec2 centre, float distance, Vec2 returnPoint);  // a centre of Null_V3 ends the leash
  static void rollOff(float heading);                                       // the body drives on that way for a second
  static void ReTankPos_Save(Vec2 Pos);
  static void ReRentTankPos_Save(Vec2 Pos);
  static void leaveTank();  // parks the own or the rented tank, and makes the hunter the body
  static void ReShipPos_Save(int User_ShipID, Vec2 Pos);
  static void ShipAutoBack(int ID);
  static void RePos();     // sends a lost player home
  static void ReScene();   // the place flags of open country
  static void calmDown();  // the fight is left behind with the area
  static void GC_ReTurn();
  static void User_ObserverSet(float Pos_X, float Pos_Y, float Distance, int MC_temp_Rate);
  static bool hasCoordinates() { return Coordinates_X != kNoCoordinates && Coordinates_Y != kNoCoordinates; }

  void GetPlayerObj();  // picks Player_obj by User_Num; showing and hiding is each body's own business
  void GetShip(const std::string& Ship_Scene_ID);
  void OutDian(const Object& arrival);
  void OutDianByV3(Vec2 place);
  void Set_OpenMapCoordinates();

  // Set in the scene.
  Ref<Object> Main_Camera_objTag;
  Ref<Object> Player_tank_obj, Player_tank_paotai_obj;
  Ref<Object> Player_human_obj, Player_null_obj;                                         // templates
  Ref<Object> Player_human_Young_obj, Player_human_Young2_obj, Player_human_Young3_obj;  // the dreamers' templates
  std::vector<Ref<Object>> Player_RentTank_obj, Player_Ship_obj, Player_RentShip_all;    // templates by id
  Ref<Object> Zhupao_obj, Fupao_obj, Se_obj;
  Ref<Object> SeeValue_obj, Sniper_line_obj, Sniper_LockTag_obj, Sniper_MySelf_obj;  // marker templates
  Ref<Object> Time_RadialBlur_obj;
  Ref<Object> LimitOfVision_Tank_obj, LimitOfVision_Human_obj;
  Ref<Object> Null_obj;       // stands for "nothing ahead"
  Ref<Object> InNight_heidi;  // the night overlay
  std::vector<Ref<Object>> Weather_obj;
  Vec2 User_Observer_Camera_Pos;

  // The music: clips that bear their track's name, until the player's own files replace them.
  std::string BGM_MapWorld, BGM_MapCave, BGM_MapFactory, BGM_MapBase, BGM_MapBar, BGM_MapRaceCar, BGM_MapColosseum;
  std::string BGM_MapTown, BGM_MapDreamStory, BGM_InGame;
  std::string BGM_Fight, BGM_EliteFight, BGM_RareFight, BGM_BossFight, BGM_NoaFight, BGM_Dead;
  std::string BGM_MapWorldNight = "BGM_MapWorldNight";  // BGM_MapWorld as it sounds after dark
  using Track = std::string Game::*;
  static const std::array<std::pair<const char*, Track>, 16> kTracks;

  Game();
  void fields(Fields& f) override;
  void started() override;
  void frame() override;
  void lateFrame() override;
  void destroyed() override;

 private:
  // Game.cpp: the start of a world.
  void takeBodies();
  void readLocation();

  // Game_Bodies.cpp
  void chooseShip();
  void getInOrOut();
  void recoverBody();
  void noticeBodyChange();
  void refreshShips();

  // Game_Upkeep.cpp
  void lookAhead();
  void tick();
  void tickRunningWorld();
  void showMarkers();
  void applyWeather(bool clear);
  void limitView();
  void handleDeath();
  void setTimeScale();

  // Game_Places.cpp
  void arriveAt(Vec2 place);
  void bringShipsHome();
  void announceShip(int id);
  static std::string exploredRow(int row);

  // Game_Calendar.cpp
  void keepCalendar();
  void keepNight();
  void decideTide();

  // Game_Music.cpp
  void play(Track track);
  void chooseAreaMusic();
  Track trackOfTheTick();
  void playMusicOfTheTick();
  void playMenuMusic();
  void rememberMusicPosition();

  // Game_Areas.cpp
  void awaitArea();
  void loadArea(const Object* area);
  bool placeBody();
  void setUpArea();
  void endWithoutHome();

  // Game_Observer.cpp
  void observe();

  // Bodies made so far.
  Ref<Object> Player_human_objTag, Player_null_objTag;
  Ref<Object> Player_human_Young_objTag, Player_human_Young2_objTag, Player_human_Young3_objTag;
  std::vector<Ref<Object>>& Player_Ship_all = Player_Ship_all_Tag;
  bool Player_Ship_CheckByStart = false;  // the stored berths have been checked
  bool StartIsShip = false;               // the world began aboard, and the ship is not at its stored place yet
  int User_NumBefore = 0;

  // Upkeep.
  float timer = 1;  // toward the next tick; the first comes at once
  Ref<Object> SeeValue_objTag, Sniper_line_objTag, Sniper_LockTag_objTag, Sniper_MySelf_objTag;
  bool Dead_on = false;  // this death has been handled
  float GC_ReTurn_timer = 0;
  float CheckGC_timer = 0;       // ticks of a fight at a poor frame rate
  float Scene_TagObj_Timer = 0;  // s without an area
  std::string preparedArea;      // the path of the template that is ready to be copied

  // Night and music.
  static constexpr int Game_date_add = 57'833'872;  // minutes from the great destruction to a new game
  bool RollValue_ReTurn = true;                     // this night's number has been drawn, maybe before a restart
  std::string TagScene_ID_Before;                   // the area for which the tide was decided
  Track BGM_MapNow = nullptr;
  int BGM_ID_Before = 999;
  float BGM_musicTime = 0;  // where to take the music up again; 0 none
  float Boss_on_timer = 0;  // below 0 while the boss music lingers

  // Observer mode.
  Vec2 User_Observer_Camera_PosTemp;
  int User_Observer_Camera_PosAuto_onTimer = 0;  // ticks until the camera finds the enemies by itself
};
