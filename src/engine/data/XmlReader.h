// For this folder and engine/scene: reads values from the elements of a parsed document.
#pragma once

#include <string>
#include <string_view>

#include <pugixml.hpp>

#include "engine/data/DataError.h"
#include "engine/data/FlatRecord.h"
#include "engine/data/Xml.h"

namespace engine {

inline bool IsElement(pugi::xml_node node) {
  return node.type() == pugi::node_element;
}

// A parsed text that knows its lines.
class XmlDocument {
 public:
  // The text must outlive the document. Throws DataError for what is no XML.
  XmlDocument(std::string_view text, std::string_view source);

  pugi::xml_node Root() const { return document_.document_element(); }
  const std::string& Source() const { return source_; }
  int Line(pugi::xml_node node) const;           // 0 when not known
  std::string Place(pugi::xml_node node) const;  // "models.dat:12"
  [[noreturn]] void Fail(pugi::xml_node node, std::string_view what) const;

 private:
  int LineAt(ptrdiff_t offset) const;
  std::string_view text_;
  std::string source_;
  pugi::xml_document document_;
};

class XmlReader {
 public:
  XmlReader(const XmlDocument& document, bool strict) : document_(document), strict_(strict) {}

  // The element holds the value. `record` is the one held by the type, see FlatField.
  void Read(const FieldType& type, const FlatRecord* record, std::string_view itemName, void* value,
            pugi::xml_node node, bool strict);
  void ReadRecord(const FlatRecord& record, void* object, pugi::xml_node node);
  void ReadItems(const FieldType& type, const FlatRecord* record, std::string_view itemName, void* list,
                 pugi::xml_node node, bool strict);

 private:
  void ReadAttributes(const FlatRecord& record, void* object, pugi::xml_node node);
  void ReadHolder(const FieldType& type, const FlatRecord* record, std::string_view itemName, void* holder,
                  pugi::xml_node node, bool strict);
  void ReadTuple(const FieldType& type, void* value, pugi::xml_node node, bool strict);
  // False when the text doesn't fit and that is allowed.
  bool ReadValue(const FieldType& type, void* value, std::string_view text, pugi::xml_node node, std::string_view name,
                 bool strict);

  const XmlDocument& document_;
  bool strict_;
  int depth_ = 0;
  std::string scratch_;
};

}  // namespace engine
