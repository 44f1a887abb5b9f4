/*
 * Gives a list row one of two background colours, chosen by the parity its caller passes in.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

// A row whose background alternates with its neighbours'.
class StripedRow : public engine::Component {
  RECORD(StripedRow);

  void SetRowColourState(bool isEven) { rowColorImage_->SetColor(isEven ? rowColorEven_ : rowColorOdd_); }

 private:
  engine::Ref<engine::UiImage> rowColorImage_;
  // By default even rows are fully transparent and odd rows opaque grey.
  engine::Color rowColorEven_{0, 0, 0, 0};
  engine::Color rowColorOdd_{0.5f, 0.5f, 0.5f, 1};
};

}  // namespace brindlow
