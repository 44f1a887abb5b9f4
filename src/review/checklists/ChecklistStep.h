#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "review/checklists/ChecklistModificationType.h"
#include "review/checklists/StepStatus.h"

namespace brindlow {

class Checklist;
class ComponentInstance;

// One step of a checklist. The public fields are what the file holds; the setters also report to ChecklistsManager.
class ChecklistStep {
  RECORD(ChecklistStep, "Step");

 public:
  using Parts = std::vector<engine::Ref<ComponentInstance>>;

  std::string Summary, Description;
  brindlow::StepStatus StepStatus = brindlow::StepStatus::Undefined;
  std::string PinPosition, PinRotation;  // see StoredPlaces; Euler angles in degrees
  std::string Comment;
  std::string AttachedSessionCommentGUID;
  std::vector<int> LinkedPartsComponentInstanceIDs;

  void Initialise(const std::shared_ptr<brindlow::Checklist>& parent);  // from here on, changes count as modifications
  void InitialiseAsAdhoc(const std::shared_ptr<brindlow::Checklist>& parent);
  std::shared_ptr<brindlow::Checklist> Checklist() const { return checklist_.lock(); }
  int StepIndex() const;  // -1 when it is not in its checklist
  std::string GetStepNumberText() const;

  void SetStepStatus(brindlow::StepStatus status);
  void SetSummary(const std::string& text);
  void SetDescription(const std::string& text);
  void SetComment(const std::string& text);
  void SetAttachedSessionCommentGUID(const std::string& id);
  bool HasAttachedSessionComment() const;
  bool GetStepModifiedStatus() const;  // status, pin and comments; not its texts or parts
  void NotifyEdited(ChecklistModificationType type);

  // The pin -------------------------------------------------------------------------------------------------
  bool HasPinDefinition() const { return !PinPosition.empty() && !PinRotation.empty(); }
  void SetPinTransform(engine::Vec3 position, engine::Vec3 rotation);
  std::string GetPinTransformCSVString() const { return PinPosition + "," + PinRotation; }
  void SetPinTransformFromCSVString(std::string_view text);  // fewer than six numbers change nothing

  // Linked parts. An id whose component is not loaded is pending until it is announced. -------------------------
  const Parts& LinkedParts() const { return linkedParts_; }
  bool IsLinked(const ComponentInstance& component) const;
  void AddLinkedPart(ComponentInstance& component);
  void RemoveLinkedPart(const ComponentInstance& component);
  void UnlinkAllParts();
  void RemoveNullParts();
  void AddLinkedPartByInstanceID(int id);
  void NotifyComponentInstanceAvailable(int id);
  void LinkComponentInstanceFromIDs();
  void SaveLinkedPartComponentInstanceIDs();  // pending ids too
  std::string GetHighlightedPartsInstanceIDCSVString() const;
  void SetLinkedPartsByInstanceIDCSVString(std::string_view text);
  bool HaveLinkedPartsChanged() const;

 private:
  struct Tracked {
    brindlow::StepStatus status = brindlow::StepStatus::Undefined;
    std::string pinPosition, pinRotation, comment, attachedSessionComment;
    bool operator==(const Tracked&) const = default;
  };

  Tracked TrackedValues() const { return {StepStatus, PinPosition, PinRotation, Comment, AttachedSessionCommentGUID}; }
  void SetText(std::string& field, const std::string& text, ChecklistModificationType type);
  std::vector<int> PresentIds() const;
  std::vector<int> PresentAndPendingIds() const;
  void LinkedPartsChanged();

  std::weak_ptr<brindlow::Checklist> checklist_;
  Tracked initial_;
  std::set<int> initialIds_;
  Parts linkedParts_;
  std::vector<int> pendingIds_;
};

}  // namespace brindlow
