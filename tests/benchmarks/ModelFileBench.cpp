#include <filesystem>
#include <fstream>
#include <memory>

#include "Bench.h"
#include "model/file/LoadModelFile.h"

namespace {

const char* const kPlant = SAMPLES_FOLDER "/plant.bin";  // 20,000 parts of 10 million triangles

// The least that any reader does: the bytes read, and copied once into fresh memory.
void ReadAndCopy() {
  const size_t size = std::filesystem::file_size(kPlant);
  const std::unique_ptr<char[]> bytes(new char[size]), copy(new char[size]);
  std::ifstream(kPlant, std::ios::binary).read(bytes.get(), static_cast<std::streamsize>(size));
  std::memcpy(copy.get(), bytes.get(), size);
  bench::Use(copy[size / 2]);
}

}  // namespace

FIGURES(ModelFile, {"model.read", "times a plain copy", 1}) {
  const double plain = bench::BestOf(3, ReadAndCopy);
  const double read = bench::BestOf(3, [] {
    brindlow::LoadModelFile file(kPlant);
    file.Load(true, {}, nullptr);
    bench::Use(file.State());
  });
  bench::Report("model.read", read / plain);
}
