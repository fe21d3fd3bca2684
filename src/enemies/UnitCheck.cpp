/*
 * Cross-checks the unit data: each named slot must have a template, each unit must be named by a
 * slot or a data file, and icons must exist. isKillName searches the same unit templates for a
 * Kill name.
 */
#include "enemies/UnitCheck.h"

#include <algorithm>
#include <cctype>

#include "enemies/Enemy.h"
#include "enemies/Npc_all.h"
#include "engine/draw/art.h"

namespace {

std::set<std::string> slotNames() {
  std::set<std::string> names;
  // Counting starts at 1, so slot 0 is never checked; names shared by slots merge in the set.
  for (int slot = 1; slot < Npc_all::slotCount(); ++slot) names.insert(Npc_all::nameOf(slot));
  return names;
}

// The templates of a folder that can stand by themselves.
std::vector<const Object*> templatesIn(const std::string& folder) {
  std::vector<const Object*> templates;
  for (const std::string& name : dataFilesIn(folder))
    if (!dataFile(join(folder, '/', name)).find("abstract")) templates.push_back(&load(name));
  return templates;
}

bool refersTo(const Node& node, const std::string& name) {
  // The whole text must match: "Npc_ant_1" is not found inside "Npc_ant_10".
  return node.text == name || std::ranges::any_of(node.items, [&](const Node& item) { return refersTo(item, name); });
}

bool isNamedInData(const std::string& name) {
  // With "units" listed, a unit that only another unit's file names, such as an amoeba's next
  // generation, still counts as used.
  for (const char* folder : {"areas", "effects", "props", "scenes", "tables", "units", "weapons", "world"})
    for (const std::string& file : dataFilesIn(folder))
      if (refersTo(dataFile(join(folder, '/', file)), name)) return true;
  return false;
}

// Files in small letters are parts of others.
bool isUnit(const Object& file) {
  // The prefix suffices without a Fighter. The cast matters because isupper is undefined for
  // negative chars.
  return file.name.starts_with("Npc_") ||
         (std::isupper(static_cast<unsigned char>(file.name[0])) && file.find<Fighter>());
}

const DataCheck check("units", [](Problems& problems) {
  const std::set<std::string> slots = slotNames();
  for (const std::string& name : slots)
    problems.require(hasTemplate(name), join("data/tables/unit_slots.yaml names ", name, ", which is missing"));

  for (const char* folder : {"units", "areas"})
    for (const Object* file : templatesIn(folder)) {
      // Set before the checks below, so that their problems are laid to this file.
      problems.subject = dataFile(join(folder, '/', file->name)).where();
      if (isUnit(*file))
        problems.require(slots.contains(file->name) || isNamedInData(file->name),
                         "neither a slot of data/tables/unit_slots.yaml nor any other file names this unit");
      file->eachBelow<RoleAttributes>([&](const RoleAttributes& stats) { Art::require(problems, stats.IconName); });
    }
});

}  // namespace

bool isKillName(const std::string& name) {
  // Accepted even if no unit has it as its Kill.
  if (name == "Boss_All") return true;
  return std::ranges::any_of(templatesIn("units"), [&](const Object* unit) {
    const Enemy* enemy = unit->findBelow<Enemy>();
    return enemy && enemy->Kill == name;
  });
}
