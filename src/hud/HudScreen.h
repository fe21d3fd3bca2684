#pragma once
// The HUD's widgets, as data/panels/hud/Panel_Hud.yaml wires them. UI_fire says when they change; they know how.

#include "engine/engine.h"
#include "engine/ui/ui.h"

bool overlap(Rect a, Rect b);
// How full a bar is; 0 of 0 is full.
float barShare(int value, int most);
// The picture of an item, or the blank one.
std::string itemArt(const std::string& id);

// The unit last hit or locked: picture, name, health and what ails it.
class TargetBar : public Component {
 public:
  void update();
  void fields(Fields& f) override;

 private:
  void fill();
  Ref<ui::Image> icon;
  Ref<ui::Label> name, health, rank, kind;
  Ref<ui::Bar> bar;
  Ref<Object> debuffs, debuffIcon;
};

// Announces received items over the player's head, a second each.
class ItemNotice : public Component {
 public:
  void update();
  void fields(Fields& f) override;

 private:
  void takeNext();
  Ref<ui::Image> icon, plate;
  Ref<ui::Label> label;
};

class HudScreen : public Component {
 public:
  Ref<Object> floatingText, frogRace;     // templates
  Ref<Object> worldAnchor, markerAnchor;  // floating texts and unit tags become their siblings
  Ref<Object> gameCamera, gameTopLeft, gameBottomRight;
  Ref<Object> joystick, observerPad;
  Ref<Object> commonButtons;  // those that serve every body
  Ref<Object> dreamMark, powerMark;
  Ref<Object> bannerLine, transitionTip;
  Ref<ui::Label> Tip_War_label;
  Ref<ui::Image> Tip_sprite;  // calm, alert or in a fight
  Ref<ui::Tween> cover;       // black at its start
  Ref<TargetBar> targetBar;
  Ref<ItemNotice> itemNotice;

  void writeStatus();
  void showMenuFrame(bool open);
  void showIndicators();
  void showAreaName(bool shown);
  void showDeath(int advice, float seconds);
  void dropRocks();

  void fields(Fields& f) override;

 private:
  void writeBody();

  Ref<ui::Label> label_Fps, label_csys, label_qili, Label_gold;  // map, coordinates, body, gold
  Ref<ui::Bar> Bar_Player_HP;
  Ref<ui::Tween> Behit_tip;  // the red pulse of a body without armour
  Ref<Object> menuBackdrop;
  std::vector<Ref<ui::Tween>> whilePlaying, inMenu;  // what slides in and out with the menu
  Ref<Object> Button_PetUse, petViewMark, empMark;
  Ref<Object> areaBanner;
  Ref<ui::Label> areaName;
  Ref<Object> areaDreamEffect;
  Ref<Object> Tip_Dead;
  Ref<ui::Label> Tip_Dead_label;
  Ref<ui::Tween> Tip_Dead_di, Tip_Dead_heidi;
  std::vector<std::string> deathAdvice;  // the last stands for every higher number
  Ref<Object> rockfall;
  std::vector<Ref<Object>> stones;
};
