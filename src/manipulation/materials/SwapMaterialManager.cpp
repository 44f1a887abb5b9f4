/*
 * Paints parts of the loaded models, remembers what each swap replaced, and tells the other users
 * of a session about it. A pick becomes a Selection through CanSelect and Select; SwapMaterial
 * paints its parts through PaintParts and SetPaint and stores the previous paint as an undo step,
 * which Step later exchanges with what the parts show. Parts are registered bit by bit in
 * OnUpdate, so lookups by key or pick finish the registry first. Paint of removed parts waits in
 * paintOfRemoved_ under the part key until a part with that key is registered again.
 */
#include "manipulation/materials/SwapMaterialManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneUpdates.h"
#include "layoutmodel/undo/UndoManager.h"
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

// Slice that OnUpdate hands to the registry on each call while it is incomplete, which spreads the
// registering of a large model over several updates.
constexpr double kRegistrationSliceMilliseconds = 1.5;

// Gives -1 for a null node and for one with no ComponentInstance at or above it. Inactive ones
// count too, so a hidden component keeps its id.
int InstanceIdOf(const SceneObject* node) {
  const auto* component = node ? node->GetInParents<ComponentInstance>(engine::Reach::InactiveToo) : nullptr;
  return component ? component->InstanceId() : -1;
}

// Dereferences the renderer unchecked: call it only for a part whose renderer still exists.
int InstanceIdOf(const PartRegistry::Part& part) {
  return InstanceIdOf(part.renderer->Owner().Parent());
}

// None both without a panel and with an empty paintbrush. A non-null result therefore proves that
// SwapMaterialsViewModel::Instance is set, which SelectComponent and GazeEnter rely on.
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
  // Waits for the complete registry because PaintRestoredParts clears hasNewParts_: a part
  // registered after that would stay unpainted until another model is added.
  if (hasNewParts_ && registry_.IsComplete()) PaintRestoredParts();
  SessionState& session = SessionState::Instance();
  // Worked out anew on each update, so a follower stops counting as replaying once the late-join
  // state is processed and the last waiting edit has left the queue.
  session.SetReplaying(SessionState::Replay::SwapMaterial, session.IsFollower() && !NetworkedLateJoinProcessed());
}

// Models ------------------------------------------------------------------------------------------

void SwapMaterialManager::AddModelReferences(SceneObject& modelRoot, engine::Guid modelId) {
  // Has to come before Add: only the model that enters an empty registry sets the id, and later
  // ones leave it.
  if (registry_.IsEmpty()) modelId_ = modelId;
  registry_.Add(modelRoot);
  hasNewParts_ = true;
}

void SwapMaterialManager::RemoveModelReferences(SceneObject& modelRoot) {
  // Paint is saved before the parts leave the registry, since Changed() lists registered parts and
  // PaintOf reads the paint from their renderers.
  for (const auto& part : registry_.Changed())
    if (MaterialPtr paint = PaintOf(*part); paint && part->renderer->Owner().IsSelfOrBelow(&modelRoot))
      paintOfRemoved_[part->key] = std::move(paint);
  registry_.Remove(modelRoot);
}

// Moves paint from paintOfRemoved_ to the registered parts with the same keys. Entries without
// such a part stay for a later model.
void SwapMaterialManager::PaintRestoredParts() {
  hasNewParts_ = false;
  const SessionState& session = SessionState::Instance();
  // Someone in a session who isn't sharing gets paint from the presenter, so the saved paint is
  // dropped below instead of being put on.
  const bool isPaintedByPresenter = session.IsInSession() && !session.IsSharing();
  for (auto next = paintOfRemoved_.begin(); next != paintOfRemoved_.end();) {
    const std::shared_ptr<Part> part = registry_.Find(next->first);
    if (!part) {
      ++next;
      continue;
    }
    const MaterialPtr paint = next->second;
    // Erasing destroys the entry, hence the copy of its paint above; the returned iterator carries
    // the loop on.
    next = paintOfRemoved_.erase(next);
    if (isPaintedByPresenter) continue;
    SetPaint(*part, paint);
    if (ISwapMaterialActionListener* listener = Listener())
      listener->ChangeMaterial(InstanceIdOf(*part), part->key, MaterialSelectionMode::Selected, *paint);
    SceneUpdates::RenderMinimap();
  }
}

// Leaves delayedCommands_ alone: its edits need a registry with parts, so they wait for the next
// model.
void SwapMaterialManager::Reset(bool forceRefreshLateJoinStateProcessed) {
  registry_ = {};
  selection_ = {};
  lastSwap_ = {};
  swapMaterialStack_.clear();
  redoMaterialStack_.clear();
  paintOfRemoved_.clear();
  if (SwapMaterialsViewModel::Instance) SwapMaterialsViewModel::Instance->ResetUI();
  // With a listener the late-join state stays processed unless the caller forces it, so a follower
  // isn't set back to replaying by each reset.
  if (!actionListener_ || forceRefreshLateJoinStateProcessed) lateJoinStateProcessed_ = false;
}

// Selecting ---------------------------------------------------------------------------------------

bool SwapMaterialManager::CanSelect(const Part& part, MaterialSelectionMode mode) const {
  const SceneObject* node = part.renderer->Owner().Parent();
  // Paint replaces only the first material, so a part with several is refused in each mode.
  if (!node || !part.HasOneMaterial()) return false;
  switch (mode) {
    case MaterialSelectionMode::Selected:
      return true;
    case MaterialSelectionMode::Siblings:
      // Select dereferences the parent's parent in this mode; this check makes that possible.
      return node->Parent() && node->Parent()->Get<MeshNodeViewModel>();
    case MaterialSelectionMode::Default:
      // All parts of the node must share one original, compared by pointer. A node with parts of A
      // and A can be picked, one with A and B can't, as it would be unclear whose users to paint.
      return std::ranges::all_of(registry_.PartsOf(*node), [&](const auto& other) {
        return other->HasOneMaterial() && other->originals.front() == part.originals.front();
      });
  }
  return false;
}

SwapMaterialManager::Selection SwapMaterialManager::Select(std::shared_ptr<Part> part,
                                                           MaterialSelectionMode mode) const {
  // An empty Selection, recognised by its null `picked`, is the sign for a refused or unknown
  // part.
  if (!part || !CanSelect(*part, mode)) return {};
  // Looks for the users of the original material, not of the paint, so earlier swaps don't change
  // which parts belong together.
  if (mode == MaterialSelectionMode::Default) return {part, mode, registry_.UsersOf(part->originals.front().get())};
  if (mode == MaterialSelectionMode::Siblings)
    return {part, mode, registry_.NearestParts(*part->renderer->Owner().Parent()->Parent())};
  return {part, mode, {part}};
}

// An unknown key empties the selection, so a SwapMaterial that follows does nothing instead of
// painting the parts picked before.
void SwapMaterialManager::SelectComponent(const std::string& part, MaterialSelectionMode selectionMode) {
  registry_.Finish();
  selection_ = Select(registry_.Find(part), selectionMode);
}

void SwapMaterialManager::SelectComponent(MeshNodeViewModel& model, SceneObject* focusOverride) {
  registry_.Finish();
  // A leaf node is its own pick. Otherwise focusOverride goes first, and the pointer's focus is
  // asked only when there is none.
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
  // Replaced only after a successful pick: a refused one keeps the old selection, which
  // ResetMaterial still works on.
  selection_ = std::move(selection);
  SwapMaterialsViewModel::Instance->UpdateMaterial(Paintbrush());  // a reset may have left another one there
  SwapMaterial(Paintbrush());
  if (sounds) sounds->Tap(model.Owner().Position());
}

void SwapMaterialManager::UpdateSwapMode(bool isOn) {
  auto& slot = ApplicationManager::Instance().OnGazeEnterMeshNode;
  if (isOn)
    slot.Set(this, std::bind_front(&SwapMaterialManager::GazeEnter, this));
  else
    slot.Clear();
  UndoManager::Instance().SetState(!isOn, false);  // paint has an undo of its own: this one would take back a move
}

void SwapMaterialManager::GazeEnter(MeshNodeViewModel* node, IGazeRay* gazeRay) {
  const auto* ray = dynamic_cast<const GazeRayHandler*>(gazeRay);
  // Doesn't finish the registry as a pick does, so a part that isn't registered yet simply gets no
  // tooltip.
  const std::shared_ptr<Part> part = ray && ray->FocusedObject() ? registry_.Find(*ray->FocusedObject()) : nullptr;
  if (!node || !part) return;
  // The paintbrush is tested first, as the selection mode can only be asked of an existing panel.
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
  // Paints the current selection as one undo step. Without a material, a pick or a live renderer
  // nothing changes, not even lastSwap_.
  const std::shared_ptr<Part> picked = selection_.picked;
  if (!newMaterial || !picked || !picked->renderer) return;
  // The exchange stores the new swap and compares it with the one before: the same pick, mode and
  // material twice in a row paints once. Materials are compared by pointer, so an equal copy
  // counts as new. Step and the resets clear lastSwap_, so the same paint can go on again after
  // them.
  if (const auto swap = std::tuple(picked, selection_.mode, newMaterial); std::exchange(lastSwap_, swap) == swap)
    return;

  swapMaterialStack_.push_back({selection_, PaintParts(selection_.parts, newMaterial)});
  // The redo steps hold paint from before this swap and no longer fit what the parts show.
  redoMaterialStack_.clear();
  if (ISwapMaterialActionListener* listener = Listener()) {
    // One message carries the pick and the mode; the receiver selects by them again, so the other
    // parts needn't be sent.
    listener->ChangeMaterial(InstanceIdOf(*picked), picked->key, selection_.mode, *newMaterial);
    // The parts are captured by value, as selection_ may be another by the time this runs. It
    // calls PaintParts rather than SwapMaterial, so it adds no undo step and sends no message.
    delayedCommands_.RepeatAfterWaiting(
        WhenReady([=, this, parts = selection_.parts] { PaintParts(parts, newMaterial); }));
  }
  SceneUpdates::RenderMinimap();
}

MaterialPtr SwapMaterialManager::PaintOf(const Part& part) const {
  // Without a renderer there is nothing to read from, so the paint kept for the part's key counts.
  if (!part.renderer) {
    const auto removed = paintOfRemoved_.find(part.key);
    return removed == paintOfRemoved_.end() ? nullptr : removed->second;
  }
  const Renderable::Materials& materials = MaterialOverride::OwnMaterials(*part.renderer);
  // A part painted with its own original reads as unpainted.
  return materials.empty() || materials.front() == part.originals.front() ? nullptr : materials.front();
}

// Puts paint on, or with null gives the part its originals back. It also works for a removed part,
// whose paint is then only stored until the component returns.
void SwapMaterialManager::SetPaint(Part& part, const MaterialPtr& paint) {
  const bool isShown = PaintOf(part) == paint;
  part.isChanged = paint != nullptr;
  part.changedIn.reset();
  if (!part.renderer) {
    // emplace leaves an existing key untouched, so the old entry has to go first.
    paintOfRemoved_.erase(part.key);
    if (paint) paintOfRemoved_.emplace(part.key, paint);
    return;
  }
  // Recorded even if the paint already shows, since RemoveMaterialChanges may have cleared it.
  if (paint) part.changedIn = InstanceIdOf(part);
  if (isShown || part.originals.empty()) return;
  // Starts from the originals, not from what shows now: {A, B} painted with P gives {P, B}, and
  // null gives {A, B} again.
  Renderable::Materials materials = part.originals;
  if (paint) materials.front() = paint;
  MaterialOverride::SetOwnMaterials(*part.renderer, std::move(materials));
}

// Gives the paint that was there.
std::vector<MaterialPtr> SwapMaterialManager::PaintParts(const PartRegistry::Parts& parts, const MaterialPtr& paint) {
  std::vector<MaterialPtr> before;
  before.reserve(parts.size());
  for (const auto& part : parts) {
    // Read before SetPaint replaces it. Unpainted parts add a null, so entry i belongs to part i,
    // as Step expects.
    before.push_back(PaintOf(*part));
    SetPaint(*part, paint);
  }
  return before;
}

// A component that was deleted and brought back has new parts with the old keys.
void SwapMaterialManager::FindRestoredParts(Selection& selection) const {
  // A part still without a counterpart keeps its place, and SetPaint stores its paint by key.
  // `picked` must not be null here.
  const auto find = [this](std::shared_ptr<Part>& part) {
    if (part->renderer) return;
    if (std::shared_ptr<Part> restored = registry_.Find(part->key)) part = std::move(restored);
  };
  find(selection.picked);
  std::ranges::for_each(selection.parts, find);
}

void SwapMaterialManager::ChangeMaterial(const std::string& partName, MaterialPtr newMaterial) {
  // Selecting comes first because it finishes the registry; only then does a failed Find mean that
  // the part is unknown.
  SelectComponent(partName, MaterialSelectionMode::Selected);
  if (!registry_.Find(partName))
    return engine::Log::Error("Unable to find reference to part in dictionary, unable to swap material currently");
  SwapMaterial(std::move(newMaterial));
}

void SwapMaterialManager::ChangeComponentMaterial(int componentInstanceID, const std::string& partName,
                                                  MaterialPtr newMaterial) {
  // The id goes straight before partName with no separator. RemovePaint looks for keys such as
  // "12:...", so partName has to bring the colon.
  if (FindComponent(componentInstanceID))
    ChangeMaterial(std::to_string(componentInstanceID) + partName, std::move(newMaterial));
}

// Putting a step's paint on turns it into its opposite.
void SwapMaterialManager::Step(Stack& from, Stack& to) {
  if (from.empty()) return;
  SwapMaterialAction step = std::move(from.back());
  from.pop_back();
  // Before publishing and painting, since both need the parts that have a renderer now.
  FindRestoredParts(step.selection);
  // Has to come before apply, which exchanges the step's paint for the opposite one.
  PublishStep(step);
  // Undoing a swap from unpainted to A: the step holds null and the part shows A. Afterwards the
  // part shows its original and the step holds A, ready for the other stack.
  const auto apply = [this](SwapMaterialAction& action) {
    for (size_t i = 0; i < action.paint.size(); ++i) {
      Part& part = *action.selection.parts[i];
      const MaterialPtr before = PaintOf(part);
      SetPaint(part, std::exchange(action.paint[i], before));
    }
  };
  // Captures a copy of the step before apply turns it round, so the repeat puts on the same paint
  // as the call below.
  delayedCommands_.RepeatAfterWaiting(WhenReady([=]() mutable { apply(step); }));
  apply(step);
  to.push_back(std::move(step));
  lastSwap_ = {};
  SceneUpdates::RenderMinimap();
}

// One message where the step does the same to all its parts.
void SwapMaterialManager::PublishStep(const SwapMaterialAction& step) const {
  ISwapMaterialActionListener* listener = Listener();
  if (!listener) return;
  const auto publish = [listener](const Part& part, MaterialSelectionMode mode, const MaterialPtr& paint) {
    // Removed parts aren't published here; PaintRestoredParts does it when they come back with
    // paint.
    if (!part.renderer) return;
    if (paint)
      listener->ChangeMaterial(InstanceIdOf(part), part.key, mode, *paint);
    else
      listener->ResetMaterial(part.key, mode);
  };
  const auto& [picked, mode, parts] = step.selection;
  // Paint {A, A, A} counts 3 of 3 and goes out as one message in the step's mode; {A, none, A}
  // counts 2 of 3 and goes out part by part.
  const bool areAlike = std::ranges::count(step.paint, step.paint.front()) == std::ssize(step.paint);
  if (areAlike && picked->renderer) return publish(*picked, mode, step.paint.front());
  for (size_t i = 0; i < parts.size(); ++i) publish(*parts[i], MaterialSelectionMode::Selected, step.paint[i]);
}

void SwapMaterialManager::ResetMaterial() {
  if (!selection_.picked) return;
  FindRestoredParts(selection_);
  PaintParts(selection_.parts, nullptr);
  lastSwap_ = {};
  if (ISwapMaterialActionListener* listener = Listener()) {
    listener->ResetMaterial(selection_.picked->key, selection_.mode);
    delayedCommands_.RepeatAfterWaiting(WhenReady([this, parts = selection_.parts] { PaintParts(parts, nullptr); }));
  }
  // Shows the pick's original in the panel while the paintbrush keeps its material.
  if (SwapMaterialsViewModel* panel = SwapMaterialsViewModel::Instance)
    panel->UpdateMaterial(selection_.picked->originals.front());
  SceneUpdates::RenderMinimap();
}

void SwapMaterialManager::ResetAllMaterials() {
  registry_.ForEach([this](Part& part) { SetPaint(part, nullptr); });
  // Otherwise a component that is brought back later would return with its old paint.
  paintOfRemoved_.clear();
  lastSwap_ = {};
  if (ISwapMaterialActionListener* listener = Listener()) {
    delayedCommands_.Clear();  // the other users do the same on this message
    listener->ResetMaterials();
  }
  SceneUpdates::RenderMinimap();
}

// What was painted ----------------------------------------------------------------------------------

void SwapMaterialManager::RemoveMaterialChanges(int instanceId) {
  // Clears only the record of the instance: the part keeps its paint and isChanged, but
  // GetChangedRenderersDictionary leaves it out.
  registry_.ForEach([=](Part& part) {
    if (part.changedIn == instanceId) part.changedIn.reset();
  });
  if (ISwapMaterialActionListener* listener = Listener()) {
    listener->RemoveMaterialChanges(instanceId);
    delayedCommands_.RepeatAfterWaiting(WhenReady([=, this] { RemovePaint(instanceId); }));
  }
}

std::vector<Renderable*> SwapMaterialManager::GetChangedRenderers() const {
  std::vector<Renderable*> renderers;
  for (const auto& part : registry_.Changed()) renderers.push_back(part->renderer);
  return renderers;
}

// Groups by the id recorded when the paint was put on, and skips parts whose record is gone.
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

// An invalid text gives null, which SwapMaterial ignores, so a bad message paints nothing. The log
// gets at most its first 100 characters.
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
