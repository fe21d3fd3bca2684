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
    unsorted_.clear();
    for (const Entry& entry : all_) {
      if (isLarge(entry.box))
        large_.push_back(entry);
      else
        eachCell(entry.box, [&](std::uint16_t cell, std::uint16_t rim) {
          ++first_[cell];
          unsorted_.push_back({entry.box, entry.id, cell, rim});
        });
    }
    int sum = 0;
    for (int& count : first_) count = sum += count;
    entries_.resize(sum);
    for (const Entry& entry : unsorted_) entries_[--first_[entry.cell]] = entry;
  }

  // Calls once for each box that meets this one.
  template <class Call>
  void each(const Box& box, Call&& call) const {
    if (all_.empty()) return;
    const bool large = isLarge(box);
    for (const Entry& entry : large ? all_ : large_)
      if (entry.box.meets(box)) call(entry.id);
    if (large) return;
    eachCell(box, [&](int cell, int rim) {
      for (int i = first_[cell]; i < first_[cell + 1]; ++i)
        if (entries_[i].counts(box, rim)) call(entries_[i].id);
    });
  }

  // Calls once for each two of its own boxes that meet.
  template <class Call>
  void eachPair(Call&& call) const {
    for (const Entry& large : large_)
      for (const Entry& other : all_)
        if (large.box.meets(other.box) && (large.id < other.id || !isLarge(other.box))) call(large.id, other.id);
    for (std::size_t i = 0; i < entries_.size(); ++i) {
      const Entry& one = entries_[i];
      for (int k = int(i) + 1; k < first_[one.cell + 1]; ++k)
        if (entries_[k].counts(one.box, one.rim)) call(one.id, entries_[k].id);
    }
  }

 private:
  static constexpr int kSide = 64;
  enum Rim { LeftColumn = 1, BottomRow = 2 };

  struct Entry {
    Box box;
    int id;
    std::uint16_t cell = 0, rim = 0;

    // Two boxes may share several cells; they count in the one that holds the lower left corner of what they share.
    bool counts(const Box& other, int otherRim) const {
      return box.meets(other) & ((rim | otherRim) == (LeftColumn | BottomRow));
    }
  };

  static bool isLarge(const Box& box) {
    return !(box.right - box.left <= 24 && box.top - box.bottom <= 24 && std::abs(box.left) < 1e8f &&
             std::abs(box.bottom) < 1e8f);
  }
  static int cellOf(float place) { return int(double(place) * 0.5 + (1 << 27)); }

  template <class Call>
  static void eachCell(const Box& box, Call&& call) {
    const int left = cellOf(box.left), right = cellOf(box.right), bottom = cellOf(box.bottom), top = cellOf(box.top);
    for (int y = bottom; y <= top; ++y)
      for (int x = left; x <= right; ++x)
        call((y & (kSide - 1)) * kSide + (x & (kSide - 1)), (x == left) * LeftColumn | (y == bottom) * BottomRow);
  }

  std::vector<Entry> all_, large_, unsorted_, entries_;
  std::vector<int> first_;
};

}  // namespace engine
