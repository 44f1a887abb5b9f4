/*
 * Switches a button's back panel and border together, as a ray enters or leaves it.
 */
#include "ui/controllers/ShowButtonViewModel.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(ShowButtonViewModel, FIELD(backPanel_).Required(), FIELD(border_).Required())

void ShowButtonViewModel::SetShown(bool isShown) {
  backPanel_->SetActive(isShown);
  border_->SetActive(isShown);
}

}  // namespace brindlow
