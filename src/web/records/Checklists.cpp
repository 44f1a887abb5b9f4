/*
 * Lists which members of the checklist and item data records are stored and in what form. The
 * records nest: comments sit in a checklist instance, items in categories, and categories in the
 * item data.
 */
#include "web/records/Checklists.h"

#include "engine/data/Fields.h"
#include "web/records/ItemData.h"

namespace brindlow {

// A member added to the struct is carried only once it is listed here too.
FIELDS(ChecklistIdentifier, FIELD(Id), FIELD(Name), FIELD(Description), FIELD(FileSize), FIELD(Type),
       FIELD(ModifiedDate), FIELD(AuthorName), FIELD(AuthorUserId))
FIELDS(ChecklistComment, FIELD(Id).Attr(), FIELD(Name).Attr(), FIELD(CreatedDate).Attr(), FIELD(Type).Attr(),
       FIELD(Size).Attr())
FIELDS(ChecklistInstanceIdentifier, FIELD(Id), FIELD(Name), FIELD(Type), FIELD(ModifiedDate), FIELD(TemplateName),
       FIELD(TemplateId), FIELD(ChecklistComments).Elem("ArrayOfComments"))

FIELDS(ItemDataPair, FIELD(name).Attr(), FIELD(item).Content())
FIELDS(ItemCategory, FIELD(name).Attr(), FIELD(items).Flat("Item"))
FIELDS(ItemData, FIELD(name).Attr(), FIELD(categories).Flat("Category"))

}  // namespace brindlow
