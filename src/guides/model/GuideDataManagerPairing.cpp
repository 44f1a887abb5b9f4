// GuideDataManager: which scene object belongs to which record.
#include "engine/core/Log.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuideObjectKinds.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/Shape.h"

namespace brindlow {

using engine::Log;
using Kind = GuideObjectType;

namespace {

// Enters the pair and hands the record back, so that the caller can go on to set the link from
// record to object in the same statement. A pair needs both directions: the dictionary leads from
// object to record, and the record's own pointer leads back.
template <class Object, class Record>
Record& Pair(Pairings<Object, Record>& pairings, Object& object, Record& record) {
  pairings.Add(object, record);
  return record;
}

// Checks first, so that a second call leaves no record behind that no object owns.
template <class Object, class Record, class Create>
Record& PairWithNew(Pairings<Object, Record>& pairings, Object& object, Create create) {
  // The check has to stand before create() runs, because create() adds to the guide data. The
  // factory is passed as a callable rather than a finished record for this reason.
  pairings.CheckUnpaired(object);
  return Pair(pairings, object, create());
}

// Takes the base class, so that RemoveFromData can pass its object on without a cast. The
// reference stays usable after Remove because the record lives in the guide data; the dictionary
// only refers to it.
template <class Object, class Record>
Record& Unpair(Pairings<Object, Record>& pairings, const GuidesObject& object) {
  // Must be looked up before Remove, which drops the entry that leads to it.
  Record& record = pairings.At(object);
  pairings.Remove(object);
  return record;
}

}  // namespace

// Objects made from the data ----------------------------------------------------------------------------

bool GuideDataManager::PairWithData(GuidesObject& guidesObject, int objectIndex, int instanceIndex) {
  // objectIndex picks the model or media entry and instanceIndex the record inside it; groups,
  // shapes and point clouds do without objectIndex. False means that nothing was paired. Assembly
  // nodes and tool activators end in the default case here, since each has its own overload below.
  switch (guidesObject.ObjectType()) {
    case Kind::Component: {
      GuidesComponent& component = *guidesObject.AsComponent();
      // With objectIndex 2 and instanceIndex 0, this is the first component record of the third
      // model.
      Data::Component& record = *models_.at(objectIndex)->Components().at(instanceIndex);
      Pair(componentDictionary_, component, record).SetPairedComponent(&component);
      return true;
    }
    case Kind::Assembly: {
      GuideAssembly& assembly = *guidesObject.AsAssembly();
      Data::Assembly& record = *models_.at(objectIndex)->Assemblies().at(instanceIndex);
      Pair(assemblyDictionary_, assembly, record).SetLinkedAssembly(&assembly);
      return true;
    }
    case Kind::AnimatedModel: {
      AnimatedModel& model = *guidesObject.AsAnimatedModel();
      Data::AnimatedModelData& record = *models_.at(objectIndex)->AnimatedModels().at(instanceIndex);
      Pair(animatedModelDictionary_, model, record).SetLinkedModel(&model);
      return true;
    }
    case Kind::MediaItem: {
      GuidesMediaItem& item = *guidesObject.AsMedia();
      Data::MediaInstance& record = *media_.at(objectIndex)->Instances().at(instanceIndex);
      Pair(mediaDictionary_, item, record).SetLinkedMedia(&item);
      return true;
    }
    case Kind::AssemblyNodeGroup:
      return PairGroup(*guidesObject.AsGroup(), instanceIndex);
    case Kind::Shape:
      return PairShape(*guidesObject.AsShape(), instanceIndex);
    case Kind::PointCloud:
      return PairPointCloud(*guidesObject.AsPointCloud());
    default:
      return false;
  }
}

// The parent assembly must be paired before its groups, because GetNodeGroups finds the assembly's
// record through assemblyDictionary_. The index counts within that one assembly.
bool GuideDataManager::PairGroup(AssemblyNodeGroup& group, int instanceIndex) {
  Data::NodeGroup& record = *GetNodeGroups(*group.ParentAssembly()).at(instanceIndex);
  Pair(groupsDictionary_, group, record).SetLinkedGroup(&group);
  return true;
}

// The object's name has to equal the name of a shape in the data. GetShapeByName logs a miss; then
// nothing is paired and the null pointer becomes the false result.
bool GuideDataManager::PairShape(GuideShape& shapeObject, int instanceIndex) {
  Data::Shape* shape = GetShapeByName(shapeObject.Name());
  if (shape)
    Pair(shapeDictionary_, shapeObject, *shape->Instances().at(instanceIndex)).SetLinkedShape(*shape, shapeObject);
  return shape;
}

bool GuideDataManager::PairPointCloud(PointCloudObject& pointCloud) {
  // Searched from the back, so if two records share an Id, the later one in the list is paired.
  for (auto record = pointClouds_.rbegin(); record != pointClouds_.rend(); ++record) {
    if ((*record)->Id() != pointCloud.Id()) continue;
    Pair(pointCloudDictionary_, pointCloud, **record).PairWithObject(&pointCloud);
    return true;
  }
  Log::Error("No point cloud with Id {} was found in the guide data.", pointCloud.Id().ToText());
  return false;
}

// Needs the parent assembly to be paired already. If that assembly has no data for the node, the
// node stays unpaired and the result is false.
bool GuideDataManager::PairWithData(GuideAssemblyNode& node) {
  Data::AssemblyNode* record = assemblyDictionary_.At(*node.ParentAssembly()).GetNodeData(node);
  if (record) Pair(nodesDictionary_, node, *record).SetLinkedNode(&node);
  return record;
}

// The index counts within one tool type: 1 is the second instance of this type, however many tools
// of other types there are. There is no false result, since GetToolDataFromType returns a tool in
// every case.
bool GuideDataManager::PairWithData(ToolActivator& tool, int instanceIndex) {
  Pair(toolDictionary_, tool, *GetToolDataFromType(tool.Type()).Instances().at(instanceIndex)).SetActivator(&tool);
  return true;
}

// Objects that an author adds -----------------------------------------------------------------------------

Data::Component& GuideDataManager::CreateNewComponentData(GuidesComponent& component, int modelsIndex) {
  // The return type is written out because a lambda otherwise deduces a plain value and drops the
  // reference; the dictionary has to be given the record that sits in the model's list. The other
  // factories below do the same.
  const auto create = [&]() -> Data::Component& { return models_.at(modelsIndex)->CreateNewComponentData(component); };
  return PairWithNew(componentDictionary_, component, create);
}

Data::Assembly& GuideDataManager::CreateNewAssemblyData(GuideAssembly& assembly, int modelsIndex) {
  const auto create = [&]() -> Data::Assembly& { return models_.at(modelsIndex)->CreateNewAssemblyData(assembly); };
  return PairWithNew(assemblyDictionary_, assembly, create);
}

Data::AssemblyNode& GuideDataManager::CreateNewAssemblyNodeData(GuideAssemblyNode& assemblyNode) {
  // Looked up outside the factory: the new record is made by the parent's record, so the assembly
  // has to be paired before any node is added to it.
  Data::Assembly& assembly = assemblyDictionary_.At(*assemblyNode.ParentAssembly());
  const auto create = [&]() -> Data::AssemblyNode& { return assembly.CreateNewNodeData(assemblyNode); };
  return PairWithNew(nodesDictionary_, assemblyNode, create);
}

Data::NodeGroup& GuideDataManager::CreateNewGroupData(AssemblyNodeGroup& group) {
  Data::Assembly& assembly = assemblyDictionary_.At(*group.ParentAssembly());
  const auto create = [&]() -> Data::NodeGroup& { return assembly.CreateNewGroupData(group); };
  return PairWithNew(groupsDictionary_, group, create);
}

Data::AnimatedModelData& GuideDataManager::CreateNewAnimatedModelData(AnimatedModel& model, int modelsIndex) {
  // The model is both the maker of the record and an argument to it. RemoveFromData later asks the
  // record for its model in order to delete it.
  Data::Model& owner = *models_.at(modelsIndex);
  const auto create = [&]() -> Data::AnimatedModelData& { return owner.CreateNewAnimatedModelData(model, owner); };
  return PairWithNew(animatedModelDictionary_, model, create);
}

// Shapes of one type share a single Data::Shape, made when the first of them is added. Three
// objects of a new type give one shape with three instances. Both steps sit in the factory, so an
// object that is already paired adds neither.
Data::ShapeInstance& GuideDataManager::CreateNewShapeData(GuideShape& shapeObject, const Shape& shapeType) {
  const auto create = [&]() -> Data::ShapeInstance& {
    Data::Shape* shape = nullptr;
    // Asks ShapeExistsInData and not GetShapeByName, because a missing shape is normal here and
    // should not be logged as an error. The call also sets the pointer when the shape is found.
    if (!ShapeExistsInData(shapeType.Name, shape))
      shape = &Data::Append(shapes_, shapeType.Name, shapeType.Sprite, shapeType.Type);
    return shape->CreateNewShapeInstance(shapeObject);
  };
  return PairWithNew(shapeDictionary_, shapeObject, create);
}

Data::MediaInstance& GuideDataManager::CreateNewMediaData(GuidesMediaItem& media, int mediaIndex) {
  const auto create = [&]() -> Data::MediaInstance& { return media_.at(mediaIndex)->CreateMediaInstance(media); };
  return PairWithNew(mediaDictionary_, media, create);
}

Data::ToolInstance& GuideDataManager::CreateNewToolData(ToolActivator& toolActivator, ActivatorType toolType) {
  const auto create = [&]() -> Data::ToolInstance& {
    // The instance is created with the step that is current at this moment, so the tracker must
    // already be on the step the tool is meant for.
    return GetToolDataFromType(toolType).CreateNewToolInstance(toolActivator, StepTracker::Instance->CurrentStep());
  };
  return PairWithNew(toolDictionary_, toolActivator, create);
}

Data::PointCloud& GuideDataManager::CreateNewPointCloudData(PointCloudObject& pointCloud) {
  const auto create = [&]() -> Data::PointCloud& {
    return Data::Append(pointClouds_, pointCloud.Id(), pointCloud.Name(), pointCloud.ReadOneLineInEveryX());
  };
  Data::PointCloud& record = PairWithNew(pointCloudDictionary_, pointCloud, create);
  // The record is built from the id, name and line setting alone and knows nothing of the object
  // yet, so the link back is set here, as PairPointCloud does for loaded ones.
  record.PairWithObject(&pointCloud);
  return record;
}

// Removing ----------------------------------------------------------------------------------------------

void GuideDataManager::RemoveFromData(GuidesObject& guidesObject) {
  // Each case unpairs first and then asks the record's owner to remove it. The order matters: the
  // dictionary must not keep an entry for a record that is gone. Kinds without a case are ignored.
  switch (guidesObject.ObjectType()) {
    case Kind::Component: {
      const Data::Component& record = Unpair(componentDictionary_, guidesObject);
      return record.Model().RemoveComponentFromData(record);
    }
    case Kind::Assembly:
      return RemoveAssembly(guidesObject);
    case Kind::AssemblyNode: {
      const Data::AssemblyNode& record = Unpair(nodesDictionary_, guidesObject);
      return record.ParentAssembly().RemoveNodeData(record);
    }
    case Kind::AssemblyNodeGroup: {
      const Data::NodeGroup& record = Unpair(groupsDictionary_, guidesObject);
      return record.ParentAssembly().RemoveGroupData(record);
    }
    case Kind::Shape: {
      const Data::ShapeInstance& record = Unpair(shapeDictionary_, guidesObject);
      return record.Shape().RemoveShape(record);
    }
    case Kind::ToolActivator: {
      const Data::ToolInstance& record = Unpair(toolDictionary_, guidesObject);
      return record.Tool().RemoveToolInstance(record);
    }
    case Kind::MediaItem: {
      const Data::MediaInstance& record = Unpair(mediaDictionary_, guidesObject);
      return record.Media().RemoveMediaInstance(record);
    }
    case Kind::AnimatedModel: {
      const Data::AnimatedModelData& record = Unpair(animatedModelDictionary_, guidesObject);
      return record.Model().RemoveAnimatedModelFromData(record);
    }
    case Kind::PointCloud:
      // Point clouds belong to no model or other parent record, so they are taken straight out of
      // the manager's own list.
      Data::Remove(pointClouds_, Unpair(pointCloudDictionary_, guidesObject));
      return;
    default:
      return;
  }
}

// Nodes and groups are records of the assembly, so their pairs have to go with it. This must
// happen before the last line, because the test reads the parent of each record, and those records
// go with the assembly's data.
void GuideDataManager::RemoveAssembly(const GuidesObject& assembly) {
  const Data::Assembly& record = Unpair(assemblyDictionary_, assembly);
  // Compares addresses, not names, so a second assembly of the same model keeps its nodes and
  // groups.
  const auto isPartOfIt = [&record](const auto& part) { return &part.ParentAssembly() == &record; };
  nodesDictionary_.RemoveRecordsIf(isPartOfIt);
  groupsDictionary_.RemoveRecordsIf(isPartOfIt);
  record.Model().RemoveAssemblyFromData(record);
}

// Lists -------------------------------------------------------------------------------------------------

std::vector<GuidesComponent*> GuideDataManager::ComponentObjects() const {
  // Like the other lists here, this is returned by value: adding or removing pairs later does not
  // change a list that a caller already holds.
  return componentDictionary_.Objects();
}

std::vector<GuideAssemblyNode*> GuideDataManager::NodeObjects() const {
  return nodesDictionary_.Objects();
}

std::vector<AssemblyNodeGroup*> GuideDataManager::GroupObjects() const {
  return groupsDictionary_.Objects();
}

std::vector<AnimatedModel*> GuideDataManager::AnimatedObjects() const {
  return animatedModelDictionary_.Objects();
}

std::vector<GuideShape*> GuideDataManager::ShapeObjects() const {
  return shapeDictionary_.Objects();
}

std::vector<ToolActivator*> GuideDataManager::ToolObjects() const {
  return toolDictionary_.Objects();
}

std::vector<GuidesMediaItem*> GuideDataManager::MediaObjects() const {
  return mediaDictionary_.Objects();
}

// Joins the lists in the order given below. Assemblies and point clouds are left out;
// SteppedRecordOf has no case for them, so they have no step entries for
// SaveAllObjectsOnCurrentStep to fill.
std::vector<GuidesObject*> GuideDataManager::AllObjects() const {
  std::vector<GuidesObject*> all;
  // Binding each list to a parameter makes begin and end come from the same vector. Calling a list
  // method once for each would give iterators into two different copies.
  const auto join = [&all](const auto&... lists) { (all.insert(all.end(), lists.begin(), lists.end()), ...); };
  join(ComponentObjects(), NodeObjects(), GroupObjects(), AnimatedObjects(), ShapeObjects(), ToolObjects(),
       MediaObjects());
  return all;
}

}  // namespace brindlow
