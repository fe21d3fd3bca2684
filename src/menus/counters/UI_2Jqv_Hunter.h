#pragma once

#include <string>

#include "engine/engine.h"

struct Bounty;

// The hunter office: a board of wanted posters, and the counter at which a bounty is claimed, once. The bosses stand in
// data/tables/bounties.yaml.
class UI_2Jqv_Hunter : public Component {
 public:
  static inline bool ReTurn = false;    // request: show the chosen boss anew
  static inline std::string Wanted_Id;  // the chosen boss

  void fields(Fields& f) override { f("button_WantedSelect", button_WantedSelect); }
  void created() override;
  void enabled() override { refresh(); }
  void lateFrame() override;

 private:
  Ref<Object> button_WantedSelect;  // template of an entry of the board

  void refresh();
  void showPoster(const Bounty& boss);
  void showRecords(const Bounty& boss);
};
