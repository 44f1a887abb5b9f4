/*
 * Brings a row's toggle and disc into line with an outline's state, setting the toggle quietly so
 * that this is not taken for a click.
 */
#include "inspection/structure/OutlineToggle.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"

namespace brindlow {

COMPONENT(OutlineToggle, FIELD(disc_).Required())

void OutlineToggle::Show(bool isOn, engine::Color colour) {
  Owner().Get<engine::Toggle>()->SetOnQuietly(isOn);
  disc_->Owner().SetActive(isOn);
  disc_->SetColor(colour);
}

}  // namespace brindlow
