#include "core/Arrival.h"

COMPONENT(Arrival);

namespace {

bool isArea(const std::string& id) { return hasTemplate(areaPath(id)); }

std::string areaByName(std::string name) {
  for (const std::string_view prefix : {"OutDian_", "Scene_"})
    if (name.starts_with(prefix)) name.erase(0, prefix.size());
  const std::size_t to = name.find("_To_");
  if (to == name.npos) return {};
  const std::string area = "Scene_" + (name.ends_with("_To_Out") ? name.substr(0, to) : name.substr(to + 4));
  const bool isSide = (area.ends_with("_Up") || area.ends_with("_Down")) && !isArea(area);
  return isSide ? area.substr(0, area.rfind('_')) : area;
}

const DataCheck check("arrivals", [](Problems& problems) {
  for (const std::string& arrival : dataFilesIn("arrivals"))
    if (const std::string area = Arrival::areaOf(arrival); !area.empty())
      problems.require(isArea(area),
                       join(arrival, " lies in ", area, ", which is missing (or give it `Arrival: {area: …}`)"));
  for (const KnownTown& town : knownTowns())
    if (const std::string fault = Arrival::faultOf(town.gate); !fault.empty()) problems.add(fault);
});

}  // namespace

std::string Arrival::areaOf(const std::string& arrival) {
  const Object* file = findTemplate(arrivalPath(arrival));
  const Arrival* own = file ? file->find<Arrival>() : nullptr;
  return own && !own->area.empty() ? own->area : file ? areaByName(arrival) : "";
}

std::string Arrival::faultOf(const Location& target) {
  if (!target.exists()) return join(target.area, " or its arrival ", target.arrival, " is missing");
  const std::string area = areaOf(target.arrival);
  return area.empty() || area == target.area ? "" : join(target.arrival, " lies in ", area, ", not in ", target.area);
}

void Arrival::fields(Fields& f) {
  f("area", area);
  f("apart", apart);
}
