/*
 * Turns records into XML, guided by tables that name the element, the fields and their order.
 * Listing and Document each make a root and let Write fill it, and Saved gives the text. Write
 * calls itself for fields that hold lists of records, which have tables of their own. What a
 * record holds beyond its table's fields isn't written.
 */
#include "Record.h"

#include <pugixml.hpp>

namespace platform {
namespace {

using enum Form;

const RecordType kRecommendation{"RendererRecommendation", kAttributes, {{"Name"}, {"Value"}}};
// A field with a table of its own and a wrapping element, shared by several types below. It must
// be defined before them, since they take its value while they are initialised.
const Field kRecommendations{"RendererRecommendations", &kRecommendation, "ArrayOfRendererRecommendation"};

const RecordType kContentCounts{"ContentCounts",
                                kElements,
                                {{"Model"},
                                 {"Experience"},
                                 {"Guide"},
                                 {"NonProc"},
                                 {"ScanData"},
                                 {"Viewer360"},
                                 {"QrCodeImageTarget"},
                                 {"Subfolder"}}};

// ContentCounts has a table but no wrapping element, so its records go straight into the folder's
// element. kFolder and kFolderName share these fields under different element names.
const std::vector<Field> kFolderFields{{"Id"},   {"Name"},     {"Description"},
                                       {"Type"}, {"ParentId"}, {"ContentCounts", &kContentCounts}};

// A saved state of a filled-in checklist.
const RecordType kChecklistVersion{"Comments", kAttributes, {{"Id"}, {"Name"}, {"CreatedDate"}, {"Type"}, {"Size"}}};

// Fields come out in the table's order, whatever the order in the record. A missing value is left
// out, while one that is present but empty still gives an attribute or element.
void Write(pugi::xml_node element, const RecordType& type, const Record& record) {
  for (const Field& field : type.fields) {
    if (field.type == nullptr) {
      const auto value = record.values.find(field.name);
      if (value == record.values.end()) continue;
      // The form concerns plain values alone; lists become child elements in both forms.
      if (type.form == kAttributes) {
        element.append_attribute(field.name) = value->second.c_str();
      } else {
        element.append_child(field.name).text() = value->second.c_str();
      }
      continue;
    }
    // The record's list is found by the field's name, but the document shows field.list. In a
    // kModel the list "Experiences" becomes one ArrayOfExperience with an Experience for each
    // record.
    const std::vector<Record>& records = record.List(field.name);
    // An empty list leaves out its wrapping element as well.
    if (records.empty()) continue;
    pugi::xml_node list = field.list == nullptr ? element : element.append_child(field.list);
    for (const Record& item : records) Write(list.append_child(field.type->element), *field.type, item);
  }
}

// The declaration must be the document's first node, so it's appended before the root. The name is
// copied because a string_view needn't end in a null character, which pugixml expects.
pugi::xml_node AppendRoot(pugi::xml_document& document, std::string_view name) {
  pugi::xml_node declaration = document.append_child(pugi::node_declaration);
  declaration.append_attribute("version") = "1.0";
  declaration.append_attribute("encoding") = "utf-8";
  return document.append_child(std::string(name).c_str());
}

// pugixml may hand over the text in several pieces, so write appends.
std::string Saved(const pugi::xml_document& document) {
  struct Writer final : pugi::xml_writer {
    void write(const void* data, size_t size) override { text.append(static_cast<const char*>(data), size); }
    std::string text;
  } writer;
  // format_raw adds no indentation or line breaks between the elements.
  document.save(writer, "", pugi::format_raw, pugi::encoding_utf8);
  // The text is a member of a local object, so without the move it would be copied.
  return std::move(writer.text);
}

}  // namespace

// Written inside a kModel. Its values are attributes although the model's own are elements,
// because each table sets its own form.
const RecordType kExperience{"Experience",
                             kAttributes,
                             {{"Id"},
                              {"Name"},
                              {"FileSize"},
                              {"ModifiedDate"},
                              {"Description"},
                              {"Type"},
                              {"File"},
                              {"FolderId"},
                              kRecommendations}};

// The same element name as kExperience, but with values as child elements and four more fields for
// the model that it belongs to.
const RecordType kListedExperience{"Experience",
                                   kElements,
                                   {{"Id"},
                                    {"Name"},
                                    {"FileSize"},
                                    {"ModifiedDate"},
                                    {"Description"},
                                    {"Type"},
                                    {"File"},
                                    {"ModelId"},
                                    {"ModelName"},
                                    {"ModelFolder"},
                                    {"ModelFolderId"},
                                    kRecommendations}};

const RecordType kOutput{
    "Outputs", kAttributes, {{"Id"}, {"Name"}, {"FileSize"}, {"ModifiedDate"}, {"Type"}, {"Size"}}};

// Three of its fields hold lists, each with a wrapping element; the others are plain values.
const RecordType kModel{"CADFile",
                        kElements,
                        {{"Id"},
                         {"Name"},
                         {"Image"},
                         {"FileSize"},
                         {"GuideId"},
                         {"CintooId"},
                         {"ModifiedDate"},
                         {"Experiences", &kExperience, "ArrayOfExperience"},
                         kRecommendations,
                         {"Outputs", &kOutput, "ArrayOfOutput"},
                         {"Folder"},
                         {"FolderId"},
                         {"ArrBlobSasUrl"}}};

const RecordType kGuide{"Guide",
                        kElements,
                        {{"Id"},
                         {"Name"},
                         {"Description"},
                         {"FileSize"},
                         {"ModifiedDate"},
                         {"Folder"},
                         {"FolderId"},
                         {"Permission"},
                         {"ProductionLayoutModelId"},
                         {"ProductionLayoutId"},
                         {"ProductionLayoutName"},
                         {"ProductionLayoutDesc"}}};

// The underscore is needed, as an XML name can't begin with a digit.
const RecordType kPanorama{
    "_360ViewerFiles", kElements, {{"Id"}, {"Name"}, {"FileSize"}, {"Folder"}, {"FolderId"}, {"ModifiedDate"}}};

const RecordType kFile{
    "NonProcFile", kElements, {{"Id"}, {"Name"}, {"FileSize"}, {"Type"}, {"Folder"}, {"ModifiedDate"}}};

const RecordType kFolder{"Folder", kElements, kFolderFields};
const RecordType kFolderName{"FolderName", kElements, kFolderFields};
const RecordType kCategory{"LibraryComponentCategory", kElements, {{"Name"}, {"ContentCounts", &kContentCounts}}};

// The same two fields as kRecommendation, but as child elements instead of attributes.
const RecordType kPreference{"Preference", kElements, {{"Name"}, {"Value"}}};
const RecordType kSoftware{"Software", kElements, {{"Name"}, {"Description"}, {"BuildDate"}, {"Version"}}};
const RecordType kOidcProvider{
    "OidcProvider",
    kElements,
    {{"Name"}, {"Description"}, {"DiscoveryEndpoint"}, {"ClientId"}, {"Scope"}, {"Resource"}}};
// The stored user also holds the hashes of the password and the token. Leaving these out here is
// what keeps them out of the document.
const RecordType kUserProfile{"UserProfile", kElements, {{"Id"}, {"Email"}}};
const RecordType kAvatarInfo{"AvatarInfo", kElements, {{"Avatar"}, {"Colour"}}};

// The lower-case names are the record's own keys, such as the "isRunning" that Platform sets to
// "True" or "False". The lookup is exact, so a changed letter here would drop the value without an
// error.
const RecordType kSession{"SessionData",
                          kAttributes,
                          {{"name"},
                           {"creator"},
                           {"port"},
                           {"startTime"},
                           {"lastCreator"},
                           {"lastStartTime"},
                           {"lastEndTime"},
                           {"arrayOfInvitee"},
                           {"isRunning"},
                           {"commentCount"},
                           {"canDownloadComments"},
                           {"savedModelName"},
                           {"savedModelId"},
                           {"savedExperienceName"},
                           {"savedExperienceData"}}};

// Values that a comment lacks, such as a position, are left out without an empty element.
const RecordType kComment{"SessionComment",
                          kElements,
                          {{"Id"},
                           {"Author"},
                           {"AuthorEmail"},
                           {"SessionName"},
                           {"ModelId"},
                           {"Type"},
                           {"Text"},
                           {"CreatedDate"},
                           {"FileSize"},
                           {"UserPosition"},
                           {"UserRotation"},
                           {"ModelPosition"},
                           {"DisplayOffset"},
                           {"ComponentInstanceId"},
                           {"ExperienceName"},
                           {"ExperienceData"},
                           {"PlacementType"}}};

const RecordType kTemplate{
    "TemplateFile",
    kElements,
    {{"Id"}, {"Name"}, {"Description"}, {"FileSize"}, {"Type"}, {"ModifiedDate"}, {"AuthorName"}, {"AuthorUserId"}}};

// The saved versions are a list within ArrayOfComments, each a Comments element with its values as
// attributes.
const RecordType kTemplateInstance{"TemplateInstance",
                                   kElements,
                                   {{"Id"},
                                    {"Name"},
                                    {"Type"},
                                    {"ModifiedDate"},
                                    {"TemplateName"},
                                    {"TemplateId"},
                                    {"Comments", &kChecklistVersion, "ArrayOfComments"}}};

// A missing field reads as an empty string, so callers need no check but can't tell it from a
// field that is empty. The reference to a found value lasts only as long as the record keeps it.
const std::string& Record::operator[](std::string_view field) const {
  static const std::string kNone;
  const auto found = values.find(field);
  return found == values.end() ? kNone : found->second;
}

// As with the plain values, a missing list reads as an empty one, which Write then skips.
const std::vector<Record>& Record::List(std::string_view field) const {
  static const std::vector<Record> kNone;
  const auto found = lists.find(field);
  return found == lists.end() ? kNone : found->second;
}

// The total is passed apart from the records, so it can be larger than the number listed. Without
// records the result is still a valid document with an empty root.
std::string Listing(std::string_view root, const RecordType& type, const Records& records,
                    std::optional<size_t> total) {
  pugi::xml_document document;
  pugi::xml_node list = AppendRoot(document, root);
  if (total) list.append_attribute("total") = *total;
  for (const RecordPtr& record : records) Write(list.append_child(type.element), type, *record);
  return Saved(document);
}

// The root is the record's own element, with no list around it as in Listing.
std::string Document(const RecordType& type, const Record& record) {
  pugi::xml_document document;
  Write(AppendRoot(document, type.element), type, record);
  return Saved(document);
}

}  // namespace platform
