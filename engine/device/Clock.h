// Calendar time. The wall clock belongs to the application, which lets it follow the frames when a game is played by
// script, so that such runs repeat exactly.
#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class Json;
class Reading;
template <class T>
struct TypeOf;

// 100 nanoseconds each: the unit in which saves and photo names count time.
using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;

struct CalendarFields {
  int year = 1, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0;
  int weekday = 1;  // 0 is Sunday
};

// A moment, counted from midnight of the first of January of year 1. It does not know its zone; whoever keeps one does.
struct DateTime {
  Ticks sinceYearOne{0};

  static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  CalendarFields Fields() const;

  auto operator<=>(const DateTime&) const = default;
  DateTime operator+(Ticks span) const { return {sinceYearOne + span}; }
  DateTime operator-(Ticks span) const { return {sinceYearOne - span}; }
  Ticks operator-(DateTime earlier) const { return sinceYearOne - earlier.sinceYearOne; }
};

inline Ticks TicksOf(double seconds) {
  return std::chrono::round<Ticks>(std::chrono::duration<double>(seconds));
}

enum class Zone : std::uint8_t { None, Utc };

// ISO 8601: 2026-01-01T09:00:00.0000000, followed by Z for UTC.
std::string ToIso(DateTime time, Zone zone = Zone::None);

struct IsoTime {
  DateTime time;  // in UTC if the text named any zone, else as it stands
  Zone zone = Zone::None;
};
std::optional<IsoTime> FromIso(std::string_view text);

template <>
struct TypeOf<DateTime> {  // in records: an ISO text
  static void Read(DateTime& to, const Json& from, Reading& reading);
  static Json Write(const DateTime& from);
};

class WallClock {
 public:
  DateTime Utc() const;
  DateTime Local() const { return ToLocal(Utc()); }
  DateTime ToLocal(DateTime utc) const;
  DateTime ToUtc(DateTime local) const;
  std::optional<DateTime> LocalFromIso(std::string_view text) const;

  // From now on only Advance moves the clock. It starts in UTC; places east of it are ahead.
  void FollowFrames(DateTime start = DateTime::Of(2026, 1, 1, 9), Ticks ahead = Ticks(0)) {
    frames_ = start;
    ahead_ = ahead;
  }
  void Advance(double seconds);

 private:
  std::optional<DateTime> frames_;
  Ticks ahead_{0};
};

}  // namespace engine
