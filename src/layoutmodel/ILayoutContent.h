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
  virtual engine::Task<> PrepareSave() { co_return; }  // what must be waited for, such as uploads
  // Sets its own entry, or empties it. Tool lines are read by a worker afterwards: hand over a copy.
  virtual void WriteTo(LayoutPackage& package) = 0;
  virtual std::string UnsavedChanges() const { return {}; }  // a warning for the user who leaves; empty: none
};

}  // namespace brindlow
