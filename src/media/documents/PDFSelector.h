#pragma once

#include <deque>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "web/Arrival.h"

namespace engine {
class Button;
class Dropdown;
class UiText;
}  // namespace engine

namespace brindlow {

// Lists the platform's PDF documents, fetches the chosen one into the cache and opens it on a panel of its own. It
// stands beside its panel, not on it: downloads go on while that is hidden.
class PDFSelector : public engine::Component {
  RECORD(PDFSelector);

 public:
  struct Document {
    engine::Guid Id;
    int64_t FileSize = 0;
    std::string Name, Folder = {};  // as listed
  };

  static inline engine::Ref<PDFSelector> Instance;
  static inline engine::Event<const Document&> PresenterOpenedDocument;

  // Whenever the list of panels or the documents' own panel is opened. The list changes when the platform has answered.
  void Refresh();
  const std::vector<Document>& DocumentFiles() const { return documentFiles_; }

  void LoadDocument();  // the one chosen in the dropdown; the button rests while another is being fetched
  // One that another user names. Ignored unless the id is one and the name is a PDF file's.
  void LoadDocument(std::string_view documentId, int64_t fileSize, std::string documentName);
  void OnLoadButtonPressed() { LoadDocument(); }

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Routine ReadListing();
  void ProcessResult(std::vector<Document> documents);
  void UpdateLoadButton();
  void Queue(Document document);
  engine::Routine MonitorDocumentLoads();
  void PDFLoadFunction(const std::filesystem::path& file, const std::string& name, const Arrival& arrival);

  std::shared_ptr<engine::Template> viewerTemplate_;
  engine::Ref<engine::SceneObject> panel_;  // moves to the menu, and is destroyed with this
  engine::Ref<engine::SceneObject> pdfContainer_;
  engine::Ref<engine::SceneObject> noDocumentsLabel_;
  engine::Ref<engine::Dropdown> documentDropdown_;
  engine::Ref<engine::Button> loadDocumentButton_;
  engine::Ref<engine::UiText> loadDocumentText_;

  std::vector<Document> documentFiles_;
  std::deque<Document> documentsToLoad_;
  engine::RoutineHandle listing_;
  engine::RoutineHandle loadMonitor_;
};

}  // namespace brindlow
