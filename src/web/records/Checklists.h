#pragma once

#include <string>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"

namespace brindlow {

// A checklist template that can be checked out.
struct ChecklistIdentifier {
  RECORD(ChecklistIdentifier, "TemplateFile");
  engine::Guid Id;
  std::string Name, Description;
  int FileSize = 0;
  std::string Type;
  engine::DateTime ModifiedDate;
  std::string AuthorName;
  engine::Guid AuthorUserId;
};

struct ChecklistComment {
  RECORD(ChecklistComment, "Comments");
  engine::Guid Id;
  std::string Name;
  engine::DateTime CreatedDate;
  std::string Type;
  int Size = 0;
};

// A checklist that a session works on.
struct ChecklistInstanceIdentifier {
  RECORD(ChecklistInstanceIdentifier, "TemplateInstance");
  engine::Guid Id;
  std::string Name, Type;
  engine::DateTime ModifiedDate;
  std::string TemplateName, TemplateId;
  std::vector<ChecklistComment> ChecklistComments;
};

// A filled-in checklist on its way to the platform.
struct ChecklistUpload {
  std::string SessionName;
  engine::Guid ModelId;
  std::string UserPosition, UserRotation, ModelPosition;  // texts of VectorExtensions
  std::string ExperienceName;
  engine::Bytes ZipData;
};

}  // namespace brindlow
