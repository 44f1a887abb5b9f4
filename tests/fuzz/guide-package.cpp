// Reads the input as a guide package or as its "guide.xml", builds the records and saves them again. Run with
// tests/guides/data as the folder of examples.
#include <fstream>

#include "../support/TempFolder.h"
#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/LoadGuideFile.h"

using namespace brindlow;

namespace {

std::optional<GuideXML> Read(std::string_view input) {
  if (!input.starts_with("PK")) return engine::ReadXml<GuideXML>(input);
  static const TempFolder folder;
  std::ofstream(folder / "guide.exp", std::ios::binary) << input;
  LoadGuideFile reader;
  std::string error;
  if (!reader.LoadFromZip(folder / "guide.exp", error) && error.empty()) __builtin_trap();
  return reader.TakeGuideXML();
}

std::string Saved(const GuideDataManager& guide) {
  GuideXML document = GuideDataSaver(guide, "1").GuideXML();
  document.Version->LastSaved = {};
  return engine::WriteXml(document);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  engine::Log::SetConsole(false);
  std::optional<GuideDataManager> guide;
  try {
    if (const std::optional<GuideXML> document = Read({reinterpret_cast<const char*>(data), size}))
      guide.emplace(*document);
  } catch (const engine::DataError&) {
  }
  if (!guide) return 0;

  // What could be opened must be saved, open again, and then be saved just the same.
  const std::string saved = Saved(*guide);
  const GuideDataManager again(*Read(saved));
  if (Saved(again) != saved) __builtin_trap();
  return 0;
}
