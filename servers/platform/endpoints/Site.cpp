/*
 * Answers read-only requests about the whole site: preferences, software, default layout, logo and
 * users. Each handler reads the store or the settings anew and changes neither.
 */
#include "../Text.h"
#include "Endpoints.h"

namespace platform {

Reply ListPreferences(Platform& platform, const Request&) {
  Records preferences = platform.store.All(Kind::kPreferences);
  // A preference set by the switches replaces the stored one of the same name, so no name from the
  // switches appears twice.
  for (const auto& [name, value] : platform.switches.Preferences()) {
    std::erase_if(preferences, [&](const RecordPtr& known) { return (*known)["Name"] == name; });
    preferences.push_back(std::make_shared<Record>(Record{.values = {{"Name", name}, {"Value", value}}}));
  }
  return Xml(Listing("ArrayOfPreference", kPreference, preferences));
}

Reply ListSoftware(Platform& platform, const Request&) {
  return Xml(Listing("ArrayOfSoftware", kSoftware, platform.store.All(Kind::kSoftware)));
}

Reply GetDefaultLayout(Platform& platform, const Request&) {
  const Record& settings = platform.Settings();
  const RecordPtr model = platform.store.Find(Kind::kModels, settings["DefaultModelId"]);
  // A default model that isn't found gives an empty reply, not an error.
  if (!model) return Text("");
  return Text(fmt::format("ModelID={}&Experience={}", (*model)["Id"], settings["DefaultExperience"]));
}

Reply GetCompanyLogo(Platform& platform, const Request&) {
  const std::filesystem::path logo = platform.store.Locate(platform.Settings()["CompanyLogo"]);
  if (logo.empty()) throw Refusal{404, "There is no company logo."};
  // The extension decides the type, in any case: "Logo.PNG" is sent as PNG, and whatever isn't
  // .png as JPEG.
  return File(logo, Lower(logo.extension().string()) == ".png" ? "image/png" : "image/jpeg");
}

Reply GetAvatar(Platform& platform, const Request& request) {
  for (const RecordPtr& user : platform.store.All(Kind::kUsers)) {
    if (EqualIgnoringCase((*user)["Email"], request.query["email"])) return Xml(Document(kAvatarInfo, *user));
  }
  throw Refusal{404, "There is no such user."};
}

Reply ListUsers(Platform& platform, const Request& request) {
  return ListingOrChecksum(request, Listing("ArrayOfUserProfile", kUserProfile, platform.store.All(Kind::kUsers)));
}

}  // namespace platform
