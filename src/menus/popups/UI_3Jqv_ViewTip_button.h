#pragma once

#include <string>

#include "engine/engine.h"

// Opens the catalogue's card of the item or part model in a shop's row. It lies unseen over the row; only its
// icon shows, if it has one.
class UI_3Jqv_ViewTip_button : public Component {
 public:
  std::string ViewTipID;
  std::string ViewTipType;  // "Items", or the kind of a part

  void Input(const std::string& obj, const std::string& other);
  void created() override;
  void pressed() override;
};
