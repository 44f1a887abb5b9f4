/*
 * Converts between objects and JSON text by walking their FieldType descriptions, with no code for
 * particular classes. Text is parsed into a tree, which JsonReader follows from the type's side:
 * it looks up the members that a record declares and ignores the rest. ToJson and RecordToJson
 * call each other to build such a tree from an object. Scalars without a case of their own pass
 * through ReadText and WriteText.
 */
#include "engine/data/Json.h"

#include <nlohmann/json.hpp>

#include "engine/data/FlatRecord.h"
#include "engine/data/Text.h"
#include "engine/data/Values.h"

namespace engine {
namespace {

using Json = nlohmann::ordered_json;

// The most records within each other that are read. Record types can hold themselves through lists
// or holders, so the input decides how deep the reader recurses.
constexpr int kDeepest = 400;

// Quotes at most 60 bytes of a plain value; of a list or object it names only the kind.
[[noreturn]] void Fail(const Json& json, std::string_view name, std::string_view expected) {
  // Lists and objects may be large and deep.
  const std::string shown = json.is_structured()
                                ? json.is_array() ? "a list" : "an object"
                                : json.dump(-1, ' ', false, Json::error_handler_t::replace).substr(0, 60);
  throw DataError(fmt::format("JSON: {} in \"{}\" is not {}", shown, name, expected));
}

class JsonReader {
 public:
  void Read(const FieldType& type, void* value, const Json& json, std::string_view name) {
    // Null leaves the value as it is. This comes before any kind is looked at, so a holder isn't
    // filled and a list isn't cleared.
    if (json.is_null()) return;
    switch (type.kind) {
      case FieldKind::Record:
        ReadRecord(Flat(*type.record), value, json, name);
        break;
      case FieldKind::Holder:
        // A holder that gives no object to read into is passed over, and its JSON with it.
        if (void* held = type.Ops<HolderOps>().make(value)) Read(*type.element, held, json, name);
        break;
      case FieldKind::List:
        ReadList(type, value, json, name);
        break;
      case FieldKind::Tuple:
        ReadTuple(type.Ops<TupleInfo>(), value, json, name);
        break;
      default:
        // A string gives its characters, other scalars their JSON spelling, so 12 and "12" both
        // reach ReadText as the same two characters.
        if (json.is_structured() ||
            !ReadText(type, value, json.is_string() ? json.get_ref<const std::string&>() : json.dump()))
          Fail(json, name, Describe(type));
    }
  }

 private:
  void ReadRecord(const FlatRecord& record, void* object, const Json& json, std::string_view name) {
    if (!json.is_object()) Fail(json, name, "an object");
    // Counts the records now open; the 401st throws. The count isn't restored then, which does no
    // harm as each document gets a reader of its own.
    if (++depth_ > kDeepest) throw DataError("JSON: too many objects within each other");
    for (const FlatField& field : record.fields) {
      // Depends on the order of FieldKind: kinds from Reference on hold no data for JSON.
      // RecordToJson leaves out the same ones.
      if (field.type->kind >= FieldKind::Reference) continue;
      const auto found = json.find(field.field->name);
      if (found != json.end()) Read(*field.type, field.At(object), *found, field.field->name);
    }
    --depth_;
  }

  void ReadList(const FieldType& type, void* list, const Json& json, std::string_view name) {
    if (!json.is_array()) Fail(json, name, "a list");
    const ListOps& ops = type.Ops<ListOps>();
    // The document's list replaces what the constructor put there instead of adding to it; an
    // empty one leaves no items.
    ops.clear(list);
    // The item is appended before it is read, so a null still takes up a place in the list.
    for (const Json& item : json) Read(*type.element, ops.append(list), item, name);
  }

  void ReadTuple(const TupleInfo& tuple, void* value, const Json& json, std::string_view name) {
    // Parts lie next to each other, 4 bytes each, either all int32_t or all float.
    const FieldType& part = tuple.whole ? detail::kFieldType<int32_t> : detail::kFieldType<float>;
    // Takes [1, 2] by position or an object by the parts' one-letter names. Parts not given keep
    // their values, so [1, 2] leaves the third of three alone; items beyond the last part are
    // ignored.
    for (size_t i = 0; i < tuple.parts.size(); ++i) {
      const Json* found = nullptr;
      if (json.is_array() && i < json.size()) found = &json[i];
      if (json.is_object() && json.contains(tuple.parts.substr(i, 1))) found = &json[tuple.parts.substr(i, 1)];
      if (found) Read(part, static_cast<char*>(value) + 4 * i, *found, name);
    }
    if (!json.is_structured()) Fail(json, name, "a vector");
  }

  int depth_ = 0;
};

Json ToJson(const FieldType& type, const void* value);

// The ordered JSON type keeps members as they are inserted, which gives the order of the table
// with the bases' fields first.
Json RecordToJson(const FlatRecord& record, const void* object) {
  Json json = Json::object();
  for (const FlatField& field : record.fields)
    if (field.type->kind < FieldKind::Reference)
      json[std::string(field.field->name)] = ToJson(*field.type, field.At(object));
  return json;
}

Json ToJson(const FieldType& type, const void* value) {
  switch (type.kind) {
    case FieldKind::Record:
      return RecordToJson(Flat(*type.record), value);
    case FieldKind::Holder: {
      const void* held = type.Ops<HolderOps>().get(const_cast<void*>(value));
      // An empty holder is written as null, which the reader skips.
      return held ? ToJson(*type.element, held) : Json();
    }
    case FieldKind::List: {
      Json json = Json::array();
      const ListOps& ops = type.Ops<ListOps>();
      for (size_t i = 0; i < ops.count(value); ++i)
        json.push_back(ToJson(*type.element, ops.at(const_cast<void*>(value), i)));
      return json;
    }
    case FieldKind::Tuple: {
      const TupleInfo& tuple = type.Ops<TupleInfo>();
      Json json = Json::object();
      for (size_t i = 0; i < tuple.parts.size(); ++i)
        json[std::string(1, tuple.parts[i])] =
            tuple.whole ? ToJson(detail::kFieldType<int32_t>, static_cast<const int32_t*>(value) + i)
                        : ToJson(detail::kFieldType<float>, static_cast<const float*>(value) + i);
      return json;
    }
    case FieldKind::Bool:
      return *static_cast<const bool*>(value);
    // The text's digits, or a float would show those of the double it widens to.
    case FieldKind::Float:
      // For example, 0.1f widens to about 0.10000000149.
      return ParseDouble(NumberText(*static_cast<const float*>(value))).value_or(0);
    case FieldKind::Double:
      return *static_cast<const double*>(value);
    default: {
      std::string text;
      WriteText(type, value, text);
      // Up to Double the kinds are numbers, whose text is parsed so that it stands without quotes;
      // later kinds become strings. This too rests on the order of FieldKind.
      return type.kind > FieldKind::Double ? Json(text) : Json::parse(text);
    }
  }
}

}  // namespace

void detail::ReadJsonValue(const FieldType& type, void* value, std::string_view text) {
  Json json;
  // The library's own exception is turned into DataError, the one type that callers are told to
  // expect.
  try {
    json = Json::parse(text);
  } catch (const Json::exception& error) {
    throw DataError(fmt::format("JSON: {}", error.what()));
  }
  // Read would pass over a null and hand back the defaults as if they had been read.
  if (json.is_null()) Fail(json, "the document", "a value");
  JsonReader().Read(type, value, json, "the document");
}

std::string detail::WriteJsonValue(const FieldType& type, const void* value, int indent) {
  // Bytes that aren't valid UTF-8 are replaced; by default the library would throw on them.
  return ToJson(type, value).dump(indent, ' ', false, Json::error_handler_t::replace);
}

}  // namespace engine
