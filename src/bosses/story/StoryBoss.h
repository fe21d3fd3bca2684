#pragma once

#include <optional>
#include <utility>

#include "bosses/Boss.h"
#include "bosses/Spoils.h"

// A boss of the story, of a quest or of a dungeon. When it is there, what meeting it and beating it do to the story,
// and what it leaves all stand in its file; its class holds only its skills.
class StoryBoss : public Boss {
 public:
  struct Materials {
    std::string item;
    int fewest = 1;  // the hunter's skill adds to it
    void fields(Fields& f);
  };

  // In the language of the conversations.
  const Node* absentIf = nullptr;    // a condition, asked when it is created
  const Node* onSighting = nullptr;  // effects, after its first lines
  const Node* onDefeat = nullptr;    // effects, after its last words

  std::optional<Absence> away;
  bool notesKill = false;  // under "<Kill>_Kill"
  std::optional<Materials> materials;
  std::optional<Prize> prize;
  std::vector<Line> lastWords;

  int roster = -1;        // the row whose name and portrait it bears: "？？？" until they have been met
  bool watchful = false;  // it looks round every frame
  bool neutral = false;   // it keeps the peace until it is `on`

  bool on = false;  // a hit has roused it, or a partner, or its area

  void fields(Fields& f) override;
  void validate(Problems& problems) override;
  bool breakPeace() override { return neutral && !std::exchange(on, true); }

 protected:
  bool staysAway() const override;
  void GetRoleAttributes() override;
  void wasHit() override;
  void everySecond() override;
  bool isEngaged() const override { return Boss::isEngaged() && !isPeaceful(); }
  void introduce() override;
  void pay() override;
  void recordKill() override;

  bool isPeaceful() const { return neutral && !on; }
};
