/*
 * Draws one page of a PDF at a time on worker jobs. A new file, page or zoom step changes the
 * state and calls Redraw, which abandons the drawing in progress and starts another; that one
 * opens the document if needed, renders the page and shows it. Buttons and labels are derived
 * afresh from the state. Data errors end up as a message in place of the page.
 */
#include "media/documents/PDFPageRenderer.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(PDFPageRenderer, FIELD(scrollView_).Required(), FIELD(pageImage_).Required(), FIELD(messageText_).Required(),
          FIELD(pageText_).Required(), FIELD(zoomText_).Required(), FIELD(previousButton_).Required(),
          FIELD(nextButton_).Required(), FIELD(zoomOutButton_).Required(), FIELD(zoomInButton_).Required(),
          METHOD(NextPage), METHOD(PreviousPage), METHOD(ZoomIn), METHOD(ZoomOut))

namespace {
constexpr std::array kZooms{0.5f, 0.75f, 1.f, 1.5f, 2.f, 3.f};
constexpr int kLastZoomStep = kZooms.size() - 1;
constexpr float kPixelsPerUnit = 2.4f;  // of a page's longer side, for each canvas unit of its width
}  // namespace

void PDFPageRenderer::SetFilePath(std::filesystem::path file) {
  file_ = std::move(file);
  document_.reset();
  page_ = 0;
  // Equals no page number, so the first page of the new file counts as a change and resets the
  // scroll position.
  shownPage_ = -1;
  Redraw();
}

void PDFPageRenderer::GoToPage(int page) {
  // Until the document is open PageCount is 0, so every request is refused.
  if (page == page_ || page < 0 || page >= PageCount()) return;
  page_ = page;
  Redraw();
}

float PDFPageRenderer::Zoom() const {
  return kZooms[zoomStep_];
}

void PDFPageRenderer::SetZoomStep(int step) {
  if (step < 0 || step > kLastZoomStep) return;
  zoomStep_ = step;
  FitPage();  // at once, with the pixels it has
  Redraw();
}

void PDFPageRenderer::Redraw() {
  // The old routine is stopped first so that it can't show an outdated page. Its job may still be
  // running and learns of it through the stop token; the exchange leaves a fresh source for the
  // next drawing.
  drawing_.Stop();
  std::exchange(cancel_, {}).request_stop();
  UpdateControls();
  if (IsActiveAndEnabled() && !file_.empty()) drawing_ = StartRoutine(Draw(cancel_.get_token()));
}

Routine PDFPageRenderer::Draw(std::stop_token cancel) {
  try {
    if (!document_) {
      ShowMessage("Opening the document…");
      // The job gets its own copies of the path and token, as members may change while it runs.
      const auto open = [file = file_, cancel] { return PdfDocument(file, cancel); };
      document_ = co_await StartJob(open, cancel);
      UpdateControls();
    }
    // For a window 500 units wide at zoom 1.5 this gives 500 * 1.5 * 2.4 = 1800 pixels for the
    // longer side.
    const auto side = static_cast<int>(scrollView_->Window()->Size().x * Zoom() * kPixelsPerUnit);
    const auto render = [document = *document_, page = page_, side, cancel] {
      return document.RenderPage(page, side, cancel);
    };
    ShowPage(co_await StartJob(render, cancel));
  } catch (const DataError& error) {
    Log::Warning("[Documents] {} can't be shown: {}", file_.string(), error.what());
    // Whether document_ is set tells which step failed: without it the opening, with it the
    // rendering.
    ShowMessage(fmt::format("This {} can't be shown: {}.", document_ ? "page" : "document", error.what()));
  }
}

void PDFPageRenderer::ShowPage(Image image) {
  messageText_->Owner().SetActive(false);
  pageImage_->Owner().SetActive(true);
  pageImage_->SetTexture(
      std::make_shared<Texture>("Page", std::move(image), TextureOptions{.wrap = TextureWrap::Clamp}));
  FitPage();
  // The exchange yields the page shown before. A redraw of the same page, as after a zoom, keeps
  // the place the user scrolled to.
  if (std::exchange(shownPage_, page_) != page_) scrollView_->SetPosition({0, 1});
}

void PDFPageRenderer::FitPage() {
  if (!pageImage_->Texture()) return;
  const Vec2 pixels = pageImage_->Texture()->Size(), window = scrollView_->Window()->Size();
  // Scales width and height alike. A picture of 600 by 900 pixels in a window 500 wide at zoom 1.5
  // gets the factor 500 * 1.5 / 600 = 1.25, so it becomes 750 by 1125 units.
  const Vec2 size = pixels * (window.x * Zoom() / pixels.x);
  const Vec2 position = scrollView_->Position();
  RectOf(pageImage_->Owner()).SetSize(size);
  // Never smaller than the window, so a page zoomed out to 50% still sits in its middle.
  scrollView_->Content()->SetSize(glm::max(size, window));
  scrollView_->SetPosition(position);
}

void PDFPageRenderer::ShowMessage(const std::string& text) {
  pageImage_->Owner().SetActive(false);
  messageText_->SetText(text);
  messageText_->Owner().SetActive(true);
}

void PDFPageRenderer::UpdateControls() {
  pageText_->SetText(document_ ? fmt::format("Page {} of {}", page_ + 1, PageCount()) : "");
  zoomText_->SetText(fmt::format("{:.0f}%", Zoom() * 100));
  previousButton_->SetInteractable(page_ > 0);
  // Without a document this compares 1 with 0, so the button is off.
  nextButton_->SetInteractable(page_ + 1 < PageCount());
  zoomOutButton_->SetInteractable(document_ && zoomStep_ > 0);
  zoomInButton_->SetInteractable(document_ && zoomStep_ < kLastZoomStep);
}

}  // namespace brindlow
