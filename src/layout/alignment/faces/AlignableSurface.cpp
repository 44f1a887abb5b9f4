/*
 * Passes a pick of the face on to the callback given by its creator; until one is set, a pick does
 * nothing.
 */
#include "layout/alignment/faces/AlignableSurface.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(AlignableSurface, FIELD(meshRenderer_).Required())

void AlignableSurface::EstablishCallback(std::function<void()> action, AlignableSurfaceSide side) {
  selectionAction_ = std::move(action);
  side_ = side;
}

void AlignableSurface::Selected() {
  if (selectionAction_) selectionAction_();
}

}  // namespace brindlow
