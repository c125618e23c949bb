#include <algorithm>
#include <map>

#include "Careers.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "proto/Match.pb.h"
#include "shared/war/CityConfig.h"
#include "war/OwnRealm.h"
#include "war/Wars.h"

// Plays whole matches with a lord who has been played automatically for a month. He sends at most one march per minute.

namespace {

class MatchEveningTest : public ServerTest {
protected:
    void SetUp() override {
        constexpr int kDays = 30;
        const auto role = readLife(kDays);
        World::instance().openTime = role->info.role_create_time();
        World::instance().pass(static_cast<double>(World::instance().openTime + kDays * kDaySeconds - now()));
        play(role);
    }
    // Plays a match and returns the highest number of towns that the lord has owned.
    int townsOfAMatch() {
        ask<msg::msgc11204>();
        const std::shared_ptr<Realm> realm = wars<Realm>().all().back();
        for (const CityConfig& row : CityConfig::rows()) m_steps[row.id] = 0;
        while (realmOf(player)) {
            look(*realm);
            fillHome();
            look(*realm);
            if (now() >= m_map.fight_time() && !march(true)) march(false);
            for (int second = 0; second < 60; ++second) {  // the match continues for a minute
                World::instance().pass(1);
                realm->tick();
            }
        }
        return realm->lordResults(player.role().id).front().maxTowns;
    }

private:
    static int64_t countSoldiers(const msg::msgcity& town) {
        int64_t soldiers = 0;
        for (const msg::msgarmy& army : town.army_list()) soldiers += army.cur_hp();
        return soldiers;
    }
    bool isOwn(const msg::msgcity& town) { return town.owner_id() == player.role().id; }
    const msg::msgcity& town(int64_t id) const { return *findIn(m_map.city_list(), id, &msg::msgcity::city_id); }
    static const std::vector<int>& roadsOf(int64_t town) { return CityConfig::find(town)->neighborhood; }

    // The lord sees all towns as if he had scouted them. The map isn't requested as text, because this takes longer.
    void look(Realm& realm) {
        for (const auto& [id, steps] : m_steps) selfOf(player).searched.insert(id);
        m_map.Clear();
        realm.enter(selfOf(player), {}, m_map);
        m_out.Clear();
        realm.heroStates(selfOf(player), m_out);
        std::vector<int64_t> next;
        m_steps.clear();  // number of steps to the nearest town that he doesn't own
        for (const msg::msgcity& at : m_map.city_list()) {
            if (!isOwn(at)) next.push_back(at.city_id());
        }
        for (const int64_t id : next) m_steps[static_cast<int>(id)] = 0;
        for (size_t i = 0; i < next.size(); ++i) {
            for (const int beside : roadsOf(next[i])) {
                if (m_steps.emplace(beside, m_steps[static_cast<int>(next[i])] + 1).second) next.push_back(beside);
            }
        }
    }
    // Heroes outside the main town leave their town when they have lost more than half of their soldiers. Free heroes
    // are stationed in the main town.
    void fillHome() {
        const int64_t home = m_map.main_city();
        for (const msg::msgcity& at : m_map.city_list()) {
            if (!isOwn(at) || at.fighting_state() > 0) continue;
            const std::string id = "city_id: " + std::to_string(at.city_id()) + " ";
            if (!at.auto_change_force()) ask<msg::msgc11120>(id + "auto: true");
            if (at.auto_times() == 0) ask<msg::msgc11111>(id + "times: 99");
            int64_t max = 0;
            for (const msg::msgarmy& army : at.army_list()) max += army.max_hp();
            for (const msg::msgarmy& army : at.army_list()) {
                if (at.city_id() != home && 2 * countSoldiers(at) < max)
                    ask<msg::msgc11109>(id + "pos: " + std::to_string(army.pos()));
            }
        }
        auto hero = selfOf(player).heroes.begin();
        for (int pos = 1; pos <= WorldRules::kTroops; ++pos) {
            if (findIn(town(home).army_list(), pos, &msg::msgarmy::pos)) continue;
            while (findIn(m_out.chagne_list(), *hero, &msg::msgcardstate::id)) ++hero;
            ask<msg::msgc11108>("city_id: " + std::to_string(home) + " pos: " + std::to_string(pos) +
                                " card_id: " + std::to_string(*hero++));
        }
    }
    // Attacks the town where he has the most soldiers for each defender, or moves to an empty own town that is nearer
    // to a town that he doesn't own. The three strongest armies stay in the main town.
    bool march(bool isAttack) {
        constexpr size_t kStay = 3;
        // The smallest number of own soldiers for each defender with which the lord attacks.
        constexpr double kDares = 0.6;
        double best = kDares;
        std::string order;
        for (const msg::msgcity& from : m_map.city_list()) {
            if (!isOwn(from) || from.fighting_state() > 0) continue;
            std::vector<msg::msgarmy> armies(from.army_list().begin(), from.army_list().end());
            std::ranges::sort(armies, std::greater(), &msg::msgarmy::cur_hp);
            if (from.city_id() == m_map.main_city())
                armies.erase(armies.begin(), armies.begin() + std::min(std::ssize(armies), std::ptrdiff_t{kStay}));
            double soldiers = 0;
            std::string who = "from_city_id: " + std::to_string(from.city_id());
            for (const msg::msgarmy& army : armies) {
                soldiers += army.cur_hp();
                who += " army_id_list: " + std::to_string(army.id()) + " pos_list: " + std::to_string(army.pos());
            }
            for (const int next : roadsOf(from.city_id())) {
                const msg::msgcity& to = town(next);
                const bool isNearer = m_steps[next] < m_steps[static_cast<int>(from.city_id())];
                const bool isGoal =
                    isAttack ? !isOwn(to) && to.fighting_state() == 0 : isOwn(to) && isNearer && to.army_list().empty();
                const double odds = soldiers / static_cast<double>(countSoldiers(to) + 1);
                if (!isGoal || odds < best || findIn(m_map.object_list(), next, &msg::msgmapobject::to_city)) continue;
                best = odds;
                order = who + " to_city_id: " + std::to_string(next);
            }
        }
        return !order.empty() && !has(ask<msg::msgc11107>(order), "err_code");
    }

    msg::msgs11100 m_map;
    msg::msgs11116 m_out;
    std::map<int, int> m_steps;
};

}  // namespace

// On average, the lord must own between 8 and 19 towns at the best time of a match.
TEST_F(MatchEveningTest, OneOrderPerMinuteWinsAFairShareOfTowns) {
    constexpr int kMatches = 6, kMin = 8, kMax = 19;
    int towns = 0;
    for (int match = 0; match < kMatches; ++match) towns += townsOfAMatch();
    EXPECT_GT(towns, kMin * kMatches);
    EXPECT_LT(towns, kMax * kMatches);
}
