/*
 * Lets tests compare callbacks as one line of text and act from inside them. The probes share a
 * single diary, so entries of several objects stand in the order they came. An entry is the
 * object's name, a dot and the callback, with a detail behind a colon where there is one, as in
 * a.begin:b; spawnNamed() sets that name.
 */
#pragma once
// A component that writes down what happens to it, and does what the test tells it to.
#include <algorithm>

#include "support/testing.h"

class Probe : public Component {
 public:
  static inline std::string diary;
  // What has been written down since the last call.
  static std::string heard() { return std::exchange(diary, {}); }

  int number = 0;
  Ref<Object> link;
  // A list given in YAML replaces this one, so "quiet: []" makes a probe write down everything.
  std::vector<std::string> quiet{"step", "frame", "late"};
  // Keys are the words passed to note(), so lateFrame is "late" and contactBegin is "begin".
  std::map<std::string, std::function<void()>> on;

  void fields(Fields& f) override {
    f("number", number);
    f("link", link);
    f("quiet", quiet);
  }
  void created() override { note("created"); }
  void enabled() override { note("enabled"); }
  void started() override { note("started", number ? join(number) : ""); }
  void step() override { note("step"); }
  void contactBegin(const Contact& contact) override { note("begin", contact.object.name); }
  void contactStay(const Contact& contact) override { note("stay", contact.object.name); }
  void contactEnd(const Contact& contact) override { note("end", contact.object.name); }
  void frame() override { note("frame"); }
  void pressed() override { note("pressed"); }
  void lateFrame() override { note("late"); }
  void disabled() override { note("disabled"); }
  void destroyed() override { note("destroyed"); }

 private:
  void note(const std::string& what, const std::string& detail = {}) {
    if (std::ranges::find(quiet, what) == quiet.end())
      diary += join(diary.empty() ? "" : " ", object().name, '.', what, detail.empty() ? "" : ":", detail);
    // Comes after the entry, so what the action sets off is written behind its cause. A quiet
    // callback still acts.
    if (on.contains(what)) on[what]();
  }
};

inline Object& spawnNamed(const std::string& name, const std::string& yaml, Vec2 place = {}) {
  return instantiate(templateFromYaml(yaml, name), place);
}
