/*
 * Binds guides, panoramas and other platform files to their stored fields, and the two listing
 * types to the repeated elements they hold.
 */
#include "web/records/FileListings.h"

#include "engine/data/Fields.h"
#include "web/records/Guide.h"

namespace brindlow {

// The caching progress is not listed, so a guide that was just read starts at -1.
FIELDS(Guide, FIELD(Id), FIELD(Name), FIELD(Description), FIELD(FileSize), FIELD(ModifiedDate), FIELD(Folder),
       FIELD(FolderId), FIELD(Permission), FIELD(ProductionLayoutModelId), FIELD(ProductionLayoutId),
       FIELD(ProductionLayoutName), FIELD(ProductionLayoutDesc))
FIELDS(PanoramicFile, FIELD(Id), FIELD(Name), FIELD(FileSize), FIELD(Folder), FIELD(FolderId), FIELD(ModifiedDate))
FIELDS(PanoramicPackageXMLHandler, FIELD(NonProcFile).Flat("_360ViewerFiles"))
FIELDS(ScanDataXMLElement, FIELD(Id), FIELD(Name), FIELD(FileSize), FIELD(Type), FIELD(Folder), FIELD(ModifiedDate))
FIELDS(ScanDataXMLHandler, FIELD(NonProcFile).Flat("NonProcFile"))

}  // namespace brindlow
