/*
 * Finds the endpoint for a request by comparing its decoded path with a fixed table, from the top
 * down. The first entry that fits both path and method wins, so an entry with literal segments
 * must stand above one whose placeholders would take the same path with the same method. What the
 * placeholders matched goes into the request's values, which the endpoint reads by position. The
 * access level of an entry is not checked here but left to the caller.
 */
#include "Routes.h"

#include "endpoints/Endpoints.h"
#include "Text.h"

namespace platform {
namespace {

using enum Access;

// Every address that the platform answers.
constexpr Route kRoutes[] = {
    {"GET", "", kPublic, ShowHome},
    {"POST", "", kPublic, CheckConnection},
    {"POST", "SignIn", kPublic, SignIn},
    {"POST", "OidcSignIn", kPublic, SignInWithToken},
    {"GET", "ClientApp/OidcProviders", kPublic, ListSignInProviders},

    {"GET", "ClientApp/{client}/Preferences", kPublic, ListPreferences},
    {"GET", "ClientApp/ServerSoftware", kPublic, ListSoftware},
    {"GET", "UserData/DefaultLayout", kPublic, GetDefaultLayout},
    {"GET", "UserData/companylogo.png", kPublic, GetCompanyLogo},
    {"GET", "UserData/UserProfiles", kSignedIn, ListUsers},
    {"GET", "UserData/Folders", kCommon, ListFolders},

    {"GET", "Models", kCommon, ListModels},
    {"GET", "Models/checksum", kCommon, GetModelChecksum},
    {"GET", "Models/{id}/info", kCommon, GetModel},
    {"GET", "BinaryModels", kCommon, ListModelsOrChecksum},
    {"GET", "BinaryModels/{id}", kCommon, DownloadModel},
    {"GET", "BinaryModels/{id}/{part*}", kCommon, GetPartData},
    {"GET", "LibraryComponents/Categories", kCommon, ListCategories},
    {"GET", "LibraryComponents/Categories/{name}/Models", kCommon, ListCategoryModels},
    {"GET", "Experiences", kCommon, ListExperiences},
    {"POST", "Experiences", kSignedIn, UploadExperience},
    {"GET", "Experiences/{id}", kCommon, DownloadExperience},
    {"GET", "Experiences/{model}/{name*}", kCommon, DownloadNamedExperience},
    {"GET", "Output/{id}", kCommon, DownloadOutput},
    {"GET", "Guides", kCommon, ListGuides},
    {"POST", "Guides", kSignedIn, UploadGuide},
    {"GET", "Guides/{id}", kCommon, DownloadGuide},
    {"GET", "360Viewer", kCommon, ListPanoramas},
    {"GET", "360Viewer/{id}", kCommon, DownloadPanorama},
    {"GET", "NonProc", kCommon, ListFiles},
    {"POST", "NonProc/Upload", kSignedIn, UploadFile},
    {"GET", "NonProc/{id}", kCommon, DownloadFile},

    {"GET", "MultiUserSessions/avatar", kSignedIn, GetAvatar},
    {"GET", "MultiUserSessions/GetRunning", kSignedIn, ListRunningSessions},
    {"GET", "MultiUserSessions/GetPrevious", kSignedIn, ListPreviousSessions},
    {"POST", "MultiUserSessions/Start", kSignedIn, StartSession},
    {"POST", "MultiUserSessions/UserConnection", kSignedIn, NoteConnection},
    {"POST", "MultiUserSessions/Stop", kSignedIn, StopSession},
    {"POST", "MultiUserSessions/Save", kSignedIn, SaveSession},
    {"GET", "MultiUserSessions/Anchor/{name*}", kSignedIn, DownloadAnchor},
    {"POST", "MultiUserSessions/Anchor/{name*}", kSignedIn, UploadAnchor},

    {"GET", "MultiUserSessions/CommentList/Session/{name}", kSignedIn, ListComments},
    {"GET", "MultiUserSessions/CommentList/Session/{name}/Model/{id}", kSignedIn, ListComments},
    {"GET", "MultiUserSessions/CommentInfo/{id}", kSignedIn, GetComment},
    {"GET", "MultiUserSessions/Comment/{id}", kSignedIn, DownloadComment},
    {"POST", "MultiUserSessions/Comment", kSignedIn, UploadComment},
    {"PUT", "MultiUserSessions/Comment/{id}", kSignedIn, ChangeComment},
    {"POST", "MultiUserSessions/DeleteComments", kSignedIn, DeleteComments},

    {"GET", "MultiUserSessions/Templates", kSignedIn, ListTemplates},
    {"GET", "MultiUserSessions/Templates/{id}", kSignedIn, DownloadTemplate},
    {"GET", "MultiUserSessions/TemplateInstances", kSignedIn, ListTemplateInstances},
    {"GET", "MultiUserSessions/TemplateInstances/{id}", kSignedIn, DownloadTemplateInstance},
    {"POST", "MultiUserSessions/NewTemplateInstance/{id}", kSignedIn, NewTemplateInstance},
    {"POST", "MultiUserSessions/DeleteTemplateInstances", kSignedIn, DeleteTemplateInstances},
    {"POST", "MultiUserSessions/UploadAdhocChecklist", kSignedIn, UploadAdhocChecklist},
};

// Walks pattern and path side by side, one segment at a time. "Experiences/{model}/{name*}"
// against the pieces "Experiences", "7", "a", "b" yields the values "7" and "a/b". On a mismatch,
// values may already hold some pieces, so the caller must discard them.
bool Matches(std::string_view pattern, const std::vector<std::string>& path, std::vector<std::string>& values) {
  size_t piece = 0;
  while (!pattern.empty()) {
    // The path is shorter than the pattern. This also means that "{name*}" needs at least one
    // piece: "Experiences/7" doesn't fit the pattern with a name and is left to
    // "Experiences/{id}".
    if (piece == path.size()) return false;
    const size_t slash = std::min(pattern.find('/'), pattern.size());
    const std::string_view expected = pattern.substr(0, slash);
    pattern.remove_prefix(std::min(slash + 1, pattern.size()));
    // Literal segments are compared without regard to case and add nothing to the values.
    if (!expected.starts_with('{')) {
      if (!EqualIgnoringCase(expected, path[piece++])) return false;
      continue;
    }
    values.push_back(path[piece++]);
    // The remaining pieces are joined to a single value, with the slashes between them restored.
    if (expected.ends_with("*}")) {
      while (piece < path.size()) values.back() += "/" + path[piece++];
    }
  }
  // Pieces left over mean that the path is longer than the pattern. An empty pattern fits only the
  // empty path, which is the root address.
  return piece == path.size();
}

}  // namespace

const Route* FindRoute(Request& request, bool& wrongMethod) {
  wrongMethod = false;
  for (const Route& route : kRoutes) {
    // A fresh list for each route, since a failed match can leave values behind.
    std::vector<std::string> values;
    if (!Matches(route.path, request.path, values)) continue;
    if (request.method != route.method) {
      // The search goes on, because a later entry may fit the same path with the right method. GET
      // "NonProc/Upload" passes the POST entry and ends at "NonProc/{id}", so wrongMethod can be
      // true although a route is returned.
      wrongMethod = true;
      continue;
    }
    request.values = std::move(values);
    // The table is static, so the pointer stays valid for as long as the program runs.
    return &route;
  }
  return nullptr;
}

}  // namespace platform
