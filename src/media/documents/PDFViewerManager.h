#pragma once

#include <string>

#include "media/documents/PDFPageRenderer.h"

namespace brindlow {

// Puts a document on the viewer panel that it stands on.
class PDFViewerManager : public engine::Component {
  RECORD(PDFViewerManager);

 public:
  void LoadPDFDocument(const std::filesystem::path& localPath, const std::string& documentName);

 private:
  engine::Ref<PDFPageRenderer> pdfRenderer_;
  engine::Ref<engine::UiText> titleText_;
};

}  // namespace brindlow
