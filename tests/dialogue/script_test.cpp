#include "dialogue/Script.h"
#include "support/testing.h"

namespace {

// The first thing that the reader or the validator has to say about a conversation.
std::string complaintAbout(const std::string& yaml) {
  Problems problems;
  try {
    script::checkConversation(script::readConversation(parseYaml(yaml, "draft.yaml")), problems);
    if (problems.found.empty()) script::check(problems);
  } catch (const DataError& error) {
    return error.what();
  }
  script::mentions().clear();
  return problems.found.empty() ? "" : problems.found.front();
}

}  // namespace

TEST(Script, TheValidatorNamesAWritersMistakes) {
  EXPECT_EQ(complaintAbout("{0: {Luka: a, choices: [x, '', y]}, 100+: b, 105: c, 300: {do: close}}"), "");
  for (const auto& [yaml, complaint] : {
           std::pair{"{0: {me: a, choices: [x, y]}, 100: b}", "choice 2 leads nowhere"},
           {"{0: a, 2: b}", "step 2 cannot be reached"},
           {"{1: a}", "no step 0"},
           {"{0: {do: jump(7)}}", "step 7 leads nowhere"},
           {"{0: {do: setMain(3)}}", "neither speaks nor leads on"},
           {"{0: {do: open(55555)}}", "there is no 55555"},
           {"{0: {Nobody: a}}", "there is no Nobody"},
           {"{0: {me: a, do: 'give(Items_Moon, 1)'}}", "there is no Items_Moon"},
           {"{0: {me: a, do: givePart(Zhupao999)}}", "there is no Zhupao999"},
           {"{0: {me: a, do: effect(99)}}", "there is no 99"},
           {"{0: {me: a, do: dance}}", "no effect \"dance\""},
           {"{0: {me: a, do: 'travel(Scene_Moon, OutDian_Zero, 0, 1)'}}", "there is no Scene_Moon"},
           {"{0: {me: a, do: 'travel(Scene_Lado, OutDian_Moon, 0, 1)'}}", "OutDian_Moon is missing"},
           {"{0: {me: a, do: 'travel(Scene_Lado, OutDian_Scene_Start_To_Out, 0, 1)'}}", "lies in Scene_Start"},
           {"{0: {me: a, do: 'spawnUnit(190, 0, 0)'}}", "there is no 190"},
           {"{0: {me: a, do: popup(1014)}}", "there is no 1014"},
           {"{0: {me: a, do: 'feel(Eve, 1)'}}", "there is no Eve"},
           {"{0: {me: a, do: resetKills(ant_9)}}", "there is no ant_9"},
           {"{0: {me: a, do: 'setQuest(99, 1)'}}", "there is no quest 99"},
           {"{shape: nothing}", "there is no shape"},
           {"{shape: rehearsedLoop}", "made of itself"},
           {"{shape: rehearsedMenu, who: Luka}", "needs \"greeting\""},
           {"{shape: rehearsedMenu, who: Luka, greeting: a, atSea: b, wrecked: c, x: d}", "no parameter \"x\""},
           {"{0: {if main = 3: a}}", "is not understood"},
       }) {
    const std::string found = complaintAbout(yaml);
    EXPECT_NE(found.find(complaint), std::string::npos) << yaml << " gave: " << found;
  }
}

TEST(Script, OperatorsBindAsAWriterExpects) {
  plain().setInt("Ship3_on", 7);
  plain().setInt("Ship", 3);
  const Node source = parseYaml("x", "draft.yaml");
  for (const auto& [text, value] : {std::pair{"1 + 2 * 3", "7"},
                                    {"10 - 4 - 3", "3"},
                                    {"-(1 + 2) / 2", "-1.5"},
                                    {"1 or 0 and 0", "1"},
                                    {"not 1 == 2 and 3 >= 3", "1"},
                                    {"plainText(Nothing) == ''", "1"},
                                    {"plain('Ship{plain(Ship)}_on')", "7"}})
    EXPECT_EQ(script::Expression::condition(text, source).text(), value) << text;
}

TEST(Script, AShapeTakesNamesLinesConditionsAndWholeBranches) {
  const script::Conversation talk = script::readConversation(parseYaml(R"(
    if quest(7) == 1: {0: busy}
    else:
      shape: rehearsedHiring
      who: Luka
      strangersToo: 1
      introduction: {0: {Luka: hello, do: meet(Luka)}}
      sulking: sulks
      hires: goodness >= -50 and plain(Mood) <= 50
      offer: "take me, {gold}"
      otherwise: {if plain(Mood) < 80: {0: later}, else: {0: never}}
  )",
                                                                       "draft.yaml"));
  const auto firstLineAfter = [&](const char* key, int value) {
    plain().setInt(key, value);
    return talk.pick()->find(0)->pick()->line->text();
  };
  play("start world\nuntil area Scene_Start within 10");
  EXPECT_EQ(firstLineAfter("Apc_Luka_feel", 0), "hello");
  EXPECT_EQ(firstLineAfter("Apc_Luka_Have", 1), "sulks");
  EXPECT_EQ(firstLineAfter("Apc_Luka_feel", 1), join("take me, ", secure().getInt("Gold")));
  EXPECT_EQ(firstLineAfter("Mood", 51), "later");
  EXPECT_EQ(firstLineAfter("Mood", 80), "never");
  EXPECT_EQ(firstLineAfter("FeederTask_00007_Save", 1), "busy");
}
