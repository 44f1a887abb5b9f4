#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/text/TextParts.h"

namespace engine {
class Template;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

// Shows a short document of headers, paragraphs and pictures, one below the other.
class FormattedTextViewModel : public engine::Component {
  RECORD(FormattedTextViewModel);

 public:
  void Initialise(std::string zipFile) { zipFile_ = std::move(zipFile); }  // the package that pictures come from
  // A picture that can't be read stays empty.
  void RenderText(const TextParts& parts);
  void Clear();

 protected:
  void OnDestroy() override;

 private:
  // Drawn objects of one kind. They are used again for the next document.
  struct Pool {
    std::vector<engine::Ref<engine::SceneObject>> objects;
    size_t used = 0;
  };
  engine::SceneObject& Next(Pool& pool, engine::Template& made);
  void RenderLine(Pool& pool, engine::Template& made, const std::string& text);
  void RenderImage(const TextPartImage& part, int width);
  void Show(engine::SceneObject& object);
  std::vector<Pool*> Pools() { return {&poolH1_, &poolH2_, &poolP_, &poolImg_}; }

  engine::Ref<engine::SceneObject> contentContainer_;
  std::shared_ptr<engine::Template> headerOne_, headerTwo_, paragraph_, image_;
  Pool poolH1_, poolH2_, poolP_, poolImg_;
  std::string zipFile_;
};

// A button for a web link, good for one press.
// In no scene yet.
class WebButtonViewModel : public engine::Component {
  RECORD(WebButtonViewModel);

 public:
  void SetData(const std::string& label, std::string webCall, std::function<void(const std::string&)> callback);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  void Initialise();
  void Pressed(bool);

  engine::Ref<engine::UiText> text_;
  engine::Ref<engine::Toggle> button_;
  std::string webCall_;
  std::function<void(const std::string&)> callback_;
};

}  // namespace brindlow
