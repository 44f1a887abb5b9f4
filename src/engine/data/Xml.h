#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <string_view>

#include "engine/data/Bytes.h"
#include "engine/data/DataError.h"
#include "engine/data/FieldType.h"
#include "engine/data/File.h"

namespace engine {

// Reading: elements and attributes come in any order, unknown ones are skipped, absent ones leave
// what the record's constructor set. Throws DataError for XML that can't be read, another root or a
// value that does not fit its field, with source, line and name; nothing half-read comes back.
struct XmlRead {
  std::string_view root = {};    // its element; none: the record's own name, "ArrayOf" and that for a list
  std::string_view items = {};   // of a list's items; none: by their type
  std::string_view source = {};  // for messages, as a file name
  bool strict = true;            // else values that don't fit leave the default, with a warning in the log
};

// Writing: UTF-8, two spaces a level, "\n" at line ends.
struct XmlWrite {
  std::string_view root = {};
  std::string_view items = {};
  bool byteOrderMark = false;
  bool declaration = true;
  bool namespaces = false;      // declares the prefixes "xsi" and "xsd" on the root
  bool attributeLines = false;  // each attribute on a line of its own
};

// The text may be in any UTF, with a byte-order mark or an XML declaration that says so.
template <class T>
T ReadXml(std::string_view text, const XmlRead& how = {});
template <class T>
T ReadXml(std::span<const uint8_t> bytes, const XmlRead& how = {}) {
  return ReadXml<T>(AsText(bytes), how);
}
template <class T>
T ReadXmlFile(const std::filesystem::path& file, XmlRead how = {});

template <class T>
std::string WriteXml(const T& value, const XmlWrite& how = {});
template <class T>
void WriteXml(const T& value, const XmlWrite& how, const TextSink& take);
// The file is replaced whole or not at all. Throws DataError.
template <class T>
void WriteXmlFile(const std::filesystem::path& file, const T& value, const XmlWrite& how = {});

namespace detail {
void ReadXmlValue(const FieldType& type, void* value, std::string_view text, const XmlRead& how);
// Returns what the sink hasn't taken yet: without one, all.
std::string WriteXmlValue(const FieldType& type, const void* value, const XmlWrite& how, const TextSink& take = {});
}  // namespace detail

template <class T>
T ReadXml(std::string_view text, const XmlRead& how) {
  T value{};
  detail::ReadXmlValue(detail::kFieldType<T>, &value, text, how);
  return value;
}

template <class T>
T ReadXmlFile(const std::filesystem::path& file, XmlRead how) {
  const std::string name = file.string();
  if (how.source.empty()) how.source = name;
  return ReadXml<T>(std::string_view(ReadFile(file)), how);
}

template <class T>
std::string WriteXml(const T& value, const XmlWrite& how) {
  return detail::WriteXmlValue(detail::kFieldType<T>, &value, how);
}

template <class T>
void WriteXml(const T& value, const XmlWrite& how, const TextSink& take) {
  take(detail::WriteXmlValue(detail::kFieldType<T>, &value, how, take));
}

template <class T>
void WriteXmlFile(const std::filesystem::path& file, const T& value, const XmlWrite& how) {
  WriteFile(file, WriteXml(value, how));
}

}  // namespace engine
