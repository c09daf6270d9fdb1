// What a match against somebody far away needs: the service that carries its messages, the messages themselves, and the
// buttons that ask for an opponent. This device has no such service, so nobody is ever found.
#pragma once

#include "framework/kernel/Services.h"
#include "framework/online/publishing/ServiceButtons.h"

namespace framework {

// A component of the kernel's object may serve it; without one the interface itself does nothing.
class IRealtimeMultiplayerService : public IService {
 public:
  virtual void Init() {}
  virtual void ShowMatchmakerWithMinMaxPlayers(int minPlayers, int maxPlayers) {}
  virtual void StartQuickMatch(int minPlayers, int maxPlayers) {}
  virtual std::string SendRawMessageToAllPeers(const std::string& bytes, bool reliably) { return {}; }
  virtual void DisconnectFromMatch() {}
  virtual bool IsMaster() const { return true; }  // whose word counts in the match
};

class IRealtimeMatchManager {
 public:
  virtual ~IRealtimeMatchManager() = default;
  virtual void FindMultiplayerMatch() = 0;
  virtual void FindQuickMatch() = 0;
};

// ---------------------------------------------------------------- messages

class MessageWriter {
 public:
  void Write(std::int32_t number);
  std::string bytes;
};

class MessageReader {
 public:
  explicit MessageReader(std::string_view bytes) : left_(bytes) {}
  void Read(std::int32_t& number);  // keeps it when there is nothing left to read
  bool IsTooShort() const { return isTooShort_; }

 private:
  std::string_view left_;
  bool isTooShort_ = false;
};

// The bytes do not say which message they are: both sides know what comes next.
class BaseDto {
 public:
  virtual ~BaseDto() = default;
  std::string Serialize() const;
  bool Desserialize(std::string_view data);  // false when there are too few bytes

 protected:
  virtual void DoSerialize(MessageWriter& writer) const {}
  virtual void DoDesserialize(MessageReader& reader) {}
};

struct PingDto : BaseDto {};

struct ReadyDto : BaseDto {
  std::int32_t level = 0;

 protected:
  void DoSerialize(MessageWriter& writer) const override { writer.Write(level); }
  void DoDesserialize(MessageReader& reader) override { reader.Read(level); }
};

struct GameOverDto : BaseDto {
  std::int32_t score = 0;

 protected:
  void DoSerialize(MessageWriter& writer) const override { writer.Write(score); }
  void DoDesserialize(MessageReader& reader) override { reader.Read(score); }
};

struct SyncRealtimeDto : BaseDto {
  std::int32_t randomSeed = 0;  // so that chance is the same for all

 protected:
  void DoSerialize(MessageWriter& writer) const override { writer.Write(randomSeed); }
  void DoDesserialize(MessageReader& reader) override { reader.Read(randomSeed); }
};

// ---------------------------------------------------------------- buttons

struct RequestMultiplayerMatchSignal : engine::Signal<> {};
struct RequestMultiplayerQuickMatchSignal : engine::Signal<> {};
struct RequestMultiplayerInviteSignal : engine::Signal<> {};
struct RequestMultiplayerWaitingRoomSignal : engine::Signal<> {};

class MultiplayerButtonView : public ServiceButtonView {
 protected:
  bool NeedsConnection() const override { return true; }
  void Act() override { requestMultiplayerMatchSignal->Dispatch(); }

 private:
  Inject<RequestMultiplayerMatchSignal> requestMultiplayerMatchSignal;
};

class AndroidMultiplayerView : public GameView {
 public:
  OPERATIONS(AndroidMultiplayerView, OnQuickMatchClick, OnInviteClick, OnWaitingForInviteClick)
  void OnQuickMatchClick() { multiplayerQuickMatch->Dispatch(); }
  void OnInviteClick() { multiplayerInvite->Dispatch(); }
  void OnWaitingForInviteClick() { multiplayerWaitForInvite->Dispatch(); }

 private:
  Inject<RequestMultiplayerQuickMatchSignal> multiplayerQuickMatch;
  Inject<RequestMultiplayerInviteSignal> multiplayerInvite;
  Inject<RequestMultiplayerWaitingRoomSignal> multiplayerWaitForInvite;
};

}  // namespace framework
