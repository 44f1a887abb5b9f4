#pragma once

namespace engine {

class Canvas;

// A canvas with every widget in every state.
Canvas& MakeGallery();

}  // namespace engine
