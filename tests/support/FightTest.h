/*
 * Builds fight reports as protobuf text, plays them in the battle code and records what happens as
 * plain strings. A test joins card(), action() and hit() into a report(), hands it to start() and
 * lets time pass with play(). Each View stands for the display of one troops: it logs a step at
 * once and calls the battle back when a timer on `clock` runs out. The fixture itself observes the
 * battle, so that `outcome`, `skips` and `left` tell how the fight ended.
 */
#pragma once

#include <google/protobuf/text_format.h>

#include <map>
#include <memory>
#include <string>

#include "Battle/BattleDataManager.h"
#include "platform/Timer.h"
#include "proto/type.pb.h"
#include "support/GameTest.h"

inline constexpr int kGuanYu = 10001, kZhangFei = 10002, kCaoCao = 10051, kXiahouDun = 10056, kWall = 1000;
// Owner ids for action() and hit(). They are the ids that report() gives to the attacker and the
// defender.
inline constexpr int kFriends = 1, kFoes = 2;

// A fixture that plays fights without a screen. Walks, attacks and deaths take time, as in a real battle. The views of
// the troops write to `log` what they would show.
class FightTest : public GameTest, public BattlePlayerObserver, public BattleObserver, public BattleField {
protected:
    class View : public TroopsDisplay {
    public:
        View(FightTest& test, BattlePerformer& owner) : troops(owner), m_test(test), m_owner(owner.shared_from_this()) {
            troops.setView(*this);
        }
        ~View() override { troops.removeView(*this); }
        BattlePerformer& troops;

        void forward(Vec, Done onEnd) override { step("forward", 0.5f, std::move(onEnd)); }
        void back(Done onEnd) override { step("back", 0.5f, std::move(onEnd)); }
        // The hit and the end come in the same call after 0.4 seconds, the hit first.
        void attack(const TroopsList&, Done onHit, Done onEnd) override {
            step("attack", 0.4f, [onHit, onEnd] {
                onHit();
                onEnd();
            });
        }
        void dead(Done onEnd) override { step("dead", 1.5f, std::move(onEnd)); }
        void skillActived(Done onEnd) override { step("burst", 0.5f, std::move(onEnd)); }
        // Logs nothing, but hits twice: effect 3 hits after 0.15 and 0.3 seconds, effect 4 after
        // 0.6 and 1.2. The end follows the second hit immediately.
        void addSkillEffect(int effectId, std::function<void(int, int)> onHit, Done onEnd) override {
            // Some effects last longer than the pause until the next one, as some real animations do.
            const float time = effectId % 2 == 0 ? 1.2f : 0.3f;
            step("", time / 2, [onHit] { onHit(2, 1); });
            step("", time, [onHit, onEnd] {
                onHit(2, 2);
                onEnd();
            });
        }
        void removeBuffEffect(int) override { m_test.say(troops, "buff sign removed"); }
        void showReduceHp(int64_t damage, bool isCrit) override {
            // Damage of 120 is logged as "-120", or as "crit 120" without a minus sign.
            m_test.say(troops, (isCrit ? "crit " : "-") + std::to_string(damage));
        }
        void showAddHp(int64_t value) override { m_test.say(troops, "+" + std::to_string(value)); }
        void showMark(TroopsMark mark) override {
            // The value of the mark is the index, so this order must be the one of TroopsMark.
            constexpr const char* kNames[]{"rebound", "shared", "chained", "counter",      "combo",
                                           "revived", "immune", "dodged",  "seen through", "strong"};
            m_test.say(troops, kNames[static_cast<size_t>(mark)]);
        }

    private:
        // The timer belongs to the test's clock and doesn't refer to the view. Hence a step that
        // has begun still calls onEnd after its view is gone, unless TearDown() removes the
        // timers.
        void step(const std::string& what, float time, Done onEnd) {
            if (!what.empty()) m_test.say(troops, what);
            m_test.clock.setTimer(time, std::move(onEnd));
        }
        FightTest& m_test;
        // Keeps the troops alive, because the fight can end before this view is destroyed.
        std::shared_ptr<BattlePerformer> m_owner;
    };

    void SetUp() override {
        GameTest::SetUp();
        manager().addObserver(*this);
    }
    // The timers and views hold callbacks and troops of the battle, so they must go before
    // GameTest::TearDown() closes the game.
    void TearDown() override {
        manager().removeObserver(*this);
        player().removeObserver(*this);
        player().setField(nullptr);
        clock.removeAllTimer();
        views.clear();
        GameTest::TearDown();
    }

    BattleDataManager& manager() { return BattleDataManager::instance(); }
    BattlePlayer& player() { return manager().getPlayer(); }
    // The hero must take part in the fight on this side, because the result is dereferenced
    // without a check.
    BattlePerformer& troops(int heroId, bool isEnemy = false) { return *player().getTroopsByHeroId(isEnemy, heroId); }

    // Two seconds after kNow, the time at which GameTest freezes the clock.
    int64_t begin = 1'700'000'002;  // start time of the reports, in server seconds

    // Returns a report of a fight between attacker 1 and defender 2. `more` contains the rounds and other fields.
    msg::MSGReport report(const std::string& attackers, const std::string& defenders, const std::string& more) {
        const auto text = "id: 5 state: 1 start_time: " + std::to_string(begin) +
                          " end_time: " + std::to_string(begin + 10) + " attack { id: 1 " + attackers +
                          " } defence { id: 2 " + defenders + " } " + more;
        msg::MSGReport parsed;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &parsed)) << text;
        return parsed;
    }
    // `more` replaces the default, so a caller who passes other fields must repeat force_type if
    // he needs it.
    static std::string card(int heroId, int pos, const std::string& more = "force_type: 1") {
        return "card_list { card_type: " + std::to_string(heroId) + " init_pos: " + std::to_string(pos) +
               " force_num: 1000 " + more + " } ";
    }
    // Returns an action of a hero, `seconds` after the start. `more` contains its skill and its effects.
    std::string action(int owner, int heroId, double seconds, const std::string& more) {
        // Actions are timed in milliseconds, but `begin` is in seconds: 1.5 seconds after the
        // start gives 1700000003500.
        return "action_list { owner_id: " + std::to_string(owner) + " card_type: " + std::to_string(heroId) +
               " time: " + std::to_string(begin * 1000 + static_cast<int64_t>(seconds * 1000)) + " " + more + " } ";
    }
    static std::string hit(int owner, int heroId, int damage, int final, const std::string& more = {}) {
        return "effect_list { effect_id: 1 target { target_owner_id: " + std::to_string(owner) +
               " target_card_type: " + std::to_string(heroId) + " effect_value: " + std::to_string(damage) +
               " effect_value_final: " + std::to_string(final) + " " + more + " } } ";
    }

    // Loads and starts a fight. If `isShown` is false, there are no new views and the test isn't
    // the player's field, so the log gets no steps from them.
    void start(const msg::MSGReport& report, bool isShown = true, PlayMode mode = PlayMode::kStage,
               bool isImmediate = false) {
        // A test can call start() again. Without this, the fixture would still be observing the
        // player while the next report is loaded.
        player().removeObserver(*this);
        manager().loadReport(report);
        manager().prepareBattle(isImmediate, mode);
        if (isShown) {
            player().addObserver(*this);
            for (const bool isEnemy : {false, true}) {
                for (int pos = 1; pos <= kWallSoilderIndex; ++pos) {
                    // The fixture begins to observe only after prepareBattle(), so it reports the
                    // troops that already exist to itself. Empty positions give null.
                    if (const auto added = player().getTroops(pos, isEnemy)) onAddTroops(*added);
                }
            }
            player().setField(this);
        }
        manager().startBattle();
    }
    // Stops early once the fight has an outcome. Steps are always whole, so play(0.02) runs two of
    // 1/60 second. The limit of 1e-6 keeps rounding errors from adding another step. Only the
    // timers and the player advance here, not the game's Clock or its frames.
    void play(double seconds, double step = 1 / 60.0) {
        for (; seconds > 1e-6 && outcome.empty(); seconds -= step) {
            // The timers come first, so the player's update already sees the steps that end in
            // this frame.
            clock.update(static_cast<float>(step));
            player().update(step);
        }
    }

    void say(const BattlePerformer& speaker, const std::string& what) {
        log += std::to_string(speaker.getId()) + " " + what + "\n";
    }

    void onAddTroops(BattlePerformer& added) override {
        // Beasts have no view.
        if (!added.isMonster()) views[added.getId()] = std::make_unique<View>(*this, added);
    }
    void onRemoveTroops(BattlePerformer& removed) override {
        say(removed, "removed");
        // Another performer with the same id may have replaced this one in the map. Comparing the
        // addresses keeps the view of the newcomer.
        if (const auto view = views.find(removed.getId()); view != views.end() && &view->second->troops == &removed)
            views.erase(view);
    }
    void onTroopsBack(BattlePerformer& troops) override { say(troops, "home"); }
    void after(float seconds, std::function<void()> listener) override { clock.setTimer(seconds, std::move(listener)); }

    void onBattleVictory() override { end("victory"); }
    void onBattleFailed() override { end("defeat"); }
    // A skip doesn't set `outcome`, so play() continues after it.
    void onBattleSkip(BattleResult result) override { skips += std::to_string(static_cast<int>(result)); }

    // Appends instead of assigning, so a fight that ended twice would show as "victoryvictory".
    void end(const std::string& how) {
        outcome += how;
        for (const bool isEnemy : {false, true}) left[isEnemy] = player().getTroopsLeftHp(isEnemy);
    }

    Timer clock;
    std::map<int, std::unique_ptr<View>> views;
    // start() doesn't clear these. Before a second fight in the same test, `outcome` must be
    // emptied, or play() returns at once.
    std::string log, outcome, skips;
    // Index 0 is the player's side, index 1 the enemy's, as `isEnemy` converts to a number.
    int64_t left[2] = {};  // soldiers of both sides at the end
};
