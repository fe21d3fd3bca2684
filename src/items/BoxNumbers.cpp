// Two boxes of the world with one number would be emptied together: the validator looks for such pairs.
#include <map>

#include "items/Items_Collection_GetBox.h"
#include "items/Items_Display_GetBox.h"
#include "items/Items_Hide_GetBox.h"

namespace {

const DataCheck check("box numbers", [](Problems& problems) {
  std::map<std::string, std::string> areaOfBox;
  for (const std::string& name : dataFilesIn("areas")) {
    const Object* area = name.starts_with("Scene_") ? findTemplate("Scene/Scene_all/" + name) : nullptr;
    if (!area) continue;
    const auto claim = [&](const char* kind, int number) {
      const auto [first, isNew] = areaOfBox.emplace(join(kind, ' ', number), name);
      problems.require(isNew, join(first->first, " stands in ", first->second, " and in ", name));
    };
    area->eachBelow<Items_Display_GetBox>([&](const auto& chest) { claim("chest", chest.This_Num); });
    area->eachBelow<Items_Hide_GetBox>([&](const auto& cache) { claim("cache", cache.This_Num); });
    area->eachBelow<Items_Collection_GetBox>([&](const auto& spot) {
      if (spot.SaveID != 0) claim("collection spot", spot.SaveID);
    });
  }
});

}  // namespace
