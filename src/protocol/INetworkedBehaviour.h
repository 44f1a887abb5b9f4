#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Bytes.h"
#include "protocol/StringVector3Struct.h"

namespace brindlow {

// The controller of one channel. In the application it hands the presenter's edits to its feature; in the session
// server it keeps the state that late joiners get. Derive from BaseNetworkedBehaviour.
class INetworkedBehaviour {
 public:
  // One relayed action with its arguments: calls the Perform…Action of its kind. It may be kept and run later.
  using Action = std::function<void(INetworkedBehaviour&)>;

  virtual ~INetworkedBehaviour() = default;

  virtual void ClearState() = 0;
  virtual std::optional<engine::Bytes> GetState() = 0;

  // Every action comes through here, so a controller that must hold actions back has one place for it.
  virtual void ReceiveAction(const Action& action) = 0;
  // `modelRef` is the model instance, in channels that address one. An absent text or array comes as an empty one.
  virtual void PerformAnyAction(int modelRef, int actionId, const std::vector<bool>& bools,
                                const std::vector<int>& ints, const std::vector<std::string>& strings,
                                const std::vector<engine::Vec3>& vector3s) = 0;
  virtual void PerformIntAction(int modelRef, int actionId, int value) = 0;
  virtual void PerformBoolAction(int modelRef, int actionId, bool value) = 0;
  virtual void PerformByteArrayAction(int modelRef, int actionId, const engine::Bytes& value) = 0;
  virtual void PerformIntBoolAction(int modelRef, int actionId, int iValue, bool bValue) = 0;
  virtual void PerformIntBoolStringAction(int modelRef, int actionId, int iValue, bool bValue,
                                          const std::string& text) = 0;
  virtual void PerformIntBoolStringStringArrayAction(int modelRef, int actionId, int iValue, bool bValue,
                                                     const std::string& text,
                                                     const std::vector<std::string>& texts) = 0;
  virtual void PerformIntIntStringAction(int modelRef, int actionId, int iValue1, int iValue2,
                                         const std::string& text) = 0;
  virtual void PerformIntVectorArrayAction(int modelRef, int actionId, int value,
                                           const std::vector<engine::Vec3>& vectors) = 0;
  virtual void PerformIntVectorAction(int modelRef, int actionId, int value, engine::Vec3 vectorValue) = 0;
  virtual void PerformIntStringAction(int modelRef, int actionId, int value, const std::string& text) = 0;
  virtual void PerformIntIntAction(int modelRef, int actionId, int iValue1, int iValue2) = 0;
  virtual void PerformIntIntVectorAction(int modelRef, int actionId, int iValue1, int iValue2,
                                         engine::Vec3 vectorValue) = 0;
  virtual void PerformBoolStringAction(int modelRef, int actionId, bool bValue, const std::string& sValue) = 0;
  virtual void PerformIntStringVector3StructArrayAction(int modelRef, int actionId, int value,
                                                        const std::vector<StringVector3Struct>& structs) = 0;
  virtual void PerformStringStringBoolAction(int modelRef, int actionId, const std::string& sValue1,
                                             const std::string& sValue2, bool bValue) = 0;
  virtual void PerformStringIntStringAction(int modelRef, int actionId, const std::string& sValue1, int iValue1,
                                            const std::string& sValue2) = 0;

  // A long state is announced and then comes in chunks; a short one comes whole.
  virtual void ReceiveStateAlert(int numberSegments) = 0;
  virtual void ReceiveChunk(const engine::Bytes& chunk) = 0;
  virtual void SetState(const engine::Bytes& state) = 0;

  virtual void SetActiveState(bool isActive) = 0;  // active: the local user presents, and publishes edits
};

}  // namespace brindlow
