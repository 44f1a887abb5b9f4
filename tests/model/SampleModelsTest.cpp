/*
 * Loads each sample model through LoadModelFile and compares the error text and the number of
 * instances with what the table expects.
 */
#include <gmock/gmock.h>

#include "model/file/LoadModelFile.h"

namespace brindlow {
namespace {

TEST(SampleModelsTest, AreReadAsTheyAreMeant) {
  struct Sample {
    const char* name;
    int nodes;  // 0: damaged
    const char* error = "";
  };
  const Sample samples[] = {{"gearbox", 98},
                            {"gearbox-v2", 98},
                            {"bracket", 1},
                            {"bracket-v1", 1},
                            {"hall", 656},
                            {"scan", 2},
                            {"damaged-cut", 0, "beyond its end"},
                            {"damaged-index", 0, "'Casting' has an index beyond its vertices"},
                            {"damaged-endless", 0, "'Bracket' contains itself"},
                            {"damaged-version", 0, "could not be processed"}};
  // A sample's name gives its file in the build folder and is added to a failed check, so that the
  // message tells which sample it was.
  for (const Sample& sample : samples) {
    LoadModelFile file(fmt::format("{}/samples/{}.bin", BINARY_FOLDER, sample.name));
    file.Load(true, {}, nullptr);
    EXPECT_THAT(file.Error(), testing::HasSubstr(sample.error)) << sample.name;
    auto& assembly = file.Result().Assembly();
    // A model that could not be read has no assembly, which counts as 0 nodes here.
    EXPECT_EQ(assembly ? assembly->InstanceCount() : 0, sample.nodes) << sample.name;
  }
}

}  // namespace
}  // namespace brindlow
