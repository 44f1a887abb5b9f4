/*
 * Mirrors the device's planes as child objects made from a template. Each update compares the
 * reported planes with the known ones by id, makes, updates or destroys objects, and raises
 * PlanesChanged once with all the differences. Detection is requested on enabling and again for
 * each new device.
 */
#include "engine/devices/PlaneManager.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/devices/Devices.h"
#include "engine/scene/Template.h"

namespace engine {

COMPONENT(PlaneManager, FIELD(planeTemplate_).Required())

void PlaneManager::OnEnable() {
  if (!Devices::Exists()) return;
  Devices::Get().DeviceChanged.Add(this, &PlaneManager::TellDevice);
  TellDevice();
}

void PlaneManager::OnDisable() {
  if (!Devices::Exists()) return;
  Devices::Get().DeviceChanged.RemoveAll(this);
  Devices::Get().Current().SetPlaneDetection(false);
}

void PlaneManager::TellDevice() {
  Devices::Get().Current().SetPlaneDetection(true);
}

void PlaneManager::SetPlanesActive(bool isActive) {
  for (const auto& [id, plane] : planes_)
    if (plane) plane->Owner().SetActive(isActive);
}

void PlaneManager::OnUpdate() {
  if (!Devices::Exists()) return;
  const std::span<const RoomPlane> found = Devices::Get().Current().Planes();
  Changes changes;
  for (const RoomPlane& plane : found) {
    // For a new id this adds an empty entry, which the code below fills.
    Ref<DetectedPlane>& known = planes_[plane.id];
    if (known && known->Plane() == plane) continue;
    // Chosen before the object is made; afterwards a new plane would count as updated.
    std::vector<DetectedPlane*>& list = known ? changes.updated : changes.added;
    if (!known) known = planeTemplate_->Make(&Owner())->GetOrAdd<DetectedPlane>();
    known->SetPlane(plane);
    list.push_back(known);
  }
  // Planes that are no longer reported leave the map; one whose object is already gone does so
  // without being listed as removed.
  std::erase_if(planes_, [&](const auto& entry) {
    if (std::any_of(found.begin(), found.end(), [&](const RoomPlane& plane) { return plane.id == entry.first; }))
      return false;
    if (DetectedPlane* lost = entry.second) {
      changes.removed.push_back(lost);
      Owner().World().Destroy(&lost->Owner());
    }
    return true;
  });
  if (!changes.added.empty() || !changes.updated.empty() || !changes.removed.empty()) PlanesChanged(changes);
}

}  // namespace engine
