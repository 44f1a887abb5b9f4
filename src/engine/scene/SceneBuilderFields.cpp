// The part of the builder that reads the fields of components.
#include "engine/data/Text.h"
#include "engine/data/Values.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Bindings.h"
#include "engine/scene/SceneBuilder.h"

namespace engine {
namespace {

// The value of an element that holds a single one: its "ref" or its text.
std::string_view TextOf(pugi::xml_node element) {
  // A "ref" that is present wins over the text even when it is empty, as the test asks for the
  // attribute and not for its value. An element with neither gives an empty view.
  const pugi::xml_attribute reference = element.attribute("ref");
  return reference ? reference.value() : element.child_value();
}

// Objects have an operation too, so that a button can show and hide one without any code.
const FieldType* ObjectMethod(std::string_view name) {
  return name == "SetActive" ? &detail::MethodType<SceneObject, &SceneObject::SetActive>::kType : nullptr;
}

}  // namespace

// The order of FieldKind matters here: whatever can lead to another object, directly or through
// its parts, has to stand at List or behind it. An operation is turned away first, since it shares
// the table of names with the fields but holds no value to read.
void SceneBuilder::SetField(Component& component, const FlatField& field, const Source& source) {
  const FieldKind kind = field.type->kind;
  if (kind == FieldKind::Method)
    return Note(source.element, fmt::format("\"{}\" is an operation, no field", field.field->name));
  // Fields that may refer to other objects are set once all objects exist.
  if (kind >= FieldKind::List) {
    // The source is copied, because the caller's may be gone when the step runs. Component and
    // field are held by reference and have to outlive late_, as does the document that the
    // source's views point into.
    late_.push_back([this, &component, &field, source] {
      if (field.type->kind == FieldKind::Event)
        ReadBindings(component, field, source);
      else
        ReadValue(*field.type, field.At(SelfOf(component)), source, field.field->name, &component.Owner());
    });
  } else {
    ReadValue(*field.type, field.At(SelfOf(component)), source, field.field->name, &component.Owner());
  }
}

// Records, holders and lists come back here for their parts, so values nest as deeply as their
// types do. `name` serves the notes alone, while `self` is the object that paths in references
// start from.
void SceneBuilder::ReadValue(const FieldType& type, void* value, const Source& source, std::string_view name,
                             SceneObject* self) {
  switch (type.kind) {
    case FieldKind::Reference:
      return ReadReference(type, value, source, name, self);
    case FieldKind::Record:
      return ReadRecord(Flat(*type.record), value, source, self);
    case FieldKind::Holder:
      return ReadHolder(type, value, source, name, self);
    case FieldKind::List:
      return ReadList(type, value, source, name, self);
    default:
      break;
  }
  // Text from an attribute is taken as it is, even when empty; the element is asked only if there
  // was no attribute.
  const std::string_view text = source.text ? *source.text : TextOf(source.element);
  if (!ReadText(type, value, text))
    Note(source.element, fmt::format("\"{}\" in \"{}\" is not {}", text, name, Describe(type)));
}

// Sets just the fields that the element mentions; the others keep what the record was made with.
// Each part goes through ReadValue with its address inside the record.
void SceneBuilder::ReadRecord(const FlatRecord& record, void* value, const Source& source, SceneObject* self) {
  if (source.text) return Note(source.element, fmt::format("a {} needs an element of its own", record.record->name));
  const auto set = [&](std::string_view name, const Source& part) {
    const FlatField* field = record.Find(name);
    if (field)
      ReadValue(*field->type, field->At(value), part, name, self);
    else
      Note(part.element, fmt::format("{} has no field \"{}\"", record.record->name, name));
  };
  // Attributes come first, so a field given both ways is read twice and the child element has the
  // last word: width="2" with <width>3</width> ends as 3.
  for (const pugi::xml_attribute attribute : source.element.attributes())
    set(attribute.name(), {source.element, attribute.value()});
  for (const pugi::xml_node child : source.element)
    if (IsElement(child)) set(child.name(), {child, {}});
}

void SceneBuilder::ReadList(const FieldType& type, void* list, const Source& source, std::string_view name,
                            SceneObject* self) {
  const ListOps& ops = type.Ops<ListOps>();
  // One child element is enough to have the list read element by element; text beside it is then
  // ignored.
  const bool hasElements = !source.text && source.element.find_child(IsElement);
  // The file's values replace those that the list had by default, they don't extend them. An empty
  // element thus makes an empty list.
  ops.clear(list);
  if (hasElements) {
    for (const pugi::xml_node child : source.element)
      if (IsElement(child)) ReadValue(*type.element, ops.append(list), {child, {}}, name, self);
    return;
  }
  const std::string_view text = source.text ? *source.text : TextOf(source.element);
  // References and texts are split here, and blank pieces make no entry: "a; ;b" gives two. A text
  // that contains ";" itself needs the form with elements. Lists of other kinds are handed to
  // ReadText whole.
  if (type.element->kind == FieldKind::Reference || type.element->kind == FieldKind::Text) {
    for (const std::string_view piece : Split(text, ';'))
      if (!Trim(piece).empty()) ReadValue(*type.element, ops.append(list), {source.element, Trim(piece)}, name, self);
  } else if (!ReadText(type, list, text)) {
    Note(source.element, fmt::format("\"{}\" in \"{}\" is not {}", text, name, Describe(type)));
  }
}

// The element of a derived record is called by its class.
void SceneBuilder::ReadHolder(const FieldType& type, void* holder, const Source& source, std::string_view name,
                              SceneObject* self) {
  const HolderOps& ops = type.Ops<HolderOps>();
  const RecordClass* declared = type.element->record;
  // Only holders that can tell the true class of their value may take a derived one.
  const RecordClass* derived = declared && ops.trueClass ? declared->FindDerived(source.element.name()) : nullptr;
  // The declared class itself, and a derived one that can't be created, go on to ops.make below.
  if (derived && derived != declared && derived->create) {
    // Two addresses of one object: the derived record's fields count from `value`, while the
    // holder gets the part of its declared class. The holder adopts it before the fields are read,
    // so that it has an owner from then on.
    void* const value = derived->create();
    ops.adopt(holder, derived->Cast(value, *declared));
    return ReadRecord(Flat(*derived), value, source, self);
  }
  if (void* value = ops.make(holder))
    ReadValue(*type.element, value, source, name, self);
  else
    Note(source.element, fmt::format("<{}> is no kind of {}", source.element.name(), declared->name));
}

void SceneBuilder::ReadReference(const FieldType& type, void* reference, const Source& source, std::string_view name,
                                 SceneObject* self) {
  const ReferenceOps& ops = type.Ops<ReferenceOps>();
  const std::string_view path = Trim(source.text ? *source.text : TextOf(source.element));
  // Cleared before anything can fail, so an empty path is a way to unset a reference, and a path
  // that leads nowhere doesn't leave the old target behind.
  ops.clear(reference);
  if (path.empty()) return;
  if (ops.target == ReferenceOps::Target::Asset && assetSource_) {
    try {
      ops.setShared(reference, assetSource_(*ops.type, std::string(path)));
    } catch (const DataError& error) {
      Note(source.element, error.what());
    }
    return;
  }
  if (ops.target == ReferenceOps::Target::Asset) {
    // The name is checked for any purpose, but the asset is loaded only when the scene is to be
    // used.
    const std::string fault = Assets::Fault(*ops.type, path);
    if (!fault.empty()) return Note(source.element, fmt::format("\"{}\" in \"{}\": {}", path, name, fault));
    if (purpose_ == ScenePurpose::Use && !ops.setShared(reference, Assets::Get(*ops.type, path)))
      Note(source.element, fmt::format("\"{}\" in \"{}\" is no {}", path, name, ClassName(*ops.type)));
    return;
  }
  const auto target = Resolve(path, self, source.element);
  if (!target) return;
  // A path with "#Class" means a component and so never fits a reference to an object. For
  // components the test does the setting itself: ops.set refuses one of the wrong type, and
  // accepting one both fills the reference and ends in success.
  const bool isSet =
      ops.target == ReferenceOps::Target::SceneObject
          ? target->componentClass.empty() && ops.set(reference, target->object)
          : FindComponent(*target, [&](Component& component) { return ops.set(reference, &component); }) != nullptr;
  if (!isSet) Note(source.element, fmt::format("\"{}\" in \"{}\" leads to no {}", path, name, ClassName(*ops.type)));
}

// Bindings ------------------------------------------------------------------------------------

void SceneBuilder::ReadBindings(Component& component, const FlatField& event, const Source& source) {
  if (!source.text) {  // <Clicked to="/#Panel" method="Pick" int="3"/>
    std::optional<std::string_view> argument;
    for (const pugi::xml_attribute attribute : source.element.attributes()) {
      // Any attribute besides these two is the value, whatever its name; of several, the last
      // counts.
      const std::string_view name = attribute.name();
      if (name != "to" && name != "method") argument = attribute.value();
    }
    return Bind(component, event, source.element.attribute("to").value(), source.element.attribute("method").value(),
                argument, source.element);
  }
  // "/#Panel.Pick(3); Row.SetActive(false)"
  for (std::string_view rest = *source.text; !(rest = Trim(rest)).empty();) {
    // Whichever comes first decides: in "A.Show; B.Pick(3)" it is the ";", so the bracket is left
    // to the next call.
    const size_t open = rest.find_first_of("(;");
    const bool hasArgument = open != rest.npos && rest[open] == '(';
    const size_t close = hasArgument ? rest.find(')', open) : open;
    if (hasArgument && close == rest.npos) return Note(source.element, fmt::format("\"{}\" lacks its \")\"", rest));
    const std::string_view call = Trim(rest.substr(0, open));
    // The last dot, because paths have dots too: "../Row.Pick" splits at 6. Without a dot, npos +
    // 1 wraps to 0 and the whole call is the method, with an empty path.
    const size_t dot = call.rfind('.');
    const std::string_view argument = hasArgument ? Trim(rest.substr(open + 1, close - open - 1)) : std::string_view();
    Bind(component, event, dot == call.npos ? std::string_view() : call.substr(0, dot), call.substr(dot + 1),
         argument.empty() ? std::nullopt : std::optional(argument), source.element);
    const size_t next = close == rest.npos ? rest.npos : rest.find(';', close);
    // The first ")" ends a value, so one that contains ")" is cut there. The call has been bound
    // by now; the note only tells of the remainder, which is skipped up to the next ";".
    if (hasArgument && !Trim(rest.substr(close + 1, next - close - 1)).empty())
      Note(source.element, fmt::format("\"{}\" goes on behind its \")\"; values with one need an element", rest));
    rest.remove_prefix(next == rest.npos ? rest.size() : next + 1);
  }
}

void SceneBuilder::Bind(Component& component, const FlatField& event, std::string_view path, std::string_view method,
                        std::optional<std::string_view> argument, pugi::xml_node place) {
  const auto target = Resolve(path, &component.Owner(), place);
  if (!target) return;
  // Filled step by step and stored only at the end, so each early return leaves no half-made
  // binding behind.
  Bindings::Binding binding{&component, &event, nullptr, nullptr, nullptr};
  // binding.method doubles as the sign of success: it stays null until a candidate has an
  // operation of that name. A mere field of that name doesn't count.
  Component* found = FindComponent(*target, [&](Component& candidate) {
    const FlatRecord* fields = FieldsOf(candidate.Class());
    const FlatField* field = fields ? fields->Find(method) : nullptr;
    if (field && field->type->kind == FieldKind::Method) binding.method = field->type;
    return binding.method != nullptr;
  });
  binding.target = found;
  // Components go first, so one with its own SetActive hides the object's. A path that names a
  // class never falls back on the object.
  if (!found && target->componentClass.empty() && (binding.method = ObjectMethod(method)))
    binding.target = target->object;
  if (!binding.target) return Note(place, fmt::format("\"{}\" has no operation \"{}\"", path, method));

  // The type of the operation's parameter, or null if it takes none.
  const FieldType* const wanted = binding.method->element;
  if (argument) {
    if (!wanted) return Note(place, fmt::format("{} takes no value", method));
    binding.argument = binding.method->Ops<MethodOps>().makeArgument();
    // Read just as a field would be, so a reference in it starts from the object that has the
    // event, not from the target.
    ReadValue(*wanted, binding.argument.get(), {place, argument}, method, &component.Owner());
  } else if (wanted && wanted != event.type->element) {
    // Without a written value the event's own is passed on, which needs the very same type on both
    // sides; nothing is converted.
    return Note(place, fmt::format("{} needs a value that \"{}\" doesn't pass", method, event.field->name));
  }
  component.Owner().GetOrAdd<Bindings>()->Add(std::move(binding));
}

}  // namespace engine
