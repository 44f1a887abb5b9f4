#include "review/checklists/ChecklistStep.h"

#include <fmt/ranges.h>

#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "review/checklists/ChecklistsManager.h"
#include "shell/StringExtensions.h"
#include "shell/VectorExtensions.h"

using namespace engine;

namespace brindlow {

using Change = ChecklistModificationType;

FIELDS(ChecklistStep, FIELD(Summary), FIELD(Description), FIELD(StepStatus), FIELD(PinPosition), FIELD(PinRotation),
       FIELD(Comment), FIELD(AttachedSessionCommentGUID),
       FIELD(LinkedPartsComponentInstanceIDs).Flat("LinkedPartsComponentInstanceIDs"))

void ChecklistStep::Initialise(const std::shared_ptr<brindlow::Checklist>& parent) {
  checklist_ = parent;
  initial_ = TrackedValues();
  linkedParts_.clear();
  pendingIds_ = LinkedPartsComponentInstanceIDs;
  initialIds_ = {pendingIds_.begin(), pendingIds_.end()};
}

void ChecklistStep::InitialiseAsAdhoc(const std::shared_ptr<brindlow::Checklist>& parent) {
  Summary = "Checklist Step";
  Description.clear();
  Initialise(parent);
}

int ChecklistStep::StepIndex() const {
  const auto checklist = Checklist();
  return checklist ? checklist->IndexOf(*this) : -1;
}

std::string ChecklistStep::GetStepNumberText() const {
  const int index = StepIndex();
  return fmt::format("Step {} / {}", index < 0 ? "?" : NumberText(index + 1),
                     Checklist() ? Checklist()->StepCount() : 0);
}

void ChecklistStep::SetStepStatus(brindlow::StepStatus status) {
  if (std::exchange(StepStatus, status) != status) NotifyEdited(Change::StepStatus);
}

void ChecklistStep::SetText(std::string& field, const std::string& text, Change type) {
  if (field == text) return;
  field = text;
  NotifyEdited(type);
}

void ChecklistStep::SetSummary(const std::string& text) {
  SetText(Summary, text, Change::StepSummary);
}

void ChecklistStep::SetDescription(const std::string& text) {
  SetText(Description, text, Change::StepDescription);
}

void ChecklistStep::SetComment(const std::string& text) {
  SetText(Comment, text, Change::StepTextComment);
}

void ChecklistStep::SetAttachedSessionCommentGUID(const std::string& id) {
  AttachedSessionCommentGUID = id;
  NotifyEdited(Change::StepLinkedSessionComment);
}

bool ChecklistStep::HasAttachedSessionComment() const {
  return !Guid::Parse(AttachedSessionCommentGUID).value_or(Guid()).IsEmpty();
}

bool ChecklistStep::GetStepModifiedStatus() const {
  return TrackedValues() != initial_;
}

void ChecklistStep::NotifyEdited(Change type) {
  if (ChecklistsManager::Instance) ChecklistsManager::Instance->NotifyStepEdited(*this, type);
}

// The pin -------------------------------------------------------------------------------------------------

void ChecklistStep::SetPinTransform(Vec3 position, Vec3 rotation) {
  PinPosition = VectorExtensions::ToFullString(position);
  PinRotation = VectorExtensions::ToFullString(rotation);
  NotifyEdited(Change::StepPinTransform);
}

void ChecklistStep::SetPinTransformFromCSVString(std::string_view text) {
  const std::vector<std::string_view> parts = Split(text, ',');
  if (parts.size() < 6) return;
  const auto number = [&](size_t i) { return StringExtensions::ToFloat(parts[i]); };
  SetPinTransform({number(0), number(1), number(2)}, {number(3), number(4), number(5)});
}

// Linked parts --------------------------------------------------------------------------------------------

bool ChecklistStep::IsLinked(const ComponentInstance& component) const {
  return std::ranges::any_of(linkedParts_, [&](const auto& part) { return part.Get() == &component; });
}

void ChecklistStep::AddLinkedPart(ComponentInstance& component) {
  if (IsLinked(component)) return;
  linkedParts_.emplace_back(&component);
  LinkedPartsChanged();
}

void ChecklistStep::RemoveLinkedPart(const ComponentInstance& component) {
  if (std::erase_if(linkedParts_, [&](const auto& part) { return part.Get() == &component; })) LinkedPartsChanged();
}

void ChecklistStep::UnlinkAllParts() {
  pendingIds_.clear();
  while (!linkedParts_.empty()) {
    linkedParts_.pop_back();
    LinkedPartsChanged();
  }
}

void ChecklistStep::RemoveNullParts() {
  if (std::erase_if(linkedParts_, [](const auto& part) { return !part; })) LinkedPartsChanged();
}

void ChecklistStep::AddLinkedPartByInstanceID(int id) {
  std::erase(pendingIds_, id);
  if (ComponentInstance* component = FindComponent(id))
    AddLinkedPart(*component);
  else
    pendingIds_.push_back(id);
}

void ChecklistStep::NotifyComponentInstanceAvailable(int id) {
  if (std::ranges::count(pendingIds_, id)) AddLinkedPartByInstanceID(id);
}

void ChecklistStep::LinkComponentInstanceFromIDs() {
  for (const int id : std::vector(pendingIds_)) AddLinkedPartByInstanceID(id);
}

std::vector<int> ChecklistStep::PresentIds() const {
  std::vector<int> ids;
  for (const ComponentInstance* part : linkedParts_)
    if (part) ids.push_back(part->InstanceId());
  return ids;
}

std::vector<int> ChecklistStep::PresentAndPendingIds() const {
  std::vector<int> ids = PresentIds();
  ids.insert(ids.end(), pendingIds_.begin(), pendingIds_.end());
  return ids;
}

void ChecklistStep::SaveLinkedPartComponentInstanceIDs() {
  LinkedPartsComponentInstanceIDs = PresentAndPendingIds();
}

std::string ChecklistStep::GetHighlightedPartsInstanceIDCSVString() const {
  return fmt::format("{}", fmt::join(PresentIds(), ","));
}

void ChecklistStep::SetLinkedPartsByInstanceIDCSVString(std::string_view text) {
  linkedParts_.clear();
  pendingIds_.clear();
  for (const std::string_view part : Split(text, ','))
    if (const std::optional<int> id = ParseInt(part)) AddLinkedPartByInstanceID(*id);
  if (linkedParts_.empty()) LinkedPartsChanged();
}

bool ChecklistStep::HaveLinkedPartsChanged() const {
  const std::vector<int> ids = PresentAndPendingIds();
  return std::set(ids.begin(), ids.end()) != initialIds_;
}

void ChecklistStep::LinkedPartsChanged() {
  SaveLinkedPartComponentInstanceIDs();
  NotifyEdited(Change::StepLinkedPartsChanged);
}

}  // namespace brindlow
