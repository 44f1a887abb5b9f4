/*
 * Finds step records by binary search in an index sorted by step id, while the records themselves
 * stay in order of insertion. Copies share both through one pointer, and Edit clones them first if
 * another copy exists. As Edit hands out a reference that is changed later, the list of selection
 * steps is brought up to date only on the next call that needs it.
 */
#include "guides/model/records/StepDataCollection.h"

#include <atomic>

#include "engine/core/Log.h"

namespace brindlow::Data {

StepDataCollection::StepDataCollection(Records records) {
  std::vector<Place>& places = shared_->places;
  places.reserve(records.size());
  for (const StepData& record : records) places.push_back({record.StepId(), static_cast<uint32_t>(places.size())});
  // Stable, so that the earlier of two records for a step comes first and is the one that unique
  // keeps. Records for steps B, A, B give the places A1, B0, B2, of which B2 is dropped.
  std::ranges::stable_sort(places, {}, &Place::stepId);
  const auto repeated = std::ranges::unique(places, {}, &Place::stepId);
  for (size_t i = 0; i < repeated.size(); ++i) engine::Log::Error("[Guide] An object has two entries for one step");
  places.erase(repeated.begin(), repeated.end());
  for (const StepData& record : records)
    if (record.SelectionRequirement()) selectionSteps_.push_back(record.StepId());
  shared_->records = std::move(records);
}

const StepData* StepDataCollection::Find(engine::Guid stepId) const {
  const auto place = std::ranges::lower_bound(shared_->places, stepId, {}, &Place::stepId);
  return place != shared_->places.end() && place->stepId == stepId ? &shared_->records[place->index] : nullptr;
}

const StepData& StepDataCollection::Read(engine::Guid stepId) {
  const StepData* record = Find(stepId);
  return record ? *record : Edit(stepId);
}

StepData& StepDataCollection::Edit(engine::Guid stepId) {
  // Must run before lastEdited_ moves on, or a changed flag of the previous record would be
  // missed.
  NoteLastEdit();
  if (shared_.use_count() > 1) shared_ = std::make_shared<Contents>(*shared_);
  std::atomic_thread_fence(std::memory_order_acquire);  // a worker may just have ended the last other copy

  auto& [records, places] = *shared_;
  auto place = std::ranges::lower_bound(places, stepId, {}, &Place::stepId);
  if (place == places.end() || place->stepId != stepId) {
    // The record goes to the end and only its place is sorted in, so the indexes of the other
    // places stay valid.
    place = places.insert(place, {stepId, static_cast<uint32_t>(records.size())});
    records.emplace_back(stepId, false);
  }
  lastEdited_ = place->index;
  return records[place->index];
}

const std::vector<engine::Guid>& StepDataCollection::StepsRequiringSelection() {
  NoteLastEdit();
  return selectionSteps_;
}

// Erases before adding, so a step isn't listed twice. lastEdited_ stays set, since the caller may
// still change the record through its reference.
void StepDataCollection::NoteLastEdit() {
  if (!lastEdited_) return;
  const StepData& record = shared_->records[*lastEdited_];
  std::erase(selectionSteps_, record.StepId());
  if (record.SelectionRequirement()) selectionSteps_.push_back(record.StepId());
}

StepDataCollection::Records SkipEmptySteps(StepDataCollection::Records records) {
  const size_t skipped = std::erase_if(records, [](const StepData& record) { return record.StepId().IsEmpty(); });
  for (size_t i = 0; i < skipped; ++i) engine::Log::Error("Empty StepID! Skipping step...");
  return records;
}

}  // namespace brindlow::Data
