/*
 * Turns the words of a script line into an action that can be run later. Each row of the table
 * names the words a line starts with and a reader. The reader takes the remaining words, throws
 * WrongWords for one that doesn't fit, and returns a function that holds the values. Only that
 * function touches the driver or the host, so a wrong word shows while the script is read and a
 * wrong program while it is played. Most readers are templates over one method; commands with
 * optional parts in the middle have readers of their own. What the program can't do itself goes to
 * the host through Ask and AwaitHost.
 */
#include "engine/driver/ScriptCommands.h"

#include <iostream>

#include "engine/data/Preferences.h"
#include "engine/driver/Driver.h"
#include "engine/driver/ScriptWords.h"
#include "engine/driver/SoundChecks.h"
#include "engine/driver/View.h"
#include "engine/media/VideoCapture.h"
#include "engine/ui/Toggle.h"

namespace engine {
namespace {

using Action = ScriptCommand::Action;
using Kind = ScriptCommand::Kind;
using Request = std::vector<std::string>;
using Words = ScriptWords;

// Tolerances where a line gives none.
constexpr float kMetres = 0.01f, kDegrees = 1, kValue = 0.001f;
constexpr float kSecondsForOthers = 180;  // for a signal: the other program may have a long way to go

// An action that calls `function` with the driver and these arguments. Braces keep the order in which words are read.
template <class Function, class... Arguments>
struct Call {
  // The arguments come by value, so the deduced types lose const and references. The action
  // therefore owns its copies and can outlive the ScriptWords they were read from.
  explicit Call(Function function, Arguments... arguments) : function(function), arguments(std::move(arguments)...) {}
  // std::invoke takes both kinds of function in the table: for a member of Driver the driver
  // becomes the object, for a static one of SoundChecks it is the first argument. Default
  // arguments don't exist behind a pointer, so each row has to give every parameter, such as the
  // hand or Driver::kTimeout.
  void operator()(Driver& driver, const ScriptHost&) const {
    std::apply([&](const auto&... values) { std::invoke(function, driver, values...); }, arguments);
  }
  Function function;
  std::tuple<Arguments...> arguments;
};

// For commands without arguments. Words that follow stay untaken.
template <auto Method>
Action Plain(Words&) {
  return Call{Method};
}

// The hand must be named here; there is no falling back to the right one as with HandOrRight.
template <auto Method>
Action WithHand(Words& words) {
  return Call{Method, words.NamedHand()};
}

template <auto Method>
Action WithTarget(Words& words) {
  return Call{Method, words.Target()};
}

// Differs from WithTarget only in what the complaint calls a missing word.
template <auto Method>
Action WithText(Words& words) {
  return Call{Method, words.Text("the text")};
}

template <auto Method>
Action WithTargetAndText(Words& words) {
  return Call{Method, words.Target(), words.Text("the text")};
}

template <auto Method>
Action WithSeconds(Words& words) {
  return Call{Method, words.Number("the number of seconds")};
}

// Three numbers, then perhaps a hand: "twist 0 90 0 left" gives the vector (0, 90, 0) and
// Hand::Left.
template <auto Method>
Action WithVector(Words& words) {
  return Call{Method, words.Point(), words.HandOrRight()};
}

// The time limit is optional, but a word in its place that is no number is refused rather than
// skipped.
template <auto Method>
Action WaitOn(Words& words) {
  return Call{Method, words.Target(), words.NumberOr(Driver::kTimeout)};
}

template <auto One, auto Both>
Action WithButton(Words& words) {
  const Driver::Button button = words.NamedButton();
  // Has to be tried before HandOrRight, which throws for words other than left and right. "hold
  // grip both" calls Both with the grip alone, "hold grip" calls One with the grip and the right
  // hand.
  if (words.Take("both")) return Call{Both, button};
  return Call{One, button, words.HandOrRight()};
}

// The state is fixed by the table's row, so the line gives only the target.
template <Driver::State kState>
Action ExpectState(Words& words) {
  return Call{&Driver::ExpectState, words.Target(), kState};
}

template <auto Method>
Action Announce(Words& words) {
  // The log belongs to the driver, which is known only when the action runs, so the method is
  // applied to it there and not through Call.
  return [part = words.Text("the text")](Driver& driver, auto&) { (driver.GetLog().*Method)(part); };
}

Action ReadLookAt(Words& words) {
  // A place holds either a point or a target's text, and the visit passes on whichever it is.
  // "look at 0 1.5 2" gives a point, "look at Door" a text.
  return
      [place = words.Place()](Driver& driver, auto&) { std::visit([&](const auto& at) { driver.LookAt(at); }, place); };
}

Action ReadPointAt(Words& words) {
  const Driver::Place place = words.Place();
  return [place, hand = words.HandOrRight()](Driver& driver, auto&) {
    std::visit([&](const auto& at) { driver.PointAt(at, hand); }, place);
  };
}

// "drag Lid to 0 1 -2 with grip left" goes from the target Lid to a point, with the grip of the
// left hand. Without "with" the button is the trigger, and without a hand it is the right one. The
// hand must stay last, since HandOrRight takes whatever word is left as a hand.
Action ReadDrag(Words& words) {
  const Driver::Place from = words.Place();
  words.Require("to");
  return Call{&Driver::Drag, from, words.Place(), words.Take("with") ? words.NamedButton() : Driver::Button::Trigger,
              words.HandOrRight()};
}

Action ReadSlide(Words& words) {
  const std::string slider = words.Target();
  words.Require("to");
  return Call{&Driver::Slide, slider, words.Number("the fraction"), words.HandOrRight()};
}

// For what a first press may bring into view, and only a second one puts away.
void PressUntilGone(Driver& driver, Driver::Button button, Hand hand, const std::string& target) {
  // The pause before the target is looked for again. Without it a target that is still vanishing
  // would get the second press as well.
  constexpr float kSecondsToGo = 0.4f;
  driver.Press(button, hand);
  driver.Wait(kSecondsToGo);
  if (driver.IsShown(target)) driver.Press(button, hand);
  // There are two presses at most; whether they were enough is decided by this wait.
  driver.WaitUntilGone(target);
}

Action ReadPress(Words& words) {
  const Driver::Button button = words.NamedButton();
  // HandOrRight won't do here: in "press menu until gone Panel" it would take "until" for a hand
  // and throw.
  const Hand hand = words.Take("left") ? Hand::Left : Hand::Right;
  // Right is already the default, but the word must still be taken, or "until" would not be the
  // next one.
  if (hand == Hand::Right) words.Take("right");
  if (!words.Take("until")) return Call{&Driver::Press, button, hand};
  words.Require("gone");
  return
      [button, hand, target = words.Target()](Driver& driver, auto&) { PressUntilGone(driver, button, hand, target); };
}

// One reader for both commands; kOn is the state the toggle is to have afterwards.
template <bool kOn>
Action ReadSwitch(Words& words) {
  return [target = words.Target()](Driver& driver, auto&) {
    // Find gives null while nothing matches, so the wait has to come before it.
    driver.WaitUntilShown(target);
    const auto* toggle = View::ControlOf<Toggle>(*View::Find(target));
    if (!toggle) throw DriverFailure(fmt::format("\"{}\" is no toggle", target));
    // Clicks only when the state differs, so a toggle that is already right is left alone and the
    // command can be repeated.
    if (toggle->IsOn() != kOn) driver.Click(target);
  };
}

Action ReadPush(Words& words) {
  const float x = words.Number("x"), y = words.Number("y");
  // Each axis is checked by itself and the limits are included, so "push 1 1" is accepted though
  // that vector is longer than 1.
  if (std::abs(x) > 1 || std::abs(y) > 1) throw WrongWords("a thumbstick moves from -1 to 1");
  return Call{&Driver::PushThumbstick, Vec2(x, y), words.HandOrRight()};
}

Action ReadExpectMoved(Words& words) {
  const std::string target = words.Target();
  // Without "by" only the target is handed over. "expect moved Box by 0 1 0 within 0.1" also gives
  // the offset (0, 1, 0) and the tolerance 0.1, which is kMetres when "within" is left out.
  if (!words.Take("by")) return Call{&Driver::ExpectMoved, target};
  return Call{&Driver::ExpectMovedBy, target, words.Point(), words.Tolerance(kMetres)};
}

Action ReadSetting(Words& words) {
  const std::string key = words.Text("the key");
  // The setter's type and the value's type are deduced apart, so they need only be convertible,
  // not equal. The action copies key and value, because the words are gone when it runs.
  const auto set = [key]<class Value>(void (Preferences::*method)(std::string_view, Value), auto value) -> Action {
    return [=](Driver&, auto&) { (Preferences::Instance().*method)(key, value); };
  };
  // The way the value is written chooses its type. "setting size float 1" stores the float 1,
  // "setting size 1" the integer 1, and "setting size "1"" a text, since quoted words count
  // neither as numbers nor as keywords. Without "float" a fraction is cut off: 2.7 becomes 2.
  if (words.Take("float")) return set(&Preferences::SetFloat, words.Number("the value"));
  if (words.StartWithNumber()) return set(&Preferences::SetInt, static_cast<int>(words.Number("the value")));
  return set(&Preferences::SetText, words.Text("the value"));
}

// To the console: the log cuts and dates lines.
template <class Describe>
Action Print(Describe describe) {
  // The description is made when the command is played, not when it is read. The flush puts it out
  // before the next command starts.
  return [describe](Driver& driver, auto&) { std::cout << describe(driver) << std::flush; };
}

std::string DescribeTimes(Driver& driver) {
  // The text has to be taken before the reset. Each "times" thus covers only what was measured
  // since the one before it.
  const std::string text = driver.Meter().Describe();
  driver.Meter().Reset();
  return text;
}

// What the host does ------------------------------------------------------------------------------------

void RequireHost(const ScriptHost& host) {
  // Play's default host is an empty function, and calling that would throw std::bad_function_call,
  // which says nothing about the script.
  if (!host) throw DriverFailure("this command works only in a tour: see docs/driver.md");
}

Action Ask(Request request) {
  return [request](Driver&, const ScriptHost& host) {
    RequireHost(host);
    // An empty answer means success; any other is the reason for the failure and becomes its
    // message.
    if (const std::string fault = host(request); !fault.empty()) throw DriverFailure(fault);
  };
}

// Asks until the host agrees; meanwhile the program runs in real time, as the others do.
Action AwaitHost(Request request, float seconds) {
  return [=](Driver& driver, const ScriptHost& host) {
    RequireHost(host);
    // A script may have chosen either clock, so the earlier choice is kept and put back after the
    // wait.
    const bool wasRealTime = driver.IsRealTime();
    driver.SetRealTime(true);
    // The request needs at least three words, as the second and third name what is awaited:
    // {"has", "signal", "ready"} is reported as the signal "ready". Any text from the host counts
    // as "not yet" and is dropped, so a refusal ends the wait only when the time is up.
    driver.WaitFor(
        fmt::format("the {} \"{}\"", request[1], request[2]), [&] { return host(request).empty(); }, seconds);
    driver.SetRealTime(wasRealTime);
  };
}

// A new row goes above those whose words it starts with: "wait for signal" stands above "wait
// for", and that above "wait"; the bare "expect" comes after its longer relatives. The second text
// only describes the arguments. What is accepted is decided by the reader, so the two must be
// changed together. A row without a kind is an Act.
const ScriptCommand kCommands[] = {
    {"look at", "PLACE", ReadLookAt},
    {"stand at", "X Y Z",
     [](Words& w) -> Action {
       return Call{&Driver::StandAt, w.Point()};
     }},
    {"point at", "PLACE [HAND]", ReadPointAt},
    {"move hand to", "PLACE [HAND]",
     [](Words& w) -> Action {
       // Passes the place on as it is, where "look at" and "point at" unpack it first.
       return Call{&Driver::MoveHandTo, w.Place(), w.HandOrRight()};
     }},
    {"move hand by", "X Y Z [HAND]", WithVector<&Driver::MoveHandBy>},
    {"twist", "X Y Z [HAND]", WithVector<&Driver::Twist>},
    {"raise", "HAND", WithHand<&Driver::Raise>},
    {"rest", "HAND", WithHand<&Driver::Rest>},
    {"click", "TARGET [HAND]",
     [](Words& w) -> Action {
       return Call{&Driver::Click, w.Target(), w.HandOrRight()};
     }},
    {"switch on", "TARGET", ReadSwitch<true>},
    {"switch off", "TARGET", ReadSwitch<false>},
    {"drag", "PLACE to PLACE [with BUTTON] [HAND]", ReadDrag},
    {"slide", "TARGET to FRACTION [HAND]", ReadSlide},
    {"press", "BUTTON [HAND] [until gone TARGET]", ReadPress},
    {"hold key", "NAME", WithText<&Driver::HoldKey>},
    {"release key", "NAME", WithText<&Driver::ReleaseKey>},
    {"hold", "BUTTON [HAND | both]", WithButton<&Driver::Hold, &Driver::HoldBoth>},
    {"release", "BUTTON [HAND | both]", WithButton<&Driver::Release, &Driver::ReleaseBoth>},
    {"push", "X Y [HAND]", ReadPush},
    {"scroll to", "TARGET", WithText<&Driver::ScrollTo>},
    {"scroll", "LINES [HAND]",
     [](Words& w) -> Action {
       // The lines go into y and x stays 0, so "scroll -3" hands over (0, -3).
       return Call{&Driver::Scroll, Vec2(0, w.Number("the number of lines")), w.HandOrRight()};
     }},
    {"type", "TEXT", WithText<&Driver::Type>},
    {"fill", "TARGET TEXT", WithTargetAndText<&Driver::Fill>},
    {"key", "KEY",
     [](Words& w) -> Action {
       // The name is checked while the script is read, but it is handed over as text.
       return Call{&Driver::PressKey, w.NamedKey()};
     }},
    {"desk on", "",
     [](Words&) -> Action {
       return Call{&Driver::SetAtDesk, true};
     }},
    {"desk off", "",
     [](Words&) -> Action {
       return Call{&Driver::SetAtDesk, false};
     }},
    {"lose", "HAND", WithHand<&Driver::LoseController>},
    {"find", "HAND", WithHand<&Driver::FindController>},
    {"take off", "", Plain<&Driver::TakeOff>},
    {"put on", "", Plain<&Driver::PutOn>},
    {"speak", "NAME", WithText<&SoundChecks::Speak>},
    {"stop speaking", "", Plain<&SoundChecks::StopSpeaking>},
    {"drop voice packets", "PERCENT",
     [](Words& w) -> Action {
       return Call{&SoundChecks::DropVoicePackets, w.Number("the percentage")};
     }},
    {"video size", "WIDTH HEIGHT",
     [](Words& w) -> Action {
       // The braces make the width be read before the height. The size goes into a static member,
       // so the action doesn't use the driver.
       const Vec2 size{w.Number("the width"), w.Number("the height")};
       return [size](Driver&, const ScriptHost&) { VideoCapture::FrameSizeOverride = Int2(size); };
     },
     Kind::SetUp},

    {"wait for signal", "NAME [SECONDS]",
     [](Words& w) {
       // The name needs a statement of its own. The order in which a function's arguments are
       // evaluated is not fixed, so within the call below the seconds could be read before the
       // name.
       const std::string name = w.Text("the signal");
       return AwaitHost({"has", "signal", name}, w.NumberOr(kSecondsForOthers));
     }},
    {"wait for", "TARGET [SECONDS]", WaitOn<&Driver::WaitUntilShown>},
    {"wait until gone", "TARGET [SECONDS]", WaitOn<&Driver::WaitUntilGone>},
    {"wait until idle", "", Plain<&Driver::WaitUntilIdle>},
    {"wait", "SECONDS", WithSeconds<&Driver::Wait>},
    {"clock real", "",
     [](Words&) -> Action {
       return Call{&Driver::SetRealTime, true};
     },
     Kind::SetUp},
    {"lockstep on", "",
     [](Words&) -> Action {
       return Call{&Driver::SetLockstep, true};
     },
     Kind::SetUp},
    {"lockstep off", "",
     [](Words&) -> Action {
       return Call{&Driver::SetLockstep, false};
     },
     Kind::SetUp},
    {"clock own", "",
     [](Words&) -> Action {
       return Call{&Driver::SetRealTime, false};
     },
     Kind::SetUp},

    {"expect no", "TARGET",
     [](Words& w) -> Action {
       // This waits as well: a target that is still there at first may go within Driver::kTimeout.
       // "wait until gone" does the same with a time of the script's choice.
       return Call{&Driver::WaitUntilGone, w.Target(), Driver::kTimeout};
     }},
    {"expect in view", "TARGET", WithTarget<&Driver::ExpectInView>},
    {"expect count", "TARGET NUMBER",
     [](Words& w) -> Action {
       return Call{&Driver::ExpectCount, w.Target(), static_cast<int>(w.Number("the number"))};
     }},
    {"expect text", "TARGET TEXT", WithTargetAndText<&Driver::ExpectText>},
    {"expect on", "TARGET", ExpectState<Driver::State::On>},
    {"expect off", "TARGET", ExpectState<Driver::State::Off>},
    {"expect enabled", "TARGET", ExpectState<Driver::State::Enabled>},
    {"expect disabled", "TARGET", ExpectState<Driver::State::Disabled>},
    {"expect value", "TARGET NUMBER [within TOLERANCE]",
     [](Words& w) -> Action {
       // "expect value Volume 0.5 within 0.1" hands over 0.5 and 0.1; without "within" the
       // tolerance is kValue, 0.001.
       return Call{&Driver::ExpectValue, w.Target(), w.Number("the value"), w.Tolerance(kValue)};
     }},
    {"expect position", "TARGET X Y Z [within METRES]",
     [](Words& w) -> Action {
       return Call{&Driver::ExpectPosition, w.Target(), w.Point(), w.Tolerance(kMetres)};
     }},
    {"expect angles", "TARGET X Y Z [within DEGREES]",
     [](Words& w) -> Action {
       return Call{&Driver::ExpectAngles, w.Target(), w.Point(), w.Tolerance(kDegrees)};
     }},
    {"expect scale", "TARGET NUMBER [within TOLERANCE]",
     [](Words& w) -> Action {
       return Call{&Driver::ExpectScale, w.Target(), w.Number("the scale"), w.Tolerance(kValue)};
     }},
    {"expect material", "TARGET NAME NUMBER",
     [](Words& w) -> Action {
       // The second Target() reads the NAME of the usage text, and the number loses any fraction.
       return Call{&Driver::ExpectMaterial, w.Target(), w.Target(), static_cast<int>(w.Number("the number"))};
     }},
    {"expect near", "TARGET TARGET [within METRES]",
     [](Words& w) -> Action {
       return Call{&Driver::ExpectNear, w.Target(), w.Target(), w.Tolerance(kMetres)};
     }},
    {"remember", "TARGET", WithTarget<&Driver::Remember>},
    {"expect moved", "TARGET [by X Y Z [within METRES]]", ReadExpectMoved},
    {"expect turned", "TARGET DEGREES [within DEGREES]",
     [](Words& w) -> Action {
       return Call{&Driver::ExpectTurned, w.Target(), w.Number("the angle"), w.Tolerance(kDegrees)};
     }},
    {"expect vibration", "HAND", WithHand<&Driver::ExpectVibration>},
    {"expect sound", "SECONDS", WithSeconds<&SoundChecks::ExpectSound>},
    {"expect silence", "SECONDS", WithSeconds<&SoundChecks::ExpectSilence>},
    {"expect voice gaps up to", "MILLISECONDS",
     [](Words& w) -> Action {
       return Call{&SoundChecks::ExpectVoiceGaps, w.Number("the milliseconds")};
     }},
    {"expect colour", "TARGET RED GREEN BLUE [within TOLERANCE]",
     [](Words& w) -> Action {
       // The inner braces keep red, green and blue in the order of the line. The tolerance, 0.05
       // by default, is wider than kValue.
       return Call{&Driver::ExpectColor, w.Target(), Vec3{w.Number("red"), w.Number("green"), w.Number("blue")},
                   w.Tolerance(0.05f)};
     }},
    {"expect log", "TEXT", WithText<&Driver::ExpectLog>},
    {"expect file", "PATH",
     [](Words& w) {
       // The host is asked until it has the file. Only one word is read, so the order of
       // evaluation doesn't matter here, and the script can't change the time limit.
       return AwaitHost({"has", "file", w.Text("the path")}, Driver::kTimeout);
     }},
    {"expect error", "TEXT", Announce<&LogWatch::ExpectError>, Kind::SetUp},
    {"allow error", "TEXT", Announce<&LogWatch::AllowError>, Kind::SetUp},
    {"expect", "TARGET",
     [](Words& w) -> Action {
       // The same wait as "wait for", but without a time of the script's choice.
       return Call{&Driver::WaitUntilShown, w.Target(), Driver::kTimeout};
     }},

    {"picture", "NAME",
     [](Words& w) -> Action {
       return Call{&Driver::TakePicture, w.Text("the picture's name")};
     }},
    {"tree", "[TARGET]",
     [](Words& w) { return Print([target = w.TextOr("")](Driver& driver) { return driver.DescribeTree(target); }); }},
    {"where", "TARGET",
     [](Words& w) { return Print([target = w.Target()](Driver& driver) { return driver.DescribePose(target); }); }},
    {"screen", "", [](Words&) { return Print([](Driver& driver) { return driver.DescribeScreen(); }); }},
    {"times", "", [](Words&) { return Print(DescribeTimes); }},
    {"glide", "SECONDS", WithSeconds<&Driver::SetGlide>, Kind::SetUp},

    {"setting", "KEY [float] VALUE", ReadSetting, Kind::SetUp},
    {"write file", "PATH TEXT",
     [](Words& w) {
       // The words stand in a braced list, so the path is read before the text.
       return Ask({"write", w.Text("the path"), w.Text("the text")});
     },
     Kind::SetUp},
    {"platform preference", "NAME VALUE",
     [](Words& w) {
       return Ask({"preference", w.Text("the name"), w.Text("the value")});
     },
     Kind::SetUp},
    {"platform switch", "NAME VALUE",
     [](Words& w) {
       return Ask({"switch", w.Text("the name"), w.Text("the value")});
     },
     Kind::SetUp},
    {"microphone tone", "", [](Words&) { return Ask({"microphone"}); }, Kind::SetUp},
    {"platform stop", "", [](Words&) { return Ask({"stop"}); }, Kind::SetUp},
    {"platform start", "", [](Words&) { return Ask({"resume"}); }, Kind::SetUp},
    {"start program", "NAME",
     [](Words& w) {
       return Ask({"start", w.Text("the script's name")});
     },
     Kind::SetUp},
    {"kill program", "NAME",
     [](Words& w) {
       // No kind is given, so this is an Act, while "start program" is a SetUp.
       return Ask({"kill", w.Text("the program")});
     }},
    {"signal", "NAME",
     [](Words& w) {
       // The counterpart of "wait for signal", which asks the host {"has", "signal", NAME}.
       return Ask({"signal", w.Text("the signal")});
     },
     Kind::SetUp},
    {"restart", "", [](Words&) { return Ask({"restart"}); }, Kind::Restart},
};

}  // namespace

// The span refers to a static array, so it stays valid for as long as the program runs, and it
// keeps the order of the rows.
std::span<const ScriptCommand> ScriptCommand::All() {
  return kCommands;
}

}  // namespace engine
