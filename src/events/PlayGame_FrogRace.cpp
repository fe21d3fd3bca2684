#include "events/PlayGame_FrogRace.h"

#include <algorithm>

#include "core/Game.h"
#include "core/Pacing.h"
#include "engine/draw/animator.h"
#include "engine/draw/world_text.h"
#include "hud/UI_fire.h"
#include "items/Game_Items.h"

COMPONENT(PlayGame_FrogRace);

namespace {

using Race = PlayGame_FrogRace;

constexpr int kFrogs = 6, kMiniGamePage = 2;
constexpr float kCameraEnd = 11.03f;
constexpr float kPreparing = 3, kNotice = 3;  // s
constexpr const char* kVoucher = "Items_GameExchange";
constexpr const char* kWinsKey = "Win_Round_FrogRace";
constexpr const char* kRacesKey = "Round_Max_FrogRace";
constexpr const char* kFinishTag = "Game_FrogRace_End";

constexpr std::array kMoodPower{0.5f, 0.8f, 1.2f, 1.5f, 1.f};

struct Frog {
  std::string Name;
  float Speed = 0;      // during a hop
  float Run_Power = 0;  // the length of a hop in an even mood
  float Cd_run = 0;     // s of rest between two
  std::array<std::string, kMoodPower.size()> moods;

  void fields(Fields& f) {
    f("Name", Name);
    f("Speed", Speed);
    f("Run_Power", Run_Power);
    f("Cd_run", Cd_run);
    f("moods", moods);
  }
};

// A runner. It sits about for seconds on end, and then hops or thinks better of it.
class FrogRace_Apc : public Component {
 public:
  int RunwayID = 1, ApcID = 1;

  void fields(Fields& f) override {
    f("RunwayID", RunwayID);
    f("ApcID", ApcID);
    f("frogs", frogs);
    f("Apc_an", Apc_an);
    f("backedMark", backedMark);
  }

  void validate(Problems& problems) override {
    for (const Ref<Animator>& look : Apc_an) requireStates(problems, "Apc_an", look, {"Wait", "Run", "Win"});
  }

  void started() override {
    Cd = float(randomInt(0, 6));
    const int tip_temp = randomInt(0, int(kMoodPower.size()));
    Power_temp = kMoodPower[tip_temp];
    look().object().activate(true);
    Race::lane(RunwayID).Apc_Name = frog().Name;
    Race::lane(RunwayID).Apc_Tip = frog().moods[tip_temp];
  }

  void frame() override {
    if (Race::Destroy_on || !UI_fire::UI_open) return destroy(object());
    Race::lane(RunwayID).Apc_Run = x();
    backedMark->activate(Race::UseID == RunwayID);
    if (!Race::Start_on) return;
    if (Run_on) hop();
    if (!Run_on) rest();
  }

  void contactBegin(const Contact& contact) override {
    if (contact.object.tag() != kFinishTag || Race::Over_on) return;
    Race::WinnerID = RunwayID;
    Race::Over_on = Race::ReWard_on = true;
  }

 private:
  const Frog& frog() const { return frogs.at(ApcID - 1); }
  Animator& look() const { return *Apc_an.at(ApcID - 1); }
  float x() const { return object().place().x; }

  void hop() {
    const float end = std::min(ToMoveTag, Race::kTrackEnd);
    if (x() < end) {
      look().play("Run");
      object().place({moveToward(x(), end, frog().Speed * frameTime()), object().place().y});
      return;
    }
    Run_on = false;
    Cd_temp = float(randomInt(0, 300)) / 100;
  }

  void rest() {
    // A gait that ends by itself is left to land.
    if (Race::Over_on && Race::WinnerID == RunwayID)
      look().play("Win");
    else if (look().states.at("Run").then.empty())
      look().play("Wait");

    ToMoveTag = x() + frog().Run_Power * Power_temp;
    if (hasPassed(Cd, frog().Cd_run + Cd_temp - Power_temp)) Run_on = oneIn(2) && x() < Race::kTrackEnd;
  }

  std::array<Frog, kFrogs> frogs;
  std::array<Ref<Animator>, kFrogs> Apc_an;  // their looks
  Ref<Object> backedMark;

  float Power_temp = 1;       // what its mood makes of a hop
  bool Run_on = false;        // it is hopping,
  float ToMoveTag = 0;        // to this x
  float Cd = 0, Cd_temp = 0;  // s of rest so far, and what this rest has on top of the usual
};
COMPONENT(FrogRace_Apc);

}  // namespace

bool PlayGame_FrogRace::isPageOpen() { return UI_fire::UI_open && UI_fire::UI_Num == kMiniGamePage; }

bool PlayGame_FrogRace::canPayStake() { return secure().getInt(kCoin) >= GameCoin; }

void PlayGame_FrogRace::fields(Fields& f) {
  f("Csys", Csys);
  f("Apc_obj", Apc_obj);
  f("UI_view", UI_view);
  f("Text_winner", Text_winner);
  f("Text_tip", Text_tip);
  f("confetti", confetti);
  f("crowd", crowd);
}

void PlayGame_FrogRace::validate(Problems& problems) { requireStates(problems, "crowd", crowd, {"Wait", "Cheer"}); }

void PlayGame_FrogRace::started() {
  ReStart();
  ReStart_on_timer = 10;  // the first round needs no preparing
  Round = 0;
  GameCoin = 1;
  Win_Round_FrogRace = plain().getInt(kWinsKey);
  Round_Max_FrogRace = plain().getInt(kRacesKey);
  Game_FrogRace_Camera = UI_fire::UI_Game_ViewPort_CameraTag;
  Game_FrogRace_Camera->place({Max_x, object().place().y});
}

void PlayGame_FrogRace::ReStart() {
  UI_view->activate(false);
  Start_on = User_on = Over_on = ReWard_on = GetReward_on = false;
  UseID = 0;
  Max_x = -kCameraEnd;
  for (int i = 0; i < kLanes; ++i) lanes[i] = {0, "", "", Csys[i]->place().x};
  ++Round;
}

void PlayGame_FrogRace::frame() {
  if (!isPageOpen()) return;
  if (ReStart_on)
    prepareRound();
  else if (Game::PlayGame_on)
    fillLane();
  GameCoin = Round / 3 + 1;
  if (Over_on && !std::exchange(GetReward_on, true)) bookResult();
  expire(ReWard_on, ReWard_on_timer, kNotice);
  crowd->play(Start_on && !ReStart_on ? "Cheer" : "Wait");
}

// One draw a frame; a frog that is already in the race has to be drawn again.
void PlayGame_FrogRace::fillLane() {
  const auto empty = std::ranges::find(lanes, 0, &Lane::on_temp);
  if (empty == lanes.end()) return;
  const int temp = randomInt(1, kFrogs + 1);
  if (std::ranges::count(lanes, temp, &Lane::on_temp) > 0) return;

  empty->on_temp = temp;
  const int index = int(empty - lanes.begin());
  Object& runner = instantiate(*Apc_obj, Csys[index]->place(), 0, &object());
  runner.depth(Csys[index]->depth());
  runner.get<FrogRace_Apc>().ApcID = temp;
  runner.get<FrogRace_Apc>().RunwayID = index + 1;
}

void PlayGame_FrogRace::prepareRound() {
  Destroy_on = true;
  if (!hasPassed(ReStart_on_timer, kPreparing)) return;
  Destroy_on = ReStart_on = false;
  ReStart();
}

void PlayGame_FrogRace::bookResult() {
  const bool won = UseID == WinnerID;
  plain().setInt(kRacesKey, ++Round_Max_FrogRace);
  if (won) {
    plain().setInt(kWinsKey, ++Win_Round_FrogRace);
    Game_Items::Get_Items(kVoucher, GameCoin, false);
  }
  (won ? UI_fire::Say_right_on : UI_fire::Say_error_on) = true;

  Text_winner->text = join("胜利者：", WinnerID, "号 ", lane(WinnerID).Apc_Name);
  Text_tip->text = won ? join("获得： ", plain().getText(join(kVoucher, "_name")), " × ", GameCoin) : "可惜了";
  Text_tip->colour = won ? Color{1, 0.6f, 0} : Color{1, 0, 0};
  confetti->activate(won);
  UI_view->activate(true);
}

void PlayGame_FrogRace::lateFrame() {
  if (!isPageOpen()) return;
  const auto ahead = std::ranges::find_if(lanes, [](const Lane& one) { return one.Apc_Run > Max_x; });
  if (ahead != lanes.end()) Max_x = ahead->Apc_Run;
  const Vec2 eye{clamp(Max_x, -kCameraEnd, kCameraEnd), object().place().y};
  Game_FrogRace_Camera->place(eye);
  UI_view->place(eye);
}
