#pragma once
// A hunter on foot who calls on people in the real world. He is spared the walk, and does the rest by input.
#include <algorithm>

#include "areas/reach.h"
#include "core/yard.h"
#include "dialogue/Apc_NpcSay.h"
#include "dialogue/FeederTask_all.h"
#include "dialogue/UI_NpcSay.h"
#include "hud/Steering.h"

inline int quest(int number) { return plain().getInt(FeederTask_all::sideKey(number)); }
inline void setQuest(int number, int stage) { plain().setInt(FeederTask_all::sideKey(number), stage); }

// Those of a kind that are about just now.
template <class T, class Test>
std::vector<Ref<Object>> present(Test holds) {
  std::vector<Ref<Object>> found;
  for (Collider* collider : overlapCircle({}, 500)) {
    const Ref<Object> thing = collider->object();
    if (const T* one = thing->find<T>(); one && holds(*one) && std::ranges::count(found, thing) == 0)
      found.push_back(thing);
  }
  return found;
}

inline Ref<Object> figure(int number) {
  const auto found = present<Apc_NpcSay>([&](const Apc_NpcSay& one) { return one.Apc_NpcSay_Num == number; });
  EXPECT_LE(found.size(), 1u) << "figure " << number << " is there twice";
  return found.empty() ? nullptr : found.front();
}

// Tries side after side, until the use key is meant for it.
inline bool stepUpTo(const Ref<Object>& target, float gap = 1.1f) {
  for (int bearing = 0; target && bearing < 360; bearing += 45) {
    const float angle = float(bearing) / 57.29578f;
    const Vec2 place = target->place() - Vec2{std::sin(angle), std::cos(angle)} * gap;
    if (!kOnFoot.canStandOn(groundAt(place))) continue;
    play(join("at ", place.x, ' ', place.y, "\nstick ", float(bearing) + viewAngle(),
              " 0.5\nwait 0.25\nstick off\nwait 0.1"));
    if (Game::IsUse_obj == target) return true;
  }
  return false;
}

// To the end of what is being said; wherever `answer` is offered, it is given.
inline void readOn(const std::string& answer = "好的") {
  for (int line = 0; line < 40 && UI_NpcSay::NpcSay_on; ++line) {
    runSeconds(0.2f);
    if (!runScript("press \"" + answer + "\"").empty()) play("key Space");
    runFrames(3);
  }
  ASSERT_FALSE(UI_NpcSay::NpcSay_on) << "the talk does not end by " << answer;
  runSeconds(1.1f);  // people look at the quests once a second
}

inline void closeTips() {
  for (int tip = 0; tip < 30 && runScript("press \"确定\"").empty(); ++tip) runSeconds(0.3f);
}

inline void talkTo(int number, const std::string& answer = "好的") {
  closeTips();
  ASSERT_TRUE(stepUpTo(figure(number))) << "figure " << number << " cannot be spoken to in " << Game::TagScene_ID;
  play("key E");
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }, 1)) << "figure " << number << " says nothing";
  readOn(answer);
}

// A conversation that begins by itself.
inline void overhear() {
  ASSERT_TRUE(runUntil([] { return UI_NpcSay::NpcSay_on; }, 6));
  readOn();
}
