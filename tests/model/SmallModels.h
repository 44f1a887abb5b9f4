#pragma once

#include "ModelWriter.h"

// Small models for tests, to be changed by them.
namespace samples {

inline MeshDescription Triangle(std::string name, std::string material = "") {
  return {std::move(name), std::move(material), {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}}, {}, {}, {}, {0, 1, 2}};
}

// Cart
//   Frame, at 1 m to the right
//     Bolt        two of them, 2 m apart; a triangle each
//     Bolt 2
//   Nothing       neither geometry nor parts: has no scene object
//   Empty         a sub-assembly that holds only such
//   Plate         two meshes
inline ModelDescription Cart() {
  ModelDescription model{"Cart"};
  model.parts = {{"Cart", {}, {"Frame", "Nothing", "Empty", "Plate"}},
                 {"Frames", {}, {"Bolt", "Bolt 2"}},
                 {"Bolts", {Triangle("Shank", "Steel")}, {}},
                 {"Emptiness", {}, {"Nothing 2"}},
                 {"Plates", {Triangle("Top", "Steel"), Triangle("Cover", "Glass")}, {}}};
  model.instances = {
      {"Frame", "Frames", {1, 0, 0}}, {"Bolt", "Bolts"},     {"Bolt 2", "Bolts", {0, 0, 2}}, {"Nothing", "Void"},
      {"Empty", "Emptiness"},         {"Nothing 2", "Void"}, {"Plate", "Plates", {0, 2, 0}}};
  model.materials = {{"Steel", {0.5f, 0.6f, 0.7f}}, {"Glass", {1, 1, 1}, 0.4f}};
  return model;
}

}  // namespace samples
