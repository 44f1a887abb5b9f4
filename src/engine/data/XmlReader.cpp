/*
 * Turns XML text into C++ values by walking a pugixml tree alongside tables that describe the
 * types. ReadXmlValue parses the text, checks the root's name and calls Read, which picks a method
 * by the kind of type; records, holders, lists and tuples lead back to it or down to ReadValue,
 * where a text becomes a value. The reader's methods share a depth counter and one scratch string,
 * so a view from TextOf has to be used before the next call that may fill the scratch. A value
 * that doesn't fit ends in an exception or in a warning, depending on the strictness passed down.
 */
#include "engine/data/XmlReader.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "engine/data/Values.h"

namespace engine {
namespace {

// FieldFinder::Matches rules these kinds out with a single ">= Reference", so a kind placed after
// Reference in the enumeration can't be read from a file either.
static_assert(FieldKind::Reference < FieldKind::Event &&
              FieldKind::Event < FieldKind::Base);  // those that files can't hold

// ReadRecord does the counting, since nested elements take one round of calls per level.
constexpr int kDeepest = 400;  // nested records; more would exhaust the stack

bool Equal(const char* name, std::string_view expected) {
  // A name shorter than the expected one already differs at its final zero, so the index on the
  // right is reached only when it lies within the name.
  return std::strncmp(name, expected.data(), expected.size()) == 0 && name[expected.size()] == 0;
}

std::string_view WithoutPrefix(std::string_view name) {
  // Without a colon find gives npos, and npos + 1 wraps round to 0, which keeps the whole name.
  return name.substr(name.find(':') + 1);
}

// "xsi:type" and "xsi:nil" under whatever prefix the file gives their namespace.
std::string_view InstanceAttribute(pugi::xml_node node, std::string_view name) {
  for (const pugi::xml_attribute attribute : node.attributes()) {
    const std::string_view full = attribute.name();
    // The prefix must have at least one character. For "type", "xsi:type" has 8 characters, more
    // than 5, and its colon at 8 - 4 - 1 = 3. "xmlns:type" is left out because it declares a
    // prefix called "type".
    if (full.size() > name.size() + 1 && full.ends_with(name) && full[full.size() - name.size() - 1] == ':' &&
        !full.starts_with("xmlns:"))
      return attribute.value();
  }
  return {};
}

bool IsText(pugi::xml_node node) {
  return node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata;
}

// An element's text; `scratch` holds it when comments or CDATA sections part it.
std::string_view TextOf(pugi::xml_node node, std::string& scratch) {
  pugi::xml_node first = node.first_child();
  while (first && !IsText(first)) first = first.next_sibling();
  // No text at all and an empty text look the same to the caller.
  if (!first) return {};
  pugi::xml_node next = first.next_sibling();
  while (next && !IsText(next)) next = next.next_sibling();
  // The usual case of a single text needs no copy; the view points into the document itself.
  if (!next) return first.value();
  scratch.clear();
  for (const pugi::xml_node child : node)
    if (IsText(child)) scratch += child.value();
  return scratch;
}

bool LooksLikeUtf8(std::string_view text) {
  // Markup in UTF-16 or UTF-32 has a zero among its first four bytes or begins with the mark ff
  // fe. pugixml converts such texts, so its offsets no longer fit the original bytes.
  return text.substr(0, 4).find('\0') == text.npos && !text.starts_with("\xff");
}

// Finds fields by name, beginning after the last match, as files mostly keep the order of the table.
class FieldFinder {
 public:
  explicit FieldFinder(const FlatRecord& record) : fields_(record.fields) {}

  const FlatField* Find(const char* name, bool attributes) {
    const size_t count = fields_.size();
    // The search starts at the field matched last, not past it, so repeated elements of a flat
    // list match at the first try. With three fields and the last match at 1, the order is 1, 2,
    // 0. After a full round without a match next_ is back where it was.
    for (size_t tried = 0; tried < count; ++tried, next_ = next_ + 1 == count ? 0 : next_ + 1)
      if (Matches(fields_[next_], name, attributes)) return &fields_[next_];
    // An element also matches without its namespace prefix; an attribute does not.
    if (const char* colon = attributes ? nullptr : std::strchr(name, ':')) return Find(colon + 1, attributes);
    return nullptr;
  }

 private:
  static bool Matches(const FlatField& field, const char* name, bool attributes) {
    // Attributes and elements are looked up apart, so one name may serve both. Content has no name
    // to find; ReadRecord deals with it at its end.
    if ((field.field->form == Field::Form::Attribute) != attributes || field.field->form == Field::Form::Content)
      return false;
    if (field.type->kind >= FieldKind::Reference) return false;
    return Equal(name, field.field->form == Field::Form::Flat ? field.itemName : field.xmlName);
  }

  const std::vector<FlatField>& fields_;
  size_t next_ = 0;
};

const FieldType& ListOf(const FieldType& type) {
  return type.kind == FieldKind::Holder ? *type.element : type;
}

}  // namespace

XmlDocument::XmlDocument(std::string_view text, std::string_view source) : text_(text), source_(source) {
  // An element that holds only white space keeps it as its text.
  constexpr unsigned kOptions = pugi::parse_default | pugi::parse_ws_pcdata_single;
  // pugixml copies the text into a buffer of its own; text_ is kept for counting lines.
  const pugi::xml_parse_result result = document_.load_buffer(text.data(), text.size(), kOptions);
  if (result && Root()) return;
  const std::string name = source_.empty() ? "XML" : source_;
  if (text.empty() || result.status == pugi::status_no_document_element) throw DataError(name + ": holds no XML");
  throw DataError(name, LineAt(result.offset), result.description());
}

int XmlDocument::LineAt(ptrdiff_t offset) const {
  // A line of 0 stands for an unknown one, as when pugixml gives a negative offset.
  if (offset < 0 || !LooksLikeUtf8(text_)) return 0;
  const auto end = text_.begin() + std::min<ptrdiff_t>(offset, std::ssize(text_));
  return 1 + static_cast<int>(std::count(text_.begin(), end, '\n'));
}

int XmlDocument::Line(pugi::xml_node node) const {
  return LineAt(node.offset_debug());
}

std::string XmlDocument::Place(pugi::xml_node node) const {
  return fmt::format("{}:{}", source_.empty() ? "XML" : source_, Line(node));
}

void XmlDocument::Fail(pugi::xml_node node, std::string_view what) const {
  throw DataError(source_.empty() ? "XML" : source_, Line(node), what);
}

void XmlReader::ReadRecord(const FlatRecord& record, void* object, pugi::xml_node node) {
  // Nested records come through here whatever holds them, so this one counter bounds the
  // recursion. It goes down again at the end of the method.
  if (++depth_ > kDeepest) document_.Fail(node, "too many elements within each other");
  if (node.first_attribute()) ReadAttributes(record, object, node);
  FieldFinder finder(record);
  bool hasContent = false;
  for (pugi::xml_node child = node.first_child(); child; child = child.next_sibling()) {
    if (!IsElement(child)) {
      // Text is only noted here and read after the children, in one go, because comments or
      // elements may part it.
      hasContent |= IsText(child);
      continue;
    }
    const FlatField* field = finder.Find(child.name(), false);
    if (!field) continue;
    // A field can loosen the reader's strictness but not tighten it.
    const bool strict = strict_ && !field->field->lenient;
    void* const value = field->At(object);
    if (field->field->form == Field::Form::Flat)
      ReadItems(*field->type, field->record, {}, value, child, strict);
    else
      Read(*field->type, field->record, field->itemName, value, child, strict);
  }
  if (hasContent)
    for (const FlatField& field : record.fields)
      if (field.field->form == Field::Form::Content)
        ReadValue(*field.type, field.At(object), TextOf(node, scratch_), node, node.name(),
                  strict_ && !field.field->lenient);
  --depth_;
}

void XmlReader::ReadAttributes(const FlatRecord& record, void* object, pugi::xml_node node) {
  FieldFinder finder(record);
  for (const pugi::xml_attribute attribute : node.attributes())
    if (const FlatField* field = finder.Find(attribute.name(), true)) {
      const FieldType* type = field->type;
      void* const value = field->At(object);
      const bool strict = strict_ && !field->field->lenient;
      if (type->kind != FieldKind::Holder) {
        ReadValue(*type, value, attribute.value(), node, attribute.name(), strict);
        continue;
      }
      const HolderOps& ops = type->Ops<HolderOps>();
      // An empty attribute clears a held number, while a held text becomes an empty text that is
      // present.
      const bool isNone = !*attribute.value() && type->element->kind != FieldKind::Text;  // as a holder without one
      // The value is made first and read in place. If it doesn't fit and that is allowed, the
      // holder is cleared, so it doesn't keep a value the file never gave.
      if (isNone || !ReadValue(*type->element, ops.make(value), attribute.value(), node, attribute.name(), strict))
        ops.clear(value);
    }
}

void XmlReader::Read(const FieldType& type, const FlatRecord* record, std::string_view itemName, void* value,
                     pugi::xml_node node, bool strict) {
  switch (type.kind) {
    case FieldKind::Record:
      // `strict` isn't passed on: inside the record, strictness starts again from strict_ and each
      // field's own flag.
      ReadRecord(*record, value, node);
      break;
    case FieldKind::Holder:
      ReadHolder(type, record, itemName, value, node, strict);
      break;
    case FieldKind::List:
      // Child elements with another name than the items' are skipped, like unknown fields.
      for (const pugi::xml_node item : node)
        if (IsElement(item) && WithoutPrefix(item.name()) == itemName)
          ReadItems(type, record, itemName, value, item, strict);
      break;
    case FieldKind::Tuple:
      ReadTuple(type, value, node, strict);
      break;
    default:
      ReadValue(type, value, TextOf(node, scratch_), node, node.name(), strict);
      break;
  }
}

// One more item of a list, from its own element.
void XmlReader::ReadItems(const FieldType& type, const FlatRecord* record, std::string_view itemName, void* list,
                          pugi::xml_node node, bool strict) {
  if (type.kind == FieldKind::Holder) {
    // A flat list has no element of its own, so its holder is filled at the first item. Later
    // items must find that same list through get, as they arrive in separate calls.
    const HolderOps& ops = type.Ops<HolderOps>();
    void* held = ops.get(list);
    list = held ? held : ops.make(list);
  }
  const FieldType& listType = ListOf(type);
  assert(listType.kind == FieldKind::List && "only a list can be flat");
  // The item is in the list before it is read, and it stays there with its initial value when its
  // text doesn't fit and that is allowed.
  Read(*listType.element, record, itemName, listType.Ops<ListOps>().append(list), node, strict);
}

void XmlReader::ReadHolder(const FieldType& type, const FlatRecord* record, std::string_view itemName, void* holder,
                           pugi::xml_node node, bool strict) {
  const HolderOps& ops = type.Ops<HolderOps>();
  const std::string_view nil = node.first_attribute() ? InstanceAttribute(node, "nil") : std::string_view();
  // Nil wins over everything else in the element, so its type and children aren't looked at.
  if (nil == "true" || nil == "1") return ops.clear(holder);
  if (ops.adopt && record) {
    const std::string_view typeName =
        node.first_attribute() ? WithoutPrefix(InstanceAttribute(node, "type")) : std::string_view();
    // The declared class's own name needs no lookup and goes the ordinary way below.
    if (!typeName.empty() && typeName != record->record->name) {
      const RecordClass* derived = record->record->FindDerived(typeName);
      // A class may be known and still have no way to be created; it is refused like an unknown
      // name.
      if (!derived || !derived->create)
        document_.Fail(node, fmt::format("\"{}\" is no kind of {}", typeName, record->record->name));
      void* const object = derived->create();
      // The holder gets the object before it is read, so an exception from a bad value further in
      // doesn't leave it without an owner. The cast gives the pointer as the declared class, while
      // reading goes on with the derived one.
      ops.adopt(holder, derived->Cast(object, *record->record));
      return Read({.kind = FieldKind::Record, .record = derived}, &Flat(*derived), {}, object, node, strict);
    }
  }
  void* const value = ops.make(holder);
  // Here make had nothing to create, so the element would have had to name a class by its type
  // attribute.
  if (!value)
    document_.Fail(node, fmt::format("<{}> doesn't say which kind of {} it is", node.name(), record->record->name));
  Read(*type.element, record, itemName, value, node, strict);
}

// An element for each number, as <x>1</x><y>2</y>, or all in one text.
void XmlReader::ReadTuple(const FieldType& type, void* value, pugi::xml_node node, bool strict) {
  const TupleInfo& tuple = type.Ops<TupleInfo>();
  bool hasParts = false;
  for (const pugi::xml_node child : node) {
    if (!IsElement(child)) continue;
    hasParts = true;
    const std::string_view name = WithoutPrefix(child.name());
    // The length is checked because find would also accept "xy" in "xyz". There "y" gives 1, the
    // second number in memory.
    const size_t part = name.size() == 1 ? tuple.parts.find(name) : tuple.parts.npos;
    // Unknown parts are skipped, and parts that are absent keep the numbers they had.
    if (part == tuple.parts.npos) continue;
    if (tuple.whole)
      ReadValue(detail::kFieldType<int32_t>, static_cast<int32_t*>(value) + part, TextOf(child, scratch_), child, name,
                strict);
    else
      ReadValue(detail::kFieldType<float>, static_cast<float*>(value) + part, TextOf(child, scratch_), child, name,
                strict);
  }
  // `hasParts` is set by any child element, known or not, so the text counts only in an element
  // without children.
  if (!hasParts) ReadValue(type, value, TextOf(node, scratch_), node, node.name(), strict);
}

bool XmlReader::ReadValue(const FieldType& type, void* value, std::string_view text, pugi::xml_node node,
                          std::string_view name, bool strict) {
  // ReadText leaves the value as it was on failure, which is what makes the lenient way keep the
  // default.
  if (ReadText(type, value, text)) return true;
  // Cut to 60 bytes, so a long text doesn't flood the message.
  const std::string_view shown = text.substr(0, 60);
  const std::string what = fmt::format("\"{}\" in \"{}\" is not {}", shown, name, Describe(type));
  if (strict) document_.Fail(node, what);
  Log::Warning("{}: {}", document_.Place(node), what);
  return false;
}

void detail::ReadXmlValue(const FieldType& type, void* value, std::string_view text, const XmlRead& how) {
  const XmlDocument document(text, how.source);
  const RecordClass* held = HeldRecord(type);
  // The table is looked up once here and handed down, through lists and holders, to where the
  // record is read.
  const FlatRecord* record = held ? &Flat(*held) : nullptr;
  const std::string itemName = how.items.empty() ? XmlItemName(type) : EncodeXmlName(how.items);
  const std::string rootName = how.root.empty() ? XmlRootName(type) : EncodeXmlName(how.root);
  const pugi::xml_node root = document.Root();
  // The file's prefix doesn't count, so "a:Models" passes for "Models".
  if (WithoutPrefix(root.name()) != rootName)
    document.Fail(root, fmt::format("the root is <{}>, not <{}>", root.name(), rootName));
  XmlReader(document, how.strict).Read(type, record, itemName, value, root, how.strict);
}

}  // namespace engine
