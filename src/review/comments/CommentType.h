/*
 * Lists the kinds of comment and gives each a text name.
 */
#pragma once

#include "engine/data/Record.h"

namespace brindlow {

enum class CommentType { None, Picture, Video, Audio, Text };
ENUM_NAMES(CommentType, None, Picture, Video, Audio, Text)

}  // namespace brindlow
