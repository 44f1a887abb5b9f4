/*
 * Reads and writes a value as text through an untyped pointer, whose meaning comes from the
 * FieldType passed beside it. ReadText and WriteText switch on the kind and turn to helpers for
 * enumerations, tuples and the like; for a list they are called again with every item. The pointer
 * must lead to an object of just the described type, as the casts and copies can't check it.
 * ReadText answers false when the text doesn't fit, and WriteText appends to what the text already
 * holds. IsEmpty and Describe switch on the same kinds.
 */
#include "engine/data/Values.h"

#include <utility>

#include "engine/data/HexColor.h"
#include "engine/data/Text.h"
#include "engine/math/Math.h"

namespace engine {
namespace {

constexpr std::string_view kSeparators = " \t\r\n,";

// Removes and returns the first value of a list; empty at its end.
std::string_view NextPiece(std::string_view& text) {
  // Clamping to the size turns "not found" into the end of the text, which yields the empty piece
  // that stops the callers' loops. A run of separators counts as one: "1,,2" has two pieces.
  const size_t first = std::min(text.find_first_not_of(kSeparators), text.size());
  const size_t end = std::min(text.find_first_of(kSeparators, first), text.size());
  const std::string_view piece = text.substr(first, end - first);
  text.remove_prefix(end);
  return piece;
}

// Stores nothing unless the number fits: "300" for a UInt8 fails instead of wrapping to 44.
template <class T, class Parsed>
bool Assign(void* value, const std::optional<Parsed>& parsed) {
  if (!parsed) return false;
  if constexpr (!std::is_same_v<T, Parsed>)
    if (!std::in_range<T>(*parsed)) return false;
  *static_cast<T*>(value) = static_cast<T>(*parsed);
  return true;
}

bool ReadFlag(void* value, std::string_view text) {
  text = Trim(text);
  // Stricter than ParseBool about letter case, but "1" and "0" are accepted.
  const bool isTrue = text == "true" || text == "1";
  if (!isTrue && text != "false" && text != "0") return false;
  *static_cast<bool*>(value) = isTrue;
  return true;
}

void StoreWhole(void* value, int64_t whole, uint8_t bytes) {
  std::memcpy(value, &whole, bytes);  // the lowest bytes come first on every machine this runs on
}

int64_t LoadWhole(const void* value, uint8_t bytes) {
  int64_t whole = 0;
  std::memcpy(&whole, value, bytes);
  // Moves the value's top bit up to bit 63 and back down, which spreads the sign: the single byte
  // 0xFF is shifted by 56 and comes back as -1. The size must be 1 to 8, since a shift by 64 is
  // undefined.
  const int unused = 64 - 8 * bytes;
  return static_cast<int64_t>(static_cast<uint64_t>(whole) << unused) >> unused;
}

bool ReadEnum(const FieldType& type, void* value, std::string_view text) {
  text = Trim(text);
  // Names must match in letter case. With an unknown one the value stays as it was.
  for (const EnumValue& known : type.values)
    if (known.name == text) {
      StoreWhole(value, known.value, type.bytes);
      return true;
    }
  return false;
}

void WriteEnum(const FieldType& type, const void* value, std::string& text) {
  const int64_t whole = LoadWhole(value, type.bytes);
  // Compares just the bytes the enumeration has. In one byte, 200 is loaded as -56, yet its low
  // eight bits equal those of the known value 200. Eight bytes are a case apart because a shift by
  // 64 is undefined.
  const uint64_t mask = type.bytes == 8 ? ~0ull : (1ull << 8 * type.bytes) - 1;
  for (const EnumValue& known : type.values)
    if (((static_cast<uint64_t>(known.value) ^ static_cast<uint64_t>(whole)) & mask) == 0) {
      text += known.name;
      return;
    }
  AppendNumber(text, whole);
}

bool ReadTuple(const TupleInfo& tuple, void* value, std::string_view text) {
  text = Trim(text);
  // The parts are collected here and copied at the end, so a text that fails midway leaves the
  // value alone. The 1 in fourth place is what a colour given with three numbers gets as its last
  // part.
  float parts[4] = {0, 0, 0, 1};
  const bool isColor = tuple.meaning == TupleInfo::Meaning::Color;
  if (isColor && text.starts_with('#')) {
    const std::optional<Color> color = ParseHexColor(text);
    if (color) *static_cast<Color*>(value) = *color;
    return color.has_value();
  }
  int32_t wholes[4];
  size_t count = 0;
  for (std::string_view piece; !(piece = NextPiece(text)).empty(); ++count) {
    // Checked before the piece is stored, so a surplus number can't be written past the arrays.
    if (count == tuple.parts.size()) return false;
    if (!(tuple.whole ? Assign<int32_t>(&wholes[count], ParseInt(piece))
                      : Assign<float>(&parts[count], ParseFloat(piece))))
      return false;
  }
  // Three numbers for a rotation are angles; with as many numbers as it has parts, they are stored
  // directly.
  if (tuple.meaning == TupleInfo::Meaning::Rotation && count == 3) {
    *static_cast<Quat*>(value) = FromAngles({parts[0], parts[1], parts[2]});
    return true;
  }
  if (count != tuple.parts.size() && !(isColor && count == 3)) return false;
  if (tuple.whole)
    std::memcpy(value, wholes, sizeof(int32_t) * count);
  else
    std::memcpy(value, parts, sizeof(float) * tuple.parts.size());
  return true;
}

void WriteTuple(const TupleInfo& tuple, const void* value, std::string& text) {
  for (size_t i = 0; i < tuple.parts.size(); ++i) {
    if (i) text += ' ';
    if (tuple.whole)
      AppendNumber(text, static_cast<int64_t>(static_cast<const int32_t*>(value)[i]));
    else
      AppendNumber(text, static_cast<const float*>(value)[i]);
  }
}

bool ReadList(const FieldType& type, void* list, std::string_view text) {
  const ListOps& ops = type.Ops<ListOps>();
  const FieldKind kind = type.element->kind;
  // Depends on the order of the enumerators in FieldKind: kinds placed after Coded are refused
  // here, so mind this line when adding or moving one. The list is still untouched at this point.
  if (kind > FieldKind::Coded || kind == FieldKind::Bytes) return false;
  // From here on the old items are gone, even if a later piece fails and the result is false.
  ops.clear(list);
  for (std::string_view piece; !(piece = NextPiece(text)).empty();)
    if (!ReadText(*type.element, ops.append(list), piece)) return false;
  return true;
}

}  // namespace

bool ReadText(const FieldType& type, void* value, std::string_view text) {
  switch (type.kind) {
    case FieldKind::Bool:
      return ReadFlag(value, text);
    case FieldKind::Int8:
      // The integer kinds up to Int64 share one parser, wide enough for the largest UInt32, and
      // Assign checks the range. UInt64 needs its own, as its upper half doesn't fit into an
      // int64_t.
      return Assign<int8_t>(value, ParseInt64(text));
    case FieldKind::UInt8:
      return Assign<uint8_t>(value, ParseInt64(text));
    case FieldKind::Int16:
      return Assign<int16_t>(value, ParseInt64(text));
    case FieldKind::UInt16:
      return Assign<uint16_t>(value, ParseInt64(text));
    case FieldKind::Int32:
      return Assign<int32_t>(value, ParseInt64(text));
    case FieldKind::UInt32:
      return Assign<uint32_t>(value, ParseInt64(text));
    case FieldKind::Int64:
      return Assign<int64_t>(value, ParseInt64(text));
    case FieldKind::UInt64:
      return Assign<uint64_t>(value, ParseUInt64(text));
    case FieldKind::Float:
      return Assign<float>(value, ParseFloat(text));
    case FieldKind::Double:
      return Assign<double>(value, ParseDouble(text));
    case FieldKind::Enum:
      return ReadEnum(type, value, text);
    case FieldKind::Text:
      // Taken as it is, with the white space around it.
      static_cast<std::string*>(value)->assign(text);
      return true;
    case FieldKind::Bytes: {
      const auto bytes = ParseBase64(text);
      if (bytes) static_cast<Bytes*>(value)->assign(bytes->begin(), bytes->end());
      return bytes.has_value();
    }
    case FieldKind::Coded:
      return type.Ops<CodedOps>().read(Trim(text), value);
    case FieldKind::Tuple:
      return ReadTuple(type.Ops<TupleInfo>(), value, text);
    case FieldKind::List:
      return ReadList(type, value, text);
    default:
      return false;
  }
}

void WriteText(const FieldType& type, const void* value, std::string& text) {
  switch (type.kind) {
    case FieldKind::Bool:
      text += *static_cast<const bool*>(value) ? "true" : "false";
      break;
    case FieldKind::Int8:
    case FieldKind::Int16:
    case FieldKind::Int32:
    case FieldKind::Int64:
      AppendNumber(text, LoadWhole(value, type.bytes));
      break;
    case FieldKind::UInt8:
    case FieldKind::UInt16:
    case FieldKind::UInt32:
    case FieldKind::UInt64: {
      // Starts from zero and fills the low bytes without spreading a sign: the byte 0xFF is
      // written as 255, where LoadWhole would give -1.
      uint64_t whole = 0;
      std::memcpy(&whole, value, type.bytes);
      AppendNumber(text, whole);
      break;
    }
    case FieldKind::Float:
      AppendNumber(text, *static_cast<const float*>(value));
      break;
    case FieldKind::Double:
      AppendNumber(text, *static_cast<const double*>(value));
      break;
    case FieldKind::Enum:
      WriteEnum(type, value, text);
      break;
    case FieldKind::Text:
      text += *static_cast<const std::string*>(value);
      break;
    case FieldKind::Bytes:
      text += Base64(AsText(*static_cast<const Bytes*>(value)));
      break;
    case FieldKind::Coded:
      type.Ops<CodedOps>().write(text, value);
      break;
    case FieldKind::Tuple:
      WriteTuple(type.Ops<TupleInfo>(), value, text);
      break;
    case FieldKind::List: {
      const ListOps& ops = type.Ops<ListOps>();
      for (size_t i = 0; i < ops.count(value); ++i) {
        if (i) text += ' ';
        WriteText(*type.element, ops.at(const_cast<void*>(value), i), text);
      }
      break;
    }
    default:
      // With assertions off, nothing is appended for such a type.
      assert(false && "this type has no text");
      break;
  }
}

bool IsEmpty(const FieldType& type, const void* value) {
  switch (type.kind) {
    case FieldKind::Text:
      return static_cast<const std::string*>(value)->empty();
    case FieldKind::Bytes:
      return static_cast<const Bytes*>(value)->empty();
    case FieldKind::List:
      return type.Ops<ListOps>().count(value) == 0;
    case FieldKind::Holder:
      return type.Ops<HolderOps>().get(const_cast<void*>(value)) == nullptr;
    case FieldKind::Reference:
      return type.Ops<ReferenceOps>().get(value) == nullptr;
    case FieldKind::Float:
      // Compared as a number, not by its bytes: -0.0 has a bit set but still counts as empty.
      return *static_cast<const float*>(value) == 0;
    case FieldKind::Double:
      return *static_cast<const double*>(value) == 0;
    default:
      // False and an enumeration's zero count as empty too. A type of size 0 reports false, which
      // also keeps LoadWhole from a shift by 64.
      return type.bytes && LoadWhole(value, type.bytes) == 0;
  }
}

// Phrases for what a value of the type should look like, worded to fit into a longer sentence.
std::string_view Describe(const FieldType& type) {
  switch (type.kind) {
    case FieldKind::Bool:
      return "\"true\" or \"false\"";
    case FieldKind::Float:
    case FieldKind::Double:
      return "a number";
    case FieldKind::Enum:
      return "one of its names";
    case FieldKind::Text:
      return "a text";
    case FieldKind::Bytes:
      return "base64";
    case FieldKind::Tuple:
      return type.Ops<TupleInfo>().meaning == TupleInfo::Meaning::Color ? "a colour" : "a vector";
    case FieldKind::List:
      return "a list of values";
    case FieldKind::Coded:
      return type.name;
    default:
      return type.bytes ? "a whole number in its range" : "a value of its type";
  }
}

}  // namespace engine
