// GuideDataManager: names, thumbnails, and what is particular to assemblies, shapes, media, tools and point clouds.
#include "engine/core/Log.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuideObjectKinds.h"
#include "model/tree/CADNode.h"

namespace brindlow {

using engine::Guid;
using engine::Log;
using Kind = GuideObjectType;

// Names and thumbnails ------------------------------------------------------------------------------------

std::string GuideDataManager::GetName(const GuidesObject& guidesObject) {
  // Assemblies and media answer with the name of the model or media they were made from, so all
  // instances of one share it. The other kinds have a name on their own record.
  switch (guidesObject.ObjectType()) {
    case Kind::Component: {
      Data::Component& record = componentDictionary_.At(guidesObject);
      // Reading can write: a component without a stored name takes that of its scene object and
      // keeps it, so later calls return the same name even if the scene object is renamed.
      if (record.Name().empty()) record.SetName(guidesObject.Owner().Name());
      return record.Name();
    }
    case Kind::Assembly:
      return assemblyDictionary_.At(guidesObject).Model().Name();
    case Kind::AssemblyNode:
      return nodesDictionary_.At(guidesObject).Name();
    case Kind::AssemblyNodeGroup:
      return groupsDictionary_.At(guidesObject).GroupName();
    case Kind::MediaItem:
      return mediaDictionary_.At(guidesObject).Media().Name();
    case Kind::AnimatedModel:
      return animatedModelDictionary_.At(guidesObject).Name();
    default:
      // Shapes, tool activators and point clouds, among others, end here and give an empty string.
      // The index 0 appears twice in the text, so one argument fills both places.
      Log::Warning("GuideDataManager.GetName({0}) No name found for object {0}", guidesObject.Owner().Name());
      return {};
  }
}

// Only components, nodes, groups and animated models can be renamed. For other kinds the call does
// nothing, so SaveGuideObjectDataOnStep can use it without asking for the kind first.
void GuideDataManager::SetName(const GuidesObject& guidesObject, std::string name) {
  if (Data::PartRecord* part = PartRecordOf(guidesObject))
    part->SetName(std::move(name));
  else if (guidesObject.IsGroup())
    groupsDictionary_.At(guidesObject).SetGroupName(std::move(name));
  else if (guidesObject.IsAnimatedModel())
    animatedModelDictionary_.At(guidesObject).SetName(std::move(name));
}

// The thumbnail belongs to the model, so all its instances show the same one. Callers must expect
// null for every other kind, nodes and groups included.
Data::SpritePtr GuideDataManager::GetSprite(const GuidesObject& guidesObject) const {
  switch (guidesObject.ObjectType()) {
    case Kind::Component:
      return componentDictionary_.At(guidesObject).Model().Thumbnail();
    case Kind::Assembly:
      return assemblyDictionary_.At(guidesObject).Model().Thumbnail();
    case Kind::AnimatedModel:
      return animatedModelDictionary_.At(guidesObject).Model().Thumbnail();
    default:
      return nullptr;
  }
}

// Assemblies ----------------------------------------------------------------------------------------------

const Data::RecordList<Data::AssemblyNode>& GuideDataManager::GetNodes(const GuideAssembly& assembly) const {
  // Hands out the assembly's own list, not a copy, so it must not be kept beyond the removal of
  // the assembly.
  return assemblyDictionary_.At(assembly).Nodes();
}

const Data::RecordList<Data::NodeGroup>& GuideDataManager::GetNodeGroups(const GuideAssembly& assembly) const {
  return assemblyDictionary_.At(assembly).NodeGroups();
}

// Cuts the leading root index from each reference: "0,2,1" becomes "2,1". The length test is
// needed because substr throws when its start lies beyond the end of the text, as it would for an
// empty reference.
void GuideDataManager::FixOutdatedNodeRefs(const GuideAssembly& assembly) {
  constexpr size_t kExtraRoot = std::string_view("0,").size();
  for (const auto& node : GetNodes(assembly))
    if (node->ChildRef.size() >= kExtraRoot) node->SetNodeRef(node->ChildRef.substr(kExtraRoot));
}

Guid GuideDataManager::GetFirstActiveStepOfAssemblyNode(const GuideAssemblyNode& node) const {
  return nodesDictionary_.At(node).GetFirstActiveStep(*this);
}

// A group knows its nodes by their reference text, not by pointer, so RemoveNodeFromGroup has to
// build the same text to find the entry again. The node must have its CAD node by then.
void GuideDataManager::AddNodeToGroup(GuideAssemblyNode& node, const AssemblyNodeGroup& group) {
  groupsDictionary_.At(group).AddNodeToNodeGroup(node.CADNode()->NodeRefString());
}

void GuideDataManager::RemoveNodeFromGroup(GuideAssemblyNode& node, const AssemblyNodeGroup& group) {
  groupsDictionary_.At(group).RemoveNodeFromGroup(node.CADNode()->NodeRefString());
}

// Moves the origin on the steps that already have an entry for the group. With five steps and
// entries on the second and fourth, two entries are moved; the test keeps GetStepData from being
// called for the other three.
void GuideDataManager::MoveGroupOrigin(const AssemblyNodeGroup& group, const engine::Pose& origin) {
  Data::NodeGroup& record = groupsDictionary_.At(group);
  for (const Guid step : Steps())
    if (record.StepRecords().Contains(step)) record.GetStepData(step).MoveOrigin(origin);
}

bool GuideDataManager::HasStepEntries(const GuideAssemblyNode& node) const {
  return !nodesDictionary_.At(node).StepRecords().All().empty();
}

// Shapes --------------------------------------------------------------------------------------------------

Data::Shape* GuideDataManager::GetShapeByName(const std::string& name) const {
  // For callers that expect the shape to exist: it adds an error message to the plain lookup, but
  // still returns null, which they have to check.
  Data::Shape* shape = nullptr;
  if (!ShapeExistsInData(name, shape)) Log::Error("Shape '{}' not found in the data!", name);
  return shape;
}

bool GuideDataManager::ShapeExistsInData(const std::string& shapeName, Data::Shape*& existingShape) const {
  // The list holds pointers to shapes; the projection reaches through them to compare names. The
  // match is exact, and the first one wins.
  const auto found = std::ranges::find(shapes_, shapeName, &Data::Shape::Name);
  // Written on a miss as well, so the caller's pointer never keeps an older value.
  existingShape = found == shapes_.end() ? nullptr : found->get();
  return existingShape;
}

bool GuideDataManager::ShapeHasLabel(const GuideShape& shape) const {
  // Uses Find where the getters below use At, so that a shape without a record simply has no
  // label.
  const Data::ShapeInstance* record = shapeDictionary_.Find(shape);
  return record && !record->Label().empty();
}

const std::string& GuideDataManager::GetShapeLabel(const GuideShape& shape) const {
  // Refers to the text inside the record; copy it if it is needed after the next SetShapeLabel or
  // after the shape is removed.
  return shapeDictionary_.At(shape).Label();
}

void GuideDataManager::SetShapeLabel(const GuideShape& shape, std::string text) {
  shapeDictionary_.At(shape).SetLabel(std::move(text));
}

ShapeAnimationType GuideDataManager::GetShapeAnimationType(const GuideShape& shape) const {
  return shapeDictionary_.At(shape).ShapeAnimationType();
}

void GuideDataManager::SetShapeAnimationType(const GuideShape& shape, ShapeAnimationType type) {
  shapeDictionary_.At(shape).SetShapeAnimationType(type);
}

HandType GuideDataManager::GetShapeHandType(const GuideShape& hand) const {
  return shapeDictionary_.At(hand).HandType();
}

void GuideDataManager::SetShapeHandType(const GuideShape& hand, HandType type) {
  // A value for which EnumText has no text is stored as OpenHand.
  shapeDictionary_.At(hand).SetHandType(engine::EnumText(type).empty() ? HandType::OpenHand : type);
}

engine::Color GuideDataManager::GetShapeColor(const GuideShape& shape) const {
  return shapeDictionary_.At(shape).Color();
}

void GuideDataManager::SetShapeColor(const GuideShape& shape, engine::Color colour) {
  shapeDictionary_.At(shape).SetColor(colour);
}

int GuideDataManager::GetShapeBlendState(const GuideShape& arrow) const {
  return shapeDictionary_.At(arrow).BlendState();
}

void GuideDataManager::SetShapeBlendState(const GuideShape& arrow, int blendState) {
  shapeDictionary_.At(arrow).SetBlendState(blendState);
}

// Media, tools and point clouds -----------------------------------------------------------------------------

const Data::Media& GuideDataManager::MediaOf(const GuidesMediaItem& item) const {
  return mediaDictionary_.At(item).Media();
}

// The text of the enum value is the key under which a tool is stored, so renaming a value
// separates it from the tools in existing data. A missing tool is added, which is why this returns
// a reference and is not const.
Data::Tool& GuideDataManager::GetToolDataFromType(ActivatorType activatorType) {
  const std::string name(engine::EnumText(activatorType));
  const auto found = std::ranges::find(tools_, name, &Data::Tool::Name);
  return found == tools_.end() ? Data::Append(tools_, name) : **found;
}

// This is the id that ghosts keep as their linked tool activator; IsToolRequired compares the two.
Guid GuideDataManager::GetToolId(const ToolActivator& activator) const {
  return toolDictionary_.At(activator).Id();
}

// Goes through the records because the dictionary leads only from object to record. An instance
// with no scene object yet is passed over. A miss is silent, for callers such as ToolActivatorsOf
// to whom it is normal; GetToolActivatorById logs it.
ToolActivator* GuideDataManager::FindToolActivator(Guid toolActivatorId) const {
  for (const auto& tool : tools_)
    for (const auto& instance : tool->Instances())
      if (instance->Id() == toolActivatorId && instance->Activator()) return instance->Activator();
  return nullptr;
}

ToolActivator* GuideDataManager::GetToolActivatorById(Guid toolActivatorId) const {
  ToolActivator* activator = FindToolActivator(toolActivatorId);
  if (!activator) Log::Error("Tool activator with ID {} not found in dictionary!", toolActivatorId.ToText());
  return activator;
}

// Null covers two cases: the id is unknown, or its record exists but no scene object is linked to
// it yet.
PointCloudObject* GuideDataManager::LoadedPointCloud(Guid id) const {
  for (const auto& cloud : pointClouds_)
    if (cloud->Id() == id && cloud->LinkedObject()) return cloud->LinkedObject();
  return nullptr;
}

}  // namespace brindlow
