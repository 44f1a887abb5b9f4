// Writes model files to look at and to test with.
#include <cstdio>

#include "BracketPmi.h"
#include "Drive.h"
#include "GreyShapes.h"
#include "Hall.h"
#include "Machines.h"
#include "Plant.h"
#include "Small.h"
#include "Workshop.h"

namespace samples {
namespace {

using Bytes = std::vector<uint8_t>;

// A model whose only part holds itself.
Bytes EndlessModel() {
  ModelDescription model = Bracket();
  model.parts[0].children = {"Inner bracket"};
  // The child instance points back to the root, so a reader that follows children without a check
  // never comes to an end.
  model.instances = {{"Inner bracket", model.root}};
  return WriteModel(model);
}

Bytes ModelWithBadIndex() {
  ModelDescription model = Bracket();
  // Needs a mesh of at least 11 indices, as [] does not check. Index 10 is the second corner of
  // the fourth triangle (10 = 3 * 3 + 1).
  model.parts[0].meshes[0].indices[10] = 0x00FFFFFF;
  return WriteModel(model);
}

Bytes CutModel() {
  Bytes bytes = WriteModel(Bracket());
  bytes.resize(bytes.size() / 2);
  return bytes;
}

// One of the hall's machines by itself, for component libraries.
template <void (*Add)(ModelMaker&)>
Bytes Machine(const char* part) {
  ModelMaker model(part, 1000);
  Add(model);
  return WriteModel(model.Finish());
}

struct Sample {
  // Both the name to give on the command line and the path below the output folder, so it may hold
  // a slash.
  const char* name;
  const char* content;
  // A plain function pointer: lambdas without captures convert to it, the table can stay
  // constexpr, and no model is built until it is called.
  Bytes (*make)();
  bool isLarge = false;
};

constexpr Sample kSamples[] = {
    {"gearbox", "a gear unit with its motor", [] { return WriteModel(Gearbox()); }},
    {"bracket", "a single part", [] { return WriteModel(Bracket()); }},
    {"bracket-pmi/pmi.xml", "its dimensions, datums and tolerances", BracketPmi},
    {"hall", "a production hall to walk in", [] { return WriteModel(Hall()); }},
    {"grey-shapes", "an engine block and a room, all in one grey", [] { return WriteModel(GreyShapes()); }},
    {"scan", "a set of 600,000 points", [] { return WriteModel(Scan()); }},
    {"hall.pts", "a laser scan of the hall", HallScan},
    {"machining-centre", "a machine tool", [] { return Machine<AddMachiningCentre>("Machining centre"); }},
    {"robot-cell", "a robot behind its fence", [] { return Machine<AddRobotCell>("Robot cell"); }},
    {"conveyor", "5 m of roller conveyor", [] { return Machine<AddConveyor>("Conveyor"); }},
    {"tank-plant", "two tanks with pump and pipes", [] { return Machine<AddTankPlant>("Tank plant"); }},
    {"Pump_Assy", "a pump with its motor, for the tutorial", [] { return Machine<AddPump>("Pump"); }},
    {"pallet-rack", "a rack with pallets", [] { return Machine<AddPalletRack>("Pallet rack"); }},
    {"workbench", "a workbench", [] { return Machine<AddWorkbench>("Workbench"); }},
    {"desk", "a desk with its screen", [] { return Machine<AddDesk>("Desk"); }},
    {"switch-cabinet", "a switch cabinet", [] { return Machine<AddCabinet>("Switch cabinet"); }},
    {"safety-fence", "2 m of fence", [] { return Machine<AddSafetyFence>("Safety fence"); }},
    {"loaded-pallet", "a pallet with cartons", [] { return Machine<AddLoadedPallet>("Loaded pallet"); }},
    {"tool-trolley", "a tool trolley", [] { return Machine<AddToolTrolley>("Tool trolley"); }},
    {"workshop", "a scenery of plain blocks", [] { return WriteModel(Workshop()); }},
    {"workshop-ungroup/ungroup.xml", "which of them have details", WorkshopUngroup},
    {"workshop-ungroup/workbench", "one detail", [] { return Machine<AddWorkbench>("Workbench"); }},
    {"workshop-ungroup/tool-trolley", "the other", [] { return Machine<AddToolTrolley>("Tool trolley"); }},
    {"plant", "20,000 parts of 10 million triangles; written only when named", [] { return WriteModel(Plant()); },
     true},
    {"bracket-v1", "the bracket in version 1 of the format", [] { return WriteModel(Bracket(), 1); }},
    {"gearbox-v2", "the gear unit in version 2", [] { return WriteModel(Gearbox(), 2); }},
    {"damaged-cut", "half of a file", CutModel},
    {"damaged-index", "a triangle beyond the vertices", ModelWithBadIndex},
    {"damaged-endless", "a part that holds itself", EndlessModel},
    {"damaged-version", "of a version to come",
     [] {
       return Bytes{4, 0, 0, 0, 0};
     }},
};

bool IsWanted(const Sample& sample, const std::vector<std::string>& names) {
  if (names.empty()) return !sample.isLarge;
  // A large sample is written too once it is named.
  return std::find(names.begin(), names.end(), sample.name) != names.end();
}

int Run(const std::filesystem::path& folder, const std::vector<std::string>& names) {
  // All names are checked before anything is written, so a typing error in the last one leaves no
  // half-done folder. Case counts: "pump_assy" does not match "Pump_Assy".
  for (auto& name : names) {
    auto isIt = [&](const Sample& sample) { return name == sample.name; };
    if (std::none_of(std::begin(kSamples), std::end(kSamples), isIt)) {
      fmt::print(stderr, "No sample is called {}\n", name);
      return 1;
    }
  }
  // Going through the table and not the names means that a name given twice is written once, in
  // the order of the table.
  for (const Sample& sample : kSamples) {
    std::filesystem::path file = folder / sample.name;
    // "hall" becomes "hall.bin", while "hall.pts" and "bracket-pmi/pmi.xml" stay as they are. A
    // dot in a new name would count as an extension and keep ".bin" off.
    if (!file.has_extension()) file += ".bin";
    if (!IsWanted(sample, names)) continue;
    // Names with a slash need their subfolder first; a folder that already exists is no error.
    std::filesystem::create_directories(file.parent_path());
    // Samples are made one at a time, and the bytes are freed before the next. If one throws, the
    // files before it stay on disk.
    SaveFile(file, sample.make());
  }
  return 0;
}

void PrintUsage() {
  fmt::print(stderr, "usage: sample-models OUTPUT_FOLDER [name...]\n\n");
  // Shorter names are padded to 16 characters; longer ones are not cut but push their text to the
  // right.
  for (const Sample& sample : kSamples) fmt::print(stderr, "  {:16} {}\n", sample.name, sample.content);
}

}  // namespace
}  // namespace samples

int main(int count, char** arguments) {
  // The count is tested first, so a missing argument is not read. A leading dash, as in "--help",
  // shows the usage instead of becoming a folder name.
  if (count < 2 || arguments[1][0] == '-') {
    samples::PrintUsage();
    return 1;
  }
  try {
    // The names start at argument 2. With a folder alone the range is empty, which selects every
    // sample that is not large.
    return samples::Run(arguments[1], {arguments + 2, arguments + count});
  } catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
  }
}
