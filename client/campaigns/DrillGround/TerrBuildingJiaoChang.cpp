/*
 * Holds the campaigns and beasts of the drill ground and updates them from the server's replies.
 * The constructor builds the campaigns from the tables, and later replies only change these
 * entries, which are found by id. Beasts arrive in two different replies that share setBeasts(),
 * while bandit chiefs aren't stored but read from TerritoryManager on each call. Callers get
 * copies of TeamWar, so they have to ask again after notifyChange(). After a fight in a room, the
 * list is requested again and the result dialog opens.
 */
#include "DrillGround/TerrBuildingJiaoChang.h"

#include <algorithm>

#include "Bandits/TerritoryManager.h"
#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrBuildView.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/DailyCopy.pb.h"
#include "shared/campaigns/TeamCampaignConfig.h"

REGISTER_TABLE(TeamCampaignConfig);
REGISTER_TABLE(CampaignBoxConfig);
REGISTER_TABLE(MythicalCampaignConfig);

static const bool isKnown = TerrBuildManager::addClass<TerrBuildingJiaoChang>("JiaoChang");

TerrBuildingJiaoChang::TerrBuildingJiaoChang(const TerrBuildTypeConfig& config, const TerrBuildManager& manager)
    : TerrBuild(config, manager) {
    // Pointers are sorted so that the table itself keeps its order. The sort is stable, so
    // campaigns with equal display_order stay in table order.
    std::vector<const TeamCampaignConfig*> rows;
    for (const auto& row : TeamCampaignConfig::rows()) rows.push_back(&row);
    std::ranges::stable_sort(rows, {}, &TeamCampaignConfig::display_order);
    for (const auto* row : rows) {
        // The reference stays valid for the rest of this pass, because m_campaigns grows only at
        // the start of the next one.
        TeamWar& war = m_campaigns.emplace_back(TeamWar{.id = row->id, .type = row->type, .name = row->name});
        war.isOpen = row->type == WarfareType::kSingle;  // the others open when the server lists them
        for (const auto& box : CampaignBoxConfig::rows()) {
            if (box.campaign_id == row->id)
                war.boxes.push_back({.id = box.id, .reward = rewardsOf(box.reward), .times = box.jifen});
        }
        // The boxes are put in ascending order of the points they need, whatever their order in
        // the table.
        std::ranges::sort(war.boxes, {}, &RewardBox::times);
    }
    listen(&TerrBuildingJiaoChang::onGetWarfareInfoReply);
    listenReply(&TerrBuildingJiaoChang::onPickupWarBoxRewardReply);
    listenReply(&TerrBuildingJiaoChang::onRefreshAnimalWarReply);
    // The remaining rewards and the points count per day, so they are fetched again when a new day
    // begins.
    listen(day_passed, onGetWarfareInfoRequest);
    WarfareManager::instance().addObserver(*this);
}

// ---------------------------------------------------------------- wars

std::vector<TeamWar> TerrBuildingJiaoChang::getAllWarfareList(WarfareType type) const {
    std::vector<TeamWar> wars;
    if (type == WarfareType::kBoss) {
        for (const auto& [posId, boss] : TerritoryManager::instance().getAllBossRobbers())
            wars.push_back(getBossWar(posId));
    } else if (type == WarfareType::kAnimal) {
        // The result is never empty here, because setBeasts() admits only ids that have a row in
        // the table of beasts.
        for (const int id : m_beastsNow) wars.push_back(*getWarfare(id));
        // The hardest beasts come first, and equally hard ones keep the server's order: 2, 5, 3
        // becomes 5, 3, 2.
        std::ranges::stable_sort(wars, std::greater(), &TeamWar::nextHard);
    } else {
        std::ranges::copy_if(m_campaigns, std::back_inserter(wars), [=](const TeamWar& w) { return w.type == type; });
    }
    return wars;
}

std::optional<TeamWar> TerrBuildingJiaoChang::getWarfare(int id) const {
    const auto campaign = std::ranges::find(m_campaigns, id, &TeamWar::id);
    if (campaign != m_campaigns.end()) return *campaign;
    const auto row = MythicalCampaignConfig::find(id);
    // The id belongs neither to a campaign nor to a beast. Callers must check for this.
    if (!row) return std::nullopt;
    return TeamWar{.id = id,
                   .type = WarfareType::kAnimal,
                   .name = row->name,
                   .nextHard = row->hard,
                   .isFought = valueIn(m_beasts, id)};
}

TeamWar TerrBuildingJiaoChang::getBossWar(int posId) const {
    const TerritoryManager& territory = TerritoryManager::instance();
    // The chief can be gone from this position. The entry then gets a placeholder name and
    // difficulty 1, so callers need no null check.
    const TerrRobber* boss = territory.getRobberBy(posId, true);
    return {.id = posId,
            .type = WarfareType::kBoss,
            .name = boss ? boss->getKind().name : "boss",
            .nextHard = boss ? boss->getKind().hard : 1,
            .isFought = territory.isBossFought(posId)};
}

// ---------------------------------------------------------------- the building in the territory

std::shared_ptr<TerrBuildView> TerrBuildingJiaoChang::createView() const {
    // The view is created without waiting for the reply. The sign gets its count later, through
    // notifyChange().
    onGetWarfareInfoRequest();
    return TerrBuild::createView();
}

std::string TerrBuildingJiaoChang::getHelpListText() const { return Serialize::text("Warfare_challenge"); }

Dialog* TerrBuildingJiaoChang::request(TerrBuildRequestMode mode) {
    if (mode == TerrBuildRequestMode::kOther) WarfareManager::instance().loadCacheBattle(TeamType::kWarTeam);
    return TerrBuild::request(mode);
}

// ---------------------------------------------------------------- fights in a room

// If the room still exists after the fight, the player returns to it. If the room was for a beast and has closed, the
// list of beasts opens instead.
void TerrBuildingJiaoChang::onFightResult(const WarfareResult& result) {
    if (result.team.type != TeamType::kWarTeam) return;
    // The fight can have changed the points and the remaining rewards, so the list is requested
    // whether it was won or lost.
    onGetWarfareInfoRequest();
    // The callback outlives this function, so it copies the one fact it needs instead of holding
    // on to `result`. Whether the room still exists is tested only when the callback runs, because
    // the room can close while the result is on display.
    const auto goBack = [isBeast = result.team.isFor(WarfareType::kAnimal)] {
        constexpr int kBeasts = 4;
        if (WarfareManager::instance().hasTeam())
            TeamKind::openPage(TeamType::kWarTeam);
        else if (isBeast)
            g_scene->openDialog("Warfare.WarfarePanel", {{"tabIndex", kBeasts}});
    };
    if (!result.isWin) return void(g_scene->openDialog<StageFailedPanel>({.callback = goBack}));
    // The owner's extra rewards are appended to the ordinary ones. The note appears only if both
    // lists are empty.
    RewardList rewards = result.rewards;
    rewards.insert(rewards.end(), result.ownerRewards.begin(), result.ownerRewards.end());
    const std::string note = rewards.empty() ? Serialize::text("Warfare_noReward") : "";
    g_scene->openDialog<StageVictoryPanel>({.dropInfo = std::move(rewards), .callback = goBack, .note = note});
}

// ---------------------------------------------------------------- requests and replies

void TerrBuildingJiaoChang::onGetWarfareInfoRequest() { Socket::instance().send(msg::msgc12500()); }
void TerrBuildingJiaoChang::onGetWarfareInfoReply(const msg::msgs12500& reply) {
    std::vector<int> named;
    for (const auto& record : reply.copy_progress()) {
        named.push_back(record.copy_id());
        // The entry for the beasts carries their own counter and list. It isn't skipped
        // afterwards: if the campaign table has a row with this id, that row is updated below like
        // any other.
        if (record.copy_id() == kBeastCampaign) {
            m_animalWarFightTime = Number::toCount(record.captain_reward_times());
            setBeasts(record.shenshu_list());
        }
        const auto war = std::ranges::find(m_campaigns, record.copy_id(), &TeamWar::id);
        // Ids without a row in the campaign table are ignored.
        if (war == m_campaigns.end()) continue;
        war->isOpen = true;
        war->nextHard = record.copy_level();
        war->score = Number::toCount(record.scoring());
        war->leftRewardTimes = Number::toCount(record.reward_times());
        // The score must be stored before this call, which takes it together with the ids of the
        // boxes already picked up.
        refreshRewardList(war->boxes, war->score, {record.reward_record().begin(), record.reward_record().end()});
    }
    // This counts campaigns, not rewards: with 2, 0 and 1 rewards left, the result is 2. Because
    // isOpen is never reset, a campaign fought in a room must also be named in this reply. Those
    // fought alone count even if the reply leaves them out.
    m_rewardPending = static_cast<int>(std::ranges::count_if(m_campaigns, [&](const TeamWar& war) {
        const bool isListed = war.type == WarfareType::kSingle || std::ranges::count(named, war.id) > 0;
        return isListed && war.isOpen && war.leftRewardTimes > 0;
    }));
    notifyChange();
}

void TerrBuildingJiaoChang::setBeasts(const Beasts& beasts) {
    // Only the list of available beasts is replaced. m_beasts keeps its older entries, so
    // getWarfare() can still tell whether a beast that has left the list was hunted.
    m_beastsNow.clear();
    for (const auto& beast : beasts) {
        // A beast without a row is dropped here, which getAllWarfareList() relies on.
        if (!MythicalCampaignConfig::find(beast.id())) continue;
        m_beasts[beast.id()] = beast.is_challenge();
        m_beastsNow.push_back(beast.id());
    }
}

void TerrBuildingJiaoChang::onRefreshAnimalWarRequest(int type) {
    Socket::instance().sendAndLock<msg::msgc12522>([=](auto& request) { request.set_type(type); });
}
void TerrBuildingJiaoChang::onRefreshAnimalWarReply(const msg::msgs12522& reply) {
    setBeasts(reply.shenshu_list());
    notifyChange();
}

void TerrBuildingJiaoChang::onPickupWarBoxRewardRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc12517>([=](auto& request) { request.set_reward_id(boxId); });
}
void TerrBuildingJiaoChang::onPickupWarBoxRewardReply(const msg::msgs12517& reply) {
    // The reply names only the box, so the boxes of every campaign are searched. If none has this
    // id, no reward is shown, but observers are still notified.
    for (TeamWar& war : m_campaigns) {
        const auto box = std::ranges::find(war.boxes, reply.reward_id(), &RewardBox::id);
        if (box == war.boxes.end()) continue;
        box->state = RewardBox::State::kClose;
        g_scene->showReward(box->reward);
    }
    notifyChange();
}
