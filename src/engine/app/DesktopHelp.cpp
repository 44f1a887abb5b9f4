/*
 * Builds three boards, a line of keys, a status line and a card with all keys, and places them
 * anew before the main camera in each late update. OnWake creates them once; after that the
 * setters change only state and text, and OnLateUpdate decides from these, the clock, F1 and an
 * open dialog what is shown. The boards are scaled with the camera's field of view, so that they
 * fill the same part of the window at any angle.
 */
#include "engine/app/DesktopHelp.h"

#include "engine/app/DesktopView.h"
#include "engine/core/Clock.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/devices/Keyboard.h"
#include "engine/render/Camera.h"
#include "engine/ui/DialogKeys.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

struct KeyUse {
  const char *keys, *use;
};

constexpr KeyUse kMoving[] = {{"Right mouse", "Look around"},
                              {"W A S D", "Walk; with Shift, run"},
                              {"Q  E", "Down, up"},
                              {"Home", "Back to where you entered"},
                              {"Tab", "Menu (left trigger)"},
                              {"Esc", "System menu (left menu button)"},
                              {"Enter  Esc", "Answer a dialog"},
                              {"Wheel", "Scroll a list"},
                              {"F11", "Full screen"},
                              {"F1", "Close this card"}};
constexpr KeyUse kHands[] = {{"Click", "Trigger"},
                             {"G", "Grip"},
                             {"Arrows  X", "Thumbstick, and its click"},
                             {"M  R", "Menu button, rotate button"},
                             {"Wheel", "Push and pull what you hold"},
                             {"T + mouse  Z  C", "Turn it; roll it left, right"},
                             {"Hold F", "Reach out and touch"},
                             {"Hold Ctrl", "Use the left hand"},
                             {"Ctrl + ↑  X", "Undo in a layout; with ↓, redo"},
                             {"Space", "Keep holding, use the other hand"},
                             {"L", "Lift the other hand into view"}};

constexpr auto kFirstKeys =
    "<b>Right mouse</b> look     <b>W A S D</b> walk     <b>Tab</b> menu     <b>F1</b> all keys";
constexpr auto kHoldingKeys = "<b>Wheel</b> push and pull     <b>T + mouse</b> turn     <b>F1</b> all keys";
constexpr auto kDialogKeys = "<b>Enter</b> or <b>Esc</b> answers the dialog";
constexpr auto kEscapeKey = "<b>Esc</b> closes the dialog";

constexpr float kLineHeight = 48;  // canvas units
constexpr Vec2 kCardSize{1680, 756};
constexpr float kKeysWidth = 270;
constexpr float kUnitsOfWindow = 1150;  // canvas units in the window's height
constexpr float kDistance = 0.5f;       // metres from the eye
constexpr float kInside = 0.97f;        // of the window
constexpr double kSecondsOfStatus = 20;
constexpr double kSecondsOfClick = 0.4;  // a longer press holds something
constexpr int kOrder = 20'000;           // over all panels, under the fade

Ref<DesktopHelp> current;

// Lays rows out from the card's upper left corner, so y is negative. Row 0 is the title, and the
// rows below it stand 16 units further down: row 1 is at -36 - 56 - 16 = -108. The eleven rows of
// kHands end at -724, within the card's 756 units; one more row needs a higher card.
void AddColumn(SceneObject& card, float left, const char* title, std::span<const KeyUse> uses) {
  constexpr float kTop = 36, kRowHeight = 56;
  const auto add = [&](const char* words, TextKind kind, float x, int row) -> UiText& {
    UiText& text = widgets::MakeText(card, words, kind);
    const Vec2 size(kCardSize.x / 2 - x, kRowHeight);
    RectTransform& rectangle = RectOf(text.Owner());
    rectangle.SetAnchors({0, 1}, {0, 1});
    rectangle.SetPivot({0, 1});
    rectangle.SetSize(size);
    rectangle.SetAnchoredPosition({left + x, -kTop - kRowHeight * static_cast<float>(row) - (row > 0 ? 16 : 0)});
    return text;
  };
  add(title, TextKind::Heading, 0, 0);
  int row = 1;
  for (const KeyUse& use : uses) {
    add(use.keys, TextKind::Body, 0, row).SetTone(Tone::Accent);
    add(use.use, TextKind::Body, kKeysWidth, row++);
  }
}

// `height`: -1 at the window's lower edge, 0 in the middle, 1 at the upper edge. Narrow windows show it smaller.
void Show(SceneObject& board, bool isShown, float height) {
  const Camera* camera = Camera::Main();
  board.SetActive(isShown && camera);
  // Without a camera the board has just been switched off, so this return also protects the use of
  // `camera` below.
  if (!board.IsActive()) return;
  const Vec2 half = DesktopView::HalfSize() * kDistance, size = RectOf(board).Size();
  // The first value makes 1150 canvas units fill the window's height, the second makes the board's
  // width fit. For the card, 1680 units wide, the second is the smaller one once the window is
  // narrower than about 1.5 times its height.
  const float scale = std::min(2 * half.y / kUnitsOfWindow, 2 * half.x * kInside / size.x);
  const SceneObject& eye = camera->Owner();
  board.SetLocalScale(Vec3(scale));
  // Half the board's own height is taken off, so that at -1 or 1 its edge, not its middle, meets
  // the margin. Taking the eye's rotation keeps it parallel to the window.
  board.SetPose(eye.ToWorld({0, height * (half.y * kInside - size.y * scale / 2), kDistance}), eye.Rotation());
}

// Fits the board to its text: the preferred width plus one line height of room on either side. The
// text has to be set before it is measured. OnLateUpdate calls this in each frame, and the early
// return spares the work while nothing changes.
void SetLine(UiText& line, const std::string& text) {
  if (line.Text() == text) return;
  line.SetText(text);
  RectOf(*line.Owner().Parent()).SetSize({line.SizeAlong(Axis::Horizontal).preferred + 2 * kLineHeight, kLineHeight});
}

}  // namespace

DesktopHelp& DesktopHelp::Make() {
  SceneObject* owner = World::Get().Create("Desktop help");
  // The help belongs to the program rather than to a scene, so loading another one must not remove
  // it.
  World::Get().KeepAcrossLoads(owner);
  return *owner->Add<DesktopHelp>();
}

DesktopHelp* DesktopHelp::Current() {
  return current;
}

void DesktopHelp::OnWake() {
  current = this;
  keys_ = &MakeLine("Keys");
  status_ = &MakeLine("Headset status");
  MakeCard();
}

Canvas& DesktopHelp::MakeBoard(const char* name) {
  Canvas& canvas = widgets::MakeCanvas(name, {kLineHeight, kLineHeight}, &Owner());
  canvas.Owner().SetLayer(kWindowOnlyLayer);
  canvas.SetOnTop(true);
  canvas.SetOrder(kOrder);
  // The boards lie over all panels; if they took the pointer, they would keep clicks from what is
  // beneath.
  canvas.Owner().Add<CanvasGroup>()->SetTakesPointer(false);
  auto& ground = *canvas.Owner().Add<UiImage>();
  ground.SetTone(Tone::Well);
  ground.SetRadius(kLineHeight / 2);
  return canvas;
}

// The text is a child of its board and stretches with it. SetLine and OnLateUpdate rely on this
// when they reach the board through the text's parent.
UiText& DesktopHelp::MakeLine(const char* name) {
  UiText& text = widgets::MakeText(MakeBoard(name).Owner(), "", TextKind::Caption, Align::Centre);
  RectOf(text.Owner()).Stretch();
  return text;
}

void DesktopHelp::MakeCard() {
  card_ = &MakeBoard("All keys");
  RectOf(card_->Owner()).SetSize(kCardSize);
  AddColumn(card_->Owner(), 48, "Moving and menus", kMoving);
  AddColumn(card_->Owner(), kCardSize.x / 2 + 20, "The mouse is your right hand", kHands);
}

void DesktopHelp::SetHeadsetStatus(const std::string& status) {
  // Compared before SetLine stores the new text. Repeating the same status doesn't prolong its 20
  // seconds.
  if (status != status_->Text()) statusUntil_ = Clock::RealNow() + kSecondsOfStatus;
  SetLine(*status_, status);
}

// May be called again and again with the same value: the time of the first call is kept until the
// hold ends, as OnLateUpdate measures the hold from there.
void DesktopHelp::SetHolding(bool isHolding) {
  if (!isHolding)
    holdingSince_.reset();
  else if (!holdingSince_)
    holdingSince_ = Clock::RealNow();
}

void DesktopHelp::OnLateUpdate() {
  if (Keyboard::Get().WentDown("F1")) isCardOpen_ = !isCardOpen_;
  const bool isHolding = holdingSince_ && Clock::RealNow() > *holdingSince_ + kSecondsOfClick;
  const DialogKeys* dialog = DialogKeys::Topmost();
  // A dialog goes before holding, and holding before the general keys. A press counts as holding
  // only after 0.4 seconds, so that a mere click doesn't make the line flicker.
  SetLine(*keys_, dialog ? dialog->TakesEnter() ? kDialogKeys : kEscapeKey : isHolding ? kHoldingKeys : kFirstKeys);
  Show(*keys_->Owner().Parent(), !isCardOpen_ && !UiInput::Get().WantsText(), -1);
  // With the card open, the status is shown however old it is; an empty one stays hidden.
  Show(*status_->Owner().Parent(), !status_->Text().empty() && (isCardOpen_ || Clock::RealNow() < statusUntil_), 1);
  Show(card_->Owner(), isCardOpen_, 0);
}

}  // namespace engine
