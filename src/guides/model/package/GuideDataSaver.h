#pragma once

#include <functional>
#include <string>
#include <vector>

#include "guides/model/package/GuideXML.h"

namespace brindlow {

class GuideDataManager;

// Turns the run-time records back into a document. Making it takes a snapshot on the main thread, so the guide may go
// on and change; the step records, which are nearly all of a large guide, are converted by whichever thread asks for
// the document.
class GuideDataSaver {
 public:
  GuideDataSaver(const GuideDataManager& dataManager, const std::string& appVersion);
  GuideDataSaver(const GuideDataSaver&) = delete;

  brindlow::GuideXML& GuideXML();

 private:
  brindlow::GuideXML guideXML_;
  std::vector<std::function<void()>> stepConversions_;  // each fills one list of the document
};

}  // namespace brindlow
