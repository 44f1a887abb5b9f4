/*
 * Compares reading a large XML listing into records with merely parsing the same text by pugixml.
 * The figure is a ratio, which depends less on the speed of the machine than a time would. The
 * text is built once, outside of what is timed, by writing 1000 records and repeating them up to
 * the size asked for.
 */
#include <pugixml.hpp>

#include "Bench.h"
#include "engine/data/DateTime.h"
#include "engine/data/Fields.h"
#include "engine/data/Guid.h"
#include "engine/data/Xml.h"

namespace {

using namespace engine;

struct Hint {
  RECORD(Hint);
  std::string name, value;
};

// As a listing of model files has them.
struct ModelRecord {
  RECORD(ModelRecord);
  Guid id;
  std::string name;
  int64_t fileSize = 0;
  DateTime modifiedDate;
  std::string folder;
  Guid folderId;
  bool isShared = false;
  float scale = 0.001f;
  std::vector<Hint> hints;
};

// Hints are stored as attributes and the fields of a model as elements, so both ways of reading
// are measured.
FIELDS(Hint, FIELD(name).Attr(), FIELD(value).Attr())
FIELDS(ModelRecord, FIELD(id), FIELD(name), FIELD(fileSize), FIELD(modifiedDate), FIELD(folder), FIELD(folderId),
       FIELD(isShared), FIELD(scale), FIELD(hints))

std::string Listing(size_t bytes) {
  std::vector<ModelRecord> records(1000);
  for (size_t i = 0; i < records.size(); ++i) {
    ModelRecord& record = records[i];
    record.id = Guid::New();
    // The ampersand has to be escaped in XML, so reading must decode an entity in every name.
    record.name = fmt::format("Gearbox housing {} & cover.model", i);
    // Reaches 8,077,213,701 for the last record, more than 32 bits hold.
    record.fileSize = static_cast<int64_t>(i * 7919 * 1021);
    // Seconds with up to seven decimals, at most 7.2839453.
    record.modifiedDate = DateTime(2024, 5, 1, 12, 30, 0.1234567 * static_cast<double>(i % 60), DateTime::Zone::Utc);
    record.folder = "Line 4 / Conveyors";
    record.folderId = Guid::New();
    record.scale = 0.001f * static_cast<float>(i + 1);
    record.hints = {{"Axis Rotation", "0,90,0"}, {"Upload", "none"}};
  }
  const std::string part = WriteXml(records);
  // Cuts out the records without the root element around them. The last closing tag at the start
  // of a line is the root's, and the one added keeps the line break after the last record.
  const size_t start = part.find("  <ModelRecord>"), end = part.rfind("\n</") + 1;
  std::string text = "<ArrayOfModelRecord>\n";
  while (text.size() < bytes) text.append(part, start, end - start);
  // Only whole blocks of 1000 records are added, so the text is well formed and may be longer than
  // asked for by up to one block.
  return text + "</ArrayOfModelRecord>";
}

FIGURES(DataRead, {"data.read", "times the parse", 3}) {
  const std::string text = Listing(50'000'000);
  // The document is created and destroyed within the timed work, just as the records are below, so
  // both sides pay for their memory.
  const double parse = bench::BestOf(5, [&] {
    pugi::xml_document document;
    document.load_buffer(text.data(), text.size());
    bench::Use(document);
  });
  const double read = bench::BestOf(5, [&] { bench::Use(ReadXml<std::vector<ModelRecord>>(text).size()); });
  // With 100 ms for the parse and 250 ms for the records this gives 2.5.
  bench::Report("data.read", read / parse);
}

}  // namespace
