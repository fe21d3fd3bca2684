/*
 * Drives the title, loader and revive scenes with play scripts and checks the stores and labels
 * they leave. Where a script cannot reach, a test takes the live component through inScene and
 * reads or writes its fields between frames. The scene has to be open before inScene is asked.
 */
#include <algorithm>
#include <set>

#include "engine/ui/ui.h"
#include "save/UI_Relift.h"
#include "save/UI_Start.h"
#include "save/UI_loading.h"
#include "support/testing.h"

namespace {

template <class T>
T& inScene() {
  for (Object* root : rootObjects())
    if (T* found = root->findBelow<T>()) return *found;
  readNone(typeid(T));
}

TEST(Title, ANameLosesItsTagsAndItsExcess) {
  play("start\nwait 0.5");
  std::string& typed = ui::widget<ui::TextInput>(inScene<UI_Start>().object(), "Input_name").text;
  typed = " [FF0000] ";
  play("wait 0.1\npress \"确定\"\nexpect protected Name absent");
  // Taking out the inner tag leaves [FF0000], a tag again, so a single pass would not do. Of the
  // fourteen characters left, twelve are kept.
  typed = "[FF[00FF00]0000]一二三四五六七八九十一二三四";
  play("wait 0.1\npress \"确定\"\nexpect protected Name == \"一二三四五六七八九十一二\"");
}

TEST(Title, AnEmptyPasteAndAHastyDeleteTouchNoStore) {
  // 36065 seconds are 10 * 3600 + 1 * 60 + 5.
  play("protected Name \"阿铁\"\nprotected Game_timer 36065\nstart\nwait 0.5\nexpect text \"游戏时间：10:01:05\"");
  play(R"(press "导入存档"
          wait 0.3
          press "搜索存档"
          until text "搜索中……" within 0.3
          until text "路径下没有找到[Game_Save.json]文件！" within 1
          press "Close")");
  // Taken after the failed search, so that only the paste and the deletion lie between the two
  // lists. Keys are compared, not values.
  const auto keys = std::pair(plain().keys(), secure().keys());
  play(R"(press "粘贴存档"
          wait 0.3
          press "粘贴本页"
          until text "没有可粘贴的内容" within 1
          press "知道了"
          press "Close"
          press "删除存档"
          until text "是否删除本地存档" within 1
          press "Delete"
          wait 1)");
  EXPECT_EQ(std::pair(plain().keys(), secure().keys()), keys);
}

TEST(Title, TheFontButtonSwitchesGlyphs) {
  play("plain Font_Num 7\nstart\nwait 0.5\npress \"Font\"\nexpect plain Font_Num == 0\npress \"Font\"\nwait 0.1");
  EXPECT_TRUE(text::usesTraditional());
}

TEST(Loader, CountsEveryPercentAndTakesAnyPendingDeathToTheDoctor) {
  UI_loading::on = true;
  play("plain Dead_save 2\nstart\nwait 0.5");
  const Ref<ui::Label> line = inScene<UI_loading>().Text;
  EXPECT_EQ(line->text, "[ 加载中...0% ]") << "a request from an earlier scene is forgotten";

  UI_loading::on = true;
  std::set<std::string> shown;
  // The Ref turns empty when the label goes with its scene, which ends the loop. The 101 texts are
  // 0 to 100 percent.
  for (int frame = 0; line && frame < 100'000; ++frame) {
    shown.insert(line->text);
    runFrames(1);
  }
  EXPECT_EQ(shown.size(), 101u);
  EXPECT_EQ(sceneName(), "relift");
}

TEST(Revive, TheRecordOnlyGrowsAndRemarksLagOneShock) {
  int record = 0;
  bool sawFifth = false;
  for (int visit = 0; visit < 25; ++visit) {
    openScene("relift");
    runFrames(2);
    UI_Relift& scene = inScene<UI_Relift>();
    const std::string& line = ui::label(scene.object(), "label_hit").text;
    // A reference to the live text: it changes while the frames run.
    while (!line.starts_with("哈哈哈")) {
      EXPECT_NE(line, "第 4 次电击！嗞嗞！");
      sawFifth |= line == "第 5 次电击！嗞嗞！";
      runFrames(10);
    }
    record = std::max(record, scene.Hit);
    EXPECT_EQ(plain().getInt("HitMax"), record);
  }
  EXPECT_TRUE(sawFifth);
}

}  // namespace
