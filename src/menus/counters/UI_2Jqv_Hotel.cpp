#include "menus/counters/UI_2Jqv_Hotel.h"

#include <algorithm>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Game_ToScene.h"
#include "core/Locations.h"
#include "engine/draw/art.h"
#include "engine/sound.h"
#include "engine/ui/ui.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "menus/Figures.h"
#include "party/Game_Pet.h"
#include "party/Game_Team.h"
#include "units/Fighter.h"

COMPONENT(UI_2Jqv_Hotel);

namespace {

constexpr float kLiesDown = 1, kRemarkAppears = 3, kRemarkEnds = 8, kMorning = 10;  // s into a night
constexpr int kShortestNight = 900, kLongestNight = 4000;                           // s of world time
constexpr float kWakingDistance = 10;

struct Bed {
  std::string picture, name, tip;
  int price = 0;

  void fields(Fields& f) {
    f.required("picture", picture);
    f.required("name", name);
    f.required("price", price);
    f.required("tip", tip);
  }
};

struct Dream {
  int id = 0, body = 0;
  Location place;
  std::string afterTown, afterKill;  // a protected key, or a plain one, that must be 1

  void fields(Fields& f) {
    f.required("id", id);
    f.required("body", body);
    f.required("area", place.area);
    f.required("arrival", place.arrival);
    f("afterTown", afterTown);
    f("afterKill", afterKill);
  }

  bool canCome() const { return (afterTown.empty() ? plain().getInt(afterKill) : secure().getInt(afterTown)) == 1; }
};

struct Tentmate {
  std::string id;
  std::array<std::string, 3> lines;  // two rare ones and the usual

  void fields(Fields& f) {
    f.required("id", id);
    f.required("lines", lines);
  }
};

struct Nights {
  std::vector<Bed> beds;
  std::vector<Dream> dreams;
  Dream story;
  std::vector<std::string> inTheOpen;
  std::vector<Tentmate> tentmates;

  void fields(Fields& f) {
    f("beds", beds);
    f("dreams", dreams);
    f("story", story);
    f("inTheOpen", inTheOpen);
    f("tentmates", tentmates);
  }
};

const Nights& nights() {
  static const auto table = readTable<Nights>("tables/nights");
  return table;
}

const DataCheck check("nights", [](Problems& problems) {
  for (const Bed& bed : nights().beds) Art::require(problems, bed.picture);
  for (const Dream& dream : nights().dreams)
    problems.require(dream.place.exists(), join("dream ", dream.id, " has no area or no arrival"));
});

// What is heard in the night.

const std::string kQuiet = "安安静静的一晚……", kDogBarks = "汪！汪！……嗡嗡嗡……";

bool hasPet() { return Game_Pet::User_Pet_Num != 0; }
std::string dogIsBitten() { return text::literal(Game_Pet::Pet_Name) + "被蚊子围绕着……嗡嗡嗡……"; }

void pleasePet(int by) {
  Game_Pet::Pet_Value_LikePower = clamp(Game_Pet::Pet_Value_LikePower + by, 0, 100);
  Game_Pet::ReTurn = true;
}

std::string remarkInBed() {
  switch (randomInt(0, 10)) {
    case 0:
      if (!hasPet()) return "嗡嗡嗡……";
      pleasePet(-1);
      return kDogBarks;
    case 1: return "怎么就睡不着呢";
    case 2: return "明天该去哪里";
    case 3:
      if (!hasPet()) return "嗡嗡……嗡嗡嗡……";
      pleasePet(-2);
      return dogIsBitten();
    default: return kQuiet;
  }
}

std::string remarkInTent() {
  if (const int draw = randomInt(0, 10); draw < std::ssize(nights().inTheOpen)) return nights().inTheOpen[draw];
  for (const auto& [id, lines] : nights().tentmates) {
    if (plain().getInt(join("Apc_", id, "_on")) != 1 || !oneIn(3)) continue;
    Game_Team::Feel(id, randomInt(0, 2));
    return replaceAll(lines[std::min(randomInt(0, 10), 2)], "{name}", Game_Team::Team_ApcName.at(Game_Team::rowOf(id)));
  }
  if (!hasPet()) return kQuiet;
  pleasePet(randomInt(-1, 2));
  return oneIn(10) ? kDogBarks : dogIsBitten();
}

// What a night does.

float shareOf(int bed) { return float(bed) / 5; }

void keepMenuClosed() {
  if (std::exchange(UI_fire::UI_open, false)) UI_fire::ReTurn = true;
}

void rest(int bed) {
  const float share = shareOf(bed);
  Game_EventTimer::EventTimer(std::min(bed * kShortestNight, kLongestNight), true);
  std::vector<Ref<Object>> bodies{Game::Player_human_obj_Tag, Game::Player_tank_obj_Tag};
  if (Game::User_Num == kRentedTank) bodies.push_back(Game::Player_obj);
  for (const Ref<Object>& body : bodies) {
    RoleAttributes* stats = statsOf(body);
    if (!stats) continue;
    stats->Hp = clampCount(std::int64_t(stats->Hp) + toInt(share * float(stats->Hp_max)));
    stats->ClearBuff();
  }
  Game_Team::TeamHpUp(share);
  Game_Pet::Pet_Value_ActionPower += toInt(share * 100);
  Game_Pet::Pet_State = randomInt(1, 6);
  Game_Pet::ReTurn = true;
  Game::Roll();
  keepMenuClosed();
  UI_fire::Say_Sleep_on = true;
}

int drawDream(int bed) {
  const int restless = bed * bed * 5;  // in the best bed that is beyond any draw
  if (restless < 100 && randomInt(restless, 100) <= 90) return 0;
  const Dream& dream = anyOf(nights().dreams);
  return dream.canCome() ? dream.id : 0;
}

// Around the fire, clear of the tent and of each other. Whose place lies behind a wall sleeps where he stands.
void bedDownTeam(const Object& camp) {
  constexpr Vec2 kPlaces[] = {{-1.7f, 0.2f}, {2.4f, -0.1f}, {0.3f, 1.9f}};
  for (std::size_t slot = 1; slot < Game_Team::Apc.size(); ++slot) {
    RoleAttributes* member = statsOf(Game_Team::Apc[slot]);
    if (!member || member->IsMechanics) continue;
    const Vec2 way = rotated(kPlaces[slot - 1], camp.angle());
    if (!castRay(camp.place(), camp.place() + way * 1.3f, wallsFor(member->object())))
      member->object().place(camp.place() + way);
    member->Debuff_Sleep(float(randomInt(0, 10)), false, true);
  }
}

// The page.

class UI_2Jqv_Hotel_button : public Component {
 public:
  int Num = 1;  // its bed

  void lateFrame() override { object().get<ui::Button>().usable = isOnOffer(); }

  void pressed() override {
    if (!isOnOffer()) return;
    Game::GetGold(-price());
    UI_2Jqv_Hotel::Hotel(Num);
  }

 private:
  int price() const { return nights().beds.at(Num - 1).price; }
  bool isOnOffer() const { return !UI_2Jqv_Hotel::Sleeping && secure().getInt("Gold") >= price(); }
};
COMPONENT(UI_2Jqv_Hotel_button);

class HotelDesk : public Component {
 public:
  void fields(Fields& f) override { f("row", row); }

  void lateFrame() override {
    if (std::exchange(UI_2Jqv_Hotel::on, true)) return;
    UI_2Jqv_Hotel::tip_text = remarkInBed();
    int level = 0;
    for (Object* offer : ui::rows(object(), *row, nights().beds.size())) {
      const Bed& bed = nights().beds[level++];
      offer->name = join("Bed", level);
      offer->findBelow<UI_2Jqv_Hotel_button>()->Num = level;
      ui::image(*offer, "icon").art = bed.picture;
      ui::write(*offer, "label_name", bed.name);
      ui::write(*offer, "label_tip", bed.tip);
      ui::write(*offer, "Healing", join("恢复 ", toInt(shareOf(level) * 100), "%"));
      ui::bar(*offer, "Gauge").value = shareOf(level);
      showCost(ui::part(*offer, "label_jiage"), bed.price);
    }
  }

 private:
  Ref<Object> row;
};
COMPONENT(HotelDesk);

}  // namespace

void UI_2Jqv_Hotel::Hotel(int Lv) {
  Dream_ID = drawDream(Lv);
  if (Dream_ID != 0) tip_text = "[ 那些过去的……记忆 ]";
  rest(Lv);
  Sleeping = true;
  Game::Game_AllReTurn();
}

void UI_2Jqv_Hotel::CampingTent() {
  camp = instantiate(load("Prefabs/CampingTent_obj"), Game::Player_Pos, Game::Player_obj->angle());
  Dream_ID = 0;
  CampingTent_LockPos = Game::Null_V3;
  CampingTent_Sleeping = true;
  rest(1);
  tip_text = remarkInTent();
}

void UI_2Jqv_Hotel::InDream(int Scene_ID) {
  const auto drawn = std::ranges::find(nights().dreams, Scene_ID, &Dream::id);
  const Dream& dream = drawn != nights().dreams.end() ? *drawn : nights().story;
  if (dream.id != Scene_ID) return;
  Game::TrainStation_ID = Game::Transfer_ID = 0;
  Game::User_Num = dream.body;
  Game_ToScene::ToScene(dream.place.area, dream.place.arrival, kShipsOnly, kArea);
}

void UI_2Jqv_Hotel::lateFrame() {
  if (Sleeping || CampingTent_Sleeping) return sleep();
  if (Panel_Sleep->ownActive() && Panel_Sleep->get<ui::Tween>().progress <= 0) Panel_Sleep->activate(false);
}

void UI_2Jqv_Hotel::sleep() {
  keepMenuClosed();
  Panel_Sleep->activate(true);
  Panel_Sleep->get<ui::Tween>().play(true);
  ui::show(*Panel_Sleep, "Window", Sleeping);
  ui::show(*Panel_Sleep, "Camp", !Sleeping);
  object().get<Sound>().mute = true;

  lastFrame = std::exchange(Tip_Sleep_timer, Tip_Sleep_timer + frameTime());
  const bool speaks = Tip_Sleep_timer >= kRemarkAppears && Tip_Sleep_timer < kRemarkEnds;
  ui::write(*Panel_Sleep, "Label_tip", tip_text);
  ui::show(*Panel_Sleep, "Label_tip", speaks);
  if (reaches(kRemarkAppears)) sound::groupVolume(SoundGroup::Music, -80);
  if (Sleeping)
    sleepInBed();
  else
    sleepInTent();
}

void UI_2Jqv_Hotel::sleepInBed() {
  if (Tip_Sleep_timer < kRemarkEnds) return;
  if (Dream_ID != 0) {
    InDream(std::exchange(Dream_ID, 0));
    return wakeUp();
  }
  Game::InTown = false;
  if (Tip_Sleep_timer >= kMorning) wakeUp();
}

// The area is entered anew while he sleeps, so that he wakes to another day.
void UI_2Jqv_Hotel::sleepInTent() {
  RoleAttributes& sleeper = Game::Player_obj->get<RoleAttributes>();
  if (reaches(kLiesDown)) {
    CampingTent_LockPos = Game::Player_obj->place();
    if (!sleeper.IsMechanics) sleeper.Debuff_Sleep(float(randomInt(10, 13)), false, true);
    Game_Team::TankOffApc("AllDown");
    Game::OtherPosReTurn(Game::Player_Pos);
    // The last arrival may be his ship's, out at sea.
    const Location entry = Location::stored("Human", {Game::TagScene_ID, Game::TagOutDian_ID});
    Game_ToScene::ToScene(entry.area, entry.arrival, kOnFootOnly, kArea);
  }
  if (CampingTent_LockPos != Game::Null_V3) {
    Game::Player_obj->place(CampingTent_LockPos);
    if (!sleeper.IsMechanics) sleeper.State_Inaction = true;
  }
  if (reaches(kRemarkAppears)) Game::OtherPosReTurn(CampingTent_LockPos);
  if (reaches(kRemarkEnds) && camp) bedDownTeam(*camp);

  const auto* senses = Game::Player_obj->find<Find_TagObj>();
  const bool startled = senses && senses->ToTag_obj_distance <= kWakingDistance;
  if (startled) sleeper.ClearBuff();
  if (startled || Tip_Sleep_timer >= kMorning) wakeUp();
}

void UI_2Jqv_Hotel::wakeUp() {
  Panel_Sleep->get<ui::Tween>().play(false);
  ui::show(*Panel_Sleep, "Label_tip", false);
  UI_All::SetVolume("Set_Volume_BGM", 0);
  object().get<Sound>().mute = false;
  Tip_Sleep_timer = 0;
  on = Sleeping = CampingTent_Sleeping = false;
  Game::Game_AllReTurn();
}
