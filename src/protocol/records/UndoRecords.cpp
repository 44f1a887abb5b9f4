/*
 * Reads one undo record by its type and refuses it when a vector or quaternion in it, however
 * deeply nested, is not finite. The check walks a record's members through Fields().
 */
#include "protocol/records/UndoRecords.h"

#include <algorithm>

#include "engine/math/IsFinite.h"

namespace brindlow::undo_record {

namespace {

// Declared ahead so that the template below finds it for list members. Without it, the poses of a
// MoveMulti would match the generic overload and end at its final true, unchecked.
template <class Value>
bool HasOnlyNumbers(const std::vector<Value>& list);

template <class Value>
bool HasOnlyNumbers(const Value& value) {
  if constexpr (std::is_same_v<Value, engine::Vec3>)
    return engine::IsFinite(value);
  else if constexpr (std::is_same_v<Value, engine::Quat>)
    return engine::IsFinite({value.x, value.y, value.z}) && std::isfinite(value.w);
  else if constexpr (requires { value.Fields(); })
    return std::apply([](const auto&... fields) { return (HasOnlyNumbers(fields) && ...); }, value.Fields());
  else
    return true;
}
template <class Value>
bool HasOnlyNumbers(const std::vector<Value>& list) {
  return std::ranges::all_of(list, [](const Value& value) { return HasOnlyNumbers(value); });
}

}  // namespace

std::optional<Any> Read(StateReader& reader, int type) {
  std::optional<Any> record = reader.ReadOfType<Any>(type);
  if (record && !std::visit([](const auto& held) { return HasOnlyNumbers(held); }, *record)) return std::nullopt;
  return record;
}

}  // namespace brindlow::undo_record
