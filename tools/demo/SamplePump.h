#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/math/Types.h"

namespace engine {

class Material;
class Mesh;

// A pump with its motor on a frame, at full scale: something to look at, point at and take apart.
class SamplePump : public Component {
 public:
  static SamplePump& Make(Vec3 place);

  // 0: as it stands; 1: every part moved away from its neighbours.
  void SetSpread(float spread);
  void SetTurning(bool isTurning) { isTurning_ = isTurning; }
  const std::vector<SceneObject*>& Parts() const { return parts_; }

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  struct Place {
    Vec3 home, away;
  };
  using Look = std::shared_ptr<Material>;

  SceneObject& Add(const char* name, std::shared_ptr<Mesh> mesh, const Look& look, Vec3 home, Vec3 away,
                   Vec3 angles = Vec3(0));
  void AddFrame(const Look& steel);
  void AddMotor(const Look& paint, const Look& steel, const Look& dark);
  void AddPump(const Look& paint, const Look& steel);
  void AddPipes(const Look& steel, const Look& red);

  std::vector<SceneObject*> parts_;
  std::vector<Place> places_;
  bool isTurning_ = false;
};

}  // namespace engine
