#include "engine/engine.h"
#include "engine/ui/ui.h"

namespace {

// Empty cells under a list, so that a short one does not leave the page bare.
class Shelf : public Component {
 public:
  void fields(Fields& f) override {
    f("cell", cell);
    f("cells", cells);
  }
  void created() override { ui::rows(object(), *cell, cells); }

 private:
  Ref<Object> cell;
  int cells = 0;
};
COMPONENT(Shelf);

}  // namespace
