#pragma once

#include <string>
#include <vector>

#include "engine/ui/Selectable.h"

namespace engine {

class UiText;

// One of several options, chosen from a list that opens beside it.
class Dropdown : public Selectable, public IPointerClickHandler {
  RECORD(Dropdown);

 public:
  Event<int> Changed;

  const std::vector<std::string>& Options() const { return options_; }
  // Keep the value where it still exists, else the last option; raise nothing.
  void SetOptions(std::vector<std::string> options);
  void ClearOptions() { SetOptions({}); }
  int Value() const { return value_; }  // index of the option
  void SetValue(int value);             // raises Changed if it changes
  void SetValueQuietly(int value);

  bool IsOpen() const { return list_.Get() != nullptr; }
  void Open();
  void Close();

  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowValue();
  Ref<UiText> caption_;  // shows the chosen option
  std::vector<std::string> options_;
  int value_ = 0;
  Ref<SceneObject> list_;
};

}  // namespace engine
