#include "manipulation/materials/SwapMaterialManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "manipulation/materials/MaterialValues.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "manipulation/Pointer.h"
#include "model/MaterialOverride.h"
#include "model/ModelMaterials.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "ui/feedback/AudioFeedbackManager.h"

namespace brindlow {

using engine::Renderable;
using engine::SceneObject;
using MaterialPtr = SwapMaterialManager::MaterialPtr;

COMPONENT(SwapMaterialManager)

namespace {

constexpr double kRegistrationSliceMilliseconds = 1.5;

// Gives the material that was there.
MaterialPtr Paint(Renderable& renderer, MaterialPtr material) {
  Renderable::Materials materials = MaterialOverride::OwnMaterials(renderer);
  if (materials.empty()) return nullptr;
  std::swap(materials.front(), material);
  MaterialOverride::SetOwnMaterials(renderer, std::move(materials));
  return material;
}

MaterialPtr OriginalOf(const PartRegistry::Part& part) {
  return part.originals.empty() ? nullptr : part.originals.front();
}

int InstanceIdOf(const SceneObject* node) {
  const auto* component = node ? node->GetInParents<ComponentInstance>(engine::Reach::InactiveToo) : nullptr;
  return component ? component->InstanceId() : -1;
}

MaterialPtr Paintbrush() {
  const SwapMaterialsViewModel* panel = SwapMaterialsViewModel::Instance;
  return panel ? panel->GetCurrentPaintbrushMaterial() : nullptr;
}

}  // namespace

void SwapMaterialManager::OnWake() {
  Instance = this;
  ApplicationManager::Instance().OnChangeSwapMaterialMode.Set(this, [this](bool isOn) { UpdateSwapMode(isOn); });
}

void SwapMaterialManager::OnUpdate() {
  if (!registry_.IsComplete()) registry_.Continue(engine::TimeSlice(kRegistrationSliceMilliseconds));
  if (!restoredComponents_.empty() && registry_.IsComplete()) PaintRestoredComponents();
  SessionState& session = SessionState::Instance();
  session.SetReplaying(SessionState::Replay::SwapMaterial, session.IsFollower() && !NetworkedLateJoinProcessed());
}

// Models ------------------------------------------------------------------------------------------

void SwapMaterialManager::AddModelReferences(SceneObject& modelRoot, engine::Guid modelId) {
  if (registry_.IsEmpty()) modelId_ = modelId;
  registry_.Add(modelRoot);
  if (const int id = InstanceIdOf(&modelRoot); paintOfRemoved_.contains(id)) restoredComponents_.push_back(id);
}

void SwapMaterialManager::RemoveModelReferences(SceneObject& modelRoot) {
  if (modelRoot.Get<ComponentInstance>()) RememberPaint(modelRoot);
  registry_.Remove(modelRoot);
}

void SwapMaterialManager::RememberPaint(const SceneObject& component) {
  PaintByKey paint;
  for (const auto& part : registry_.Changed())
    if (part->renderer && part->renderer->Owner().IsSelfOrBelow(&component))
      paint.emplace_back(part->key, MaterialOverride::OwnMaterials(*part->renderer).front());
  const int id = InstanceIdOf(&component);
  if (paint.empty())
    paintOfRemoved_.erase(id);
  else
    paintOfRemoved_[id] = std::move(paint);
}

// A follower gets the paint from the presenter.
void SwapMaterialManager::PaintRestoredComponents() {
  const SessionState& session = SessionState::Instance();
  for (const int id : std::exchange(restoredComponents_, {})) {
    const auto removed = paintOfRemoved_.extract(id);
    if (!removed || (session.IsInSession() && !session.IsSharing())) continue;
    for (const auto& [key, material] : removed.mapped()) {
      const std::shared_ptr<Part> part = registry_.Find(key);
      if (!part) continue;
      PaintParts({part}, material, id);
      if (ISwapMaterialActionListener* listener = Listener())
        listener->ChangeMaterial(id, key, MaterialSelectionMode::Selected, *material);
    }
  }
  SceneUpdates::RenderMinimap();
}

void SwapMaterialManager::Reset(bool forceRefreshLateJoinStateProcessed) {
  registry_ = {};
  selection_ = {};
  lastSwap_ = {};
  swapMaterialStack_.clear();
  redoMaterialStack_.clear();
  paintOfRemoved_.clear();
  restoredComponents_.clear();
  if (SwapMaterialsViewModel::Instance) SwapMaterialsViewModel::Instance->ResetUI();
  if (!actionListener_ || forceRefreshLateJoinStateProcessed) lateJoinStateProcessed_ = false;
}

// Selecting ---------------------------------------------------------------------------------------

bool SwapMaterialManager::CanSelect(const Part& part, MaterialSelectionMode mode) const {
  const SceneObject* node = part.renderer->Owner().Parent();
  if (!node || !part.HasOneMaterial()) return false;
  switch (mode) {
    case MaterialSelectionMode::Selected:
      return true;
    case MaterialSelectionMode::Siblings:
      return node->Parent() && node->Parent()->Get<MeshNodeViewModel>();
    case MaterialSelectionMode::Default:
      return std::ranges::all_of(registry_.PartsOf(*node), [&](const auto& other) {
        return other->HasOneMaterial() && other->originals.front() == part.originals.front();
      });
  }
  return false;
}

SwapMaterialManager::Selection SwapMaterialManager::Select(std::shared_ptr<Part> part,
                                                           MaterialSelectionMode mode) const {
  if (!part || !CanSelect(*part, mode)) return {};
  if (mode == MaterialSelectionMode::Default) return {part, mode, registry_.UsersOf(part->originals.front().get())};
  if (mode == MaterialSelectionMode::Siblings)
    return {part, mode, registry_.NearestParts(*part->renderer->Owner().Parent()->Parent())};
  return {part, mode, {part}};
}

void SwapMaterialManager::SelectComponent(const std::string& part, MaterialSelectionMode selectionMode) {
  registry_.Finish();
  selection_ = Select(registry_.Find(part), selectionMode);
}

void SwapMaterialManager::SelectComponent(MeshNodeViewModel& model, SceneObject* focusOverride) {
  registry_.Finish();
  const SceneObject* picked = model.IsRendererLeafNode() ? &model.Owner() : focusOverride;
  if (!picked && Pointer::Ray()) picked = Pointer::Ray()->FocusedObject();
  Selection selection;
  if (picked && Paintbrush())
    selection = Select(registry_.Find(*picked), SwapMaterialsViewModel::Instance->GetMaterialSelectionMode());

  AudioFeedbackManager* sounds = AudioFeedbackManager::Instance();
  if (!selection.picked) {
    if (sounds) sounds->Fail(model.Owner().Position());
    return;
  }
  selection_ = std::move(selection);
  SwapMaterial(Paintbrush());
  if (sounds) sounds->Tap(model.Owner().Position());
}

void SwapMaterialManager::UpdateSwapMode(bool isOn) {
  auto& slot = ApplicationManager::Instance().OnGazeEnterMeshNode;
  if (isOn)
    slot.Set(this, std::bind_front(&SwapMaterialManager::GazeEnter, this));
  else
    slot.Clear();
}

void SwapMaterialManager::GazeEnter(MeshNodeViewModel* node, IGazeRay* gazeRay) {
  const auto* ray = dynamic_cast<const GazeRayHandler*>(gazeRay);
  const std::shared_ptr<Part> part = ray && ray->FocusedObject() ? registry_.Find(*ray->FocusedObject()) : nullptr;
  if (!node || !part) return;
  const char* advice = !Paintbrush() ? "No material stored in paintbrush"
                       : CanSelect(*part, SwapMaterialsViewModel::Instance->GetMaterialSelectionMode())
                           ? "Select to swap material"
                           : "complex materials - swap unavailable";
  Pointer::ShowTooltip(gazeRay, fmt::format("{}: {}", node->Owner().Name(), advice));
}

void SwapMaterialManager::GazeExit() {
  Pointer::HideTooltip(Pointer::Ray());
}

// Painting ----------------------------------------------------------------------------------------

void SwapMaterialManager::SwapMaterial(MaterialPtr newMaterial) {
  const std::shared_ptr<Part> picked = selection_.picked;
  if (!newMaterial || !picked || !picked->renderer) return;
  if (const auto swap = std::tuple(picked, selection_.mode, newMaterial); std::exchange(lastSwap_, swap) == swap)
    return;

  const int instanceId = InstanceIdOf(picked->renderer->Owner().Parent());
  swapMaterialStack_.push_back({selection_, PaintParts(selection_.parts, newMaterial, instanceId)});
  redoMaterialStack_.clear();
  if (ISwapMaterialActionListener* listener = Listener()) {
    listener->ChangeMaterial(instanceId, picked->key, selection_.mode, *newMaterial);
    delayedCommands_.RepeatAfterWaiting(
        WhenReady([parts = selection_.parts, newMaterial, instanceId] { PaintParts(parts, newMaterial, instanceId); }));
  }
  SceneUpdates::RenderMinimap();
}

// Gives the materials that were there.
std::vector<MaterialPtr> SwapMaterialManager::PaintParts(const PartRegistry::Parts& parts, const MaterialPtr& material,
                                                         int instanceId) {
  std::vector<MaterialPtr> before;
  before.reserve(parts.size());
  for (const auto& part : parts) {
    before.push_back(part->renderer ? Paint(*part->renderer, material) : nullptr);
    part->isChanged = true;
    if (!part->changedIn) part->changedIn = instanceId;
  }
  return before;
}

void SwapMaterialManager::ChangeMaterial(const std::string& partName, MaterialPtr newMaterial) {
  SelectComponent(partName, MaterialSelectionMode::Selected);
  if (!registry_.Find(partName))
    return engine::Log::Error("Unable to find reference to part in dictionary, unable to swap material currently");
  SwapMaterial(std::move(newMaterial));
}

void SwapMaterialManager::ChangeComponentMaterial(int componentInstanceID, const std::string& partName,
                                                  MaterialPtr newMaterial) {
  if (FindComponent(componentInstanceID))
    ChangeMaterial(std::to_string(componentInstanceID) + partName, std::move(newMaterial));
}

// Putting a step's materials on turns it into its opposite.
void SwapMaterialManager::Step(Stack& from, Stack& to) {
  if (from.empty()) return;
  SwapMaterialAction& step = from.back();
  PublishStep(step);
  delayedCommands_.RepeatAfterWaiting(WhenReady([step] {
    for (size_t i = 0; i < step.materials.size(); ++i)
      if (const auto& renderer = step.selection.parts[i]->renderer) Paint(*renderer, step.materials[i]);
  }));
  for (size_t i = 0; i < step.materials.size(); ++i)
    if (const auto& renderer = step.selection.parts[i]->renderer)
      step.materials[i] = Paint(*renderer, std::move(step.materials[i]));
  to.push_back(std::move(step));
  from.pop_back();
  lastSwap_ = {};
  SceneUpdates::RenderMinimap();
}

// One message where the step does the same to all its parts.
void SwapMaterialManager::PublishStep(const SwapMaterialAction& step) {
  ISwapMaterialActionListener* listener = Listener();
  const std::shared_ptr<Part>& picked = step.selection.picked;
  if (!listener || !picked->renderer) return;
  const int instanceId = InstanceIdOf(picked->renderer->Owner().Parent());
  const auto publish = [&](const Part& part, MaterialSelectionMode mode, const MaterialPtr& material) {
    if (material == OriginalOf(part))
      listener->ResetMaterial(part.key, mode);
    else if (material)
      listener->ChangeMaterial(instanceId, part.key, mode, *material);
  };
  const PartRegistry::Parts& parts = step.selection.parts;
  bool areOriginals = true, areAlike = true;
  for (size_t i = 0; i < parts.size(); ++i) {
    areOriginals = areOriginals && step.materials[i] == OriginalOf(*parts[i]);
    areAlike = areAlike && step.materials[i] == step.materials.front();
  }
  if (areOriginals) return publish(*picked, step.selection.mode, OriginalOf(*picked));
  const auto isOriginal = [&](const std::shared_ptr<Part>& part) {
    return OriginalOf(*part) == step.materials.front();
  };
  if (areAlike && std::ranges::none_of(parts, isOriginal))
    return publish(*picked, step.selection.mode, step.materials.front());
  for (size_t i = 0; i < parts.size(); ++i) publish(*parts[i], MaterialSelectionMode::Selected, step.materials[i]);
}

void SwapMaterialManager::RestoreOriginals(const PartRegistry::Parts& parts) {
  for (const auto& part : parts) RestoreOriginals(*part);
}

void SwapMaterialManager::RestoreOriginals(Part& part) {
  if (part.renderer && MaterialOverride::OwnMaterials(*part.renderer) != part.originals)
    MaterialOverride::SetOwnMaterials(*part.renderer, part.originals);
  part.isChanged = false;
  part.changedIn.reset();
}

void SwapMaterialManager::ResetMaterial() {
  if (!selection_.picked) return;
  RestoreOriginals(selection_.parts);
  lastSwap_ = {};
  if (ISwapMaterialActionListener* listener = Listener()) {
    listener->ResetMaterial(selection_.picked->key, selection_.mode);
    delayedCommands_.RepeatAfterWaiting(WhenReady([parts = selection_.parts] { RestoreOriginals(parts); }));
  }
  if (SwapMaterialsViewModel* panel = SwapMaterialsViewModel::Instance)
    panel->UpdateMaterial(selection_.picked->originals.front());
  SceneUpdates::RenderMinimap();
}

void SwapMaterialManager::ResetAllMaterials() {
  registry_.ForEach([](Part& part) { RestoreOriginals(part); });
  lastSwap_ = {};
  if (ISwapMaterialActionListener* listener = Listener()) {
    delayedCommands_.Clear();  // the other users do the same on this message
    listener->ResetMaterials();
  }
  SceneUpdates::RenderMinimap();
}

// What was painted ----------------------------------------------------------------------------------

void SwapMaterialManager::RemoveMaterialChanges(int instanceId) {
  registry_.ForEach([=](Part& part) {
    if (part.changedIn == instanceId) part.changedIn.reset();
  });
  if (ISwapMaterialActionListener* listener = Listener()) {
    listener->RemoveMaterialChanges(instanceId);
    delayedCommands_.RepeatAfterWaiting(WhenReady([=, this] { RestoreOriginals(instanceId); }));
  }
}

std::vector<Renderable*> SwapMaterialManager::GetChangedRenderers() const {
  std::vector<Renderable*> renderers;
  for (const auto& part : registry_.Changed()) renderers.push_back(part->renderer);
  return renderers;
}

std::map<int, std::vector<SwapMaterialManager::ChangedRenderer>> SwapMaterialManager::GetChangedRenderersDictionary()
    const {
  std::map<int, std::vector<ChangedRenderer>> byInstance;
  for (const auto& part : registry_.Changed())
    if (part->changedIn) byInstance[*part->changedIn].push_back({part->renderer, part->key});
  return byInstance;
}

std::string SwapMaterialManager::GetRendererString(const Renderable& renderer) {
  return PartRegistry::KeyOf(renderer.Owner());
}

std::string SwapMaterialManager::CreateStringFromMaterial(const engine::Material& material) {
  return MaterialValues::Of(material).Text();
}

MaterialPtr SwapMaterialManager::InterpretMaterial(std::string_view text) {
  const std::optional<MaterialValues> values = MaterialValues::FromText(text);
  if (!values) engine::Log::Warning("[Materials] \"{}\" describes no material", text.substr(0, 100));
  return values ? values->Make() : nullptr;
}

MaterialPtr SwapMaterialManager::GetOpaqueMaterial() {
  return ModelMaterials::Current().OpaqueMaterial;
}

MaterialPtr SwapMaterialManager::GetTransparentMaterial() {
  return ModelMaterials::Current().TransparentMaterial;
}

}  // namespace brindlow
