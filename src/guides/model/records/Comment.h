#pragma once

#include "guides/model/package/GuideXML.h"
#include "guides/model/records/RecordList.h"
#include "shell/Property.h"

namespace brindlow {

enum class GuideCommentType { None, Text, Picture, Video };
ENUM_NAMES(GuideCommentType, None, Text, Picture, Video)

}  // namespace brindlow

namespace brindlow::Data {

// A user's comment on a step.
class Comment {
  TEXT_PROPERTY(Author)
  TEXT_PROPERTY(CommentText)
  PROPERTY(engine::Ref<engine::Object>, PairedUIButton)  // its row in the comments panel

 public:
  explicit Comment(const GuideXML::Comment& read);
  Comment(engine::Guid stepId, GuideCommentType type, std::string text, engine::Bytes picture);  // by the user, now

  engine::Guid CommentId() const { return commentId_; }
  engine::Guid StepId() const { return stepId_; }
  GuideCommentType Type() const { return type_; }
  engine::DateTime Date() const { return date_; }
  const engine::Bytes& Picture() const { return picture_; }  // PNG; may be empty

 private:
  engine::Guid commentId_, stepId_;
  GuideCommentType type_;
  engine::DateTime date_;
  engine::Bytes picture_;
};

}  // namespace brindlow::Data
