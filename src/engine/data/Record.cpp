/*
 * Answers questions about the tables that describe record classes: which fields an object has once
 * those of its bases are counted, how XML names them, and which class derives from which.
 * Registration collects classes in a list, which FindDerived searches by name or C++ type, with
 * IsA confirming the relation. Flat builds the flattened view of a record on first request and
 * keeps it, so later calls just look it up under a shared lock. RecordClass::Find goes through
 * that view, while Cast and IsA walk the tables themselves, base by base.
 */
#include "engine/data/Record.h"

#include <map>
#include <mutex>
#include <shared_mutex>

#include "engine/data/FlatRecord.h"

namespace engine {
namespace {

// Classes register before main begins and are only read afterwards.
std::vector<const RecordClass*>& Registered() {
  // Made at the first call, so a registration that runs during static initialization finds the
  // list ready whichever source file starts first.
  static std::vector<const RecordClass*> classes;
  return classes;
}

// Bytes from 0x80 up pass, which leaves letters of other scripts in UTF-8 as they are. A digit,
// "-" or "." passes except in first place.
bool IsNameLetter(char c, bool first) {
  const auto byte = static_cast<unsigned char>(c);
  if (byte >= 0x80 || c == '_' || (byte | 32) - 'a' < 26u) return true;
  return !first && ((byte >= '0' && byte <= '9') || c == '-' || c == '.');
}

std::string ItemName(const Field& field) {
  // A list without a wrapper names its items by its own name.
  if (field.form == Field::Form::Flat) return EncodeXmlName(field.xmlName);
  return field.itemName.empty() ? XmlItemName(*field.type) : EncodeXmlName(field.itemName);
}

class Flattener {
 public:
  const FlatRecord& Get(const RecordClass& record) {
    {
      // Two threads may both miss here. The second to get the exclusive lock then finds the entry
      // already made, as Make looks again.
      std::shared_lock lock(mutex_);
      if (auto found = records_.find(&record); found != records_.end()) return found->second;
    }
    std::unique_lock lock(mutex_);
    return Make(record);
  }

 private:
  const FlatRecord& Make(const RecordClass& record) {
    // Runs under the exclusive lock. The entry goes into the map before its fields are added: a
    // record that holds itself, directly or through others, then meets its own entry instead of
    // recursing without end. Map nodes don't move, so references and pointers to entries stay
    // valid as more are added.
    auto [found, isNew] = records_.try_emplace(&record);
    if (isNew) {
      found->second.record = &record;
      AddFields(found->second, record, 0);
    }
    return found->second;
  }

  void AddFields(FlatRecord& flat, const RecordClass& record, uint32_t offset) {
    for (const Field* field = record.fields; field->type; ++field) {
      if (field->type->kind == FieldKind::Base) {
        // Any aligned address does: bases of records are never virtual.
        char* const self = reinterpret_cast<char*>(0x10000);
        // The distance the address moves is where the base lies in the object. If toBase gives
        // 0x10010, the base starts at 16, and a field at offset 4 within it gets offset 20 in the
        // flat record.
        void* const base = field->type->Ops<BaseOps>().toBase(self);
        AddFields(flat, *field->type->record, offset + static_cast<uint32_t>(static_cast<char*>(base) - self));
        continue;
      }
      const RecordClass* held = HeldRecord(*field->type);
      flat.fields.push_back({field, field->type, offset + field->offset, EncodeXmlName(field->xmlName),
                             ItemName(*field), held ? &Make(*held) : nullptr});
    }
  }

  std::shared_mutex mutex_;
  std::map<const RecordClass*, FlatRecord> records_;
};

}  // namespace

void RecordRegistration::Add(const RecordClass& record) {
  Registered().push_back(&record);
}

const FlatRecord& Flat(const RecordClass& record) {
  // Never destroyed: records are still written while static objects are destroyed.
  static Flattener& flattener = *new Flattener;
  return flattener.Get(record);
}

const FlatField* FlatRecord::Find(std::string_view name) const {
  for (const FlatField& field : fields)
    if (field.field->name == name) return &field;
  return nullptr;
}

const RecordClass* HeldRecord(const FieldType& type) {
  const FieldType* held = &type;
  while (held->kind == FieldKind::Holder || held->kind == FieldKind::List) held = held->element;
  return held->kind == FieldKind::Record ? held->record : nullptr;
}

// "3d" becomes "_x0033_d" and "a b" becomes "a_x0020_b".
std::string EncodeXmlName(std::string_view name) {
  std::string encoded;
  for (const char c : name) {
    if (IsNameLetter(c, encoded.empty()))
      encoded += c;
    else
      encoded += fmt::format("_x{:04X}_", static_cast<unsigned char>(c));
  }
  return encoded;
}

std::string XmlItemName(const FieldType& type) {
  const FieldType* item = &type;
  while (item->kind == FieldKind::Holder || item->kind == FieldKind::List) item = item->element;
  return EncodeXmlName(item->record ? item->record->name : item->name);
}

std::string XmlRootName(const FieldType& type) {
  std::string name = XmlItemName(type);
  if (type.kind != FieldKind::List) return name;
  // An item named "int" gives "ArrayOfInt".
  name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
  return "ArrayOf" + name;
}

const Field* RecordClass::Find(std::string_view fieldName) const {
  // Fields of bases are found too. The offset in the returned Field counts from the class that
  // declares it; the one from the start of the whole object is in the FlatField.
  const FlatField* found = Flat(*this).Find(fieldName);
  return found ? found->field : nullptr;
}

// Searches the bases depth first and adjusts the pointer at every step, since a base needn't start
// where the object does. Null when the class doesn't derive from the one asked for.
void* RecordClass::Cast(void* object, const RecordClass& base) const {
  if (this == &base) return object;
  for (const Field* field = fields; field->type; ++field)
    if (field->type->kind == FieldKind::Base)
      if (void* found = field->type->record->Cast(field->type->Ops<BaseOps>().toBase(object), base)) return found;
  return nullptr;
}

bool RecordClass::IsA(const RecordClass& base) const {
  if (this == &base) return true;
  for (const Field* field = fields; field->type; ++field)
    if (field->type->kind == FieldKind::Base && field->type->record->IsA(base)) return true;
  return false;
}

bool RecordClass::IsA(std::string_view baseName) const {
  if (name == baseName) return true;
  for (const Field* field = fields; field->type; ++field)
    if (field->type->kind == FieldKind::Base && field->type->record->IsA(baseName)) return true;
  return false;
}

const RecordClass* RecordClass::FindDerived(std::string_view className) const {
  // The class itself is found even if it isn't registered; a registered class of that name counts
  // only if it derives from this one.
  if (className == name) return this;
  for (const RecordClass* known : Registered())
    if (known->name == className && known->IsA(*this)) return known;
  return nullptr;
}

const RecordClass* RecordClass::FindDerived(const std::type_info& derived) const {
  if (derived == *type) return this;
  for (const RecordClass* known : Registered())
    if (*known->type == derived && known->IsA(*this)) return known;
  return nullptr;
}

}  // namespace engine
