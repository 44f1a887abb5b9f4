/*
 * Draws text parts as pooled objects in a container, and runs a button that hands its web call to
 * a callback. RenderText starts with Clear, which parks the drawn objects under the owner and
 * rewinds the pools. Next then hands out a parked object or makes one, and Show puts it last in
 * the container.
 */
#include "ui/text/FormattedTextViewModel.h"

#include <ranges>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "shell/ZipUtilities.h"

using namespace engine;

namespace brindlow {

COMPONENT(FormattedTextViewModel, FIELD(contentContainer_).Required(), FIELD(headerOne_), FIELD(headerTwo_),
          FIELD(paragraph_), FIELD(image_), METHOD(Clear))
COMPONENT(WebButtonViewModel)

void FormattedTextViewModel::Clear() {
  // A copy, because changing parents alters the list of children that is being walked.
  const std::vector<SceneObject*> drawn(contentContainer_->Children().begin(), contentContainer_->Children().end());
  for (SceneObject* object : std::views::reverse(drawn)) {
    object->SetActive(false);
    object->SetParent(&Owner(), KeepPose::Local);
  }
  for (Pool* pool : Pools()) {
    // Frees the pool's objects for the next document without destroying them.
    pool->used = 0;
    for (SceneObject* object : pool->objects) {
      if (pool == &poolImg_)
        object->GetBelow<UiImage>(Reach::InactiveToo)->SetSprite(nullptr);
      else
        object->GetBelow<UiText>(Reach::InactiveToo)->SetText("");
    }
  }
}

void FormattedTextViewModel::RenderText(const TextParts& parts) {
  Clear();
  const int width = static_cast<int>(RectOf(*contentContainer_).Size().x);
  for (const std::shared_ptr<TextPart>& part : parts) {
    // A part of another type matches no branch and is skipped.
    if (const auto* one = dynamic_cast<const TextPartHeaderOne*>(part.get()))
      RenderLine(poolH1_, *headerOne_, one->Text);
    else if (const auto* two = dynamic_cast<const TextPartHeaderTwo*>(part.get()))
      RenderLine(poolH2_, *headerTwo_, two->Text);
    else if (const auto* paragraph = dynamic_cast<const TextPartParagraph*>(part.get()))
      RenderLine(poolP_, *paragraph_, paragraph->Text);
    else if (const auto* image = dynamic_cast<const TextPartImage*>(part.get()))
      RenderImage(*image, width);
  }
}

SceneObject& FormattedTextViewModel::Next(Pool& pool, Template& made) {
  // Objects before `used` are taken. With three made and one taken, the second is returned; with
  // all three taken, a fourth is made.
  if (pool.used == pool.objects.size()) pool.objects.emplace_back(made.Make(&Owner()));
  return *pool.objects[pool.used++];
}

void FormattedTextViewModel::RenderLine(Pool& pool, Template& made, const std::string& text) {
  SceneObject& line = Next(pool, made);
  line.GetBelow<UiText>(Reach::InactiveToo)->SetText(text);
  Show(line);
}

void FormattedTextViewModel::RenderImage(const TextPartImage& part, int width) {
  SceneObject& object = Next(poolImg_, *image_);
  // Stays 0 for a picture that can't be read, so that it asks for no room.
  int height = 0;
  if (const std::shared_ptr<Texture> picture = ZipUtilities::ImageToSprite(zipFile_, part.FileName)) {
    // Keeps the proportions up to the part's limit: 1600 by 900 at a width of 800 gives 450, and a
    // limit of 300 cuts that to 300. The product is taken in 64 bits so that large pictures don't
    // overflow it.
    height = std::min(static_cast<int>(int64_t{picture->Size().y} * width / picture->Size().x), part.Height);
    object.GetBelow<UiImage>(Reach::InactiveToo)->SetSprite(Sprite::Of(picture));
  }
  object.GetOrAdd<LayoutElement>()->SetPreferredHeight(static_cast<float>(height));
  Show(object);
}

void FormattedTextViewModel::Show(SceneObject& object) {
  object.SetParent(contentContainer_, KeepPose::Local);
  // Keeps the order of the parts, whichever pool an object comes from.
  object.SetAsLastSibling();
  object.SetLocalScale(Vec3(1));
  object.SetLocalPose(Vec3(0), kNoRotation);
  object.SetActive(true);
}

void FormattedTextViewModel::OnDestroy() {
  // The pools hold parked and visible objects alike, so this reaches both.
  for (Pool* pool : Pools())
    for (SceneObject* object : std::exchange(pool->objects, {})) Owner().World().Destroy(object);
}

void WebButtonViewModel::OnWake() {
  Initialise();
}

void WebButtonViewModel::Initialise() {
  // A text that is already found means that the handler is in place; adding it again would run
  // Pressed twice.
  if (text_) return;
  text_ = Owner().GetBelow<UiText>(Reach::InactiveToo);
  button_ = Owner().GetBelow<Toggle>(Reach::InactiveToo);
  if (button_) button_->Changed.Add(this, &WebButtonViewModel::Pressed);
}

void WebButtonViewModel::OnDestroy() {
  if (button_) button_->Changed.Clear();
}

void WebButtonViewModel::SetData(const std::string& label, std::string webCall,
                                 std::function<void(const std::string&)> callback) {
  // SetData may come before OnWake, and needs the text and the button.
  Initialise();
  text_->SetText(label);
  webCall_ = std::move(webCall);
  callback_ = std::move(callback);
  // Released quietly, so that resetting the button doesn't count as a press.
  button_->SetOnQuietly(false);
  button_->SetInteractable(true);
}

void WebButtonViewModel::Pressed(bool) {
  // A copy, since the callback may call SetData and replace the member while it runs.
  const auto callback = callback_;
  if (callback && !webCall_.empty()) callback(webCall_);
  button_->SetInteractable(false);
}

}  // namespace brindlow
