#include "core/Game.h"
#include "core/Game_ToScene.h"
#include "core/Pacing.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"

// A memory that only talks. When it is over, or has been skipped, it leaves something in the sleeper's hand.
class Map_DreamStory : public Component {
 public:
  float Start_wait = 0;                                     // s of silence before it
  std::vector<std::string> Name_List, Icon_List, Say_List;  // who says what
  std::vector<int> SayObjID;                                // and the panel's effect with it; 0: none
  std::string GetItems_name;
  int GetItems_value = 1;

  void fields(Fields& f) override {
    f("Start_wait", Start_wait);
    f("Name_List", Name_List);
    f("Icon_List", Icon_List);
    f("Say_List", Say_List);
    f("SayObjID", SayObjID);
    f("GetItems_name", GetItems_name);
    f("GetItems_value", GetItems_value);
  }

  void validate(Problems& problems) override {
    const std::size_t lines = Say_List.size();
    problems.require(lines > 0 && Name_List.size() == lines && Icon_List.size() == lines && SayObjID.size() == lines,
                     "every line needs a name, an icon and an effect");
    problems.require(Game_Items::isItem(GetItems_name), "there is no item " + GetItems_name);
  }

  void lateFrame() override {
    if (!Start_on) return begin();
    IsOn |= UI_NpcSay::NpcSay_on;
    if (!IsOn || UI_NpcSay::NpcSay_on) return;
    Game_Items::Get_Items(GetItems_name, GetItems_value, true);
    destroy(object());
    Game_ToScene::OutDream();
  }

 private:
  // It waits for its turn: a list that is handed over while somebody speaks is lost.
  void begin() {
    Start_wait -= frameTime();
    if (Start_wait > 0 || UI_NpcSay::NpcSay_on) return;
    UI_NpcSay::SayListOn(Name_List, Icon_List, Say_List, int(Say_List.size()), SayObjID);
    Start_on = true;
  }

  bool Start_on = false;  // it has been told,
  bool IsOn = false;      // and heard
};
COMPONENT(Map_DreamStory);

// The burning suburb: every few seconds a tank of the resistance and a robot join the fight, out of the dreamer's
// sight.
class Map_Dream_RwSister_1 : public Component {
 public:
  Ref<Object> ApcPos_obj, NpcPos_obj;  // their children are the places

  void fields(Fields& f) override {
    f("ApcPos_obj", ApcPos_obj);
    f("NpcPos_obj", NpcPos_obj);
  }

  void validate(Problems& problems) override {
    problems.require(ApcPos_obj && NpcPos_obj, "it needs ApcPos_obj and NpcPos_obj");
  }

  void started() override { UI_NpcSay::SayOn("跟着我，别离太远了"); }

  void frame() override {
    if (!hasPassed(timer, 10)) return;
    timer = float(randomInt(0, 5));
    if (const Ref<Object> tank = reinforce(*ApcPos_obj, Apc_obj, Npc_all::Apc_Dream_Tank_1, "前往支援！");
        tank && oneIn(10))
      UI_fire::Tip(UI_fire::Color_White, "危险！！", tank->place(), 2);
    reinforce(*NpcPos_obj, Npc_obj, Npc_all::Npc_DreamMachineCorps, "消灭！消灭！");
  }

 private:
  // At the first free place that is far enough from the player.
  static Ref<Object> reinforce(const Object& places, std::vector<Ref<Object>>& units, const UnitSlot& unit,
                               const std::string& cry) {
    units.resize(places.children().size());
    for (std::size_t spot = 0; spot < units.size(); ++spot) {
      const Vec2 place = places.children()[spot]->place();
      if (units[spot] || distance(place, Game::Player_Pos) <= 10) continue;
      UI_fire::Tip(UI_fire::Color_White, cry, place, 1);
      return units[spot] = instantiate(*unit, place);
    }
    return nullptr;
  }

  float timer = 10;  // the first are there at once
  std::vector<Ref<Object>> Apc_obj, Npc_obj;
};
COMPONENT(Map_Dream_RwSister_1);
