#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"

namespace brindlow {

struct ItemDataPair {
  RECORD(ItemDataPair, "Item");
  std::string name, item;
};

struct ItemCategory {
  RECORD(ItemCategory, "Category");
  std::string name;
  std::vector<ItemDataPair> items;
};

// What the platform knows of one part of a model.
struct ItemData {
  RECORD(ItemData, "Data");
  std::string name;
  std::vector<ItemCategory> categories;
};

}  // namespace brindlow
