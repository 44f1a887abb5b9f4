/*
 * Ties the members of the test records to their XML names and forms, which the XML tests then
 * write and read. The order of the list is the order in which elements are written, while
 * attributes go into the start tag wherever they are listed.
 */
#include "Records.h"

#include "engine/data/Fields.h"

namespace records {

// The text becomes the body of the element, so its spaces and line breaks count, beside the two
// attributes.
FIELDS(Note, FIELD(author).Attr("Author"), FIELD(stars).Attr(), FIELD(text).Content())

FIELDS(BaseItem, FIELD(id).Elem("Id"), FIELD(name).Elem("Name"))
FIELDS(Pump, BASE(BaseItem), FIELD(flow))
FIELDS(Valve, BASE(BaseItem), FIELD(isOpen), FIELD(behind))

FIELDS(Plant, FIELD(title).Attr("Title"), FIELD(remark).WriteEmpty(), FIELD(comment),
       FIELD(modified).Elem("ModifiedDate"), FIELD(fileSize), FIELD(fileSize).Attr("Size"), FIELD(status), FIELD(image),
       FIELD(ratio), FIELD(position), FIELD(limits).Attr(), FIELD(notes).Elem("ArrayOfNote"),
       FIELD(nodes).Elem("Nodes").Items("Nodes"), FIELD(clouds).Elem("Point Clouds").Items("Point Cloud").OmitEmpty(),
       FIELD(counts), FIELD(items).Flat("Component"), FIELD(best), FIELD(worst), FIELD(hidden_).Elem("hidden"))

}  // namespace records
