// A late joiner of a session in the layout of 2,000 components, after 2,000 edits.
#include "../support/Participant.h"
#include "../support/SessionServerProcess.h"
#include "../support/SimulatedClient.h"
#include "LargeLayout.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "MeasuredProgram.h"
#include "protocol/ActionIds.h"
#include "protocol/records/UndoRecords.h"
#include "web/ExperienceLoading.h"

using namespace brindlow;
using namespace engine;
using bench::large_layout::kComponents;

namespace {

// 2,000 edits are 50 rounds of 40, with 2 adds and 1 delete in each: 100 added and 50 deleted. The
// final check relies on these, so they must agree with the split in SendEdit.
constexpr int kEdits = 2000, kAdded = kEdits / 20, kDeleted = kEdits / 40;

template <class Record>
void RecordForUndo(const NetworkedBehaviourManager& relay, const Record& record) {
  // The record's own type gives the kType under which it is sent, so one template serves all
  // kinds.
  StateWriter writer;
  writer.Write(record);
  relay.ByteArrayActionServerRpc(NetworkedActionType::Undo, 0, Record::kType, writer.Take());
}

// Of every 40: 2 adds, a delete, 4 locks, 4 groupings, an outline and 28 moves, each about another component.
void SendEdit(const NetworkedBehaviourManager& relay, int number) {
  constexpr auto kLayout = NetworkedActionType::Layout;
  // Components are numbered from 1, and there are as many edits as components, so each edit has an
  // id of its own and none touches a component that an earlier one deleted.
  const int kind = number % 40, id = number + 1;
  const Vec3 position(number % 50 * 3.5f - 90, 1.3f, number / 50 * 3.5f - 70);
  // The model changes every 20 edits, so the two adds of one round share a model.
  const Guid model = bench::large_layout::ModelId(number / 20 % bench::large_layout::kModels);
  const auto move = [&](int instance) {
    relay.IntVectorArrayActionServerRpc(kLayout, 0, LayoutAction::TransformComponent, instance,
                                        std::vector{position, Vec3(0)});
  };
  if (kind < 2) {
    // Ids above kComponents cannot clash with those of the layout: edit 41 has id 42 and adds
    // component 2042.
    relay.IntBoolTextTextArrayActionServerRpc(kLayout, 0, LayoutAction::AddComponent, kComponents + id, true,
                                              model.ToText(), {});
    // The add itself carries no position, so the move has to follow it.
    move(kComponents + id);
    RecordForUndo(relay, undo_record::Add{kComponents + id, model, position, kNoRotation, true});
  } else if (kind < 3) {
    relay.IntBoolActionServerRpc(kLayout, 0, LayoutAction::RemoveComponent, id, true);
    RecordForUndo(relay, undo_record::Delete{id, model, position, kNoRotation, true});
  } else if (kind < 7) {
    relay.IntActionServerRpc(kLayout, 0, LayoutAction::LockComponent, id);
    RecordForUndo(relay, undo_record::Lock{id});
  } else if (kind < 11) {
    // number / 40 is the round, so the four groupings of a round put their components into one
    // group: edits 47 to 50 all name group 1.
    relay.IntIntVectorActionServerRpc(kLayout, 0, LayoutAction::GroupingComponent, id, number / 40, Vec3(1));
    RecordForUndo(relay, undo_record::Group{id, -1, number / 40});
  } else if (kind < 12) {
    // Here the component's id goes where the layout actions pass 0. This is also the one kind of
    // edit that sends no undo record.
    relay.BoolStringActionServerRpc(NetworkedActionType::ProductStructure, id, ProductStructureAction::SetOutlineState,
                                    true, "0");
  } else {
    move(id);
    RecordForUndo(relay, undo_record::Move{id, {Vec3(0), kNoRotation, position, kNoRotation}});
  }
}

// In a process of its own: a process has one world and one kind of client.
[[noreturn]] void Present(uint16_t port) {
  // The kernel kills this process when its parent dies, so a benchmark that crashes before the
  // destructor of Presenter leaves no presenter behind.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  Log::SetConsole(false);
  World world;
  // The stopwatch lives in the lambda and runs from here on, which limits the whole process to 600
  // seconds. _exit skips the exit handlers and static destructors that the fork copied from the
  // parent.
  const auto runFrame = [&world, whole = Stopwatch()] {
    if (whole.Seconds() > 600) _exit(1);
    world.RunFrame(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  };
  SimulatedClient& client = SimulatedClient::Create("Presenter");
  client.IsRecording = false;
  client.Network().StartClient("127.0.0.1", port);
  while (!client.HasJoined() || !client.Relay().IsOwner()) runFrame();
  // The order matters: the layout is loaded first, then each component gets its bounds, and only
  // then come the edits that refer to them.
  client.User->LoadServerRpc(sample_layout::kHall.ToText(), ExperienceType::FactoryLayout, sample_layout::kId.ToText(),
                             false, std::nullopt);
  for (int id = 1; id <= kComponents; ++id)  // as a presenter does while the layout opens
    client.Relay().IntVectorActionServerRpc(NetworkedActionType::Layout, 0, LayoutAction::MissingComponentBounds, id,
                                            Vec3(1));
  // All edits go out without a frame between them. The loop after this keeps the connection alive
  // until the process is killed.
  for (int number = 0; number < kEdits; ++number) SendEdit(client.Relay(), number);
  while (true) runFrame();
}

struct Presenter {
  // The child goes into Present, which does not return, so only the parent gets past the
  // constructor and on with the benchmark.
  explicit Presenter(uint16_t port) : process(fork()) {
    if (process < 0) throw std::runtime_error("no process for the presenter");
    if (process == 0) Present(port);
  }
  // waitpid collects the killed child, which would otherwise stay behind as a zombie.
  ~Presenter() {
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
  }
  const pid_t process;
};

}  // namespace

// From the moment at which the session's scene stands until the joiner's layout is like the presenter's.
FIGURES(Join, {"session.join", "ms", 14}) {
  const SessionServerProcess server;
  // Forked before the program is made, since a fork copies only the calling thread and the child
  // builds a world of its own. The server comes earlier still, because its port is needed.
  const Presenter presenter(server.Port());
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  Driver& driver = program.Driver();
  program.SignIn();
  bench::large_layout::Store();
  Participant::AllowChunkLines(driver);
  Participant::Join(program, "Late", server.Port());
  driver.WaitFor(
      "the session's scene", [] { return NetworkClientMain::Instance && NetworkClientMain::Instance->IsConnected(); },
      60);

  // Starts only once the connection stands, so the time to connect is not counted.
  const Stopwatch joining;
  const double opening = program.LongestFrame([&] { sample_layout::WaitUntilOpen(program); });
  const double opened = joining.Seconds();
  // Measured apart from the opening, so that the printed line tells which of the two held the
  // longest frame.
  const double replaying = program.LongestFrame([&] {
    driver.WaitFor("the presenter's edits", Participant::IsUpToDate, 300);
    fmt::print(stderr, "joining took {:.1f} s, {:.1f} s of them for the edits\n", joining.Seconds(),
               joining.Seconds() - opened);
    driver.Wait(1);  // the last components glide to their places
  });
  // 2,000 + 100 - 50 = 2,050 components. Another number means that edits were lost or applied
  // twice.
  if (BaseComponentManager::Instance->GetComponentInstances().size() != kComponents + kAdded - kDeleted)
    throw std::runtime_error("the joiner has other components than the presenter");
  fmt::print(stderr, "longest frames: {:.1f} ms while loading, {:.1f} ms while replaying\n", opening, replaying);
  bench::Report("session.join", std::max(opening, replaying));
}
