// Reads the input as XML, JSON and as a zip package. Run with a folder of examples.
#include "../engine/data/Records.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"

namespace {

// Each format has its own attempt, so input refused as XML is still tried as JSON and zip.
template <class Read>
void Try(Read&& read) {
  try {
    read();
  } catch (const engine::DataError&) {
  }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const bool isQuiet = (engine::Log::SetConsole(false), true);
  (void)isQuiet;
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  Try([&] {
    // Even sizes are read strictly and odd ones leniently, so both modes are reached without
    // spending an input byte.
    const auto plant = engine::ReadXml<records::Plant>(text, {.strict = size % 2 == 0});
    const std::string written = engine::WriteXml(plant);
    // The first written text is the reference; the input itself may differ from it in form.
    if (engine::WriteXml(engine::ReadXml<records::Plant>(written)) != written) __builtin_trap();
  });
  Try([&] { engine::WriteJson(engine::ReadJson<records::Plant>(text)); });
  Try([&] {
    const engine::ZipReader zip(engine::Bytes(data, data + size));
    // The inner attempt lets the remaining entries be read after one has failed.
    for (const engine::ZipEntry& entry : zip.Entries()) Try([&] { zip.Read(entry.name, 1 << 20); });
  });
  return 0;
}
