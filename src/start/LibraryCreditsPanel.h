#pragma once

#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A library or font that the program uses, as assets/credits/Credits.xml tells.
struct LibraryCredit {
  RECORD(LibraryCredit);
  std::string LibraryName, LicenseText;
};

// One library in the LibraryCreditsPanel.
class LibraryCreditDisplayElement : public engine::Component {
  RECORD(LibraryCreditDisplayElement);

 public:
  void SetLinkedCredit(const LibraryCredit& credit);

 private:
  engine::Ref<engine::UiText> libraryNameText_, licenseText_;
};

// Lists the libraries that the program uses, with their licences.
class LibraryCreditsPanel : public engine::Component {
  RECORD(LibraryCreditsPanel);

 public:
  void Show() { Owner().SetActive(true); }
  void OnCloseButtonPressed() { Owner().SetActive(false); }

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::SceneObject> rowParent_;
};

}  // namespace brindlow
