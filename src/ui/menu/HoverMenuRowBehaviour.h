#pragma once

#include <set>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

class InteractionMenuRow;

// Unfolds its menu row while at least one ray is on it.
class HoverMenuRowBehaviour : public engine::Component,
                              public engine::IPointerEnterHandler,
                              public engine::IPointerExitHandler {
  RECORD(HoverMenuRowBehaviour);

 public:
  void LinkMenuRow(InteractionMenuRow* row);
  bool IsHovered() const { return !rays_.empty(); }
  bool IsMuted() const { return isMuted_ || isAlwaysOn_; }  // the row neither folds nor unfolds with the rays
  void SetMuted(bool isMuted) { isMuted_ = isMuted; }
  void SetAlwaysOnState(bool isAlwaysOn);  // keeps the row unfolded

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  void OnDisable() override;
  virtual void Unfold();
  InteractionMenuRow* LinkedMenuRow() const;

 private:
  std::set<int> rays_;
  bool isMuted_ = false;
  bool isAlwaysOn_ = false;
  engine::Ref<InteractionMenuRow> linkedMenuRow_;
};

}  // namespace brindlow
