// What a field of a record can hold, described by constant data, so that one reader and one writer
// for each form of file serve all classes. Classes state their fields with engine/data/Fields.h.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {

class Component;
class Object;
class SceneObject;
struct FieldType;
template <class T>
class Ref;
template <class... Args>
class Event;

enum class FieldKind : uint8_t {
  Bool,
  Int8,
  UInt8,
  Int16,
  UInt16,
  Int32,
  UInt32,
  Int64,
  UInt64,
  Float,
  Double,
  Enum,
  Text,       // std::string
  Bytes,      // base64 in texts
  Coded,      // a class with FromText and AppendText
  Tuple,      // vectors, rotations, colours
  List,       // std::vector
  Holder,     // std::optional, std::unique_ptr, std::shared_ptr: a value or none
  Record,     // a class with a field table
  Reference,  // to a scene object, a component or an asset
  Event,      // of a component; scenes bind it to operations
  Method,     // an operation
  Base,       // the record that this one derives from
};

struct CodedOps {
  bool (*read)(std::string_view text, void* value);  // false leaves the value as it was
  void (*write)(std::string& text, const void* value);
  void (*copy)(void* to, const void* from);
};

struct TupleInfo {
  enum class Meaning : uint8_t { Numbers, Rotation, Color };
  std::string_view parts;  // one letter each
  bool whole = false;      // int32_t, else float
  Meaning meaning = Meaning::Numbers;
};

struct ListOps {
  size_t (*count)(const void* list);
  void* (*at)(void* list, size_t index);
  void* (*append)(void* list);  // the new item, good until the next one
  void (*clear)(void* list);
};

struct HolderOps {
  void* (*get)(void* holder);   // none when empty
  void* (*make)(void* holder);  // a new value in place of any other; none when its class is abstract
  void (*clear)(void* holder);
  void (*adopt)(void* holder, void* value);  // a value made elsewhere, as the held class; absent for std::optional
  // The class that the value really has, and its address as that class; absent for classes without virtual functions.
  const std::type_info* (*trueClass)(void*& value);
};

struct ReferenceOps {
  enum class Target : uint8_t { SceneObject, Component, Asset };
  Target target;
  const std::type_info* type;
  void (*clear)(void* reference);
  bool (*set)(void* reference, Object* target);  // false when the target is of another class
  Object* (*get)(const void* reference);
  void (*copy)(void* to, const void* from);
  bool (*setShared)(void* reference, std::shared_ptr<Object> target) = nullptr;  // for assets
};

// The argument is the address of a value of the element type, or none.
using BoundCall = std::function<void(const void* argument)>;
struct EventOps {
  void (*add)(void* event, Object* subscriber, BoundCall call);
};
struct MethodOps {
  void (*call)(void* self, const void* argument);
  std::shared_ptr<void> (*makeArgument)();  // a default value of the element type
};
struct BaseOps {
  void* (*toBase)(void* self);
};

struct FieldType {
  FieldKind kind;
  uint8_t bytes = 0;                   // of a number or enumeration
  std::string_view name;               // of an item in lists that name none; a record's is its own
  const FieldType* element = nullptr;  // of a list or holder; argument of an event or method, none without one
  const RecordClass* record = nullptr;
  std::span<const EnumValue> values = {};
  const void* ops = nullptr;  // by kind, see Ops

  template <class T>
  const T& Ops() const {
    return *static_cast<const T*>(ops);
  }
};

namespace detail {

template <class T>
concept HasTextForm = requires(T& value, const T& constant, std::string& text, std::string_view read) {
  { FromText(read, value) } -> std::same_as<bool>;
  AppendText(text, constant);
};
template <class T>
concept HasFields = requires { T::kClass; };
template <class T>
concept HasEnumValues = requires(T value) { EnumValuesOf(value); };

template <class T>
inline constexpr CodedOps kCodedOps{
    [](std::string_view text, void* value) { return FromText(text, *static_cast<T*>(value)); },
    [](std::string& text, const void* value) { AppendText(text, *static_cast<const T*>(value)); },
    [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};

template <class T>
struct TupleOf {};
template <>
struct TupleOf<Vec2> {
  static constexpr TupleInfo kInfo{"xy"};
};
template <>
struct TupleOf<Vec3> {
  static constexpr TupleInfo kInfo{"xyz"};
};
template <>
struct TupleOf<Vec4> {
  static constexpr TupleInfo kInfo{"xyzw"};
};
template <>
struct TupleOf<Quat> {
  static constexpr TupleInfo kInfo{"xyzw", false, TupleInfo::Meaning::Rotation};
};
template <>
struct TupleOf<Color> {
  static constexpr TupleInfo kInfo{"rgba", false, TupleInfo::Meaning::Color};
};
template <>
struct TupleOf<Int2> {
  static constexpr TupleInfo kInfo{"xy", true};
};
static_assert(sizeof(Quat) == 16 && sizeof(Color) == 16);

template <class T>
consteval FieldType NumberType() {
  constexpr bool isSigned = std::is_signed_v<T>;
  constexpr uint8_t size = sizeof(T);
  if constexpr (size == 1)
    return {isSigned ? FieldKind::Int8 : FieldKind::UInt8, 1, isSigned ? "byte" : "unsignedByte"};
  if constexpr (size == 2)
    return {isSigned ? FieldKind::Int16 : FieldKind::UInt16, 2, isSigned ? "short" : "unsignedShort"};
  if constexpr (size == 4)
    return {isSigned ? FieldKind::Int32 : FieldKind::UInt32, 4, isSigned ? "int" : "unsignedInt"};
  if constexpr (size == 8)
    return {isSigned ? FieldKind::Int64 : FieldKind::UInt64, 8, isSigned ? "long" : "unsignedLong"};
}

// Another class of values joins by a specialisation, or by FromText and AppendText beside it.
template <class T>
struct FieldTypeOf {
  static consteval FieldType Make() {
    if constexpr (std::same_as<T, std::string>) {
      return {FieldKind::Text, 0, "string"};
    } else if constexpr (std::same_as<T, bool>) {
      return {FieldKind::Bool, 1, "boolean"};
    } else if constexpr (std::integral<T>) {
      return NumberType<T>();
    } else if constexpr (std::same_as<T, float>) {
      return {FieldKind::Float, 4, "float"};
    } else if constexpr (std::same_as<T, double>) {
      return {FieldKind::Double, 8, "double"};
    } else if constexpr (std::is_enum_v<T>) {
      static_assert(HasEnumValues<T>, "give the enumeration its names with ENUM_NAMES");
      return {.kind = FieldKind::Enum, .bytes = sizeof(T), .name = "enum", .values = kEnumValues<T>};
    } else if constexpr (requires { TupleOf<T>::kInfo; }) {
      return {.kind = FieldKind::Tuple, .name = "vector", .ops = &TupleOf<T>::kInfo};
    } else if constexpr (HasFields<T>) {
      static_assert(std::same_as<typename T::RecordSelf, T>, "the class needs a RECORD of its own");
      return {.kind = FieldKind::Record, .record = &T::kClass};
    } else {
      static_assert(HasTextForm<T>, "no field can hold this type");
      std::string_view name = "value";
      if constexpr (requires { T::kTextName; }) name = T::kTextName;
      return {.kind = FieldKind::Coded, .name = name, .ops = &kCodedOps<T>};
    }
  }
};

template <class T>
inline constexpr FieldType kFieldType = FieldTypeOf<T>::Make();

template <>
struct FieldTypeOf<Bytes> {
  static consteval FieldType Make() { return {FieldKind::Bytes, 0, "base64Binary"}; }
};

template <class T>
struct FieldTypeOf<std::vector<T>> {
  static_assert(!std::same_as<T, bool>, "std::vector<bool> has no items to point at; use uint8_t");
  static constexpr ListOps kOps{
      [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); },
      [](void* list, size_t index) -> void* { return &(*static_cast<std::vector<T>*>(list))[index]; },
      [](void* list) -> void* { return &static_cast<std::vector<T>*>(list)->emplace_back(); },
      [](void* list) { static_cast<std::vector<T>*>(list)->clear(); }};
  static consteval FieldType Make() {
    return {.kind = FieldKind::List, .name = "list", .element = &kFieldType<T>, .ops = &kOps};
  }
};

template <class T>
struct FieldTypeOf<std::optional<T>> {
  static constexpr HolderOps kOps{
      [](void* holder) -> void* {
        auto& value = *static_cast<std::optional<T>*>(holder);
        return value ? &*value : nullptr;
      },
      [](void* holder) -> void* { return &static_cast<std::optional<T>*>(holder)->emplace(); },
      [](void* holder) { static_cast<std::optional<T>*>(holder)->reset(); }, nullptr, nullptr};
  static consteval FieldType Make() { return {.kind = FieldKind::Holder, .element = &kFieldType<T>, .ops = &kOps}; }
};

template <class Pointer, class T>
struct PointerType {
  static void* MakeValue(void* holder) {
    if constexpr (std::is_default_constructible_v<T>) {
      Pointer& pointer = *static_cast<Pointer*>(holder);
      pointer = Pointer(new T());
      return pointer.get();
    } else {
      return nullptr;
    }
  }
  static const std::type_info* TrueClass(void*& value) {
    if constexpr (std::is_polymorphic_v<T>) {
      const T* object = static_cast<const T*>(value);
      value = const_cast<void*>(dynamic_cast<const void*>(object));
      return &typeid(*object);
    } else {
      return nullptr;
    }
  }
  static constexpr HolderOps kOps{
      [](void* holder) -> void* { return static_cast<Pointer*>(holder)->get(); }, MakeValue,
      [](void* holder) { static_cast<Pointer*>(holder)->reset(); },
      [](void* holder, void* value) { *static_cast<Pointer*>(holder) = Pointer(static_cast<T*>(value)); },
      std::is_polymorphic_v<T> ? &TrueClass : nullptr};
  static_assert(!std::is_polymorphic_v<T> || std::has_virtual_destructor_v<T>,
                "held records need a virtual destructor");
  static consteval FieldType Make() { return {.kind = FieldKind::Holder, .element = &kFieldType<T>, .ops = &kOps}; }
};

template <class T>
struct FieldTypeOf<std::unique_ptr<T>> : PointerType<std::unique_ptr<T>, T> {};

// A shared pointer to an asset is a reference to it; to a record, it holds the record.
template <class T>
struct SharedAsset {
  static constexpr ReferenceOps kOps{
      ReferenceOps::Target::Asset,
      &typeid(T),
      [](void* reference) { static_cast<std::shared_ptr<T>*>(reference)->reset(); },
      [](void*, Object*) { return false; },
      [](const void* reference) -> Object* {
        return const_cast<std::remove_const_t<T>*>(static_cast<const std::shared_ptr<T>*>(reference)->get());
      },
      [](void* to, const void* from) {
        *static_cast<std::shared_ptr<T>*>(to) = *static_cast<const std::shared_ptr<T>*>(from);
      },
      [](void* reference, std::shared_ptr<Object> target) {
        auto cast = std::dynamic_pointer_cast<T>(std::move(target));
        if (!cast) return false;
        *static_cast<std::shared_ptr<T>*>(reference) = std::move(cast);
        return true;
      }};
  static consteval FieldType Make() { return {.kind = FieldKind::Reference, .name = "asset", .ops = &kOps}; }
};
template <class T>
struct FieldTypeOf<std::shared_ptr<T>>
    : std::conditional_t<std::derived_from<T, Object>, SharedAsset<T>, PointerType<std::shared_ptr<T>, T>> {};

template <class T>
struct FieldTypeOf<Ref<T>> {
  static constexpr bool kIsObject = std::same_as<T, SceneObject>;
  static_assert(kIsObject || std::derived_from<T, Component> || !std::derived_from<T, Object>,
                "fields hold assets by std::shared_ptr, which keeps them loaded");
  static constexpr ReferenceOps kOps{
      kIsObject ? ReferenceOps::Target::SceneObject : ReferenceOps::Target::Component,
      &typeid(T),
      [](void* reference) { *static_cast<Ref<T>*>(reference) = nullptr; },
      [](void* reference, Object* target) {
        T* cast = dynamic_cast<T*>(target);
        if (cast) *static_cast<Ref<T>*>(reference) = cast;
        return cast != nullptr;
      },
      [](const void* reference) { return dynamic_cast<Object*>(static_cast<const Ref<T>*>(reference)->Get()); },
      [](void* to, const void* from) { *static_cast<Ref<T>*>(to) = *static_cast<const Ref<T>*>(from); }};
  static consteval FieldType Make() { return {.kind = FieldKind::Reference, .name = "reference", .ops = &kOps}; }
};

template <class... Args>
struct FirstOf {
  static constexpr const FieldType* kType = nullptr;
};
template <class First, class... Rest>
struct FirstOf<First, Rest...> {
  static constexpr const FieldType* kType = &kFieldType<std::remove_cvref_t<First>>;
};

template <class... Args>
struct FieldTypeOf<Event<Args...>> {
  static void Add(void* event, Object* subscriber, BoundCall call) {
    static_cast<Event<Args...>*>(event)->Add(subscriber, [call = std::move(call)](Args... args) {
      const void* values[] = {static_cast<const void*>(std::addressof(args))..., nullptr};
      call(values[0]);
    });
  }
  static constexpr EventOps kOps{Add};
  static consteval FieldType Make() {
    return {.kind = FieldKind::Event, .name = "event", .element = FirstOf<Args...>::kType, .ops = &kOps};
  }
};

template <class Self, auto method>
struct MethodType;
template <class Self, class Base, class Result, class... Args, Result (Base::*method)(Args...)>
struct MethodType<Self, method> {
  static_assert(sizeof...(Args) <= 1, "an operation takes at most one argument");
  static void Call(void* self, [[maybe_unused]] const void* argument) {
    (static_cast<Self*>(self)->*method)(*static_cast<const std::remove_cvref_t<Args>*>(argument)...);
  }
  static std::shared_ptr<void> MakeArgument() {
    if constexpr (sizeof...(Args) == 1) return std::make_shared<std::remove_cvref_t<Args>...>();
    return nullptr;
  }
  static constexpr MethodOps kOps{Call, MakeArgument};
  static constexpr FieldType kType{
      .kind = FieldKind::Method, .name = "operation", .element = FirstOf<Args...>::kType, .ops = &kOps};
};

template <class Self, class Base>
struct BaseType {
  static constexpr BaseOps kOps{[](void* self) -> void* { return static_cast<Base*>(static_cast<Self*>(self)); }};
  static constexpr FieldType kType{.kind = FieldKind::Base, .record = &Base::kClass, .ops = &kOps};
};

}  // namespace detail
}  // namespace engine
