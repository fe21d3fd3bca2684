#pragma once

#include "engine/engine.h"

// A component that puts the models of one kind of tank part into the plain store, where everybody
// else reads them. It does so only when the application version has changed.
class PartCatalogue : public Component {
 public:
  bool SaveData = false;  // rewrite the table although the version is the same

  void fields(Fields& f) override { f("SaveData", SaveData); }
};

class Player_Zhupao : public PartCatalogue {
 public:
  void started() override;
};

class Player_Fupao : public PartCatalogue {
 public:
  void started() override;
};

class Player_SE : public PartCatalogue {
 public:
  void started() override;
};
