#pragma once

#include "engine/engine.h"
#include "items/TankParts.h"

struct Catalogue;

// A component that puts the models of one kind of tank part into the plain store, where everybody else reads them.
class PartCatalogue : public Component {
 public:
  bool SaveData = false;  // rewrite the table although the version is the same

  static const Catalogue& of(parts::Kind kind);

  void fields(Fields& f) override { f("SaveData", SaveData); }

 protected:
  void writeModels(parts::Kind kind);
};

class Player_Zhupao : public PartCatalogue {
 public:
  void started() override { writeModels(parts::Kind::Zhupao); }
};

class Player_Fupao : public PartCatalogue {
 public:
  void started() override { writeModels(parts::Kind::Fupao); }
};

class Player_SE : public PartCatalogue {
 public:
  void started() override { writeModels(parts::Kind::Se); }
};
