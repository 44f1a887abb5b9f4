/*
 * Takes a 360° picture in one routine and uploads it in another. The first hides the pointers,
 * menu and hands, waits for the menu to fade, requests the picture and stays alive until the
 * capture object is gone, which brings everything back. The picture arrives through an event in
 * between and starts the upload, which encodes on a job, connects, sends and then reports success
 * or failure. The upload therefore doesn't keep the visuals hidden.
 */
#include "media/capture/PanoramicCapture.h"

#include "engine/data/Fields.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/KelvaneXRRayInteractor.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "media/capture/MediaCaptureManager.h"
#include "shell/ApplicationManager.h"
#include "shell/RunningSave.h"
#include "ui/controllers/ControllerCanvasManager.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/space/WorldCursor.h"
#include "web/ConnectToSave.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(PanoramicCapture, FIELD(informationPanel_).Required(), METHOD(Capture360Image))

namespace {

constexpr int kOk = 200, kServiceUnavailable = 503;
constexpr double kLongestFade = 2;  // seconds

// The menu stays active while it fades out.
bool IsMenuInView() {
  const InteractionMenuManager* menu = InteractionMenuManager::Instance;
  return menu && menu->Owner().IsActiveInHierarchy();
}

// Works on the line, its smooth pointer and the world cursor together, since dimming the line
// alone would leave the others in the picture.
void ShowRay(GazeRayHandler* ray, bool isShown) {
  if (!ray) return;
  ray->SetPointerVisible(isShown);  // only dims the line
  ray->RayInteractor()->GetSmoothPointerHandler()->SetLineHidden(!isShown);
  if (WorldCursor* cursor = ray->RayInteractor()->WorldCursor()) cursor->Owner().SetActive(isShown);
}

// Hides pointer, menu and hands until the last of several captures has ended.
struct HiddenVisualElements {
  HiddenVisualElements() {
    // Only the step from 0 to 1 hides and only the step from 1 to 0 shows. With two overlapping
    // captures the count runs 1, 2, 1, 0, so the first to end changes nothing.
    if (count++ == 0) PanoramicCapture::SetVisualElementsActiveState(false);
  }
  HiddenVisualElements(const HiddenVisualElements&) = delete;
  ~HiddenVisualElements() {
    if (--count == 0) PanoramicCapture::SetVisualElementsActiveState(true);
  }
  static inline int count = 0;
};

}  // namespace

void PanoramicCapture::Capture360Image() {
  // The engine's free function is called instead of the component's own, so that the routine isn't
  // stopped when hiding the menu makes this object inactive.
  engine::StartRoutine(Capture());
}

Routine PanoramicCapture::Capture() {
  // Lives in the routine's frame, so every way out, including the early co_return without a media
  // manager, shows the elements again.
  const HiddenVisualElements hidden;
  // Real time bounds the wait: a menu that never becomes inactive delays the picture by about two
  // seconds at most.
  const double deadline = Clock::RealNow() + kLongestFade;
  while (IsMenuInView() && Clock::RealNow() < deadline) co_await NextFrame();
  MediaCaptureManager* media = ApplicationManager::Instance().MediaCaptureManager();
  if (!media) co_return;
  // The Ref turns null when the capture destroys its object, and that is what ends the loop below.
  const Ref<ImageCaptureManager> capture = media->Record360Image();
  capture->OnImageRecorded.Add(this, &PanoramicCapture::Upload360Picture);
  while (capture) co_await NextFrame();  // it may also be cleared before it has a picture
}

void PanoramicCapture::SetVisualElementsActiveState(bool isActive) {
  if (const GazeManager* gaze = GazeManager::Instance) {
    ShowRay(gaze->PointerRay(), isActive);
    ShowRay(gaze->MenuRay(), isActive);
  }
  if (ControllerCanvasManager* canvases = ControllerCanvasManager::Instance) canvases->SetCanvasesActive(isActive);
  for (auto* overlay : {ControllerOverlayManager::PointerController(), ControllerOverlayManager::OtherController()})
    if (overlay) overlay->SetConcealed(!isActive);
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance) menu->SetMenuActive(isActive, false);
  if (KelvaneControllerManager* controllers = KelvaneControllerManager::Instance)
    controllers->SetBothHandState(isActive ? HandVisualsDisplay::Controller : HandVisualsDisplay::Unknown);
}

void PanoramicCapture::Upload360Picture(ImageCaptureManager::Picture picture) {
  engine::StartRoutine(Upload(std::move(picture)));
}

Routine PanoramicCapture::Upload(ImageCaptureManager::Picture picture) {
  const RunningSave running("the 360° image");
  // The picture is moved into the job, which keeps it alive while a worker encodes it. Sharing it
  // is possible because it is const.
  auto encode = [picture = std::move(picture)] { return picture->EncodePng(); };
  Bytes png = co_await StartJob(std::move(encode));
  // Starts as a failure, so when ConnectToSave returns a fault only the text has to be replaced
  // and the status still isn't 200.
  WebClientManager::StatusReply reply{kServiceUnavailable, kWorkingOffline};
  const std::optional<std::string> fault = co_await StartJob(ConnectToSave);
  if (fault)
    reply.Text = *fault;
  else
    reply = co_await WebClientManager::Instance()->ExportImageAsync(std::move(png), "360ViewerImage");

  if (reply.Status == kOk) {
    if (informationPanel_)
      informationPanel_->ShowMessage("360 Image Upload Success",
                                     "360 image successfully captured and uploaded to the Ostrel.");
    co_return;
  }
  const std::string failure = "The picture was not stored on the platform.\n" + reply.Text;
  IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay();
  // The error display is used only if TakeFailure returns false, so the same failure isn't shown
  // twice.
  if (!RunningSave::TakeFailure(failure) && errors) errors->ShowError("Error Uploading 360 Image", failure);
}

}  // namespace brindlow
