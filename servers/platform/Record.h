#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// One item of the platform's data, as it stands in the data files: texts by field name, and lists of further records.
struct Record {
  std::map<std::string, std::string, std::less<>> values;
  std::map<std::string, std::vector<Record>, std::less<>> lists;

  // Empty when the field is not there.
  const std::string& operator[](std::string_view field) const;
  const std::vector<Record>& List(std::string_view field) const;
  void Set(std::string_view field, std::string value) { values.insert_or_assign(std::string(field), std::move(value)); }
  // For fields that a form may leave out.
  void SetIfGiven(std::string_view field, std::string value) {
    if (!value.empty()) Set(field, std::move(value));
  }
};

using RecordPtr = std::shared_ptr<const Record>;
using Records = std::vector<RecordPtr>;

struct RecordType;

struct Field {
  const char* name;
  const RecordType* type = nullptr;  // of the records below, for a field that is not a text
  const char* list = nullptr;        // the element around the records of a list; none for a single record
};

enum class Form { kElements, kAttributes };

// How the platform writes one kind of record as XML.
struct RecordType {
  const char* element;
  Form form;
  std::vector<Field> fields;  // in their order; fields without a value are left out
};

extern const RecordType kModel, kExperience, kListedExperience, kOutput, kGuide, kPanorama, kFile;
extern const RecordType kFolder, kFolderName, kCategory;
extern const RecordType kPreference, kSoftware, kOidcProvider, kUserProfile, kAvatarInfo;
extern const RecordType kSession, kComment, kTemplate, kTemplateInstance;

// A whole XML document. A page of a longer listing gives the total count at its root.
std::string Listing(std::string_view root, const RecordType& type, const Records& records,
                    std::optional<size_t> total = {});
std::string Document(const RecordType& type, const Record& record);

}  // namespace platform
