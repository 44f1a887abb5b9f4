#pragma once

#include "layout/editing/ProductionLayoutManager.h"

// Recorded paths and checklist pins are stored as places in the world of a layout whose floor is at height 0. Here it
// may lie elsewhere (ProductionLayoutManager::FloorHeight).
namespace brindlow::StoredPlaces {

inline engine::Vec3 Floor() {
  const ProductionLayoutManager* layout = ProductionLayoutManager::Instance;
  return {0, layout ? layout->FloorHeight() : 0, 0};
}
inline engine::Vec3 ToWorld(engine::Vec3 stored) {
  return stored + Floor();
}
inline engine::Vec3 FromWorld(engine::Vec3 place) {
  return place - Floor();
}

}  // namespace brindlow::StoredPlaces
