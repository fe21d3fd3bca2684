#include "save/UI_loading.h"

#include <array>

#include "core/Pacing.h"
#include "engine/ui/widget.h"

namespace {

constexpr std::array kTips{
    "补给箱里什么都可能有，看完打赏视频也能领到一份",
    "存档可以在设置里导出，换机器前别忘了...",
    "引擎过载的时候战车跑不快，拆掉几片装甲片试试",
    "嘿嘿嘿...钱要花在修理上",
    "赏金首被打倒以后，过一段时间还会回来",
    "地图其实不大，这是需要探索的游戏，很快你会适应的",
    "打不过的时候先撤退..（`v`|||）换一种炮弹也许就是碾压",
    "...主角是谁？就是你自己吧",
    "...前面有什么？自己去看吧，剧透不好..",
    "找不到战车的话，设置里可以查看战车所在地图",
    "没使用的装备是不占重量的",
};
constexpr const char* kCredit = "Gearfall 制作组 · 献给荒野上的每一位猎人";
constexpr int kTipDraws = 20;    // the draws that find no tip show the credit
constexpr int kUnreadMost = 90;  // percent, until the scene's files have been read

}  // namespace

COMPONENT(UI_loading);

void UI_loading::fields(Fields& f) {
  f("Name", Name);
  f("Text", Text);
  f("Tip", Tip);
}

void UI_loading::started() {
  on = false;
  SetLoadingPercentage(0);
  if (!Tip) return;
  const std::size_t draw = randomInt(0, kTipDraws);
  Tip->text = draw < kTips.size() ? kTips[draw] : kCredit;
}

void UI_loading::frame() {
  if (on && !Load) {
    on = false;
    Load = true;
    Dead_save = plain().getInt("Dead_save");
  }
  if (Load) return Loading(Name == "start" && Dead_save != 0 ? "relift" : "playing");
  if (Name == "toplaying" && !toplaying && hasPassed(toplaying_timer, 3)) on = toplaying = true;
}

// One percent a frame, however fast the files are read.
void UI_loading::Loading(const std::string& scene) {
  if (displayProgress == 100) return openScene(scene);
  const int toProgress = preload("Scenes/" + scene) ? 100 : kUnreadMost;
  if (displayProgress < toProgress) SetLoadingPercentage(++displayProgress);
}

void UI_loading::SetLoadingPercentage(int m) {
  if (Text) Text->text = join("[ 加载中...", m, "% ]");
}
