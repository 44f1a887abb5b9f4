#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "scenes/minimap/MinimapIndicatorGraphic.h"

namespace brindlow {

enum class MinimapElementType { Player, CollaborationHost, CollaborationUser, Pin, Waypoint, Undefined };
ENUM_NAMES(MinimapElementType, Player, CollaborationHost, CollaborationUser, Pin, Waypoint, Undefined)

// Shows its object as an icon on the minimap: <MinimapElement type="Pin" graphic="Pin" trackOutOfFrame="true"/>
class MinimapElement : public engine::Component {
  RECORD(MinimapElement);

 public:
  MinimapElementType Type() const { return type_; }
  const MinimapIconLook& Graphic() const;
  bool MatchRotation() const { return matchRotation_; }      // the icon turns with the object's heading
  bool TrackOutOfFrame() const { return trackOutOfFrame_; }  // an arrow points to it while it is off the map
  const std::string& TooltipName() const { return tooltipName_; }
  const std::string& TooltipDescription() const { return tooltipDescription_; }

  // For this element alone, not for others with the same graphic.
  void SetElementColor(engine::Color color);
  void SetSecondaryColor(engine::Color color);
  void SetIsHost(bool isHost);  // of a user: the presenter has a graphic of their own
  void SetElementTooltip(std::string name, std::string description);
  void SetOnSelectedAction(std::function<void()> action) { onSelected_ = std::move(action); }

  virtual void OnIndicatorSelected();

 protected:
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void SetGraphic(MinimapIconLook look);
  void RefreshIndicator();

  MinimapElementType type_ = MinimapElementType::Undefined;
  std::shared_ptr<MinimapIndicatorGraphic> graphic_;  // shared: replaced, never changed
  bool matchRotation_ = true;
  bool trackOutOfFrame_ = false;
  bool hasStarted_ = false;
  std::string tooltipName_, tooltipDescription_;
  std::function<void()> onSelected_;
};

}  // namespace brindlow
