#include "items/Catalogue.h"

#include <algorithm>
#include <set>

#include "engine/draw/screen.h"
#include "engine/platform.h"

namespace {

using Column = Catalogue::Column;

const std::string& idOf(const Node& row) {
  const Node* id = row.find("id");
  if (!id) row.fail("the row has no id");
  return id->text;
}

void writeCell(const std::string& id, const Column& column, std::string_view value) {
  Store& store = column.isProtected ? secure() : plain();
  const std::string key = join(id, '_', column.name);
  switch (column.type) {
    case Column::Text: return store.setText(key, value);
    case Column::Int: return store.setInt(key, parseInt(value).value_or(0));
    case Column::Float: return store.setFloat(key, parseFloat(value).value_or(0));
  }
}

bool fits(const Node& cell, Column::Type type) {
  if (!cell.isScalar()) return false;
  if (type == Column::Int) return parseInt(cell.text).has_value();
  return type == Column::Text || parseFloat(cell.text).has_value();
}

}  // namespace

bool Catalogue::update(bool force, void (*finish)()) const {
  if (!force && plain().getText(versionKey) == platform::version()) return false;

  for (const Node& row : dataFile(table).items) {
    const std::string& id = idOf(row);
    for (const Column& column : columns) {
      if (const Node* cell = row.find(column.name))
        writeCell(id, column, cell->text);
      else if (gaps == Gaps::Zero)
        writeCell(id, column, "");
    }
  }
  if (finish) finish();
  plain().setText(versionKey, platform::version());
  return true;
}

std::vector<std::string> Catalogue::ids() const {
  std::vector<std::string> all;
  for (const Node& row : dataFile(table).items) all.push_back(idOf(row));
  return all;
}

bool Catalogue::has(const std::string& id) const {
  return std::ranges::any_of(dataFile(table).items, [&](const Node& row) { return idOf(row) == id; });
}

void Catalogue::check(Problems& problems, const char* iconPrefix) const {
  std::set<std::string> seen;
  for (const Node& row : dataFile(table).items) {
    problems.require(seen.insert(idOf(row)).second, join(row.where(), ": ", idOf(row), " stands twice"));
    problems.require(screen::hasArt(iconPrefix + idOf(row)),
                     join(row.where(), ": there is no picture ", iconPrefix, idOf(row)));
    for (const Node& cell : row.items) {
      if (cell.key == "id") continue;
      const auto column = std::ranges::find_if(columns, [&](const Column& known) { return cell.key == known.name; });
      if (column == columns.end())
        problems.add(join(cell.where(), ": there is no column ", cell.key));
      else if (!fits(cell, column->type))
        problems.add(join(cell.where(), ": ", cell.key, " cannot be \"", cell.text, '"'));
    }
  }
}
