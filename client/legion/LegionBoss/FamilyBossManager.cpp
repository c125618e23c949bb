/*
 * Keeps the chapters of the legion boss in step with the server and the clock, and starts the
 * fights. The first requests go out when the family info arrives; after that, followClock requests
 * a chapter again when its phase changes. Replies update a chapter or the manager's own fields
 * before listeners are told. Challenges and watched reports meet in startFight, which fills
 * m_fought for the result panel and for the way back to the chapter.
 */
#include "LegionBoss/FamilyBossManager.h"

#include <algorithm>

#include "Legion/FamilyTabDot.h"
#include "LegionBoss/BossChapterPanel.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Recharge/SystemManager.h"
#include "Util/Number.h"
#include "proto/Fight.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"

namespace {

// Shared by both dots. They are bound to family_boss_change, which the methods below dispatch
// after they have changed chapter or reward data.
bool isNewsWaiting() {
    const FamilyBossManager& bosses = FamilyBossManager::instance();
    return FamilyManager::instance().hasFamily() && (bosses.getChapterHasOpenTaday() || bosses.haveBossReward());
}
const FamilyTabDot affairsDot("neiwu", {family_boss_change}, isNewsWaiting);
const RedDot doorDot({.node = "FamilyPanel.FamilyAffairsNode.boss",
                      .events = {family_boss_change},
                      .check = isNewsWaiting});

// The message type can't be deduced from the argument, so callers name it:
// about<msg::msgc12117>(3) builds that message with chapter_id 3.
template <class Request>
Request about(int chapterId) {
    Request request;
    request.set_chapter_id(chapterId);
    return request;
}

}  // namespace

// Both callbacks read m_fought when they run, not when they are created here, so startFight has to
// fill it before it starts a fight.
FamilyBossManager::FamilyBossManager()
    : m_fight([](const StageFight::Result&) { g_scene->openDialog<FamilyBossOverPanel>(instance().m_fought); },
              [this] {
                  m_fight.quit();
                  returnToBossChapter(m_fought.chapterId, m_fought.stageId);
              }) {
    // Chapters are built in place, one per id, and aren't erased later. Pointers from getChapter
    // and findChapter therefore stay valid when chapter data is cleared or updated.
    for (const LegionStagePrepareConfig& row : LegionStagePrepareConfig::rows()) m_chapters.try_emplace(row.id, row);
    FamilyManager::instance().addObserver(*this);
    // Lets the next onGetMyFamilyInfo send its requests again; with the flag still set, it would
    // return at once.
    listen(init_role_info, [this] { m_isAsked = false; });
    listen(day_passed, [this] {
        // The count and the places belong to one day. A count left over from yesterday could keep
        // haveBossReward false today.
        m_rewardTimes = 0;
        m_ranks.clear();
    });
    listenReply(&FamilyBossManager::onGetFamilyBossInfoReply);
    listen(&FamilyBossManager::onGetFamilyBossChallengeInfoReply);
    listenReply(&FamilyBossManager::onGetFamilyBossRankReply);
    listenReply(&FamilyBossManager::onOpenFamilyBossReply);
    listenReply(&FamilyBossManager::onChallengeBossReply);
    listen(&FamilyBossManager::onGetReportDetailInfoReply);
    listenReply(&FamilyBossManager::onGetBossRewardReply);
}

const FamilyBossChapter* FamilyBossManager::getChapter(int id) const { return findIn(m_chapters, id); }

// Walks the chapters in ascending order of id, so if two are in the same state, the lower id wins.
// Returns nullptr if none matches, which callers also use as a yes/no answer.
const FamilyBossChapter* FamilyBossManager::findChapter(BossTimeState state) const {
    const auto found = std::ranges::find(m_chapters, state, [](const auto& one) { return one.second.getTimeState(); });
    return found == m_chapters.end() ? nullptr : &found->second;
}

// Observers get the chapter id, while the event carries no data and only prompts a new check. Call
// this after the chapter has been updated, because isNewsWaiting reads the manager's current
// state.
void FamilyBossManager::notifyChange(int chapterId) {
    notifyObservers(&FamilyBossObserver::onRefreshBossChapter, chapterId);
    EventDispatcher::instance().dispatcher(family_boss_change);
}

// ---------------------------------------------------------------- when data is requested

void FamilyBossManager::onGetFamilyInfoChange(bool) {
    // Clearing the flag does two things: followClock pauses, and the next onGetMyFamilyInfo
    // requests everything for the new situation. Chapters are cleared but stay in the map.
    m_isAsked = false;
    m_ranks.clear();
    for (auto& [id, chapter] : m_chapters) chapter.clear();
    EventDispatcher::instance().dispatcher(family_boss_change);
}

void FamilyBossManager::onGetMyFamilyInfo() {
    // std::exchange returns the former value, so the first call goes on and later ones stop here
    // until the flag is reset.
    if (std::exchange(m_isAsked, true)) return;
    for (const auto& [id, chapter] : m_chapters) {
        // Stores the phase together with the request. Otherwise the next tick of followClock could
        // take the difference from the old entry for a change and request the chapter a second
        // time.
        m_phases[id] = phaseOf(chapter);
        request(chapter);
    }
}

// Checks every second whether the time for fights or for rewards has begun or ended, because the server sends no
// message for this.
void FamilyBossManager::followClock() {
    if (!m_isAsked) return;
    for (auto& [id, chapter] : m_chapters) {
        const Phase phase = phaseOf(chapter);
        // Stores the new phase and compares the former one, so each change is handled once. When
        // {kNoOpen, false} turns into {kUpdating, false}, that tick requests and notifies; the
        // next one finds equal phases and skips the chapter.
        if (std::exchange(m_phases[id], phase) == phase) continue;
        // Comes before notifyChange, so that listeners don't read the old data of a chapter that
        // has just gone to kNoHave.
        if (phase.first == BossTimeState::kNoHave) chapter.clear();
        request(chapter);
        notifyChange(id);
    }
}

// Requests the state and the rankings of a chapter that can be fought now or whose rewards can be taken. Does nothing
// for other chapters.
void FamilyBossManager::request(const FamilyBossChapter& chapter) const {
    if (!chapter.isActivityTimeOpen() && !chapter.isRewardTime()) return;
    onGetFamilyBossInfoRequest(chapter.getId());
    onGetFamilyBossRankRequest(FamilyBossRankType::kMember, chapter.getId());
    onGetFamilyBossRankRequest(FamilyBossRankType::kFamily, chapter.getId());
}

// ---------------------------------------------------------------- state of the chapters

void FamilyBossManager::onGetFamilyBossInfoRequest(int chapterId) const {
    // The two replies arrive separately: 12117 updates the chapter's info, 12125 its challenge
    // cards. Each one calls notifyChange, so a single request can refresh the observers twice.
    Socket::instance().send(about<msg::msgc12117>(chapterId));
    Socket::instance().send(about<msg::msgc12125>(chapterId));
}

void FamilyBossManager::onGetFamilyBossInfoReply(const msg::msgs12117& reply) {
    FamilyBossChapter* chapter = findIn(m_chapters, reply.chapter_id());
    if (!chapter) return;
    // Read before updateInfo, which can change it. If this player has opened the chapter,
    // onOpenFamilyBossReply has already set the flag, and the family info isn't requested again.
    const bool wasOpen = chapter->isOpen();
    chapter->updateInfo(reply.group_boss());
    // Another member has paid for the chapter with the legion's funds.
    if (!wasOpen && chapter->isOpen()) FamilyManager::instance().onGetMyFamilyInfoRequest();
    // Outside the reward time, the count in the reply is ignored. During it, a count above 0 turns
    // haveBossReward false.
    if (chapter->isRewardTime()) m_rewardTimes = Number::toCount(reply.reward_times());
    notifyChange(chapter->getId());
}

void FamilyBossManager::onGetFamilyBossChallengeInfoReply(const msg::msgs12125& reply) {
    FamilyBossChapter* chapter = findIn(m_chapters, reply.chapter_id());
    if (!chapter) return;
    chapter->setChallengeCards(reply);
    notifyChange(chapter->getId());
}

void FamilyBossManager::onOpenFamilyBossRequest(int chapterId) const {
    Socket::instance().sendAndLock(about<msg::msgc12114>(chapterId));
}

void FamilyBossManager::onOpenFamilyBossReply(const msg::msgs12114& reply) {
    FamilyBossChapter* chapter = findIn(m_chapters, reply.chapter_id());
    if (!chapter) return;
    // Takes the price off the local funds only while the chapter still counts as closed. If an
    // info reply has opened it before, that reply has already requested fresh family info, and
    // charging here would subtract the price twice.
    if (!chapter->isOpen())
        FamilyManager::instance().changeFamily(
            [price = chapter->getConfig().funds](FamilyModel& family) { family.costFunds(price); });
    chapter->setIsOpen(true);
    onGetFamilyBossInfoRequest(chapter->getId());  // the reply doesn't contain the soldiers of the enemies
    notifyChange(chapter->getId());
}

// ---------------------------------------------------------------- rewards

bool FamilyBossManager::haveBossReward() const {
    // The chapter comes from the player's own place, not from the legion's, because the reward
    // request also uses the chapter of the member ranking.
    const FamilyBossChapter* chapter = getChapter(getRewarRankInfo(FamilyBossRankType::kMember).chapterId);
    return FamilyManager::instance().hasFamily() && chapter && m_rewardTimes == 0 && chapter->isRewardTime();
}

void FamilyBossManager::onGetFamilyBossRankRequest(FamilyBossRankType type, int chapterId) const {
    auto request = about<msg::msgc12116>(chapterId);
    request.set_type(static_cast<int>(type));
    Socket::instance().send(request);
}

void FamilyBossManager::onGetFamilyBossRankReply(const msg::msgs12116& reply) {
    const auto type = static_cast<FamilyBossRankType>(reply.type());
    const int64_t own = type == FamilyBossRankType::kMember ? GamePlayer::instance().getPlayerID()
                                                            : FamilyManager::instance().getMyFamilyId();
    const FamilyBossChapter* chapter = getChapter(reply.chapter_id());
    if (chapter && chapter->isRewardTime()) {  // before that time, places can still change
        const auto& list = reply.rank_list();
        const auto found = std::ranges::find(list, own, &msg::msgbossrank::id);
        // Erased first, so that a place from an earlier reply doesn't survive when the new list
        // lacks the own id.
        m_ranks.erase(type);
        // The check for a positive id keeps a missing id of 0 from matching a row. Places count
        // from 1: a match at offset 2 is stored as index 3.
        if (own > 0 && found != list.end())
            m_ranks[type] = {static_cast<int>(found - list.begin()) + 1, chapter->getId()};
        EventDispatcher::instance().dispatcher(family_boss_change);
    }
    // Sent outside the reward time too, because the ranking panel also shows lists whose places
    // can still change.
    notifyObservers(&FamilyBossObserver::onGetBossRankList, reply);
}

void FamilyBossManager::onGetBossRewardRequest(int chapterId) const {
    Socket::instance().sendAndLock(about<msg::msgc12159>(chapterId));
}

void FamilyBossManager::onGetBossRewardReply(const msg::msgs12159& reply) {
    // Set before the observers run: the reward panel reads haveBossReward again inside
    // onGetBossReward.
    m_rewardTimes = Number::toCount(reply.reward_times());
    notifyObservers(&FamilyBossObserver::onGetBossReward);
    EventDispatcher::instance().dispatcher(family_boss_change);
}

// ---------------------------------------------------------------- fights

void FamilyBossManager::onChallengeBossRequest(const FamilyBossStage& stage, const LineUp& lineUp) const {
    auto request = about<msg::msgc12115>(stage.getChapter().getId());
    request.set_stage_id(stage.getId());
    *request.mutable_card_id_list() = cardsOf(lineUp);
    Socket::instance().sendAndLock(request);
}

void FamilyBossManager::onChallengeBossReply(const msg::msgs12115& reply) {
    startFight(reply, reply.chapter_id(), reply.stage_id());
}

void FamilyBossManager::onGetReportDetailInfoRequest(const FamilyBossStage& stage) {
    // An id of 0 in m_awaited means that nothing is awaited, so a stage without a report must not
    // be stored there.
    if (stage.getReportId() <= 0) return;
    // Stored before sending, for the reply handler. A second call replaces the first, whose report
    // then no longer matches.
    m_awaited = {stage.getReportId(), stage.getChapter().getId(), stage.getId()};
    Socket::instance().sendAndLock<msg::msgc10302>([&](auto& request) { request.set_report_id(stage.getReportId()); });
}

// Other features also request reports with this message, so check the id.
void FamilyBossManager::onGetReportDetailInfoReply(const msg::msgs10302& reply) {
    // The id is compared only if the error code is 0; a reply with an error ends the wait without
    // a fight.
    if (m_awaited.reportId == 0 || (reply.err_code() == 0 && reply.report().id() != m_awaited.reportId)) return;
    // Emptied before the fight starts, so that the same report arriving again is ignored.
    const auto awaited = std::exchange(m_awaited, {});
    if (!isRefused(reply)) startFight(reply, awaited.chapterId, awaited.stageId);
}

// Serves both reply types, since each carries a report. An unknown chapter or stage ends it before
// m_fought is touched.
template <class Reply>
void FamilyBossManager::startFight(const Reply& reply, int chapterId, int stageId) {
    const FamilyBossChapter* chapter = getChapter(chapterId);
    const FamilyBossStage* stage = chapter ? chapter->getStage(stageId) : nullptr;
    if (!stage) return;
    const msg::msgfightplayer &attack = reply.report().attack(), &defence = reply.report().defence();
    // Damage is what the defender has lost: 5000 soldiers before and 3200 after give 1800.
    // Assigning the whole struct also empties the hero list, to which the loop below would
    // otherwise append.
    m_fought = {
        .chapterId = chapterId, .stageId = stageId, .damage = defence.force_num_init() - defence.force_num_result()};
    for (const auto& card : attack.card_list()) {
        m_fought.heroes.push_back({.level = static_cast<int>(card.level()),
                                   .star = static_cast<int>(card.star_level()),
                                   .heroId = static_cast<int>(card.card_type())});
    }
    m_fight.in("night").start(reply, {}, PlayMode::kFamilyBoss, stage->getConfig().bgId);
    // An open ranking panel for this chapter reacts by requesting its ranking again.
    notifyChange(chapterId);
}
