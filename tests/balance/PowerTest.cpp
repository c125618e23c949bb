/*
 * Measures how often a simulated lord wins when his fight power is below, equal to or above his
 * opponent's. meetAll() builds his line-ups, near() picks opponents of roughly his power from the
 * ladder, and meet() scales his heroes to each exact ratio before they fight. The results of all
 * lords add up in m_counts, and the test checks the shares at the end. live() must come before
 * meetAll(), which uses the current player.
 */
#include <array>

#include "ServerTest.h"
#include "battle/LineUps.h"
#include "contests/Ladder.h"

// Simulated lords fight against opponents with a similar fight power, from the ladders of both arenas.

namespace {

LadderPlaces g_places;

class PowerTest : public ServerTest {
protected:
    static constexpr std::array kRatios{0.85, 1.0, 1.15};  // his fight power divided by the opponent's
    struct Count {
        int won = 0, fought = 0;
        // Without any fights this is 0.0 / 0, which is not a number, so the comparisons in the
        // test fail instead of passing on no data.
        double share() const { return static_cast<double>(won) / fought; }
    };

    void live(int days, unsigned luck) {
        World::instance().luck.emplace(luck);
        command("newcomer " + std::to_string(days));
        World::instance().openTime = player.role().info.role_create_time();
    }
    void meetAll(int lineUps) {
        std::vector<FightSide> own;
        for (const auto& cards : strongestLineUps(player, lineUps))
            own.push_back(sideOf(player, {cards.begin(), cards.end()}));
        const auto power = static_cast<double>(powerOf(player, own));
        for (const bool isGuard : {true, false}) {
            constexpr size_t kMet = 24;
            const std::vector<Rival> rivals = near(power, lineUps, isGuard);
            // Spreads 24 picks evenly over the rivals: of 60 it takes those at 0, 2, 5, 7 and so
            // on. With fewer than 24, some are met more than once.
            for (size_t i = 0; i < (rivals.empty() ? 0 : kMet); ++i) meet(own, power, rivals[i * rivals.size() / kMet]);
        }
    }
    std::array<Count, kRatios.size()> m_counts;

private:
    // Returns opponents with a similar fight power.
    static std::vector<Rival> near(double power, int lineUps, bool isGuard) {
        constexpr double kApart = 1.25;
        constexpr int kPage = 100, kLast = 5000;
        g_places = {};
        const Ladder ladder({.lineUps = lineUps, .places = []() -> LadderPlaces& { return g_places; }});
        std::vector<Rival> found;
        for (int first = 1; first <= kLast; first += kPage) {
            for (Rival& rival : ladder.between(first, first + kPage - 1)) {
                const double ratio = static_cast<double>(rival.lord.power) / power;
                if ((rival.lord.id == 0) == isGuard && ratio < kApart && ratio > 1 / kApart)
                    found.push_back(std::move(rival));
            }
        }
        return found;
    }
    void meet(const std::vector<FightSide>& own, double power, const Rival& rival) {
        constexpr int kTimes = 3;
        for (size_t i = 0; i < kRatios.size(); ++i) {
            // Each ratio needs a fresh copy, because scaling the same heroes again would multiply
            // the ratios.
            std::vector<FightSide> sides = own;
            for (FightSide& side : sides) {
                // With power 1000 against 1200 and the ratio 0.85, the strength is multiplied by
                // 1.02.
                for (FightHero& hero : side.heroes)
                    hero.strength *= kRatios[i] * static_cast<double>(rival.lord.power) / power;
            }
            for (int time = 0; time < kTimes; ++time) {
                size_t won = 0;
                for (size_t k = 0; k < sides.size(); ++k) won += fight(sides[k], rival.lineUps[k]).state() == 1;
                // A victory needs more than half of the line-ups, so two of three.
                m_counts[i].won += 2 * won > sides.size();
                ++m_counts[i].fought;
            }
        }
    }
};

}  // namespace

TEST_F(PowerTest, HigherFightPowerUsuallyWins) {
    constexpr int kPeakArena = 55;
    for (const int days : {3, 8, 15, 23}) {
        for (const unsigned luck : {1, 2}) {
            live(days, luck);
            meetAll(1);
            if (attrOf(player, PlayerAttr::level) >= kPeakArena) meetAll(3);
        }
    }
    const auto [weaker, equal, stronger] = m_counts;
    EXPECT_LE(weaker.share(), 0.2);
    EXPECT_GE(equal.share(), 0.35);
    EXPECT_LE(equal.share(), 0.65);
    EXPECT_GE(stronger.share(), 0.8);
}
