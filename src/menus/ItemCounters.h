#pragma once
// The two counters of the town page that sell items. A row opens the buy popup.

#include "menus/counters/Stock.h"

class ItemCounter : public Component {
 public:
  void fields(Fields& f) override;
  void validate(Problems& problems) override;

 protected:
  // Fills the rows with this town's stock, unless they are filled already.
  void fillOnce(bool& isFilled);

 private:
  Stock<std::string> stock;
  Ref<Object> row;
};

class UI_2Jqv_TankItems : public ItemCounter {
 public:
  static inline bool on = false;  // the rows are filled; the town page clears it

  void created() override { on = false; }
  void lateFrame() override { fillOnce(on); }
};

class UI_2Jqv_HumanItems : public ItemCounter {
 public:
  static inline bool on = false;  // likewise

  void created() override { on = false; }
  void lateFrame() override { fillOnce(on); }
};
