#pragma once

#include "engine/core/Event.h"
#include "engine/data/Record.h"

namespace brindlow {

// The higher the level, the less help a trainee gets.
enum class GuideDifficulty { Level0, Level1, Level2, Level3, Level4 };
ENUM_NAMES(GuideDifficulty, Level0, Level1, Level2, Level3, Level4)

// The training level of the running guide.
class DifficultyManager : public engine::Object {
 public:
  static inline engine::Ref<DifficultyManager> Instance;

  DifficultyManager() { Instance = this; }

  engine::Event<> OnDifficultyChanged;

  GuideDifficulty Difficulty() const { return difficulty_; }
  void SetDifficulty(GuideDifficulty level) {
    difficulty_ = level;
    OnDifficultyChanged();
  }

  bool IsAutoPlayback() const { return difficulty_ == GuideDifficulty::Level0; }
  bool IsLevel1() const { return difficulty_ == GuideDifficulty::Level1; }
  bool IsLevel2() const { return difficulty_ == GuideDifficulty::Level2; }
  bool IsLevel4() const { return difficulty_ == GuideDifficulty::Level4; }

  // No caller yet.
  bool GhostsAreVisible() const { return IsLevel1() || IsLevel2(); }

 private:
  GuideDifficulty difficulty_ = GuideDifficulty::Level0;
};

}  // namespace brindlow
