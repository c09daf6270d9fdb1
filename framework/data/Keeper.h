// Carries what was saved from the write-ahead log into the database file and on to the disk, beside the game's thread.
// So a save need not wait for the disk, and a power cut costs at most its last moment. Nobody else writes into the file
// itself, so the keeper first makes a copy of it as it was at the start, for repairs.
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
      : database_(file), thread_([=, this](std::stop_token stop) {
          Copy(file, copy);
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
  static void Copy(const std::filesystem::path& file, const std::filesystem::path& copy) {
    try {
      engine::CopyFile(file, copy);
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
