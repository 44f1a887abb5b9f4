/*
 * Sends the pose of a section plane or sphere to the shaders as global values, and keeps the
 * matching clip keyword on while enabled. The last pose sent is remembered, so an object at rest
 * sends nothing. A new radius clears that memory, which makes the next render send position and
 * radius together.
 */
#include "manipulation/sectioning/SectionUpdater.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Material.h"

namespace brindlow {

using engine::ShaderGlobals;
using engine::Vec4;

COMPONENT(SectionUpdater, FIELD(plane_), FIELD(shell_), FIELD(sectionerType_), FIELD(sphereRadius_),
          METHOD(IncreaseSphereSize), METHOD(DecreaseSphereSize))

namespace {

// None would also give the sphere's keyword, so callers rule it out first.
const char* KeywordOf(SectionUpdater::Type type) {
  return type == SectionUpdater::Type::Plane ? "CLIP_PLANE" : "CLIP_SPHERE";
}

}  // namespace

void SectionUpdater::OnEnable() {
  if (sectionerType_ != Type::None) ShaderGlobals::EnableKeyword(KeywordOf(sectionerType_));
  // The radius stays the same, but the call clears the remembered pose. The update below therefore
  // sends even if nothing moved, which matters because another updater may have written the same
  // globals meanwhile.
  SetSphereRadius(sphereRadius_);
  OnBeforeRender();
}

void SectionUpdater::OnDisable() {
  if (sectionerType_ != Type::None) ShaderGlobals::DisableKeyword(KeywordOf(sectionerType_));
}

void SectionUpdater::SetSphereRadius(float metres) {
  sphereRadius_ = std::max(metres, 0.0f);
  // The scale equals the diameter, so a radius of 0.5 gives a scale of 1.
  if (shell_) shell_->SetLocalScale(engine::Vec3(2 * sphereRadius_));
  sentPose_.reset();
}

void SectionUpdater::OnBeforeRender() {
  const engine::SceneObject& tracked = plane_ ? *plane_ : Owner();
  const engine::Pose pose{tracked.Position(), tracked.Rotation()};
  if (sentPose_ && engine::AreEqual(pose.position, sentPose_->position) &&
      engine::AreEqual(pose.rotation, sentPose_->rotation))
    return;
  sentPose_ = pose;
  ShaderGlobals::SetVector("_SectionPoint", Vec4(pose.position, 0));
  if (sectionerType_ == Type::Sphere) ShaderGlobals::SetFloat("_Radius", sphereRadius_);
  if (sectionerType_ != Type::Plane) return;
  // Negated, so that it points to the side that is cut away.
  ShaderGlobals::SetVector("_SectionPlane", Vec4(-tracked.Forward(), 0));
  ShaderGlobals::SetVector("_SectionPlane2", Vec4(-tracked.Right(), 0));
}

}  // namespace brindlow
