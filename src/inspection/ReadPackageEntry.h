#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/data/Xml.h"
#include "engine/data/Zip.h"

namespace brindlow {

// Reads the XML entry of a PMI or shrinkwrap package. None, with a message for the user, when that fails.
template <class Definition>
std::shared_ptr<Definition> ReadPackageEntry(const std::filesystem::path& zipFile, const std::string& entry,
                                             std::string& error) {
  error.clear();
  try {
    const std::optional<engine::Bytes> xml = engine::ZipReader(zipFile).Read(entry);
    if (!xml || xml->empty()) throw std::runtime_error("The package has no " + entry + ".");
    auto definition = engine::ReadXml<std::shared_ptr<Definition>>(*xml, {.source = entry});
    if (!definition) throw std::runtime_error(entry + " is empty.");
    return definition;
  } catch (const std::exception& failure) {
    error = std::string("Failed to process the animation data:\n") + failure.what();
    return nullptr;
  }
}

}  // namespace brindlow
