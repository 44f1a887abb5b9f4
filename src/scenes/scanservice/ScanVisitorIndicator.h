#pragma once

#include <functional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

class MinimapElement;

// A scanner's position in a project of the scan service. It is selected with the trigger, or on the minimap.
class ScanVisitorIndicator : public engine::Component, public IGazeEnterExitHandler {
  RECORD(ScanVisitorIndicator);

 public:
  using OnSelected = std::function<void(ScanVisitorIndicator&)>;

  const std::string& ScanVisitorID() const { return id_; }
  const std::string& ScanVisitorName() const { return name_; }
  void SetDetails(std::string id, std::string name, OnSelected onSelected);

  void OnSelect();
  void TransitionUser(const engine::SceneObject& user) const;  // brings their head here
  void DestroyScanIndicator();

  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay* ray) override;
  std::string GetName() const override { return Owner().Name(); }

 private:
  engine::Ref<MinimapElement> minimapElement_;
  std::string id_, name_;
  OnSelected onSelected_;
};

}  // namespace brindlow
