#pragma once

namespace brindlow {

// What a user who doesn't present may do with comments. Edit includes Write.
enum class CommentsPermissions : int { None = 0, Write = 1, Edit = 2 };

}  // namespace brindlow
