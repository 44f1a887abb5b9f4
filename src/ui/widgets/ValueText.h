#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class Slider;
}

namespace brindlow {

// Shows the value of a slider in the text on its object.
class ValueText : public engine::Component {
  RECORD(ValueText);

 public:
  void Show(float value);

 protected:
  void OnWake() override;
  void OnEnable() override;

 private:
  engine::Ref<engine::Slider> slider_;
  std::string format_ = "{0}";  // see FormatValue
};

}  // namespace brindlow
