/*
 * Keeps the daily copies in step with the server and turns the player's actions into requests. The
 * constructor builds difficulties and chapters from the config rows and registers the handlers for
 * the replies. Progress and counts go through take(), after which the observers are told. A
 * challenge comes in two steps: its reply fills m_challenge, then the war report with the matching
 * id starts the fight, whose callback opens the result dialog from the same m_challenge.
 */
#include "DailyCopies/SingleManager.h"

#include <nlohmann/json.hpp>

#include "Campaign/DailyChallenges.h"
#include "DailyCopies/SingleStageEndPanel.h"
#include "Net/Socket.h"
#include "Player/PlayerFile.h"
#include "proto/SingleDailyCopy.pb.h"

static constexpr PlayerFile kTeams{"SingleManager"};  // the line-ups on this device, by difficulty

SingleManager::SingleManager() : m_fight([this](const auto&) { showResult(); }) {
    for (const auto& row : StageDifficultyConfig::rows()) {
        // The previous difficulty is looked up by id - 1 among the stages built so far, so the row
        // for 51 has to come before the row for 52. Otherwise the pointer is null and the stage
        // counts as having no previous one.
        auto& stage = m_stages[row.id] = std::make_unique<GameSingleStage>(row, getStage(row.id - 1));
        GameSingleChapter& chapter = m_chapters[row.type];
        chapter.id = row.type;
        // The chapter only points to the stage, which m_stages owns. The order of the rows becomes
        // the order of difficulty that getMinSelectStage() relies on.
        chapter.stages.push_back(stage.get());
    }
    listen<msg::msgs12900>([this](const auto& reply) {
        for (const auto& copy : reply.daily_copy_list()) take(copy);
        notifyObservers(&SingleObserver::onStateInfo);
    });
    listenReply(&SingleManager::onChallengeReply);
    listen(&SingleManager::onWarReport);
    listenReply<msg::msgs12905>([this](const auto& reply) {
        take(reply.daily_copy());
        notifyObservers(&SingleObserver::onStateInfo);
    });
}

// Copies and difficulties without a config row are skipped. The counts are overwritten, while
// setProgress() can only raise the best result.
void SingleManager::take(const msg::msgdailycopy& copy) {
    GameSingleChapter* chapter = getChapter(copy.copy_type());
    if (!chapter) return;
    chapter->challengeTimes = copy.left_times();
    chapter->resetTimes = copy.reset_times();
    for (const auto& record : copy.difficulty_list()) {
        if (GameSingleStage* stage = getStage(record.id())) stage->setProgress(record.score());
    }
}

void SingleManager::onGetStateInfoRequest() {
    // The map runs by ascending id, so the previous difficulty already has its line-ups when the
    // next one borrows them. If only 51 has saved line-ups, 52 takes them from 51 and then 53 from
    // 52. A saved map whose line-ups are all empty still counts as saved.
    for (const auto& [id, stage] : m_stages) {
        GameSingleStage::Teams teams = kTeams.get(std::to_string(id), GameSingleStage::Teams());
        for (auto& [number, lineUp] : teams) lineUp = withoutUnavailable(std::move(lineUp));
        // A difficulty for which this device has no saved line-ups gets those of the previous difficulty.
        if (const GameSingleStage* before = getStage(id - 1); before && teams.empty()) teams = before->getAllTeam();
        stage->setAllTeam(std::move(teams));
    }
    Socket::instance().send(msg::msgc12900());
}

// ---------------------------------------------------------------- line-ups

void SingleManager::setTeam(int stageId, int number, const LineUp& lineUp) {
    GameSingleStage* stage = getStage(stageId);
    if (!stage) return;
    stage->setTeam(number, lineUp);
    // Saves what the stage now holds, so a number that the stage has rejected doesn't reach the
    // device.
    kTeams.set(std::to_string(stageId), stage->getAllTeam());
    notifyObservers(&SingleObserver::onHeroChange);
    onEmbattleHerosRequest(stageId);
}

void SingleManager::onEmbattleHerosRequest(int stageId) {
    const GameSingleStage* stage = getStage(stageId);
    if (!stage || !stage->hasHeroes()) return;
    // An empty line-up goes out as an empty list, so the request has three lists whatever the
    // number of line-ups in use.
    const auto cards = [&](int number) {
        const LineUp& team = stage->getTeam(number);
        return team.empty() ? HeroCardList() : cardsOf(team);
    };
    Socket::instance().sendAndLock<msg::msgc12901>([&](auto& request) {
        request.set_id(stageId);
        *request.mutable_card_list1() = cards(1);
        *request.mutable_card_list2() = cards(2);
        *request.mutable_card_list3() = cards(3);
    });
}

// ---------------------------------------------------------------- challenges

void SingleManager::askMoreChallenges(int chapterId) {
    const GameSingleChapter* chapter = getChapter(chapterId);
    if (!chapter) return;
    // A function instead of a value, so that the counts are read when they are needed. The pointer
    // stays valid, as nodes of a std::map don't move.
    const auto left = [chapter] { return ChallengesLeft{chapter->challengeTimes, chapter->resetTimes}; };
    ::askMoreChallenges(chapterId, left, [chapterId] {
        Socket::instance().sendAndLock<msg::msgc12905>([=](auto& request) { request.set_copy_type(chapterId); });
    });
}

void SingleManager::onChallengeStageRequest(int stageId) {
    Socket::instance().sendAndLock<msg::msgc12902>([=](auto& request) { request.set_id(stageId); });
}

void SingleManager::onChallengeReply(const msg::msgs12902& reply) {
    // Replaces the whole struct, which also drops the shares and the report id of the challenge
    // before. Without a report in the reply, the id stays 0 and onWarReport() shows nothing.
    m_challenge = {.stageId = reply.daily_copy().id(), .rewards = rewardsOf(reply.reward_list())};
    if (!reply.report_id_list().empty()) m_challenge.reportId = reply.report_id_list(0);
    for (const auto& team : reply.damage_list()) m_challenge.hurts[team.index()] = team.damage();
    if (GameSingleStage* stage = getStage(m_challenge.stageId)) {
        // addChallenge() instead of setProgress(), because the result dialog also needs the last
        // result and the gain, which it reads from the stage.
        stage->addChallenge(reply.daily_copy().score());
        getChapter(stage->getConfig().type)->challengeTimes = reply.challenge_times();
    }
    notifyObservers(&SingleObserver::onStateInfo);
}

// The server sends a report for each line-up that has fought. Only the first one is shown.
void SingleManager::onWarReport(const msg::msgs12903& push) {
    // Once the awaited report has come, its id is set to 0, so the same report can't start a
    // second fight.
    if (m_challenge.reportId == 0 || push.report().id() != m_challenge.reportId) return;
    m_challenge.reportId = 0;
    const GameSingleStage* stage = getStage(m_challenge.stageId);
    m_fight.start(push, {}, PlayMode::kWarSingle, stage ? stage->getConfig().bg_id : 1);
}

void SingleManager::showResult() {
    g_scene->openDialog<SingleStageEndPanel>(
        {.stageId = m_challenge.stageId, .hurts = m_challenge.hurts, .rewards = m_challenge.rewards});
}
