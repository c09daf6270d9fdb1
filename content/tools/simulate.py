"""Plays the progression by the rules of the game, with players of several kinds, and prints how it went.

python3 content/tools/simulate.py [runs per player type]
"""
import collections
import dataclasses
import json
import pathlib
import random
import statistics
import sys

DAY = 86400


def plain(x):
    """Rows without the "m_" of their column names."""
    return (
        {k.removeprefix("m_"): plain(v) for k, v in x.items()}
        if isinstance(x, dict)
        else [plain(v) for v in x]
        if isinstance(x, list)
        else x
    )


class Tables:
    def __init__(self, root=pathlib.Path(__file__).parent.parent):
        read = lambda name: plain(json.loads((root / "streaming/GLD" / f"{name}.json").read_text("utf-8")))
        self.shows, self.levels, self.cities = read("GLD_PlayerLvToCount"), read("GLD_Levels"), read("GLD_City")
        self.models, self.orders, self.buyers = read("GLD_ModelName"), read("GLD_Order"), read("GLD_OrderBuyer")
        self.chances = {r["level"]: r["chanceToWin"] for r in read("GLD_LeaderBoard")}
        self.rank_coins = {r["index"]: r["baseCoin"] for r in read("GLD_LeaderBoardBaseCoin")}
        self.gifts = read("GLD_DailyGift")
        self.dress = {r["makerID"]: r["dressID"] for r in read("GLD_DressToMakerIdConfig")}
        self.building = {r["dressID"]: r["buildID"] for r in read("GLD_DressToMakerIdConfig")}
        self.item_prices = [r["costCoins"] for r in read("GLD_ListOfItems") if r["costCoins"]]
        wardrobe = json.loads((root / "resources/asset_config/role_dress/common.json").read_text("utf-8"))[
            "sceneHolders"
        ][0]["itemHolders"]
        self.wardrobe = sorted(i["price"] for i in wardrobe if i["price"])

    def show(self, number):
        return next((r for r in self.shows if r["showNo"] == number), self.shows[-1])

    def level_need(self, level):  # experience to pass the level
        return next((r for r in self.levels if r["level"] == level + 1), self.levels[-1])["xpNeeded"]

    def unlock(self, building):  # (level, coins)
        r = next((r for r in self.levels if r["buildingUnlocked"] == building), None)
        return (r["level"], r["buildingCost"]) if r else (1, 0)

    def reward(self, level, rank):
        base = self.rank_coins.get(rank, 0)
        return base + int(base * (level - 1) * 0.05)

    def hire_costs(self, count):
        return sorted(m["hireCost"] for m in self.models[:count])


@dataclasses.dataclass(eq=False)
class Show:
    number: int
    level: int
    city: str
    dresses: list
    bonus: str
    row: dict
    locked: bool = False


class Game:
    """The rules; time is seconds since midnight of the first day."""

    def __init__(self, tables, rng):
        self.t, self.rng = tables, rng
        self.gold, self.level, self.exp = 450, 1, 0.0
        self.now, self.show_num = 16 * 3600, 1
        self.owned = {1}
        self.scheduled, self.orders = [], []
        self.cells, self.week, self.last_gift = 0, 0, -1
        self.list = [self.generate(1)]
        self.completed = []

    def generate(self, number):
        t, rng, row = self.t, self.rng, self.t.show(number)
        if row["cityName"]:
            city = row["cityName"]
        else:
            used = {s.city for s in getattr(self, "list", [])}
            free = [c["city"] for c in t.cities if c["cityTier"] in row["tier"] and c["city"] not in used]
            city = rng.choice(free) if free else t.cities[0]["city"]
        makers, bonus = [m for m in row["makerDatas"] if m["min"] or m["max"]], None
        if row["bonus"] > 0:
            candidates = makers[-1:] if number == 2 else [m for m in makers if m["isLockedMaker"]]
            bonus = t.dress[rng.choice(candidates)["makerID"]] if candidates else None
        need, pool, out = row["mandatory"], [], []
        for m in makers:
            dress = t.dress[m["makerID"]]
            if m["isLockedMaker"]:
                continue
            if m["min"] == m["max"]:
                if need > 0:
                    if dress != bonus:
                        out.append(dress)
                        need -= 1
                elif row["bonus"] > 0 and not bonus:
                    bonus = dress
            else:
                pool += [dress] * (m["max"] - m["min"])
        if bonus in pool:
            pool.remove(bonus)
        out += [pool.pop(rng.randrange(len(pool))) for _ in range(min(need, len(pool)))]
        return Show(number, row["playerLevel"], city, out, bonus, row)

    def open(self):
        return [s for s in self.list if not s.locked]

    def add_exp(self, amount):
        self.exp += amount
        need = self.t.level_need(self.level)
        if need and self.exp >= need:
            self.level, self.exp = self.level + 1, self.exp - need

    def complete(self, show):
        """CompleteFashionShow, then the leaderboard."""
        t = self.t
        self.add_orders(show.number)
        self.add_exp(show.row["expGain"])
        for s in self.list:
            s.locked = self.level < s.level
        self.list.remove(show)
        self.completed.append(show)
        for _ in range(t.show(self.show_num + 1)["avaiableShow"] - len(self.open())):
            for s in self.list:
                self.show_num += s.number == self.show_num + 1
            if self.level >= t.show(self.show_num + 1)["playerLevel"]:
                self.show_num += 1
                self.list.append(self.generate(self.show_num))
        self.list.sort(key=lambda s: s.number)
        previews = list(t.show(max((s.number for s in self.open()), default=0))["lockedLevel"])
        for s in self.list:
            if s.level in previews:
                previews.remove(s.level)
        for level in previews:
            first = next((r["showNo"] for r in t.shows if r["playerLevel"] == level), None)
            if first:
                self.list.append(self.generate(first))
                self.list[-1].locked = True
        rank = 2 if show.number == 2 else self.draw_rank()
        self.gold += t.reward(self.level, rank)
        return rank

    def draw_rank(self):
        r, total = self.rng.random(), 0
        for i, chance in enumerate(self.t.chances.get(self.level, []), 1):
            total += chance
            if r < total:
                return i
        return 1

    def buy_building(self, b):
        level, cost = self.t.unlock(b)
        if self.level < level or self.gold < cost:
            return False
        self.gold -= cost
        self.owned.add(b)
        return True

    def add_orders(self, number):
        r = next((r for r in self.t.orders if r["showNo"] == number), self.t.orders[-1])
        later = self.now + r["timeForLaterOrder"] * 60
        tomorrow = (self.now // DAY + 1) * DAY + 6 * 3600
        for value, start in [(r[f"immediate{i}"], self.now) for i in (1, 2, 3, 4)] + [
            (r["later1"], later),
            (r["later2"], later),
            (r["nextDayTotal"], tomorrow),
        ]:
            if value:
                self.scheduled.append((start, value, max(10, 10 * round(value * r["timeFactor"] * 0.1))))

    def tick_orders(self):
        if len(self.orders) < 30:
            due = [o for o in self.scheduled if o[0] <= self.now]
            self.scheduled = [o for o in self.scheduled if o[0] > self.now]
            self.orders += [[None, value, seconds] for _, value, seconds in due]  # production end, coins, seconds

    def handle_orders(self):
        """Collects what is ready and starts the rest; returns the number of taps."""
        self.tick_orders()
        ready = [o for o in self.orders if o[0] is not None and o[0] <= self.now]
        self.orders = [o for o in self.orders if o not in ready]
        self.gold += sum(o[1] for o in ready)
        waiting = [o for o in self.orders if o[0] is None]
        for o in waiting:
            o[0] = self.now + o[2]
        return len(ready) + len(waiting)

    def claim_gift(self):
        if self.now // DAY == self.last_gift:
            return
        if self.cells == 5:
            self.cells, self.week = 0, self.week + 1
        row = self.t.gifts[self.cells]
        self.gold += row["rewardValue"] + self.week * row["weekMultiplier"]
        self.cells, self.last_gift = self.cells + 1, self.now // DAY


class Player:
    """minutes a day, seconds to design one garment, and what the money goes into."""

    minutes, design, orders, gift = 60, 170, True, 1.0
    pick = "new"  # new: the newest show; short: the fewest designs; any
    buildings = "soon"  # soon: as soon as affordable; late: only when a show needs it
    models, rents, items, bonus = (
        "mixed",
        2,
        0.3,
        True,
    )  # items: share of the priced designer items bought for a garment
    waste = 0.0  # chance per show to spend everything on designer items from the map
    wardrobe = 0.0  # chance per show to buy something for the own wardrobe that costs less than half of the coins

    def __init__(self, tables, seed):
        self.rng = random.Random(seed)
        self.g = Game(tables, self.rng)
        self.used, self.total = 0, 0  # seconds of today's session, of all sessions
        self.levels, self.gold, self.news, self.ranks = {1: 0}, {}, [], []
        self.blocked_days, self.longest, self.least_open, self.spent = 0, 0, 9, collections.Counter()
        self.days_without, self.own = 0, list(tables.wardrobe)

    def spend(self, what, coins):
        if self.g.gold < coins:
            return False
        self.g.gold -= coins
        self.spent[what] += coins
        return True

    def play(self, seconds):
        while seconds > 0:
            step = min(seconds, self.minutes * 60 - self.used)
            self.g.now, self.used, self.total, seconds = (
                self.g.now + step,
                self.used + step,
                self.total + step,
                seconds - step,
            )
            if seconds > 0:
                self.sleep()

    def sleep(self):
        self.g.now, self.used = (self.g.now // DAY + 1) * DAY + 16 * 3600, 0

    def wanted(self):
        """Buildings that the open shows ask for, cheapest first."""
        return sorted({self.g.t.building[d] for s in self.g.open() for d in s.dresses} - self.g.owned)

    def playable(self):
        g = self.g
        out = []
        for s in g.open():
            hires = sum(g.t.hire_costs(s.row["modelsCount"])[: len(s.dresses)])
            if all(g.t.building[d] in g.owned for d in s.dresses) and g.gold >= s.row["registration"] + hires:
                out.append(s)
        return out

    def tutorial(self):
        """First show, first orders and building 2 as the tutorial leads through them."""
        g = self.g
        self.play(600)
        g.gold += g.t.reward(1, g.draw_rank())
        if g.gold >= 100:
            g.gold -= 100
        g.add_orders(1)
        g.handle_orders()
        self.play(20)
        g.handle_orders()
        self.show(g.list[0])
        assert g.buy_building(2), "tutorial: building 2 cannot be paid"
        assert g.gold >= g.list[0].row["registration"], "tutorial: show 2 cannot be paid"

    def show(self, s):
        g, rng, t = self.g, self.rng, self.g.t
        self.spend("registration", s.row["registration"])
        costs = t.hire_costs(s.row["modelsCount"])
        designs = len(s.dresses) + (1 if s.bonus and self.bonus else 0)
        for k in range(designs):
            rest = sum(costs[: designs - k])  # keep enough for the models still to hire
            for _ in range(rng.randint(0, round(12 * self.items))):
                price = rng.choice(t.item_prices)
                if g.gold - price >= rest:
                    self.spend("designer", price)
            fits = [c for c in costs if g.gold - c >= sum(sorted(set(costs) - {c})[: designs - k - 1])] or costs[:1]
            hire = fits[-1] if self.models == "best" else fits[0] if self.models == "cheap" else rng.choice(fits)
            if not self.spend("models", hire):  # too poor: back to the map for coins
                self.wait_for(hire)
                self.spend("models", hire)
            costs.remove(hire)
            for _ in range(rng.randint(0, self.rents * 2)):
                if g.gold - 25 >= sum(costs[: designs - k - 1]):
                    self.spend("renting", 25)
            self.play(self.design + 46)
        self.play(145 + 16.5 * (designs - 1))
        before = g.level
        seen = (
            {x.city for x in g.completed},
            {d for x in g.completed for d in x.dresses + [x.bonus]},
            max([x.row["modelsCount"] for x in g.completed], default=0),
        )
        new = (
            s.city not in seen[0],
            any(d and d not in seen[1] for d in s.dresses + [s.bonus]),
            s.row["modelsCount"] > seen[2],
        )
        self.ranks.append(g.complete(s))
        self.news.append((self.total, any(new)))
        if g.level > before:
            self.levels[g.level], self.gold[g.level] = self.total, g.gold
        if len(g.completed) > 2:
            self.least_open = min(self.least_open, len(g.open()))

    def wait_for(self, coins):
        while self.g.gold < coins:
            self.sleep()
            self.blocked_days += 1
            self.g.claim_gift()
            if self.orders:
                self.g.handle_orders()

    def step(self):
        g, rng = self.g, self.rng
        if rng.random() < self.gift:
            g.claim_gift()
        if self.orders:
            self.play(20 + 3 * g.handle_orders())
        affordable = [
            b
            for b in range(2, 13)
            if b not in g.owned and g.level >= g.t.unlock(b)[0] and g.gold >= g.t.unlock(b)[1] + 60
        ]
        if self.buildings == "soon" and affordable:
            self.spent["buildings"] += g.t.unlock(affordable[0])[1]
            g.buy_building(affordable[0])
        shows = self.playable()
        if not shows:
            for b in self.wanted():
                if g.buy_building(b):
                    self.spent["buildings"] += g.t.unlock(b)[1]
                    self.days_without = 0
                    return
            # Nothing to play: orders in production may end within the session, else tomorrow.
            ends = [o[0] for o in g.orders if o[0]] + [o[0] for o in g.scheduled] if self.orders else []
            soon = min((e for e in ends if e > g.now), default=None)
            if soon is not None and soon - g.now <= self.minutes * 60 - self.used:
                self.play(soon - g.now + 1)
            else:
                if self.used or self.days_without:
                    self.days_without += 1
                    self.blocked_days += 1
                    self.longest = max(self.longest, self.days_without)
                self.sleep()
            return
        self.days_without = 0
        if rng.random() < self.waste:
            self.spend("wasted", g.gold)
            return
        cheap = [x for x in self.own if x < g.gold / 2]
        if cheap and rng.random() < self.wardrobe:
            self.spend("wardrobe", cheap[-1])
            self.own.remove(cheap[-1])
        key = {
            "new": lambda s: (-s.number,),
            "short": lambda s: (len(s.dresses), s.number),
            "any": lambda s: (rng.random(),),
        }[self.pick]
        self.show(min(shows, key=key))

    def run(self, last=30, hours=120, days=2000):
        self.tutorial()
        while self.g.level < last and self.total < hours * 3600 and self.g.now < days * DAY:
            self.step()
        return self


class Child(Player):  # ten minutes a day
    minutes, design, gift, pick, rents, items, wardrobe = 10, 110, 0.8, "short", 1, 0.15, 0.3


class Keen(Player):
    minutes, design, gift, rents, items, wardrobe = 75, 170, 0.9, 2, 0.3, 0.3


class Spender(Player):  # buys everything that glitters, buildings only when forced to
    minutes, design, gift, pick, buildings, models, rents, items, waste = (
        40,
        140,
        0.6,
        "any",
        "late",
        "best",
        5,
        0.9,
        0.2,
    )


class NoOrders(Player):
    minutes, design, gift, orders, rents, items = 40, 140, 0.6, False, 1, 0.15


class Rusher(Player):  # plain garments, cheapest models, fastest road
    minutes, design, gift, pick, models, rents, items, bonus = 120, 45, 1.0, "short", "cheap", 0, 0, False


TYPES = {"child": Child, "keen": Keen, "spender": Spender, "no orders": NoOrders, "rusher": Rusher}


def news_gap(p, level=12):
    """Most shows in a row without a new garment, city or model, up to the given level."""
    gap = worst = 0
    for when, new in p.news:
        if when > p.levels.get(level, 1e9):
            break
        gap = 0 if new else gap + 1
        worst = max(worst, gap)
    return worst


def main():
    runs = int(sys.argv[1]) if len(sys.argv) > 1 else 40
    tables = Tables()
    marks = [2, 3, 5, 8, 12, 16, 20, 25, 30]
    mean = lambda values: statistics.mean(values) if values else float("nan")
    for name, kind in TYPES.items():
        players = [kind(tables, seed).run() for seed in range(runs)]
        print(
            f"\n{name}: {runs} runs, {mean([p.total / 3600 for p in players]):.1f} h in {mean([p.g.now / DAY for p in players]):.0f} days, "
            f"{mean([len(p.ranks) for p in players]):.0f} shows, level {mean([p.g.level for p in players]):.1f}"
        )
        print(
            "  hours at level "
            + ", ".join(f"{m}: {mean([p.levels[m] / 3600 for p in players if m in p.levels]):.1f}" for m in marks)
        )
        print(
            "  coins at level "
            + ", ".join(f"{m}: {mean([p.gold[m] for p in players if m in p.gold]):.0f}" for m in marks)
        )
        total = sum((p.spent for p in players), collections.Counter())
        print("  coins spent on " + ", ".join(f"{k} {100 * v / total.total():.0f} %" for k, v in total.most_common()))
        first = [r <= 3 for p in players for r in p.ranks[:20]]
        again = mean([len(p.g.completed) - len({s.number for s in p.g.completed}) for p in players])
        print(
            f"  days without a playable show {mean([p.blocked_days for p in players]):.1f} (longest row {max(p.longest for p in players)}), "
            f"fewest open shows {min(p.least_open for p in players)}, podium in the first 20 shows {100 * mean(first):.0f} %, "
            f"shows without news in a row (to level 12) {max(news_gap(p) for p in players)}, shows offered twice {again:.1f}, "
            f"wardrobe bought {100 * mean([1 - len(p.own) / len(tables.wardrobe) for p in players]):.0f} %"
        )


if __name__ == "__main__":
    main()
