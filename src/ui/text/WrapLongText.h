#pragma once

namespace engine {
class UiText;
}

namespace brindlow {

// Makes a label as wide as its text, but no wider than `widest` canvas units: a longer text is wrapped.
void WrapLongText(engine::UiText& label, float widest);

}  // namespace brindlow
