#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/render/SkinnedMeshRenderer.h"

namespace engine {

// What a binary glTF file says of its first skinned mesh, in the engine's axes.
struct SkinFileData {
  struct Joint {
    std::string name;
    int parent = -1;  // index of a joint; -1: none
    Pose rest;        // below its parent
  };
  struct NamedPose {  // the first key of an animation
    std::string name;
    std::vector<Pose> joints;
  };

  MeshData mesh;  // a part for each primitive
  std::vector<Skin::BoneWeights> boneWeights;
  std::vector<Mat4> meshToBones;
  std::vector<Joint> joints;
  std::vector<NamedPose> poses;
};

// Materials, morph targets, scaled joints and nodes that are no joints are not read. Any thread. Throws DataError.
SkinFileData ReadGlb(std::span<const uint8_t> bytes);

// The asset of such a file: file="figures/Worker.glb".
class SkinFile : public Object {
 public:
  SkinFile(const std::string& name, SkinFileData data);

  std::shared_ptr<Mesh> mesh;
  std::shared_ptr<Skin> skin;
  std::vector<SkinFileData::Joint> joints;
  std::vector<SkinFileData::NamedPose> poses;
  std::vector<Bounds> jointBounds;  // of the vertices that follow each joint most, in its space
};

}  // namespace engine
