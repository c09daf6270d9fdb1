#include "engine/device/Clock.h"

#include <fmt/core.h>

#include <charconv>
#include <ctime>

#include "engine/data/Record.h"

namespace engine {
namespace {

using std::chrono::days;
using std::chrono::sys_days;

constexpr sys_days yearOne = std::chrono::year(1) / 1 / 1;
constexpr Ticks unixStart = sys_days() - yearOne;

// Reads exactly so many digits and takes them off the text.
std::optional<int> TakeNumber(std::string_view& text, std::size_t digits) {
  int value = 0;
  if (text.size() < digits || text[0] < '0' || text[0] > '9') return std::nullopt;
  const auto [end, fault] = std::from_chars(text.data(), text.data() + digits, value);
  if (fault != std::errc() || end != text.data() + digits) return std::nullopt;
  text.remove_prefix(digits);
  return value;
}

bool Take(std::string_view& text, std::string_view anyOf) {
  if (text.empty() || anyOf.find(text[0]) == std::string_view::npos) return false;
  text.remove_prefix(1);
  return true;
}

std::optional<Ticks> TakeFraction(std::string_view& text) {
  Ticks fraction{0};
  std::int64_t unit = Ticks::period::den / 10;
  if (text.empty() || text[0] < '0' || text[0] > '9') return std::nullopt;
  for (; !text.empty() && text[0] >= '0' && text[0] <= '9'; text.remove_prefix(1), unit /= 10) {
    fraction += Ticks((text[0] - '0') * unit);  // digits beyond the seventh count nothing
  }
  return fraction;
}

// "Z", "+02:00", "-0330" or nothing.
std::optional<IsoTime> WithZone(DateTime time, std::string_view text) {
  if (text.empty()) return IsoTime{time, Zone::None};
  if (text == "Z" || text == "z") return IsoTime{time, Zone::Utc};
  const bool east = text[0] == '+';
  if (!Take(text, "+-")) return std::nullopt;
  const auto hours = TakeNumber(text, 2);
  Take(text, ":");
  const auto minutes = text.empty() ? 0 : TakeNumber(text, 2);
  if (!hours || !minutes || !text.empty()) return std::nullopt;
  const Ticks offset = std::chrono::hours(*hours) + std::chrono::minutes(*minutes);
  return IsoTime{east ? time - offset : time + offset, Zone::Utc};
}

// The C library knows the zones; it works on whole seconds, so the fraction is carried past it.
template <class Convert>
DateTime ThroughZones(DateTime time, const Convert& convert) {
  const auto seconds = std::chrono::floor<std::chrono::seconds>(time.sinceYearOne - unixStart);
  const Ticks fraction = time.sinceYearOne - unixStart - seconds;
  const std::chrono::seconds converted(convert(static_cast<std::time_t>(seconds.count())));
  return {std::max(Ticks(0), unixStart + converted + fraction)};
}

}  // namespace

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second) {
  const sys_days date = std::chrono::year(year) / month / day;
  return {date - yearOne + std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second)};
}

CalendarFields DateTime::Fields() const {
  const sys_days day = yearOne + std::chrono::floor<days>(sinceYearOne);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(sinceYearOne - std::chrono::floor<days>(sinceYearOne));
  return {.year = static_cast<int>(date.year()),
          .month = static_cast<int>(static_cast<unsigned>(date.month())),
          .day = static_cast<int>(static_cast<unsigned>(date.day())),
          .hour = static_cast<int>(time.hours().count()),
          .minute = static_cast<int>(time.minutes().count()),
          .second = static_cast<int>(time.seconds().count()),
          .weekday = static_cast<int>(std::chrono::weekday(day).c_encoding())};
}

std::string ToIso(DateTime time, Zone zone) {
  const CalendarFields is = time.Fields();
  const Ticks fraction = time.sinceYearOne - std::chrono::floor<std::chrono::seconds>(time.sinceYearOne);
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}{}", is.year, is.month, is.day, is.hour, is.minute,
                     is.second, fraction.count(), zone == Zone::Utc ? "Z" : "");
}

std::optional<IsoTime> FromIso(std::string_view text) {
  const auto year = TakeNumber(text, 4);
  const bool yearEnds = Take(text, "-");
  const auto month = TakeNumber(text, 2);
  const bool monthEnds = Take(text, "-");
  const auto day = TakeNumber(text, 2);
  if (!year || !yearEnds || !month || !monthEnds || !day || *year < 1) return std::nullopt;
  if (!(std::chrono::year(*year) / *month / *day).ok()) return std::nullopt;
  if (text.empty()) return IsoTime{DateTime::Of(*year, *month, *day), Zone::None};

  if (!Take(text, "T ")) return std::nullopt;
  const auto hour = TakeNumber(text, 2);
  const bool hourEnds = Take(text, ":");
  const auto minute = TakeNumber(text, 2);
  const auto second = Take(text, ":") ? TakeNumber(text, 2) : 0;
  const auto fraction = Take(text, ".,") ? TakeFraction(text) : Ticks(0);
  if (!hour || !hourEnds || !minute || !second || !fraction) return std::nullopt;
  if (*hour > 23 || *minute > 59 || *second > 59) return std::nullopt;
  return WithZone(DateTime::Of(*year, *month, *day, *hour, *minute, *second) + *fraction, text);
}

void TypeOf<DateTime>::Read(DateTime& to, const Json& from, Reading& reading) {
  if (const auto read = FromIso(from.AsText())) {
    to = read->time;
  } else {
    reading.Report(from, "expected a date such as 2026-01-01T09:00:00");
  }
}

Json TypeOf<DateTime>::Write(const DateTime& from) {
  return ToIso(from);
}

DateTime WallClock::Utc() const {
  if (frames_) return *frames_;
  return {unixStart + std::chrono::floor<Ticks>(std::chrono::system_clock::now().time_since_epoch())};
}

DateTime WallClock::ToLocal(DateTime utc) const {
  if (frames_) return utc + ahead_;
  return ThroughZones(utc, [](std::time_t seconds) {
    std::tm fields{};
    localtime_r(&seconds, &fields);
    return timegm(&fields);
  });
}

DateTime WallClock::ToUtc(DateTime local) const {
  if (frames_) return local - ahead_;
  return ThroughZones(local, [](std::time_t seconds) {
    std::tm fields{};
    gmtime_r(&seconds, &fields);
    fields.tm_isdst = -1;
    return std::mktime(&fields);
  });
}

std::optional<DateTime> WallClock::LocalFromIso(std::string_view text) const {
  const auto read = FromIso(text);
  if (!read) return std::nullopt;
  return read->zone == Zone::Utc ? ToLocal(read->time) : read->time;
}

void WallClock::Advance(double seconds) {
  if (frames_) *frames_ = *frames_ + TicksOf(seconds);
}

}  // namespace engine
