#pragma once

#include <cstdint>
#include <string>

#include "guides/objects/GuidesObject.h"

namespace brindlow {

// A laser scan around the work of a guide. It is the same on every step. Only an author's ray meets it.
class PointCloudObject : public GuidesObject {
 public:
  static inline engine::Event<> CloudsChanged;  // one was added or deleted; for the author's media panel

  // On the anchor of a scan that has been read.
  void Initialise(bool isNew, std::string name, engine::Guid id, uint32_t readOneLineInEveryX);

  engine::Guid Id() const { return id_; }  // of the scan on the platform
  uint32_t ReadOneLineInEveryX() const { return readOneLineInEveryX_; }

  void Delete() override;
  void SetActiveState(bool) override {}
  void LoadAStep(engine::Guid) override {}
  void UnloadAStep(engine::Guid) override {}
  void SaveData(engine::Guid) override {}

 private:
  void AddCollider(const engine::Bounds& bounds);
  void FollowMode();

  engine::Guid id_;
  uint32_t readOneLineInEveryX_ = 1;
};

}  // namespace brindlow
