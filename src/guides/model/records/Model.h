// A CAD model of a guide, and the components and animated models that are placed from it.
#pragma once

#include "guides/model/records/Assembly.h"

namespace brindlow {
class CADFile;
class GuidesComponent;
}  // namespace brindlow

namespace brindlow::Data {

class Component : public PartRecord {
  PROPERTY(engine::Ref<GuidesComponent>, PairedComponent)

 public:
  Component(const GuideXML::Component& read, Data::Model& model);
  Component(GuidesComponent& component, Data::Model& model);

  Data::Model& Model() const { return model_; }
  int InstanceID() const;  // its index among the model's components; -1 when it isn't one

  // Where the part belongs in the world by its CAD data. A zero position: not known.
  engine::Vec3 CADPosition() const { return cadPosition_; }
  engine::Vec3 CADRotation() const { return cadRotation_; }
  void SetCADPositionValues(engine::Vec3 position, engine::Vec3 rotation) {
    cadPosition_ = position, cadRotation_ = rotation;
  }
  bool Locked() const { return locked_; }  // not saved

  // No caller yet.
  void SetLockValue(bool locked) { locked_ = locked; }

 private:
  Data::Model& model_;
  engine::Vec3 cadPosition_{0}, cadRotation_{0};
  bool locked_ = false;
};

class AnimatedModelData : public SteppedRecord {
  TEXT_PROPERTY(Name)
  PROPERTY(engine::Ref<AnimatedModel>, LinkedModel)

 public:
  AnimatedModelData(const GuideXML::AnimatedModel& read, Data::Model& model);
  AnimatedModelData(AnimatedModel& animatedModel, Data::Model& model);

  Data::Model& Model() const { return *model_; }
  void SetModel(Data::Model& model) { model_ = &model; }
  void SetHideScenerySetting(bool hideScenery, const GuideSteps& steps);  // on every step

 private:
  Data::Model* model_;
};

class Model {
  TEXT_PROPERTY(Name)
  PROPERTY(std::shared_ptr<brindlow::CADFile>, CADFile)  // none when the platform doesn't have it
  PROPERTY(SpritePtr, Sprite)

 public:
  Model(const GuideXML::Model& read, const GuideSteps& steps);
  Model(const Model&) = delete;

  engine::Guid Id() const { return id_; }
  const SpritePtr& Thumbnail() const { return Sprite(); }
  const RecordList<Component>& Components() const { return components_; }
  const RecordList<Assembly>& Assemblies() const { return assemblies_; }
  const RecordList<AnimatedModelData>& AnimatedModels() const { return animatedModels_; }

  Component& CreateNewComponentData(GuidesComponent& component) { return Append(components_, component, *this); }
  Assembly& CreateNewAssemblyData(GuideAssembly& assembly) { return Append(assemblies_, assembly, *this); }
  AnimatedModelData& CreateNewAnimatedModelData(AnimatedModel& animatedModel, Model& model) {
    return Append(animatedModels_, animatedModel, model);
  }
  void RemoveComponentFromData(const Component& record);
  void RemoveAssemblyFromData(const Assembly& record);
  void RemoveAnimatedModelFromData(const AnimatedModelData& record);

 private:
  engine::Guid id_;
  RecordList<Component> components_;
  RecordList<Assembly> assemblies_;
  RecordList<AnimatedModelData> animatedModels_;
};

}  // namespace brindlow::Data
