#include "events/Map_MonaPort_Colosseum.h"

#include <algorithm>
#include <numeric>

#include "combat/aim/Find_TagObj.h"
#include "combat/hit/RoleAttributes.h"
#include "core/ClockText.h"
#include "core/Game.h"
#include "core/Game_EventTimer.h"
#include "core/Pacing.h"
#include "core/SteamAchi.h"
#include "core/view/MainCamera.h"
#include "core/view/ShakeCamera.h"
#include "dialogue/UI_NpcSay.h"
#include "enemies/Npc_all.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"
#include "party/Game_TeamEmail.h"

COMPONENT(ColosseumDevices);
COMPONENT(Map_MonaPort_Colosseum);

namespace {

constexpr int kRestSeconds = 180, kShowSeconds = 30;
constexpr float kBetweenMatches = 60, kScoreboard = 300;
constexpr std::size_t kMostFighters = 20;  // of a side
constexpr float kForGood = 1e9f, kTreatSeconds = 30;
constexpr int kViewFromTheStands = 6;  // zoom steps that a safe zone does not have otherwise
constexpr int kWholeRing = 3;          // the step at which ring and glass are in the picture
constexpr float kAtTheGlass = 10;      // from the middle of the ring
const std::string kSponsor = "Shop";

// A row of the roster.
struct Kind {
  int slot = 0, least = 0, most = 0;  // `most` is one too many

  int draw() const { return randomInt(least, most); }
  void fields(Fields& f) {
    f.required("slot", slot);
    f.required("least", least);
    f.required("most", most);
  }
};

const std::vector<Kind>& roster() {
  static const auto kinds = readTable<std::vector<Kind>>("tables/colosseum");
  return kinds;
}

// Two kinds, or a double portion of one.
Map_MonaPort_Colosseum::Group drawGroup() {
  const std::vector<Kind>& kinds = roster();
  const Kind& first = anyOf(kinds);
  const int second = randomInt(0, int(kinds.size()) + 1);
  if (second == 0) return {{first.slot, first.draw() + first.draw()}};
  const Kind& other = kinds[second - 1];
  return {{first.slot, first.draw()}, {other.slot, other.draw()}};
}

void speak(const std::vector<std::string>& lines) { UI_NpcSay::SayListOn("主持人", "Npc_282", lines); }

void replay(const Ref<Object>& effect) {
  effect->activate(false);
  effect->activate(true);
}

// Lies under a fighter for as long as he stands.
class TeamMark : public Component {
 public:
  void lateFrame() override {
    const RoleAttributes* stats = statsOf(object().parent());
    if (!stats || stats->Hp < 1) object().activate(false);
  }
};
COMPONENT(TeamMark);

}  // namespace

// ---- the devices ----

void ColosseumDevices::fields(Fields& f) {
  f("Device_all", Device_all);
  f("devices", devices);
}

void ColosseumDevices::validate(Problems& problems) {
  problems.require(!Device_all.empty() && !devices.empty(), "it needs sockets and something to stand in them");
  for (const Ref<Animator>& socket : Device_all) requireStates(problems, "Device_all", socket, {"toon", "tooff"});
}

void ColosseumDevices::lateFrame() {
  if (Device_ID != Device_ID_Now) {
    Device_ID_Now = Device_ID;
    Device_timer = 0;
    Device_on = false;
    if (Device_ID != 0) Device_State("toon");
  }
  if (Device_on) {
    if (Device_ID != 0) raise();
  } else if (clearSockets()) {
    Device_on = true;
    if (Device_ID == 0) Device_State("tooff");
  }
}

void ColosseumDevices::Device_State(const char* state) {
  for (const Ref<Animator>& socket : Device_all) socket->play(state);
}

// Lowers what stands there. An empty socket needs a second as well.
bool ColosseumDevices::clearSockets() {
  if (Device_objTag.empty()) return hasPassed(Device_timer, 1);
  const float size = Device_objTag.front()->localScale().x - frameTime();
  for (const Ref<Object>& device : Device_objTag) {
    device->localScale(std::max(size, 0.f));
    if (size <= 0) destroy(device);
  }
  if (size <= 0) Device_objTag.clear();
  return size <= 0;
}

void ColosseumDevices::raise() {
  if (Device_objTag.empty()) {
    for (const Ref<Animator>& socket : Device_all) {
      Object& device = instantiate(*devices[Device_ID - 1], socket->object().place(), socket->object().angle());
      device.localScale(0);
      Device_objTag.emplace_back(device);
    }
    return;
  }
  const float size = std::min(Device_objTag.front()->localScale().x + frameTime(), 1.f);
  for (const Ref<Object>& device : Device_objTag) device->localScale(size);
}

// ---- the tournament ----

const std::string& Map_MonaPort_Colosseum::Squad::name() const {
  return Npc_all::templateOf(slot)->get<RoleAttributes>().Name;
}

void Map_MonaPort_Colosseum::Team::fields(Fields& f) {
  f.required("Pos", Pos);
  f.required("Tip_GroupingTeam", Tip_GroupingTeam);
}

int Map_MonaPort_Colosseum::Team::health() const {
  return std::accumulate(obj.begin(), obj.end(), 0, [](int sum, const Ref<Object>& fighter) {
    const RoleAttributes* stats = statsOf(fighter);
    return sum + (stats ? std::max(stats->Hp, 0) : 0);
  });
}

int Map_MonaPort_Colosseum::Team::standing() const {
  return int(std::ranges::count_if(obj, [](const Ref<Object>& fighter) {
    const RoleAttributes* stats = statsOf(fighter);
    return stats && stats->Hp > 0;
  }));
}

RoleAttributes* Map_MonaPort_Colosseum::Team::weakest() const {
  RoleAttributes* weakest = nullptr;
  for (const Ref<Object>& fighter : obj)
    if (RoleAttributes* stats = statsOf(fighter); stats && stats->Hp > 0 && (!weakest || stats->Hp < weakest->Hp))
      weakest = stats;
  return weakest;
}

void Map_MonaPort_Colosseum::Hazard::fields(Fields& f) {
  f.required("from", from);
  f.required("obj", obj);
  f.required("call", call);
}

Map_MonaPort_Colosseum* Map_MonaPort_Colosseum::present() {
  return Game::Scene_TagObj ? Game::Scene_TagObj->find<Map_MonaPort_Colosseum>() : nullptr;
}

bool Map_MonaPort_Colosseum::isOpenForBets(int match) const {
  return Colosseum_VS_TeamID != 0 && (match > Colosseum_VS_TeamID || (match == Colosseum_VS_TeamID && Wait_timer > 0));
}

void Map_MonaPort_Colosseum::fields(Fields& f) {
  f("ATeam", ATeam);
  f("BTeam", BTeam);
  f("Timer_obj", Timer_obj);
  f("hazards", hazards);
  f("devices", devices);
  f("Buff_TagObj_Effect", Buff_TagObj_Effect);
  f("Scene_Effect_obj", Scene_Effect_obj);
  f("Scene_Effect_start_obj", Scene_Effect_start_obj);
  f("Scene_Effect_over_obj", Scene_Effect_over_obj);
  f("Apc_Master_obj", Apc_Master_obj);
  f("Apc_DanceGirl_obj", Apc_DanceGirl_obj);
  f("Apc_CloseDoor_obj", Apc_CloseDoor_obj);
  f("CloseDoor_Pos", CloseDoor_Pos);
}

void Map_MonaPort_Colosseum::validate(Problems& problems) {
  problems.require(Timer_obj && devices && Buff_TagObj_Effect, "it needs a scoreboard, devices and a treat");
  problems.require(Scene_Effect_obj && Scene_Effect_start_obj && Scene_Effect_over_obj, "it needs its three effects");
  problems.require(Apc_Master_obj && Apc_CloseDoor_obj && CloseDoor_Pos[0] && CloseDoor_Pos[1],
                   "it needs an announcer, and a door keeper with two posts");
}

void Map_MonaPort_Colosseum::started() {
  for (const Hazard& hazard : hazards) hazard.obj->activate(false);
  ClearScene();
}

void Map_MonaPort_Colosseum::step() {
  Wait_timer = std::max(Wait_timer - frameTime(), 0.f);
  Fight_timer = std::max(Fight_timer - frameTime(), 0.f);
}

void Map_MonaPort_Colosseum::lateFrame() {
  spareAudience();
  if (Colosseum_Start) {
    fight();
  } else {
    if (hasPassed(Clear_timer, 10)) ClearScene();
    if (Game_EventTimer::Save_MonaPortColosseum_timer < 1) await();
  }
  showStage();
  postDoorKeeper();
  MainCamera::MC_temp_Rate = kViewFromTheStands;
  showFight();
}

// Whoever has gone up to the glass sees the whole ring while they fight.
void Map_MonaPort_Colosseum::showFight() {
  const Vec2 middle = (ATeam.Pos->place() + BTeam.Pos->place()) / 2;
  const bool watches = Colosseum_Start && Game::Player_obj && distance(Game::Player_Pos, middle) < kAtTheGlass;
  MainCamera::spectacle.reset();
  if (watches) MainCamera::spectacle = {middle, kWholeRing};
}

// Empties the ring.
void Map_MonaPort_Colosseum::ClearScene() {
  Timer_obj->text.clear();
  for (Team* team : {&ATeam, &BTeam}) {
    for (const Ref<Object>& fighter : team->obj) destroy(fighter);
    team->obj.clear();
    team->freshHealth = 0;
  }
  for (const Hazard& hazard : hazards) hazard.obj->activate(false);
}

void Map_MonaPort_Colosseum::SetColosseum() {
  ClearScene();
  bracket = {};
  Colosseum_StakeList = Colosseum_StakeList_Temp = {};
  for (int number = 1; number <= Bracket::kGroups; ++number) groups[number] = drawGroup();
  Colosseum_VS_TeamID = 1;
  Wait_timer = kBetweenMatches;
}

void Map_MonaPort_Colosseum::await() {
  if (Colosseum_VS_TeamID == 0) return SetColosseum();
  if (Wait_timer <= 0) return begin();
  if (Wait_timer <= kShowSeconds && !std::exchange(Colosseum_on, true)) {
    speak({"女士们！先生们！以及那些伟大的赞助商们！", "欢迎来到钢铁与血肉的圣殿！",
           "新一批可爱的小宠物们已经抵达，它们准备好表现自己了！", "让我们热情期待这次的胜利者吧！",
           "再次感谢来自赞助商的支持！"});
    MainCamera::LookAtTag(Apc_Master_obj->place());
  }
  UI_fire::Banner(join("第", Colosseum_VS_TeamID, "轮赛事即将开始...", toInt(Wait_timer)));
}

void Map_MonaPort_Colosseum::begin() {
  Colosseum_Start = true;
  Fight_timer = kScoreboard;
  Device_Roll_timer = 20;
  Buff_Roll_timer = float(randomInt(0, 10));
  Buff_TagValue = 0;
  replay(Scene_Effect_start_obj);
  UI_NpcSay::SayOn("主持人", "Npc_282", redLetter() + blueLetter() + "组对决开始！");
  ClearScene();
  send(ATeam, 1, groupAt(match().red));
  send(BTeam, 2, groupAt(match().blue));
}

void Map_MonaPort_Colosseum::send(Team& team, int number, const Group& group) {
  for (const Squad& squad : group)
    for (int i = 0; i < squad.count && team.obj.size() < kMostFighters; ++i) {
      Object& fighter = instantiate(*Npc_all::templateOf(squad.slot), team.Pos->place(), team.Pos->angle());
      enter(fighter, team, number);
      team.obj.emplace_back(fighter);
      if (&squad == &group.front()) MainCamera::LookAtTagObj(fighter);
    }
}

// Confused for good, it goes for its own kind; those with its number are spared. It takes no hints from the stands.
void Map_MonaPort_Colosseum::enter(Object& fighter, const Team& team, int number) {
  RoleAttributes& stats = fighter.get<RoleAttributes>();
  stats.Debuff_Confusion_timer = kForGood;
  stats.GroupingTeamID = number;
  stats.IsKeepFight = stats.BeHit_On = true;
  stats.Reward_on = false;
  stats.ReTurn_Buff(0);
  fighter.get<Find_TagObj>().TagLock_NpcObjOff = true;
  Object& mark = instantiate(*team.Tip_GroupingTeam, fighter.place());
  mark.localScale(float(clamp(stats.BodySize, 1, 4)));
  mark.parent(&fighter);
}

void Map_MonaPort_Colosseum::fight() {
  Game::IsFire = true;
  Game::BGM_specificID = "Colosseum";
  Timer_obj->text = join(redLetter(), "组 VS ", blueLetter(), "组\n[ ", stopwatchText(Fight_timer), " ]");
  for (Team* team : {&ATeam, &BTeam}) team->freshHealth = std::max(team->freshHealth, team->health());
  workHazards();
  if (hasPassed(Device_Roll_timer, 20)) {
    devices->Device_ID = randomInt(0, devices->kinds() + 1);
    if (devices->Device_ID != 0) callOut("看来需要上点难度了！");
  }
  if (hasPassed(Buff_Roll_timer, 30)) {
    Buff_Roll_timer = float(randomInt(0, 10) + Colosseum_VS_TeamID);
    if (oneIn(2)) treatLuckyOne();
  }
  if (!hasPassed(Check_timer, 3)) return;
  if (ATeam.standing() == 0)
    OverColosseum(false);
  else if (BTeam.standing() == 0)
    OverColosseum(true);
}

void Map_MonaPort_Colosseum::workHazards() {
  for (const Hazard& hazard : hazards) {
    if (Fight_timer > hazard.from || hazard.obj->isActive()) continue;
    hazard.obj->activate(true);
    callOut(hazard.call);
  }
}

// The sponsor's new product, tried on whoever needs it most.
void Map_MonaPort_Colosseum::treatLuckyOne() {
  RoleAttributes* lucky = (ATeam.health() < BTeam.health() ? ATeam : BTeam).weakest();
  if (!lucky) return;
  const int dose = ++Buff_TagValue;
  ShakeCamera::tremble(100);
  instantiate(*Buff_TagObj_Effect, lucky->object().place()).parent(&lucky->object());
  lucky->SuperArmor_value = 150;
  lucky->Hp_max += lucky->Hp_max / 2;
  lucky->Debuff_resist_value += 30;
  lucky->HpUp(lucky->IsMechanics ? lucky->Hp_max / 2 : lucky->Hp_max / 20);
  lucky->AThood((randomInt(1, 6) + dose) * 5000, kTreatSeconds);
  lucky->MoveSpeedUp(1.5f + 0.1f * float(dose), kTreatSeconds, "Colosseum_Buff_Speed");
  lucky->DefUp(500, kTreatSeconds, "Colosseum_Buff_Def");
  lucky->DefRateUp(3, kTreatSeconds, "Colosseum_Buff_DefRate");
  lucky->AtkUp(50 * dose + 50, kTreatSeconds, "Colosseum_Buff_Atk");
  lucky->AtkRateUp(float(dose + 4), kTreatSeconds, "Colosseum_Buff_AtkRate");
  MainCamera::LookAtTagObj(lucky->object());
  callOut("让我们随机抽取一位幸运宝贝……试试商会新研发的产品~");
}

void Map_MonaPort_Colosseum::OverColosseum(bool redWins) {
  Game::BGM_specificID.clear();
  devices->Device_ID = 0;
  const std::string winner = redWins ? redLetter() : blueLetter();
  if (Colosseum_VS_TeamID == Bracket::kMatches) {
    speak({"本次比赛结束！" + winner + "组胜出！", "让我们把钢铁与血肉的礼赞献给强大的终极征服者！"});
    replay(Scene_Effect_over_obj);
  } else {
    speak({winner + "组胜出"});
    replay(Scene_Effect_start_obj);
  }
  Colosseum_Start = false;
  Clear_timer = 0;
  bracket.decide(Colosseum_VS_TeamID++, redWins);
  Wait_timer = kBetweenMatches;
  settleBets();
  if (Colosseum_VS_TeamID <= Bracket::kMatches) return;
  Colosseum_VS_TeamID = 0;
  rest();
}

void Map_MonaPort_Colosseum::settleBets() {
  if (Colosseum_StakeList.isEmpty()) return;
  const Stakes::Outcome outcome = Colosseum_StakeList.outcome(bracket);
  if (outcome == Stakes::Outcome::Open) return;

  const bool hasWon = outcome == Stakes::Outcome::Won;
  if (hasWon) {
    secure().setInt(kPrize, Colosseum_StakeList.prize());
    for (int i = 1; i <= Colosseum_StakeList.count(); ++i) SteamAchi::Achievements(join(kPrize, "_", i));
  }
  (hasWon ? UI_fire::Say_right_on : UI_fire::Say_error_on) = true;
  Game_TeamEmail::post(kSponsor,
                       hasWon ? "你的投注已结算，请前往商会投注机领取奖励！" : "你的投注已结算，可惜没有获得奖励！");
  Colosseum_StakeList = Colosseum_StakeList_Temp = {};
}

void Map_MonaPort_Colosseum::rest() {
  plain().setInt("Save_MonaPortColosseum_timer", Game_EventTimer::Save_MonaPortColosseum_timer = kRestSeconds);
}

// It ends with the tournament: from then on the ring rests longer than a show lasts.
void Map_MonaPort_Colosseum::showStage() {
  if (!Colosseum_Start && Game_EventTimer::Save_MonaPortColosseum_timer > kShowSeconds) Colosseum_on = false;
  if (Scene_Effect_obj->isActive() == Colosseum_on) return;
  if (Colosseum_on) ShakeCamera::quake(100);
  Scene_Effect_obj->activate(Colosseum_on);
  Apc_Master_obj->activate(Colosseum_on);
  for (const Ref<Object>& dancer : Apc_DanceGirl_obj) dancer->activate(Colosseum_on);
}

void Map_MonaPort_Colosseum::postDoorKeeper() {
  if (!Apc_CloseDoor_obj) return;
  const bool hasBets = !Colosseum_StakeList.isEmpty();
  const Ref<Object>& post = CloseDoor_Pos[hasBets];
  if (Apc_CloseDoor_obj->Move_TagObj == post) return;
  Apc_CloseDoor_obj->Move_TagObj = post;
  Apc_CloseDoor_obj->object().pose(post->place(), post->angle());
  Apc_CloseDoor_obj->PasserbySay_Roll[0] =
      hasBets ? "客人，要是现在离开场地的话，押注也会失效的哦~" : "你好，欢迎光临~";
}

void Map_MonaPort_Colosseum::callOut(const std::string& text) const {
  if (Apc_Master_obj->isActive()) UI_fire::Tip(UI_fire::Color_White, text, Apc_Master_obj->place(), 2);
}

// Also those who join later, and the vehicle that he leaves between the seats.
void Map_MonaPort_Colosseum::spareAudience() {
  Game_Team::SetTeam_IsImmune_Hit(true);
  if (Game::Player_obj && std::ranges::find(spared, Game::Player_obj) == spared.end())
    spared.push_back(Game::Player_obj);
}

// The area is being torn down: only what outlives it is put in order.
void Map_MonaPort_Colosseum::destroyed() {
  if (Colosseum_VS_TeamID != 0) rest();
  if (!Colosseum_StakeList.isEmpty() && secure().getInt(kPrize) < 1)
    Game_TeamEmail::post(kSponsor, "你的投注已失效，请保持关注赛事，不要离开场地");
  Game::BGM_specificID.clear();
  MainCamera::MC_temp_Rate = 0;
  MainCamera::spectacle.reset();
  Game_Team::SetTeam_IsImmune_Hit(false);
  for (const Ref<Object>& body : spared)
    if (RoleAttributes* stats = statsOf(body)) stats->IsImmune_Hit = false;
}
