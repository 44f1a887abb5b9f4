/*
 * Binds the records of a dimension's graphics, its lines and filled blocks, to their names in the
 * XML.
 */
#include "inspection/pmi/PMIDimension.h"

#include "engine/data/Fields.h"

namespace brindlow {

// The spelling of the names matters: lines and dimensions use subType, filled blocks subtype. A
// line has both separate colour channels and col; DimensionMesh takes its colour from the
// channels.
FIELDS(PMIDimLine, FIELD(StartPos).Attr("start"), FIELD(EndPos).Attr("end"), FIELD(ColR).Attr("col_r"),
       FIELD(ColG).Attr("col_g"), FIELD(ColB).Attr("col_b"), FIELD(Type).Attr("type"), FIELD(SubType).Attr("subType"),
       FIELD(Visible).Attr("vis"), FIELD(Colour).Attr("col"))
FIELDS(PMIFsolVertices, FIELD(x).Attr(), FIELD(y).Attr(), FIELD(z).Attr())
FIELDS(PMIFsolFaces, FIELD(p1).Attr(), FIELD(p2).Attr(), FIELD(p3).Attr())
FIELDS(PMIFsol, FIELD(Colour).Attr("col"), FIELD(ID).Attr("id"), FIELD(Type).Attr("type"),
       FIELD(SubType).Attr("subtype"), FIELD(FsolID).Attr("fsolId"), FIELD(Visible).Attr("vis"),
       FIELD(Vertices).Flat("v"), FIELD(Normals).Flat("vn"), FIELD(Faces).Flat("f"))
FIELDS(PMIDimension, FIELD(ID).Attr("id"), FIELD(Type).Attr("type"), FIELD(Tag).Attr("tag"),
       FIELD(SubType).Attr("subType"), FIELD(NGraphics).Attr("ngraphics"), FIELD(DimensionLines).Flat("Line"),
       FIELD(Fsols).Flat("Fsol"))

}  // namespace brindlow
