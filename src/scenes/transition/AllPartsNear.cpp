/*
 * Exposes the far items to the Room for as long as the object lives and hides the proxies of their
 * boxes. The destructor takes the exposure back and turns checking on again for the boxes it had
 * changed.
 */
#include "scenes/transition/AllPartsNear.h"

#include "scenes/transition/QuadTreeBoxContainer.h"
#include "scenes/transition/QuadTreeItem.h"

namespace brindlow {

AllPartsNear::AllPartsNear() {
  QuadTreeItem::EachFarItem([this](QuadTreeItem& item) {
    MeshVisibility::Expose(item.Owner(), MeshVisibility::Room);
    QuadTreeBoxContainer* box = item.Container();
    // Boxes without a visible proxy are not recorded, so the destructor leaves them alone.
    if (!box || !box->IsProxyShown()) return;
    box->HideProxy();
    boxes_.emplace_back(box);
  });
}

AllPartsNear::~AllPartsNear() {
  QuadTreeItem::EachFarItem([](QuadTreeItem& item) { MeshVisibility::Expose(item.Owner(), 0); });
  for (QuadTreeBoxContainer* box : boxes_)
    if (box) box->EnableCheck();
}

}  // namespace brindlow
