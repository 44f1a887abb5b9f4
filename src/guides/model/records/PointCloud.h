#pragma once

#include "engine/core/Ref.h"
#include "guides/model/package/GuideXML.h"

namespace brindlow {
class PointCloudObject;
}  // namespace brindlow

namespace brindlow::Data {

// A laser scan of the platform that stands around the guide's work.
class PointCloud {
 public:
  PointCloud(engine::Guid id, std::string name, uint32_t readOneLineInEvery)
      : id_(id), name_(std::move(name)), readOneLineInEvery_(readOneLineInEvery) {}
  explicit PointCloud(const GuideXML::PointCloud& read)
      : PointCloud(read.Id, read.Name.value_or(""), read.ReadOneLineInEvery) {
    roundColorToNearest_ = read.RoundColorToNearest;
  }

  engine::Guid Id() const { return id_; }
  const std::string& Name() const { return name_; }
  uint32_t ReadOneLineInEvery() const { return readOneLineInEvery_; }
  float RoundColorToNearest() const { return roundColorToNearest_; }  // without effect here, but saved as it was
  const engine::Ref<PointCloudObject>& LinkedObject() const { return linkedObject_; }
  void PairWithObject(engine::Ref<PointCloudObject> object) { linkedObject_ = object; }

 private:
  engine::Guid id_;
  std::string name_;
  uint32_t readOneLineInEvery_;
  float roundColorToNearest_ = 0;
  engine::Ref<PointCloudObject> linkedObject_;
};

}  // namespace brindlow::Data
