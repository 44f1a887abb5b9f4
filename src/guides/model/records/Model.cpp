/*
 * Builds a model's records from a guide file and removes them again on request. The model owns its
 * components, assemblies and animated models, and hands itself to each as it is made, so that a
 * record can reach its model. Records made from scene objects come through the Create methods in
 * the header and end up in the same lists.
 */
#include "guides/model/records/Model.h"

#include "engine/core/Log.h"
#include "guides/model/GuideSteps.h"
#include "guides/objects/AnimatedModel.h"
#include "guides/objects/GuidesComponent.h"

namespace brindlow::Data {

using engine::Log;

Component::Component(const GuideXML::Component& read, Data::Model& model)
    : PartRecord(read, ReadSteps(read.ComponentPositions)),
      model_(model),
      cadPosition_(read.CADPosition.Value),
      cadRotation_(read.CADRotation.Value) {}

Component::Component(GuidesComponent& component, Data::Model& model) : PairedComponent_(&component), model_(model) {
  SetName(component.Owner().Name());
}

// Finds the record by its address. The result is a place in the list and not a lasting id, so it
// can change when a component is removed.
int Component::InstanceID() const {
  const RecordList<Component>& all = model_.Components();
  const auto found = std::ranges::find(all, this, &std::unique_ptr<Component>::get);
  return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

AnimatedModelData::AnimatedModelData(const GuideXML::AnimatedModel& read, Data::Model& model)
    : SteppedRecord(ReadSteps(read.Positions)), Name_(read.Name), model_(&model) {}

// The model given here needn't be the one whose list holds the record, as
// CreateNewAnimatedModelData passes on its own argument.
AnimatedModelData::AnimatedModelData(AnimatedModel& animatedModel, Data::Model& model)
    : Name_(animatedModel.Name()), LinkedModel_(&animatedModel), model_(&model) {}

void AnimatedModelData::SetHideScenerySetting(bool hideScenery, const GuideSteps& steps) {
  // Goes by the guide's steps and not by the records that exist, so the setting isn't limited to
  // steps that already have data.
  for (const engine::Guid step : steps.Steps()) GetStepData(step).SetHideScenery(hideScenery);
}

Model::Model(const GuideXML::Model& read, const GuideSteps& steps) : Name_(read.Name), id_(read.Id) {
  for (const GuideXML::Component& component : read.Components) Append(components_, component, *this);
  // An assembly with neither nodes nor groups gets no record, so positions in assemblies_ can
  // differ from those in the file.
  for (const GuideXML::Assembly& assembly : read.Assemblies)
    if (!assembly.Nodes.empty() || !assembly.NodeGroups.empty()) Append(assemblies_, assembly, *this, steps);
  for (const GuideXML::AnimatedModel& animated : read.AnimatedModels) Append(animatedModels_, animated, *this);
}

void Model::RemoveComponentFromData(const Component& record) {
  if (!Remove(components_, record)) Log::Error("Component not found");
}

void Model::RemoveAssemblyFromData(const Assembly& record) {
  if (!Remove(assemblies_, record)) Log::Error("Assembly not found");
}

void Model::RemoveAnimatedModelFromData(const AnimatedModelData& record) {
  if (!Remove(animatedModels_, record)) Log::Error("Animated model not found");
}

}  // namespace brindlow::Data
