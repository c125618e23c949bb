/*
 * Plays a lord for one day by sending the server the requests that a player would send.
 * simulateDay() creates a Day, which reads the lord's stages and missions, and play() then repeats
 * rounds of tasks, fights and claims until the playing time is used up, little is left to do or
 * the player has to continue. Accepted requests add to the minutes played, and these are passed on
 * to the world's clock between the steps. The tasks share the chosen heroes and the stage results,
 * so a change to one task can affect those after it. The command "live" strings such days
 * together.
 */
#include "DailyLife.h"

#include <algorithm>
#include <map>
#include <random>
#include <set>

#include "Actor.h"
#include "Commands.h"
#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "platform/Clock.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Bag.pb.h"
#include "proto/Building.pb.h"
#include "proto/Challenge.pb.h"
#include "proto/Chat.pb.h"
#include "proto/Competitive.pb.h"
#include "proto/Copy.pb.h"
#include "proto/CrossServerBattle.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Mail.pb.h"
#include "proto/Match.pb.h"
#include "proto/Quest.pb.h"
#include "proto/Recruit.pb.h"
#include "proto/Shop.pb.h"
#include "proto/Tower.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/QuestTables.h"
#include "shared/campaigns/StageTables.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemIds.h"
#include "shared/items/ItemTables.h"
#include "shared/territory/TerrAltarConfig.h"
#include "shared/territory/TerrTables.h"
#include "shared/territory/TerrTechnConfig.h"
#include "social/Mail.h"
#include "territory/Buildings.h"
#include "war/OwnRealm.h"

namespace {

// One day of one lord. `taughtUntil` is the chapter of the main line up to which he may learn new
// things by himself. If it is 0, no chapter lies before it, so he only repeats what he has already
// done, and he never waits for the player.
class Day {
public:
    Day(const std::shared_ptr<Role>& role, int taughtUntil) : m_player(role), m_taughtUntil(taughtUntil) {
        // A lord who was created today is in his day 1. Several tasks use this number to vary from
        // day to day.
        m_number = static_cast<int>(serverDayNow() - serverDay(role->info.role_create_time())) + 1;
        RoleRule::runLogin(m_player);
        readStages();
        readChapter();
    }

    SimulatedDay play() {
        attempt(&Day::signIn);
        // A round can earn what the next one spends, for example by claiming rewards at its end
        // that pay for upgrades, so the tasks are repeated within the hour.
        for (int round = 0; m_minutes < kHour && !m_waits; ++round) {
            const double before = m_minutes;
            attempt(&Day::sweepStages);
            for (const auto& [progressType, task] : kTasks) {
                if (knows(progressType)) attempt(task);
            }
            letTimePass();
            // fightStage() returns false if the stage isn't open to him, if the server refuses it
            // or if he loses. After each victory he upgrades his heroes first, so that he meets
            // the next stage as strong as possible.
            while (m_minutes < kHour && fightStage(m_stage + 1)) {
                attempt(&Day::grow);
                letTimePass();
            }
            if (round == 0) attempt(&Day::fightOthers);
            if (level() >= 10 && knows(ProgressType::kRecycled)) attempt(&Day::recycle);
            attempt(&Day::tourFeatures);
            attempt(&Day::claim);
            letTimePass();
            // Ends the day when a round brought less than a minute of work, which is about 25 taps
            // without a fight. If the requests were all refused, m_minutes would stand still and
            // the loop would never end.
            if (m_minutes - before < 1) break;
        }
        // World::now() counts milliseconds, pass() takes seconds. The rest is calculated from the
        // clock and not from m_minutes, because some fights also let time pass that he doesn't
        // play.
        pass(static_cast<double>(m_nextMorning - World::instance().now()) / 1000);
        if (m_taughtUntil == 0) attempt(&Day::claim);  // takes the rewards for work that was finished overnight
        attempt(&Day::signUp);
        return {m_minutes, m_stage, m_chapter, m_waits};
    }

private:
    static constexpr int kFirstElite = 1001;  // number of the first elite stage in the missions of the main line
    static constexpr double kHour = 60, kFight = 0.7, kTap = 0.04;  // minutes

    // An error, for example because a table lacks a row, ends only this task.
    void attempt(void (Day::*work)()) {
        runGuarded([&] { (this->*work)(); });
    }

    // Sends a request and adds the time that a player needs for it. Returns false if the server refuses it.
    template <class Request>
    bool does(const std::string& fields, double minutes = kTap) {
        // A refused request costs no time. So the tasks can simply try things without checking all
        // conditions first, and loops of the form `while (does<...>(...))` end at the first
        // refusal.
        const bool isDone = m_player.does<Request>(fields);
        if (isDone) m_minutes += minutes;
        return isDone;
    }
    template <class Reply, class Request>
    Reply get(const std::string& fields = {}) {
        // Reading costs no playing time. The result of does() is ignored, because a reply that
        // wasn't filled in is an empty message, and loops over its lists then do nothing.
        Reply reply;
        m_player.does<Request>(fields, &reply);
        return reply;
    }
    // The space at the end lets callers append the next field directly.
    static std::string id(int64_t uid) { return "id: " + std::to_string(uid) + " "; }

    void pass(double seconds) {
        // The clock jumps by the whole span at once, and the rules of the world run once after it,
        // not once for each second.
        World::instance().pass(seconds);
        WorldRule::runSecond();
    }
    // Passes only the minutes that were played since the last call. If he has played 3 minutes and
    // the clock already knows of 1, it moves on by 120 seconds.
    void letTimePass() { pass((m_minutes - std::exchange(m_told, m_minutes)) * 60); }

    int level() { return static_cast<int>(m_player.role().info.level()); }
    static bool isIn(const msg::msgprogress& mission, AchieveState state) {
        return mission.state() == static_cast<int>(state);
    }

    // True if a chapter before `m_taughtUntil` has a mission of this type.
    bool isTaught(ProgressType progressType, int key = 0) {
        // Key 0 stands for missions with any key.
        return std::ranges::any_of(RoleMissionConfig::rows(), [&](const auto& row) {
            return row.progress_type == progressType && row.front_id < m_taughtUntil && (key == 0 || row.key1 == key);
        });
    }
    // True if the lord has done this before, or if a chapter before `m_taughtUntil` has a mission of this type.
    bool knows(ProgressType progressType) { return timesDone(m_player, progressType) > 0 || isTaught(progressType); }

    // The six heroes whom he upgrades and takes into fights.
    const std::vector<int64_t>& best() {
        // The choice is kept until chooseAndGrow() clears it, so that the lord's resources go to
        // the same heroes. replaceTheWeakest() changes single entries in place, so a reference to
        // this list shows the change.
        if (m_best.empty()) m_best = strongestLineUps(m_player, 1).front();
        return m_best;
    }
    std::string line() {
        std::string text;
        for (const int64_t uid : best()) text += "card_list: " + std::to_string(uid) + " ";
        return text;
    }

    // m_stage becomes the highest stage with at least one star; stages that are listed without a
    // star don't count as won.
    void readStages() {
        const auto state = get<msg::msgs10700, msg::msgc10700>();
        for (const auto& chapter : state.chapter_list()) {
            for (const auto& stage : chapter.copy_list()) {
                m_stars[stage.copy_id()] = stage.star();
                if (stage.star() > 0) m_stage = std::max(m_stage, stage.copy_id());
            }
        }
    }
    bool fightStage(int stageId) {
        const auto stage = StageConfig::find(stageId);
        // These conditions are checked here to save requests that would fail: the lord's level,
        // and the stamina that the stage costs.
        if (!stage || level() < stage->level_limit || attrOf(m_player, PlayerAttr::power) < stage->power_cost)
            return false;
        // The line-up is sent before each fight, because best() may have changed since the last
        // one. It costs no playing time.
        does<msg::msgc10702>(line(), 0);
        msg::msgs10701 result;
        if (!m_player.does<msg::msgc10701>("copy_id: " + std::to_string(stageId), &result)) return false;
        // A lost fight takes as long as a won one, so the time is added before the result is
        // examined.
        m_minutes += kFight;
        if (!result.win()) return false;
        // The stage may be an old one that is repeated, so neither the highest stage nor the best
        // result may drop.
        m_stage = std::max(m_stage, stageId);
        m_stars[stageId] = std::max(m_stars[stageId], result.star());
        return true;
    }
    // Uses stamina to repeat the last stages for their rewards.
    void sweepStages() {
        constexpr int kAllStars = 3, kFights = 10;
        int fights = 0;
        // Goes from the newest stage back over at most 40: from 50 down to 11, or from 12 down to
        // 1. Only stages that lack stars count towards the ten fights of a round, and the
        // repetition is tried for each stage, whether it was fought again or not.
        for (int stage = m_stage; stage > std::max(0, m_stage - 40); --stage) {
            if (m_stars[stage] < kAllStars && fights++ < kFights) fightStage(stage);
            does<msg::msgc10706>("stage_id: " + std::to_string(stage), 2 * kTap);
        }
    }

    // --- everyday tasks

    void readMail() {
        for (const int64_t letter : lettersOf(m_player)) {
            does<msg::msgc11002>(id(letter), 0);
            does<msg::msgc11003>(id(letter));
        }
    }
    void recruit() {
        constexpr int kRich = 4000;
        // He stays with each of the four countries for two days: days 1 and 2 give 1, days 3 and 4
        // give 2, and day 9 begins with 1 again.
        const std::string country = "country_id: " + std::to_string(1 + (m_number - 1) / 2 % 4);
        does<msg::msgc11802>(country + " type: 3");
        while (does<msg::msgc11801>(country + " type: 1")) {
        }
        // Spends diamonds only while he has more than 4000, which leaves a reserve for other
        // tasks. The amount is read again before each recruitment.
        while (attrOf(m_player, PlayerAttr::diamond) > kRich && does<msg::msgc11802>(country + " type: 4")) {
        }
    }
    // Returns copies, because the tasks that loop over the items send requests that change the
    // bag. The copies can be outdated by then, so code that needs the present state has to look
    // the item up again.
    std::vector<msg::msgbagitem> bag() {
        std::vector<msg::msgbagitem> items;
        for (const auto& [uid, item] : bagItems(m_player)) items.push_back(item);
        return items;
    }
    void signIn() {
        const std::string activity = "activity_id: " + std::to_string(NewActivityType::kSignInDaily);
        // With `taughtUntil` above 0 he signs in without looking. Otherwise he first asks for the
        // activity and signs in only if it lists rewards.
        if (m_taughtUntil > 0 || get<msg::msgs12025, msg::msgc12025>(activity).reward_list_size() > 0)
            does<msg::msgc12026>(activity);
    }
    // Opens boxes, and makes items from fragments. Fragments of heroes are used only for heroes whom he doesn't have.
    void unpack() {
        for (const msg::msgbagitem& item : bag()) {
            const auto recipe = TargetConfig::find(item.type_id());
            // Only the amount for a single target is used. With 75 fragments and a need of 30, he
            // makes one hero and keeps 45.
            const bool isWhole = recipe && !recipe->need.empty() && item.num() >= recipe->need[0].second;
            if (isWhole &&
                std::ranges::count(heroesOf(m_player), recipe->target.at(0).first, &msg::msghero::type_id) == 0)
                does<msg::msgc10604>("target_id: " + std::to_string(item.type_id()) +
                                     " use_num: " + std::to_string(recipe->need[0].second));
        }
        // Reads the bag again, because the first loop has used up fragments and may have changed
        // other items.
        for (const msg::msgbagitem& item : bag()) {
            const auto row = ItemConfig::find(item.type_id());
            if (row && row->drop_id > 0) does<msg::msgc10603>(id(item.id()) + "num: " + std::to_string(item.num()));
        }
    }
    // Upgrades the six heroes in best().
    void grow() {
        // Each pass raises each hero by one level at most, so the six stay close together and the
        // first one doesn't use up everything. The loop ends after a pass in which no hero could
        // be raised.
        for (bool goesOn = true; goesOn;) {
            goesOn = false;
            for (const int64_t uid : best()) goesOn |= does<msg::msgc10401>(id(uid) + "card_level: 1", kTap / 5);
        }
        for (const int64_t uid : best()) {
            // The hero is looked up again for each star, because his stars, and with them the
            // price of the next one, have changed.
            while (canSparePieces(*findHero(m_player, uid)) && does<msg::msgc10402>(id(uid))) {
            }
        }
    }
    // Makes missing fragments for the hero's next star from universal ones. Returns false if he still lacks some. From
    // ten stars on, some fragments are left for the hero's first rune slot.
    bool canSparePieces(const msg::msghero& hero) {
        constexpr int kStars = 10, kForSlot = 10;
        const auto next = QualityStarConfig::of(hero.quality(), hero.starlv() + 1);
        if (!next || next->debris_cost == 0) return true;
        const int type = static_cast<int>(hero.type_id());
        // For example, a hero with ten stars whose next star costs 50 fragments needs 60 here. If
        // the lord has 45, he lacks 15, and at a price of 2 he gives 30 universal ones for them.
        const int64_t lacks =
            next->debris_cost + (hero.starlv() >= kStars ? kForSlot : 0) - countOf(m_player, pieceOf(type));
        if (lacks <= 0) return true;
        const int price = UniversalConfig::of(HeroConfig::find(type)->quality)->exchange_count;
        // The level is checked before the exchange. Otherwise universal fragments would be spent
        // on a star that the hero can't get yet.
        return hero.level() >= next->level_limit &&
               does<msg::msgc10414>("card_type: " + std::to_string(type) + " num: " + std::to_string(lacks * price));
    }
    // Returns the fight power that a hero could reach with the lord's level and fragments.
    int64_t promiseOf(const FightHeroFactory& factory, const msg::msghero& hero) {
        // Builds a hero with only these fields, so what he wears now doesn't count. This keeps a
        // hero without equipment comparable with one who already has it.
        msg::msghero grown;
        grown.set_type_id(hero.type_id());
        grown.set_quality(hero.quality());
        grown.set_force_type(hero.force_type());
        grown.set_level(level());
        const int type = static_cast<int>(hero.type_id());
        int64_t pieces =
            countOf(m_player, pieceOf(type)) +
            countOf(m_player, ItemId::kAnyPiece) / UniversalConfig::of(HeroConfig::find(type)->quality)->exchange_count;
        int64_t star = hero.starlv();
        // Spends the fragments star by star, as a real upgrade would. With 100 fragments and
        // prices of 30, 40 and 50, he gains two stars and 30 fragments are left over. The level
        // limit can end this earlier.
        for (;; ++star) {
            const auto next = QualityStarConfig::of(hero.quality(), star + 1);
            if (!next || next->level_limit > level() || next->debris_cost > pieces) break;
            pieces -= next->debris_cost;
        }
        grown.set_starlv(star);
        return factory.heroOf(grown).power();
    }
    // Replaces the weakest of the six heroes, as long as another hero could become much stronger. The replaced heroes
    // are reset.
    void replaceTheWeakest() {
        constexpr double kMuch = 1.2;
        // This runs right after m_best was cleared, so the first call of best() below chooses the
        // six anew by their present strength. The comparison then uses what they could become.
        const FightHeroFactory factory(m_player);
        std::vector<std::pair<int64_t, int64_t>> chosen, others;  // possible fight power and id
        for (const msg::msghero& hero : heroesOf(m_player)) {
            auto& group = std::ranges::count(best(), hero.id()) > 0 ? chosen : others;
            if (hero.primary() == 0) group.emplace_back(promiseOf(factory, hero), hero.id());
        }
        // One list begins with the weakest, the other with the strongest. So each pair is the most
        // promising exchange that is left, and the loop can stop at the first one that isn't worth
        // it.
        std::ranges::sort(chosen);
        std::ranges::sort(others, std::greater());
        for (size_t i = 0; i < std::min(chosen.size(), others.size()); ++i) {
            // Against a possible power of 1000, another hero needs more than 1200. The entry in
            // m_best changes only after the server has accepted the reset of the old hero.
            const bool isMuch = static_cast<double>(others[i].first) > kMuch * static_cast<double>(chosen[i].first);
            if (!isMuch || !does<msg::msgc10416>("card_id: " + std::to_string(chosen[i].second))) break;
            std::ranges::replace(m_best, chosen[i].second, others[i].second);
        }
    }
    void chooseAndGrow() {
        // Chooses again only when the number of heroes has changed. m_heroes begins with 0, so the
        // first call of the day chooses if he has any hero.
        if (std::exchange(m_heroes, heroesOf(m_player).size()) != heroesOf(m_player).size()) {
            m_best.clear();
            if (knows(ProgressType::kRecycled)) replaceTheWeakest();
        }
        grow();
    }
    // Upgrades the building with the lowest level first. While the main line asks for upgrades, the hall comes first on
    // two of three days.
    void build() {
        std::vector<std::pair<int, int>> byLevel;
        for (const TerrBuildTypeConfig& row : TerrBuildTypeConfig::rows()) {
            does<msg::msgc11507>(id(row.id));
            const int level = buildingLevel(m_player, row.build_type, row.index);
            // Building 1 is the hall, which gets its place in the order separately below.
            // Buildings with level 0 and those at their highest level are left out.
            if (row.id > 1 && level > 0 && level < row.max_level) byLevel.emplace_back(level, row.id);
        }
        std::ranges::sort(byLevel);
        const bool isAsked = std::ranges::any_of(progressOf(m_player, AchieveType::kMainLine), [](const auto& mission) {
            const ProgressType progressType = RoleMissionConfig::find(mission.id())->progress_type;
            return progressType == ProgressType::kBuildingRaised && isIn(mission, AchieveState::kUpdating);
        });
        // The hall comes second at the latest. If the others are 4 and 2 in order of level, he
        // tries 1, 4, 2 on days 1 and 2 and 4, 1, 2 on day 3. An empty list has no second place,
        // so there the hall must come first.
        const bool isFirst = byLevel.empty() || (isAsked && m_number % 3 != 0);
        byLevel.insert(byLevel.begin() + (isFirst ? 0 : 1), {0, 1});
        for (const auto& [level, building] : byLevel) does<msg::msgc11501>(id(building));
    }
    void study() {
        // Tries the technologies in the order of the table and stops at the first that the server
        // accepts, so each call starts one at most.
        for (const TerrTechnsConfig& techn : TerrTechnsConfig::rows()) {
            if (does<msg::msgc11511>("tech_id: " + std::to_string(techn.id))) break;
        }
    }
    void patrol() {
        for (int queue = 1; queue <= 4; ++queue) {
            const std::string index = " index: " + std::to_string(queue);
            does<msg::msgc11509>(index);
            // Four heroes are enough for the four patrols, so one of the first four is free.
            for (int i = 0; i < std::min(4, heroesOf(m_player).size()); ++i) {
                const std::string hero = "card_id: " + std::to_string(heroesOf(m_player)[i].id());
                if (does<msg::msgc11504>(hero + index + " type: 1 reward_level: 1")) break;
            }
        }
    }
    void trade() {
        // The reply needs a name in the loop's head. In a loop directly over
        // get(...).queue_list(), the message would be destroyed before the first pass. The other
        // tasks that read a list do the same.
        for (const auto all = get<msg::msgs11519, msg::msgc11519>(); const auto& goods : all.queue_list()) {
            if (const auto row = TerrAltarShopConfig::find(goods.award_id()); row && row->price_type == 1)
                does<msg::msgc11520>("trench_id: " + std::to_string(goods.index()) +
                                     " prop_id: " + std::to_string(goods.award_id()));
        }
    }
    void beatBandits() {
        for (const auto all = get<msg::msgs11515, msg::msgc11515>(); const auto& camp : all.zeikou())
            does<msg::msgc11516>("pos_id: " + std::to_string(camp.pos_id()) + " " + line(), kFight);
    }
    void arm() {
        // The lord's equipment, by the place where a hero wears it. Each entry contains the negative type id and the
        // item's own id. Sorting puts the highest type id first, which is usually the best item.
        std::map<int, std::vector<std::pair<int64_t, int64_t>>> pieces;
        std::vector<int64_t> worn;
        for (const msg::msgbagitem& item : bag()) {
            const auto row = EquipConfig::find(item.type_id());
            if (row) pieces[row->type].emplace_back(-item.type_id(), item.id());
        }
        const std::vector<int64_t>& heroIds = best();
        for (auto& [place, all] : pieces) {
            std::ranges::sort(all);
            // The best item for each place goes to the first hero in best(), the next one to the
            // second, and so on. With three items for a place, the last three of six heroes get
            // none of them.
            for (size_t i = 0; i < std::min(heroIds.size(), all.size()); ++i) {
                const int64_t uid = all[i].second;
                worn.push_back(uid);
                // Items that are already in the right place cost neither a request nor time. The
                // item is looked up again, because bag() returned copies and the requests before
                // this one may have moved it.
                if (findItem(m_player, uid)->equip_card_id() != heroIds[i])
                    does<msg::msgc10404>(id(heroIds[i]) + "pos: " + std::to_string(place) +
                                         " equip_id: " + std::to_string(uid));
            }
        }
        for (const int64_t uid : worn) {
            // The first kind of upgrade is repeated until the server refuses it, the second at
            // most five times for each item and call.
            while (does<msg::msgc10445>("item_id: " + std::to_string(uid) + " up_level: 1", kTap / 5)) {
            }
            for (int i = 0; i < 5 && does<msg::msgc10406>(id(uid) + "strengthen_type: 1"); ++i) {
            }
        }
    }
    // Changes one attribute of one item and takes any result.
    void wash() {
        for (const msg::msgbagitem& item : bag()) {
            const std::string slot = "item_uid: " + std::to_string(item.id()) + " index: 1 ";
            msg::msgs12801 washed;
            // Skips items that no hero wears and those that the server refuses. After the first
            // accepted one, its result is taken by the wash_id from the reply, and the loop ends.
            if (item.equip_card_id() == 0 || !m_player.does<msg::msgc12801>(slot, &washed)) continue;
            does<msg::msgc12802>(slot + "type: 1 wash_id: " + std::to_string(washed.wash_id()));
            break;
        }
    }
    void makeFriends() {
        // Only on his first three days, with the roles 12, 13 and 14.
        if (m_number <= 3) does<msg::msgc10902>("role_id: " + std::to_string(11 + m_number));
    }
    void talk() { does<msg::msgc10800>("channel: 2 content: '诸位早！'"); }
    void joinLegion() { does<msg::msgc12112>(""); }
    void donate() {
        for (int i = 0; i < 3; ++i) does<msg::msgc12118>("type: 1");
    }
    void runErrands() {
        for (const auto all = get<msg::msgs10500, msg::msgc10500>(); const auto& quest : all.dailyquests()) {
            does<msg::msgc10504>("type: 0 " + id(quest.id()));
            does<msg::msgc10501>(id(quest.id()));
        }
    }
    void goCrusading() {
        const FightHeroFactory factory(m_player);
        for (const auto all = get<msg::msgs10505, msg::msgc10505>(); const auto& crusade : all.crusade_list()) {
            does<msg::msgc10504>("type: 1 " + id(crusade.id()));
            std::string heroIds;
            const CrusadeConfig& row = *CrusadeConfig::find(crusade.id());
            int count = row.heronum;
            // Takes the first heroes who reach the required value, in the order of the list. If
            // three heroes need 500 and the list has 700, 400, 600 and 500, he sends the first,
            // third and fourth. If too few qualify, the request goes out with these, and the
            // server decides.
            for (const msg::msghero& hero : heroesOf(m_player)) {
                if (count == 0) break;
                if (factory.heroOf(hero).values.getAttr(row.attribute) < row.value) continue;
                heroIds += " heroid_list: " + std::to_string(hero.type_id());
                --count;
            }
            does<msg::msgc10506>(id(crusade.id()) + heroIds);
        }
    }
    void shop() {
        for (const int type : {10, 11, 12}) {
            const std::string shop = "shop_type: " + std::to_string(type);
            for (const auto all = get<msg::msgs11305, msg::msgc11305>(shop); const auto& goods : all.queue_list())
                does<msg::msgc11306>(shop + " order: " + std::to_string(goods.order()) + " index: " +
                                     std::to_string(goods.index()) + " award_id: " + std::to_string(goods.award_id()));
        }
    }
    void openBoxes() {
        constexpr int kSlots = 6;
        for (int slot = 1; slot <= kSlots; ++slot) {
            const std::string box = "box_index: " + std::to_string(slot);
            does<msg::msgc11211>(box);
            does<msg::msgc11213>(box);  // starts the box's countdown, unless too many are running
        }
    }
    // Recycles equipment that no hero wears. Until he has recycled something for the first time, fragments of heroes
    // are recycled, too.
    void recycle() {
        for (const msg::msgbagitem& item : bag()) {
            const int type = static_cast<int>(item.type_id());
            const bool isSpare = EquipConfig::find(type) && item.equip_card_id() == 0;
            // The count is read again for each item, so fragments stop qualifying as soon as the
            // first request has been counted. The subtraction undoes pieceOf(), which has to add
            // the same number to each hero's type id.
            const bool isPiece =
                timesDone(m_player, ProgressType::kRecycled) == 0 && HeroConfig::find(type - pieceOf(0));
            if (isSpare || isPiece) does<msg::msgc10606>("item_id: " + std::to_string(item.id()) + " item_count: 1");
        }
    }

    // A task and the type of mission that teaches it. play() runs the task only if knows() is true
    // for this type.
    struct Task {
        ProgressType taught;
        void (Day::*work)();
    };
    // The order matters: mail, recruitment and unpacking come before chooseAndGrow(), so that new
    // heroes and items are already there when he chooses and upgrades. New tasks should be placed
    // with this in mind.
    static constexpr Task kTasks[] = {{ProgressType::kMailTaken, &Day::readMail},
                                      {ProgressType::kHeroRecruited, &Day::recruit},
                                      {ProgressType::kItemUsed, &Day::unpack},
                                      {ProgressType::kHeroTrained, &Day::chooseAndGrow},
                                      {ProgressType::kBuildingWork, &Day::build},
                                      {ProgressType::kStudied, &Day::study},
                                      {ProgressType::kPatrolSent, &Day::patrol},
                                      {ProgressType::kAltarTrade, &Day::trade},
                                      {ProgressType::kBanditBeaten, &Day::beatBandits},
                                      {ProgressType::kEquipRaised, &Day::arm},
                                      {ProgressType::kEquipWashed, &Day::wash},
                                      {ProgressType::kFriendAsked, &Day::makeFriends},
                                      {ProgressType::kLineSaid, &Day::talk},
                                      {ProgressType::kLegionJoined, &Day::joinLegion},
                                      {ProgressType::kDonated, &Day::donate},
                                      {ProgressType::kQuestDone, &Day::runErrands},
                                      {ProgressType::kCrusadeDone, &Day::goCrusading},
                                      {ProgressType::kShopping, &Day::shop},
                                      {ProgressType::kBoxOpened, &Day::openBoxes}};

    // --- other fights, once a day

    void fightArena() {
        if (!does<msg::msgc12202>(line())) return;
        for (int i = 0; i < 5; ++i) {
            // The list is requested again before each fight, because a fight can change the ranks.
            // He challenges the last one on it.
            const auto rivals = get<msg::msgs12201, msg::msgc12201>();
            if (rivals.challenge_member_list().empty()) return;
            const auto& rival = *rivals.challenge_member_list().rbegin();
            if (!does<msg::msgc12205>("rank_id: " + std::to_string(rival.rank_id()) +
                                          " role_id: " + std::to_string(rival.role_id()) + " " + line(),
                                      kFight))
                return;
            // These ten minutes pass only on the server's clock. They don't count as playing time,
            // so m_minutes and m_told stay as they are.
            pass(600);
        }
    }
    // A match on the world map. A command ends it with the wanted result.
    void fightMatch() {
        constexpr double kMatch = 12;
        does<msg::msgc11201>("relation_type: 1", 0);
        does<msg::msgc11203>("is_ready: true", 0);
        // Gives the rules of the world a chance to act on the two requests above before he
        // continues.
        pass(5);
        if (does<msg::msgc11204>("", kMatch)) {
            // He wins two of three matches, so that his tier rises.
            const bool isWon = m_number % 3 != 0;
            // Some lords are defeated by others.
            std::minstd_rand luck(static_cast<unsigned>(m_number));
            const std::vector<Realm::LordResult> lords = realmOf(m_player)->lordResults(m_player.role().id);
            // Goes from the last lord to the first, and the victor always stands before the
            // defeated one. So each lord is defeated at most once, and one who was defeated
            // doesn't defeat others afterwards. The day's number is the seed, so the same day
            // brings the same choices.
            for (size_t i = lords.size() - 1; i > 0; --i) {
                const size_t victor = luck() % i;
                // About half of the lords are defeated. On days when the match is to be lost, the
                // first lord in the list defeats nobody.
                if (luck() % 2 == 0 && (isWon || victor > 0))
                    realmOf(m_player)->defeat(lords[i].lord.id(), lords[victor].lord.id());
            }
            Command::run(m_player, isWon ? "world_end 1" : "world_end 2");
        }
        if (knows(ProgressType::kOfficePaid)) does<msg::msgc11215>("");
        if (m_taughtUntil == 0) return;
        for (const char* firstWins : {"99999", "99998"})
            does<msg::msgc12004>("type: 8 activity_id: 9 id: " + std::string(firstWins));
    }
    void fightStories() {
        does<msg::msgc12602>(line(), 0);
        if (isTaught(ProgressType::kStageWon, kFirstElite)) does<msg::msgc10708>("copy_id: 1", kFight);
        int won = 0;
        for (const auto all = get<msg::msgs12600, msg::msgc12600>(); const auto& chapter : all.chapter_list()) {
            for (const auto& stage : chapter.stage_list()) won = std::max(won, stage.star() > 0 ? stage.stage_id() : 0);
        }
        // The next stage opens only when the last one has all stars.
        for (const int stage : {won + 1, won, won, won}) {
            // The stages are fixed before the loop starts. If 12 is the last one won, he tries 13
            // once and then 12 three times for its missing stars. The result is new in each pass,
            // so a refused request doesn't count as a victory.
            msg::msgs12601 result;
            m_player.does<msg::msgc12601>("stage_id: " + std::to_string(stage), &result);
            if (!result.win()) continue;
            m_minutes += kFight;
            won = std::max(won, stage);
        }
    }
    void climbRiverTower() {
        msg::msgs13901 result;
        // The box is requested before each fight, which also covers a floor that was won earlier.
        // After a victory the loop always comes back here, so the last box isn't left behind. A
        // defeat or a refusal ends the climb.
        do {
            does<msg::msgc13904>("");  // the box of the floor that he has won
            if (!m_player.does<msg::msgc13901>(line(), &result)) return;
            m_minutes += kFight;
        } while (result.is_win());
    }
    // Signs up for the tournament. Otherwise the home screen would ask the player to do so.
    void signUp() {
        constexpr int kLineUps = 5;
        std::string lineUps;
        int number = 0;
        for (const auto& lineUp : strongestLineUps(m_player, kLineUps)) {
            // Each line-up has its own field, which is repeated for each hero: "card_list1: 7
            // card_list1: 9 card_list2: 4".
            const std::string list = "card_list" + std::to_string(++number) + ": ";
            for (const int64_t uid : lineUp) lineUps += list + std::to_string(uid) + " ";
        }
        does<msg::msgc14601>(lineUps);
    }
    void fightOthers() {
        if (level() >= 40 && knows(ProgressType::kChallengeWon)) fightStories();
        if (level() >= 13 && knows(ProgressType::kArenaFought)) fightArena();
        if (knows(ProgressType::kMatchFought)) fightMatch();
        if (knows(ProgressType::kRiverFloorWon)) climbRiverTower();
    }

    // --- the main line

    void readChapter() {
        // He is busy as long as a chapter's mission that he can work on hasn't been rewarded yet.
        // Missions without a chapter (front_id 0) don't count.
        bool isBusy = false;
        for (const msg::msgprogress& mission : progressOf(m_player, AchieveType::kMainLine)) {
            const RoleMissionConfig& row = *RoleMissionConfig::find(mission.id());
            m_chapter = std::max(m_chapter, row.front_id);
            isBusy |= row.front_id > 0 && !isIn(mission, AchieveState::kHaseReward) && isForHim(row);
        }
        // With `taughtUntil` 10, he waits once chapter 10 has been reached and the missions that
        // are left need something that only the player can begin. This is decided anew after each
        // claim().
        m_waits = m_taughtUntil > 0 && m_chapter >= m_taughtUntil && !isBusy;
    }
    // Missions of the chapters before `m_taughtUntil` are all his. In later ones he takes part
    // only in what he has done before, and leaves special screens and the first elite stage to the
    // player.
    bool isForHim(const RoleMissionConfig& row) {
        const ProgressType progressType = row.progress_type;
        return row.front_id < m_taughtUntil ||
               (knows(progressType) && !isTour(progressType) && row.key1 != kFirstElite);
    }
    // Missions that need a visit to a special screen. The simulation lets a command finish them.
    static bool isTour(ProgressType progressType) {
        using enum ProgressType;
        static const std::set<ProgressType> kTours{
            kBoxOpened,       kNoticeClaimed,   kDeputyNamed,     kHomagePaid,     kPeakArenaFought, kTroopsTrained,
            kSkillLearned,    kFateLit,         kCountryArrayLit, kRefinementWorn, kTacticsWorn,     kAwakeningStarLit,
            kForgeStarted,    kTitleClaimed,    kFameRaised,      kVirtueRaised,   kLordEquipWorn,   kDrumFed,
            kArmyArrayFilled, kLordEquipRaised, kTreasureWorn,    kBeastPlaced,    kBeastRaised,     kRuneWorn,
            kEquipWashed,     kGoldExchanged,   kBossFought,      kRiverFloorWon,  kWarFloorWon,     kDailyCopyFought,
            kWardenBeaten};
        return kTours.contains(progressType);
    }
    void tourFeatures() {
        for (const msg::msgprogress& mission : progressOf(m_player, AchieveType::kMainLine)) {
            const RoleMissionConfig& row = *RoleMissionConfig::find(mission.id());
            // Finishes only missions of the chapters that he may learn from. Their rewards are
            // taken by claim(), which play() calls next.
            if (row.front_id < m_taughtUntil && isIn(mission, AchieveState::kUpdating) && isTour(row.progress_type))
                Command::run(m_player, "finish 1 " + std::to_string(mission.id()));
        }
    }
    void claim() {
        using enum AchieveType;
        for (const AchieveType type : {kMainLine, kWeekly, kGongXun, kFamilyActive}) {
            const std::string ofType = "type: " + std::to_string(static_cast<int>(type)) + " ";
            // Claiming a mission can open another one that is already complete, so the search is repeated.
            for (bool hasClaimed = true; std::exchange(hasClaimed, false);) {
                for (const msg::msgprogress& mission : progressOf(m_player, type)) {
                    if (isIn(mission, AchieveState::kHaseFinish))
                        hasClaimed |= does<msg::msgc11902>(ofType + id(mission.id()));
                }
            }
        }
        // Claims can open new missions and chapters, so the chapter and m_waits have to be
        // determined again here. play() relies on this to stop in time.
        readChapter();
        for (int box = 1; box <= 6; ++box) {
            const std::string boxId = "box_id: " + std::to_string(box);
            for (const char* type : {" type: 1", " type: 2"}) does<msg::msgc11906>(boxId + type);
            does<msg::msgc11908>(boxId);
        }
        // Counts eight stages for each chapter, and includes the chapter that he is in: after
        // stage 17 he tries the boxes of chapters 1 to 3. Boxes that the server refuses cost no
        // time.
        for (int chapter = 1; knows(ProgressType::kStarBox) && chapter <= m_stage / 8 + 1; ++chapter) {
            for (int box = 1; box <= 3; ++box)
                does<msg::msgc10703>("chapter_id: " + std::to_string(chapter) + " index: " + std::to_string(box));
        }
    }

    Actor m_player;
    int m_taughtUntil;
    int m_number = 1;  // days since his start, from 1
    // Exactly 24 hours after this object was created, in milliseconds. So each simulated day ends
    // at the same time of day at which it began, however long he played.
    const int64_t m_nextMorning = World::instance().now() + kDaySeconds * 1000;
    // Ids of the heroes from best(); empty means that they have to be chosen again.
    std::vector<int64_t> m_best;
    int m_heroes = 0;            // how many heroes he had when he chose the best
    std::map<int, int> m_stars;  // best result in each stage
    int m_stage = 0;
    int m_chapter = 0;                 // of the main line
    bool m_waits = false;              // the player has to continue, see SimulatedDay
    double m_minutes = 0, m_told = 0;  // minutes that he has played, and how many of them the server's clock has passed
};

// "live 30 10": simulates the lord for up to 30 days, until the player has to continue in chapter 10 of the main line.
// The simulation begins in the morning and, in a road, with the same random numbers each time. So its result doesn't
// depend on how long the player took before.
const Command live("live", [](Peer& peer, int days, int chapter) {
    const FrozenClock clock;
    World::instance().skipToMorning();
    if (auto& luck = World::instance().luck) luck->beginAnew();
    const auto role = findRole(peer.role().id);
    while (days-- > 0) {
        // The day in which he begins to wait is still played to its end, so the clock stands at
        // the next morning in this case, too.
        if (simulateDay(role, chapter).waits) break;
    }
    // Lets the connected player go on with the lord as the simulation left him.
    peer.enter(role);
});

}  // namespace

// Nothing is kept from one Day to the next. Stages, missions and the choice of heroes are read
// again from the role, so days can also be simulated one at a time with other things in between.
SimulatedDay simulateDay(const std::shared_ptr<Role>& role, int taughtUntil) { return Day(role, taughtUntil).play(); }
