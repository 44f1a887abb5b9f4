/*
 * Declares the fields of the placed-model records. Point clouds, poseable figures and slice files
 * take over the LayoutComponent list through BASE and add only their own, so a field common to all
 * placed models belongs in that one list.
 */
#include "layoutmodel/package/LayoutComponent.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(DisassembledSceneryStruct, FIELD(Name), FIELD(InstanceID), FIELD(Position), FIELD(Orientation))
FIELDS(LayoutComponent, FIELD(Name), FIELD(InstanceID), FIELD(Type), FIELD(Class), FIELD(GlobalPosition),
       FIELD(Position), FIELD(Orientation), FIELD(Status), FIELD(Station), FIELD(GUID), FIELD(UniqueOccurrenceID),
       FIELD(AdditiveExperiences), FIELD(DisassembledSceneryParts))
FIELDS(LayoutComponentPointCloud, BASE(LayoutComponent), FIELD(ReadOneInEveryX))
FIELDS(LayoutComponentPoseable, BASE(LayoutComponent), FIELD(PoseableType), FIELD(Pose).WriteEmpty())
FIELDS(LayoutComponentSliceFile, BASE(LayoutComponent), FIELD(BaseModelGUID))

}  // namespace brindlow
