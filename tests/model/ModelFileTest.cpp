/*
 * Writes described models as bytes and reads them back, from a file with LoadModelFile or from
 * memory with ModelFileParser. Sound models must come back with equal values, and faulty ones must
 * fail with a message that names the fault. The fixture keeps one reader at a time, so results it
 * hands out are valid until the next read. Further tests cover cancelling, progress and reading in
 * a background routine.
 */
#include <unistd.h>

#include <gmock/gmock.h>

#include "BytesInMemory.h"
#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "model/file/LoadModelFile.h"
#include "model/file/ModelFileParser.h"
#include "ModelWriter.h"

namespace brindlow {
namespace {

using engine::Quat;
using engine::Vec3;
using samples::ModelDescription;
using State = LoadModelFile::EProcessingState;
using testing::HasSubstr;

class ModelFileTest : public testing::Test {
 protected:
  ~ModelFileTest() override { std::filesystem::remove(file_); }

  // Replacing the reader destroys the one before, and with it the result that an earlier call
  // returned a reference to.
  LoadModelFile& Read(const std::vector<uint8_t>& bytes) {
    samples::SaveFile(file_, bytes);
    reader_.emplace(file_.string());
    reader_->Load(false, {}, nullptr);
    return *reader_;
  }
  // The error text is added to the failure, since the state alone wouldn't tell why a sound file
  // was refused.
  const LoadModelFileResult& ReadSound(const std::vector<uint8_t>& bytes) {
    EXPECT_EQ(Read(bytes).State(), State::Completed) << reader_->Error();
    return reader_->Result();
  }
  std::string ReadFaulty(const std::vector<uint8_t>& bytes) {
    EXPECT_EQ(Read(bytes).State(), State::Failed);
    return reader_->Error();
  }

  // The process id keeps tests that run at the same time in several processes from writing to the
  // same file.
  std::filesystem::path file_ = testing::TempDir() + fmt::format("model-{}.bin", getpid());
  std::optional<LoadModelFile> reader_;
};

// A frame that holds two plates, one of them turned. Each plate has a mesh and holds a scan.
ModelDescription SmallModel() {
  samples::MeshDescription triangle{"Face", "Steel", {{0, 0, 0}, {0, 0.5f, 0}, {0.25f, 0, 0}}};
  triangle.normals.assign(3, {0, 0, -1});
  triangle.textures = {{0, 0}, {0, 1}, {1, 0}};
  triangle.indices = {0, 1, 2};
  samples::MeshDescription points{"Scan", "", {{0, 0, 0}, {1, 2, 3}}};
  // The second colour goes beyond the range from 0 to 1 on purpose, to show that it is clamped.
  points.colours = {{1, 0, 0.5f, 1}, {0, 2, -1, 0.25f}};

  ModelDescription model{"Frame"};
  model.parts = {{"Frame", {}, {"Plate 1", "Plate 2"}}, {"Plate", {triangle}, {"Cloud"}}, {"Points", {points}, {}}};
  // "Cloud" is described once but belongs to the part "Plate", so it appears under both plates.
  model.instances = {{"Plate 1", "Plate"},
                     {"Plate 2", "Plate", {0, 1, 2}, glm::angleAxis(glm::radians(90.0f), engine::kUp), Vec3(2)},
                     {"Cloud", "Points", {0, 0, 1}, engine::kNoRotation, {1, -1, 2}}};
  model.materials = {{"Steel", {0.5f, 0.25f, 1}, 0.05f, Vec3(0.5f), {}, 0.75f, {{"Texture", "a.png", {1, 2, 3}}}}};
  return model;
}

TEST_F(ModelFileTest, GivesBackWhatWasWritten) {
  // The length unit is passed on as it was written, and the positions and sizes read must be the
  // same for either one.
  for (float units : {1.0f, 1000.0f}) {
    ModelDescription model = SmallModel();
    model.units = units;
    auto& result = ReadSound(samples::WriteModel(model));
    auto& assembly = *result.Assembly();
    EXPECT_EQ(assembly.RootName(), "Frame");
    EXPECT_EQ(assembly.Units(), units);
    EXPECT_EQ(assembly.InstanceCount(), 5);  // the frame, two plates, a scan on each
    EXPECT_EQ(*assembly.GetInstances("Frame"), (std::vector<std::string>{"Plate 1", "Plate 2"}));
    // An unknown part gives a null pointer, not an empty list.
    EXPECT_EQ(assembly.GetInstances("Nothing"), nullptr);
    EXPECT_FALSE(assembly.HasChildren("Points"));
    auto& turned = *assembly.GetInstance("Plate 2");
    EXPECT_LT(glm::distance(turned.position, Vec3(0, 1, 2)), 1e-5f);
    // A quarter turn about the up axis takes forward to right.
    EXPECT_LT(glm::distance(turned.transform * engine::kForward, engine::kRight), 1e-5f);
    EXPECT_EQ(turned.scale, Vec3(2));
    EXPECT_EQ(assembly.GetInstance("Cloud")->scale, Vec3(1, -1, 2));

    auto& details = *result.Details();
    // Meshes are counted per part, not per placement: one for the plate and one for the scan,
    // although each is placed twice.
    EXPECT_EQ(details.TotalMeshes(), 2);
    auto& face = details.GetModel("Plate").objects[0];
    EXPECT_TRUE(face.HasFaces());
    EXPECT_EQ(face.data.parts[0].indexCount, 3u);
    EXPECT_LT(glm::distance(face.data.vertices[1].position, Vec3(0, 0.5f, 0)), 1e-6f);
    EXPECT_EQ(face.data.vertices[1].uv, engine::Vec2(0, 1));
    // Normals are packed into fewer bits, so they need a wider tolerance than positions.
    EXPECT_LT(glm::distance(engine::UnpackDirection(face.data.vertices[1].normal), Vec3(0, 0, -1)), 1e-2f);
    EXPECT_LT(glm::distance(face.data.bounds.Size(), Vec3(0.25f, 0.5f, 0)), 1e-6f);
    auto& scan = details.GetModel("Points").objects[0];
    EXPECT_FALSE(scan.HasFaces());
    // The scan was written without indices and gets one for each of its two points.
    EXPECT_EQ(scan.data.indices.size(), 2u);
    // Channels are scaled to 255 and rounded: 0.5 gives 127.5 and so 128. In the second colour 2
    // becomes 255, -1 becomes 0, and 0.25 gives 63.75 and so 64.
    EXPECT_EQ(scan.data.vertices[0].color, (engine::Color32{255, 0, 128, 255}));
    EXPECT_EQ(scan.data.vertices[1].color, (engine::Color32{0, 255, 0, 64}));

    auto& steel = details.GetMaterialDefinition("Steel");
    // The material was written with an opacity of 0.05, which is raised to 0.1.
    EXPECT_EQ(steel.diffuse, (engine::Color{0.5f, 0.25f, 1, 0.1f}));  // never quite invisible
    EXPECT_EQ(steel.shininess, 0.75f);
    EXPECT_EQ(steel.FindMapFile("Texture")->bytes, (std::vector<uint8_t>{1, 2, 3}));
  }
}

TEST_F(ModelFileTest, ReadsOlderVersions) {
  // Version 1 has neither texture coordinates nor map files, and version 2 has both. A missing
  // feature must show as absent, not as an error.
  auto& first = ReadSound(samples::WriteModel(SmallModel(), 1));
  EXPECT_FALSE(first.Details()->GetModel("Plate").objects[0].hasTextures);
  EXPECT_FALSE(first.Details()->GetMaterialDefinition("Steel").HasMapFiles());
  auto& second = ReadSound(samples::WriteModel(SmallModel(), 2));
  EXPECT_TRUE(second.Details()->GetModel("Plate").objects[0].hasTextures);
  EXPECT_TRUE(second.Details()->GetMaterialDefinition("Steel").HasMapFiles());
}

TEST_F(ModelFileTest, NamesWhatIsWrong) {
  const float kNoNumber = std::numeric_limits<float>::quiet_NaN();
  struct Case {
    const char* text;
    std::function<void(ModelDescription&)> damage;
  };
  // Each case damages a sound model in one place. With three vertices the highest index is 2, so 3
  // is the first one beyond, and 0xFFFFFFFF would pass as -1 if it were taken as signed. Two
  // indices make no whole triangle. In the last two cases "Cloud" closes a loop, once through the
  // frame and once directly within the plate.
  const Case cases[] = {
      {"'Face' has an index beyond", [](auto& m) { m.parts[1].meshes[0].indices[1] = 3; }},
      {"'Face' has an index beyond", [](auto& m) { m.parts[1].meshes[0].indices[1] = 0xFFFFFFFF; }},
      {"'Face' has an index count", [](auto& m) { m.parts[1].meshes[0].indices.pop_back(); }},
      {"'Face' has another number of normals", [](auto& m) { m.parts[1].meshes[0].normals.pop_back(); }},
      {"'Scan' has positions", [&](auto& m) { m.parts[2].meshes[0].positions[1].y = kNoNumber; }},
      {"not finite", [&](auto& m) { m.instances[1].position.x = kNoNumber; }},
      {"'Cloud' has a scale of zero", [](auto& m) { m.instances[2].scale.y = 0; }},
      {"length unit", [](auto& m) { m.units = 0; }},
      {"length unit", [](auto& m) { m.units = -1; }},
      {"'Plate 1' is there twice", [](auto& m) { m.instances[1].key = "Plate 1"; }},
      {"'Frame' contains itself", [](auto& m) { m.instances[2].part = "Frame"; }},
      {"'Plate' contains itself", [](auto& m) { m.instances[2].part = "Plate"; }},
  };
  for (auto& [text, damage] : cases) {
    ModelDescription model = SmallModel();
    damage(model);
    EXPECT_THAT(ReadFaulty(samples::WriteModel(model)), HasSubstr(text));
  }
  EXPECT_EQ(ReadFaulty({}), "The model file '" + file_.string() + "' is empty");
  // An unknown version is reported before anything behind it is read, while a known one with
  // nothing behind it ends too early.
  EXPECT_EQ(ReadFaulty({4, 0, 0}),
            file_.string() + " could not be processed: this program doesn't know its format, version 4");
  EXPECT_THAT(ReadFaulty({3}), HasSubstr("ends too early"));
  // A path that leads to no file is refused by the constructor, before there is a state to ask
  // for.
  EXPECT_THROW(LoadModelFile(""), std::invalid_argument);
  EXPECT_THROW(LoadModelFile("/no/such/file"), std::invalid_argument);
}

// Levels that each place the one below several times make a small file of any number of parts.
TEST_F(ModelFileTest, RefusesStructuresThatGrowWithoutBound) {
  // Part "0" places part "1" the given number of times, and so on. The last level has no part of
  // its own and ends the chain.
  auto nested = [](int levels, int times) {
    ModelDescription model{"0"};
    for (int level = 0; level < levels; level++) {
      model.parts.push_back({std::to_string(level)});
      for (int i = 0; i < times; i++) {
        std::string key = fmt::format("{} in {}", i, level);
        model.parts.back().children.push_back(key);
        model.instances.push_back({key, std::to_string(level + 1)});
      }
    }
    return samples::WriteModel(model);
  };
  // Nine levels of ten take 90 instances in the file but would place 1,111,111,111. The chain of
  // 100,000 levels places few parts, yet would be too deep for code that descends by recursion.
  // Five levels of ten are within the limits: 1 + 10 + 100 + 1,000 + 10,000 + 100,000 = 111,111.
  EXPECT_THAT(ReadFaulty(nested(9, 10)), HasSubstr("places more than"));
  EXPECT_THAT(ReadFaulty(nested(100'000, 1)), HasSubstr("levels deep"));
  EXPECT_EQ(ReadSound(nested(5, 10)).Assembly()->InstanceCount(), 111'111);
}

TEST_F(ModelFileTest, DoesNotTurnPartsWhoseDirectionsSpanNoPlane) {
  const std::vector<uint8_t> sound = samples::WriteModel(SmallModel());
  const Vec3 up = engine::kUp;  // of "Plate 2", the only part that is turned; its forward direction follows
  auto* stored = reinterpret_cast<const uint8_t*>(&up);
  // Finds the stored direction by its bytes, so the test needs no knowledge of the offsets in the
  // file.
  auto place = std::search(sound.begin(), sound.end(), stored, stored + sizeof(up)) - sound.begin();
  // A zero vector, one along up and one against it: none spans a plane with up, so no rotation
  // follows from them and the part must stay unturned.
  for (Vec3 forward : {Vec3(0), Vec3(0, 2, 0), Vec3(0, -1, 0)}) {
    std::vector<uint8_t> changed = sound;
    std::memcpy(changed.data() + place + sizeof(up), &forward, sizeof(forward));
    EXPECT_EQ(ReadSound(changed).Assembly()->GetInstance("Plate 2")->transform, engine::kNoRotation);
  }
}

TEST(ModelFileParserTest, SurvivesCutAndChangedFiles) {
  auto parse = [](const std::vector<uint8_t>& bytes) {
    ReadProgress progress(1, nullptr);
    ModelFileParser(BytesInMemory(bytes), false, {}, progress).Parse();
  };
  const std::vector<uint8_t> sound = samples::WriteModel(SmallModel());
  // Every shorter length must fail, so the parser may not accept a file that lacks even its last
  // byte.
  for (size_t length = 0; length < sound.size(); length++) {
    EXPECT_THROW(parse({sound.begin(), sound.begin() + static_cast<ptrdiff_t>(length)}), std::runtime_error) << length;
  }
  for (size_t i = 0; i < sound.size(); i++) {
    // A fresh copy for each position, so that exactly one byte differs from the sound file.
    std::vector<uint8_t> changed = sound;
    // Some values leave the file readable, so success is accepted as well. Each position also gets
    // its original value once.
    for (int value = 0; value < 256; value++) {
      changed[i] = static_cast<uint8_t>(value);
      try {
        parse(changed);
      } catch (const std::runtime_error&) {  // a clear failure; a crash, a hang or any other exception is a fault
      }
    }
  }
}

TEST_F(ModelFileTest, TellsRisingProgressAndStops) {
  ModelDescription model = SmallModel();
  // A million points make the file long enough for more than four progress reports.
  model.parts[2].meshes[0].positions.resize(1'000'000);
  samples::SaveFile(file_, samples::WriteModel(model));

  std::vector<int> progress;
  LoadModelFile reader(file_.string());
  reader.Load(false, {}, [&](int percent) { progress.push_back(percent); });
  EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
  EXPECT_EQ(progress.front(), 0);
  EXPECT_EQ(progress.back(), 100);
  EXPECT_GT(progress.size(), 4u);

  // The stop is requested from within the progress handler: at the first report, early on and past
  // the middle. No partial result may be handed out in any of these cases.
  for (int stopAt : {0, 10, 60}) {
    std::stop_source cancel;
    LoadModelFile stopped(file_.string());
    stopped.Load(false, cancel.get_token(), [&](int percent) {
      if (percent >= stopAt) cancel.request_stop();
    });
    EXPECT_EQ(stopped.State(), State::Cancelled);
    EXPECT_EQ(stopped.Result().Details(), nullptr);
  }
}

// File name and token are taken by value because the routine goes on after the call has returned.
// The two pointers must outlive it, which the test ensures by waiting for its end.
engine::Routine ReadInRoutine(std::string file, std::stop_token cancel, std::vector<int>* progress, std::string* end) {
  LoadModelFile reader(file);
  try {
    auto result = co_await reader.LoadModelAsync(false, cancel, [progress](int percent) {
      // The file is read in the background, but progress has to arrive on the main thread.
      EXPECT_TRUE(engine::IsMainThread());
      progress->push_back(percent);
    });
    *end = result.Assembly()->RootName();
  } catch (const std::exception& failure) {
    *end = failure.what();
  }
}

TEST_F(ModelFileTest, ReadsInTheBackground) {
  engine::World world;
  samples::SaveFile(file_, samples::WriteModel(SmallModel()));
  std::stop_source cancelled;
  // Stopped before the routine begins, so the second round must end with an exception whose text
  // is "Cancelled".
  cancelled.request_stop();
  for (auto& [cancel, expected] : {std::pair{std::stop_token(), "Frame"}, {cancelled.get_token(), "Cancelled"}}) {
    std::vector<int> progress;
    std::string end;
    auto routine = engine::StartRoutine(ReadInRoutine(file_.string(), cancel, &progress, &end));
    while (routine.IsRunning()) world.RunFrame(0.01);
    EXPECT_EQ(end, expected);
    // Progress reaches 100 exactly when the load wasn't cancelled. It may be empty otherwise, so
    // that is checked before the last value is taken.
    EXPECT_EQ(!progress.empty() && progress.back() == 100, !cancel.stop_requested());
  }
}

}  // namespace
}  // namespace brindlow
