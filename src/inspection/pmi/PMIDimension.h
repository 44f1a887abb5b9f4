#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "inspection/pmi/PMIElement.h"

namespace brindlow {

struct PMIDimLine {
  RECORD(PMIDimLine, "Line");
  std::vector<float> StartPos, EndPos;  // x, y, z
  int ColR = 0, ColG = 0, ColB = 0;
  std::string Type, SubType, Visible;
  float Colour = 0;
};

struct PMIFsolVertices {
  RECORD(PMIFsolVertices);
  float x = 0, y = 0, z = 0;
};
using PMIFsolNormals = PMIFsolVertices;

struct PMIFsolFaces {
  RECORD(PMIFsolFaces);
  int p1 = 0, p2 = 0, p3 = 0;  // vertices of the block, counted from 1
};

// A block of filled triangles: arrow heads, letters.
struct PMIFsol {
  RECORD(PMIFsol, "Fsol");
  int Colour = 0;  // 0xRRGGBB
  std::string ID, Type, SubType, FsolID, Visible;
  std::vector<PMIFsolVertices> Vertices;
  std::vector<PMIFsolNormals> Normals;
  std::vector<PMIFsolFaces> Faces;
};

// A dimension, tolerance, datum or note as the CAD system drew it, in the model's units.
struct PMIDimension : PMIElement {
  RECORD(PMIDimension, "Dimension");
  int ID = 0;
  std::string Type, Tag, SubType;
  int NGraphics = 0;
  std::vector<PMIDimLine> DimensionLines;
  std::vector<PMIFsol> Fsols;
};

}  // namespace brindlow
