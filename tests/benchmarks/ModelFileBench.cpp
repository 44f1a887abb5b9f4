/*
 * Compares loading the plant's model file with plainly reading and copying it, each at its best of
 * three, so that the limit depends less on the machine.
 */
#include "model/file/LoadModelFile.h"
#include "PlantFile.h"

FIGURES(ModelFile, {"model.read", "times a plain copy", 1}) {
  const double plain = bench::BestOf(3, bench::ReadAndCopyPlant);
  const double read = bench::BestOf(3, [] {
    brindlow::LoadModelFile file(bench::kPlant);
    file.Load(true, {}, nullptr);
    bench::Use(file.State());
  });
  bench::Report("model.read", read / plain);
}
