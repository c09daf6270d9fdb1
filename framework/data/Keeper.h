// Carries what was saved from the write-ahead log into the database file and on to the disk, beside the game's thread.
// So a save need not wait for the disk, and a power cut costs at most its last moment. Before the
// first save the keeper makes a copy of the file as it was at the start, for repairs.
#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/data/Sqlite.h"
#include "framework/data/GameDB.h"

namespace framework {

class GameDB::Keeper {
 public:
  Keeper(const std::filesystem::path& file, const std::filesystem::path& copy) : database_(file) {
    Copy(copy);
    thread_ = std::jthread([this](std::stop_token stop) { Work(stop); });
  }

  void Wake() {
    {
      const std::lock_guard lock(mutex_);
      due_ = true;
    }
    wake_.notify_one();
  }

 private:
  // By the database itself: whoever closes its file by other means gives up the locks that keep a second game out.
  void Copy(const std::filesystem::path& copy) {
    try {
      std::filesystem::path fresh = copy;
      fresh += ".part";
      std::filesystem::remove(fresh);
      database_.Change("VACUUM INTO ?", {fresh.native()});
      std::filesystem::rename(fresh, copy);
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
