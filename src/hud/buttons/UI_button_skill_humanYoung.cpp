// The action buttons of those whom the player is in his dreams. Each bears its name until it has been tried.
#include "core/Game.h"
#include "hero/dreams/DreamFighters.h"
#include "hero/dreams/Player_3.h"
#include "hud/UI_2Jqv_SetKeyCode.h"
#include "hud/buttons/FootButton.h"

namespace {

using Keys = UI_2Jqv_SetKeyCode;

class DreamButton : public FootButton {
 public:
  Ref<Object> caption;

  void fields(Fields& f) override {
    FootButton::fields(f);
    f("caption", caption);
  }

  void frame() override {
    FootButton::frame();
    if (role().kind == Held && isAble()) *role().request = isHeld() && !Game::IsScene_Catch_on;  // his hands are full
  }

  void lateFrame() override {
    FootButton::lateFrame();
    if (Game::ActionStop) return;
    if (caption) caption->activate(triedBy != Game::Player_obj);
    if (!coolsDown(frameTime())) {
      label_CD->text.clear();
      button().usable = isAble();
    }
    if (role().kind == Grab) offerGrab();
    if (role().kind == Use) offerUse(role().x, role().besideGrab);
  }

  void disabled() override {
    if (role().kind == Held) *role().request = false;
  }

 protected:
  enum Kind { Skill, Held, Use, Grab };

  struct Role {
    Kind kind;
    const Key* key;
    PadButton pad;
    bool* request = nullptr;
    float lock = 0;               // s
    float x = 0, besideGrab = 0;  // of the use button
  };
  using Roles = std::map<int, Role>;  // by Num

  static Role use(float x, float besideGrab) { return {Use, &Keys::Skill_5, kPadA, nullptr, 0, x, besideGrab}; }
  static Role grab() { return {Grab, &Keys::Skill_4, kPadUp}; }

  // The first skill and the held one lock their buttons with one fighter, and not with the other.
  static Roles ofFighter(float firstLock, float heldLock) {
    return {{0, {Skill, &Keys::Skill_1, kPadY, &DreamFighter::Skill_1_on, firstLock}},
            {1, {Skill, &Keys::Skill_2, kPadB, &DreamFighter::Skill_2_on, 0.2f}},
            {2, {Held, &Keys::Skill_0, kPadX, &DreamFighter::Skill_3_on, heldLock}},
            {3, {Skill, &Keys::Skill_3, kPadRightShoulder, &DreamFighter::Skill_4_on, 0.2f}},
            {5, use(307, 218.8f)},
            {6, grab()}};
  }

  virtual const Roles& roles() const {
    static const Roles none{{0, use(0, 0)}};
    return none;
  }

 private:
  const Role& role() const { return roles().at(Num); }
  Key key() const final { return *role().key; }
  PadButton padButton() const final { return role().pad; }
  bool hearsKey() const final { return isAble(); }
  static bool isAble() { return !Game::ActionStop && !Dreamer::Dead && !Game::Player_State_Inaction; }

  void click() final {
    if (!isAble() || timer > 0) return;
    triedBy = Game::Player_obj;
    const Role& own = role();
    if (own.request == &Player_3::IsRun) return;  // only holding it counts, and he throws nobody
    if (endsGrip(own.kind == Grab || own.kind == Use, Dreamer::Firing)) return;
    switch (own.kind) {
      case Grab: Game::IsScene_Catch_on = bool(Game::IsScene_Catch_obj); break;
      case Use: Game::IsUse_IsByUse |= bool(Game::IsUse_obj); break;
      default: *own.request = true;
    }
    longest = timer = own.lock;
  }

  Ref<Object> triedBy;  // the dreamer who knows it
};
COMPONENT(DreamButton);

class UI_button_skill_humanYoung : public DreamButton {
  const Roles& roles() const override {
    static const Roles all = ofFighter(0.2f, 0);
    return all;
  }
};
COMPONENT(UI_button_skill_humanYoung);

class UI_button_skill_humanYoung2 : public DreamButton {
  const Roles& roles() const override {
    static const Roles all{{0, {Held, &Keys::Skill_0, kPadX, &Player_3::IsRun}}, {1, use(370, 271)}, {2, grab()}};
    return all;
  }
};
COMPONENT(UI_button_skill_humanYoung2);

class UI_button_skill_humanYoung3 : public DreamButton {
  const Roles& roles() const override {
    static const Roles all = ofFighter(0, 0.2f);
    return all;
  }
};
COMPONENT(UI_button_skill_humanYoung3);

}  // namespace
