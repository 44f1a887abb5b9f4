#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Writes lengths for the labels of rulers, in the unit that the user has chosen.
class RulerDisplayManager : public engine::Component {
  RECORD(RulerDisplayManager);
  static constexpr int kOrder = -10;  // the scale is known before the rulers update
  static inline engine::Ref<RulerDisplayManager> Instance;

  bool IsDeleteMode = false;

  void SetDecimalPlaces(int places) { decimalPlaces_ = places; }

  // The size at which the scene is shown: 0.1 on the table top. It is updated from an open layout automatically.
  float GlobalScale() const { return scale_; }
  void SetGlobalScale(float scale) { scale_ = scale > 0 ? scale : 1; }
  std::string GetDistanceString(double value) const;  // converts a world length to full size: "1234.5mm", "2.5in"

  // No caller yet.
  float LabelAboveNodeHeight() const { return labelAboveNodeHeight_; }
  float LabelHeight() const { return lineHeight_; }

 protected:
  void OnWake() override { Instance = this; }
  void OnLateUpdate() override;

 private:
  int decimalPlaces_ = 3;
  float labelAboveNodeHeight_ = 0.075f;
  float lineHeight_ = 0.01f;
  float scale_ = 1;
  bool followsLayout_ = false;
};

}  // namespace brindlow
