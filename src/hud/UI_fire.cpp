#include "hud/UI_fire.h"

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/LateOnEnable.h"
#include "core/Pacing.h"
#include "core/behaviours/Lifetimes.h"
#include "core/view/MainCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/sound.h"
#include "hud/HudScreen.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/UI_All.h"
#include "hud/buttons/UI_button_slow.h"
#include "menus/UI_2Jqv.h"
#include "menus/counters/UI_2Jqv_Hotel.h"
#include "menus/popups/UI_3Jqv_ItemsUse.h"
#include "menus/popups/UI_3Jqv_Mima.h"
#include "menus/popups/UI_3Jqv_ReName.h"
#include "menus/popups/UI_3Jqv_Repairkit.h"

COMPONENT(UI_fire);

namespace {

// The action panels of a body are "playing_<word>_skill" and "playing_<word>_InSafe_skill".
const std::pair<int, const char*> kPanelWords[] = {
    {kOwnTank, "tank"},
    {kHunter, "human"},
    {kFirstDreamer, "humanYoung"},
    {kSecondDreamer, "humanYoung2"},
    {kThirdDreamer, "humanYoung3"},
    {kShip, "Ship"},
    {kRentedTank, "RentTank"},
};

enum MenuPage { kVehiclePage, kTownPage, kMiniGamePage };

struct Cue {
  bool* request;
  const char* clip;
  SoundGroup group = SoundGroup::Effect;
};

// Yes, no and the fanfare count as button sounds, because the menu mutes the effects.
const Cue kCues[] = {
    {&UI_fire::Say_right_on, "Say_right", SoundGroup::Button},
    {&UI_fire::Say_error_on, "Say_error", SoundGroup::Button},
    {&UI_fire::Say_opendoor_on, "Say_opendoor"},
    {&UI_fire::Say_closedoor_on, "Say_closedoor"},
    {&UI_fire::Say_CowMilk_on, "Say_CowMilk"},
    {&UI_fire::Say_penqi_on, "Say_penqi"},
    {&UI_fire::Say_Sleep_on, "Say_Sleep"},
    {&UI_fire::Say_Dog1_on, "Say_Dog1"},
    {&UI_fire::Say_Dog2_on, "Say_Dog2"},
    {&UI_fire::Say_Long2_on, "Say_Long2"},
    {&UI_fire::Say_Defeat_on, "Say_Defeat"},
    {&UI_fire::Say_Chongdian1_on, "Say_Chongdian1"},
    {&UI_fire::Say_inTeam_on, "Say_inTeam", SoundGroup::Button},
    {&UI_fire::Say_Gay1_on, "Say_Gay1"},
    {&UI_fire::Say_Gay2_on, "Say_Gay2"},
    {&UI_fire::Say_CallPet_on, "Say_CallPet"},
    {&UI_fire::Say_Transport_on, "Say_Transport"},
    {&UI_fire::Say_Daojishi_on, "Say_Daojishi"},
    {&UI_fire::Say_IsDown_on, "Say_IsDown"},
    {&UI_fire::Say_MetalHit_on, "Say_MetalHit"},
    {&UI_fire::Say_Repair_on, "Say_Repair"},
    {&UI_fire::Say_SonicBoom_on, "Say_SonicBoom"},
    {&UI_fire::Say_BioPaoxiao_on, "Say_BioPaoxiao"},
    {&UI_fire::Say_MachinePaoxiao_on, "Say_MachinePaoxiao"},
};

void playCues() {
  for (const Cue& cue : kCues)
    if (std::exchange(*cue.request, false) && sound::exists(cue.clip)) sound::play(cue.clip, cue.group);
}

bool isFreeForActions() {
  return !(Game_ToScene::isUnderWay() || UI_fire::UI_open || UI_fire::To_on || UI_2Jqv_Hotel::Sleeping || UI_2Jqv::on ||
           UI_All::Panel_3Jqv_Tip_on || UI_All::Panel_3Jqv_NoteTip_on || UI_All::Panel_3Jqv_OutDream_on ||
           UI_NpcSay::NpcSay_on || UI_3Jqv_Mima::on || UI_3Jqv_ItemsUse::on || UI_3Jqv_Repairkit::on ||
           UI_button_slow::on || Game::Dead || UI_3Jqv_ReName::on || UI_All::SetDevice_on || Game::User_Observer);
}

// It waits behind a town's page until that is closed.
bool isAreaSpent() {
  const auto* lifetime = Game::Scene_TagObj ? Game::Scene_TagObj->find<DestroyByInTown>() : nullptr;
  return lifetime && lifetime->hasSeenChange();
}

bool hunterIsPoweredUp() {
  const RoleAttributes* stats = statsOf(Game::Player_human_obj_Tag);
  return stats && stats->Buff_Power_timer > 0 && Game::User_Num == kHunter;
}

}  // namespace

void UI_fire::started() {
  ZhenDong_Open = plain().getInt("ZhenDong_Open");
  Tip_TagHp_on = plain().getInt("Tip_TagHp_on");
  UI_2Jqv_SetKeyCode::StartGetKeyCode();

  ToNextScene_heidi_on = tip_on = ReTurn = true;
  tip_timer = 10;
  Npc_Hp_on = Npc_Hp_on_retrun = UI_open = To_on = TownName_on = UI_button_slow::on = false;
  Tip_Dead_label_temp = randomInt(0, 30);
  GetItemsTip_icon_name = {};
  GetItemsTip_label_tip = {};
  GetItemsTip_timer = 0;

  // What is left of the hunter's own cooldowns outlasts a death.
  HPup_CD = SPup_CD = Repairkit_CD = TankBuff_CD = 0;
  HpSp_UseCD = 15;
  Human_HPup_UseCD = 20;
  Human_Items_UseCD = 10;
  Human_Power_UseCD = TankBuff_UseCD = 60;

  // Not below the main object, which travels with the camera.
  screen = instantiate(load("Panel_Hud"), {}).get<HudScreen>();
  Tip_obj = screen->floatingText;
  Camera_Tag = screen->worldAnchor;
  UICamera_TipTag = screen->markerAnchor;
  UI_Game_ViewPort_CameraTag = screen->gameCamera;
  UI_Game_ViewPort_TopLeftTag = screen->gameTopLeft;
  UI_Game_ViewPort_BottomRightTag = screen->gameBottomRight;
}

void UI_fire::destroyed() {
  if (screen) destroy(screen->object());
}

void UI_fire::frame() {
  Camera_Tag->angle(MainCamera::MianCamera_Rot);
  raiseOrLiftCover();
}

void UI_fire::raiseOrLiftCover() {
  const bool leaving = To_on || (isAreaSpent() && !UI_open);
  const bool ready = Game::Scene_TagObj && Game::Player_obj && !leaving && object().place().x < 99999 &&
                     Game::Scene_TagObj_PlayerOutdian != Game::Null_V3 && LateOnEnable::IsLoadOver;
  if (!ready) {
    coverTimer = 0;
    ToNextScene_heidi_on = true;
    screen->cover->play(false);
    if (!Game::InTown) screen->cover->jump(false);  // the land goes at once
  } else if (ToNextScene_heidi_on && hasPassed(coverTimer, 0.5f)) {
    ToNextScene_heidi_on = false;
    screen->cover->play(true);
    KeyCode_ReTurn_on = true;
  }
}

// The order matters: later steps read what earlier ones have set.
void UI_fire::lateFrame() {
  ReTurn |= std::exchange(menuWasOpen, UI_open) != UI_open;
  const bool free = isFreeForActions() && !Game::Pet_UseSee_on;
  KeyCode_ReTurn_on |= std::exchange(wasFree, free) != free;
  if (std::exchange(KeyCode_ReTurn_on, false)) KeyCode_ReTurn();
  if (std::exchange(ReTurn, false)) rebuildMenu();
  if (!UI_open) tickWhilePlaying();
  trackCombat();
  if (!UI_open) {
    runBannerLine();
    screen->showMenuFrame(false);
    screen->showIndicators();
    screen->targetBar->update();
  }
  runTransitionTip();
  runAreaBanner();
  if (Game::Dead) runDeathScreen();
  if (std::exchange(UIEffect_Rockfall_on, false)) screen->dropRocks();
  playCues();
}

void UI_fire::showPanel(const std::string& name, bool shown) {
  Ref<Object>& panel = panels[name];
  if (shown && !panel && hasTemplate(name)) panel = instantiateIn(load(name), screen->object());
  if (panel) panel->activate(shown);
}

void UI_fire::KeyCode_ReTurn() {
  const bool free = isFreeForActions();
  screen->joystick->activate(free && Game::KeyCode_Num == kJoystick && !Game::Player_Sniper);
  screen->commonButtons->activate(free);
  screen->observerPad->activate(Game::User_Observer);

  for (const auto& [body, word] : kPanelWords) {
    const bool shown = free && Game::User_Num == body && !(body == kHunter && Game::Pet_UseSee_on);
    showPanel(join("playing_", word, "_skill"), shown && !Game::Safe_on);
    // Only the tank and the hunter put their safe-zone buttons away for a popup.
    if (free || body == kOwnTank || body == kHunter)
      showPanel(join("playing_", word, "_InSafe_skill"), shown && Game::Safe_on);
  }
}

void UI_fire::rebuildMenu() {
  KeyCode_ReTurn_on = true;
  const auto isOpen = [](MenuPage page) { return UI_open && UI_Num == page; };
  Game::PlayGame_on = isOpen(kMiniGamePage);
  // The world runs on behind the race and may ask for a rebuild at any time; the stake must outlast that.
  if (!Game::PlayGame_on)
    destroy(std::exchange(PlayGame_SceneTag, nullptr));
  else if (!PlayGame_SceneTag)
    PlayGame_SceneTag = instantiate(*screen->frogRace, screen->frogRace->place());

  showPanel("Panel_qv_tank", isOpen(kVehiclePage));
  showPanel("Panel_qv_town", isOpen(kTownPage));
  showPanel("Panel_qv_buttons", isOpen(kVehiclePage) || isOpen(kTownPage));
  showPanel("Panel_PlayGame", isOpen(kMiniGamePage));
  if (UI_open) {
    screen->showMenuFrame(true);
    for (const auto& [body, word] : kPanelWords) showPanel(join("playing_", word, "_skill"), false);
  }
  screen->dreamMark->activate(Game::IsInDream_on);
}

void UI_fire::tickWhilePlaying() {
  if (hasPassed(ReTurnCD, 0.5f, realFrameTime())) {
    screen->writeStatus();
    Tip_Pos_Y_temp = 0;
  }

  const bool reacting = Game::IsReactionTiming || Game::InstantaneousReaction_Useing;
  if (hasPassed(Use_timer, 1)) {
    for (float* left :
         {&HPup_CD, &SPup_CD, &Repairkit_CD, &TankBuff_CD, &Human_HPup_CD, &Human_Power_CD, &Human_Items_CD})
      if (*left > 0) *left -= 1;
    screen->powerMark->activate(reacting || hunterIsPoweredUp());
  }
  if (reacting) screen->powerMark->activate(true);

  if (timeScale() != 0) m_FPS = framesPerSecond();
  screen->itemNotice->update();
}

void UI_fire::trackCombat() {
  constexpr float kCalmingAfter = 5, kCalmAfter = 10;
  if (Game::InTown) {
    tip_timer = kCalmAfter;
    tip_on = true;
    Npc_Hp_on = false;
  } else if (Game::IsFire) {
    tip_timer = 0;
    tip_on = false;
  } else if (!tip_on) {
    tip_on = hasPassed(tip_timer, kCalmAfter);
  }
  screen->Tip_sprite->art = tip_on ? "state_calm" : tip_timer < kCalmingAfter ? "state_fight" : "state_alert";
}

void UI_fire::Banner(const std::string& text) {
  Tip_War_on = true;
  Tip_War_text = text;
}

void UI_fire::runBannerLine() {
  screen->bannerLine->activate(Tip_War_on);
  screen->Tip_War_label->text = Tip_War_text;
  if (Tip_War_on && hasPassed(Tip_War_on_timer, 2)) {
    Tip_War_on = false;
    Tip_War_text.clear();
  }
}

// Scene changes wait for this: no area is loaded before it has cleared InTown.
void UI_fire::runTransitionTip() {
  Object& tip = *screen->transitionTip;
  if (To_on || (Game::InTown && !UI_open) || !Game::Scene_TagObj) tip.activate(true);
  tip.get<ui::Panel>().alpha = LateOnEnable::IsLoadOver ? 1.f : 0.f;  // the loading picture has a line of its own
  if (!tip.ownActive() || !hasPassed(To_on_timer, 1)) return;
  tip.activate(false);
  To_on = Game::InTown = false;
  KeyCode_ReTurn_on = true;
}

void UI_fire::runAreaBanner() {
  if (!TownName_on || ToNextScene_heidi_on || !Game::Scene_TagObj) return;
  if (hasPassed(TownName_timer, 3) || UI_open) {
    TownName_timer = 0;
    TownName_on = false;
    KeyCode_ReTurn_on = true;
  }
  screen->showAreaName(TownName_on);
}

void UI_fire::runDeathScreen() {
  Tip_Dead_timer += frameTime();
  screen->showDeath(Tip_Dead_label_temp, Tip_Dead_timer);
  if (Tip_Dead_timer >= 18 && !std::exchange(reviveRequested, true)) openScene("relift");
}
