/*
 * Draws spawned scenes on the real screen and judges single pixels, then checks text layout,
 * animation states and particles by their numbers. In the drawing tests at() and inWorld() read
 * the picture kept by the last draw(), so a change to the scene is seen only after another one.
 * Colours are compared as three rough digits, and two answers are often joined into one string.
 * The later tests need no picture and read components or measured sizes directly.
 */
#include "engine/draw/draw.h"

#include "engine/data.h"
#include "engine/draw/art.h"
#include "engine/draw/canvas.h"
#include "engine/draw/gpu.h"
#include "engine/draw/region.h"
#include "engine/draw/screen.h"
#include "support/testing.h"

namespace {

// Really draws, and reads pixels back.
class Drawing : public testing::Test {
 protected:
  void SetUp() override {
    screen::open(false);
    // Black, so that a spot covered by nothing reads 000.
    camera = spawn("{camera: {background: [0, 0, 0, 1]}}");
  }
  void TearDown() override { screen::close(); }

  void draw(const std::function<void()>& overlay = {}) {
    screen::draw(overlay);
    picture = gpu::readFrame();
  }
  // As RRGGBB, each rounded to 0, 8 or f.
  std::string at(Vec2 onScreen) const {
    std::string seen;
    for (int channel = 0; channel < 3; ++channel) {
      const int value = picture.at(int(onScreen.x), int(onScreen.y))[channel];
      // The wide bands forgive blending and rounding: 39 reads 0, 40 to 215 read 8, and 216 reads
      // f.
      seen += value < 40 ? '0' : value > 215 ? 'f' : '8';
    }
    return seen;
  }
  // Goes through the camera's present pose, so the same world spot can be asked for after the
  // camera has moved or rolled.
  std::string inWorld(Vec2 place) const { return at(camera->get<Camera>().toScreen(place)); }

  Ref<Object> camera;
  gpu::Image picture;
};

TEST_F(Drawing, NearerCoversFartherAndChildrenTheirParents) {
  // The red square is spawned before the green one and still covers it, so depth decides here and
  // not the order of spawning.
  spawn("{depth: -1, sprite: {art: square, size: 1, colour: [1, 0, 0, 1]}}", {1, 0});
  spawn(R"({sprite: {art: square, size: 4, colour: [0, 1, 0, 1]},
            children: {Child: {place: [-1, 0], sprite: {art: square, size: 1, colour: [0, 0, 1, 1]}}}})");
  // Too near to be shown at all: were it drawn, its 9 units would cover the four spots below.
  spawn("{depth: -150, sprite: {art: square, size: 9}}");
  draw();
  EXPECT_EQ(inWorld({1, 0}), "f00");
  EXPECT_EQ(inWorld({-1, 0}), "00f");
  // Half of 4 is 2, so 1.8 is still inside the green square and 2.2 is outside.
  EXPECT_EQ(inWorld({0, 1.8f}), "0f0");
  EXPECT_EQ(inWorld({0, 2.2f}), "000");
  EXPECT_EQ(screen::statistics().drawCalls, 1);
}

TEST_F(Drawing, AStillViewIsTakenAgainUntilItsPicturesHaveCome) {
  // The second camera stays off the screen and looks at a disc 100 units away. Its still view is
  // laid into a rectangle whose middle is the pixel (640, 360).
  const Camera& eye = spawn("{camera: {background: [0, 0, 0, 1], onScreen: false}}", {100, 0}).get<Camera>();
  spawn("{sprite: {art: disc, size: 4, colour: [1, 0, 0, 1]}}", {100, 0});
  const auto drawStill = [&](bool anew) { draw([&] { canvas::stillView(eye, {440, 260, 400, 200}, anew); }); };
  draw();
  // With the work spread over frames, the first still is taken before the disc's picture has come,
  // and shows the background alone.
  screen::spreadWork(true);
  drawStill(true);
  EXPECT_EQ(at({640, 360}), "000");
  // Gives up after 500 frames, so a picture that does not come fails the check below instead of
  // hanging the test.
  for (int frame = 0; frame < 500 && at({640, 360}) != "f00"; ++frame) drawStill(false);
  EXPECT_EQ(at({640, 360}), "f00");
  screen::spreadWork(false);
}

TEST_F(Drawing, PicturesAndPointersAgreeUnderARolledCamera) {
  camera->pose({10, 5}, 30);
  // Turned by 90 degrees, the offset (0, 2) becomes (-2, 0), which brings the sprite from (12, 5)
  // to (10, 5), the middle of the view.
  spawn("{sprite: {art: square, size: 0.3, offset: [0, 2]}}", {12, 5}, 90);
  draw();
  const Camera& view = camera->get<Camera>();
  EXPECT_EQ(at({640, 360}), "fff");
  // The way to the screen and back must cancel out under the roll; the square drawn next shows
  // that drawing uses the same way.
  EXPECT_LT(distance(view.toWorld(view.toScreen({13, 7})), {13, 7}), 0.001f);
  spawn("{sprite: {art: square, size: 0.3}}", {13, 7});
  draw();
  EXPECT_EQ(inWorld({13, 7}), "fff");
}

TEST_F(Drawing, NightFallsEarlyAndItsHazeSparesTheLamplight) {
  spawn("{sprite: {art: square, size: 40, colour: [1, 0, 0, 1]}}");
  // The strength is only 0.4, yet with deepestAt 0.5 the unlit spot must have lost its red
  // already: "00f" allows less than 40 of 255.
  spawn("{depth: -50, darkness: {colour: [1, 1, 1, 0.4], deepestAt: 0.5, tint: [0, 0, 1, 1], haze: [0, 0, 1, 1]}}");
  spawn("{light: {radius: 3, colour: [1, 1, 1, 1]}}", {4, 2});
  draw();
  // The lamp reaches 3 units from (4, 2); the spot at (4, -2) is 4 away and stays in the haze.
  EXPECT_EQ(inWorld({4, 2}), "f00");
  EXPECT_EQ(inWorld({4, -2}), "00f");
}

TEST_F(Drawing, ACliffShowsItsFaceToTheSouthAndStaysWithinItsOutline) {
  spawn(R"({region: {outlines: [[[-6, -4], [6, -4], [6, 4], [-6, 4]]]},
            surface: [{slope: 0.3, height: 2, mottle: 0}]})");
  draw();
  // The south edge lies at y = -4 and the face is 2 high, so y = -3 falls on the darker face, y =
  // 3 on the ground and y = 4.3 beyond the outline.
  EXPECT_EQ(inWorld({0.2f, -3}), "888");
  EXPECT_EQ(inWorld({0.2f, 3}), "fff");
  EXPECT_EQ(inWorld({0.2f, 4.3f}), "000");
}

TEST_F(Drawing, AScatterLiesTheSameAtEveryVisitAndElsewhereInAnotherArea) {
  const auto seenIn = [&](const char* area) {
    // The two areas differ in nothing but the template's name, so the places of the scattered art
    // must follow from it.
    Object& land = instantiate(templateFromYaml("{region: {outside: true}, scatter: [{art: disc}]}", area), {});
    draw();
    // Otherwise this land would still be in the picture of the next visit.
    land.activate(false);
    return picture.bytes;
  };
  const auto first = seenIn("Upper");
  EXPECT_TRUE(first == seenIn("Upper"));
  EXPECT_FALSE(first == seenIn("Lower"));
}

TEST_F(Drawing, LampsOpenTheDarkAndGreyLeavesTheInterfaceAlone) {
  spawn("{sprite: {art: square, size: 40, colour: [1, 0, 0, 1]}}");
  spawn("{depth: -50, darkness: {tint: [0, 0, 0, 1]}}");
  spawn("{light: {radius: 3, colour: [1, 1, 1, 1]}}", {4, 2});
  draw();
  EXPECT_EQ(inWorld({4, 2}), "f00");
  EXPECT_EQ(inWorld({4, -2}), "000");

  spawn("{screenEffect: {grey: 1}}");
  // The overlay is drawn after the grey effect, so its green stays green while the lit red in the
  // world turns grey.
  draw([] { canvas::rectangle({0, 0, 20, 20}, {0, 1, 0, 1}); });
  EXPECT_EQ(inWorld({4, 2}), "888");
  EXPECT_EQ(inWorld({4, -2}), "000");
  EXPECT_EQ(at({10, 10}), "0f0");
}

TEST_F(Drawing, ClipsNestAndRoundFillsBeginAtTwelve) {
  draw([] {
    // Nested clips leave what they share, here 50 to 100 both ways. Of the three spots read below,
    // (25, 75) lies in the first clip alone and (125, 75) in the second alone.
    canvas::pushClip({0, 0, 100, 100});
    canvas::pushClip({50, 50, 100, 100});
    canvas::rectangle({0, 0, 300, 300}, {});
    canvas::popClip();
    canvas::popClip();
    // 0.3 of a turn is 108 degrees clockwise from the top: the upper right corner at 45 is filled,
    // the lower right at 135 and the upper left at 315 are not.
    canvas::partial("square", {400, 400, 100, 100}, canvas::Fill::Clockwise, 0.3f);
  });
  EXPECT_EQ(at({75, 75}) + at({25, 75}) + at({125, 75}), "fff000000");
  EXPECT_EQ(at({490, 410}) + at({490, 490}) + at({410, 410}), "fff000000");
}

TEST_F(Drawing, AMissingPictureIsSeen) {
  spawn("{sprite: {art: no_such_picture, size: 2}}");
  draw();
  // Magenta stands in for art that cannot be found.
  EXPECT_EQ(inWorld({0.5f, 0.5f}), "f0f");
}

TEST_F(Drawing, TraditionalScriptChangesTheGlyphs) {
  const auto drawn = [&](const char* words) {
    draw([&] { canvas::text(words, {0, 0, 300, 60}, {.size = 40}); });
    return picture.bytes;
  };
  const auto simplified = drawn("战车");
  // Proves that glyphs were drawn at all; otherwise two empty pictures would pass for equal
  // further down.
  EXPECT_TRUE(simplified != drawn(""));
  text::useTraditional(true);
  EXPECT_TRUE(drawn("战车") != simplified);
  EXPECT_TRUE(drawn("战车") == drawn("戰車"));
  // U+2060 is invisible and parts the pair, so equal pictures mean that the characters convert
  // alike whether or not they stand together.
  EXPECT_TRUE(drawn("巨鹿") == drawn("巨\u2060鹿")) << "the conversion's mistakes stay";
}

TEST_F(Drawing, ASurfaceFillsItsRegionAndASolidOneStopsRays) {
  spawn(R"({region: {outlines: [[[0, -3], [5, -3], [5, 3], [0, 3]]], solid: true, without: [./Hole]},
            surface: [{colour: [0, 1, 0, 1]}], children: {Hole: {region: {circles: [[3, 0, 1.5]]}}}})");
  runFrames(1);
  draw();
  // In turn: inside the outline, left of it, and in the hole that the child's circle cuts out.
  EXPECT_EQ(inWorld({0.3f, 2}) + inWorld({-0.3f, 2}) + inWorld({3, 0}), "0f0000000");
  const auto hit = castRay({-4, 2}, {2, 2});
  ASSERT_TRUE(hit);
  EXPECT_NEAR(hit->point.x, 0, 0.4f);
}

TEST_F(Drawing, OnlyTextsInViewAreVisible) {
  spawn(R"({worldText: {text: "[ff0000]近处"}})", {3, 3});
  spawn("{worldText: {text: 远处}}", {30, 0});
  EXPECT_EQ(screen::visibleTexts(), std::vector<std::string>{"近处"});
}

TEST(Art, NamesWhatWouldNotLookAsItIsWritten) {
  // Pairs a drawing with a word its complaint must hold, or with nothing if it must pass. The last
  // id has eight characters behind "#" and is still no colour.
  const std::pair<const char*, const char*> cases[] = {
      {R"(<svg width="8"/>)", "viewBox"},
      {R"(<svg viewBox="0 0 8 8"><path d="M0 0H8V8z" stroke="#00000022"/></svg>)", "eight digits"},
      {R"(<svg viewBox="0 0 8 8"><path d="M0 0H8V8z" fill="#000000" fill-opacity="0.13" id="#gradient"/></svg>)", ""}};
  for (const auto& [svg, fault] : cases)
    EXPECT_TRUE(*fault ? Art::faultIn(svg).find(fault) != std::string::npos : Art::faultIn(svg).empty()) << svg;
}

TEST(Text, OnlyExactColourTagsAreTags) {
  // Six or eight hexadecimal digits in brackets make a tag; other bracketed words stay visible
  // text. literal() keeps a name that looks like a tag from becoming one.
  const std::pair<std::string, std::string> cases[] = {{"[FF0000]红[00ff0080]绿", "红绿"},
                                                       {"[白天] [FF00] [GG0000] [", "[白天] [FF00] [GG0000] ["},
                                                       {text::literal("[FF0000]名"), "[FF0000]名"}};
  for (const auto& [written, seen] : cases) {
    EXPECT_EQ(text::withoutTags(written), seen);
    EXPECT_EQ(text::measure(written, {}), text::measure(seen, {.tags = false}));
  }
}

TEST(Text, WrapsWithoutStrandingPunctuationOrSplittingWords) {
  // At size 10 and line height 1 a character takes 10 by 10, so a width of 40 holds four.
  const TextStyle style{.size = 10, .lineHeight = 1};
  EXPECT_EQ(text::measure("一二三四五", style, 40), (Vec2{40, 20}));
  // Four characters would fit, but the full stop may not begin a line, so the fourth goes down
  // with it and the widest line is 30.
  EXPECT_EQ(text::measure("一二三四。", style, 40), (Vec2{30, 20}));
  EXPECT_EQ(text::measure("一二三word", style, 40), (Vec2{30, 20}));
  EXPECT_EQ(text::measure("一\n\n二", style), (Vec2{10, 30}));
  // Narrower than one character, the text still gets one to a line.
  EXPECT_EQ(text::measure("一二", style, 1).y, 20);
}

// Barrel rests at y = 2 and "fire" adds -1 to that, so it stands at 1 during the shot. "fire" then
// leads to Wait, while Dead stops on its last frame.
constexpr const char* kGun = R"({
  states: {Wait: {}, Run: {seconds: 1},
           fire: {seconds: 0.2, then: Wait, parts: {Barrel: {y: [-1, -1]}, Flash: {shown: [1]}}},
           Dead: {seconds: 0.2, loop: false, frames: [disc, ring]}},
  sprite: {art: square},
  children: {Barrel: {place: [0, 2]}, Flash: {active: false}}})";

TEST(Animator, AStateAskedForEveryFrameGoesOn) {
  Animator& animator = spawn(kGun).get<Animator>();
  // 90 frames are 1.5 seconds. Had either call restarted or left Run, which takes one second, the
  // progress could not read 1.5.
  for (int frame = 0; frame < 90; ++frame) {
    animator.play("Run");
    animator.play("NoSuchState");
    runFrames(1);
  }
  EXPECT_EQ(animator.state(), "Run");
  EXPECT_NEAR(animator.progress(), 1.5f, 0.01f);
}

TEST(Animator, AOneShotPutsEverythingBackAndCanShowAgain) {
  Object& gun = spawn(kGun);
  for (int shot = 0; shot < 2; ++shot) {
    gun.get<Animator>().play("fire");
    runFrames(2);
    EXPECT_EQ(gun.at("Barrel").localPlace().y, 1);
    EXPECT_TRUE(gun.at("Flash").isActive());
    runSeconds(0.3f);
    EXPECT_EQ(gun.get<Animator>().state(), "Wait");
    EXPECT_EQ(gun.at("Barrel").localPlace().y, 2);
    EXPECT_FALSE(gun.at("Flash").isActive());
  }
}

TEST(Animator, HoldsItsLastPictureUntilShownAnew) {
  Object& gun = spawn(kGun);
  gun.get<Animator>().play("Dead");
  // Far beyond the 0.2 seconds of Dead, so "ring" shows that the last frame is held.
  runSeconds(1.05f);
  EXPECT_EQ(gun.get<Sprite>().art, "ring");
  gun.activate(false);
  gun.activate(true);
  runFrames(1);
  EXPECT_EQ(gun.get<Sprite>().art, "square");
}

TEST(Particles, LeaveTheGamesDiceAlone) {
  seedRandom(5);
  // The first number after the seed. Particles that drew from the same generator would shift the
  // number compared at the end.
  const int expected = randomInt(0, 1'000'000);
  seedRandom(5);
  const Particles& sparks = spawn("{particles: {burst: 20, rate: 60, seconds: 0.5, life: 1}}").get<Particles>();
  runSeconds(0.8f);
  // The burst of 20 and 60 a second for half a second make 50, and at 0.8 seconds none has lived
  // out its second. The last are born at 0.5 and gone by 1.5.
  EXPECT_NEAR(sparks.alive(), 50, 1);
  runSeconds(1);
  EXPECT_EQ(sparks.alive(), 0);
  EXPECT_EQ(randomInt(0, 1'000'000), expected);
}

}  // namespace
