// Carries what was saved from the write-ahead log into the database file and on to the disk, beside the game's thread.
// So a save need not wait for the disk, and a power cut costs at most its last moment. First it makes a copy of the
// file as it is at the start, for repairs.
#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/data/Sqlite.h"
#include "framework/data/GameDB.h"

namespace framework {

class GameDB::Keeper {
 public:
  Keeper(const std::filesystem::path& file, const std::filesystem::path& copy)
      : database_(file), thread_([this, copy, bytes = database_.Bytes()](std::stop_token stop) mutable {
          Copy(std::move(bytes), copy);
          Work(stop);
        }) {}

  void Wake() {
    {
      const std::lock_guard lock(mutex_);
      due_ = true;
    }
    wake_.notify_one();
  }

 private:
  static void Copy(std::string bytes, const std::filesystem::path& copy) {
    try {
      engine::WriteFile(copy, bytes);
    } catch (const std::exception&) {  // the copy of an earlier start remains
    }
  }
  void Work(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (wake_.wait(lock, stop, [this] { return due_; })) {
      due_ = false;
      lock.unlock();
      database_.Checkpoint();
      lock.lock();
    }
  }

  engine::Sqlite database_;
  std::mutex mutex_;
  std::condition_variable_any wake_;
  bool due_ = false;
  std::jthread thread_;  // last, so that it ends first
};

}  // namespace framework
