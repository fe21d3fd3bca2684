/*
 * Builds objects from YAML written in the tests or loaded by name, reads them back through
 * components and children, and sends a record through JSON, AES and Base64. Where a table holds
 * the cases, the input is mostly printed on failure, so a broken case names itself.
 */
#include "engine/codec.h"
#include "engine/upkeep.h"
#include "support/testing.h"

TEST(Data, EveryFileIsSound) {
  for (const std::string& problem : validateData()) ADD_FAILURE() << problem;
}

TEST(Data, AFileGoesOnWhereItsBaseEnded) {
  // A key that the base has too is merged with it: Leaf is given an angle here and still has the
  // base's collider. "collider#2" adds a second collider beside the first, and "none" takes a
  // component away. Lamp is new, which makes two children.
  Object& door = templateFromYaml(R"(
extends: test_door
collider: {circle: 2}
collider#2: {box: 1, enabled: false}
TestDoor: none
children: {Leaf: {angle: 30}, Lamp: {}})");
  EXPECT_EQ(door.get<Collider>().box(), Vec2{});  // another shape replaces the base's
  EXPECT_TRUE(door.get<Collider>().trigger());
  EXPECT_FALSE(door.find(*Type::named("TestDoor")));
  EXPECT_FALSE(door.components().back()->isEnabled());
  EXPECT_EQ(door.children().size(), 2u);
  EXPECT_TRUE(door.at("Leaf").find<Collider>());
}

TEST(Data, AForgottenFileIsReadAnewAndLeavesItsCopiesAlone) {
  // The tag is written on the template itself, so the copy made afterwards carries it. Reading the
  // file anew must lose the tag, while the copy keeps it.
  const Ref<Object> door = load("test_door");
  door->tag("Changed");
  const Ref<Object> copy = instantiate(*door, {1, 2});
  forgetTemplate("test_door");
  runFrames(1);
  EXPECT_FALSE(door);
  EXPECT_EQ(copy->tag(), "Changed");
  EXPECT_NE(load("test_door").tag(), "Changed");
}

TEST(Data, AMistakeIsNamedWithFileLineObjectAndField) {
  // A message runs from file and line to object, component and field. "mas" stands on the second
  // line of its text, hence unit:2, and an object without a name of its own is called after the
  // file. Where the text itself cannot be read, the message ends without an object.
  const std::pair<const char*, const char*> cases[] = {
      {"tag: A\nbody: {mas: 2}", "unit:2: unit: Body: mas: no such field"},
      {"children:\n  Gun:\n    body: {mass: heavy}", "unit:3: Gun: Body: mass: expected a number"},
      {"Magazine: {Fly: {debuffs: [{kind: ice, points: 9}]}}", "unit:1: unit: Magazine: points: no such field"},
      {"Magazine: {Fly: {debuffs: [[dizzy, 3, 0.5]]}}", "unit:1: this kind has no value"},
      {"body: {kind: solid}", "unit:1: unit: Body: kind: expected one of dynamic, kinematic, static"},
      {"body: {kind: 3}", "unit:1: unit: Body: kind: expected one of dynamic, kinematic, static"},
      {"Cannnon: {}", "unit:1: unit: no component or setting \"Cannnon\""},
      {"Probe: {link: ./Gun}", "unit:1: unit: Probe: link: there is no object \"./Gun\""},
      {"extends: ../paths", "unit:1: unit: extends: there is no template \"../paths\""},
      {"place: [1, 2, 3]", "unit:1: unit: place: expected [x, y]"},
      {"tag: A\ntag: B", "unit:2: \"tag\" stands here twice"},
      {"tag: A\n  layer: 1", "unit:2: unexpected behind a value: : 1"},
      {"tag: A\n - layer: 1", "unit:2: unexpected behind a value: : 1"},
      {"place: [1,\n 2", "unit:2: expected \",\" or \"]\""},
      {"tag: \"A", "unit:1: there is no end to this text"},
      {"children:\n  Gun: {}\n Seat: {}", "unit:3: this stands too far to the right"},
  };
  for (const auto& [yaml, message] : cases) {
    try {
      // Must throw; the failure below it is reached only if it returns.
      templateFromYaml(yaml, "unit");
      ADD_FAILURE() << yaml;
    } catch (const DataError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}

TEST(Data, TextsMayBeQuotedGoOnAndBeMeantAgain) {
  // A line break within a text becomes one space and an empty line becomes a break. In double
  // quotes a backslash at the end of a line joins without adding a space. "#" begins a comment
  // behind a space, so C#4 stays whole.
  const std::pair<const char*, const char*> cases[] = {
      {"say: it's 5:30 # not this", "it's 5:30"},
      {"say: C#4\n", "C#4"},
      {"say: one\n  two\n\n  three\nnext: 1", "one two\nthree"},
      {"say: \"a \\\"b\\\"\\n  c \\\n    d\n  e\"", "a \"b\"\n  c d e"},
      {"say: 'it''s'", "it's"},
      {"{say: http://a.b, next: 2}", "http://a.b"},
      {"first: &words \"x: y\"\nsay: *words", "x: y"},
  };
  for (const auto& [yaml, text] : cases) EXPECT_EQ(parseYaml(yaml, "text").find("say")->text, text) << yaml;

  const Node lists = parseYaml("a:\n- {b: 1}\n-\n  - c\n  - d: 2\n    e: [3, [4], ]\n- ~", "lists");
  const std::vector<Node>& items = lists.find("a")->items;
  ASSERT_EQ(items.size(), 3u);
  EXPECT_EQ(items[1].items[1].find("e")->items[1].items[0].text, "4");
  EXPECT_EQ(items[1].items[1].find("e")->line, 6);
  EXPECT_EQ(items[2].kind, Node::Kind::Nothing);
}

namespace {
struct Record {
  int gold = 0;
  float place = 0;
  std::vector<std::string> names;
  // The order here is the order in the JSON text.
  void fields(Fields& f) { f("gold", gold), f("place", place), f("names", names); }
};
}  // namespace

TEST(Codec, ARecordSurvivesJsonAesAndBase64AndBrokenInputChangesNothing) {
  // 0.1f must be written as 0.1, not with the digits a double would show, and still read back as
  // the same float.
  Record written{885, 0.1f, {"拉多", "12"}}, read;
  const std::string json = toJson(written), key = "0123456789abcdef";
  EXPECT_EQ(json, R"({"gold":885,"place":0.1,"names":["拉多","12"]})");
  EXPECT_EQ(decryptAes(decodeBase64(encodeBase64(encryptAes(json, key).value())).value(), key), json);
  EXPECT_TRUE(fromJson(R"({"gold":3,"unknown":1,"place":0.1})", read));
  // "gold" is sound and comes before the faulty "place", yet it must not reach the record: gold is
  // still 3 below.
  EXPECT_FALSE(fromJson(R"({"gold":4,"place":"far"})", read));
  // Nesting this deep must be refused, not followed until the stack runs out.
  EXPECT_FALSE(fromJson(std::string(100000, '['), read));
  EXPECT_EQ(read.gold, 3);
  EXPECT_EQ(read.place, 0.1f);
  EXPECT_FALSE(decodeBase64("ab=c"));
  EXPECT_FALSE(decryptAes("too short", key));
}
