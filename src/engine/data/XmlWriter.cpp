/*
 * Turns C++ values into XML text by walking their field tables. XmlWriter chooses what to write
 * for each kind of type and calls itself for nested values, while XmlOutput takes care of tags,
 * indentation and escaping. Open leaves the start tag unfinished, so an element's attributes must
 * come before its text and children. The text gathers in one string that goes to the sink, if
 * there is one, when an element opens and enough has piled up; WriteXmlValue returns what remains.
 */
#include "engine/data/FlatRecord.h"
#include "engine/data/Text.h"
#include "engine/data/Values.h"
#include "engine/data/Xml.h"

namespace engine {
namespace {

// Begins with a space, so that it can follow a tag name or another attribute directly.
constexpr std::string_view kInstanceNamespace = " xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\"";
constexpr std::string_view kSchemaNamespace = " xmlns:xsd=\"http://www.w3.org/2001/XMLSchema\"";
// A threshold, not a fixed size: it is looked at when an element opens, so one long text can make
// a piece larger.
constexpr size_t kPiece = 256 << 10;
constexpr std::string_view kReplacement = "\xef\xbf\xbd";  // for what XML cannot hold

// The length of the character that starts there; 0 when it is no UTF-8 or not allowed in XML.
size_t WideLength(std::string_view text, size_t at) {
  const auto lead = static_cast<uint8_t>(text[at]);
  // Continuation bytes, 0x80 to 0xbf, can't start a character. 0xc0 and 0xc1 could only begin
  // forms that are longer than needed, and from 0xf5 on the values pass 0x10ffff.
  const size_t length = lead >= 0xf0 && lead < 0xf5   ? 4
                        : lead >= 0xe0 && lead < 0xf0 ? 3
                        : lead >= 0xc2 && lead < 0xe0 ? 2
                                                      : 0;
  if (!length || at + length > text.size()) return 0;
  // Keeps the lead's payload: five bits for length 2, four for 3, three for 4. For e2 82 ac that
  // is 2, then 0x82, then 0x20ac.
  uint32_t letter = lead & (0xff >> (length + 1));
  for (size_t i = 1; i < length; ++i) {
    if ((text[at + i] & 0xc0) != 0x80) return 0;
    letter = letter << 6 | (text[at + i] & 0x3f);
  }
  // Two bytes need no such check, because a lead of 0xc2 already means at least 0x80. The bytes e0
  // 80 80 would give 0 and are refused.
  const bool tooLong = length > 2 && letter < (length == 3 ? 0x800u : 0x10000u);
  // Surrogates, the two noncharacters and what lies beyond Unicode's end are not allowed in XML,
  // however well their bytes are formed.
  const bool refused =
      (letter >= 0xd800 && letter < 0xe000) || letter == 0xfffe || letter == 0xffff || letter > 0x10ffff;
  return tooLong || refused ? 0 : length;
}

// Elements with attributes, texts and each other, indented by two.
class XmlOutput {
 public:
  XmlOutput(const XmlWrite& how, const TextSink& take) : how_(how), take_(take) {
    if (how.byteOrderMark) out_ += "\xef\xbb\xbf";
    if (how.declaration) out_ += "<?xml version=\"1.0\" encoding=\"utf-8\"?>";
  }

  void Open(std::string_view name) {
    // The parent's tag was kept open for attributes; a child ends that.
    if (inTag_) out_ += '>';
    // The buffer ends between two tags here, so the sink gets no half-written one. Without a sink
    // everything stays for Take.
    if (take_ && out_.size() >= kPiece) {
      take_(out_);
      out_.clear();
    }
    // Without a declaration the root comes first, and a line end before it would leave an empty
    // line on top.
    if (how_.declaration || depth_ > 0) NewLine(depth_);
    out_ += '<';
    out_ += name;
    // The depth rises after the indentation, so from here to Close it is that of the element's
    // children.
    if (depth_++ == 0 && how_.namespaces) (out_ += kInstanceNamespace) += kSchemaNamespace;
    inTag_ = true;
    hasText_ = false;
  }

  // `attribute` of the schema's own, as "type".
  void InstanceAttribute(std::string_view attribute, std::string_view value) {
    ((out_ += " xsi:") += attribute) += "=\"";
    Escape(value, true);
    out_ += '"';
    // When the root doesn't declare the prefix, the element that uses it must do so itself. XML
    // lets the declaration follow the attribute.
    if (!how_.namespaces) out_ += kInstanceNamespace;
  }

  void Attribute(std::string_view name, std::string_view value) {
    if (how_.attributeLines)
      NewLine(depth_);
    else
      out_ += ' ';
    (out_ += name) += "=\"";
    Escape(value, true);
    out_ += '"';
  }

  void Text(std::string_view text) {
    // The tag stays unfinished, and an element whose text is empty can still end as "<a />".
    if (text.empty()) return;
    if (std::exchange(inTag_, false)) out_ += '>';
    Escape(text, false);
    hasText_ = true;
  }

  void Close(std::string_view name) {
    --depth_;
    if (std::exchange(inTag_, false)) {
      out_ += " />";
    } else {
      // After children the end tag gets its own line. After text it follows directly, since added
      // white space would become part of the value.
      if (!hasText_) NewLine(depth_);
      ((out_ += "</") += name) += '>';
    }
    // This flag belongs to the parent from now on, whose latest content is a child and not text.
    hasText_ = false;
  }

  std::string Take() { return std::move(out_); }

 private:
  void NewLine(int depth) { (out_ += '\n').append(static_cast<size_t>(depth) * 2, ' '); }

  void Escape(std::string_view text, bool inAttribute) {
    size_t plain = 0;  // start of what is copied as it stands
    for (size_t i = 0; i < text.size();) {
      const char c = text[i];
      const size_t length = c & 0x80 ? WideLength(text, i) : 1;
      // "\\r" is escaped everywhere because parsers turn a bare one into "\\n". In attributes they
      // turn line ends and tabs into spaces, so these are escaped there too.
      std::string_view instead;
      if (length == 0)
        instead = kReplacement;
      else if (c == '&')
        instead = "&amp;";
      else if (c == '<')
        instead = "&lt;";
      else if (c == '>')
        instead = "&gt;";
      else if (c == '"' && inAttribute)
        instead = "&quot;";
      else if (c == '\r')
        instead = "&#xD;";
      else if (c == '\n' && inAttribute)
        instead = "&#xA;";
      else if (c == '\t' && inAttribute)
        instead = "&#x9;";
      else if (static_cast<uint8_t>(c) < 32 && c != '\n' && c != '\t')
        instead = kReplacement;
      if (!instead.empty()) {
        // For "a<b" this adds "a" and "&lt;" at index 1 and moves `plain` to 2; the "b" follows
        // after the loop.
        out_.append(text, plain, i - plain) += instead;
        plain = i + std::max<size_t>(length, 1);
      }
      // A bad byte has length 0 but must still be stepped over. Decoding resumes at the next byte,
      // so a broken character can leave several replacements.
      i += std::max<size_t>(length, 1);
    }
    out_.append(text, plain);
  }

  // Both are references, so the caller's options and sink must live as long as the output.
  const XmlWrite& how_;
  const TextSink& take_;
  std::string out_;
  int depth_ = 0;
  bool inTag_ = false;    // ">" is still missing
  bool hasText_ = false;  // the open element holds text, so nothing may be added around it
};

class XmlWriter {
 public:
  XmlWriter(const XmlWrite& how, const TextSink& take) : out_(how, take) {}

  void Write(const FieldType& type, const FlatRecord* record, std::string_view itemName, const void* value,
             std::string_view name) {
    // A holder opens its own element, as it may have to add "nil" or "type" while the tag is
    // unfinished.
    if (type.kind == FieldKind::Holder) return WriteHolder(type, record, itemName, value, name);
    out_.Open(name);
    WriteInside(type, record, itemName, value);
    out_.Close(name);
  }

  std::string Take() { return out_.Take(); }

 private:
  void WriteInside(const FieldType& type, const FlatRecord* record, std::string_view itemName, const void* value) {
    switch (type.kind) {
      case FieldKind::Record:
        WriteRecord(*record, value);
        break;
      case FieldKind::List:
        WriteItems(type, record, itemName, value);
        break;
      case FieldKind::Tuple:
        WriteTuple(type.Ops<TupleInfo>(), value);
        break;
      case FieldKind::Text:
        out_.Text(*static_cast<const std::string*>(value));
        break;
      default:
        // The view points into scratch_ and holds until the next call of Text, so it is put out at
        // once.
        out_.Text(Text(type, value));
        break;
    }
  }

  void WriteRecord(const FlatRecord& record, const void* object) {
    using Form = Field::Form;
    // Attributes need a pass of their own, wherever they stand in the table: the first content or
    // child would finish the tag.
    for (const FlatField& field : record.fields)
      if (field.field->form == Form::Attribute && IsWritten(field, object)) WriteAttribute(field, field.At(object));
    for (const FlatField& field : record.fields) {
      if (field.field->form == Form::Attribute || !IsWritten(field, object)) continue;
      const void* value = field.At(object);
      if (field.field->form == Form::Content) {
        out_.Text(Text(*field.type, value));
      } else if (field.field->form == Form::Flat) {
        const bool isHeld = field.type->kind == FieldKind::Holder;
        if (isHeld) value = Held(*field.type, value);
        // Items go directly into the record's element, with none around them. A holder without a
        // list writes nothing.
        if (value) WriteItems(isHeld ? *field.type->element : *field.type, field.record, field.itemName, value);
      } else {
        Write(*field.type, field.record, field.itemName, value, field.xmlName);
      }
    }
  }

  static bool IsWritten(const FlatField& field, const void* object) {
    if (field.type->kind >= FieldKind::Reference) return false;
    const FieldKind kind = field.type->kind;
    const bool omitted = kind == FieldKind::Text || kind == FieldKind::Bytes || kind == FieldKind::Holder;
    const Field::Empty rule = field.field->empty;
    // By type, a number of 0 and an empty list are written, while an empty text, empty bytes and
    // an empty holder are left out.
    if (rule == Field::Empty::Write || (rule == Field::Empty::ByType && !omitted)) return true;
    return !IsEmpty(*field.type, field.At(object));
  }

  void WriteAttribute(const FlatField& field, const void* value) {
    const FieldType* type = field.type;
    if (type->kind == FieldKind::Holder) {
      value = Held(*type, value);
      type = type->element;
    }
    // An empty holder that has to be written becomes an empty attribute, which the reader takes as
    // empty again unless the holder is for a text.
    out_.Attribute(field.xmlName, value ? Text(*type, value) : std::string_view());
  }

  void WriteItems(const FieldType& type, const FlatRecord* record, std::string_view itemName, const void* list) {
    const ListOps& ops = type.Ops<ListOps>();
    const size_t count = ops.count(list);
    // The item name is passed twice: as the name of this element and, when the item is a list
    // itself, for the items in that one.
    for (size_t i = 0; i < count; ++i)
      Write(*type.element, record, itemName, ops.at(const_cast<void*>(list), i), itemName);
  }

  void WriteTuple(const TupleInfo& tuple, const void* value) {
    // Names come from the letters of `parts`, in the order the numbers lie in memory. An attribute
    // holds the whole tuple as one text instead.
    for (size_t i = 0; i < tuple.parts.size(); ++i) {
      const std::string_view name = tuple.parts.substr(i, 1);
      out_.Open(name);
      out_.Text(tuple.whole ? NumberText(static_cast<const int32_t*>(value)[i])
                            : NumberText(static_cast<const float*>(value)[i]));
      out_.Close(name);
    }
  }

  void WriteHolder(const FieldType& type, const FlatRecord* record, std::string_view itemName, const void* holder,
                   std::string_view name) {
    void* value = const_cast<void*>(Held(type, holder));
    out_.Open(name);
    if (!value) {
      out_.InstanceAttribute("nil", "true");
    } else if (const auto trueClass = type.Ops<HolderOps>().trueClass; trueClass && record) {
      // The object may be of a class derived from the declared one, so its real type decides which
      // table is used.
      WriteDerived(*record->record, *trueClass(value), value);
    } else {
      WriteInside(*type.element, record, itemName, value);
    }
    out_.Close(name);
  }

  void WriteDerived(const RecordClass& declared, const std::type_info& type, const void* object) {
    const RecordClass* derived = declared.FindDerived(type);
    if (!derived) throw DataError(fmt::format("a kind of {} without a field table can't be written", declared.name));
    // The reader takes a missing "type" as the declared class, so it is put out only for another
    // one. It has to come before WriteRecord, which may finish the tag.
    if (derived != &declared) out_.InstanceAttribute("type", derived->name);
    WriteRecord(Flat(*derived), object);
  }

  static const void* Held(const FieldType& type, const void* holder) {
    return type.Ops<HolderOps>().get(const_cast<void*>(holder));
  }

  std::string_view Text(const FieldType& type, const void* value) {
    scratch_.clear();
    WriteText(type, value, scratch_);
    return scratch_;
  }

  XmlOutput out_;
  std::string scratch_;
};

}  // namespace

std::string detail::WriteXmlValue(const FieldType& type, const void* value, const XmlWrite& how, const TextSink& take) {
  const RecordClass* held = HeldRecord(type);
  const std::string itemName = how.items.empty() ? XmlItemName(type) : EncodeXmlName(how.items);
  const std::string rootName = how.root.empty() ? XmlRootName(type) : EncodeXmlName(how.root);
  XmlWriter writer(how, take);
  writer.Write(type, held ? &Flat(*held) : nullptr, itemName, value, rootName);
  // With a sink this is just the tail, which the caller has to pass on; WriteXml does so.
  return writer.Take();
}

}  // namespace engine
