/*
 * At start, places the menu's parts on the anchors made for the current device. OnStart indexes
 * the parts and then the chosen anchors by name, and SetMenuTransforms joins the two maps and
 * copies position, rotation and scale. A name that occurs twice in either list stops the work
 * before any part is moved.
 */
#include "ui/menu/MenuPositionManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"
#include "input/player/DeviceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(MenuPositionManager, FIELD(menuComponentTransforms_), FIELD(oculusAnchors_), FIELD(MSVQAnchors_))

void MenuPositionManager::OnStart() {
  if (!MapByName(menuComponentTransforms_, menuComponents_)) return;
  const DeviceManager* devices = DeviceManager::Instance;
  const auto use = [this](const Objects& anchors, const std::string& prefix) {
    if (MapByName(anchors, transformStore_)) SetMenuTransforms(prefix);
  };
  // Without a device manager the default case applies: the parts serve as their own anchors with
  // no prefix, so each finds itself and keeps its pose.
  switch (devices ? devices->CurrentDevicePlatform() : DevicePlatform::None) {
    case DevicePlatform::Oculus:
    case DevicePlatform::Index:
    case DevicePlatform::HTCFocus3:
      return use(oculusAnchors_, "Oculus");
    case DevicePlatform::WindowsMR:
      return use(MSVQAnchors_, "MSVQ");
    default:
      return use(menuComponentTransforms_, "");
  }
}

bool MenuPositionManager::MapByName(const Objects& objects, ByName& map) {
  for (SceneObject* object : objects) {
    // Empty entries are passed over; emplace refuses a name already in the map, which is how a
    // duplicate is noticed.
    if (!object || map.emplace(object->Name(), object).second) continue;
    Log::Error("Two parts or anchors of the menu are named {}", object->Name());
    return false;
  }
  return true;
}

void MenuPositionManager::SetMenuTransforms(const std::string& vrDevice) {
  for (const auto& [name, part] : menuComponents_) {
    // With the prefix "Oculus", a part named "Row" looks for "OculusRow". A part without an anchor
    // stays where it is.
    const auto found = transformStore_.find(vrDevice + name);
    if (found == transformStore_.end()) {
      Log::Info("couldn't find anchor for {}{}", vrDevice, name);
      continue;
    }
    const SceneObject& anchor = *found->second;
    const Vec3 place = anchor.LocalPosition();
    part->SetLocalPose(place, anchor.LocalRotation());
    part->SetLocalScale(anchor.LocalScale());
    if (part->Get<RectTransform>())
      Log::Warning("{}, ({:.2f}, {:.2f}, {:.2f})", anchor.Name(), place.x, place.y, place.z);
  }
}

}  // namespace brindlow
