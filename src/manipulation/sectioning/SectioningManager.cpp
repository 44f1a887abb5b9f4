/*
 * Exchanges the materials of whole object trees for copies that can be clipped, and gives the
 * originals back later. Each Initialise creates a Run that visits one object per step.
 * EndSectioning stops its copies from cutting at once, then queues it for restoring. A single
 * routine does both kinds of work over several frames and empties the queue before it advances the
 * current run. Renderers with a point cloud material get a flag of their own instead of a copy.
 */
#include "manipulation/sectioning/SectioningManager.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "model/MaterialOverride.h"
#include "model/ModelLayers.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Material;
using engine::Renderable;
using engine::SceneObject;
using MaterialPtr = std::shared_ptr<Material>;

FIELDS(SectioningMaterialLookup, FIELD(originalShader), FIELD(replacementOpaqueMaterial),
       FIELD(replacementTransparentMaterial))
COMPONENT(SectioningManager, FIELD(sectioningMaterialLookups_))

namespace {

constexpr double kSliceMilliseconds = 3;
constexpr const char* kPerformSectioning = "_PerformSectioning";

bool IsPointCloud(const Renderable& renderer) {
  static const engine::Shader* const kShader = engine::Shader::Find("Point Cloud");
  return std::ranges::any_of(renderer.SharedMaterials(),
                             [](const MaterialPtr& material) { return material && &material->Shader() == kShader; });
}

}  // namespace

// One cut, from Initialise until its renderers have their own materials back.
class SectioningManager::Run {
 public:
  Run(std::span<SceneObject* const> roots, std::vector<SectioningMaterialLookup> lookups)
      : waiting_(roots.begin(), roots.end()), lookups_(std::move(lookups)) {}
  // Restores whatever is left in one go, without time slices, so destroying a run early leaves no
  // override behind.
  ~Run() {
    while (RestoreNext()) {
    }
  }

  // Each gives false when nothing was left to do.
  bool ReplaceNext() {
    if (waiting_.empty()) return false;
    const SceneObject* object = waiting_.back();
    waiting_.pop_back();
    // An empty entry still counts as a step. Returning false here would end the walk with other
    // objects waiting.
    if (!object) return true;
    waiting_.insert(waiting_.end(), object->Children().begin(), object->Children().end());
    auto* renderer = IsModelLayer(object->Layer()) ? object->Get<engine::MeshRenderer>() : nullptr;
    if (!renderer) return true;
    renderers_.push_back(renderer);
    if (IsPointCloud(*renderer))
      renderer->SetOverride(kPerformSectioning, engine::Vec4(1));
    else
      override_.Apply(*renderer);
    return true;
  }

  bool RestoreNext() {
    if (renderers_.empty()) return false;
    if (Renderable* renderer = renderers_.back()) {
      if (IsPointCloud(*renderer)) renderer->SetOverride(kPerformSectioning, engine::Vec4(0));
      override_.Remove(*renderer);
    }
    renderers_.pop_back();
    return true;
  }

  // Takes effect at once, so that the next section box doesn't clip parts whose materials have yet to be restored.
  void StopCutting() {
    // A material without a lookup is paired with itself. It is not a copy, so its settings must
    // stay as they are.
    for (const auto& [own, replacement] : pairings_)
      if (replacement != own) replacement->SetInt(kPerformSectioning, 0);
  }

 private:
  MaterialPtr ReplacementOf(const MaterialPtr& own) {
    // Parts that share a material also share its copy, which lets StopCutting reach them through
    // the pairings instead of visiting each renderer. The reference stays valid because
    // MakeReplacement doesn't touch the map.
    MaterialPtr& replacement = pairings_[own];
    if (!replacement) replacement = MakeReplacement(own);
    return replacement;
  }

  MaterialPtr MakeReplacement(const MaterialPtr& own) const {
    const auto lookup = std::ranges::find(lookups_, own->Shader().Name(), &SectioningMaterialLookup::originalShader);
    if (lookup == lookups_.end()) return own;
    // Only an alpha of exactly 1 is opaque; 0.99 already takes the transparent template.
    const bool isOpaque = own->MainColor().a == 1;
    MaterialPtr replacement =
        Material::Copy(isOpaque ? *lookup->replacementOpaqueMaterial : *lookup->replacementTransparentMaterial);
    replacement->SetName(own->Name());
    // Has to come before the settings below, which could otherwise be overwritten by the
    // original's values.
    replacement->CopyCommonProperties(*own);
    if (isOpaque && !isDoubleSided_) replacement->SetInt("_Cull", 0);  // show the inside of parts that are cut open
    replacement->SetInt(kPerformSectioning, 1);
    replacement->SetInt("_AlphaClip", 1);
    replacement->SetFloat("_Cutoff", ALPHA_CLIP_THRESHOLD_VALUE);
    replacement->EnableKeyword("_ALPHATEST_ON");
    return replacement;
  }

  std::vector<engine::Ref<SceneObject>> waiting_;  // each with all below it
  std::vector<engine::Ref<Renderable>> renderers_;
  std::vector<SectioningMaterialLookup> lookups_;
  std::unordered_map<MaterialPtr, MaterialPtr> pairings_;
  bool isDoubleSided_ = ApplicationManager::Instance().IsDoubleSided();
  // The callback holds this run's address, so a run must not be copied or moved. Passing its
  // unique_ptr to the queue is fine, as the object itself stays in place. Being declared last, the
  // override is destroyed before the pairings that its callback uses.
  MaterialOverride override_{MaterialOverride::Stage::Section, std::bind_front(&Run::ReplacementOf, this)};
};

// Defined here because unique_ptr needs the complete Run to destroy it, and the header only
// declares that class.
SectioningManager::SectioningManager() = default;
SectioningManager::~SectioningManager() = default;

void SectioningManager::OnDestroy() {
  run_.reset();
  endedRuns_.clear();
}

void SectioningManager::Initialise(std::span<SceneObject* const> roots) {
  // Queues the previous run before the new one exists, so its materials are given back before the
  // new run reads any.
  EndSectioning();
  run_ = std::make_unique<Run>(roots, sectioningMaterialLookups_);
  Continue();
}

void SectioningManager::EndSectioning() {
  if (!run_) return;
  run_->StopCutting();
  endedRuns_.push_back(std::move(run_));
  Continue();
}

void SectioningManager::Continue() {
  // A routine that is already running finds new work by itself, so a second one is not started. On
  // an inactive object the work stays queued until a later call gets here.
  if (!work_ && Owner().IsActiveInHierarchy()) work_ = StartRoutine(Work());
}

// Restores ended runs first, so that no material is replaced twice.
engine::Routine SectioningManager::Work() {
  engine::TimeSlice slice(kSliceMilliseconds);
  // The queue and the current run are read afresh at each step, since both can change while the
  // routine is suspended.
  for (int step = 1;; ++step) {
    if (!endedRuns_.empty()) {
      if (!endedRuns_.front()->RestoreNext()) endedRuns_.pop_front();
    } else if (!run_ || !run_->ReplaceNext()) {
      co_return;
    }
    // The time slice is consulted at every 256th step only, which keeps its cost small beside such
    // short steps.
    if (step % 256 == 0) co_await slice;
  }
}

}  // namespace brindlow
