/*
 * Finds walls, floors, tables and other flat surfaces through the scene functions of
 * XR_MSFT_scene_understanding. While it is on, an observer exists, and Update drives it without
 * blocking: it starts a computation, asks in later frames whether that is done, and then copies
 * the result into planes_. Between snapshots the old planes stay. Set(false) drops the observer
 * and everything found.
 */
#include "engine/devices/openxr/PlaneDetection.h"

#include <map>

namespace engine::openxr {
namespace {

// Counted from start to start. A snapshot begun at 10 s is followed by another at 13 s at the
// earliest, or later if it takes longer than that.
constexpr XrDuration kSnapshotInterval = 3'000'000'000;  // nanoseconds
constexpr float kSearchRadius = 10;                      // metres around the origin
// A run-time that reports more than this is treated as if it had found none, which bounds the
// memory that is set aside.
constexpr uint32_t kMostComponents = 4096;

// Shortens the 16 bytes to a number. The same bytes give the same number while the program runs,
// so a plane keeps its id from one snapshot to the next as long as the run-time keeps its UUID.
// std::hash promises nothing beyond that, so ids shouldn't be stored.
uint64_t IdOf(const XrUuidMSFT& uuid) {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(uuid.bytes), sizeof(uuid.bytes)});
}

PlaneClassification Classify(XrSceneObjectTypeMSFT type) {
  switch (type) {
    case XR_SCENE_OBJECT_TYPE_WALL_MSFT:
      return PlaneClassification::Wall;
    case XR_SCENE_OBJECT_TYPE_FLOOR_MSFT:
      return PlaneClassification::Floor;
    case XR_SCENE_OBJECT_TYPE_CEILING_MSFT:
      return PlaneClassification::Ceiling;
    case XR_SCENE_OBJECT_TYPE_PLATFORM_MSFT:
      return PlaneClassification::Table;
    // Also takes in objects whose kind the run-time doesn't know.
    default:
      return PlaneClassification::Other;
  }
}

}  // namespace

PlaneDetection::PlaneDetection(Instance& instance, XrSession session) : instance_(instance), session_(session) {
  const std::vector<std::string>& extensions = instance.Extensions();
  // Stores the function and tells whether it was found. The chain below stops at the first one
  // that is missing, so if isAvailable_ is true, all of them can be called without a check.
  const auto find = [&]<class Function>(Function& function, const char* name) {
    return (function = FindFunction<Function>(instance.Handle(), name)) != nullptr;
  };
  isAvailable_ = std::find(extensions.begin(), extensions.end(), kExtension) != extensions.end() &&
                 find(createObserver_, "xrCreateSceneObserverMSFT") &&
                 find(destroyObserver_, "xrDestroySceneObserverMSFT") && find(computeScene_, "xrComputeNewSceneMSFT") &&
                 find(getComputeState_, "xrGetSceneComputeStateMSFT") && find(createScene_, "xrCreateSceneMSFT") &&
                 find(destroyScene_, "xrDestroySceneMSFT") && find(getComponents_, "xrGetSceneComponentsMSFT") &&
                 find(locateComponents_, "xrLocateSceneComponentsMSFT");
}

PlaneDetection::~PlaneDetection() {
  // The observer belongs to the session, so this object must be destroyed before it.
  Set(false);
}

void PlaneDetection::Set(bool on) {
  // The observer's handle is itself the switch: it exists exactly while detection is on.
  if (!isAvailable_ || on == (observer_ != XR_NULL_HANDLE)) return;
  if (on) {
    const XrSceneObserverCreateInfoMSFT info{.type = XR_TYPE_SCENE_OBSERVER_CREATE_INFO_MSFT};
    // After a failure detection counts as off, so a later Set(true) tries again.
    if (!instance_.Check(createObserver_(session_, &info, &observer_), "xrCreateSceneObserverMSFT"))
      observer_ = XR_NULL_HANDLE;
    return;
  }
  destroyObserver_(std::exchange(observer_, XR_NULL_HANDLE));
  isComputing_ = false;
  // Zero lets the first Update after the next switching on start a snapshot at once. A computation
  // that was under way is forgotten together with its observer.
  nextSnapshot_ = 0;
  planes_.clear();
}

void PlaneDetection::Update(XrSpace origin, XrTime time) {
  if (observer_ == XR_NULL_HANDLE) return;
  // Either asks about the running computation or starts a new one, so two never overlap. The one
  // that has just been read is followed by another in a later call at the earliest.
  if (isComputing_) {
    XrSceneComputeStateMSFT state = XR_SCENE_COMPUTE_STATE_NONE_MSFT;
    // If the question fails, the state stays NONE: the computation is given up and the next begins
    // when its time comes.
    instance_.Check(getComputeState_(observer_, &state), "xrGetSceneComputeStateMSFT");
    isComputing_ = state == XR_SCENE_COMPUTE_STATE_UPDATING_MSFT;
    if (state == XR_SCENE_COMPUTE_STATE_COMPLETED_MSFT) ReadSnapshot(origin, time);
  } else if (time >= nextSnapshot_) {
    // Set before the start, so a start that fails is tried again after the interval and not in
    // each frame.
    nextSnapshot_ = time + kSnapshotInterval;
    isComputing_ = StartSnapshot(origin, time);
  }
}

bool PlaneDetection::StartSnapshot(XrSpace origin, XrTime time) {
  const XrSceneComputeFeatureMSFT feature = XR_SCENE_COMPUTE_FEATURE_PLANE_MSFT;
  // Its centre is left at zero, which is the origin of the space given in the bounds.
  const XrSceneSphereBoundMSFT sphere{.radius = kSearchRadius};
  // Asks for planes alone, and for a complete snapshot rather than a quick, partial one.
  const XrNewSceneComputeInfoMSFT info{.type = XR_TYPE_NEW_SCENE_COMPUTE_INFO_MSFT,
                                       .requestedFeatureCount = 1,
                                       .requestedFeatures = &feature,
                                       .consistency = XR_SCENE_COMPUTE_CONSISTENCY_SNAPSHOT_COMPLETE_MSFT,
                                       .bounds = {.space = origin, .time = time, .sphereCount = 1, .spheres = &sphere}};
  return instance_.Check(computeScene_(observer_, &info), "xrComputeNewSceneMSFT");
}

void PlaneDetection::ReadSnapshot(XrSpace origin, XrTime time) {
  const XrSceneCreateInfoMSFT info{.type = XR_TYPE_SCENE_CREATE_INFO_MSFT};
  XrSceneMSFT scene = XR_NULL_HANDLE;
  // On failure the planes of the last snapshot stay. Once there is a scene they are replaced, even
  // by an empty list.
  if (!instance_.Check(createScene_(observer_, &info, &scene), "xrCreateSceneMSFT")) return;
  planes_ = ReadPlanes(scene, origin, time);
  // Can go at once, since ReadPlanes copies what it needs out of the scene.
  destroyScene_(scene);
}

uint32_t PlaneDetection::CountComponents(XrSceneMSFT scene, XrSceneComponentTypeMSFT type) const {
  const XrSceneComponentsGetInfoMSFT info{.type = XR_TYPE_SCENE_COMPONENTS_GET_INFO_MSFT, .componentType = type};
  // With a capacity of zero the run-time fills in just the count. A second call, in Components,
  // fetches the records.
  XrSceneComponentsMSFT list{.type = XR_TYPE_SCENE_COMPONENTS_MSFT};
  if (!instance_.Check(getComponents_(scene, &info, &list), "xrGetSceneComponentsMSFT")) return 0;
  return list.componentCountOutput <= kMostComponents ? list.componentCountOutput : 0;
}

// `details` is the type's own record, which the run-time fills in the same order.
std::vector<XrSceneComponentMSFT> PlaneDetection::Components(XrSceneMSFT scene, XrSceneComponentTypeMSFT type,
                                                             uint32_t count, void* details) const {
  // A capacity of zero would turn the call below into another question for the count.
  if (count == 0) return {};
  std::vector<XrSceneComponentMSFT> components(count);
  const XrSceneComponentsGetInfoMSFT info{.type = XR_TYPE_SCENE_COMPONENTS_GET_INFO_MSFT, .componentType = type};
  // The chained record has arrays of its own, so each must have room for count items too.
  XrSceneComponentsMSFT list{.type = XR_TYPE_SCENE_COMPONENTS_MSFT,
                             .next = details,
                             .componentCapacityInput = count,
                             .components = components.data()};
  if (!instance_.Check(getComponents_(scene, &info, &list), "xrGetSceneComponentsMSFT")) return {};
  // Cuts off places that weren't filled: with room for 12 and 10 delivered, 10 remain. The details
  // keep their full length, but the same index still fits both.
  components.resize(std::min(count, list.componentCountOutput));
  return components;
}

// A plane belongs to an object, which tells what it is.
std::vector<RoomPlane> PlaneDetection::ReadPlanes(XrSceneMSFT scene, XrSpace origin, XrTime time) const {
  // Joins two lists: the objects give the kinds, the planes give shape, place and the id of their
  // parent object. The objects are read first so that each plane can look its parent up.
  const uint32_t objectCount = CountComponents(scene, XR_SCENE_COMPONENT_TYPE_OBJECT_MSFT);
  std::vector<XrSceneObjectMSFT> objectTypes(objectCount);
  XrSceneObjectsMSFT objectDetails{XR_TYPE_SCENE_OBJECTS_MSFT, nullptr, objectCount, objectTypes.data()};
  const auto objects = Components(scene, XR_SCENE_COMPONENT_TYPE_OBJECT_MSFT, objectCount, &objectDetails);
  std::map<uint64_t, PlaneClassification> classifications;
  // Runs over the components that were delivered, which may be fewer than the types that were set
  // aside.
  for (size_t i = 0; i < objects.size(); ++i)
    classifications[IdOf(objects[i].id)] = Classify(objectTypes[i].objectType);

  const uint32_t planeCount = CountComponents(scene, XR_SCENE_COMPONENT_TYPE_PLANE_MSFT);
  std::vector<XrScenePlaneMSFT> shapes(planeCount);
  XrScenePlanesMSFT planeDetails{XR_TYPE_SCENE_PLANES_MSFT, nullptr, planeCount, shapes.data()};
  const auto components = Components(scene, XR_SCENE_COMPONENT_TYPE_PLANE_MSFT, planeCount, &planeDetails);
  if (components.empty()) return {};

  // Locating takes a plain array of ids, in the order of the components. The locations come back
  // in that order, so one index serves ids, components, shapes and locations.
  std::vector<XrUuidMSFT> ids;
  for (const XrSceneComponentMSFT& component : components) ids.push_back(component.id);
  const auto count = static_cast<uint32_t>(ids.size());
  std::vector<XrSceneComponentLocationMSFT> locations(count);
  const XrSceneComponentsLocateInfoMSFT info{
      XR_TYPE_SCENE_COMPONENTS_LOCATE_INFO_MSFT, nullptr, origin, time, count, ids.data()};
  XrSceneComponentLocationsMSFT located{XR_TYPE_SCENE_COMPONENT_LOCATIONS_MSFT, nullptr, count, locations.data()};
  if (!instance_.Check(locateComponents_(scene, &info, &located), "xrLocateSceneComponentsMSFT")) return {};

  constexpr XrSpaceLocationFlags kValid =
      XR_SPACE_LOCATION_POSITION_VALID_BIT | XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
  std::vector<RoomPlane> planes;
  for (uint32_t i = 0; i < count; ++i) {
    // A plane that can't be placed now is left out of this snapshot; a later one may have it.
    if ((locations[i].flags & kValid) != kValid) continue;
    // A plane whose parent isn't among the objects is still reported, as Other.
    const auto parent = classifications.find(IdOf(components[i].parentId));
    const Pose pose = ToEngine(locations[i].pose);
    planes.push_back(
        {.id = IdOf(ids[i]),
         .position = pose.position,
         .rotation = pose.rotation,
         .size = {shapes[i].size.width, shapes[i].size.height},
         .classifications = FlagOf(parent == classifications.end() ? PlaneClassification::Other : parent->second)});
  }
  return planes;
}

}  // namespace engine::openxr
