/*
 * Measures the main thread's longest frame while a video plays, while one is recorded and while a
 * panorama is captured. Each benchmark makes a Viewer of its own, which is signed in and has a
 * model open before anything is timed. Playing and recording start within a frame and run until
 * the player or the capture tells that it has ended; the panorama waits for the application to be
 * idle. Work that failed throws, so that a short frame cannot hide it.
 */
#include "../support/SampleVideo.h"
#include "engine/core/World.h"
#include "engine/media/VideoPlayer.h"
#include "MeasuredProgram.h"
#include "media/capture/MediaCaptureManager.h"
#include "media/capture/PanoramicCapture.h"

using namespace brindlow;
using namespace engine;

namespace {

// The viewer with a model, on the real clock.
struct Viewer : bench::MeasuredProgram {
  Viewer() {
    SignIn();
    OpenModel("Gear drive GU 250");
    Play("clock real");
  }

  // `start` runs within a frame.
  double LongestFrameUntil(const std::function<void()>& start, const std::function<bool()>& isDone) {
    // The single frame makes sure that `start` has run before isDone is first asked: in
    // MediaRecord, isDone follows a pointer that is null until then.
    return LongestFrame([&] {
      OnMainThread(start);
      Driver().RunFrames(1);
      Driver().WaitFor("the end", isDone, 120);
    });
  }

  // Initialized before the constructor's body, so it exists before signing in, and it stays until
  // the viewer goes.
  const FileMicrophone microphone{ToneAfter(0, 10)};
};

}  // namespace

// The driver that drops the drawing drops the upload of the frames too: "upload" is what copying one frame's planes
// costs, which a real driver adds.
FIGURES(MediaPlay, {"media.play", "ms", 6}, {"media.play.upload", "ms"}) {
  constexpr Int2 kSize(3840, 1920);
  Viewer viewer;
  const auto file = viewer.Home() / "panorama.mp4";
  if (const std::string fault = SampleVideo::Write(file, kSize); !fault.empty()) throw std::runtime_error(fault);
  auto* player = World::Get().Create("Player")->Add<VideoPlayer>();
  player->SetFile(file);
  bool hasEnded = false;
  player->Ended.Add(nullptr, [&] { hasEnded = true; });
  bench::Report("media.play", viewer.LongestFrameUntil([&] { player->Play(); }, [&] { return hasEnded; }));

  // One and a half bytes for each pixel, 11,059,200 in all. Both buffers have their full size
  // beforehand, so the assignment below copies without allocating.
  std::vector<uint8_t> planes(kSize.x * kSize.y * 3 / 2, 1), copy(planes.size());
  bench::Report("media.play.upload", bench::BestOf(10, [&] { bench::Use((copy = planes).data()); }));
}

FIGURES(MediaRecord, {"media.record", "ms", 6}, {"media.record.pictures", "/s"}) {
  constexpr double kSeconds = 5;
  Viewer viewer;
  VideoCaptureManager* capture = nullptr;
  const auto start = [&] { capture = MediaCaptureManager::Instance->RecordVideo(kSeconds, 60, true); };
  bench::Report("media.record", viewer.LongestFrameUntil(start, [&] { return !capture->IsRecording(); }));
  // Asked after the wait, because a recording that broke off also counts as no longer recording.
  if (capture->RecordingError()) throw std::runtime_error(capture->RecordingErrorMessage());
  // 300 pictures in the 5 seconds would give 60. It has no limit and is there to be read beside
  // the frame time.
  bench::Report("media.record.pictures", capture->Owner().Get<VideoCapture>()->PicturesTaken() / kSeconds);
}

FIGURES(MediaPanorama, {"media.panorama", "ms", 14}) {
  Viewer viewer;
  auto* capture = World::Get().Create("Panorama")->Add<PanoramicCapture>();
  // Goes by content and not by name: a file that loads as a picture counts, wherever it lies below
  // the state folder.
  const auto hasArrived = [&] {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(viewer.Platform().StateFolder()))
      if (entry.is_regular_file() && !Image::Load(entry).IsEmpty()) return true;
    return false;
  };
  bench::Report("media.panorama", viewer.LongestFrame([&] {
    OnMainThread([&] { capture->Capture360Image(); });
    viewer.Play("wait 1\nwait until idle");
  }));
  if (!hasArrived()) throw std::runtime_error("the panorama did not reach the platform");
}
