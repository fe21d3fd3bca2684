#include "events/RaceTrack.h"

#include <algorithm>

#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Pacing.h"
#include "core/SteamAchi.h"
#include "core/view/MainCamera.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/UI_NpcSay.h"
#include "engine/sound.h"
#include "hud/UI_All.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"
#include "items/Game_TankWeapon.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"

namespace {

constexpr float kCountdown = 10, kTimeLimit = 600, kBeforePrizes = 3, kCheering = 9;
constexpr int kSpectatorsZoom = -2;
constexpr int kPodium = 3;
constexpr const char* kCommittee = "Kharga_RaceCar";  // its mail

const std::vector<std::string> kRemarks[] = {{"果然还是我！", "轻轻松松！", "你那种车也来竞速？"},
                                             {"就差那么点……", "还好没亏……", "再改造改造引擎吧"},
                                             {"差点……", "今天没状态！", "啧！"}};

std::vector<Vec2> placesIn(const Object& group) {
  std::vector<Vec2> places;
  for (const Object* point : group.children()) places.push_back(point->place());
  return places;
}

void tell(const std::string& text) { UI_All::Tip(UI_All::Color_Yellowish + text); }

bool isPlayers(const Ref<Object>& car) {
  return car == Game::Player_obj || car == Game::Player_tank_obj_Tag || car == Game::Player_RentTank_obj_Tag;
}

}  // namespace

// ---- the prizes ----

void RacePrize::fields(Fields& f) {
  f("digit", digit);
  f("gold", gold);
  f("item", item);
  f("part", part);
  f("count", count);
  f("follower", follower);
  f("sort", sort);
  f("label", label);
  f("display", display);
  f("remains", remains);
}

void RacePrize::validate(Problems& problems) const {
  problems.require((gold > 0) + !item.empty() + !part.empty() + !follower.empty() == 1, "a prize is one thing");
  problems.require(item.empty() || Game_Items::isItem(item), "there is no item " + item);
  problems.require(part.empty() || parts::kindOf(part) != parts::Kind::None, "there is no part " + part);
  problems.require(bool(display), "a prize needs a display");
}

std::string RacePrize::name(const char* gap) const {
  if (gold > 0) return join(gold, "金币");
  const std::string thing = !part.empty()   ? parts::nameOf(part)
                            : !item.empty() ? join(plain().getText(item + "_name"), "×", count)
                                            : followersName();
  return join(sort, gap, label, "[", thing, "]");
}

const RacePrize& RaceTrack::prizeOf(int place) const {
  const std::vector<RacePrize>& all = prizes.at(place);
  const auto drawn = std::ranges::find(all, RaceCar_ReWard[place] - '0', &RacePrize::digit);
  return drawn != all.end() ? *drawn : *std::ranges::find(all, 0, &RacePrize::digit);
}

void RaceTrack::redrawPrizes() {
  for (int place = 1; place <= kPodium; ++place) RaceCar_ReWard[place] = char('0' + randomInt(1, 10));
  plain().setText(race.id + "_RaceCar_ReWard", RaceCar_ReWard);
}

void RaceTrack::showPrizes() {
  const std::string key = race.id + "_RaceCar_ReWard", none = "1111";
  RaceCar_ReWard = plain().getText(key, none);
  if (RaceCar_ReWard.size() <= kPodium || RaceCar_ReWard == "0000") RaceCar_ReWard = none;

  for (int place = 1; place <= kPodium; ++place) {
    // Nobody can win a follower whom he has already.
    const std::string& follower = prizeOf(place).follower;
    if (!follower.empty() && plain().getInt(follower + "_Have") != 0) RaceCar_ReWard[place] = '1';
    const RacePrize& prize = prizeOf(place);
    if (!prize.follower.empty() && prize.followersName().empty())
      Game_Team::Set_SlaveName(prize.follower, prize.follower == "SlaveGirl" ? 0 : 1);

    Object& sign = *RaceCar_ReWard_obj->children()[place - 1];
    sign.get<Apc_NpcSay>().PasserbySay_Roll = {join("第", place, "位奖品：", prize.name(" "))};
    Ref<Object>& shown = RaceCar_ReWard_Show_objTag[place];
    destroy(shown);
    shown = instantiate(*prize.display, sign.place(), sign.angle(), &sign);
  }
  plain().setText(key, RaceCar_ReWard);
}

// ---- before the start ----

void RaceTrack::fields(Fields& f) {
  f("Check_obj", Check_obj);
  f("WaitPos_List", WaitPos_List);
  f("RewardPos_List", RewardPos_List);
  f("RaceCar_ReWard_obj", RaceCar_ReWard_obj);
  f("RaceCar_all", RaceCar_all);
  f("prizes", prizes);
  f("Effect_Start_obj", Effect_Start_obj);
  f("Effect_Over_obj", Effect_Over_obj);
}

void RaceTrack::validate(Problems& problems) {
  const auto has = [](const Ref<Object>& group, std::size_t least) {
    return group && group->children().size() >= least;
  };
  problems.require(has(Check_obj, 2), "it needs checkpoints");
  problems.require(has(WaitPos_List, Race::kSlots - 1), "its grid needs a place for every entrant");
  problems.require(has(RewardPos_List, kPodium + 1), "it needs a place to come back to and a podium");
  problems.require(has(RaceCar_ReWard_obj, kPodium), "it needs a sign for every prize");
  problems.require(!RaceCar_all.empty(), "it needs rivals");
  for (int place = 1; place <= kPodium; ++place) {
    const auto all = prizes.find(place);
    problems.require(all != prizes.end() && std::ranges::count(all->second, 0, &RacePrize::digit) == 1,
                     join("place ", place, " needs one prize without a digit"));
  }
}

void RaceTrack::started() { ReTurn(); }

void RaceTrack::ReTurn() {
  destroyRivals(0);
  race.ReTurn();
  race.checkpoints = placesIn(*Check_obj);
  Ready_timer = ReWard_Waittimer = 0;
  LookID = 0;
  ReWard_Wait = Check_ReTurn = hasLostMount = false;
  for (const Ref<Object>& effect : {Effect_Start_obj, Effect_Over_obj})
    if (effect) effect->activate(false);
  showPrizes();
}

// All but those on so many places of the podium.
void RaceTrack::destroyRivals(int podium) const {
  const auto first = race.ReWard_List.begin() + 1;
  for (int slot = 1; slot < Race::kSlots; ++slot)
    if (const Ref<Object>& car = race.RaceCar_obj[slot];
        !isPlayers(car) && std::count(first, first + podium, slot) == 0)
      destroy(car);
}

void RaceTrack::frame() {
  if (race.RaceCar_Ready) countDown();
  if (race.isOn()) {
    // Nobody comes along, and nobody gets out.
    if (!Game::User_OnlyOne) Game::User_OnlyOne_State(true);
    if (RoleAttributes* body = statsOf(Game::Player_obj)) body->Debuff_TankNoDown(3);
    spare(race.OverTime_List[race.playersSlot()] > 0);
  }
  if (race.RaceCar_Start) keepTime();
  if (race.RaceCar_Over && !UI_NpcSay::NpcSay_on) wrapUp();

  const bool isRest = *Game_EventTimer::named("Save_" + race.id + "_RaceCar_timer") > 0;
  if (std::exchange(Check_ReTurn, isRest) && !isRest) ReTurn();
}

void RaceTrack::countDown() {
  Ready_timer += frameTime();
  UI_fire::Banner(join("竞速赛事即将开始...", toInt(kCountdown - Ready_timer)));
  if (!race.RaceCar_obj[1])
    fillGrid();
  else
    holdOnGrid();
  Game::ActionStop = Game::OnGrid = true;
  if (Ready_timer >= kCountdown) start();
}

void RaceTrack::fillGrid() {
  Game::GC_ReTurn_on = true;
  const int players = randomInt(1, Race::kSlots);
  for (int slot = 1; slot < Race::kSlots; ++slot) {
    if (slot == players) {
      race.RaceCar_obj[slot] = Game::Player_obj;
      continue;
    }
    const Object& spot = *WaitPos_List->children()[slot - 1];
    Object& rival = instantiate(drawRival(), spot.place(), spot.angle());
    race.RaceCar_obj[slot] = rival;
    giveCourse(rival);
  }
}

void RaceTrack::holdOnGrid() {
  for (int slot = 1; slot < Race::kSlots; ++slot) {
    const Ref<Object>& car = race.RaceCar_obj[slot];
    if (!car) continue;
    const Object& spot = *WaitPos_List->children()[slot - 1];
    car->pose(spot.place(), spot.angle());
    car->get<Body>().velocity = {};
  }
  showGrid();
}

// The camera goes from car to car, one a second.
void RaceTrack::showGrid() {
  const int second = toInt(Ready_timer);
  if (second != LookID && LookID < 9) {
    LookID = second;
    if (const Ref<Object>& car = race.RaceCar_obj[clamp(second, 1, 8)]) MainCamera::LookAtTag(car->place());
    UI_fire::Say_Daojishi_on = true;
  }
  MainCamera::MC_temp = kSpectatorsZoom;
  if (Effect_Start_obj) Effect_Start_obj->activate(Ready_timer >= 6);
}

void RaceTrack::start() {
  race.RaceCar_Ready = false;
  race.RaceCar_Start = true;
  UI_fire::Banner("各参赛选手出发！");
  sound::play("race_start");
  Game::ActionStop = Game::OnGrid = false;
  MainCamera::LookAtTag(Game::Null_V3);
}

// ---- the race ----

void RaceTrack::keepTime() {
  race.on_timer += frameTime();
  noticeLostMount();
  racing();
  if (Effect_Over_obj) Effect_Over_obj->activate(race.Winner_List[1] != 0);
  if (race.on_timer < kTimeLimit || race.RaceCar_Over) return;

  UI_fire::Banner("竞速选手超时！");
  race.End_List.fill(true);
  race.CheckEnd();
}

// A hired mount may run away from under the player. He is out, and led off the track. Behind the curtain his rivals are
// gone, too, and nobody has lost anything.
void RaceTrack::noticeLostMount() {
  if (race.playersSlot() != 0 || UI_fire::ToNextScene_heidi_on) return;
  for (int slot = 1; slot < Race::kSlots; ++slot) {
    if (race.RaceCar_obj[slot] || race.End_List[slot]) continue;
    UI_fire::Banner(join("第", slot, "号选手已退出比赛！"));
    race.dropOut(slot);
    put(*Game::Player_obj, 0);
    hasLostMount = true;
  }
}

void RaceTrack::wrapUp() {
  race.RaceCar_Ready = race.RaceCar_Start = false;
  if (!ReWard_Wait) {
    ReWard_Wait = hasPassed(ReWard_Waittimer, kBeforePrizes);
    if (ReWard_Wait) awardPrizes();
  } else if (Game::User_OnlyOne) {
    Game::User_OnlyOne_State(false);
    race.RaceCar_Over = false;
    spare(false);
  }
}

// Like the others who are home, the player is out of everybody's reach until he has his prize.
void RaceTrack::spare(bool isHome) const {
  if (RoleAttributes* body = statsOf(Game::Player_obj)) body->IsInvincible = isHome;
}

void RaceTrack::put(Object& car, int spot) const {
  const Object& point = *RewardPos_List->children()[spot];
  car.pose(point.place(), point.angle());
  car.get<Body>().velocity = {};
}

void RaceTrack::note(const char* what, const std::string& text) const {
  plain().setText("Save_" + race.id + "_ReWard_" + what, text);
}

void RaceTrack::awardPrizes() {
  note("Type", "");
  note("Id", "");
  const Race::BySlot<int>& ranked = race.ReWard_List;
  std::vector<std::string> lines{"前3位 领取奖励！"};
  bool playerHasWon = false;
  for (int place = 1; place <= kPodium && ranked[place] != 0; ++place) {
    const RacePrize& won = prizeOf(place);
    lines.push_back(join("第", place, "位 获得", won.name("")));
    destroy(RaceCar_ReWard_Show_objTag[place]);
    const Ref<Object>& car = race.RaceCar_obj[ranked[place]];
    if (!car) continue;
    put(*car, place);
    if (car != Game::Player_obj) {
      leaveToRival(won, place, *car);
      continue;
    }
    playerHasWon = true;
    UI_fire::Say_right_on = true;
    SteamAchi::Achievements(join(race.id, "_RaceCar_", place));
    give(won);
    playerWins(place);
  }
  if (!playerHasWon) put(*Game::Player_obj, 0);
  if (lines.size() > 1 && Effect_Over_obj)
    destroy(instantiate(*Effect_Over_obj, RewardPos_List->children()[1]->place()), kCheering);
  destroyRivals(kPodium);
  Game::GC_ReTurn_on = true;
  redrawPrizes();

  if (lines.size() == 1) return UI_NpcSay::SayOn("竞速大赛结束！无人获奖！");
  UI_NpcSay::SayListOn(UI_NpcSay::Nobody, UI_NpcSay::BlankIcon, lines);
}

void RaceTrack::give(const RacePrize& won) const {
  if (won.gold > 0) {
    Game::GetGold(won.gold);
    tell("获得 " + won.name(""));
    note("Type", "Gold");
  } else if (!won.item.empty()) {
    Game_Items::Get_Items(won.item, won.count, true);
    note("Type", "Items");
  } else if (!won.follower.empty()) {
    tell("获得 " + won.sort + won.followersName());
    plain().setInt(won.follower + "_Have", 1);
  } else {
    const std::string kind = parts::word(parts::kindOf(won.part));
    note("Type", kind);
    if (!Game_TankWeapon::CheckTypeFull(kind, true) && Game_TankWeapon::GetTagWeapon(won.part, 0)) return;
    note("Id", won.part);
    tell("请联系赛委人员");
    Game_TeamEmail::post(kCommittee, "你的奖品还没领取，请记得尽快回来");
  }
}

// He stays on the podium for a while and has his say.
void RaceTrack::leaveToRival(const RacePrize& won, int place, Object& car) const {
  RoleAttributes& stats = car.get<RoleAttributes>();
  stats.NpcSay_List = kRemarks[place - 1];
  stats.NpcSay_NeedNear = true;
  destroy(car, float(randomInt(20, 30)));
  if (won.follower.empty()) return;

  stats.NpcSay_List[1] = "啧！亏大了";
  if (oneIn(3)) {
    Object& remains = instantiate(*won.remains, car.place(), car.angle());
    remains.get<Apc_NpcSay>().PasserbySay_Roll = {"（" + won.followersName() + "的尸体）"};
  }
  plain().setText(won.follower + "_Name", "");
  plain().setInt(won.follower + "_Have", 0);
}

// Whoever leaves during a race has lost it. The area is being torn down: only what outlives it is put in order.
void RaceTrack::destroyed() {
  if (!race.isOn()) return;
  race.ReTurn();
  Game::OnGrid = false;
  spare(false);
  Game::User_OnlyOne_State(false);
  const bool isWrecked = Game::Dead || hasLostMount;
  Game_TeamEmail::post(kCommittee, isWrecked ? "你的战车在途中损坏，已退出比赛" : "你中途离开了比赛，被视为放弃");
  redrawPrizes();
}
