/*
 * Hands a local PDF to the page renderer and shows the document's name as the title and as the
 * panel's display name.
 */
#include "media/documents/PDFViewerManager.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace brindlow {

COMPONENT(PDFViewerManager, FIELD(pdfRenderer_).Required(), FIELD(titleText_).Required())

void PDFViewerManager::LoadPDFDocument(const std::filesystem::path& localPath, const std::string& documentName) {
  pdfRenderer_->SetFilePath(localPath);
  pdfRenderer_->Owner().SetActive(true);
  // File names can hold angle brackets, which must not be read as markup.
  titleText_->SetHasTags(false);
  titleText_->SetText(documentName);
  if (auto* panel = Owner().Get<BasePanelBehaviour>()) panel->SetDisplayName(documentName);
}

}  // namespace brindlow
