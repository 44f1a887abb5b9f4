#pragma once

#include "engine/data/Record.h"

namespace brindlow {

// The steps of a component manipulation analysis.
enum class CMAState {
  NotInCMAMode,  // before the first selection
  SelectComponent,
  SetStartPosition,
  ReadyToMoveToEnd,
  ManipulatingComponent,
  ManipulationSuccessfullyComplete,
  WaitingForPathAnalysisOptionsConfirmation,  // the start-recording page shows
};
ENUM_NAMES(CMAState, NotInCMAMode, SelectComponent, SetStartPosition, ReadyToMoveToEnd, ManipulatingComponent,
           ManipulationSuccessfullyComplete, WaitingForPathAnalysisOptionsConfirmation)

}  // namespace brindlow
