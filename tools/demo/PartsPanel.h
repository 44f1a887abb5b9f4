#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/devices/XrDevice.h"

namespace engine {

class Canvas;
class SamplePump;
class UiText;

// Beside the pump: takes it apart, turns it, and finds its parts by name. A part is chosen from the
// list or by pointing at it.
class PartsPanel : public Component {
 public:
  static PartsPanel& Make(SamplePump& pump);

 private:
  struct Row {
    SceneObject* row;
    SceneObject* part;
  };

  void Build(SamplePump& pump);
  void BuildList(SceneObject& column);
  void Filter(std::string_view text);
  void Choose(SceneObject* part);
  void ChoosePointedPart(Hand hand);

  Ref<SamplePump> pump_;
  Ref<UiText> chosenName_;
  Ref<SceneObject> chosen_;
  std::vector<Row> rows_;
};

}  // namespace engine
