/*
 * Holds the client's copy of the story progress and exchanges messages about it with the server.
 * The constructor links chapters and stages from the config tables. Replies then fill in stars,
 * counts, taken boxes and cards, and each handler that changes these ends by notifying the
 * observers. The requests themselves leave the progress alone, so panels show a change after the
 * server has answered. A fight goes from onChallengeStageRequest through onChallengeReply to
 * m_fight, which hands the outcome to showResult.
 */
#include "Stories/ChallengeStageManager.h"

#include <algorithm>

#include "Campaign/DailyChallenges.h"
#include "LogError.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Stories/ChallengeEmbattleHeroPanel.h"
#include "Stories/ChallengeResultPanels.h"
#include "Util/FindIn.h"
#include "proto/Challenge.pb.h"

namespace {

// The kinds of star boxes in messages: for the stars of one chapter, and of all chapters.
constexpr int kOfChapter = 1, kOfAll = 2;

}  // namespace

ChallengeStageManager::ChallengeStageManager()
    : m_fight([this](const StageFight::Result& result) { showResult(result); },
              [] { Socket::instance().sendAndLock(msg::msgc12604()); }) {
    // A row must come after the row with the preceding id, because the predecessor is looked up
    // while the map is being filled. If it isn't found, the pointer is null and the chapter counts
    // as a first one.
    for (const auto& row : ChallengeStageChapterConfig::rows())
        m_chapters[row.id] = std::make_unique<GameChallengeChapter>(row, getChapter(row.id - 1));
    for (const auto& row : ChallengeStageStageConfig::rows()) {
        // The chain of stages follows the ids and ignores chapter borders: stage 7 waits for three
        // stars in stage 6, even if that belongs to the previous chapter.
        auto& stage = m_stages[row.id] = std::make_unique<GameChallengeStage>(row, getStage(row.id - 1));
        // The chapter keeps a plain pointer. It stays valid because the stage is owned by m_stages
        // and isn't moved when the map grows.
        if (GameChallengeChapter* chapter = getChapter(row.chapter_id)) chapter->addStage(*stage);
    }
    listen(&ChallengeStageManager::onGetStateInfoNotify);
    listen(day_passed, [] { Socket::instance().send(msg::msgc12600()); });  // new challenges for the new day
    listenReply(&ChallengeStageManager::onChallengeReply);
    listenReply(&ChallengeStageManager::onEmbattleHerosReply);
    listenReply(&ChallengeStageManager::onStarRewardReply);
    listen(&ChallengeStageManager::onSkipBattleReply);
    listenReply(&ChallengeStageManager::onStageSweepReply);
    listenReply(&ChallengeStageManager::onStageResetReply);
    listenReply(&ChallengeStageManager::onDailyRewardReply);
}

GameChallengeChapter* ChallengeStageManager::getChapter(int id) const { return findIn(m_chapters, id); }
GameChallengeStage* ChallengeStageManager::getStage(int id) const { return findIn(m_stages, id); }

// Goes through the chapters by ascending id and doesn't ask whether the result is open: a player
// below the required level still gets chapter 1. The result is null when there are no chapters.
const GameChallengeChapter* ChallengeStageManager::maxChapter() const {
    for (const auto& [id, chapter] : m_chapters) {
        if (!chapter->isPassed()) return chapter.get();
    }
    return m_chapters.empty() ? nullptr : m_chapters.rbegin()->second.get();
}

int ChallengeStageManager::getTotalStar() const {
    int stars = 0;
    for (const auto& [id, chapter] : m_chapters) stars += chapter->getTotalStar();
    return stars;
}

int ChallengeStageManager::getResetCost() const { return priceOfChallenge(kCampaign, m_resetTimes); }

// --- boxes

ChallengeStageManager::Boxes ChallengeStageManager::getStarBoxes() const {
    Boxes result;
    for (const auto& row : ChallengeStageStarsConfig::rows())
        result.boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.reward_starlv});
    // This call also sets the state of each box, which the loop below depends on.
    result.isCanReward = refreshRewardList(result.boxes, getTotalStar(), m_takenStarBoxes).hasOpen;
    // The goal of the first box that the player hasn't taken yet, even if he has already reached this goal.
    for (const RewardBox& box : result.boxes) {
        // Set before the test, so that the last goal remains when every box is taken. With goals
        // 10, 20 and 30, the first box taken and 25 stars, the loop stops at 20.
        result.nextGoal = box.times;
        if (box.state != RewardBox::State::kClose) break;
    }
    return result;
}

ChallengeStageManager::Boxes ChallengeStageManager::getDailyBoxes() const {
    Boxes result;
    for (const auto& row : ChallengeStageDailyboxConfig::rows())
        result.boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.daily_times});
    const BoxProgress progress = refreshRewardList(result.boxes, m_challengedTimes, m_takenDailyBoxes);
    // A box that can be taken now comes first, otherwise the goal found by refreshRewardList is
    // shown. With goals 3 and 6, four challenges made and nothing taken, the result is 3.
    const auto open = std::ranges::find(result.boxes, RewardBox::State::kOpen, &RewardBox::state);
    result.isCanReward = progress.hasOpen;
    result.nextGoal = open == result.boxes.end() ? progress.nextGoal : open->times;
    return result;
}

// --- the state

void ChallengeStageManager::onGetStateInfoRequest() { Socket::instance().send(msg::msgc12600()); }

// Replaces counts, cards and the shared lists of taken boxes as a whole. Stars are overwritten for
// the stages in the message, while taken chapter boxes are added to those already known. An
// unknown id is logged and skipped, so the rest of the message still takes effect.
void ChallengeStageManager::onGetStateInfoNotify(const msg::msgs12600& state) {
    for (const msg::msgchapter2& record : state.chapter_list()) {
        GameChallengeChapter* chapter = getChapter(record.chapter_id());
        if (!chapter) {
            logError("unknown challenge chapter", record.chapter_id());
            continue;
        }
        for (const int box : record.cap_rew_list()) chapter->setStarRewardReceived(box);
        for (const msg::msgstage& stage : record.stage_list()) {
            if (GameChallengeStage* known = getStage(stage.stage_id()))
                known->setStarLv(stage.star());
            else
                logError("unknown challenge stage", stage.stage_id());
        }
    }
    m_challengeTimes = state.challenge_times();
    m_challengedTimes = state.challenged_times();
    m_resetTimes = state.reset_times();
    m_takenStarBoxes.assign(state.total_rew_list().begin(), state.total_rew_list().end());
    m_takenDailyBoxes.assign(state.challenge_rew_list().begin(), state.challenge_rew_list().end());
    m_cards = state.card_list();
    notifyChange();
}

// --- replies

void ChallengeStageManager::onEmbattleHerosReply(const msg::msgs12602& reply) {
    m_cards = reply.card_list();
    notifyChange();
}

void ChallengeStageManager::onStarRewardReply(const msg::msgs12603& reply) {
    // The two kinds of boxes are answered differently: the shared ones with the full list of taken
    // boxes, those of a chapter with the index of one box.
    if (reply.op_type() != kOfChapter)
        m_takenStarBoxes.assign(reply.total_rew_list().begin(), reply.total_rew_list().end());
    else if (GameChallengeChapter* chapter = getChapter(reply.chapter_id()))
        chapter->setStarRewardReceived(reply.index());
    g_scene->showReward(rewardsOf(reply.item_list()));
    notifyChange();
}

void ChallengeStageManager::onStageSweepReply(const msg::msgs12605& reply) {
    for (const auto& sweep : reply.award_all_list()) g_scene->showReward(rewardsOf(sweep.award_list()));
    // The counts come from the server and aren't calculated from the number of sweeps. Stars don't
    // change here.
    m_challengeTimes = reply.challenge_time();
    m_challengedTimes = reply.challenged_times();
    notifyChange();
}

void ChallengeStageManager::onStageResetReply(const msg::msgs12606& reply) {
    // Buying changes what is left and the number of resets, which sets the next price. The number
    // of challenges made today stays, and with it the progress of the daily boxes.
    m_challengeTimes = reply.challenge_times();
    m_resetTimes = reply.reset_times();
    notifyChange();
}

void ChallengeStageManager::onDailyRewardReply(const msg::msgs12607& reply) {
    m_takenDailyBoxes.assign(reply.challenge_rew_list().begin(), reply.challenge_rew_list().end());
    g_scene->showReward(rewardsOf(reply.item_list()));
    notifyChange();
}

// --- requests

void ChallengeStageManager::onEmbattleHerosRequest(const LineUp& lineUp) {
    // m_cards keeps the old line-up until onEmbattleHerosReply brings the new one.
    Socket::instance().sendAndLock<msg::msgc12602>(
        [&](auto& request) { *request.mutable_card_list() = cardsOf(lineUp); });
}

void ChallengeStageManager::onChapterBoxRequest(int chapterId, int box) {
    Socket::instance().sendAndLock<msg::msgc12603>([=](auto& request) {
        request.set_op_type(kOfChapter);
        request.set_index(box);
        request.set_chapter_id(chapterId);
    });
}

void ChallengeStageManager::onStarBoxRequest(int box) {
    Socket::instance().sendAndLock<msg::msgc12603>([=](auto& request) {
        // No chapter id is sent, since these boxes count the stars of all chapters.
        request.set_op_type(kOfAll);
        request.set_index(box);
    });
}

void ChallengeStageManager::onDailyBoxRequest(int box) {
    Socket::instance().sendAndLock<msg::msgc12607>([=](auto& request) { request.set_index(box); });
}

void ChallengeStageManager::onStageSweepRequest(int stageId) {
    Socket::instance().sendAndLock<msg::msgc12605>([=](auto& request) {
        request.set_stage_id(stageId);
        request.set_times(1);
    });
}

// The counts are passed as a function, so that each call reads the current values. The leading ::
// picks the free function; without it, the name would mean this method.
void ChallengeStageManager::askMoreChallenges() {
    const auto left = [this] { return ChallengesLeft{m_challengeTimes, m_resetTimes}; };
    ::askMoreChallenges(kCampaign, left, [] {
        Socket::instance().sendAndLock<msg::msgc12606>([](auto& request) { request.set_op_type(1); });
    });
}

// --- fights

void ChallengeStageManager::onChallengeStageRequest(int stageId) {
    Socket::instance().sendAndLock<msg::msgc12601>([=](auto& request) { request.set_stage_id(stageId); });
}

// Stores the new counts and stars before the fight is shown. An unknown stage stores no stars, but
// its fight still runs, with background 1.
void ChallengeStageManager::onChallengeReply(const msg::msgs12601& reply) {
    const msg::msgstage& record = reply.stage();
    m_challengeTimes = reply.challenge_times();
    m_challengedTimes = reply.challenged_times();
    GameChallengeStage* stage = getStage(record.stage_id());
    if (stage) stage->setStarLv(record.star());
    // Must be set before the fight starts, because showResult reads it to offer the line-up dialog
    // for the same stage.
    m_fought = record.stage_id();
    m_fight.start(reply, {record.win(), record.star(), rewardsOf(reply.item())}, PlayMode::kWarSingle,
                  stage ? stage->getBgId() : 1);
    notifyChange();
}

void ChallengeStageManager::showResult(const StageFight::Result& result) {
    if (result.isWin)
        return void(g_scene->openDialog<ChallengeVictoryPanel>({.starLv = result.starLv, .dropInfo = result.items}));
    std::function<void()> embattle;
    // The line-up dialog is offered if another try is possible and a better hero is on the bench.
    // Otherwise the function stays empty.
    if (getChallengeTimes() > 0 && hasBetterOnBench(getEmbattleHero()))
        embattle = [id = m_fought] { g_scene->openDialog<ChallengeEmbattleHeroPanel>({.stageId = id}); };
    g_scene->openDialog<ChallengeFailedPanel>({.embattle = std::move(embattle)});
}

// A refusal is passed on as false, so that the fight gets an answer in either case.
void ChallengeStageManager::onSkipBattleReply(const msg::msgs12604& reply) { m_fight.onSkipReply(!isRefused(reply)); }
