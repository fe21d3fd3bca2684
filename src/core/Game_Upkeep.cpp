// What Game does in every frame, and once a second.
#include <algorithm>

#include "areas/objects/Scene_Catch_obj.h"
#include "areas/objects/Scene_Device.h"
#include "areas/objects/Scene_Use_obj.h"
#include "combat/aim/Sides.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Locations.h"
#include "core/Pacing.h"
#include "core/view/MainCamera.h"
#include "core/view/Markers.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/adverts.h"
#include "engine/draw/world_text.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Items_Display_GetBox.h"
#include "menus/UI_2Jqv.h"
#include "menus/VehicleView.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "menus/counters/UI_2Jqv_TankTrailer.h"
#include "menus/popups/UI_3Jqv_Tab_OffOn.h"
#include "party/Game_Hunter.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "vehicles/FittedVehicle.h"

namespace {

constexpr int kUnleashed = 10000;

void dropStaleTargets() {
  const Ref<Object>& grabbed = Game::IsScene_Catch_obj;
  if (Game::IsScene_Catch_on &&
      (!grabbed || !grabbed->isActive() || Game::Player_State_Inaction || Game::Pet_UseSee_on || Game::InTown)) {
    Game::IsScene_Catch_obj = nullptr;
    Game::IsScene_Catch_on = false;
  }

  const Ref<Object>& used = Game::IsUse_obj;
  if (used && (!used->isActive() || Game::Player_State_Inaction || Game::User_Observer ||
               distance(used->place(), Game::Player_Pos) >= 5))
    Game::IsUse_obj = nullptr;
  if (!used) Game::IsUse_IsByUse = false;  // nobody else would serve the press, and nothing could be used any more

  const RoleAttributes* ride = statsOf(Game::IsRideUse_obj);
  if (ride && (ride->Debuff_TankNoDown_on || ride->Hp < 1 || ride->object().place().x > Game::kOutOfWorld))
    Game::IsRideUse_obj = nullptr;
  UI_3Jqv_Tab_OffOn::on = bool(Game::IsRideUse_obj);
}

bool isPaused() {
  if (adverts::isShowing()) return true;

  // These need time to pass, whatever is open.
  const bool ordering = bool(Game_Team::SetMovePos_obj);
  const bool looking = MainCamera::Tag_v3 != Game::Null_V3 || MainCamera::Tag_obj;
  if (Game::Dead || Game::PlayGame_on || UI_2Jqv_Hotel::Sleeping || UI_2Jqv_Hotel::CampingTent_Sleeping ||
      UI_fire::ToNextScene_heidi_on || (looking && !ordering))
    return false;

  return UI_NpcSay::NpcSay_on || UI_2Jqv::on || UI_fire::UI_open || ordering || UI_All::Scene_Device_on ||
         UI_All::Scene_Device_HumanTransfer_on || UI_All::Scene_Device_Colosseum_on || UI_All::Panel_3Jqv_ShopMan_on ||
         UI_All::Panel_HumanWeapon5_Set_on;
}

void serveRefresh() {
  Game_EventTimer::EventTimer(0, true);
  plain().setInt("KeyCode_Num", Game::KeyCode_Num);
  plain().setInt("KeyCode_8Dir", Game::KeyCode_8Dir);
  const float share = 1 - Game_Hunter::Skill_AssistUseItemsCD;
  UI_fire::HpSp_UseCD = 15 * share;
  UI_fire::Human_HPup_UseCD = 20 * share;
  UI_fire::Human_Power_UseCD = 60 * share;
  UI_fire::Human_Items_UseCD = 10 * share;
  UI_fire::TankBuff_UseCD = 60 * share;
}

void leashEnemies() {
  Game::Boss_toStartMax = Game::IsFire || Game::InSide_on || Game::InNight_on ? kUnleashed : 30;
  Game::Npc_toStartMax = Game::IsFire || Game::Boss_on ? Game::Boss_toStartMax : Game::InNight_on ? 50 : 30;
}

void alertEnemies() {
  for (const Ref<Object>& enemy : Game::Npc_all) {
    RoleAttributes* stats = statsOf(enemy);
    if (stats && (stats->IsBoss || stats->IsRare || distance(enemy->place(), Game::Player_Pos) <= 20))
      stats->IsFindDanger = true;
  }
}

// Makes the marker when it is first needed. It comes back only while it is shown.
Object* showMarker(Ref<Object>& marker, const Ref<Object>& from, bool shown, Vec2 place) {
  if (!marker) marker = instantiate(*from, place);
  marker->activate(shown);
  if (!shown) return nullptr;
  marker->place(place);
  return marker.get();
}

// Through what the player aims: a turret, or the bow of a vehicle that has none. People have no scope.
Ref<Object> sightsOfBody() {
  if (Game::User_Num == kOwnTank) return Game::Player_tank_paotai_obj_Tag;
  const auto* vehicle = dynamic_cast<const FittedVehicle*>(drivenVehicle());
  if (!vehicle) return nullptr;
  return vehicle->Paotai_obj.empty() ? Game::Player_obj : vehicle->Paotai_obj.front();
}

void endPetView() {
  if (!Game::Pet_UseSee_on || (Game::User_Num == kHunter && Game_Pet::User_Pet_Num != 0 && !Game::IsFire)) return;
  Game::Pet_UseSee_on = false;
  Game::note("解除链接视野！");
  UI_fire::Say_error_on = true;
}

}  // namespace

void Game::frame() {
  if (!Dead) {
    if (Player_obj) {
      Player_Pos = Player_obj->place();
      lookAhead();
    }
    getInOrOut();
    recoverBody();
    noticeBodyChange();
  }
  dropStaleTargets();
  refreshShips();
  Stop = isPaused();
  ActionStop = Stop || Dead || OnGrid;

  if (PlayGame_on && IsFire) {
    UI_fire::UI_open = PlayGame_on = false;
    UI_fire::ReTurn = true;
    note("战斗中，不要分心");
  }
}

void Game::lateFrame() {
  if (hasPassed(timer, 1) || ReTurn) {
    timer = 0;
    tick();
  }
  showMarkers();
  keepCalendar();
  awaitArea();
  if (std::exchange(Weather_ReTurn, false)) applyWeather(Weather_Clear);
  limitView();
  if (UI_fire::UI_open) playMenuMusic();
  endPetView();
  if (Dead && !Dead_on) handleDeath();
  observe();
  setTimeScale();
}

// A wall in the way changes nothing: only an empty view forgets what was seen.
void Game::lookAhead() {
  const auto hit = castRay(Player_Pos, Player_Pos + Player_obj->up() * 10,
                           {.layers = ~(1u << Layer::GroundZone), .ignore = Player_obj.get()});
  if (!hit) {
    Player_HitInfo_Obj = Null_obj;
    return;
  }
  const Object& seen = *hit->object;
  if (seen.find<RoleAttributes>() || seen.find<Apc_NpcSay>() || seen.find<Scene_Catch_obj>() ||
      seen.find<Scene_Device>() || seen.find<Scene_Use_obj>() || seen.findAbove<Items_Display_GetBox>())
    Player_HitInfo_Obj = seen;
}

void Game::tick() {
  Apc_all = findTagged(Tag::Apc);
  Npc_all = findTagged(Tag::Npc);
  if (IsReactionTime_CD > 0) --IsReactionTime_CD;
  if (User_Observer_Camera_PosAuto_onTimer > 0) --User_Observer_Camera_PosAuto_onTimer;
  if (Player_obj && Sectorise_Pos != Null_V3 && distance(Player_obj->place(), Sectorise_Pos) > Sectorise_Pos_Distance)
    Player_obj->place(Sectorise_Pos_ReTurnCsys);
  if (const RoleAttributes* locked = statsOf(TagLock_NpcObj); locked && locked->Hp < 1) TagLock_NpcObj = nullptr;
  if (std::exchange(ReTurn, false)) serveRefresh();
  leashEnemies();
  IsSceneHit_on = false;
  if (std::exchange(IsApcSkill_on, false)) alertEnemies();
  if (!Stop) tickRunningWorld();
  if (!Dead) playMusicOfTheTick();
  Set_OpenMapCoordinates();
}

void Game::tickRunningWorld() {
  Game_EventTimer::EventTimer(1, true);
  Null_obj->activate(true);
  Player_IsKeepHit = false;

  if (GC_ReTurn_on) {
    if (GC_ReTurn_timer >= 1) {
      GC_ReTurn_timer = 0;
      GC_ReTurn_on = false;
    }
    GC_ReTurn_timer += 1;
  }
  if (IsFire && UI_fire::m_FPS <= 20 && ++CheckGC_timer >= 60) {
    CheckGC_timer = 0;
    GC_ReTurn();
  }
  bringShipsHome();
}

void Game::showMarkers() {
  const bool alive = Player_obj && !Dead;
  if (Object* circle = showMarker(SeeValue_objTag, SeeValue_obj, bool(Player_obj), Player_Pos))
    circle->localScale(2 * SeeValue);

  const bool aiming = alive && Player_Sniper;
  showMarker(Sniper_MySelf_objTag, Sniper_MySelf_obj, aiming, Player_Pos);
  const Ref<Object> sights = aiming ? sightsOfBody() : nullptr;
  if (Object* line = showMarker(Sniper_line_objTag, Sniper_line_obj, bool(sights), Player_Pos))
    line->angle(sights->angle());

  const Vec2 target = TagLock_NpcObj ? TagLock_NpcObj->place() : Null_V3;
  Object* lock = showMarker(Sniper_LockTag_objTag, Sniper_LockTag_obj, alive && TagLock_NpcObj, target);
  if (const Lock_tip* tip = lock ? lock->find<Lock_tip>() : nullptr; tip && tip->Tip_Pos) {
    const float way = distance(Player_Pos, target);
    tip->Tip_Pos->get<WorldText>().text = way <= SeeValue ? withDecimals(way, 1) + "m" : "";
  }
}

void Game::applyWeather(bool clear) {
  for (const Ref<Object>& weather : Weather_obj) weather->activate(false);
  if (!clear && Weather_ID >= 0 && Weather_ID < std::ssize(Weather_obj)) Weather_obj[Weather_ID]->activate(true);
}

void Game::limitView() {
  const RoleAttributes* stats = statsOf(Player_obj);
  const bool machine = stats && stats->IsMechanics;
  LimitOfVision_Tank_obj->activate(LimitOfVision && machine);
  LimitOfVision_Human_obj->activate(LimitOfVision && !machine);
}

void Game::handleDeath() {
  Dead_on = true;
  play(&Game::BGM_Dead);
  UI_fire::UI_open = UI_2Jqv::on = UI_NpcSay::NpcSay_on = false;
  UI_All::OpenOrClose_UI(UI_All::Everything, false);

  plain().setInt("Dead_save", 1);
  secure().add("GameOver_save", 1);
  if (Game_Pet::User_Pet_Num != 0) {
    plain().setInt("Pet_Dead", Game_Pet::Pet_Dead = clampCount(Game_Pet::Pet_Dead + 1LL));
    Game_Pet::Pet_Value_LikePower = clamp(Game_Pet::Pet_Value_LikePower - 5, 0, 100);
    plain().setInt("Pet_Value_LikePower", Game_Pet::Pet_Value_LikePower);
  }

  const Location town = Location::lastTown();
  town.store("Human");
  town.store("Tank");
  UI_2Jqv_TankTrailer::clearOrder();
  plain().setText("save_Tank_mapName", "-");
  ReTurn = true;
}

// The hunter's reaction is spent and regained by the frame, not by the second.
void Game::setTimeScale() {
  if (Stop) return timeScale(0);

  if (InstantaneousReaction_Useing) {
    timeScale(0.1f);
    Time_RadialBlur_obj->activate(true);
    InstantaneousReaction_PlayerValue -= 1;
    if (InstantaneousReaction_PlayerValue <= 0 || User_Num != kHunter) InstantaneousReaction_Useing = false;
  } else if (BulletTime_on) {
    BulletTime += frameTime();
    timeScale(clamp(BulletTime, 0.01f, 1));
    Time_RadialBlur_obj->activate(IsReactionTiming);
    if (BulletTime >= 1) {
      BulletTime_on = IsReactionTiming = false;
      BulletTime = 0;
    }
  } else {
    timeScale(1);
    Time_RadialBlur_obj->activate(false);
    InstantaneousReaction_PlayerValue = std::min(InstantaneousReaction_PlayerValue + 0.2f, kFullReaction);
  }
}
