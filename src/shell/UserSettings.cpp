/*
 * Reads the flags, the smoothing level and the custom address from the preferences once, while the
 * object is built, and answers from its own members after that. The flag setters write to the
 * preferences when the value differs, whereas the UpdateSettingsProperty overloads pick a setting
 * by its key and write without comparing. Controller tooltips and pointer smoothing have a second
 * receiver, which is told through its Instance if that is set.
 */
#include "shell/UserSettings.h"

#include <cmath>

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/data/Text.h"
#include "shell/IControllerHints.h"
#include "shell/IPointerSmoothing.h"
#include "shell/TrueOrFalse.h"

namespace brindlow {

using engine::Preferences;

namespace {

constexpr std::string_view kCustomUrl = "CustomURL";
constexpr std::string_view kHighlightColour = "DefaultHighlightColor";
constexpr int kMediumSmoothing = 2;

void LogUnknownKey(std::string_view key) {
  engine::Log::Error("PlayerPref {} isn't handled in UpdateSettingsProperty", key);
}

int ChannelByte(float channel) {
  return static_cast<int>(std::nearbyint(std::clamp(channel, 0.0f, 1.0f) * 255));
}

}  // namespace

// The key is kept as a view, so its text must outlive the flag, as a string literal does.
StoredFlag::StoredFlag(std::string_view key, bool isOnByDefault)
    : key_(key), isOn_(engine::ParseBool(Preferences::Instance().GetText(key)).value_or(isOnByDefault)) {}

// Setting a flag to the default it already has leaves no entry in the preferences.
void StoredFlag::Change(bool isOn) {
  if (isOn != isOn_) Store(isOn);
}

void StoredFlag::Store(bool isOn) {
  isOn_ = isOn;
  Preferences::Instance().SetText(key_, TrueOrFalse(isOn));
}

UserSettings::UserSettings()
    : pointerSmoothingSettingIndex_(Preferences::Instance().GetInt(PointerSmoothing, kMediumSmoothing)),
      customUrl_(Preferences::Instance().GetText(kCustomUrl)) {
  // The flag has been read by its member initialiser before this body runs. The call passes it to
  // the hints and writes it back, even when it came from the default.
  SetControllerTooltipsEnabled(controllerTooltips_);
}

void UserSettings::SetControllerTooltipsEnabled(bool isOn) {
  controllerTooltips_.Store(isOn);
  if (IControllerHints::Instance) IControllerHints::Instance->SetControllerTooltipsEnabled(isOn);
}

void UserSettings::SetPointerSmoothingSetting(int newPointerSmoothingSettingIndex) {
  // This stores the level but tells nobody, hence the separate call to IPointerSmoothing after it.
  UpdateSettingsProperty(PointerSmoothing, newPointerSmoothingSettingIndex);
  if (IPointerSmoothing::Instance)
    IPointerSmoothing::Instance->SetPointerSmoothingSetting(newPointerSmoothingSettingIndex);
}

PointerSmoothingValue UserSettings::ConvertPointerSmoothingIntToEnum(int level) const {
  // The levels are the enum's own numeric values, so this cast and
  // ConvertPointerSmoothingEnumToInt undo each other.
  assert(level >= 0 && level <= 3);
  return static_cast<PointerSmoothingValue>(level);
}

int UserSettings::ConvertPointerSmoothingEnumToInt(PointerSmoothingValue value) const {
  return static_cast<int>(value);
}

void UserSettings::SetDefaultHighlightColor(engine::Color colour, bool recordValue) {
  defaultHighlightColor_ = colour;
  // Without recordValue an earlier stored colour stays as it is. Alpha is left out of the text:
  // red 0, green 1 and blue 1 become "#00FFFF".
  if (recordValue)
    Preferences::Instance().SetText(kHighlightColour, fmt::format("#{:02X}{:02X}{:02X}", ChannelByte(colour.r),
                                                                  ChannelByte(colour.g), ChannelByte(colour.b)));
}

void UserSettings::ClearDefaultHighlightColor(engine::Color colour) {
  defaultHighlightColor_ = colour;
  Preferences::Instance().Delete(kHighlightColour);
}

void UserSettings::UseCustomWebService(const std::string& url) {
  if (url == customUrl_) return;
  customUrl_ = url;
  Preferences::Instance().SetText(kCustomUrl, url);
  // Raised last, so that a listener asking for CustomUrl gets the new address.
  OnSettingsChanged();
}

void UserSettings::UseDefaultWebService() {
  if (customUrl_.empty()) return;
  customUrl_.clear();
  Preferences::Instance().Delete(kCustomUrl);
  OnSettingsChanged();
}

void UserSettings::UpdateSettingsProperty(std::string_view key, bool value) {
  if (key == TransitionClip) {
    isTransitionMode_.Store(value);
  } else if (key == DoubleSided) {
    isDoubleSided_.Store(value);
  } else if (key == EnableControllerTooltips) {
    SetControllerTooltipsEnabled(value);
  } else {
    LogUnknownKey(key);
  }
}

void UserSettings::UpdateSettingsProperty(std::string_view key, int value) {
  if (key != PointerSmoothing) return LogUnknownKey(key);
  pointerSmoothingSettingIndex_ = value;
  Preferences::Instance().SetInt(key, value);
}

}  // namespace brindlow
