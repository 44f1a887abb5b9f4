/*
 * Binds the striped row's image and its two colours as fields.
 */
#include "inspection/metadata/StripedRow.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(StripedRow, FIELD(rowColorImage_).Required(), FIELD(rowColorEven_), FIELD(rowColorOdd_))

}  // namespace brindlow
