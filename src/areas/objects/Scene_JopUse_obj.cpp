#include "areas/objects/Scene_JopUse_obj.h"

#include <algorithm>

#include "areas/objects/Fittings.h"
#include "combat/Effects.h"
#include "combat/hit/RoleAttributes.h"
#include "core/Game.h"
#include "core/Pacing.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/UI_NpcSay.h"
#include "dialogue/Vocabulary.h"
#include "hud/UI_fire.h"
#include "party/Game_Team.h"

COMPONENT(Scene_JopUse_obj);

namespace {

using Spot = Scene_JopUse_obj;
using script::Call;

constexpr int kOpensOwnTalk = 87, kWorkTalk = 9090;
constexpr float kNear = 5;
constexpr const char* kTrades[] = {"战士", "猎人", "机械师", "弹药专家", "学者", "艺术家"};
constexpr const char* kNearAnswers[] = {"让我来吧！", "看我的！", "需要我帮忙吗？"};

const script::Questions questions{
    {"workTip", {}, [](const Call&) { return Spot::User_Tip; }},
    {"workerName", {}, [](const Call&) { return Spot::User_name; }},
    {"workerIcon", {}, [](const Call&) { return Spot::User_icon; }},
    {"workerAnswer", {}, [](const Call&) { return Spot::User_say; }},
    {"hasWorker", {}, [](const Call&) { return !Spot::User_name.empty(); }},
    {"workerIsFar", {}, [](const Call&) { return Spot::User_IsDistanceOut; }},
};
const script::Effects effects{{"orderWork", {}, [](const Call&) { Spot::order(); }}};

}  // namespace

void Scene_JopUse_obj::fields(Fields& f) {
  f("JobType", JobType);
  f("User_TipText", User_TipText);
  f("ValueMax", ValueMax);
  f("Tip_obj", Tip_obj);
  f("Done_obj", Done_obj);
}

void Scene_JopUse_obj::validate(Problems& problems) {
  problems.require(JobType.empty() || std::ranges::count(kTrades, JobType) > 0, "there is no trade " + JobType);
}

void Scene_JopUse_obj::started() {
  auto* found = object().find<Apc_NpcSay>();
  Apc_NpcSay& talk = found ? *found : object().add<Apc_NpcSay>();
  talk.Apc_NpcSay_Num = kOpensOwnTalk;
  talk.thisSay_Num = kWorkTalk;
  talk.maxTask_Num = 100000;
  talk.Near_Num = 1;
  talk.PasserbyName = talk.PasserbyIcon = "";
}

void Scene_JopUse_obj::frame() {
  if (Finish) {
    if (isWorking) stop("操作完毕！");
    destroy(Tip_obj);
    showIfSet(Done_obj, true);
    if (auto* talk = object().find<Apc_NpcSay>()) {
      destroy(talk->MapTip_obj);
      destroy(*talk);
    }
  } else if (isWorking) {
    Out();
    if (isWorking && !Game::ActionStop) work();
  } else if (Game::IsUse_obj == object()) {
    findWorker();
  }
}

void Scene_JopUse_obj::findWorker() {
  if (Finish || isWorking || UI_NpcSay::NpcSay_on) return;
  addressed = *this;
  User_Tip = User_TipText;
  User_name = User_icon = "";
  User_obj = nullptr;
  for (const Ref<Object>& body : Game_Team::Apc) {
    const RoleAttributes* member = statsOf(body);
    if (!member || member->IsUsing || JobType.empty() || member->Job != JobType) continue;
    User_obj = body;
    User_name = member->Name;
    User_icon = member->IconName;
    User_IsDistanceOut = distance(body->place(), Game::Player_Pos) > kNear;
    const int draw = randomInt(0, 5);
    User_say = !User_IsDistanceOut ? kNearAnswers[std::min(draw, 2)] : draw == 0 ? "太远啦……" : "等等！我过来！";
    return;
  }
}

void Scene_JopUse_obj::order() {
  if (addressed && addressed->User_obj && !addressed->isWorking) addressed->begin();
}

// He takes the player's place.
void Scene_JopUse_obj::begin() {
  Using = isWorking = true;
  object().get<Apc_NpcSay>().enable(false);
  User_obj->get<RoleAttributes>().IsUsing = true;
  User_obj->pose(Game::Player_Pos, Game::Player_obj->angle());
  TipText_obj = spawnPrefab("Tip_Text_obj", object().place(), UI_fire::Camera_Tag ? UI_fire::Camera_Tag->angle() : 0);
}

void Scene_JopUse_obj::work() {
  if (!hasPassed(timer, 1)) return;
  timer = float(randomInt(0, 5)) * 0.1f;
  Value += 1;
  TipText_obj->findBelow<WorldText>()->text = join("进行中 ", withDecimals(Value / ValueMax * 100, 1), "%");
  Finish = Value >= ValueMax;
  if (!isRepair()) return;
  UI_fire::Say_Repair_on = true;
  if (Finish)
    workerSays("嘿嘿，轻松搞掂");
  else if (oneIn(3))
    workerSays("快让开让开，别添乱了");
}

void Scene_JopUse_obj::workerSays(const std::string& line) const {
  UI_fire::Tip(UI_fire::Color_White, line, User_obj->place(), 2);
}

void Scene_JopUse_obj::Out() {
  if (!isWorking) return;
  const RoleAttributes* worker = statsOf(User_obj);
  const bool isFit = worker && worker->Hp >= 1 && User_obj->isActive() && User_obj->place().x <= Game::kOutOfWorld &&
                     !(Game::IsScene_Catch_on && Game::IsScene_Catch_obj == User_obj);
  if (isFit) return;
  stop("操作中断！");
  UI_fire::Say_error_on = true;
}

void Scene_JopUse_obj::stop(const std::string& outcome) {
  Using = isWorking = false;
  if (RoleAttributes* worker = statsOf(std::exchange(User_obj, nullptr))) worker->IsUsing = false;
  if (auto* talk = object().find<Apc_NpcSay>()) talk->enable(true);
  if (!TipText_obj) return;
  TipText_obj->findBelow<WorldText>()->text = outcome;
  destroy(std::exchange(TipText_obj, nullptr), outcome.empty() ? 0 : 2);
}

void Scene_JopUse_obj::disabled() {
  if (isWorking) stop("");
}
