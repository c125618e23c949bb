/*
 * Plays a new lord day by day through requests to the server and checks how far his rewards carry
 * him. does adds the cost of an accepted request to m_minutes; playAnHour does the chores, climbs
 * the stages, claims what is due and lets the counted minutes pass on the server. m_stage, m_stars
 * and m_story remember what he has won and steer the next tries, while m_best keeps his line-up
 * until playAnHour clears it. The main test expects a level, a stage and a chapter after seven
 * days, and two short ones check his first purchase and an early fight.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <set>

#include "Achieve/AchieveTables.h"
#include "Buildings.h"
#include "Depot/ItemConfig.h"
#include "Depot/ItemIds.h"
#include "Equip/EquipTables.h"
#include "Hero/HeroTables.h"
#include "Heroes.h"
#include "Items.h"
#include "Ladder.h"
#include "Missions.h"
#include "Quest/QuestTables.h"
#include "Stage/StageTables.h"
#include "StandinTest.h"
#include "Tables.h"
#include "Territory/TerrAltarConfig.h"
#include "Territory/TerrTables.h"
#include "Territory/TerrTechnConfig.h"
#include "proto/Achievement.pb.h"
#include "proto/Bag.pb.h"
#include "proto/Building.pb.h"
#include "proto/Challenge.pb.h"
#include "proto/Chat.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Copy.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Mail.pb.h"
#include "proto/Match.pb.h"
#include "proto/Quest.pb.h"
#include "proto/Recruit.pb.h"
#include "proto/Shop.pb.h"
#include "proto/hero2.pb.h"

namespace {

// A new lord plays at most an hour a day and gets only what the game pays him.

class JourneyTest : public StandinTest {
protected:
    // An hour is used up by about 85 fights or by 1500 taps.
    static constexpr double kHour = 60, kFight = 0.7, kTap = 0.04;  // minutes

    JourneyTest() {
        auto role = std::make_shared<Role>();
        role->isNewcomer = true;
        for (const auto& message : readBeginning(*role, "role")) role->info.MergeFrom(*message);
        // Set after the messages are merged, since one of them may bring an id that would replace
        // this one. The login rules run last, when he has entered.
        role->id = 100002;
        role->info.set_id(role->id);
        player.enter(std::move(role));
        RoleRule::runLogin(player);
    }

    // Whether the server does it; a tap costs time, too.
    template <class Request>
    bool does(const std::string& fields, double minutes = kTap) {
        // A refused request costs no minutes. The chores rely on this: they ask for many things on
        // the chance that they are there.
        const bool isDone = !has(ask<Request>(fields), "err_code");
        if (isDone) m_minutes += minutes;
        return isDone;
    }

    int level() { return static_cast<int>(player.role().info.level()); }

    // The strongest six, as they were when he last looked.
    const std::vector<int64_t>& best() {
        // Filled at the first use after a clear. Heroes won since then don't count until
        // playAnHour clears it again.
        if (m_best.empty()) m_best = strongestLineUps(player, 1).front();
        return m_best;
    }
    static std::string cards(const std::vector<int64_t>& uids, const char* field = "card_list") {
        std::string text;
        for (const int64_t uid : uids) text += std::string(field) + ": " + std::to_string(uid) + " ";
        return text;
    }
    static std::string id(int64_t uid) { return "id: " + std::to_string(uid) + " "; }

    // Makes the best six better, and says whether anything was done.
    bool grow() {
        const std::vector<int64_t>& men = best();
        const double before = m_minutes;
        // One level for each in turn until a whole round brings none, so that the six rise evenly.
        // The |= doesn't stop at the first success, so every one of them gets his request.
        for (bool goesOn = true; goesOn;) {
            goesOn = false;
            for (const int64_t uid : men) goesOn |= does<msg::msgc10401>(id(uid) + "card_level: 1", kTap / 5);
        }
        for (const int64_t uid : men) {
            while (does<msg::msgc10402>(id(uid))) {
            }
        }
        // Minutes rise through accepted requests alone, so a rise since the start means that
        // something was done.
        return m_minutes > before;
    }

    // A stage that doesn't exist, or for which his level or power is too low, is given up before
    // asking, and this costs nothing. A lost fight costs its minutes but leaves m_stage and
    // m_stars as they were.
    bool fightStage(int id) {
        const StageConfig* stage = StageConfig::find(id);
        if (!stage || level() < stage->level_limit || attrOf(player, PlayerAttr::power) < stage->power_cost)
            return false;
        ask<msg::msgc10702>(cards(best()));
        const auto result = get<msg::msgs10701, msg::msgc10701>("copy_id: " + std::to_string(id));
        if (result.err_code()) return false;
        m_minutes += kFight;
        if (!result.win()) return false;
        m_stage = std::max(m_stage, id);
        m_stars[id] = std::max(m_stars[id], result.star());
        return true;
    }

    // --- what a player does beside that, each time he comes home

    void readMail() {
        // The ids are simply tried; letters that aren't there are refused at no cost.
        for (int letter = 1; letter <= 9; ++letter) does<msg::msgc11003>(id(letter));
    }
    void recruit() {
        // Changes from day to day: 2, 3, 4 and then 1 on day 4.
        const int country = 1 + m_days % 4;
        const std::string of = "country_id: " + std::to_string(country);
        does<msg::msgc11802>(of + " type: 3");
        // The request stands in the condition, so a refusal ends the loop even if the count would
        // allow another.
        while (countOf(player, 116) >= 10 && does<msg::msgc11801>(of + " type: 2")) {
        }
        // Singles are spent on the first three days only. Later, fewer than ten are left to gather
        // until the loop above can use them.
        while (m_days < 4 && countOf(player, 116) > 0 && does<msg::msgc11801>(of + " type: 1")) {
        }
        while (attrOf(player, PlayerAttr::diamond) > 4000 && does<msg::msgc11802>(of + " type: 4")) {
        }
    }
    void unpack() {
        for (const msg::msgbagitem& item : bag()) {
            const ItemConfig* row = ItemConfig::find(static_cast<int>(item.type_id()));
            if (row && row->drop_id > 0) does<msg::msgc10603>(id(item.id()) + "num: " + std::to_string(item.num()));
        }
    }
    // Gives a copy, because the requests that callers send while they walk over it change the bag
    // itself.
    std::vector<msg::msgbagitem> bag() {
        std::vector<msg::msgbagitem> items;
        for (const auto& [uid, item] : bagItems(player)) items.push_back(item);
        return items;
    }
    void arm() {
        std::map<int, std::vector<std::pair<int64_t, int64_t>>> pieces;  // by place: id, so quality, and uid
        std::vector<int64_t> worn;
        for (const msg::msgbagitem& item : bag()) {
            const EquipConfig* row = EquipConfig::find(static_cast<int>(item.type_id()));
            if (row) pieces[row->type].emplace_back(-item.type_id(), item.id());
        }
        for (auto& [place, all] : pieces) {
            // The ids are negated, so an ascending sort puts the highest type first. The best
            // piece then goes to the first of the six, the next to the second; with four pieces
            // the last two get none.
            std::ranges::sort(all);
            const auto men = best();
            for (size_t i = 0; i < std::min(men.size(), all.size()); ++i) {
                // Looked up again, since an exchange earlier in this loop may have changed who
                // wears it. A piece that is already with the right hero costs no request.
                const msg::msgbagitem* item = findItem(player, all[i].second);
                worn.push_back(item->id());
                if (item->equip_card_id() != men[i])
                    does<msg::msgc10404>(id(men[i]) + "pos: " + std::to_string(place) +
                                         " equip_id: " + std::to_string(item->id()));
            }
        }
        for (const int64_t uid : worn) {
            while (does<msg::msgc10445>("item_id: " + std::to_string(uid) + " up_level: 1", kTap / 5)) {
            }
            // At most five a round for each piece, while the levels above go on until the server
            // refuses.
            for (int i = 0; i < 5 && does<msg::msgc10406>(id(uid) + "strengthen_type: 1"); ++i) {
            }
        }
    }
    void govern() {
        // The hall and what lags behind it most take turns.
        std::vector<std::pair<int, int>> byLevel;
        for (const TerrBuildTypeConfig& row : TerrBuildTypeConfig::rows()) {
            does<msg::msgc11507>(id(row.id));
            if (row.id > 1) byLevel.emplace_back(buildingLevel(player, row.build_type, row.index), row.id);
        }
        std::ranges::sort(byLevel);
        // Building 1 was left out of the sorting and is put in here: in front on even days, behind
        // the lowest one on odd days. What comes first has the first call on his means.
        byLevel.insert(byLevel.begin() + m_days % 2, {0, 1});
        for (const auto& [level, building] : byLevel) does<msg::msgc11501>(id(building));
        // One accepted technique is enough for a round; the refused ones before it cost nothing.
        for (const TerrTechnsConfig& techn : TerrTechnsConfig::rows()) {
            if (does<msg::msgc11511>("tech_id: " + std::to_string(techn.id))) break;
        }
        for (int queue = 1; queue <= 4; ++queue) {
            does<msg::msgc11509>("index: " + std::to_string(queue));
            // Heroes are offered one by one until the server takes one for this queue.
            for (const msg::msghero& hero : heroesOf(player)) {
                if (does<msg::msgc11504>("card_id: " + std::to_string(hero.id()) + " index: " + std::to_string(queue) +
                                         " type: 1 reward_level: 1"))
                    break;
            }
        }
        // The reply gets a name in the head of the loop so that it lives as long as the loop does.
        // The list of an unnamed reply would already be gone in C++20.
        for (const auto all = get<msg::msgs11519, msg::msgc11519>(); const auto& goods : all.queue_list()) {
            if (const auto* row = TerrAltarShopConfig::find(goods.award_id()); row && row->price_type == 1)
                does<msg::msgc11520>("trench_id: " + std::to_string(goods.index()) +
                                     " prop_id: " + std::to_string(goods.award_id()));
        }
        for (const auto all = get<msg::msgs11515, msg::msgc11515>(); const auto& camp : all.zeikou())
            does<msg::msgc11516>("pos_id: " + std::to_string(camp.pos_id()) + " " + cards(best()), kFight);
    }
    void meet() {
        // On the first three days this asks for the roles 12, 13 and 14.
        if (m_days <= 3) does<msg::msgc10902>("role_id: " + std::to_string(11 + m_days));
        does<msg::msgc10800>("channel: 2 content: 'a'");
        does<msg::msgc12112>("");
        for (int i = 0; i < 3; ++i) does<msg::msgc12118>("type: 1");
    }
    void runErrands() {
        for (const auto all = get<msg::msgs10500, msg::msgc10500>(); const auto& quest : all.dailyquests()) {
            does<msg::msgc10504>("type: 0 id: " + std::to_string(quest.id()));
            does<msg::msgc10501>("id: " + std::to_string(quest.id()));
        }
        for (const auto all = get<msg::msgs10505, msg::msgc10505>(); const auto& crusade : all.crusade_list()) {
            does<msg::msgc10504>("type: 1 id: " + std::to_string(crusade.id()));
            std::string men;
            int count = CrusadeConfig::find(crusade.id())->heronum;
            for (const msg::msghero& hero : heroesOf(player)) {
                // Takes the first heroes up to heronum, by type and not by uid. If he has fewer,
                // all of them are named and the server decides.
                if (count-- > 0) men += " heroid_list: " + std::to_string(hero.type_id());
            }
            does<msg::msgc10506>("id: " + std::to_string(crusade.id()) + men);
        }
    }
    void shop() {
        // Everything on offer is asked for, and what he can't pay is refused. So the order of the
        // shops and of their goods decides what his money goes to.
        for (const int type : {10, 11, 12}) {
            const std::string shop = "shop_type: " + std::to_string(type);
            for (const auto all = get<msg::msgs11305, msg::msgc11305>(shop); const auto& goods : all.queue_list())
                does<msg::msgc11306>(shop + " order: " + std::to_string(goods.order()) + " index: " +
                                     std::to_string(goods.index()) + " award_id: " + std::to_string(goods.award_id()));
        }
    }
    void recycle() {
        for (const msg::msgbagitem& item : bag()) {
            // Just pieces that nobody wears. playAnHour calls arm before this, or new pieces would
            // be gone before anyone could put them on.
            if (EquipConfig::find(static_cast<int>(item.type_id())) && item.equip_card_id() == 0)
                does<msg::msgc10606>("item_id: " + std::to_string(item.id()) + " item_count: 1");
        }
    }
    void fightArena() {
        if (!does<msg::msgc12202>(cards(best()))) return;
        for (int i = 0; i < 5; ++i) {
            // Asked anew before each fight, as a victory may change his place and with it the
            // rivals.
            const auto rivals = get<msg::msgs12201, msg::msgc12201>();
            if (rivals.challenge_member_list().empty()) return;
            const auto& rival = *rivals.challenge_member_list().rbegin();
            if (!does<msg::msgc12205>("rank_id: " + std::to_string(rival.rank_id()) +
                                          " role_id: " + std::to_string(rival.role_id()) + " " + cards(best()),
                                      kFight))
                return;
            // This wait passes on the server but isn't added to m_minutes: he isn't playing
            // meanwhile.
            pass(600);
        }
    }
    // What stamina is left brings more of what the last stages give.
    void sweepStages() {
        constexpr int kAllStars = 3, kFights = 10;
        int fights = 0;
        // Goes down over at most 40 stages from the last one won: from 50 to 11, or from 20 to 1.
        for (int stage = m_stage; stage > std::max(0, m_stage - 40); --stage) {
            // fights counts just the stages that lack stars, since && doesn't reach it for the
            // others. So at most ten are fought again in a sweep, while the request below is made
            // for all.
            if (m_stars[stage] < kAllStars && fights++ < kFights) fightStage(stage);
            does<msg::msgc10706>("stage_id: " + std::to_string(stage), 2 * kTap);
        }
    }
    // On the open world; that he can win there, its own tests and roads show.
    void fightMatch() {
        constexpr double kMatch = 12;
        ask<msg::msgc11201>("relation_type: 1");
        ask<msg::msgc11203>("is_ready: true");
        pass(5);
        if (!has(ask<msg::msgc11204>(), "err_code")) m_minutes += kMatch;
        // Gives 2 on odd days and 1 on even ones, so the outcome of the match takes turns.
        command("world_end " + std::to_string(1 + m_days % 2));
        does<msg::msgc11215>("");
    }
    void fightStories() {
        std::vector<int64_t> men = best();
        // With fewer than six heroes the rest is filled with 0, so that six entries are sent in
        // any case.
        men.resize(6);
        ask<msg::msgc12602>(cards(men));
        does<msg::msgc10708>("copy_id: 1", kFight);
        // The next one opens with all stars of the last.
        for (const int stage : {m_story + 1, m_story, m_story, m_story}) {
            // The four stages are settled before the first fight: with m_story at 4 they are 5, 4,
            // 4 and 4, even if 5 is won. A stage that isn't won costs no minutes here.
            if (!has(ask<msg::msgc12601>("stage_id: " + std::to_string(stage)), "win: true")) continue;
            m_minutes += kFight;
            m_story = std::max(m_story, stage);
        }
    }
    bool claim() {
        bool isAny = false;
        for (const int type : {1, 5, 7, 8}) {
            for (const msg::msgprogress& mission : progressOf(player, type)) {
                if (mission.state() == static_cast<int>(MissionState::kFinished))
                    isAny |=
                        does<msg::msgc11902>("type: " + std::to_string(type) + " id: " + std::to_string(mission.id()));
            }
        }
        for (int box = 1; box <= 6; ++box) {
            for (const char* type : {" type: 1", " type: 2"})
                does<msg::msgc11906>("box_id: " + std::to_string(box) + type);
            does<msg::msgc11908>("box_id: " + std::to_string(box));
        }
        // Counts eight stages to a chapter: at stage 45 the chapters 1 to 6 are tried. Boxes that
        // aren't due yet are refused at no cost.
        for (int chapter = 1; chapter <= m_stage / 8 + 1; ++chapter) {
            for (int box = 1; box <= 3; ++box)
                does<msg::msgc10703>("chapter_id: " + std::to_string(chapter) + " index: " + std::to_string(box));
        }
        return isAny;
    }

    // Each of these has tests and a road of its own, which show how it is done once it is open.
    void tryFeatures() {
        using enum Deed;
        static const std::set<Deed> kFirstSteps{
            kBoxOpened,        kOfficePaid,      kNoticeClaimed,   kDeputyNamed,     kHomagePaid,     kPeakArenaFought,
            kTroopsTrained,    kSkillLearned,    kFateLit,         kCountryArrayLit, kRefinementWorn, kTacticsWorn,
            kAwakeningStarLit, kForgeStarted,    kTitleClaimed,    kFameRaised,      kVirtueRaised,   kLordEquipWorn,
            kDrumFed,          kArmyArrayFilled, kLordEquipRaised, kTreasureWorn,    kBeastPlaced,    kBeastRaised,
            kRuneWorn,         kEquipWashed,     kGoldExchanged,   kBossFought,      kRiverFloorWon,  kWarFloorWon,
            kDailyCopyFought,  kWardenBeaten};
        for (const msg::msgprogress& mission : progressOf(player, 1)) {
            const auto deed = static_cast<Deed>(RoleMissionConfig::find(mission.id())->progress_type);
            // Finishes by command what is running and stands in the list above; other missions he
            // has to earn by playing. The reward still has to be fetched, which claim does right
            // after this in playAnHour.
            if (mission.state() == static_cast<int>(MissionState::kRunning) && kFirstSteps.contains(deed))
                command("finish 1 " + std::to_string(mission.id()));
        }
    }

    // Of the main line, which he is in.
    int chapter() {
        int latest = 0;
        for (const msg::msgprogress& mission : progressOf(player, 1)) {
            const RoleMissionConfig& row = *RoleMissionConfig::find(mission.id());
            // A step names its chapter in front_id, while a row with front_id 0 is a chapter
            // itself and counts by its own id. The highest one among his missions is where he
            // stands.
            latest = std::max(latest, row.front_id ? row.front_id : row.id);
        }
        return latest;
    }

    void playAnHour() {
        m_minutes = 0;
        double told = 0;
        // told is what the server already knows. std::exchange stores the new count and gives back
        // the old one, so just the difference passes: 12 minutes after 5 told make 7, or 420
        // seconds.
        const auto letTimePass = [&] { pass((m_minutes - std::exchange(told, m_minutes)) * 60); };
        for (int round = 0; m_minutes < kHour; ++round) {
            const double before = m_minutes;
            sweepStages();
            readMail();
            recruit();
            unpack();
            // Cleared after recruiting and unpacking, so that new heroes can get into the six
            // before anything is spent on growing them.
            m_best.clear();
            grow();
            govern();
            arm();
            meet();
            runErrands();
            shop();
            letTimePass();
            // A victory raises m_stage, so each turn tries a new stage, with heroes grown in
            // between. The first defeat or refusal ends the climb for this round.
            while (m_minutes < kHour && fightStage(m_stage + 1)) {
                grow();
                letTimePass();
            }
            // Stories, arena and match belong to the first round, so they come once a day at most.
            if (level() >= 40 && round == 0) fightStories();
            if (level() >= 13 && round == 0) fightArena();
            if (round == 0) fightMatch();
            if (level() >= 10) recycle();
            tryFeatures();
            claim();
            letTimePass();
            // A round of less than a minute shows that hardly anything is left to do. Without this
            // way out, a lord whose requests are all refused would go round forever.
            if (m_minutes - before < 1) break;
        }
    }

    std::vector<int64_t> m_best;
    std::map<int, int> m_stars;  // by stage
    double m_minutes = 0;
    int m_stage = 0, m_story = 0, m_days = 1;
};

}  // namespace

// JOURNEY_DAYS=60 in the environment goes on to the last chapter, and tells each day.
TEST_F(JourneyTest, TheMainLineLeadsANewLordOn) {
    const char* asked = std::getenv("JOURNEY_DAYS");
    // Text that isn't a number gives 0 days, so the loop doesn't run and the expectations at the
    // end fail.
    const int last = asked ? std::atoi(asked) : 7;
    for (; m_days <= last; ++m_days) {
        playAnHour();
        if (asked)
            std::printf("day %d: %.0f minutes, level %d, stage %d, chapter %d\n", m_days, m_minutes, level(), m_stage,
                        chapter());
        for (const msg::msgprogress& mission : progressOf(player, 1)) {
            if (asked && m_days % 25 == 0 && mission.state() == static_cast<int>(MissionState::kRunning))
                std::printf("    %s: %d\n", RoleMissionConfig::find(mission.id())->des.c_str(), mission.num());
        }
        // What is left of the day: after 60 minutes of play these are 82,800 seconds.
        pass(86400 - m_minutes * 60);
    }
    EXPECT_GE(level(), 30);
    EXPECT_GE(m_stage, 45);
    EXPECT_GE(chapter(), 8);
}

// The shop is the last step of chapter 3, and a lord who did only the steps before it has no other merit.
TEST_F(JourneyTest, TheStepsBeforeTheShopPayForAPurchase) {
    // He begins with none, so what he pays with in the shop can come only from the steps below.
    ASSERT_EQ(attrOf(player, PlayerAttr::zhangong), 0);
    const auto finish = [&](int mission) {
        command("finish 1 " + std::to_string(mission));
        EXPECT_TRUE(does<msg::msgc11902>("type: 1 " + id(mission))) << mission;
    };
    for (int chapter = 1; chapter <= 3; ++chapter) {
        for (const RoleMissionConfig& row : RoleMissionConfig::rows()) {
            if (row.front_id == chapter && row.id != 306) finish(row.id);
        }
        // A chapter's own reward follows its steps. That of chapter 3 is left out, since its step
        // 306, the purchase, is still open.
        if (chapter < 3) finish(chapter);
    }
    const std::string shop = "shop_type: 11";
    const auto offers = get<msg::msgs11305, msg::msgc11305>(shop);
    // Each offer is really bought if the server agrees, and any_of stops at the first that is. One
    // purchase is enough.
    EXPECT_TRUE(std::ranges::any_of(offers.queue_list(), [&](const auto& goods) {
        return does<msg::msgc11306>(shop + " order: " + std::to_string(goods.order()) +
                                    " index: " + std::to_string(goods.index()));
    }));
}

// They camp beside his fields from the first minute on.
TEST_F(JourneyTest, ANewLordBeatsTheEasyBandits) {
    // No day is played before this, so he fights with the heroes of his beginning. An item in the
    // reply stands for the victory.
    const std::string reply = ask<msg::msgc11516>("pos_id: 1 " + cards(best()));
    EXPECT_TRUE(has(reply, "item {")) << reply.substr(0, 200);
}
