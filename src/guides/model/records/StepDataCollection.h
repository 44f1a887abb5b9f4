#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "guides/model/records/StepData.h"

namespace brindlow::Data {

// An object's step records by step id, in the order of insertion. A copy shares them until either side changes one:
// that is how a save takes a large guide to its worker at once.
class StepDataCollection {
 public:
  using Records = std::deque<StepData>;

  StepDataCollection() = default;
  explicit StepDataCollection(Records records);  // of two for the same step the first counts

  const Records& All() const { return shared_->records; }
  const StepData* Find(engine::Guid stepId) const;
  bool Contains(engine::Guid stepId) const { return Find(stepId) != nullptr; }

  // For a step without a record, both add a hidden one first.
  const StepData& Read(engine::Guid stepId);
  StepData& Edit(engine::Guid stepId);  // good until the next call

  // The steps whose record requires selection, without a walk through all records.
  const std::vector<engine::Guid>& StepsRequiringSelection();

 private:
  struct Place {
    engine::Guid stepId;
    uint32_t index;
  };
  struct Contents {
    Records records;
    std::vector<Place> places;  // sorted by step id
  };

  void NoteLastEdit();

  std::shared_ptr<Contents> shared_ = std::make_shared<Contents>();
  std::vector<engine::Guid> selectionSteps_;  // up to date but for lastEdited_
  std::optional<uint32_t> lastEdited_;
};

// The base of the records of objects that change from step to step.
class SteppedRecord {
 public:
  SteppedRecord(const SteppedRecord&) = delete;

  StepData& GetStepData(engine::Guid stepId) { return steps_.Edit(stepId); }
  const StepData& ReadStepData(engine::Guid stepId) { return steps_.Read(stepId); }
  const std::vector<engine::Guid>& StepsRequiringSelection() { return steps_.StepsRequiringSelection(); }
  const StepDataCollection& StepRecords() const { return steps_; }
  StepDataCollection StepDataOutputForSaving() const { return steps_; }

 protected:
  SteppedRecord() = default;
  explicit SteppedRecord(StepDataCollection::Records records) : steps_(std::move(records)) {}
  ~SteppedRecord() = default;

 private:
  StepDataCollection steps_;
};

// A step record for each entry of a document. `context` is what that kind of entry needs besides.
template <class Entry, class... Context>
StepDataCollection::Records ReadSteps(const std::vector<Entry>& entries, const Context&... context) {
  StepDataCollection::Records records;
  for (const Entry& entry : entries) records.emplace_back(entry, context...);
  return records;
}

// Drops the records that name no step, with an error in the log for each.
StepDataCollection::Records SkipEmptySteps(StepDataCollection::Records records);

}  // namespace brindlow::Data
