#include "engine/ui/ui.h"

#include <SDL.h>

#include "engine/input.h"
#include "engine/platform.h"
#include "engine/ui/interface.h"
#include "engine/window.h"
#include "support/testing.h"

namespace {

Vec2 pixel(Vec2 place) { return {640 + place.x, 360 - place.y}; }

void finger(Vec2 place, bool down, int index = 0) {
  input::feed::pointer(index, pixel(place), down);
  runFrames(1);
}

void tap(Vec2 place) {
  finger(place, true);
  finger(place, false);
}

Object& screenOf(const std::string& children, const std::string& panel = "{}") {
  Object& root = spawn("{panel: " + panel + ", children: {" + children + "}}");
  runFrames(1);
  return root;
}

// Notes the name of every button that is clicked.
void logClicks(Object& root, std::string& log) {
  root.eachBelow<ui::Button>([&](ui::Button& button) { button.onClick = [&] { log += button.object().name; }; });
}

}  // namespace

TEST(Widgets, APressGoesToTheTopmostPanelAndNoFurther) {
  std::string log;
  Object& high = screenOf("H: {button: {size: 100}}", "{depth: 20}");
  Object& low = screenOf("L: {button: {size: 300}}", "{depth: 10}");
  logClicks(high, log);
  logClicks(low, log);

  tap({0, 0});
  tap({120, 0});
  EXPECT_EQ(log, "HL");

  ui::button(high, "H").usable = false;
  finger({0, 0}, true);
  EXPECT_TRUE(input::pointer().taken);
  finger({0, 0}, false);
  finger({400, 0}, true);
  EXPECT_FALSE(input::pointer().taken) << "the world gets what no widget covers";
  finger({400, 0}, false);

  high.get<ui::Panel>().shade = 0.5f;
  tap({120, 0});
  EXPECT_EQ(log, "HL") << "neither a greyed button nor a shade lets a press through";

  high.get<ui::Panel>().alpha = 0;
  tap({0, 0});
  EXPECT_EQ(log, "HLL");
}

TEST(Widgets, AnImpatientSecondPressStillMeansTheButtonThatIsGone) {
  std::string log;
  Object& talk = screenOf("Next: {button: {size: 100}}", "{depth: 200}");
  Object& guns =
      screenOf("Stick: {place: [-400, 0], joystick: {}}, Gun: {place: [30, 0], button: {size: 20}}", "{depth: 10}");
  logClicks(guns, log);
  tap({45, 0});
  finger({60, 0}, true);
  EXPECT_FALSE(input::pointer().taken) << "the button still stands there, and this is beside it";
  finger({60, 0}, false);

  ui::button(talk, "Next").onClick = [&] { talk.activate(false); };
  tap({0, 0});
  finger({-400, 0}, true, 1);  // the other thumb takes the stick
  tap({30, 0});
  finger({-400, 0}, false, 1);
  finger({10, 0}, true);
  EXPECT_TRUE(input::pointer().taken);
  EXPECT_EQ(log, "");
  finger({10, 0}, false);
  runSeconds(0.6f);
  tap({30, 0});
  finger({10, 0}, true);
  EXPECT_EQ(log, "Gun");
  EXPECT_FALSE(input::pointer().taken);
}

TEST(Widgets, AFingerThatLeavesTheButtonDoesNotClickAndAHeldOneRepeats) {
  std::string log;
  Object& root = screenOf("A: {button: {size: 100}}, R: {place: [200, 0], button: {size: 100, repeats: true}}");
  logClicks(root, log);

  finger({0, 0}, true);
  finger({0, 200}, true);
  finger({0, 200}, false);
  EXPECT_EQ(log, "");

  finger({200, 0}, true);
  runFrames(9);
  EXPECT_EQ(log, "");
  runFrames(3);
  finger({200, 0}, false);
  EXPECT_EQ(log, "RRR");
}

TEST(Widgets, TheStickAndAButtonWorkUnderTwoFingers) {
  std::string log;
  Object& root = screenOf("Stick: {place: [-400, 0], joystick: {}}, F: {place: [400, 0], button: {}}");
  logClicks(root, log);

  finger({-400, 0}, true);
  EXPECT_FALSE(ui::Joystick::isMoving());
  finger({-400, 250}, true);
  finger({400, 0}, true, 1);
  finger({400, 0}, false, 1);
  EXPECT_EQ(log, "F");
  EXPECT_EQ(ui::Joystick::value(), (Vec2{0, 1}));

  root.at("Stick").activate(false);
  runFrames(1);
  EXPECT_TRUE(ui::Joystick::justReleased()) << "a stick that is taken away lets go";
  root.at("Stick").activate(true);
  runFrames(1);
  EXPECT_TRUE(ui::Joystick::isMoving()) << "the thumb still lies on it";

  finger({-400, 250}, false);
  finger({-400, 150}, true);
  EXPECT_FALSE(ui::Joystick::isMoving());
  finger({-400, 80}, true);
  EXPECT_TRUE(ui::Joystick::isMoving()) << "it slid in";
  finger({-340, 0}, true, 1);
  finger({-340, 0}, false, 1);
  EXPECT_EQ(ui::Joystick::value().x, 0) << "a second finger means what lies below";
  EXPECT_TRUE(ui::Joystick::isMoving());
}

TEST(Widgets, DraggingAListScrollsItInsteadOfClickingARow) {
  Object& root = screenOf("List: {scrollView: {size: [400, 200]}, grid: {cell: [400, 50]}}");
  const std::vector<Object*> rows = ui::rows(root.at("List"), templateFromYaml("{button: {size: [400, 50]}}"), 20);
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->get<ui::Button>().text = rows[i]->name = join("row", i);
  std::string log;
  logClicks(root, log);
  auto& list = ui::widget<ui::ScrollView>(root, "List");

  for (const float y : {-80, -60, 40, 40, 40}) finger({0, y}, true);
  finger({0, 40}, false);
  EXPECT_EQ(log, "");
  EXPECT_GE(list.offset, 100);

  list.toTop();
  tap({0, -150});
  EXPECT_EQ(log, "") << "rows outside the window take no presses";
  EXPECT_EQ(ui::visibleTexts(), (std::vector<std::string>{"row0", "row1", "row2", "row3"}));

  const Vec2 last = ui::findButton("row19").value();
  tap({last.x - 640, 360 - last.y});
  EXPECT_EQ(log, "row19");
  EXPECT_EQ(list.offset, 800);
}

TEST(Widgets, ATweenTurnsRoundWhereItStandsAndRunsWhileTheGameIsPaused) {
  Object& root = screenOf("Box: {place: [100, 0], image: {}, tween: {away: [-200, 0], fade: [0, 1], seconds: 1}}");
  ui::Tween& tween = ui::tween(root, "Box");
  timeScale(0);
  for (int frame = 0; frame < 30; ++frame) {
    tween.play(true);
    runFrames(1);
  }
  EXPECT_NEAR(root.at("Box").localPlace().x, 0, 1);
  tween.play(false);
  runFrames(15);
  EXPECT_NEAR(tween.progress, 0.25f, 0.01f);
  tween.play(true);
  runFrames(60);
  EXPECT_EQ(root.at("Box").localPlace().x, 100);
  EXPECT_EQ(ui::image(root, "Box").colour.a, 1);
}

TEST(Widgets, AClickGivesAnInputTheKeyboardAndAClickElsewhereTakesItAway) {
  Object& root = screenOf("First: {textInput: {}}, Second: {place: [300, 0], textInput: {}}");
  for (const auto& [x, letter] : {std::pair{640.f, "a"}, {940.f, "b"}, {640.f, "c"}, {100.f, "d"}}) {
    for (const bool down : {true, false}) {
      input::feed::pointer(0, {x, 360}, down);
      runFrames(1);
    }
    input::feed::text(letter);
    runFrames(1);
  }
  EXPECT_EQ(ui::widget<ui::TextInput>(root, "First").text, "ac");
  EXPECT_EQ(ui::widget<ui::TextInput>(root, "Second").text, "b");
  EXPECT_FALSE(input::isTyping());
}

TEST(Widgets, TypingCountsCharactersAndShowsBracketsAsTheyAre) {
  Object& root = screenOf("Name: {textInput: {limit: 10, autoFocus: true}}");
  auto& field = ui::widget<ui::TextInput>(root, "Name");
  bool submitted = false;
  field.onSubmit = [&] { submitted = true; };
  const auto strike = [](const char* key) {
    for (const bool down : {true, false}) {
      input::feed::key(Key(key), down);
      runFrames(1);
    }
  };

  input::feed::text("[FF0000]红\n狼号");
  runFrames(1);
  EXPECT_EQ(ui::visibleTexts(), std::vector<std::string>{"[FF0000]红狼"});
  strike("Backspace");
  strike("Return");
  EXPECT_EQ(field.text, "[FF0000]红");
  EXPECT_TRUE(submitted);
  EXPECT_FALSE(input::isTyping());
}

TEST(Widgets, PastingTakesWhatFitsAndWhatTheFontHas) {
  Object& root = screenOf("Name: {textInput: {limit: 4, autoFocus: true}}");
  platform::clipboard("\n阿🙂铁" + std::string(1 << 20, 'x'));
  for (const char* key : {"LeftControl", "V"}) input::feed::key(Key(key), true);
  runFrames(2);
  EXPECT_EQ(ui::widget<ui::TextInput>(root, "Name").text, "阿铁xx");
}

TEST(Window, LetsGoOfEverythingWithoutAClickWhenItLosesTheFocus) {
  std::string log;
  Object& root = screenOf("A: {button: {size: 100}}, R: {place: [200, 0], button: {size: 100, repeats: true}}");
  logClicks(root, log);
  input::feed::key(Key("J"), true);
  finger({0, 0}, true);
  finger({200, 0}, true, 1);
  ASSERT_TRUE(input::isDown(Key("J")));

  SDL_InitSubSystem(SDL_INIT_EVENTS);
  SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
  SDL_PushEvent(&event);
  readWindowEvents();
  runSeconds(1);
  EXPECT_EQ(log, "");
  EXPECT_FALSE(input::isDown(Key("J")));
  EXPECT_FALSE(input::pointer().down);
}

TEST(Window, TheMouseLeavesAloneWhatAFingerHolds) {
  SDL_InitSubSystem(SDL_INIT_EVENTS);
  const auto report = [](SDL_Event event) {
    SDL_PushEvent(&event);
    for (int frame = 0; frame < 2; ++frame) {  // what comes after a click waits for the next one
      readWindowEvents();
      runFrames(1);
    }
  };
  report({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 7, .x = 0.25f, .y = 0.5f}});
  report({.motion = {.type = SDL_MOUSEMOTION, .x = 900, .y = 100}});
  EXPECT_TRUE(input::pointer().down);
  EXPECT_EQ(input::pointer().place, (Vec2{320, 360}));

  report({.tfinger = {.type = SDL_FINGERUP, .fingerId = 7, .x = 0.25f, .y = 0.5f}});
  report(
      {.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED, .x = 900, .y = 100}});
  report({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 8, .x = 0.5f, .y = 0.5f}});
  EXPECT_EQ(input::pointer().place, (Vec2{900, 100}));
  EXPECT_EQ(input::pointers()[1].place, (Vec2{640, 360}));
}
