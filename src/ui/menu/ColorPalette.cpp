/*
 * Registers the palette's colours as data fields, under the names they have in code.
 */
#include "ui/menu/ColorPalette.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(ColorPalette, FIELD(QuickSelectBackgroundColor), FIELD(BackgroundColor), FIELD(IconColor),
       FIELD(HighlightPositive), FIELD(HighlightNegative))

}  // namespace brindlow
