// For this folder and engine/scene: a record's fields together with those of its bases.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

namespace engine {

struct FlatRecord;

struct FlatField {
  const Field* field;
  const FieldType* type;
  uint32_t offset;  // from the start of the record itself
  std::string xmlName;
  std::string itemName;
  const FlatRecord* record;  // of the records that the field holds, directly or in lists; none for others

  void* At(void* object) const { return static_cast<char*>(object) + offset; }
  const void* At(const void* object) const { return static_cast<const char*>(object) + offset; }
};

struct FlatRecord {
  const RecordClass* record;
  std::vector<FlatField> fields;  // the first base's first

  const FlatField* Find(std::string_view name) const;  // by Field::name
};

// Made on first use and kept. Any thread.
const FlatRecord& Flat(const RecordClass& record);

// The record class that a type holds, through lists and holders; none for others.
const RecordClass* HeldRecord(const FieldType& type);

// "Point Cloud" as "Point_x0020_Cloud".
std::string EncodeXmlName(std::string_view name);

// The default names of a document's root element and of a list's items.
std::string XmlRootName(const FieldType& type);  // "CADFile", "ArrayOfCADFile"
std::string XmlItemName(const FieldType& type);

}  // namespace engine
