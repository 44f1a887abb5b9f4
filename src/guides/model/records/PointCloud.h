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
      : PointCloud(read.Id, read.Name.value_or(""), read.ReadOneLineInEvery) {}

  engine::Guid Id() const { return id_; }
  const std::string& Name() const { return name_; }
  uint32_t ReadOneLineInEvery() const { return readOneLineInEvery_; }
  const engine::Ref<PointCloudObject>& LinkedObject() const { return linkedObject_; }
  void PairWithObject(engine::Ref<PointCloudObject> object) { linkedObject_ = object; }

 private:
  engine::Guid id_;
  std::string name_;
  uint32_t readOneLineInEvery_;
  engine::Ref<PointCloudObject> linkedObject_;
};

}  // namespace brindlow::Data
