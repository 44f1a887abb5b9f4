/*
 * Maps the annotation element and its nested elements to records, and settles values that a file
 * may give in more than one place. The getters choose anew on each call and leave the fields as
 * they were read.
 */
#include "experiences/snapshots/annotations/SnapshotAnnotation.h"

#include "engine/data/Fields.h"

namespace brindlow {

FIELDS(AnnotationFont, FIELD(Name).Attr(), FIELD(size).Attr(), FIELD(RGB).Attr())
FIELDS(AnnotationBoundaryEdge, FIELD(RGB).Attr(), FIELD(style).Attr(), FIELD(thickness).Attr())
FIELDS(AnnotationBoundaryFill, FIELD(RGB).Attr(), FIELD(style).Attr(), FIELD(bitmap).Attr(), FIELD(opacity).Attr())
FIELDS(AnnotationBoundary, FIELD(shape).Attr(), FIELD(horizontal_alignment).Attr(), FIELD(vertical_alignment).Attr(),
       FIELD(edge), FIELD(fill))
FIELDS(AnnotationAssociation, FIELD(anchor_instance_name).Attr(), FIELD(anchor_instance_xyz).Attr())
FIELDS(SnapshotAnnotation, FIELD(Text).Attr("text"), FIELD(Position).Attr("position"),
       FIELD(PositionLegacy).Attr("Position"), FIELD(Anchor).Attr(), FIELD(Size).Attr(),
       FIELD(FontDescriptor).Elem("font"), FIELD(BoundaryDescriptor).Elem("boundary"),
       FIELD(Associations).Elem("associations").Items("association"))

std::string SnapshotAnnotation::GetAnchorPositionValue() const {
  // The annotation's own anchor wins, then the first association that has a point. If the first
  // has none and the second has "1 2 3", the result is "1 2 3". An empty result means that no
  // label is made.
  if (!Anchor.empty()) return Anchor;
  for (const AnnotationAssociation& association : Associations)
    if (!association.anchor_instance_xyz.empty()) return association.anchor_instance_xyz;
  return {};
}

int SnapshotAnnotation::GetFontSize() const {
  constexpr int kDefaultSize = 16;
  // Zero and the default of -1 count as not given. With a Size of -1, a font size of 12 gives 12,
  // and no font gives 16.
  if (Size > 0) return Size;
  return FontDescriptor && FontDescriptor->size > 0 ? FontDescriptor->size : kDefaultSize;
}

}  // namespace brindlow
