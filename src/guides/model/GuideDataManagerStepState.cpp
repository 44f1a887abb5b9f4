// GuideDataManager: the state of an object on each step, and that which it has once for all steps.
#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuideObjectKinds.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuidesGhost.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow {

using engine::Guid;
using engine::Log;
using engine::Vec3;
using Kind = GuideObjectType;

namespace {

// The answer for objects that have no such value. GetFinalPose also takes a position equal to this
// as not set.
constexpr Vec3 kZero{0};

bool CanBeAssembled(const GuidesObject& object) {
  return object.IsAssemblyNode() || object.IsGroup();
}

// The kind is tested first because the cast itself checks nothing and would be undefined for any
// other type of object.
bool IsTopNode(const GuidesObject& object) {
  return object.IsAssemblyNode() && static_cast<const GuideAssemblyNode&>(object).IsTopNode();
}

Guid CurrentStep() {
  return StepTracker::Instance->CurrentStep();
}

}  // namespace

// Finding the entry ---------------------------------------------------------------------------------------

Data::PartRecord* GuideDataManager::PartRecordOf(const GuidesObject& guidesObject) const {
  // Components and nodes share the PartRecord base, which carries what only they have, such as
  // constraints. Null means another kind of object, so callers use the result as a test of kind
  // too.
  if (guidesObject.IsComponent()) return &componentDictionary_.At(guidesObject);
  if (guidesObject.IsAssemblyNode()) return &nodesDictionary_.At(guidesObject);
  return nullptr;
}

// Null for tool activators, which have a single entry instead of one for each step, and for kinds
// with no step data, such as assemblies and point clouds.
Data::SteppedRecord* GuideDataManager::SteppedRecordOf(const GuidesObject& guidesObject) const {
  switch (guidesObject.ObjectType()) {
    case Kind::AssemblyNodeGroup:
      return &groupsDictionary_.At(guidesObject);
    case Kind::Shape:
      return &shapeDictionary_.At(guidesObject);
    case Kind::MediaItem:
      return &mediaDictionary_.At(guidesObject);
    case Kind::AnimatedModel:
      return &animatedModelDictionary_.At(guidesObject);
    default:
      return PartRecordOf(guidesObject);
  }
}

// A tool activator has its one entry, whichever step is asked for.
const Data::StepData* GuideDataManager::ReadEntry(const GuidesObject& guidesObject, Guid stepId) {
  if (guidesObject.IsToolActivator()) return &toolDictionary_.At(guidesObject).StepData();
  // The tool activator was dealt with above because SteppedRecordOf would give null for it.
  Data::SteppedRecord* record = SteppedRecordOf(guidesObject);
  return record ? &record->ReadStepData(stepId) : nullptr;
}

// The counterpart of ReadEntry for writing. It returns a reference and so has no null to give; an
// object without step data ends in the exception. Callers either test the kind first or accept
// that.
Data::StepData& GuideDataManager::EditEntry(const GuidesObject& guidesObject, Guid stepId) {
  if (guidesObject.IsToolActivator()) return toolDictionary_.At(guidesObject).StepData();
  if (Data::SteppedRecord* record = SteppedRecordOf(guidesObject)) return record->GetStepData(stepId);
  throw std::out_of_range("The guide object has no record.");
}

// One value on one step -------------------------------------------------------------------------------------

bool GuideDataManager::GetActiveState(const GuidesObject& guidesObject, Guid stepId) {
  const Data::StepData* entry = ReadEntry(guidesObject, stepId);
  // A tool activator belongs to one step and is active on that step alone: with its entry on step
  // 3 it is active on 3 and not on 4. The others go by the visibility stored for the step.
  return entry && (guidesObject.IsToolActivator() ? entry->StepId() == stepId : entry->Visible());
}

// Does nothing for a tool activator, since its activity follows from the step of its entry and not
// from a visibility flag.
void GuideDataManager::SetVisibilityStateOnStep(const GuidesObject& guidesObject, bool isVisible, Guid stepId) {
  if (Data::SteppedRecord* record = SteppedRecordOf(guidesObject))
    record->GetStepData(stepId).SetVisibilityState(isVisible);
}

Vec3 GuideDataManager::GetPosition(const GuidesObject& guidesObject, Guid stepId) {
  const Data::StepData* entry = ReadEntry(guidesObject, stepId);
  return entry ? entry->Position() : kZero;
}

Vec3 GuideDataManager::GetRotation(const GuidesObject& guidesObject, Guid stepId) {
  // Media are answered with zero rotation without a look at their entry.
  const Data::StepData* entry = guidesObject.IsMedia() ? nullptr : ReadEntry(guidesObject, stepId);
  return entry ? entry->Rotation() : kZero;
}

Vec3 GuideDataManager::GetScale(const GuidesObject& guidesObject, Guid stepId) {
  // The entry can be used without a null test because shapes and media both have a case in
  // SteppedRecordOf.
  return guidesObject.IsShape() || guidesObject.IsMedia() ? ReadEntry(guidesObject, stepId)->Scale() : kZero;
}

// Where the part ends up on this step. The last ghost decides; without ghosts it is the part's own
// pose. With two ghosts the second one's pose is returned. With none and a position of (0, 0, 0)
// there is no result, even if a rotation is stored. The parent must be of a kind that has step
// data, as the entry is used without a null test.
std::optional<engine::Pose> GuideDataManager::GetFinalPose(const GhostParent& parent, Guid stepId) {
  const Data::StepData& entry = *ReadEntry(parent, stepId);
  // Generic because it is used for a ghost as well as for the step entry, which are different
  // types with the same two getters.
  const auto pose = [](const auto& from) { return engine::Pose{from.Position(), engine::FromAngles(from.Rotation())}; };
  if (!entry.Ghosts().empty()) return pose(entry.Ghosts().back());
  return entry.Position() == kZero ? std::nullopt : std::optional(pose(entry));
}

bool GuideDataManager::GetAssembledState(const GuidesObject& guidesObject, Guid stepId) {
  // The order of the tests matters: only nodes and groups get as far as the entry, and both have
  // one to read. A top node is never reported as assembled, whatever is stored for it.
  return CanBeAssembled(guidesObject) && !IsTopNode(guidesObject) && ReadEntry(guidesObject, stepId)->Assembled();
}

void GuideDataManager::SetAssembledState(const GuidesObject& guidesObject, Guid stepId, bool isAssembled) {
  if (!CanBeAssembled(guidesObject)) return;
  // For a top node the request turns into false, which is still written below.
  isAssembled = isAssembled && !IsTopNode(guidesObject);
  // A part that is set as assembled keeps no ghosts on that step, and the tools linked to them are
  // deleted too. Setting it back to false does not bring them back.
  if (isAssembled) RemoveGhosts(guidesObject, stepId);
  EditEntry(guidesObject, stepId).SetAssembledState(isAssembled);
}

bool GuideDataManager::GetLockValue(const GuidesComponent& component, Guid stepId) {
  return componentDictionary_.At(component).ReadStepData(stepId).Locked();
}

bool GuideDataManager::GetLockValue(const GuideShape& shape, Guid stepId) {
  return shapeDictionary_.At(shape).ReadStepData(stepId).Locked();
}

void GuideDataManager::SetLockValueOnStep(const GuidesComponent& component, bool lockValue, Guid stepId) {
  EditEntry(component, stepId).SetLock(lockValue);
}

bool GuideDataManager::GetSelectionRequiredValue(const GuidesObject& guidesObject, Guid stepId) {
  // Only ghost parents carry this setting. Asking for another kind logs a warning, whereas
  // SetSelectionRequired ignores it silently.
  if (guidesObject.IsGhostParent()) return ReadEntry(guidesObject, stepId)->SelectionRequirement();
  Log::Warning("Guide object type '{}' not handled in DataManager.GetSelectionRequiredValue",
               engine::EnumText(guidesObject.ObjectType()));
  return false;
}

void GuideDataManager::SetSelectionRequired(const GuidesObject& guidesObject, Guid stepId, bool selectionRequired) {
  if (guidesObject.IsGhostParent()) EditEntry(guidesObject, stepId).SetSelectionRequirement(selectionRequired);
}

bool GuideDataManager::GetLinkAutomoversState(const GuideAssemblyNode& node, Guid stepId) {
  return nodesDictionary_.At(node).ReadStepData(stepId).LinkAutomovers();
}

void GuideDataManager::SetLinkAutomoversState(const GuideAssemblyNode& node, Guid stepId, bool link) {
  EditEntry(node, stepId).SetLinkAutomoversState(link);
}

// Asked of every part on every step change, and few parts are ever to be selected: so it goes by the part's own list of
// such steps, not through all the steps of the task.
bool GuideDataManager::LabelShouldBeShowing(const GuidesObject& guidesObject, Guid stepId) {
  if (!guidesObject.IsGhostParent()) return false;
  // Ghost parents have a stepped record, so the pointer is used directly. If a part had to be
  // selected on step 2, its label shows on the later steps of the same task and is gone once the
  // next task begins.
  const std::vector<Guid>& selectedOn = SteppedRecordOf(guidesObject)->StepsRequiringSelection();
  return std::ranges::any_of(selectedOn, [&](Guid earlier) {
    return StepIsBefore(earlier, stepId) && GetTaskId(earlier) == GetTaskId(stepId);
  });
}

// Zero for objects that cannot have ghosts, so a loop over the count needs no test of its own.
// Valid indices for SendGhostData run from 0 to one less than this.
int GuideDataManager::GetNumberOfGhosts(const GhostParent& parent, Guid stepId) {
  return parent.IsGhostParent() ? static_cast<int>(ReadEntry(parent, stepId)->Ghosts().size()) : 0;
}

void GuideDataManager::SendGhostData(const GhostParent& parent, GuidesGhost& ghost, Guid stepId, int ghostIndex) {
  if (!parent.IsGhostParent()) return;
  // Taken as a copy, so the values passed on do not depend on the entry staying as it is while the
  // ghost is being set up.
  const Data::GhostData data = ReadEntry(parent, stepId)->Ghosts().at(ghostIndex);
  ghost.ShowFromData(data.Position(), data.Rotation(), data.Required(), data.Type(), data.SnapEvent(),
                     data.HasLinkedActivator(), data.LinkedToolActivatorId());
}

// A tool that is active on the step is required unless a part it is linked to is already taken
// care of there. One such part is enough: linked to two nodes of which one is assembled, the tool
// is not required. With no linked part it is required, since there is nothing to rule it out.
bool GuideDataManager::IsToolRequired(const ToolActivator& activator, Guid stepId) {
  if (!GetActiveState(activator, stepId)) return false;
  const auto moves = [&, id = GetToolId(activator)](const GuidesObject& part) {
    // Looks for an entry on exactly this step. A part without one has no ghosts there and so
    // cannot be linked to the tool.
    const Data::StepData* entry = SteppedRecordOf(part)->StepRecords().Find(stepId);
    return entry && std::ranges::count(entry->Ghosts(), id, &Data::GhostData::LinkedToolActivatorId) > 0;
  };
  return std::ranges::none_of(NodeObjects(),
                              [&](const GuideAssemblyNode* node) {
                                // A linked node inside a group counts against the tool even if it
                                // is not assembled; a group, below, counts only when it is.
                                return moves(*node) && (node->IsInGroup() || GetAssembledState(*node, stepId));
                              }) &&
         std::ranges::none_of(GroupObjects(), [&](const AssemblyNodeGroup* group) {
           return moves(*group) && GetAssembledState(*group, stepId);
         });
}

// The tools behind the ghosts of a part on one step. The list is empty if the object has no step
// data or no entry there, and ghosts without a linked tool add nothing to it.
std::vector<ToolActivator*> GuideDataManager::ToolActivatorsOf(const GuidesObject& part, Guid stepId) const {
  const Data::SteppedRecord* record = SteppedRecordOf(part);
  const Data::StepData* entry = record ? record->StepRecords().Find(stepId) : nullptr;
  std::vector<ToolActivator*> activators;
  if (!entry) return activators;
  for (const Data::GhostData& ghost : entry->Ghosts())
    if (ToolActivator* activator = FindToolActivator(ghost.LinkedToolActivatorId())) activators.push_back(activator);
  return activators;
}

void GuideDataManager::RemoveGhosts(const GuidesObject& part, Guid stepId) {
  Data::SteppedRecord* record = SteppedRecordOf(part);
  const Data::StepData* entry = record ? record->StepRecords().Find(stepId) : nullptr;
  // Leaves early so that steps without ghosts are not touched; RemoveGhostsOnAllSteps relies on
  // this as it goes through every step.
  if (!entry || entry->Ghosts().empty()) return;
  // Collected before the ghosts are cleared, because the tool ids are stored in the ghosts and
  // would be lost with them.
  const std::vector<ToolActivator*> activators = ToolActivatorsOf(part, stepId);
  // Cleared before the tools are deleted, so that no ghost in this entry still names a tool that
  // is on its way out.
  record->GetStepData(stepId).ClearGhosts();
  for (ToolActivator* activator : activators) activator->Delete();
}

void GuideDataManager::RemoveGhostsOnAllSteps(const GuidesObject& part) {
  for (const Guid step : Steps()) RemoveGhosts(part, step);
}

// Saving and copying ----------------------------------------------------------------------------------------

void GuideDataManager::SaveGuideObjectDataOnStep(GuidesObject& guidesObject, Guid stepId, Vec3 position,
                                                 Vec3 eulerAngles) {
  // The name is held once for all steps, so it is saved apart from the entry. The given position
  // and angles are used for ghost parents only; the other kinds are read from the object itself.
  // An object of none of these kinds has at most its name saved.
  SetName(guidesObject, guidesObject.Name());
  if (guidesObject.IsGhostParent())
    EditEntry(guidesObject, stepId).SaveStepData(guidesObject, position, eulerAngles);
  else if (guidesObject.IsShape())
    EditEntry(guidesObject, stepId).SaveStepData(*guidesObject.AsShape());
  else if (guidesObject.IsToolActivator())
    EditEntry(guidesObject, stepId).SaveStepData(*guidesObject.AsToolActivator());
  else if (guidesObject.IsMedia())
    EditEntry(guidesObject, stepId).SaveStepData(*guidesObject.AsMedia());
  else if (guidesObject.IsAnimatedModel())
    EditEntry(guidesObject, stepId).SaveStepData(*guidesObject.AsAnimatedModel());
}

void GuideDataManager::SaveAllObjectsOnCurrentStep() {
  // Each object saves itself. The loop runs over a list of its own, so it is not disturbed if
  // pairs change on the way.
  for (GuidesObject* object : AllObjects()) object->SaveData(CurrentStep());
}

void GuideDataManager::CopyCurrentPositionToGivenStep(GuidesObject& guidesObject, Guid stepId, bool includeVisibility) {
  Data::SteppedRecord* record = SteppedRecordOf(guidesObject);
  // Tool activators leave here, as they have no entry for a second step.
  if (!record) return;
  const engine::SceneObject& transform = *guidesObject.ActiveTransform();
  Data::StepData& entry = record->GetStepData(stepId);
  // Media have their whole entry written, scale and visibility included, so includeVisibility
  // makes no difference to them.
  if (guidesObject.IsMedia())
    return entry.SaveStepData({.Position = transform.Position(),
                               .Rotation = transform.Angles(),
                               .Visible = guidesObject.IsCurrentlyActive(),
                               .Scale = transform.LocalScale()});
  entry.UpdatePosition(transform.Position(), transform.Angles());
  if (includeVisibility) entry.UpdateVisibility(guidesObject.IsCurrentlyActive());
}

void GuideDataManager::CopyAssembledStateToFutureSteps(const GuidesObject& guidesObject, bool isAssembled) {
  // The current step itself is not handled here; SetAssembledState is the method for a single
  // step.
  CopyAssembledState(guidesObject, isAssembled, GetFutureSteps(CurrentStep()));
}

void GuideDataManager::CopyAssembledStateToPreviousSteps(const GuidesObject& guidesObject, bool isAssembled) {
  CopyAssembledState(guidesObject, isAssembled, GetPreviousSteps(CurrentStep()));
}

void GuideDataManager::CopyAssembledState(const GuidesObject& guidesObject, bool isAssembled,
                                          const std::vector<Guid>& steps) {
  // Sets the flag alone on each step. Unlike SetAssembledState it leaves ghosts in place and does
  // not single out top nodes; GetAssembledState does that when reading.
  if (!CanBeAssembled(guidesObject)) return;
  for (const Guid step : steps) EditEntry(guidesObject, step).SetAssembledState(isAssembled);
}

void GuideDataManager::CopyGhostPosition(GhostParent& parent) {
  // The last step has no next one to copy to, and without a ghost there is no position to take. On
  // step 4 of 5 the copy goes to step 5.
  if (!parent.HasGhost() || CurrentStep() == Steps().back()) return;
  const engine::SceneObject& ghost = *parent.LastGhost()->ActiveTransform();
  // The ghost shows where the part is moved to, so the part begins the next step there and is made
  // visible on it.
  Data::StepData& next = EditEntry(parent, GetNextStep(CurrentStep()));
  next.UpdatePosition(ghost.Position(), ghost.Angles());
  next.SetVisibilityState(true);
}

void GuideDataManager::AddGhostOnPreviousStep(GhostParent& parent) {
  // The first step has no earlier one. On step 3 the part's present pose becomes a required ghost
  // on step 2, with no tool linked, so that step 2 ends where step 3 begins.
  if (CurrentStep() == Steps().front()) return;
  const engine::SceneObject& part = *parent.ActiveTransform();
  EditEntry(parent, GetPreviousStep(CurrentStep()))
      .AddGhostData({part.Position(), part.Angles(), GhostType::Normal, /*required*/ true, Guid(), ""});
}

// The same on all steps -------------------------------------------------------------------------------------

Vec3 GuideDataManager::GetCADPosition(const GuidesObject& guidesObject) const {
  // Components give their CAD position and nodes their assembled one. Zero for other kinds cannot
  // be told apart from a real position at the origin.
  if (guidesObject.IsComponent()) return componentDictionary_.At(guidesObject).CADPosition();
  return guidesObject.IsAssemblyNode() ? nodesDictionary_.At(guidesObject).AssembledPosition() : kZero;
}

Vec3 GuideDataManager::GetCADRotation(const GuidesObject& guidesObject) const {
  if (guidesObject.IsComponent()) return componentDictionary_.At(guidesObject).CADRotation();
  return guidesObject.IsAssemblyNode() ? nodesDictionary_.At(guidesObject).AssembledRotation() : kZero;
}

void GuideDataManager::SaveCADPositionValues(const GuidesObject& guidesObject, Vec3 position, Vec3 eulerAngles) {
  // Only components can be given new values here; for nodes and all other kinds the call has no
  // effect.
  if (guidesObject.IsComponent()) componentDictionary_.At(guidesObject).SetCADPositionValues(position, eulerAngles);
}

bool GuideDataManager::IsLoadedInCADPosition(const GuidesObject& guidesObject) const {
  constexpr float kTolerance = 1e-5f;
  // A component at the origin counts as having no CAD position: (0, 0, 0) gives false and (0,
  // 0.001, 0) gives true. The small tolerance keeps rounding errors from being taken for a
  // position.
  return guidesObject.IsComponent() && glm::length(GetCADPosition(guidesObject)) >= kTolerance;
}

Vec3 GuideDataManager::GetAssembledLocalPosition(const GuideAssemblyNode& node) const {
  return nodesDictionary_.At(node).AssembledPosition();
}

Vec3 GuideDataManager::GetAssembledLocalRotation(const GuideAssemblyNode& node) const {
  return nodesDictionary_.At(node).AssembledRotation();
}

void GuideDataManager::SaveConstraints(GuidesObject& guidesObject) {
  Data::PartRecord* record = PartRecordOf(guidesObject);
  const ComponentInstance* instance = guidesObject.CompInstance();
  // All three must be there. If one is missing, constraints saved earlier stay as they are and are
  // not cleared.
  if (record && instance && instance->Constraints())
    record->SaveConstraints(Data::Constraints(*instance->Constraints()));
}

std::optional<TransformConstraints> GuideDataManager::GetConstraints(const GuidesObject& guidesObject) const {
  const Data::PartRecord* record = PartRecordOf(guidesObject);
  // No result both for objects that are not parts and for parts whose constraints were never
  // saved.
  if (!record || !record->Constraints()) return std::nullopt;
  return record->Constraints()->GetConstraints();
}

bool GuideDataManager::GetGloveRequiredValue(const GuidesObject& guidesObject, Guid) const {
  // The step is ignored, since the value is the same on all of them. The kind is tested first, so
  // the record is there when it is read; nodes answer false.
  return guidesObject.IsComponent() && PartRecordOf(guidesObject)->GloveRequired();
}

void GuideDataManager::SetGloveRequiredValue(const GuidesObject& guidesObject, bool gloveRequired) {
  if (Data::PartRecord* record = PartRecordOf(guidesObject)) record->SetGloveRequired(gloveRequired);
}

Data::AnimatedModelData* GuideDataManager::FindAnimatedModel(const AnimatedModel& model) const {
  // Find and not At, so that a missing record is logged and given back as null. The two methods
  // below then fall back to false or do nothing.
  Data::AnimatedModelData* record = animatedModelDictionary_.Find(model);
  if (!record) Log::Error("'{}' could not be found in the guide data - this shouldn't happen", model.Name());
  return record;
}

bool GuideDataManager::GetHideScenerySettingForAnimations(const AnimatedModel& model) const {
  Data::AnimatedModelData* record = FindAnimatedModel(model);
  // Read for the current step, although the setter passes no step: it hands the manager to the
  // record instead.
  return record && record->ReadStepData(CurrentStep()).HideScenery();
}

void GuideDataManager::SetHideScenerySettingForAnimations(const AnimatedModel& model, bool hideScenery) {
  if (Data::AnimatedModelData* record = FindAnimatedModel(model)) record->SetHideScenerySetting(hideScenery, *this);
}

}  // namespace brindlow
