// States the fields of a class once, for XML files, JSON, preferences and authored scenes. In the
// class's source file, after RECORD(Step) in its header:
//
//   FIELDS(Step, BASE(BaseStep),              // the base's fields come first
//          FIELD(id).Attr("ID"),              // an attribute; an element unless said otherwise
//          FIELD(notes).Elem("Notes").Items("Note"),
//          FIELD(parts).Flat("Part"))         // a list without a wrapper
//
//   COMPONENT(Panel, FIELD(title_),           // "title" in scenes, which can also make a Panel by name
//             FIELD(next_).Required(),
//             FIELD(Clicked),                 // an Event
//             METHOD(Pick))                   // an operation that events are bound to
//
// Tables are constant data: no code runs at the start but the registration of classes made by name.
#pragma once

#include "engine/core/ComponentClass.h"
#include "engine/data/FieldType.h"

namespace engine {

// One field of a class. Fields keep their order in files; a base's come before them.
struct Field {
  enum class Form : uint8_t { Element, Attribute, Content, Flat };
  enum class Empty : uint8_t { ByType, Omit, Write };

  std::string_view name;  // as declared, underscores at the ends aside
  const FieldType* type = nullptr;
  uint32_t offset = 0;
  Form form = Form::Element;
  Empty empty = Empty::ByType;
  bool required = false;
  bool lenient = false;
  std::string_view xmlName;   // characters that XML names can't hold are encoded, as "_x0020_"
  std::string_view itemName;  // none: by the item's type

  // In XML files:
  constexpr Field Attr(std::string_view as = {}) const { return With(Form::Attribute, as); }
  constexpr Field Elem(std::string_view as) const { return With(Form::Element, as); }
  constexpr Field Content() const { return With(Form::Content, {}); }  // the text of the record's own element
  constexpr Field Flat(std::string_view as = {}) const { return With(Form::Flat, as); }  // list items without a wrapper
  constexpr Field Items(std::string_view as) const {
    Field field = *this;
    field.itemName = as;
    return field;
  }
  // What is empty (a text or list without content, a zero) is left out or written as an empty
  // element. Unless said here, only empty texts and empty holders are left out. A std::optional
  // tells apart what was absent and what was there but empty.
  constexpr Field OmitEmpty() const { return With(Empty::Omit); }
  constexpr Field WriteEmpty() const { return With(Empty::Write); }
  // A value that can't be read leaves the default, with a warning, and doesn't fail the file.
  constexpr Field Lenient() const {
    Field field = *this;
    field.lenient = true;
    return field;
  }

  // In scenes: the check reports one that nobody set.
  constexpr Field Required() const {
    Field field = *this;
    field.required = true;
    return field;
  }

 private:
  constexpr Field With(Form as, std::string_view called) const {
    Field field = *this;
    field.form = as;
    if (!called.empty()) field.xmlName = called;
    return field;
  }
  constexpr Field With(Empty rule) const {
    Field field = *this;
    field.empty = rule;
    return field;
  }
};

// A class with a field table.
struct RecordClass {
  std::string_view name;  // in files: roots, list items, types of derived records
  const Field* fields;    // until one without a type
  const std::type_info* type;
  void* (*create)();  // with new; none for an abstract class

  const Field* Find(std::string_view fieldName) const;  // by Field::name, bases included
  bool IsA(const RecordClass& base) const;
  bool IsA(std::string_view baseName) const;
  // The address of the object as the base; none when `base` is no base of this class.
  void* Cast(void* object, const RecordClass& base) const;
  // The derived class of that name, or of that C++ type; itself included. None when unknown.
  const RecordClass* FindDerived(std::string_view className) const;
  const RecordClass* FindDerived(const std::type_info& type) const;
};

namespace detail {

consteval std::string_view PlainName(std::string_view name) {
  while (name.starts_with('_')) name.remove_prefix(1);
  while (name.ends_with('_')) name.remove_suffix(1);
  return name;
}

template <class T>
consteval Field MakeField(std::string_view member, size_t offset) {
  const std::string_view name = PlainName(member);
  return {.name = name, .type = &kFieldType<T>, .offset = static_cast<uint32_t>(offset), .xmlName = name};
}

template <class T>
consteval RecordClass MakeRecord(const Field* fields) {
  void* (*create)() = nullptr;
  if constexpr (std::is_default_constructible_v<T>) create = []() -> void* { return new T(); };
  return {T::kRecordName, fields, &typeid(T), create};
}

}  // namespace detail
}  // namespace engine

#define FIELDS_TABLE(Class, ...)                                                                             \
  constinit const ::engine::RecordClass Class::kClass = ::engine::detail::MakeRecord<Class>(Class::kFields); \
  constinit const ::engine::Field Class::kFields[] = {__VA_ARGS__ __VA_OPT__(, )::engine::Field{}};

#define FIELDS(Class, ...)                       \
  FIELDS_TABLE(Class __VA_OPT__(, ) __VA_ARGS__) \
  const ::engine::RecordRegistration Class::kRegistration(Class::kClass, std::is_polymorphic_v<Class>);

#define COMPONENT(Class, ...)                                                                                         \
  FIELDS_TABLE(Class __VA_OPT__(, ) __VA_ARGS__)                                                                      \
  const ::engine::RecordRegistration Class::kRegistration(                                                            \
      (::engine::ComponentClass::Register(Class::kRecordName, ::engine::ComponentClass::Of<Class>(), &Class::kClass), \
       true));

#define FIELD(member) ::engine::detail::MakeField<decltype(RecordSelf::member)>(#member, offsetof(RecordSelf, member))
#define METHOD(method)                                                                             \
  ::engine::Field {                                                                                \
    .name = #method, .type = &::engine::detail::MethodType<RecordSelf, &RecordSelf::method>::kType \
  }
#define BASE(Class)                                               \
  ::engine::Field {                                               \
    .type = &::engine::detail::BaseType<RecordSelf, Class>::kType \
  }
