/*
 * Turns the first skinned mesh of a binary glTF file into the engine's mesh, skin, joints and
 * poses. A GlbReader parses the bytes, then reads joints, primitives and animations in that order,
 * and Numbers checks each accessor before its values are used. Everything is mirrored along z on
 * the way, which also changes rotations, matrices and the order of a triangle's corners. Whatever
 * doesn't fit ends the read with a DataError. SkinFile then takes over the data and works out
 * bounds for each joint.
 */
#include "engine/render/SkinFile.h"

#include <cstring>

#include <fmt/format.h>
#include <tiny_gltf.h>
#include <glm/gtc/type_ptr.hpp>

#include "engine/data/Bytes.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/scene/Assets.h"

namespace engine {
namespace {

// Files have z towards the viewer, and corners counter-clockwise.
template <class Number>
Vec3 ToVector(const Number* xyz) {
  return Vec3(xyz[0], xyz[1], -xyz[2]);
}

template <class Number>
Quat ToRotation(const Number* xyzw) {
  // The file stores x, y, z, w, while glm's constructor takes w first. Mirroring along z turns the
  // sense of rotations about x and y, so those two parts change sign and z and w stay.
  return glm::normalize(Quat(glm::dquat(xyzw[3], -xyzw[0], -xyzw[1], xyzw[2])));
}

Mat4 ToMatrix(const double* columns) {
  Mat4 mirror(1);
  mirror[2][2] = -1;
  // The mirror is its own inverse: the right one takes an engine position back to the file's axes,
  // the left one brings the result into the engine's.
  return mirror * Mat4(glm::make_mat4(columns)) * mirror;
}

template <class T>
const T& At(const std::vector<T>& list, int index, const char* what) {
  // glTF indices that are left out arrive as -1, so this also refuses a reference that is missing.
  if (index < 0 || index >= std::ssize(list)) throw DataError(fmt::format("there is no {} {}", what, index));
  return list[index];
}

template <class T>
double Load(const uint8_t* bytes, bool isNormalised) {
  T value;
  // Copied rather than cast, because the bytes need not be aligned for T.
  std::memcpy(&value, bytes, sizeof value);
  // Normalised whole numbers stand for 0..1: a byte of 255 becomes 1, and 51 becomes 0.2.
  return isNormalised ? static_cast<double>(value) / std::numeric_limits<T>::max() : value;
}

// A double holds each of these types exactly, 32-bit indices included, so one path serves
// positions, weights and indices.
double LoadNumber(const uint8_t* bytes, const tinygltf::Accessor& accessor) {
  switch (accessor.componentType) {
    case TINYGLTF_COMPONENT_TYPE_FLOAT:
      return Load<float>(bytes, false);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
      return Load<uint8_t>(bytes, accessor.normalized);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
      return Load<uint16_t>(bytes, accessor.normalized);
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
      return Load<uint32_t>(bytes, false);
    default:
      throw DataError("an accessor has an unsupported component type");
  }
}

// Good for one Read, which moves the collected data out.
class GlbReader {
 public:
  explicit GlbReader(std::span<const uint8_t> bytes) {
    std::string error, warning;
    if (!tinygltf::TinyGLTF().LoadBinaryFromMemory(&model_, &error, &warning, bytes.data(),
                                                   static_cast<unsigned>(bytes.size())))
      throw DataError(error.empty() ? "it is no binary glTF file" : error);
  }

  SkinFileData Read() {
    const auto node = std::ranges::find_if(model_.nodes, [](const tinygltf::Node& n) { return n.skin >= 0; });
    if (node == model_.nodes.end()) throw DataError("there is no skinned mesh");
    // Joints come first: ReadPart checks bone numbers against their count, and ReadPose starts
    // from their rest poses.
    ReadJoints(At(model_.skins, node->skin, "skin"));
    for (const tinygltf::Primitive& primitive : At(model_.meshes, node->mesh, "mesh").primitives) ReadPart(primitive);
    for (const tinygltf::Animation& animation : model_.animations) ReadPose(animation);
    data_.mesh = MeshData::Take(std::move(vertices_), std::move(indices_), std::move(parts_));
    data_.mesh.Check();
    if (!data_.mesh.fault.empty()) throw DataError(data_.mesh.fault);
    return std::move(data_);
  }

 private:
  // `width` numbers for each element, of which there is at least one.
  std::vector<double> Numbers(int accessorIndex, int width) const {
    const tinygltf::Accessor& accessor = At(model_.accessors, accessorIndex, "accessor");
    const tinygltf::BufferView& view = At(model_.bufferViews, accessor.bufferView, "buffer view");
    const std::vector<uint8_t>& buffer = At(model_.buffers, view.buffer, "buffer").data;
    const int stride = accessor.ByteStride(view);
    if (stride <= 0 || accessor.sparse.isSparse || tinygltf::GetNumComponentsInType(accessor.type) != width)
      throw DataError(fmt::format("accessor {} has the wrong form", accessorIndex));
    const size_t size = tinygltf::GetComponentSizeInBytes(accessor.componentType);
    const size_t most = buffer.size();
    // Count and offsets are compared with the buffer's size first, so that a huge one is refused
    // before it enters the sum. The last element needs only its own bytes, not a whole stride: 3
    // elements of 12 bytes at a stride of 32 take 2 * 32 + 12 = 76. A count of 0 would wrap in
    // count - 1, and callers rely on a first element.
    if (accessor.count == 0 || accessor.count > most || view.byteOffset > most || accessor.byteOffset > most ||
        view.byteOffset + accessor.byteOffset + (accessor.count - 1) * stride + width * size > most)
      throw DataError(fmt::format("accessor {} does not lie within its buffer", accessorIndex));

    const uint8_t* first = buffer.data() + view.byteOffset + accessor.byteOffset;
    std::vector<double> numbers;
    numbers.reserve(accessor.count * width);
    for (size_t i = 0; i < accessor.count; ++i)
      for (int k = 0; k < width; ++k) numbers.push_back(LoadNumber(first + i * stride + k * size, accessor));
    if (!std::ranges::all_of(numbers, [](double number) { return std::isfinite(number); }))
      throw DataError(fmt::format("accessor {} holds what is no number", accessorIndex));
    return numbers;
  }

  // Bones are numbered by their place in the skin's list, not by node: with joints 7, 4, 9, node 4
  // is joint 1. Nodes outside the list give -1.
  int JointOf(int node) const {
    const auto found = std::ranges::find(jointNodes_, node);
    return found == jointNodes_.end() ? -1 : static_cast<int>(found - jointNodes_.begin());
  }

  void ReadJoints(const tinygltf::Skin& skin) {
    jointNodes_ = skin.joints;
    const std::vector<double> matrices = Numbers(skin.inverseBindMatrices, 16);
    if (matrices.size() != jointNodes_.size() * 16) throw DataError("the bind matrices don't match the joints");
    // Sized before the loop, since a joint writes its index into the entries of children further
    // on.
    data_.joints.resize(jointNodes_.size());
    for (int i = 0; i < std::ssize(jointNodes_); ++i) {
      const tinygltf::Node& node = At(model_.nodes, jointNodes_[i], "node");
      SkinFileData::Joint& joint = data_.joints[i];
      joint.name = node.name;
      if (node.translation.size() == 3) joint.rest.position = ToVector(node.translation.data());
      if (node.rotation.size() == 4) joint.rest.rotation = ToRotation(node.rotation.data());
      data_.meshToBones.push_back(ToMatrix(&matrices[i * 16]));
      for (const int child : node.children) {
        // Parents must precede their children, so that one pass in list order meets each parent
        // first. Children that are no joints give -1 and fall through both branches.
        if (JointOf(child) > i)
          data_.joints[JointOf(child)].parent = i;
        else if (JointOf(child) >= 0)
          throw DataError("a joint is listed before its parent");
      }
    }
  }

  void ReadPart(const tinygltf::Primitive& primitive) {
    if (primitive.mode != TINYGLTF_MODE_TRIANGLES) throw DataError("a primitive is not made of triangles");
    const auto attribute = [&](const char* name, int width) {
      if (!primitive.attributes.contains(name)) throw DataError(fmt::format("a primitive has no {}", name));
      return Numbers(primitive.attributes.at(name), width);
    };
    const std::vector<double> positions = attribute("POSITION", 3), normals = attribute("NORMAL", 3),
                              joints = attribute("JOINTS_0", 4), weights = attribute("WEIGHTS_0", 4);
    // Taken before this primitive's vertices are added: its indices count from 0 and are moved up
    // by this much.
    const size_t count = positions.size() / 3, firstVertex = vertices_.size();
    if (normals.size() != count * 3 || joints.size() != count * 4 || weights.size() != count * 4)
      throw DataError("the attributes of a primitive differ in length");
    for (size_t i = 0; i < count; ++i) {
      vertices_.push_back(
          {.position = ToVector(&positions[i * 3]), .normal = PackDirection(ToVector(&normals[i * 3]))});
      // Grows in step with vertices_, so that one index serves both.
      Skin::BoneWeights& vertex = data_.boneWeights.emplace_back();
      for (size_t k = 0; k < 4; ++k) {
        vertex.bones[k] = static_cast<uint16_t>(Index(joints[i * 4 + k], data_.joints.size()));
        vertex.weights[k] = static_cast<float>(weights[i * 4 + k]);
      }
    }

    const std::vector<double> corners = Numbers(primitive.indices, 1);
    // Leftover corners that make no triangle are dropped, as in the loop below: 8 corners count as
    // 6.
    parts_.push_back({static_cast<uint32_t>(indices_.size()), static_cast<uint32_t>(corners.size() / 3 * 3)});
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
      for (const size_t corner : {i, i + 2, i + 1})
        indices_.push_back(static_cast<uint32_t>(firstVertex + Index(corners[corner], count)));
  }

  static size_t Index(double number, size_t count) {
    // Numbers has already refused NaN, which would pass both comparisons.
    if (number < 0 || number >= static_cast<double>(count))
      throw DataError(fmt::format("index {} is out of range: there are {}", number, count));
    return static_cast<size_t>(number);
  }

  void ReadPose(const tinygltf::Animation& animation) {
    SkinFileData::NamedPose& pose = data_.poses.emplace_back();
    pose.name = animation.name;
    // Joints that the animation doesn't move keep their rest pose.
    for (const SkinFileData::Joint& joint : data_.joints) pose.joints.push_back(joint.rest);
    for (const tinygltf::AnimationChannel& channel : animation.channels) {
      const int joint = JointOf(channel.target_node);
      if (joint < 0) continue;
      const tinygltf::AnimationSampler& sampler = At(animation.samplers, channel.sampler, "sampler");
      // Cubic samplers store a tangent ahead of each value, so the first numbers would not be the
      // first key.
      if (sampler.interpolation == "CUBICSPLINE") throw DataError("cubic animations are not supported");
      // Numbers reads and checks all keys, but only the first four values, the first key, are
      // used.
      if (channel.target_path == "rotation")
        pose.joints[joint].rotation = ToRotation(Numbers(sampler.output, 4).data());
      if (channel.target_path == "translation")
        pose.joints[joint].position = ToVector(Numbers(sampler.output, 3).data());
    }
  }

  tinygltf::Model model_;
  std::vector<int> jointNodes_;
  SkinFileData data_;
  std::vector<Vertex> vertices_;
  std::vector<uint32_t> indices_;
  std::vector<MeshPart> parts_;
};

SkinFileData ReadAsset(const std::string& name) {
  return ReadGlb(AsBytes(ReadFile(Assets::Folder() / name)));
}

std::shared_ptr<SkinFile> LoadAsset(const std::string& name) {
  return std::make_shared<SkinFile>(name, ReadAsset(name));
}

// Goes through the whole read and drops the result, so a file is checked by the same rules as when
// it is loaded.
std::string FindFault(const std::string& name) {
  ReadAsset(name);  // throws it
  return {};
}

ASSET(SkinFile, LoadAsset, FindFault);

}  // namespace

SkinFileData ReadGlb(std::span<const uint8_t> bytes) {
  return GlbReader(bytes).Read();
}

// joints is declared before jointBounds and therefore already filled when its size is taken;
// data.joints has been moved from by then.
SkinFile::SkinFile(const std::string& name, SkinFileData data)
    : mesh(std::make_shared<Mesh>(name, std::move(data.mesh))),
      skin(std::make_shared<Skin>()),
      joints(std::move(data.joints)),
      poses(std::move(data.poses)),
      jointBounds(joints.size()) {
  skin->boneWeights = std::move(data.boneWeights);
  skin->meshToBones = std::move(data.meshToBones);
  for (size_t i = 0; i < skin->boneWeights.size(); ++i) {
    const Skin::BoneWeights& vertex = skin->boneWeights[i];
    // The bone with the largest weight, the first one on a tie: bones 3, 7, 1, 0 with weights 0.2,
    // 0.5, 0.3, 0 give joint 7. Each vertex thus grows the bounds of one joint only, and a joint
    // that leads no vertex keeps its initial bounds.
    const uint16_t joint = vertex.bones[std::ranges::max_element(vertex.weights) - vertex.weights];
    jointBounds[joint].Grow(Vec3(skin->meshToBones[joint] * Vec4(mesh->Vertices()[i].position, 1)));
  }
}

}  // namespace engine
