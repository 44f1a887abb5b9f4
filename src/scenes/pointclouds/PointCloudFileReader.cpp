/*
 * Parses a PTS file in a background job and turns each outcome into a Result. StartFileRead gives
 * the job its own progress counters and stop token, and ReadFile converts exceptions and unusable
 * content into a message for the user.
 */
#include "scenes/pointclouds/PointCloudFileReader.h"

#include <fstream>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"

using namespace engine;

namespace brindlow {

COMPONENT(PointCloudFileReader)

namespace {

PointCloudFileReader::Result ReadFile(const std::filesystem::path& path, const PtsFile::Options& options,
                                      PtsFile::Progress& progress, std::stop_token cancel) {
  const std::string name = path.filename().string();
  const Stopwatch watch;
  try {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("The file could not be opened.");
    std::optional<std::vector<MeshData>> blocks = PtsFile::Read(file, options, progress, cancel);
    Log::Info("FileParse Time = {:.0f}ms", watch.Milliseconds());
    // An empty list after a cancel is no error, so it falls through to the return of blocks below.
    if (blocks && blocks->empty() && !cancel.stop_requested())
      return {.error = fmt::format("No point of {} could be read. Each line must give X Y Z, with blanks between them, "
                                   "and may add an intensity and R G B.",
                                   name)};
    if (blocks) return {.blocks = std::move(*blocks)};
  } catch (const std::exception& failure) {
    Log::Failure("Reading a scan");
    return {.error = fmt::format("{}: {}", name, failure.what())};
  }
  // Reached when Read gave no list at all, which stands for a bad first line, as opposed to an
  // empty list.
  Log::Error("FIRST LINE IS WRONG, VALUE = -1");
  return {.error = fmt::format("First line of {} is not a positive integer", name)};
}

}  // namespace

Job<PointCloudFileReader::Result> PointCloudFileReader::StartFileRead(std::filesystem::path file,
                                                                      PtsFile::Options options) {
  Log::Warning("FullPath = {}", file.string());
  // Tests how the user's number format reads a comma: if 1,5 parses as 1.5, the file may use
  // decimal commas too.
  options.acceptsDecimalComma = ParseUserNumber("1,5") == 1.5;
  // Fresh objects for each read: a job that is still ending keeps its own counters and token, so
  // it can't disturb the figures of the new one.
  progress_ = std::make_shared<PtsFile::Progress>();
  cancel_ = {};
  return StartJob([file = std::move(file), options, progress = progress_, cancel = cancel_.get_token()] {
    return ReadFile(file, options, *progress, cancel);
  });
}

}  // namespace brindlow
