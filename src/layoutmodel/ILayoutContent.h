#pragma once

#include <string>
#include <string_view>

#include "engine/core/Routine.h"

namespace brindlow {

struct LayoutPackage;

// A feature with an entry of its own in the layout package, added with BaseComponentManager::AddContent. An entry
// that no feature owns is saved as it was read.
class ILayoutContent {
 public:
  virtual ~ILayoutContent() = default;

  virtual std::string_view PackageEntry() const = 0;  // one of LayoutPackage's names
  virtual void ReadFrom(const LayoutPackage& stored) = 0;
  virtual engine::Task<> PrepareSave() { co_return; }  // asynchronous work that a save depends on, such as uploads
  // Writes the feature's entry, or clears it. A worker reads the package afterwards, so pass copies of data that may
  // still change.
  virtual void WriteTo(LayoutPackage& package) = 0;
  // Before the save of a user who leaves: takes what they have not yet decided to keep into the layout.
  virtual void KeepUnfinishedWork() {}
};

}  // namespace brindlow
