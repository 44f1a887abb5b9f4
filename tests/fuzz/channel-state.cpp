// Reads the input as the state of a channel, which late joiners get from the server. The first byte chooses the
// channel.
#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Text.h"
#include "protocol/records/LayoutRecords.h"
#include "protocol/records/NetworkedHideShowRequest.h"
#include "protocol/records/StateRecords.h"
#include "protocol/records/UndoRecords.h"

using namespace brindlow;

namespace {

// The second parameter serves only to deduce the record types. The result is dereferenced
// directly, because the bytes were just written from a record of this variant.
template <class... Records>
std::variant<Records...> ReadAgain(StateReader& reader, const std::variant<Records...>&) {
  return *reader.ReadTyped<std::variant<Records...>>();
}
template <class Record>
Record ReadAgain(StateReader& reader, const Record&) {
  return reader.Read<Record>();
}

engine::Bytes Written(const auto& record) {
  StateWriter writer;
  writer.Write(record);
  return writer.Take();
}

// What was read can be written, and is read again as the same.
void Check(const auto& record) {
  // Comparing bytes needs no equality operator on the records, and a NaN that is written back
  // unchanged still counts as the same.
  const engine::Bytes bytes = Written(record);
  StateReader reader(bytes);
  if (Written(ReadAgain(reader, record)) != bytes || !reader.IsAtEnd()) __builtin_trap();
}

// A line segment without points can be read but is not passed to the writer.
bool CanBeWritten(const LayoutRecord& record) {
  const auto* segment = std::get_if<layout_record::LineSegment>(&record);
  return !segment || segment->HasPoints();
}
bool CanBeWritten(const auto&) {
  return true;
}

// A record that comes back empty is skipped and reading goes on; a DataError ends the whole input.
template <class Variant>
void ReadTyped(StateReader& reader) {
  while (!reader.IsAtEnd())
    if (const auto record = reader.ReadTyped<Variant>(); record && CanBeWritten(*record)) Check(*record);
}

template <class Record>
void ReadPlain(StateReader& reader) {
  while (!reader.IsAtEnd()) Check(reader.Read<Record>());
}

void ReadRulers(StateReader& reader) {
  while (!reader.IsAtEnd())
    if (const auto ruler = reader.Read<RulerRecord>(); ruler.IsValid()) Check(ruler);
}

void ReadHideRequests(StateReader& reader) {
  // The texts are joined before splitting, so one request may be spread over several of them.
  std::string requests;
  while (!reader.IsAtEnd()) requests += reader.ReadText();
  for (const std::string_view text : engine::Split(requests, NetworkedHideShowRequest::kSeparator))
    if (const auto request = NetworkedHideShowRequest::GetRequestFromNetworkString(text))
      if (!NetworkedHideShowRequest::GetRequestFromNetworkString(request->ToString())) __builtin_trap();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  // The static initialiser runs once per process, so the log is silenced on the first input only.
  static const bool isQuiet = (engine::Log::SetConsole(false), true);
  (void)isQuiet;
  if (size == 0) return 0;
  constexpr void (*kChannels[])(StateReader&) = {
      ReadTyped<LayoutRecord>,  ReadTyped<undo_record::Any>, ReadTyped<AnimationRecord>,   ReadTyped<MaterialRecord>,
      ReadTyped<OutlineRecord>, ReadPlain<BoxRecord>,        ReadPlain<AlternativeRecord>, ReadRulers,
      ReadHideRequests};
  StateReader reader({data + 1, size - 1});
  try {
    // The remainder keeps every first byte valid: with nine entries, 16 gives 7, which is
    // ReadRulers. Reordering the table changes what existing examples exercise.
    kChannels[data[0] % std::size(kChannels)](reader);
  } catch (const engine::DataError&) {
  }
  return 0;
}
