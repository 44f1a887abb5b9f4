/*
 * Shows an icon or a model's thumbnail, and decodes the thumbnail in a job when it is not among
 * the recent ones. ShowThumbnail either shows something at once or stores the model in awaited_
 * for Decode. That pointer stays set until decoding ends, so OnEnable can start work that was put
 * off or interrupted. Show sets all the widgets together, so icon and thumbnail are not visible at
 * the same time.
 */
#include "browser/tiles/ListingPicture.h"

#include <list>

#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/UiImage.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Sprite;
using engine::Texture;

COMPONENT(ListingPicture, FIELD(iconImage_).Required(), FIELD(thumbnailImage_).Required(),
          FIELD(thumbnailBacking_).Required())

// By their encoded bytes, so that a record that was fetched again finds its thumbnail too.
class ListingPicture::RecentThumbnails {
 public:
  static std::shared_ptr<RecentThumbnails> Shared() {
    // Weak, so the pictures own the store through their recent_ pointers, and it is freed with the
    // last of them.
    static std::weak_ptr<RecentThumbnails> shared;
    std::shared_ptr<RecentThumbnails> recent = shared.lock();
    if (!recent) shared = recent = std::make_shared<RecentThumbnails>();
    return recent;
  }

  std::shared_ptr<Texture> Find(const engine::Bytes& image) {
    const auto found = std::ranges::find(entries_, image, &Entry::image);
    if (found == entries_.end()) return nullptr;
    // Splicing moves the node without invalidating the iterator, so it can still be read below. A
    // thumbnail that was just used thus moves away from the end where entries are dropped.
    entries_.splice(entries_.begin(), entries_, found);
    return found->texture;
  }

  void Add(const engine::Bytes& image, std::shared_ptr<Texture> texture) {
    entries_.push_front({image, std::move(texture)});
    // The 61st entry pushes out the one that has gone unused the longest.
    if (entries_.size() > kKept) entries_.pop_back();
  }

 private:
  static constexpr size_t kKept = 60;
  struct Entry {
    engine::Bytes image;
    std::shared_ptr<Texture> texture;
  };
  std::list<Entry> entries_;  // the latest first
};

void ListingPicture::ShowIcon(std::shared_ptr<Sprite> icon) {
  // Stopping keeps a late result from replacing the new icon, and clearing awaited_ keeps OnEnable
  // from starting the decoding again.
  decoding_.Stop();
  awaited_ = nullptr;
  Show(nullptr, std::move(icon));
}

void ListingPicture::ShowTinted(const std::shared_ptr<Texture>& picture, const engine::Color& tint) {
  ShowIcon(Sprite::Of(picture));
  // Must come after ShowIcon, because Show sets the accent tone on the icon.
  iconImage_->SetColor(tint);
}

void ListingPicture::ShowThumbnail(const std::shared_ptr<CADFile>& model, std::shared_ptr<Sprite> fallback) {
  // This model's thumbnail is already pending, so a redraw doesn't start over; the fallback given
  // first stays.
  if (model && model == awaited_) return;
  ShowIcon(nullptr);
  if (!model) return Show(nullptr, std::move(fallback));
  if (!model->HasImage()) return Show(model->ImageSprite(), std::move(fallback));  // a posed model brings its own
  if (!recent_) recent_ = RecentThumbnails::Shared();
  if (const std::shared_ptr<Texture> known = recent_->Find(model->Image)) return Show(known, nullptr);
  awaited_ = model;
  fallback_ = std::move(fallback);
  // An inactive picture only notes what it waits for, and decoding starts when it is enabled.
  if (IsActiveAndEnabled()) OnEnable();
}

void ListingPicture::OnEnable() {
  if (awaited_ && !decoding_.IsRunning()) decoding_ = StartRoutine(Decode());
}

engine::Routine ListingPicture::Decode() {
  // The job gets its own copy of the bytes, so it depends on neither the model nor this picture.
  const auto decode = [bytes = awaited_->Image] { return engine::Image::Decode(bytes); };
  engine::Image image = co_await engine::StartJob(decode);
  // Cleared once the result is in, or the next request for this model would be taken for a pending
  // one and return early.
  const std::shared_ptr<CADFile> model = std::exchange(awaited_, nullptr);
  std::shared_ptr<Texture> thumbnail;
  // An image that can't be decoded is not stored, so the fallback appears now and a later request
  // tries again.
  if (!image.IsEmpty()) {
    thumbnail = std::make_shared<Texture>(model->Name, std::move(image),
                                          engine::TextureOptions{.wrap = engine::TextureWrap::Clamp});
    recent_->Add(model->Image, thumbnail);
  }
  Show(thumbnail, fallback_);
}

void ListingPicture::Show(const std::shared_ptr<Texture>& thumbnail, std::shared_ptr<Sprite> icon) {
  thumbnailBacking_->SetActive(thumbnail != nullptr);
  thumbnailImage_->SetSprite(thumbnail ? Sprite::Of(thumbnail) : nullptr);
  // Has to read the icon before the next line moves it away.
  iconImage_->Owner().SetActive(!thumbnail && icon);
  iconImage_->SetSprite(std::move(icon));
  iconImage_->SetTone(engine::Tone::Accent);
}

}  // namespace brindlow
