#pragma once

#include <functional>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

enum class CintooNodeType { None, Workzone, Scan, Model };

// A node in the tree of a project of the scan service.
class CintooNodeIdentifierRow : public engine::Component {
  RECORD(CintooNodeIdentifierRow);

 public:
  // Both actions may be empty; without the second the row has no toggle.
  void SetIdentifierRow(const std::string& nodeName, std::function<void()> onRowPressed,
                        std::function<void(bool)> onTogglePressed);

  // Its controls.
  void OnRowButtonPressed();
  void OnRowTogglePressed(bool isOn);

 private:
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::SceneObject> toggleContainer_;
  engine::Ref<engine::Toggle> toggle_;
  std::function<void()> onRowPressed_;
  std::function<void(bool)> onTogglePressed_;
};

}  // namespace brindlow
