#pragma once

#include <string>

#include "engine/math/Math.h"
#include "layoutmodel/undo/IUndoAction.h"
#include "layoutmodel/undo/UndoActions.h"

namespace brindlow {

// The content of an undo record, as the other users get it.
class UndoText : public IUndoActionListener {
  using Vec3 = engine::Vec3;
  using Quat = engine::Quat;
  using Guids = std::vector<engine::Guid>;

 public:
  static std::string Of(const IUndoAction& record) {
    UndoText text;
    record.NetworkUndoAction(text);
    return text.text_;
  }

  void SetActionHandler(IUndoActionHandler*) override {}
  void Add(int id, engine::Guid model, Vec3 position, Quat rotation, bool isComponent, const Guids&) override {
    Set("add", id, model.ToText(), Text(position, rotation), isComponent);
  }
  void AddPosed(int id, const std::string& name, Vec3 position, Quat rotation, bool isComponent) override {
    Set("add figure", id, name, Text(position, rotation), isComponent);
  }
  void AddPointCloud(int id, engine::Guid cloud, uint32_t readOneInEvery) override {
    Set("add scan", id, cloud.ToText(), readOneInEvery);
  }
  void Delete(int id, engine::Guid model, Vec3 position, Quat rotation, bool isComponent, const Guids&) override {
    Set("delete", id, model.ToText(), Text(position, rotation), isComponent);
  }
  void DeletePosed(int id, const std::string& name, Vec3 position, Quat rotation, bool isComponent) override {
    Set("delete figure", id, name, Text(position, rotation), isComponent);
  }
  void Lock(int id) override { Set("lock", id); }
  void Unlock(int id) override { Set("unlock", id); }
  void Group(int id, int before, int after) override { Set("group", id, before, after); }
  void Ungroup(int id, const std::string& node) override { Set("ungroup", id, node); }
  void Move(int id, Vec3 from, Quat turnedFrom, Vec3 to, Quat turnedTo) override {
    Set("move", id, Text(from, turnedFrom), Text(to, turnedTo));
  }
  void MoveMulti(int id, const MovePoses& poses) override { Set("move", id, Text(poses)); }
  void MoveScenery(const std::string& path, Vec3 from, Quat turnedFrom, Vec3 to, Quat turnedTo) override {
    Set("move", path, Text(from, turnedFrom), Text(to, turnedTo));
  }
  void MultiModelMove(std::span<const int> ids, const MovePoses& poses) override {
    Set("move", fmt::to_string(fmt::join(ids, ",")), Text(poses));
  }
  void Undo() override {}
  void Redo() override {}
  void UndoAll() override {}

 private:
  // Rounding takes the sign off a zero.
  static std::string Text(Vec3 position, Quat rotation) {
    const Vec3 ahead = rotation * Vec3(0, 0, 1);
    const glm::ivec3 at(glm::floor(position * 100.0f + 0.37f)), facing(glm::floor(ahead * 100.0f + 0.37f));
    return fmt::format("({} {} {} facing {} {} {})", at.x, at.y, at.z, facing.x, facing.y, facing.z);
  }
  static std::string Text(const MovePoses& poses) {
    std::string text;
    for (size_t i = 0; i < poses.undoPositions.size(); ++i)
      text +=
          Text(poses.undoPositions[i], poses.undoRotations[i]) + Text(poses.redoPositions[i], poses.redoRotations[i]);
    return text;
  }
  template <class... Values>
  void Set(const Values&... values) {
    ((text_ += fmt::format("{} ", values)), ...);
  }

  std::string text_;
};

}  // namespace brindlow
