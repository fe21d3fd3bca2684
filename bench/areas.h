#pragma once
#include <map>
#include <string>

#include "core/Locations.h"
#include "engine/engine.h"

inline std::map<std::string, std::string> oneArrivalOfEachArea() {
  std::map<std::string, std::string> arrivals;
  for (const std::string& arrival : dataFilesIn("arrivals"))
    if (const std::string area = "Scene_" + arrival.substr(arrival.find("_To_") + 4); Location{area, arrival}.exists())
      arrivals.try_emplace(area, arrival);
  return arrivals;
}
