/*
 * Holds a part's name, glove setting and optional movement limits on top of its step records.
 * Derived classes read the steps in their own way and pass them in.
 */
#pragma once

#include <optional>

#include "guides/model/records/Constraints.h"
#include "guides/model/records/StepDataCollection.h"

namespace brindlow::Data {

// What the records of components and assembly nodes have in common.
class PartRecord : public SteppedRecord {
  TEXT_PROPERTY(Name)
  PROPERTY(bool, GloveRequired)

 public:
  const std::optional<Data::Constraints>& Constraints() const { return constraints_; }
  // Replaces the earlier limits as a whole.
  void SaveConstraints(const Data::Constraints& constraints) { constraints_ = constraints; }

 protected:
  // For parts made from scene objects, whose constructors set the name afterwards.
  PartRecord() = default;
  // Read can be any type with Name, RequiresGlove and Constraints.
  template <class Read>
  PartRecord(const Read& read, StepDataCollection::Records steps)
      : SteppedRecord(std::move(steps)),
        Name_(read.Name),
        GloveRequired_(read.RequiresGlove.Read()),
        constraints_(read.Constraints) {}

 private:
  std::optional<Data::Constraints> constraints_;
};

}  // namespace brindlow::Data
