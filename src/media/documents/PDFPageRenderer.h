#pragma once

#include <filesystem>
#include <optional>
#include <stop_token>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/media/PdfDocument.h"

namespace engine {
class Button;
class ScrollView;
class UiText;
class UiTexture;
}  // namespace engine

namespace brindlow {

// Shows a PDF file one page at a time, with paging, zoom and scrolling. It opens the file when it is enabled.
class PDFPageRenderer : public engine::Component {
  RECORD(PDFPageRenderer);

 public:
  void SetFilePath(std::filesystem::path file);

  int PageCount() const { return document_ ? document_->PageCount() : 0; }
  int Page() const { return page_; }  // from 0
  void GoToPage(int page);
  void NextPage() { GoToPage(page_ + 1); }
  void PreviousPage() { GoToPage(page_ - 1); }
  float Zoom() const;  // 1: the page is as wide as the window
  void ZoomIn() { SetZoomStep(zoomStep_ + 1); }
  void ZoomOut() { SetZoomStep(zoomStep_ - 1); }

 protected:
  void OnEnable() override { Redraw(); }
  void OnDisable() override { cancel_.request_stop(); }

 private:
  static constexpr int kFirstZoomStep = 2;
  void SetZoomStep(int step);
  void Redraw();
  engine::Routine Draw(std::stop_token cancel);
  void ShowPage(engine::Image image);
  void FitPage();
  void ShowMessage(const std::string& text);
  void UpdateControls();

  engine::Ref<engine::ScrollView> scrollView_;
  engine::Ref<engine::UiTexture> pageImage_;  // in the middle of the scroll view's content
  engine::Ref<engine::UiText> messageText_;
  engine::Ref<engine::UiText> pageText_;
  engine::Ref<engine::UiText> zoomText_;
  engine::Ref<engine::Button> previousButton_, nextButton_, zoomOutButton_, zoomInButton_;

  std::filesystem::path file_;
  std::optional<engine::PdfDocument> document_;
  int page_ = 0;
  int shownPage_ = -1;
  int zoomStep_ = kFirstZoomStep;
  engine::RoutineHandle drawing_;
  std::stop_source cancel_;
};

}  // namespace brindlow
