#pragma once

#include "protocol/CommentsPermissions.h"

namespace brindlow {

// Takes what is chosen in a CommentsPermissionsDropdown.
class ICommentsPermissions {
 public:
  virtual ~ICommentsPermissions() = default;
  virtual void SetCommentsPermissions(CommentsPermissions permissions) = 0;
};

}  // namespace brindlow
