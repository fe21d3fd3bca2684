#pragma once
// Finds the boxes that meet a box: cells of 2 × 2 units that repeat every 128.
#include <vector>

#include "engine/shapes.h"

namespace engine {

class Grid {
 public:
  void clear() { all_.clear(); }
  void add(int id, const Box& box) { all_.push_back({box, id}); }

  void build() {
    first_.assign(kSide * kSide + 1, 0);
    large_.clear();
    for (const Entry& entry : all_) {
      if (isLarge(entry.box))
        large_.push_back(entry);
      else
        eachCell(entry.box, [&](int cell, int, int) { ++first_[cell]; });
    }
    int sum = 0;
    for (int& count : first_) count = sum += count;
    entries_.resize(sum);
    for (const Entry& entry : all_)
      if (!isLarge(entry.box)) eachCell(entry.box, [&](int cell, int, int) { entries_[--first_[cell]] = entry; });
  }

  // Calls once for each box that meets this one.
  template <class Call>
  void each(const Box& box, Call&& call) const {
    if (all_.empty()) return;
    const bool large = isLarge(box);
    for (const Entry& entry : large ? all_ : large_)
      if (entry.box.meets(box)) call(entry.id);
    if (large) return;
    eachCell(box, [&](int cell, int x, int y) {
      for (int i = first_[cell]; i < first_[cell + 1]; ++i) {
        const Box& other = entries_[i].box;  // it counts where the lower left corner of the common box lies
        if (other.meets(box) && cellOf(std::max(box.left, other.left)) == x &&
            cellOf(std::max(box.bottom, other.bottom)) == y)
          call(entries_[i].id);
      }
    });
  }

 private:
  static constexpr int kSide = 64;
  struct Entry {
    Box box;
    int id;
  };

  static bool isLarge(const Box& box) {
    return !(box.right - box.left <= 24 && box.top - box.bottom <= 24 && std::abs(box.left) < 1e8f &&
             std::abs(box.bottom) < 1e8f);
  }
  static int cellOf(float place) { return int(double(place) * 0.5 + (1 << 27)); }

  template <class Call>
  static void eachCell(const Box& box, Call&& call) {
    const int left = cellOf(box.left), right = cellOf(box.right), top = cellOf(box.top);
    for (int y = cellOf(box.bottom); y <= top; ++y)
      for (int x = left; x <= right; ++x) call((y & (kSide - 1)) * kSide + (x & (kSide - 1)), x, y);
  }

  std::vector<Entry> all_, large_, entries_;
  std::vector<int> first_;
};

}  // namespace engine
