/*
 * Calculates fights with the BattleCreator of the BattleManager and checks the record they leave:
 * who acted, what was hit, who died and who won. A test sets up the troops with begin, advances
 * the fight with order, finish or nextRound, and reads the rounds through record. The manager is a
 * single instance, so a fight and its record stay there until the next begin, and results have to
 * be read before that. The last test needs none of this: it gives finished actions to a BattlePlay
 * and moves it on with small time steps and callbacks.
 */
#include "Simulation/BattleManager.h"
#include "Simulation/BattlePlay.h"
#include "platform/Random.h"
#include "support/FightTest.h"

// Fights that the client calculates without the server, and the replay of single rounds (BattlePlay).

using namespace AttrType;

namespace {

// Ids below 100 belong to the attacker and ids from 101 to the defender. Where a method takes a
// side as bool, true means the defender.
class SimulationTest : public GameTest {
protected:
    static TroopsActor::Info troops(int id, double hp = 1000, double attack = 300, const AttributeMap& more = {}) {
        AttributeMap attr{{kHp, hp}, {kMaxHp, hp}, {kPhyAttack, attack}, {kMagicAttack, attack}};
        // Inserting keeps the keys that are already there, so `more` can add attributes but can't
        // change the hit points or the attack set above.
        attr.insert(more.begin(), more.end());
        // Odd ids get one hero and even ids another. Several troops can therefore share a hero,
        // and only the id tells them apart.
        return {.id = id, .heroId = id % 2 == 0 ? kZhangFei : kGuanYu, .attr = attr};
    }
    // By default the attacker is faster and begins. A speed of 0 equals that of the defender, and
    // a wallHp of 0 means a fight without a wall.
    BattleCreator& begin(std::vector<TroopsActor::Info> all, int64_t attackerSpeed = 1, double wallHp = 0) {
        BattleManager::instance().createBattle(
            {.troopsInfo = std::move(all), .attackerBaseInfo = {.speed = attackerSpeed}, .wallHp = wallHp});
        return creator();
    }
    static BattleCreator& creator() { return BattleManager::instance().getBattleCreator(); }
    static const BattleData& record() { return creator().getBattleData(); }
    // Relies on the creator to end every fight by itself. A fight without an end would hang the
    // test here.
    static void finish() {
        while (!creator().isWarEnd()) creator().nextRound();
    }
    // Plays this many turns, but returns the attackers of the whole record, including turns from
    // earlier calls.
    static std::vector<int> order(int turns) {
        for (int i = 0; i < turns; ++i) creator().nextRound();
        std::vector<int> ids;
        for (const auto& round : record().getBattleRoundData()) ids.push_back(round.attackerId);
        return ids;
    }
    // Troops that are missing and troops with negative hit points both count as 0, so the dead
    // compare as equal however a scene keeps them.
    static double hpOf(const TroopsScene& scene, int id) {
        TroopsActor* found = scene.getTroopsById(id);
        return found ? std::max(found->getAttr(kHp), 0.0) : 0;
    }
};

}  // namespace

TEST_F(SimulationTest, SidesActAlternatelyInOrderOfPositions) {
    // With an attack of 1 against 1000 hit points, nobody dies and changes the order.
    const auto weak = [](int id) { return troops(id, 1000, 1); };
    begin({weak(1), weak(2), weak(3), weak(4), weak(5), weak(6), weak(101), weak(105)});
    // The sides alternate until 105 has acted. The defender has nobody left then, so 3 to 6 act in
    // a row. After 6, it is the defender's turn again, and 101 opens the next cycle.
    EXPECT_EQ(order(9), (std::vector{1, 101, 2, 105, 3, 4, 5, 6, 101}));
    begin({weak(2), weak(3)});       // this fight never starts, and its troops must not appear in the next one
    begin({weak(1), weak(101)}, 0);  // with equal speed and equal hit points, the defender begins
    creator().pauseBattle();
    EXPECT_EQ(order(2), std::vector<int>());
    creator().resumeBattle();
    EXPECT_EQ(order(1), (std::vector{101, 1}));
}

TEST_F(SimulationTest, RecordReplaysFightWithSameHitPoints) {
    for (unsigned seed = 1; seed <= 20; ++seed) {
        SCOPED_TRACE(seed);
        // A fixed seed makes each fight repeatable, and the trace above names the seed of a
        // failure.
        randomSource().seed(seed);
        const AttributeMap lucky{{kCritRatio, 0.3}, {kDodge, 0.2}, {kPenetrate, 0.2}, {kPhyDefence, 30}};
        begin({troops(1, 3000, 300, lucky), troops(2, 2000, 250, lucky), troops(5, 2000, 350), troops(101, 3000),
               troops(102, 2500, 300, lucky), troops(104, 2000, 280, lucky)});
        finish();
        // Asks for the side that lost: the defender after a win, the attacker after a defeat. Each
        // side has three troops, and all of the loser's must be dead.
        const int dead = record().getTroopsDeadth(!record().isWin() ? false : true);
        EXPECT_EQ(dead, 3);
        BattleRecordPlayer& player = BattleManager::instance().getBattlePlayer();
        BattleManager::instance().playBattle(record());
        while (player.nextRound()) {
        }
        // The random source has moved on since the fight, so a replay that rolled for critical
        // hits or dodging again would drift away. Equal hit points show that it uses the recorded
        // results.
        for (const int id : {1, 2, 5, 101, 102, 104}) EXPECT_DOUBLE_EQ(hpOf(player, id), hpOf(creator(), id)) << id;
    }
}

// Nobody can lose hit points here, so the fight ends only if the creator limits its length. Such a
// fight counts as a defeat of the attacker.
TEST_F(SimulationTest, FightBetweenImmuneTroopsEnds) {
    const AttributeMap immune{{kIsImmuneDamage, 1}, {kIsImmuneDebuff, 1}};
    begin({troops(1, 100, 100, immune), troops(101, 100, 100, immune)});
    finish();
    EXPECT_FALSE(record().isWin());
    EXPECT_EQ(record().getBattleRoundData().front().hitters.front().behavior, BehaviorType::kImmuneDamage);
}

TEST_F(SimulationTest, BurningKillsAtBeginningOfTurn) {
    // The attack of 10 is far too weak to kill anyone in one blow, so a death in the first turn
    // comes from the fire.
    begin({troops(1, 1000, 10), troops(101, 1000, 10)});
    static const BuffConfig fire = [] {
        BuffConfig row;
        row.id = 1;
        row.type = BuffKind::kCalcination;
        row.last_round_num = 3;
        row.percent = 200;
        return row;
    }();
    BuffBase::create(fire, {.receiver = *creator().getTroopsById(1)})->work();
    creator().nextRound();
    // The troops die before they can attack, so their turn is recorded without a skill.
    EXPECT_EQ(record().getBattleRoundData().back().skillId, BattleData::kNoSkill);
    EXPECT_EQ(record().getTroopsDeadth(false), 1);
    creator().nextRound();
    EXPECT_TRUE(creator().isWarEnd());
    EXPECT_FALSE(record().isWin());
}

TEST_F(SimulationTest, DamageIsSharedOnceBetweenChainedTroops) {
    begin({troops(1, 1000, 300), troops(101), troops(102), troops(103)});
    static const BuffConfig chain = [] {
        BuffConfig row;
        row.id = 2;
        row.type = BuffKind::kSpiritChain;
        row.last_round_num = 9;
        return row;
    }();
    std::vector<BuffCarrier*> group;
    for (const int id : {101, 102, 103}) group.push_back(creator().getTroopsById(id));
    // Every member carries a chain that lists the whole group, itself included. Damage that is
    // passed on must not be shared again, or it would run round the group.
    for (BuffCarrier* carrier : group) BuffBase::create(chain, {.receiver = *carrier, .hitters = group})->work();
    creator().getTroopsById(101)->hitted(300, DamageType::kPhyDamage, false);
    // The blow of 300 is divided by three, so each member falls from 1000 to 900, including the
    // one that was hit.
    for (const int id : {101, 102, 103}) EXPECT_EQ(hpOf(creator(), id), 900);
}

TEST_F(SimulationTest, WallIsAttackedUntilItIsDestroyed) {
    begin({troops(1, 1000, 300), troops(102, 5000, 1)}, 1, 500);
    // The turns alternate, so troops 1 act in rounds 0, 2 and 4. The wall with its 500 hit points
    // falls within the first two of these blows, and the third one reaches 102.
    order(4);
    EXPECT_EQ(record().getBattleRoundData()[0].hitters.front().id, BattleData::kWall);
    EXPECT_FALSE(creator().hasWall());
    order(1);
    EXPECT_EQ(record().getBattleRoundData()[4].hitters.front().id, 102);
}

TEST_F(SimulationTest, TroopsWithoutHitPointsDoNotFight) {
    expectErrors();
    // Troops 1 have no attributes at all, so they have no hit points either. They are left out
    // with an error, which the fixture has to expect.
    begin({{.id = 1, .heroId = kGuanYu}, troops(101)});
    EXPECT_EQ(creator().getTroopsCount(false), 0);
}

TEST_F(SimulationTest, RoundsPlayInOrderAndReportTheirEnd) {
    struct Log final : BattlePlayerObserver {
        virtual ~Log() = default;
        void onNextRound(int round) override { rounds.push_back(round); }
        std::vector<int> rounds;
    } log;
    // The observer is declared before the BattlePlay and is therefore destroyed after it, so its
    // pointer or reference stays valid for as long as the play exists.
    BattlePlay play;
    play.addObserver(log);
    play.enterBattle({{1, {.heroId = kGuanYu, .pos = 1, .hp = 1000}}},
                     {{1, {.heroId = kCaoCao, .isEnemy = true, .pos = 1, .hp = 1000}}});
    const auto blow = [](int heroId, int left) {
        BattleTarget target{.heroId = kCaoCao, .isEnemy = true, .effectId = 1, .effectValue = 100};
        // The first value is what the target has left, the second what it has lost: 900 and 100
        // for a blow that leaves 900.
        target.effectFinalValue = {left, 1000 - left};
        return std::make_shared<BattleAction>(
            BattleAction{.heroId = heroId, .skillId = 1, .effect = {{.effectId = 1, .target = {target}}}});
    };
    play.update(0.1);  // before any round
    int ends = 0;
    // Round 0 is empty, so it ends during this call, and its callback starts round 1 from inside.
    // playBattle must cope with being called again at that moment.
    play.playBattle({}, 0, [&] {
        play.playBattle({blow(kGuanYu, 900), blow(kZhangFei, 0), blow(kGuanYu, 800)}, 1, [&ends] { ++ends; });
    });
    EXPECT_EQ(log.rounds, (std::vector{0, 1}));
    // No time has passed yet, so the first action of a round takes effect as soon as the round
    // starts.
    EXPECT_EQ(play.getTroopsLeftHp(true), 900);
    play.pauseBattle();
    play.update(0.1);
    play.resumeBattle();
    for (int i = 0; i < 4; ++i) play.update(0.1);  // one action belongs to a hero who isn't in the fight
    EXPECT_EQ(play.getTroopsLeftHp(true), 800);
    EXPECT_EQ(ends, 2);
    // After clear, an update must neither play anything nor report an end again.
    play.clear();
    play.update(0.1);
    EXPECT_EQ(ends, 2);
}
