#pragma once

#include <string>

#include "engine/data/Record.h"

namespace engine {
class Material;
}

namespace brindlow {

// Which parts a pick repaints: the picked one, all that were loaded with its material, or it and its siblings.
// Sessions carry the number.
enum class MaterialSelectionMode { Selected, Default, Siblings };
ENUM_NAMES(MaterialSelectionMode, Selected, Default, Siblings)

// Applies the presenter's paint; implemented by SwapMaterialManager. Parts are named by their part keys.
class ISwapMaterialActionHandler {
 public:
  virtual ~ISwapMaterialActionHandler() = default;
  virtual void SetActiveState(bool isActive) = 0;  // whether this user is the presenter
  virtual void ResetMaterials() = 0;
  virtual void ResetMaterial(const std::string& pathName, MaterialSelectionMode mode) = 0;
  virtual void ChangeMaterial(const std::string& pathName, MaterialSelectionMode mode,
                              const std::string& materialProperties) = 0;
  virtual void ChangeConfiguration(int index) = 0;
  // Removes the paint of a component that was deleted. If an undo restored it, edits that were waiting may have been
  // applied to it.
  virtual void WithdrawPaint(int instanceId) = 0;
  virtual void ProcessedLateJoinState() = 0;
};

// Sends paint to the other users: ApplicationManager::SwapMaterialActionListener, none outside a session.
class ISwapMaterialActionListener {
 public:
  virtual ~ISwapMaterialActionListener() = default;
  virtual void SetActionHandler(ISwapMaterialActionHandler* handler) = 0;
  virtual void ResetMaterials() = 0;
  virtual void ResetMaterial(const std::string& path, MaterialSelectionMode selectionMode) = 0;
  virtual void SelectModel(const std::string& path, MaterialSelectionMode selectionMode) = 0;
  virtual void ChangeMaterial(int instanceId, const std::string& path, MaterialSelectionMode selectionMode,
                              const engine::Material& material) = 0;
  virtual void ChangeConfiguration(int index) = 0;
  virtual void RemoveMaterialChanges(int instanceId) = 0;
};

}  // namespace brindlow
