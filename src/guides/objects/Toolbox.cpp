/*
 * Looks after the hand tools and makes the activators that mark where a tool is to be used.
 * Equipping a tool and putting it away both update equippedTool_ and then raise EquipStateChanged.
 * When a guide has been read, a routine makes activators for its stored instances but leaves out
 * those linked to parts that are missing; new activators go through the same Make. Opening the
 * overlay menu puts the held tool away and closing it brings the tool back, unless the user has
 * left the guide in between.
 */
#include "guides/objects/Toolbox.h"

#include <unordered_set>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "engine/ui/Sprite.h"
#include "guides/hands/tools/Tool.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/ToolActivator.h"
#include "manipulation/Pointer.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/menu/OverlayMenuManager.h"

namespace brindlow {

FIELDS(ActivatorKind, FIELD(Type), FIELD(Template), FIELD(Sprite), FIELD(Caption))
COMPONENT(Toolbox, FIELD(activatorContainer_).Required(), FIELD(activators_), FIELD(linkedToolActivatorMat_).Required())

namespace {

using Guids = std::unordered_set<engine::Guid>;

// The set keeps an id once, even if ghosts on several steps link to the same activator.
void AddActivatorsOf(const Data::SteppedRecord& part, Guids& activators) {
  for (const Data::StepData& step : part.StepRecords().All())
    for (const Data::GhostData& ghost : step.Ghosts())
      if (ghost.HasLinkedActivator()) activators.insert(ghost.LinkedToolActivatorId());
}

// Nobody could find the place for the tool, nor complete the step.
Guids ActivatorsOfMissingParts(const GuideDataManager& guide) {
  Guids activators;
  // A model without a CAD file counts as missing altogether, so the activators of its components,
  // nodes and groups are all collected.
  for (const auto& model : guide.Models()) {
    if (model->CADFile()) continue;
    for (const auto& component : model->Components()) AddActivatorsOf(*component, activators);
    for (const auto& assembly : model->Assemblies()) {
      for (const auto& node : assembly->Nodes()) AddActivatorsOf(*node, activators);
      for (const auto& group : assembly->NodeGroups()) AddActivatorsOf(*group, activators);
    }
  }
  // An assembly that is loaded can still lack single parts. A node is missing when no
  // GuideAssemblyNode is found for its ChildRef, and a group when it is found but has no core
  // node. A group that is not found at all adds nothing, and an assembly not among the loaded
  // objects is not examined.
  for (GuidesObject* object : GuideModelsManager::Instance->LoadedObjects()) {
    const GuideAssembly* assembly = object && object->IsAssembly() ? object->AsAssembly() : nullptr;
    if (!assembly) continue;
    for (const auto& node : guide.GetNodes(*assembly))
      if (!GuideAssemblyNode::Of(assembly->FindNode(node->ChildRef))) AddActivatorsOf(*node, activators);
    for (const auto& record : guide.GetNodeGroups(*assembly))
      if (const AssemblyNodeGroup* group = assembly->FindGroup(record->GroupName()); group && !group->CoreNode())
        AddActivatorsOf(*record, activators);
  }
  return activators;
}

}  // namespace

void Toolbox::OnStart() {
  for (Tool* tool : Owner().GetAllBelow<Tool>()) tools_.emplace_back(tool);
  GuidesManager::Instance->OnGuideReadSuccessful.Add(this, [this] {
    // If another guide is read while activators are still being made, the old routine must end
    // first, or both would fill the same container.
    loading_.Stop();
    loading_ = StartRoutine(CreateStartingActivators());
  });
  // The slot is a child of the pointer's hand, not of this object, which is why OnDestroy has to
  // remove it.
  toolSlot_ = Owner().World().Create("ToolSlot", &Pointer::Hand()->Owner());
  GuidesManager::Instance->OnReturnToTitle.Add(this, &Toolbox::PutEverythingAway);
  GuidesManager::Instance->OnExiting.Add(this, &Toolbox::PutEverythingAway);
  StepTracker::Instance->OnUnloadStep.Add(this, &Toolbox::CancelAnimations);
  if (OverlayMenuManager* menu = OverlayMenuManager::Instance)
    menu->OverlayMenuActiveStateChanged.Add(this, &Toolbox::OnOverlayMenuActiveStateChanged);
}

// A tool that is still in the hand goes with the slot.
void Toolbox::OnDestroy() {
  if (toolSlot_) Owner().World().Destroy(toolSlot_);
}

// Hand tools ------------------------------------------------------------------------------------------

Tool* Toolbox::FindTool(GuidesTool type) const {
  // Null entries are passed over, and the first tool of the type wins.
  for (Tool* tool : tools_)
    if (tool && tool->ToolType() == type) return tool;
  return nullptr;
}

std::shared_ptr<engine::Sprite> Toolbox::ToolSprite(GuidesTool tool) const {
  if (const Tool* found = FindTool(tool)) return found->ToolSprite();
  engine::Log::Error("No sprite found for tool: {}", engine::EnumText(tool));
  return nullptr;
}

void Toolbox::RemoveEquippedTool() {
  // The member is emptied before the tool is told, so code that this sets off already finds no
  // tool equipped. The event is raised even if there was none.
  if (Tool* tool = std::exchange(equippedTool_, nullptr)) tool->SetEquippedState(false);
  EquipStateChanged();
}

void Toolbox::EquipTool(GuidesTool type) {
  Tool* tool = FindTool(type);
  // A type without a tool changes nothing and raises no event.
  if (!tool) return;
  tool->SetEquippedState(true);
  equippedTool_ = tool;
  EquipStateChanged();
}

void Toolbox::OnOverlayMenuActiveStateChanged(bool isOpen) {
  // Only a tool in the hand at opening is remembered. The exchange empties the memory as the tool
  // is equipped again, so it is brought back once.
  if (isOpen && ToolEquipped()) {
    putAwayForMenu_ = EquippedTool()->ToolType();
    RemoveEquippedTool();
  } else if (!isOpen && putAwayForMenu_) {
    EquipTool(*std::exchange(putAwayForMenu_, std::nullopt));
  }
}

void Toolbox::CancelAnimations() {
  for (Tool* tool : tools_)
    if (tool) tool->CancelAnimation();
}

void Toolbox::PutEverythingAway() {
  // Otherwise closing the menu after a return to the title would put the tool back in the hand.
  putAwayForMenu_.reset();
  CancelAnimations();
  RemoveEquippedTool();
}

// Activators ------------------------------------------------------------------------------------------

engine::Routine Toolbox::CreateStartingActivators() {
  engine::TimeSlice slice(1);
  const GuideDataManager& guide = GuidesManager::Instance->DataManager();
  // Worked out once, before the first pause, and then used for the whole run.
  const Guids leftOut = ActivatorsOfMissingParts(guide);
  for (const auto& tool : guide.Tools()) {
    // A name that is not an ActivatorType gives no value, and the loop's condition then skips all
    // its instances.
    const auto type = engine::ParseEnum<ActivatorType>(tool->Name());
    for (int i = 0; type && i < std::ssize(tool->Instances()); ++i) {
      // The index counts those left out as well: if instance 0 is skipped, the next is still made
      // with index 1, by which InitialiseFromData pairs it with its record.
      if (leftOut.contains(tool->Instances()[i]->Id())) continue;
      CreateToolActivatorFromData(*type, i);
      co_await slice;
    }
  }
}

void Toolbox::UnloadTools() {
  // Stopped before the container is emptied, so that the routine cannot add to it afterwards.
  loading_.Stop();
  TransformExtensions::RemoveContents(activatorContainer_);
}

const ActivatorKind* Toolbox::FindKind(ActivatorType type) const {
  // The pointer leads into activators_ and holds only while that list is unchanged.
  const auto found = std::ranges::find(activators_, type, &ActivatorKind::Type);
  return found == activators_.end() ? nullptr : &*found;
}

std::shared_ptr<engine::Template> Toolbox::GetToolActivatorPrefab(ActivatorType type) const {
  const ActivatorKind* kind = FindKind(type);
  return kind ? kind->Template : nullptr;
}

std::shared_ptr<engine::Sprite> Toolbox::ToolSprite(ActivatorType activator) const {
  const ActivatorKind* kind = FindKind(activator);
  return kind ? kind->Sprite : nullptr;
}

std::string Toolbox::ToolCaption(ActivatorType activator) const {
  const ActivatorKind* kind = FindKind(activator);
  return kind ? kind->Caption : "";
}

ToolActivator* Toolbox::Make(ActivatorType type) const {
  const std::shared_ptr<engine::Template> prefab = GetToolActivatorPrefab(type);
  // A type without a template gives null, which both Create methods hand on, so their callers must
  // be ready for it.
  if (!prefab) return nullptr;
  auto* activator = prefab->Make(activatorContainer_)->Get<ToolActivator>();
  // The activator joins the loaded objects before it has been initialised; the Create methods do
  // that straight after.
  GuideModelsManager::Instance->AddToLoadedObjects(*activator);
  return activator;
}

ToolActivator* Toolbox::CreateNewToolActivator(ActivatorType type) {
  ToolActivator* activator = Make(type);
  if (activator) activator->InitialiseAsNew(type);
  return activator;
}

ToolActivator* Toolbox::CreateToolActivatorFromData(ActivatorType type, int instanceIndex) {
  ToolActivator* activator = Make(type);
  if (activator) activator->InitialiseFromData(type, instanceIndex);
  return activator;
}

}  // namespace brindlow
