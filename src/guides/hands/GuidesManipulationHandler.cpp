/*
 * Puts the manipulation box on one guide object at a time, and remembers that object and an on/off
 * flag in file-wide state. A start ends the earlier manipulation, switches grab mode off, takes
 * the object apart and hands its part to the ManipulationManager. An end switches the box off,
 * tells the listeners, saves the pose of a ghost and gives grab mode back unless select mode is
 * on.
 */
#include "guides/hands/GuidesManipulationHandler.h"

#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuidesGhost.h"
#include "layout/editing/grab/TransformScaler.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "manipulation/box/ManipulationManager.h"

namespace brindlow {

namespace {

engine::Ref<GuidesObject> currentlyManipulatedObject;
bool isManipulating = false;

void SetGrabModeActive(bool isActive) {
  if (GuidesGrabBehaviour::Instance) GuidesGrabBehaviour::Instance->SetGrabModeActive(isActive);
}

void Disassemble(GuidesObject& object) {
  if (object.IsAssemblyNode() && object.AsAssemblyNode()->IsAssembled())
    object.AsAssemblyNode()->SetAssembledState(false, true);
  else if (object.IsGroup() && object.AsGroup()->IsAssembled())
    object.AsGroup()->SetAssembledState(false, true);
}

// A ghost's pose is stored in its parent's record.
void SaveNodeOf(const GuidesGhost& ghost) {
  GhostParent* parent = ghost.Parent();
  if (parent && parent->IsAssemblyNode() && parent->HasRecord()) parent->SaveData(StepTracker::Instance->CurrentStep());
}

}  // namespace

bool GuidesManipulationHandler::IsManipulating() {
  return isManipulating;
}

void GuidesManipulationHandler::SetIsManipulating(bool isOn) {
  isManipulating = isOn;
  // Listeners get the object stored at this moment, so a start has to store it before it comes
  // here.
  ManipulationStateChange(currentlyManipulatedObject, isOn);
}

void GuidesManipulationHandler::ManipulateObject(GuidesObject& guidesObject) {
  ComponentInstance* instance = guidesObject.CompInstance();
  IManipulatable* part = instance ? instance : guidesObject.Owner().GetBelow<IManipulatable>();
  ManipulationManager* manager = ManipulationManager::Instance;
  // Nothing has been changed up to here, so an object without a part leaves a running manipulation
  // alone.
  if (!part || !manager) return;
  // Has to come before grab mode is switched off, because EndManipulation switches it on again. A
  // resume passes through here too: the same object is ended, then started afresh.
  if (currentlyManipulatedObject) EndManipulation();

  SetGrabModeActive(false);
  currentlyManipulatedObject = &guidesObject;
  SetIsManipulating(true);
  Disassemble(guidesObject);
  if (TransformScaler::Instance) TransformScaler::Instance->SetScalingModeOff();
  manager->ManipulateSpecifiedModel(*part, instance, false);
  GuidesGrabBehaviour::AnnounceGrab(guidesObject, true);
}

void GuidesManipulationHandler::ResumeManipulation() {
  if (GuidesObject* object = currentlyManipulatedObject) ManipulateObject(*object);
}

void GuidesManipulationHandler::EndManipulation() {
  if (ManipulationManager::Instance) ManipulationManager::Instance->ToggleManipulation(false);
  if (GuidesObject* object = currentlyManipulatedObject) {
    currentlyManipulatedObject = nullptr;  // first: a listener may end the manipulation too
    isManipulating = false;
    ManipulationStateChange(object, false);
    GuidesGrabBehaviour::AnnounceGrab(*object, false);
    if (object->IsGhost()) SaveNodeOf(*object->AsGhost());
  }
  // The stored object is cleared by now, so this event carries none. After a real end the
  // listeners hear twice, first with the object and then without.
  SetIsManipulating(false);
  if (GuidesGrabBehaviour::Instance && !GuidesGrabBehaviour::Instance->SelectModeEnabled()) SetGrabModeActive(true);
}

void GuidesManipulationHandler::EndManipulationIfManipulatedObject(GuidesObject& guidesObject) {
  if (currentlyManipulatedObject.Get() == &guidesObject) EndManipulation();
}

}  // namespace brindlow
