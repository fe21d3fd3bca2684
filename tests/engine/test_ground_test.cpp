// The engine alone, played like a game: tests/data/areas/test_ground.yaml.
#include "engine/draw/draw.h"
#include "engine/draw/text.h"
#include "engine/input.h"
#include "engine/platform.h"
#include "engine/ui/ui.h"
#include "support/testing.h"

namespace {

class TestShell : public Component {
 public:
  static inline std::vector<std::string> hits;
  int damage = 0;

  void fields(Fields& f) override { f("damage", damage); }
  void started() override { object().get<Body>().velocity = object().up() * 60; }
  void contactBegin(const Contact& contact) override {
    if (contact.other.trigger() || contact.other.body()) return;
    hits.push_back(join(contact.object.name, ' ', damage));
    destroy(object());
  }
};
COMPONENT(TestShell);

class TestTank : public Component {
 public:
  Ref<Object> shell, turret;

  void fields(Fields& f) override { f("shell", shell), f("turret", turret); }
  void created() override { shell = ownTemplate(*shell, *this); }
  void started() override {
    ui::onClick(object().root(), "Fire", [this] { fire(); });
    ui::onClick(object().root(), "Glyphs", [] { text::useTraditional(true); });
  }
  void step() override {
    const Vec2 way = input::isDown(Key("W")) ? Vec2{0, 1} : input::stick();
    object().face(object().place() + way);
    walk(object(), way * 4 * frameTime());
  }
  void frame() override {
    if (const input::Pointer& pointer = input::pointer(); pointer.wentDown && !pointer.taken)
      turret->face(Camera::main()->toWorld(pointer.place));
  }

 private:
  void fire() {
    shell->get<TestShell>().damage = 920;
    instantiate(*shell, turret->place(), turret->angle());
  }
};
COMPONENT(TestTank);

class TestDoor : public Component {
 public:
  int begins = 0, stays = 0, ends = 0;

  void contactBegin(const Contact& contact) override { begins += contact.other.body() != nullptr; }
  void contactStay(const Contact& contact) override {
    if (!contact.other.body()) return;
    ++stays;
    object().get<Animator>().play("Open");  // asked for in every step, and runs once
  }
  void contactEnd(const Contact& contact) override { ends += contact.other.body() != nullptr; }
};
COMPONENT(TestDoor);

}  // namespace

TEST(TestGround, TheTankStopsAtTheWallShootsItAndDrivesThroughTheDoor) {
  Object& ground = spawn("test_ground");
  const Object& tank = ground.at("Tank");
  play("stick 270 1\nwait 2\nstick off");
  EXPECT_NEAR(tank.place().x, -5.1, 0.1);

  play("stick 90 1\nwait 1.27\nstick off\ntap 0 360\npress \"开火\"\nwait 0.5");
  EXPECT_EQ(TestShell::hits, std::vector<std::string>{"Wall 920"});  // the press on the button did not turn the turret
  EXPECT_EQ(load("test_shell").get<TestShell>().damage, 0);

  const std::string simplified = platform::persistentFolder() + "/a.png", traditional = simplified + ".png";
  play(join("press \"简繁切换\"\nwait 1\nshot ", traditional));
  text::useTraditional(false);
  play("shot " + simplified);
  EXPECT_NE(platform::readFile(simplified), platform::readFile(traditional));

  play("key W 2.5");
  const TestDoor& door = ground.at("Door").get<TestDoor>();
  EXPECT_GT(tank.place().y, 8);
  EXPECT_EQ(std::pair(door.begins, door.ends), std::pair(1, 1));
  EXPECT_GT(door.stays, 60);
}
