/*
 * Binds the members of PMIView and ViewDimension to the names used in the data: single values as
 * attributes, and the dimensions and the references to them as two lists. A changed string here
 * would no longer match the data.
 */
#include "inspection/pmi/PMIView.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(ViewDimension, FIELD(id).Attr())
FIELDS(PMIView, FIELD(ViewName).Attr("viewName"), FIELD(ID).Attr("id"), FIELD(Usage).Attr("usage"),
       FIELD(Origin).Attr("origin"), FIELD(XVex).Attr("xVex"), FIELD(YVex).Attr("yVex"), FIELD(AutoFit).Attr("autofit"),
       FIELD(perspective).Attr(), FIELD(CameraTarget).Attr("cameraTarget"), FIELD(Scale).Attr("scale"),
       FIELD(ZClip).Attr("zclip"), FIELD(ZMin).Attr("zmin"), FIELD(ZMax).Attr("zmax"), FIELD(PDist).Attr("pdist"),
       FIELD(XMin).Attr("xmin"), FIELD(XMax).Attr("xmax"), FIELD(YMin).Attr("ymin"), FIELD(YMax).Attr("ymax"),
       FIELD(Dimensions).Flat("Dimension"), FIELD(ViewDimensions).Flat("DimId"))

}  // namespace brindlow
