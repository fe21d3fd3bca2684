#pragma once

#include <map>
#include <string>

#include "engine/engine.h"

// The town page: a tab for each service, and behind the chosen one its clerk and its counter. Who offers what stands
// in data/tables/town_services.yaml.
class UI_qv_town : public Component {
 public:
  static inline int Tag_Num = 0;       // the chosen tab; 0 is the first
  static inline bool Refresh = false;  // request: clear the page and lay it out anew

  void lateFrame() override;
  void disabled() override { endRemark(); }

 private:
  static constexpr int kNoTab = 999'999'999;

  int Tag_Num_Now = kNoTab;                     // the tab laid out last
  std::string clerk;                            // of that tab
  std::map<std::string, Ref<Object>> counters;  // by template, each made when it is first shown

  void clear();
  void layOut();
  void openService(const std::string& name);
  void endRemark() const;
};
