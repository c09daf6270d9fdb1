#include <cstdlib>
#include <ctime>

#include "engine/data/Record.h"
#include "engine/device/Clock.h"
#include "engine/device/Random.h"

namespace engine {
namespace {

TEST(DateTime, IsoTextsAreReadAndWritten) {
  const struct {
    const char* text;
    const char* result;  // null when refused
  } cases[] = {{"2026-01-01T09:00:00", "2026-01-01T09:00:00.0000000"},
               {"2024-02-29 23:59:59.1234567", "2024-02-29T23:59:59.1234567"},
               {"2015-01-01T12:00:00Z", "2015-01-01T12:00:00.0000000Z"},
               {"2015-01-01T01:30:00.5+02:00", "2014-12-31T23:30:00.5000000Z"},
               {"2015-12-31T23:30-0130", "2016-01-01T01:00:00.0000000Z"},
               {"0001-01-01", "0001-01-01T00:00:00.0000000"},
               {"2023-02-29", nullptr},
               {"2023-02-01T24:00:00", nullptr},
               {"2023-02-01T10:00:00 later", nullptr},
               {"2023-2-1", nullptr},
               {"-123-02-01", nullptr},
               {"", nullptr}};
  for (const auto& [text, result] : cases) {
    const auto read = FromIso(text);
    ASSERT_EQ(read.has_value(), result != nullptr) << text;
    if (read) EXPECT_EQ(ToIso(read->time, read->zone), result);
  }
}

struct Visit {
  DateTime when;
  FIELDS(Visit, when)
};

TEST(DateTime, IsKeptInRecords) {
  const Visit visit{DateTime::Of(2026, 1, 1, 9) + Ticks(1)};
  EXPECT_EQ(FromJson<Visit>(ToJson(visit)).when, visit.when);
  EXPECT_EQ(FromJson<Visit>(Json::Parse(R"({"when": "soon"})")).when, DateTime());
}

TEST(DateTime, CountsTicksSinceYearOne) {
  EXPECT_EQ(DateTime::Of(1601, 1, 1).sinceYearOne.count(), 504911232000000000);
  const CalendarFields fields = (DateTime::Of(2026, 1, 1, 9) + TicksOf(-9.5 * 3600)).Fields();
  EXPECT_EQ(fields.year * 10000 + fields.month * 100 + fields.day, 20251231);
  EXPECT_EQ(fields.hour * 100 + fields.minute, 2330);
  EXPECT_EQ(fields.weekday, 3);
}

TEST(WallClock, KnowsLocalTimeInSummerAndWinter) {
  setenv("TZ", "Europe/Berlin", 1);
  tzset();
  const WallClock clock;
  EXPECT_EQ(clock.LocalFromIso("2026-07-01T10:00:00Z"), DateTime::Of(2026, 7, 1, 12));
  EXPECT_EQ(clock.LocalFromIso("2026-01-01T10:00:00Z"), DateTime::Of(2026, 1, 1, 11));
  EXPECT_EQ(clock.ToUtc(DateTime::Of(2026, 7, 1, 12)), DateTime::Of(2026, 7, 1, 10));
  EXPECT_EQ(clock.LocalFromIso("2026-07-01T10:00:00"), DateTime::Of(2026, 7, 1, 10));
  EXPECT_GE(clock.ToUtc(DateTime()), DateTime()) << "the least time is a value that saves hold";
}

TEST(WallClock, FollowsTheFramesWhenAGameIsPlayedByScript) {
  WallClock clock;
  clock.FollowFrames();
  for (int frame = 0; frame < 30 * 60; ++frame) clock.Advance(1 / 30.0);
  EXPECT_LT(std::chrono::abs(clock.Local() - DateTime::Of(2026, 1, 1, 9, 1)), TicksOf(0.001));
  EXPECT_EQ(clock.Local(), clock.Utc());
}

TEST(Random, KeepsToItsBoundsAndRepeatsFromASeed) {
  Random random(1), again(1);
  bool low = false, high = false;
  for (int i = 0; i < 1000; ++i) {
    const int drawn = random.Integer(-2, 3);
    ASSERT_TRUE(drawn >= -2 && drawn < 3);
    low |= drawn == -2;
    high |= drawn == 2;
    ASSERT_EQ(again.Integer(-2, 3), drawn);
  }
  EXPECT_TRUE(low && high);
  EXPECT_EQ(random.Integer(5, 5), 5);
  EXPECT_EQ(random.Integer(5, 3), 5);
  random.Seed(random.FreshSeed());
  again.Seed(again.FreshSeed());
  EXPECT_EQ(random.Float(0, 1), again.Float(0, 1)) << "a scripted run repeats though the game asks for fresh seeds";
}

}  // namespace
}  // namespace engine
