/*
 * Reads the credits from an XML file on waking and makes a row from the template for each; showing
 * and closing the panel later only switch its owner on and off.
 */
#include "start/LibraryCreditsPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "engine/scene/Assets.h"
#include "engine/ui/UiText.h"

namespace brindlow {

// In the XML, the name is an attribute and the licence text is the element's content.
FIELDS(LibraryCredit, FIELD(LibraryName).Attr(), FIELD(LicenseText).Content())
COMPONENT(LibraryCreditDisplayElement, FIELD(libraryNameText_).Required(), FIELD(licenseText_).Required())
COMPONENT(LibraryCreditsPanel, FIELD(rowTemplate_).Required(), FIELD(rowParent_).Required(), METHOD(Show),
          METHOD(OnCloseButtonPressed))

void LibraryCreditDisplayElement::SetLinkedCredit(const LibraryCredit& credit) {
  libraryNameText_->SetText(credit.LibraryName);
  licenseText_->SetText(credit.LicenseText);
}

void LibraryCreditsPanel::OnWake() {
  // An exception must not get out of OnWake. If reading throws, the list stays without rows; if
  // making a row throws, the rows made before it remain.
  try {
    const auto credits =
        engine::ReadXmlFile<std::vector<LibraryCredit>>(engine::Assets::Folder() / "credits/Credits.xml");
    for (const LibraryCredit& credit : credits)
      rowTemplate_->Make(rowParent_)->Get<LibraryCreditDisplayElement>()->SetLinkedCredit(credit);
  } catch (const std::exception& error) {
    engine::Log::Error("{}", error.what());
  }
}

}  // namespace brindlow
