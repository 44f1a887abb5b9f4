#pragma once

#include "../Platform.h"

// The answers behind the addresses of Routes.cpp, one file for each family.
namespace platform {

#define ENDPOINT(name) Reply name(Platform& platform, const Request& request)

// SignIn.cpp
ENDPOINT(ShowHome);
ENDPOINT(CheckConnection);
ENDPOINT(SignIn);
ENDPOINT(SignInWithToken);
ENDPOINT(ListSignInProviders);

// Site.cpp: what an administrator sets for all users
ENDPOINT(ListPreferences);
ENDPOINT(ListSoftware);
ENDPOINT(GetDefaultLayout);
ENDPOINT(GetCompanyLogo);
ENDPOINT(GetAvatar);
ENDPOINT(ListUsers);

// Listings.cpp
ENDPOINT(ListModels);
ENDPOINT(GetModelChecksum);
ENDPOINT(ListModelsOrChecksum);
ENDPOINT(GetModel);
ENDPOINT(ListCategories);
ENDPOINT(ListCategoryModels);
ENDPOINT(ListExperiences);
ENDPOINT(ListGuides);
ENDPOINT(ListPanoramas);
ENDPOINT(ListFiles);
ENDPOINT(ListFolders);

// Downloads.cpp
ENDPOINT(DownloadModel);
ENDPOINT(GetPartData);
ENDPOINT(DownloadExperience);
ENDPOINT(DownloadNamedExperience);
ENDPOINT(DownloadOutput);
ENDPOINT(DownloadGuide);
ENDPOINT(DownloadPanorama);
ENDPOINT(DownloadFile);

// Uploads.cpp
ENDPOINT(UploadExperience);
ENDPOINT(UploadGuide);
ENDPOINT(UploadFile);

// Sessions.cpp
// Refuses a user who is not invited to the session of this name, if there is one.
void RequireInvitation(const Platform& platform, const Request& request, const std::string& sessionName);
ENDPOINT(ListRunningSessions);
ENDPOINT(ListPreviousSessions);
ENDPOINT(StartSession);
ENDPOINT(NoteConnection);
ENDPOINT(StopSession);
ENDPOINT(SaveSession);
ENDPOINT(DownloadAnchor);
ENDPOINT(UploadAnchor);

// Comments.cpp
ENDPOINT(ListComments);
ENDPOINT(GetComment);
ENDPOINT(DownloadComment);
ENDPOINT(UploadComment);
ENDPOINT(ChangeComment);
ENDPOINT(DeleteComments);

// Checklists.cpp
ENDPOINT(ListTemplates);
ENDPOINT(DownloadTemplate);
ENDPOINT(ListTemplateInstances);
ENDPOINT(DownloadTemplateInstance);
ENDPOINT(NewTemplateInstance);
ENDPOINT(DeleteTemplateInstances);
ENDPOINT(UploadChecklist);  // the checklist form of a comment upload
ENDPOINT(UploadAdhocChecklist);

#undef ENDPOINT

}  // namespace platform
