// The part of the registry that remembers the layout as it was loaded and turns the scene back into records.
#include <algorithm>
#include <set>

#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentManager.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/ILayoutContent.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/OriginalComponentModel.h"
#include "shell/StringExtensions.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::Pose;
using engine::SceneObject;
using engine::Vec3;
using Status = LayoutComponent::ComponentStatus;

namespace {

constexpr int kLargestStoredId = 1'000'000'000;  // leaves room for new ids
constexpr int kFirstNodeId = -kLargestStoredId;

bool IsSaved(const SceneObject& container, const LayoutComponent& record) {
  if (container.Get<AlternativeComponentModel>()) return false;
  return !record.GUID.IsEmpty() || dynamic_cast<const LayoutComponentPoseable*>(&record);
}

// Whether the text has exactly the form in which this program writes a rotation.
bool IsOwnOrientationText(const std::string& text) {
  const std::vector<float> m = StringExtensions::ToFloats(text);
  if (m.size() != 9) return false;
  const auto row = [&](int first) { return PoseText::FromPosition({m[first], m[first + 1], m[first + 2]}); };
  return text == row(0) + ',' + row(3) + ',' + row(6);
}

// Reading and writing a matrix may change its last digits: a model that still has the very rotation that was read
// counts as unturned too, or each save would turn it a little further.
bool IsInitialPose(const Pose& pose, const std::string& orientation, const LayoutComponent& initial) {
  if (initial.Position.empty() && !initial.GlobalPosition.empty()) return false;
  if (!engine::AreEqual(pose.position, PoseText::ToPosition(initial.Position))) return false;
  if (orientation == initial.Orientation) return true;
  const engine::Quat read = PoseText::ToRotation(initial.Orientation);
  return std::min(glm::length(pose.rotation - read), glm::length(pose.rotation + read)) < 1e-6f &&
         IsOwnOrientationText(initial.Orientation);
}

DisassembledSceneryStruct PartEntry(const ComponentInstance& part, const Pose& pose, const SceneryAssembly& scenery) {
  const bool isInMetres = part.OriginalParentTransform == &scenery.Owner() || !(scenery.CadFile->UnitScale > 0);
  return {part.FullPath(), part.InstanceId(),
          PoseText::FromPosition(pose.position / (isInMetres ? 1 : scenery.CadFile->UnitScale)),
          PoseText::FromRotation(pose.rotation)};
}

// `spare`, if any, is an earlier copy of the same record, whose memory is used again.
std::shared_ptr<LayoutComponent> CopyOf(const LayoutComponent& record, std::shared_ptr<LayoutComponent> spare) {
  if (!spare || typeid(record) != typeid(LayoutComponent)) return record.Clone();
  *spare = record;
  return spare;
}

// A node that was moved as its detail has no id. Stored, each has one of its own: other programs place parts by their
// ids. It is far below those of the alternatives to components, which count down from -1.
void NumberNodes(Layout& layout) {
  int next = kFirstNodeId;
  const auto number = [&next](std::vector<DisassembledSceneryStruct>& parts) {
    for (DisassembledSceneryStruct& part : parts)
      if (part.InstanceID == LayoutModelInstance::kNoId) part.InstanceID = next++;
  };
  number(layout.BaseDisassembledParts);
  for (const std::shared_ptr<LayoutComponent>& record : layout.Components) number(record->DisassembledSceneryParts);
}

bool HasNamesake(const SceneObject& object) {
  return object.Parent() && std::ranges::count(object.Parent()->Children(), object.Name(), &SceneObject::Name) > 1;
}

void KeepTrackedComponents(const PathAnalysisDefinitionList& definitions) {
  for (const std::shared_ptr<PathAnalysisDefinition>& definition : definitions)
    for (const std::shared_ptr<Path>& path : definition->Paths)
      if (path->TrackedObjectType == TrackedObjectType::Component)
        if (ComponentInstance* component = path->LinkedComponentInstance()) component->ForceComponentSave = true;
}

}  // namespace

// The layout as it was loaded -----------------------------------------------------------------------

void ComponentManager::KeepStoredLayout(const LayoutPackage& package) {
  assert(package.ProductionLayout);
  const auto stored = std::make_shared<LayoutPackage>(package);
  stored_ = stored;
  LayoutState::Instance().Source = package.ProductionLayout->GetLayoutSourceType();
  AssignStoredIds(package);
  AssignStoredPartIds(*stored->ProductionLayout);
  baseParts_ = stored->ProductionLayout->BaseDisassembledParts;
  for (const Record& record : package.ProductionLayout->Components) KeepUnplacedComponent(record);
  for (ILayoutContent* content : Contents())
    if (content) content->ReadFrom(*stored_);
}

// A record keeps its id, or without one takes its place in the list. When that is taken it gets a new one, the same
// for every user who reads the package.
void ComponentManager::AssignStoredIds(const LayoutPackage& package) {
  const LayoutComponents& records = package.ProductionLayout->Components;
  const auto isUsable = [](int id) { return id > 0 && id <= kLargestStoredId; };
  std::set<int> taken;
  std::vector<size_t> withoutId;
  for (size_t i = 0; i < records.size(); ++i)
    if (!isUsable(records[i]->InstanceID) || !taken.insert(records[i]->InstanceID).second) withoutId.push_back(i);

  const auto takeParts = [&](const std::vector<DisassembledSceneryStruct>& parts) {
    for (const DisassembledSceneryStruct& part : parts)
      if (isUsable(part.InstanceID)) taken.insert(part.InstanceID);
  };
  takeParts(package.ProductionLayout->BaseDisassembledParts);
  for (const Record& record : records) takeParts(record->DisassembledSceneryParts);

  std::erase_if(withoutId, [&](size_t i) {
    const int byPlace = static_cast<int>(i) + 1;
    if (records[i]->InstanceID != 0 || !taken.insert(byPlace).second) return false;
    records[i]->InstanceID = byPlace;
    return true;
  });
  RaiseNextId(taken.empty() ? 0 : *taken.rbegin());
  for (const size_t i : withoutId) {
    const int stored = std::exchange(records[i]->InstanceID, ReserveInstanceId());
    engine::Log::Warning("The layout's component {} can't have the instance ID {}; it gets {}", records[i]->Name,
                         stored, records[i]->InstanceID);
  }
}

// Gives a part a new id if its own is in use: it could neither be placed nor be saved separately. One part of each
// scenery may have the scenery's own id: the model as a whole. A node that was moved as its detail has none.
void ComponentManager::AssignStoredPartIds(Layout& layout) {
  std::set<int> componentIds{0}, partIds;
  for (const Record& record : layout.Components) componentIds.insert(record->InstanceID);
  const auto assign = [&](int sceneryId, std::vector<DisassembledSceneryStruct>& parts) {
    for (DisassembledSceneryStruct& part : parts) {
      const int id = part.InstanceID;
      if (id < 0) {
        part.InstanceID = LayoutModelInstance::kNoId;
        continue;
      }
      const bool isFree = id == sceneryId || (id > 0 && id <= kLargestStoredId && !componentIds.contains(id));
      if (isFree && partIds.insert(id).second) continue;
      part.InstanceID = ReserveInstanceId();
      engine::Log::Warning("The layout's part {} can't have the instance ID {}; it gets {}", part.Name, id,
                           part.InstanceID);
    }
  };
  assign(0, layout.BaseDisassembledParts);
  for (const Record& record : layout.Components) assign(record->InstanceID, record->DisassembledSceneryParts);
}

void ComponentManager::KeepUnplacedComponent(Record record) {
  const int id = record->InstanceID;
  RaiseNextId(id);
  if (!HasInstance(id)) unplaced_[id] = std::move(record);
}

void ComponentManager::AddInitialComponentState(int instanceId, const LayoutComponent& record) {
  const Record& initial = initialComponentStates_[instanceId] = record.Clone();
  initial->Status = Status::Unchanged;
}

ComponentManager::Record ComponentManager::InitialState(int instanceId) const {
  const auto found = initialComponentStates_.find(instanceId);
  return found == initialComponentStates_.end() ? nullptr : found->second;
}

void ComponentManager::AddContent(ILayoutContent* content) {
  if (std::find(contents_.begin(), contents_.end(), content) != contents_.end()) return;
  contents_.emplace_back(content);
  if (stored_) content->ReadFrom(*stored_);
}

std::vector<engine::Ref<ILayoutContent>> ComponentManager::Contents() const {
  std::vector<engine::Ref<ILayoutContent>> contents = contents_;
  std::erase_if(contents, [](const engine::Ref<ILayoutContent>& content) { return !content; });
  return contents;
}

// The layout as it is now ---------------------------------------------------------------------------

// The stored package with the entries that features own replaced.
LayoutPackage ComponentManager::UpdatedContents() {
  LayoutPackage package = stored_ ? *stored_ : LayoutPackage{.ProductionLayout = Layout()};
  for (ILayoutContent* content : Contents())
    if (content) content->WriteTo(package);
  return package;
}

std::optional<PathAnalysisDefinitionList> ComponentManager::GetPathAnalysisDefinitions() {
  for (ILayoutContent* content : Contents()) {
    if (content->PackageEntry() != LayoutPackage::XML_FILENAME_PATH_ANALYSIS) continue;
    LayoutPackage package;
    content->WriteTo(package);
    return package.PathAnalysisDefinitions;
  }
  return stored_ ? stored_->PathAnalysisDefinitions : std::nullopt;
}

LayoutPackage ComponentManager::GetUpdatedLayout() {
  LayoutPackage package = UpdatedContents();
  if (package.PathAnalysisDefinitions) {
    KeepTrackedComponents(*package.PathAnalysisDefinitions);
    for (std::shared_ptr<PathAnalysisDefinition>& definition : *package.PathAnalysisDefinitions)
      definition = definition->Clone();
  }
  Layout& layout = *package.ProductionLayout;
  layout.BaseDisassembledParts = GetBaseDisassembledSceneryParts();
  layout.Components.clear();
  GetUpdatedLayoutComponents();
  for (Placed& placed : components_)
    if (placed.container && IsSaved(*placed.container, *placed.record))
      layout.Components.push_back(CopyOf(*placed.record, std::move(placed.spare)));
  for (const auto& [id, record] : unplaced_) layout.Components.push_back(record->Clone());
  NumberNodes(layout);

  // The two kinds of source mean different things by a GlobalPosition, and a record that was never placed may have
  // nothing else. All placed ones have a Position, which counts first.
  const bool needsSource = layout.GetLayoutSourceType() == LayoutSourceType::ExtractTopLevelUtility &&
                           std::any_of(unplaced_.begin(), unplaced_.end(), [](const auto& entry) {
                             return entry.second->Position.empty() && !entry.second->GlobalPosition.empty();
                           });
  if (!needsSource) layout.SetLayoutSourceType(LayoutSourceType::XRClientSave);
  return package;
}

engine::Task<> ComponentManager::PreparePoseTexts(engine::TimeSlice slice) {
  std::vector<uint64_t> keys;
  for (const Placed& placed : components_) keys.push_back(placed.container.Key());
  for (const uint64_t key : keys) {
    if (const auto found = byContainer_.find(key); found != byContainer_.end() && found->second->container) {
      Placed& placed = *found->second;
      if (IsSaved(*placed.container, *placed.record)) UpdateRecord(placed);
      placed.spare = placed.record->Clone();
    }
    co_await slice;
  }
}

LayoutComponents ComponentManager::GetUpdatedLayoutComponents() {
  // Models that are still being animated are saved at their target.
  for (const auto& [id, instance] : instances_)
    if (instance) instance->EndTransformAnimation();

  LayoutComponents records;
  records.reserve(components_.size());
  for (Placed& placed : components_) {
    if (!placed.container || !IsSaved(*placed.container, *placed.record)) continue;
    UpdateRecord(placed);
    records.push_back(placed.record);
  }
  return records;
}

const ComponentManager::PoseTexts& ComponentManager::CurrentTexts(Placed& placed, const Record& initial) {
  const SceneObject& container = *placed.container;
  const auto* instance = container.Get<ComponentInstance>();
  if (instance && instance->OriginalComponentModel()) instance->OriginalComponentModel()->FollowNow();

  const Pose pose = Hierarchy::PoseUnder(container, &Owner());
  std::optional<PoseTexts>& texts = placed.texts;
  if (!texts || texts->pose.position != pose.position || texts->pose.rotation != pose.rotation)
    texts = {pose, PoseText::FromPosition(pose.position), PoseText::FromRotation(pose.rotation)};
  if (texts->comparedWith != initial) {
    texts->comparedWith = initial;
    texts->isInitial = initial && IsInitialPose(pose, texts->orientation, *initial);
  }

  std::optional<Vec3> global;
  if (!texts->isInitial && PreferenceManager::Instance().SetLayoutGlobalPositions()) {
    const SceneObject& model = container.ChildCount() > 0 ? *container.Child(0) : container;
    const std::shared_ptr<CADFile> file = container.Get<LayoutModelInstance>()->GetCADFile();
    const engine::Quat axis = file ? file->AxisRotation() : engine::kNoRotation;
    global = glm::inverse(axis) * (Hierarchy::PoseUnder(model, &Owner()).position - sceneryOffset_) / BaseUnitScale();
  }
  if (std::exchange(texts->globalPosition, global) != global && global)
    texts->globalPositionText = PoseText::FromPosition(*global);
  return *texts;
}

void ComponentManager::UpdateRecord(Placed& placed) {
  LayoutComponent& record = *placed.record;
  record.InstanceID = GetInstanceForGameObject(*placed.container);
  const Record initial = InitialState(record.InstanceID);
  const PoseTexts& texts = CurrentTexts(placed, initial);
  if (initial) {
    record.UniqueOccurrenceID = initial->UniqueOccurrenceID;
    record.Status = texts.isInitial ? Status::Unchanged : Status::Moved;
  }
  if (texts.isInitial) {  // undo what an earlier save may have written into the record
    record.Position = initial->Position;
    record.Orientation = initial->Orientation;
    record.GlobalPosition = initial->GlobalPosition;
  } else if (record.Status == Status::New || record.Status == Status::Moved) {
    record.Position = texts.position;
    record.Orientation = texts.orientation;
    if (texts.globalPosition) record.GlobalPosition = texts.globalPositionText;
  }
  if (record.Type == LayoutComponent::ComponentType::Scenery)
    record.DisassembledSceneryParts = DisassembledParts(record.InstanceID);
}

std::vector<DisassembledSceneryStruct> ComponentManager::GetBaseDisassembledSceneryParts() {
  return DisassembledParts(0);
}

std::vector<DisassembledSceneryStruct> ComponentManager::StoredParts(int sceneryId) const {
  if (sceneryId == 0) return baseParts_;
  const SceneryAssembly* scenery = FindScenery(sceneryId);
  const Record record = scenery ? GetLayoutData(scenery->Owner()) : nullptr;
  return record ? record->DisassembledSceneryParts : std::vector<DisassembledSceneryStruct>();
}

void ComponentManager::KeepPartsOf(const SceneryAssembly& scenery) {
  const int id = scenery.InstanceId();
  if (id == 0)
    baseParts_ = DisassembledParts(id);
  else if (const Record record = GetLayoutData(scenery.Owner()))
    record->DisassembledSceneryParts = DisassembledParts(id);
}

// A stored part starts at its stored pose, so it is saved whether it has moved since or not. Stored entries whose
// part was not found stay as they are, but not a second entry for a part. A detail's moves are those of its node, which
// need not have an id.
std::vector<DisassembledSceneryStruct> ComponentManager::DisassembledParts(int sceneryId) {
  const SceneryAssembly* scenery = FindScenery(sceneryId);
  const std::vector<DisassembledSceneryStruct> stored = StoredParts(sceneryId);
  std::set<int> storedIds;
  std::set<std::string_view> storedNodes;
  for (const DisassembledSceneryStruct& entry : stored) {
    if (entry.InstanceID == LayoutModelInstance::kNoId)
      storedNodes.insert(entry.Name);
    else
      storedIds.insert(entry.InstanceID);
  }
  std::map<const ComponentInstance*, ComponentInstance*> parts;  // and the detail in its stead, if any
  std::vector<ComponentInstance*> order;
  for (ComponentInstance* part : scenery ? DisassembledInstances(sceneryId) : std::vector<ComponentInstance*>()) {
    ComponentInstance* node = part->DetailOf ? part->DetailOf->Get<ComponentInstance>() : part;
    const auto [slot, isNew] = parts.try_emplace(node);
    if (isNew) order.push_back(node);
    if (part->DetailOf) slot->second = part;
  }

  std::vector<DisassembledSceneryStruct> entries;
  std::set<std::string_view> found;  // the paths that lead to one part only
  for (ComponentInstance* part : order) {
    ComponentInstance* detail = parts[part];
    const bool wasStored = storedIds.erase(part->InstanceId()) > 0 || storedNodes.contains(part->FullPath());
    const bool hasId = part->InstanceId() != LayoutModelInstance::kNoId;
    if (!wasStored && !(hasId && part->ShouldComponentBeSaved()) && !(detail && detail->HasComponentMoved())) continue;
    entries.push_back(PartEntry(*part, detail ? detail->NodePose() : part->Place(), *scenery));
    if (!hasId || !HasNamesake(part->Owner())) found.insert(part->FullPath());
  }
  for (const DisassembledSceneryStruct& entry : stored) {
    const bool isWaiting = entry.InstanceID == LayoutModelInstance::kNoId || storedIds.contains(entry.InstanceID);
    if (isWaiting && !found.contains(entry.Name)) entries.push_back(entry);
  }
  return entries;
}

void ComponentManager::SetSaveAsNewComponentStatus() {
  for (const Placed& placed : components_) placed.record->Status = Status::New;
}

}  // namespace brindlow
