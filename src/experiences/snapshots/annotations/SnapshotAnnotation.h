// The element "annotation" of snapshots.xml. Places are vector texts in the model's units, right-handed.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Record.h"

namespace brindlow {

struct AnnotationFont {
  RECORD(AnnotationFont);
  std::string Name;
  int size = -1;
  std::string RGB;
};

struct AnnotationBoundaryEdge {
  RECORD(AnnotationBoundaryEdge);
  std::string RGB, style, thickness;
};

struct AnnotationBoundaryFill {
  RECORD(AnnotationBoundaryFill);
  std::string RGB, style, bitmap, opacity;
};

// Read, but not drawn: all labels have the theme's frame.
struct AnnotationBoundary {
  RECORD(AnnotationBoundary);
  std::string shape, horizontal_alignment, vertical_alignment;
  std::optional<AnnotationBoundaryEdge> edge;
  std::optional<AnnotationBoundaryFill> fill;
};

// A part that the annotation refers to, and a point on it.
struct AnnotationAssociation {
  RECORD(AnnotationAssociation);
  std::string anchor_instance_name, anchor_instance_xyz;
};

struct SnapshotAnnotation {
  RECORD(SnapshotAnnotation);
  std::string Text, Position, PositionLegacy, Anchor;
  int Size = -1;
  std::optional<AnnotationFont> FontDescriptor;
  std::optional<AnnotationBoundary> BoundaryDescriptor;
  std::vector<AnnotationAssociation> Associations;

  // The point that it explains. Without one it is no label, but a heading of the stage's details.
  std::string GetAnchorPositionValue() const;
  bool HasAnchorPosition() const { return !GetAnchorPositionValue().empty(); }
  const std::string& GetPositionValue() const { return Position.empty() ? PositionLegacy : Position; }
  int GetFontSize() const;
};

}  // namespace brindlow
