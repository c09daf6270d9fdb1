#include "press/Runner.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <set>
#include <thread>

#include "engine/device/Files.h"
#include "press/Cache.h"
#include "press/FileDigests.h"

namespace fs = std::filesystem;
using engine::Json;

namespace press {

namespace {

constexpr const char* recordName = ".pressed";  // in the data: what lies there, by the key of its job

using Results = std::map<std::string, Made>;  // by key
using Say = std::function<void(const std::string&)>;

// Only one press at a time may change the data.
class Lock {
 public:
  explicit Lock(const fs::path& data) {
    fs::create_directories(data);
    file_ = open((data / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (file_ < 0 || flock(file_, LOCK_EX) != 0) throw Fault(data, 0, "cannot be written");
  }
  ~Lock() { close(file_); }
  Lock(const Lock&) = delete;
  Lock& operator=(const Lock&) = delete;

 private:
  int file_;
};

// Runs the jobs on all cores, the longest first. After a fault only quick ones begin, so that it names all others, too.
std::vector<std::string> Make(std::vector<const Job*> jobs, const Cache& cache, const Say& say, Results& results) {
  std::sort(jobs.begin(), jobs.end(), [](const Job* one, const Job* other) {
    return one->seconds != other->seconds ? one->seconds > other->seconds : one->name < other->name;
  });
  std::vector<std::string> faults;
  std::size_t next = 0;
  std::mutex door;  // guards all of the above and the results
  const auto work = [&] {
    std::unique_lock lock(door);
    while (next < jobs.size()) {
      const Job& job = *jobs[next++];
      if (!faults.empty() && job.seconds > 0) continue;
      lock.unlock();
      std::optional<Made> made;
      std::string fault;
      try {
        made = cache.Find(job);
        if (!made) {
          lock.lock();
          say(job.name);
          lock.unlock();
          made = cache.Make(job);
        }
      } catch (const std::exception& error) {
        fault = error.what();
      }
      lock.lock();
      if (made)
        results[job.key.Text()] = *made;
      else
        faults.push_back(fault);
    }
  };
  std::vector<std::jthread> workers;
  const std::size_t cores = std::max(1u, std::thread::hardware_concurrency());
  for (std::size_t i = 0; i < std::min(cores, jobs.size()); ++i) workers.emplace_back(work);
  workers.clear();  // waits for them
  std::ranges::sort(faults);
  return faults;
}

void Place(const fs::path& from, const fs::path& to) {
  fs::create_directories(to.parent_path());
  const fs::path draft = to.string() + ".new";
  fs::remove(draft);
  std::error_code apart;  // on another disk, say
  fs::create_hard_link(from, draft, apart);
  if (apart) {
    fs::copy_file(from, draft);
    fs::last_write_time(draft, fs::last_write_time(from));
  }
  fs::rename(draft, to);
  fs::remove(draft);  // it stays when both were links to one file already
}

void Remove(const fs::path& data, const std::string& place) {
  std::error_code stays;  // a folder with other files in it
  for (fs::path path = data / place; path != data && fs::remove(path, stays);) path = path.parent_path();
}

std::set<std::string> Places(const Results& results) {
  std::set<std::string> places;
  for (const auto& [key, made] : results)
    for (const auto& file : made.files) places.insert(file.place);
  return places;
}

std::vector<std::string> FindClashes(const std::vector<Job>& jobs, const Results& results) {
  std::vector<std::string> clashes;
  std::map<std::string, std::string> owners;
  for (const Job& job : jobs)
    for (const auto& file : results.at(job.key.Text()).files)
      if (const auto [owner, isNew] = owners.try_emplace(file.place, job.name); !isNew)
        clashes.push_back(file.place + ": made by both " + owner->second + " and " + job.name);
  return clashes;
}

Json Write(const Results& results) {
  std::vector<Json::Member> members;
  for (const auto& [key, made] : results) members.emplace_back(key, made.Write());
  return Json::MakeObject(std::move(members));
}

std::vector<std::string> PressLocked(const Folders& folders, const std::vector<std::function<Subject>>& subjects,
                                     const Say& say) {
  const fs::path record = folders.data / recordName;
  const Json before = ReadRecord(record);
  RecallFileDigests(before["digests"]);
  std::vector<Job> jobs;
  std::vector<std::string> faults;
  for (const auto& subject : subjects) try {
      for (Job& job : subject(folders.content)) jobs.push_back(std::move(job));
    } catch (const std::exception& fault) {
      faults.emplace_back(fault.what());
    }

  Results old, results;
  for (const auto& [key, list] : before["files"].Members()) old[key] = Made::Read(list);
  std::vector<const Job*> missing;
  for (const Job& job : jobs)
    if (const auto found = old.find(job.key.Text()); found != old.end() && found->second.LiesIn(folders.data))
      results.insert(*found);
    else
      missing.push_back(&job);

  const Cache cache(folders.cache.empty() ? engine::FindPaths({}, {}).cache / "press" : folders.cache);
  std::ranges::copy(Make(missing, cache, say, results), std::back_inserter(faults));
  if (!faults.empty()) return faults;
  if (const auto clashes = FindClashes(jobs, results); !clashes.empty()) return clashes;

  // All is made: only now the data changes.
  const std::set<std::string> places = Places(results);
  for (const std::string& place : Places(old))
    if (!places.contains(place)) Remove(folders.data, place);
  for (const Job* job : missing)
    for (const auto& file : results[job->key.Text()].files)
      Place(cache.Entry(*job) / file.place, folders.data / file.place);
  Json after;
  after.Set("files", Write(results));
  after.Set("digests", KnownFileDigests());
  if (after != before) engine::WriteFile(record, after.Write());
  if (!missing.empty()) cache.ForgetOldEntries();
  return {};
}

}  // namespace

std::vector<std::string> Press(const Folders& folders, const std::vector<std::function<Subject>>& subjects,
                               const Say& say) {
  try {
    const Lock lock(folders.data);
    return PressLocked(folders, subjects, say);
  } catch (const std::exception& error) {
    return {error.what()};
  }
}

}  // namespace press
