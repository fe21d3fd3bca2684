#include "hud/HudScreen.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "core/randomOffset.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/draw/camera.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "party/Game_Pet.h"

COMPONENT(TargetBar);
COMPONENT(ItemNotice);
COMPONENT(HudScreen);

namespace {

const std::pair<const bool*, const char*> kDebuffIcons[] = {
    {&UI_fire::debuff_Def_on, "debuff_Def"},
    {&UI_fire::debuff_Engine_on, "debuff_Engine"},
    {&UI_fire::debuff_Move_on, "debuff_Move"},
    {&UI_fire::debuff_Auto_on, "debuff_Auto"},
    {&UI_fire::debuff_Corrosion_on, "debuff_Corrosion"},
    {&UI_fire::debuff_Poison_on, "debuff_Poison"},
    {&UI_fire::debuff_SuperPoison_on, "debuff_SuperPoison"},
    {&UI_fire::debuff_Blood_on, "debuff_Blood"},
    {&UI_fire::debuff_Ice_on, "debuff_Ice"},
    {&UI_fire::debuff_Emp_on, "debuff_Emp"},
    {&UI_fire::debuff_Fire_on, "debuff_Fire"},
    {&UI_fire::debuff_Dizzy_on, "debuff_Dizzy"},
    {&UI_fire::debuff_Sleep_on, "debuff_Sleep"},
    {&UI_fire::debuff_Confusion_on, "debuff_Confusion"},
};

// Keeps the camera on its object over the controlled body: the live picture of the menu.
class PlayerCamera : public Component {
 public:
  void started() override { tankSize = object().get<Camera>().size; }
  void lateFrame() override {
    object().pose(Game::Player_Pos, 0);
    const RoleAttributes* ship = Game::User_Num == kShip ? statsOf(Game::Player_obj) : nullptr;
    object().get<Camera>().size = tankSize + (ship ? 0.6f * float(ship->BodySize) : 0);
  }

 private:
  float tankSize = 0;
};
COMPONENT(PlayerCamera);

std::string mapLine() {
  if (Game::IsInDream_on) return "地图:" + UI_fire::Town_name;
  return join("地图:", UI_fire::Town_name, " [", padded(Game::Game_date_hour, 2), ":",
              padded(Game::Game_date_minute, 2), " ", Game::InNight_text, "]");
}

std::string coordinatesLine() {
  constexpr float kCellSize = 50;
  const std::string rate = "  FPS:" + withDecimals(UI_fire::m_FPS, 0);
  if (Game::Player_Pos == Game::Null_V3 || (!Game::InSide_on && Game::Coordinates_X == Game::kNoCoordinates))
    return "X:-  Y:-" + rate;
  const Vec2 origin = Game::InSide_on ? Vec2{} : Vec2{Game::Coordinates_X, Game::Coordinates_Y} * kCellSize;
  const Vec2 place = (origin + Game::Player_Pos) * 0.1f;
  return join("X:", withDecimals(place.x, 1), " Y:", withDecimals(place.y, 1), rate);
}

std::string bodyLine(bool isVehicle) {
  const std::string health =
      join(UI_All::Color_White, "HP:", std::max(UI_fire::Player_Hp, 0), "/", UI_fire::Player_HpMax);
  if (!isVehicle && UI_fire::Player_MpMax < 1) return health + "  MP:-/-";
  if (!isVehicle) return join(health, "  MP:", UI_fire::Player_Mp, "/", UI_fire::Player_MpMax);
  std::string armour = join(UI_fire::Player_Sp);
  if (UI_fire::Player_Sp > UI_fire::Player_SpMax) armour = UI_All::Color_Yellow + armour + UI_All::Color_White;
  return join(health, "  SP:", armour, "/", UI_fire::Player_SpMax);
}

}  // namespace

bool overlap(Rect a, Rect b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

float barShare(int value, int most) { return clamp((float(value) + 0.001f) / (float(most) + 0.001f), 0, 1); }

std::string itemArt(const std::string& id) { return ui::artOr(id, "Items_0"); }

void TargetBar::fields(Fields& f) {
  f("icon", icon);
  f("name", name);
  f("health", health);
  f("rank", rank);
  f("kind", kind);
  f("bar", bar);
  f("debuffs", debuffs);
  f("debuffIcon", debuffIcon);
}

void TargetBar::update() {
  object().activate(UI_fire::Npc_Hp_on && !UI_All::SetDevice_on);
  if (UI_fire::Npc_Hp_on) {
    fill();
    if (hasPassed(UI_fire::Npc_Hp_on_timer, 5, realFrameTime())) UI_fire::Npc_Hp_on = false;
  }
  if (std::exchange(UI_fire::Npc_Hp_on_retrun, false)) {
    UI_fire::Npc_Hp_on = true;
    UI_fire::Npc_Hp_on_timer = 0;
  }
}

void TargetBar::fill() {
  const std::string& colour = UI_fire::Npc_Hp_bar_color;
  bar->fillArt = colour == "Yellow" ? "Npc_athood_yellow_bar_top"
                 : colour == "Blue" ? "Npc_athood_blue_bar_top"
                                    : "Npc_hp_bar_top";
  bar->value = barShare(UI_fire::Npc_Hp_bar_Hp, UI_fire::Npc_Hp_bar_HpMax);
  health->text = UI_fire::Npc_Hp_bar_Hp < 1 ? "" : withDecimals(bar->value * 100, 2) + "%";
  name->text = text::literal(UI_fire::Npc_Name);
  // The blank portrait is a man's outline, which suits neither an ant nor a tank.
  const std::string& portrait = UI_fire::Npc_iconName;
  icon->art = ui::artOr(portrait == "Npc_0" ? "" : portrait, "glyph_lock_next");

  rank->text = UI_fire::Buff_Tip_Type1;
  kind->text = UI_fire::Buff_Tip_Type2;
  for (ui::Label* tag : {&*rank, &*kind}) tag->object().activate(!tag->text.empty());

  std::vector<const char*> ailments;
  for (const auto& [isOn, art] : kDebuffIcons)
    if (*isOn) ailments.push_back(art);
  const std::vector<Object*> icons = ui::rows(*debuffs, *debuffIcon, ailments.size());
  for (std::size_t i = 0; i < icons.size(); ++i) icons[i]->get<ui::Image>().art = ailments[i];
}

void ItemNotice::fields(Fields& f) {
  f("icon", icon);
  f("plate", plate);
  f("label", label);
}

void ItemNotice::update() {
  constexpr float kLowest = 80, kHighest = 100;
  if (UI_fire::GetItemsTip_timer <= 0) return object().activate(false);
  UI_fire::GetItemsTip_timer -= frameTime();
  if (!object().ownActive()) {
    object().localPlace({0, kLowest});
    return takeNext();
  }
  object().localPlace({0, std::min(object().localPlace().y + 2, kHighest)});
  if (UI_fire::GetItemsTip_timer > 0) return;

  object().activate(false);
  const auto& waiting = UI_fire::GetItemsTip_icon_name;
  const auto next = std::ranges::find_if(waiting, [](const std::string& id) { return !id.empty(); });
  if (next == waiting.end()) return;
  UI_fire::GetItemsTip_temp = int(next - waiting.begin());
  UI_fire::GetItemsTip_timer = 1;
}

void ItemNotice::takeNext() {
  icon->art = itemArt(std::exchange(UI_fire::GetItemsTip_icon_name[UI_fire::GetItemsTip_temp], {}));
  label->text = std::exchange(UI_fire::GetItemsTip_label_tip[UI_fire::GetItemsTip_temp], {});
  plate->size.x = text::measure(label->text, {.size = label->font}).x + 36;
  icon->object().localPlace(plate->object().localPlace() - Vec2{(plate->size.x + icon->size.x) / 2, 0});
  object().activate(true);
}

void HudScreen::fields(Fields& f) {
  f("floatingText", floatingText);
  f("frogRace", frogRace);
  f("worldAnchor", worldAnchor);
  f("markerAnchor", markerAnchor);
  f("gameCamera", gameCamera);
  f("gameTopLeft", gameTopLeft);
  f("gameBottomRight", gameBottomRight);
  f("joystick", joystick);
  f("observerPad", observerPad);
  f("commonButtons", commonButtons);
  f("dreamMark", dreamMark);
  f("powerMark", powerMark);
  f("bannerLine", bannerLine);
  f("transitionTip", transitionTip);
  f("Tip_War_label", Tip_War_label);
  f("Tip_sprite", Tip_sprite);
  f("cover", cover);
  f("targetBar", targetBar);
  f("itemNotice", itemNotice);
  f("label_Fps", label_Fps);
  f("label_csys", label_csys);
  f("label_qili", label_qili);
  f("Label_gold", Label_gold);
  f("Bar_Player_HP", Bar_Player_HP);
  f("Behit_tip", Behit_tip);
  f("menuBackdrop", menuBackdrop);
  f("whilePlaying", whilePlaying);
  f("inMenu", inMenu);
  f("Button_PetUse", Button_PetUse);
  f("petViewMark", petViewMark);
  f("empMark", empMark);
  f("areaBanner", areaBanner);
  f("areaName", areaName);
  f("areaDreamEffect", areaDreamEffect);
  f("Tip_Dead", Tip_Dead);
  f("Tip_Dead_label", Tip_Dead_label);
  f("Tip_Dead_di", Tip_Dead_di);
  f("Tip_Dead_heidi", Tip_Dead_heidi);
  f("deathAdvice", deathAdvice);
  f("rockfall", rockfall);
  f("stones", stones);
}

void HudScreen::writeStatus() {
  label_Fps->text = mapLine();
  label_csys->text = coordinatesLine();
  Label_gold->text = Game::IsInDream_on ? "" : join("GOLD：", secure().getInt("Gold"));
  writeBody();
}

// The bar shows the armour while there is any, then the health; the edge of the screen pulses harder as that falls.
void HudScreen::writeBody() {
  const RoleAttributes* body = statsOf(Game::Player_obj);
  label_qili->text = body ? bodyLine(body->IsMechanics) : "";
  if (!body) {
    Bar_Player_HP->value = 0;
  } else if (UI_fire::Player_Sp >= 1) {
    Bar_Player_HP->fillArt = "bar_sp_top";
    Bar_Player_HP->value = barShare(UI_fire::Player_Sp, UI_fire::Player_SpMax);
    Behit_tip->fade = Vec2{0, 0};
  } else {
    const float health = barShare(UI_fire::Player_Hp, UI_fire::Player_HpMax);
    Bar_Player_HP->fillArt = "bar_hp_top";
    if (UI_fire::Player_HpMax > 0) Bar_Player_HP->value = health;
    Behit_tip->fade = Vec2{0, 1 - health};
    Behit_tip->seconds = std::min(health * 5 + 0.1f, 5.f);
  }
}

void HudScreen::showMenuFrame(bool open) {
  menuBackdrop->activate(open);
  for (const Ref<ui::Tween>& tween : whilePlaying) tween->play(!open);
  for (const Ref<ui::Tween>& tween : inMenu) tween->play(open);
}

void HudScreen::showIndicators() {
  if (Button_PetUse) Button_PetUse->activate(Game_Pet::User_Pet_Num != 0 && !Game::User_OnlyOne && !Game::IsInDream_on);
  petViewMark->activate(Game::Pet_UseSee_on);
  const RoleAttributes* body = statsOf(Game::Player_obj);
  empMark->activate(body && body->Debuff_Emp_on);
}

void HudScreen::showAreaName(bool shown) {
  areaBanner->activate(shown);
  areaName->text = shown ? UI_fire::Town_name : "";
  areaDreamEffect->activate(Game::IsInDream_on);
}

void HudScreen::showDeath(int advice, float seconds) {
  Tip_Dead->activate(true);
  Tip_Dead_label->text = deathAdvice[std::min(std::size_t(advice), deathAdvice.size() - 1)];
  Tip_Dead_label->object().activate(!UI_NpcSay::NpcSay_on);  // it would cover the face of whoever has beaten him
  if (seconds >= 5) Tip_Dead_di->play(true);
  if (seconds >= 15) Tip_Dead_heidi->play(true);
}

void HudScreen::dropRocks() {
  if (rockfall) instantiate(*rockfall, {});
  if (stones.empty()) return;
  const Object& stone = *anyOf(stones);
  const Vec2 aside = randomOffset(8);
  instantiate(stone, Game::Player_Pos + aside);
}
