// The plantation of the fog town. The world's clock earns growth points wherever the player is; while he is here they
// become plants, and a bed whose plant he has pulled is empty again.
#include <utility>

#include "core/Game_EventTimer.h"
#include "core/Pacing.h"
#include "engine/engine.h"

namespace {

constexpr const char* kPlotsKey = "Save_FogGame_PlantNum";
constexpr std::size_t kStoredLength = 103;  // the first character is no plot, and those after the last never grow
constexpr int kLastPlot = 81;
constexpr char kEmpty = '0';
constexpr std::string_view kKindByRoll = "13211";
constexpr float kPassSeconds = 3;

void setPool(int points) { plain().setInt("Save_FogGame_PlantTemp", Game_EventTimer::Save_FogGame_PlantTemp = points); }

}  // namespace

class Map_FogGame_Plant : public Component {
 public:
  void fields(Fields& f) override {
    f("Plant_TagObj", Plant_TagObj);
    f.required("rows", rows);
  }

  void validate(Problems& problems) override {
    problems.require(Plant_TagObj.size() == 3, "Plant_TagObj needs the plants of the three kinds");
    problems.require(!rows || beds().size() <= kLastPlot, "there are more beds than plots");
  }

  void started() override {
    for (Object* bed : beds()) plots.push_back({.Plant_Csys = *bed, .Plant_obj = nullptr});
    Save_FogGame_PlantNum = plain().getText(kPlotsKey);
    if (Save_FogGame_PlantNum.size() >= kStoredLength) return;
    if (Save_FogGame_PlantNum.empty()) Save_FogGame_PlantNum += '1';
    Save_FogGame_PlantNum.resize(kStoredLength, kEmpty);
    plain().setText(kPlotsKey, Save_FogGame_PlantNum);
  }

  void lateFrame() override {
    // Plants that go with the area have not been pulled.
    if (object().isDoomed() || !hasPassed(ReTurnCD, kPassSeconds)) return;
    grow();
    show();
  }

 private:
  struct Plot {
    Ref<Object> Plant_Csys, Plant_obj;
    bool Plant_on = false;  // it has shown a plant during this visit
  };

  std::vector<Object*> beds() const {
    std::vector<Object*> all;
    for (const Object* row : rows->children())
      for (Object* bed : row->children()) all.push_back(bed);
    return all;
  }

  void set(int plot, char kind) {
    Save_FogGame_PlantNum[plot] = kind;
    plain().setText(kPlotsKey, Save_FogGame_PlantNum);
  }

  // The farther a bed, the more points must be saved up before it bears.
  void grow() {
    const int& pool = Game_EventTimer::Save_FogGame_PlantTemp;
    for (int plot = 1; plot <= kLastPlot && plot < pool; ++plot) {
      if (Save_FogGame_PlantNum[plot] != kEmpty) continue;
      set(plot, kKindByRoll[randomInt(0, int(kKindByRoll.size()))]);
      setPool(pool - 1);
    }
    if (Save_FogGame_PlantNum.find(kEmpty, 1) <= kLastPlot) return;
    setPool(0);
    plain().setInt("Save_FogGame_Plant_timer", Game_EventTimer::Save_FogGame_Plant_timer = 0);
  }

  void show() {
    for (int number = 1; number <= int(plots.size()); ++number) {
      Plot& plot = plots[number - 1];
      const char Lv = Save_FogGame_PlantNum[number];
      if (plot.Plant_obj || Lv == kEmpty) continue;
      if (std::exchange(plot.Plant_on, true))
        set(number, kEmpty);
      else if (Lv >= '1' && Lv <= '3')
        plot.Plant_obj = instantiate(*Plant_TagObj[Lv - '1'], plot.Plant_Csys->place(), 0, &object());
    }
  }

  std::vector<Ref<Object>> Plant_TagObj;  // the plants of the kinds "1" to "3"
  Ref<Object> rows;                       // its children are rows, theirs the beds, in the order of their numbers
  std::vector<Plot> plots;
  std::string Save_FogGame_PlantNum;
  float ReTurnCD = kPassSeconds;
};
COMPONENT(Map_FogGame_Plant);
