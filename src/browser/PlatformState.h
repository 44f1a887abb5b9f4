// What the browser asks of the web client and the file cache, either of which may be missing.
#pragma once

namespace brindlow {

class ModelListingSelectable;

namespace PlatformState {

bool IsOnline();
bool IsSignedIn();
bool IsCached(const ModelListingSelectable& record);  // a model, guide, panorama, experience or output

}  // namespace PlatformState
}  // namespace brindlow
