/*
 * Keeps stars, challenge counts, taken boxes, hero visits and the shared line-up of both campaigns
 * in step with the server. Requests leave this data alone; it changes when a reply or the state
 * message arrives, and observers and events then tell the screens. A paired request picks its
 * message by the selected campaign, while the reply finds its campaign from the message type, so
 * it is stored correctly even if the player has switched campaigns meanwhile. A fight goes from
 * enterStage through onChallengeReply and the replay to showResult, and the screen to return to
 * travels with it in m_nextFrom and then m_from.
 */
#include "Campaign/GameStageManager.h"

#include <algorithm>

#include "Campaign/EmbattleHeroPanel.h"
#include "Campaign/StagePanel.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Hero/HeroManager.h"
#include "Home/MenuScene.h"
#include "LogError.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "proto/Copy.pb.h"

namespace {

// Looks at both campaigns, whichever is selected. Free visits count as well, through isCanReward
// of the normal campaign, which is why a visit event is in the list.
const RedDot campaignDot({
    .node = "sceneUI.panel_btns.stage",
    .events = {stage_star_changed, stage_box_changed, stage_visit_hero_changed},
    .check =
        [] {
            const GameStageManager& campaign = GameStageManager::instance();
            return campaign.isCanReward(GameStageManagerStageType::kCopyStage) ||
                   campaign.isCanReward(GameStageManagerStageType::kMliteStage);
        },
});

// Returns the campaign to which a message belongs. The elite campaign has its own messages.
template <class M>
GameStageManagerStageType typeOf() {
    // For example, msgs10706 gives the normal campaign and msgs10710 the elite one. Use this only
    // for messages that exist once per campaign; 10702 falls below the limit too, though its
    // line-up belongs to both.
    constexpr int kFirstOfElite = 10708;
    return commandOf<M>() >= kFirstOfElite ? GameStageManagerStageType::kMliteStage
                                           : GameStageManagerStageType::kCopyStage;
}

}  // namespace

// The first callback runs when the fight has a result to show. The second asks the server whether
// the replay may be skipped; the answer arrives in onSkipBattleReply.
GameStageManager::GameStageManager()
    : m_fight([this](const StageFight::Result& result) { showResult(result); },
              [] { Socket::instance().sendAndLock(msg::msgc10704()); }) {
    // Lets HeroManager ask about the line-up, which is stored here. The lambda keeps `this`, so
    // this manager must exist for as long as the question can be asked.
    HeroManager::instance().answers().isInEmbattle = [this](int heroId) { return isInEmbattle(heroId); };
    listen(day_passed, &GameStageManager::onGetStateInfoRequest);  // the number of challenges per stage begins anew
    listen(&GameStageManager::onGetStateInfoNotify);
    listenReply(&GameStageManager::onChallengeReply<msg::msgs10701>);
    listenReply(&GameStageManager::onChallengeReply<msg::msgs10708>);
    listenReply(&GameStageManager::onEmbattleHerosReply);
    listenReply(&GameStageManager::onStarRewardReply<msg::msgs10703>);
    listenReply(&GameStageManager::onStarRewardReply<msg::msgs10709>);
    // This handler and the next one use plain listen and check isRefused themselves, because they
    // have to act on a refusal too.
    listen(&GameStageManager::onSkipBattleReply);
    listen(&GameStageManager::onVisitHeroReply);
    listenReply(&GameStageManager::onStageSweepReply<msg::msgs10706>);
    listenReply(&GameStageManager::onStageSweepReply<msg::msgs10710>);
    listenReply(&GameStageManager::onStageResetReply<msg::msgs10707>);
    listenReply(&GameStageManager::onStageResetReply<msg::msgs10711>);
}

// Null if the selected campaign has no next stage. StagePanel then shows chapter 1.
GameChapter* GameStageManager::getNextBattleChapter() const {
    const GameStage* next = getNextCanBattleStage();
    return next ? getChapter(next->getChapterId(), m_stageType) : nullptr;
}

GameChapter* GameStageManager::getBoxChapter(Type type) const {
    for (const auto& [id, chapter] : set(type).getChapters()) {
        if (chapter->isCanReward()) return chapter.get();
    }
    return nullptr;
}

bool GameStageManager::isCanReward(Type type) const {
    return getBoxChapter(type) || (type == Type::kCopyStage && isCanFreeVisitHero());
}

bool GameStageManager::isCanFreeVisitHero() const {
    return std::ranges::any_of(m_normal.getChapters(), [](const auto& entry) { return entry.second->canVisitFree(); });
}

// The line-up holds uids, so the id is first translated through HeroManager. A hero whom the
// player doesn't have counts as not in the line-up.
bool GameStageManager::isInEmbattle(int heroId) const {
    const Hero* hero = HeroManager::instance().isGotHero(heroId) ? HeroManager::instance().getHero(heroId) : nullptr;
    return hero && std::ranges::find(m_cards, hero->getUid()) != m_cards.end();
}

// --- the state

void GameStageManager::onGetStateInfoRequest() { Socket::instance().send(msg::msgc10700()); }

// Writes the records into the existing chapters and stages. Unknown ids are logged and skipped, so
// one bad record doesn't stop the rest. Chapters that the message doesn't mention keep their
// values, whereas the line-up is replaced as a whole.
void GameStageManager::onGetStateInfoNotify(const msg::msgs10700& state) {
    const auto read = [this](const auto& chapters, Type type) {
        for (const msg::msgchapter& record : chapters) {
            GameChapter* chapter = getChapter(record.chapter_id(), type);
            if (!chapter) {
                logError("unknown chapter", record.chapter_id());
                continue;
            }
            for (const int level : record.reward_list()) chapter->setStarRewardReceived(level);
            for (const msg::msgcopy& copy : record.copy_list()) {
                GameStage* stage = getStage(copy.copy_id(), type);
                if (!stage) {
                    logError("unknown stage", copy.copy_id());
                    continue;
                }
                stage->setStarLv(copy.star());
                stage->setChallengeTimes(copy.challenge_time());
                stage->setResetTimes(copy.reset_time());
            }
        }
    };
    read(state.chapter_list(), Type::kCopyStage);
    read(state.elite_chapter_list(), Type::kMliteStage);
    m_cards = state.card_list();
    for (const msg::msgscardvist& visits : state.cardvisit_list()) {
        // Here copy_id is the id of a chapter, unlike in copy_list above, where it is the id of a
        // stage. The chapter is looked up in the normal campaign, the default of getChapter.
        GameChapter* chapter = getChapter(visits.copy_id());
        if (!chapter) {
            logError("visits to an unknown chapter", visits.copy_id());
            continue;
        }
        // Reads one index per visit, but tries at least one: with times 2 and three indexes the
        // first two count, and with times 0 the first one still does. The size check comes first,
        // so a shorter or empty list is not overrun.
        for (int i = 0; i < visits.visit_index_list_size() && i < std::max(visits.times(), 1); ++i)
            chapter->setVisitHeroState(visits.visit_index_list(i));
    }
    // Comes last, so that listeners find the campaigns, the line-up and the visits complete.
    EventDispatcher::instance().dispatcher(stage_star_changed);
}

// --- the line-up

void GameStageManager::onEmbattleHerosRequest(const LineUp& lineUp) {
    Socket::instance().sendAndLock<msg::msgc10702>(
        [&](auto& request) { *request.mutable_card_list() = cardsOf(lineUp); });
}

// Edits a copy and sends it whole. The hero stays in m_cards until the reply arrives.
void GameStageManager::unEmbattleHero(int heroId) {
    LineUp lineUp = getEmbattleHero();
    std::erase_if(lineUp, [heroId](const auto& place) { return place.second == heroId; });
    onEmbattleHerosRequest(lineUp);
}

// Takes over the list from the server and not the one that was requested, so m_cards is always
// what the server has confirmed.
void GameStageManager::onEmbattleHerosReply(const msg::msgs10702& reply) {
    m_cards = reply.card_list();
    notifyObservers(&GameStageObserver::onEmbattleHeros);
}

// --- star boxes, sweeps and resets

template <class Normal, class Elite, class Fill>
void GameStageManager::request(Fill fill) {
    // `fill` is a generic lambda that is compiled for both messages, so the fields it sets must
    // exist in each. The campaign is read at the moment of the call; a screen has to call
    // setStageType before it sends a request.
    if (m_stageType == Type::kMliteStage)
        Socket::instance().sendAndLock<Elite>(fill);
    else
        Socket::instance().sendAndLock<Normal>(fill);
}

// Marks the box as taken before it tells anyone, because StagePanel redraws its chests from that
// mark.
template <class M>
void GameStageManager::onStarRewardReply(const M& reply) {
    if (GameChapter* chapter = getChapter(reply.chapter_id(), typeOf<M>()))
        chapter->setStarRewardReceived(reply.index());
    g_scene->showReward(rewardsOf(reply.item_list()));
    notifyObservers(&GameStageObserver::onStarRewardChanged, reply.chapter_id(), reply.index());
    EventDispatcher::instance().dispatcher(stage_box_changed);
}

template <class M>
void GameStageManager::onStageSweepReply(const M& reply) {
    if (GameStage* stage = getStage(reply.stage_id(), typeOf<M>())) stage->setChallengeTimes(reply.challenge_time());
    std::vector<StageSweep> sweeps;
    for (const auto& sweep : reply.award_all_list()) sweeps.push_back({sweep.times(), rewardsOf(sweep.award_list())});
    // Puts the fights in order of their number, whatever order the message had. Fights with equal
    // numbers keep their order.
    std::ranges::stable_sort(sweeps, {}, &StageSweep::times);
    notifyObservers(&GameStageObserver::onStageSweep, sweeps);
}

// Both counters are taken from the reply and not calculated here. Observers are told even if the
// stage is unknown.
template <class M>
void GameStageManager::onStageResetReply(const M& reply) {
    if (GameStage* stage = getStage(reply.stage_id(), typeOf<M>())) {
        stage->setChallengeTimes(reply.challenge_time());
        stage->setResetTimes(reply.reset_time());
    }
    notifyObservers(&GameStageObserver::onStageReset);
}

void GameStageManager::onReceiveStarRewardRequest(int chapterId, int level) {
    request<msg::msgc10703, msg::msgc10709>([=](auto& request) {
        request.set_chapter_id(chapterId);
        request.set_index(level);
    });
}

void GameStageManager::onStageSweepRequest(int stageId) {
    request<msg::msgc10706, msg::msgc10710>([=](auto& request) { request.set_stage_id(stageId); });
}

void GameStageManager::onStageResetRequest(int stageId) {
    request<msg::msgc10707, msg::msgc10711>([=](auto& request) { request.set_stage_id(stageId); });
}

// --- visits

// Doesn't block touches. StageVisitHeroPanel ignores taps on its button until the visit has ended.
void GameStageManager::onVisitHeroRequest(int chapterId) {
    // Visits exist only in the normal campaign. The request is dropped silently unless every stage
    // of the chapter has been passed.
    const GameChapter* chapter = getChapter(chapterId);
    if (!chapter || !chapter->isPassAllStages()) return;
    msg::msgc10705 request;
    request.set_copy_id(chapterId);
    Socket::instance().send(request);
}

void GameStageManager::onVisitHeroReply(const msg::msgs10705& reply) {
    // The panel waits for the end of the visit, so a refusal must be reported as well or it would
    // go on ignoring taps.
    if (isRefused(reply)) return notifyObservers(&GameStageObserver::onVisitRefused);
    if (GameChapter* chapter = getChapter(reply.copy_id())) chapter->setVisitHeroState(reply.card_index());
    notifyObservers(&GameStageObserver::onVisitHero,
                    StageVisit{reply.copy_id(), reply.card_id(), reply.card_index(), reply.time()});
    EventDispatcher::instance().dispatcher(stage_visit_hero_changed);
}

// --- fights

void GameStageManager::enterStage(int stageId, StageFrom from) {
    if (getEmbattleHero().empty()) {
        g_scene->showTipByKey("add_embattle_hero");
        return;
    }
    // Remembers the chapter here too, since a fight can start from a screen other than the map,
    // and the map should open at this chapter afterwards.
    if (const GameStage* stage = getStage(stageId, m_stageType)) setLastChapter(stage->getChapterId());
    // Kept apart from m_from, which may still belong to the previous fight until the reply to this
    // request arrives.
    m_nextFrom = std::move(from);
    request<msg::msgc10701, msg::msgc10708>([=](auto& request) { request.set_copy_id(stageId); });
}

// The reply already contains the outcome. Win, stars and items are handed to m_fight together with
// the replay and come back in showResult. For an unknown stage, the land of chapter 1 and
// background 1 are used, so the fight can still be shown.
template <class M>
void GameStageManager::onChallengeReply(const M& reply) {
    m_from = std::exchange(m_nextFrom, {});
    const GameStage* stage = getStage(reply.copy().copy_id(), typeOf<M>());
    m_fought = reply.copy().copy_id();
    m_fight.in(landOf(stage ? stage->getChapterId() : 1))
        .start(reply, {reply.win(), reply.star(), rewardsOf(reply.item())}, PlayMode::kStage,
               stage ? stage->getBgId() : 1, false);
    EventDispatcher::instance().dispatcher(stage_star_changed);
}

// When the player closes the result, he returns to the screen in `m_from` or, by default, to the map of the campaign.
void GameStageManager::showResult(const StageFight::Result& result) {
    // Moves the origin out of m_from into the lambda, which runs only when the result is closed.
    // Without recoverUI, the map is queued before the scene changes; with it, MenuScene gets the
    // function as its initHandler.
    const auto leave = [from = std::exchange(m_from, {})] {
        if (!from.recoverUI) Scene::addDelayDialog<StagePanel>({.lastchapter = true});
        switchScene<MenuScene>({.initHandler = from.recoverUI});
    };
    if (result.isWin)
        g_scene->openDialog<StageVictoryPanel>({.starLv = result.starLv, .dropInfo = result.items, .leave = leave});
    else
        g_scene->openDialog<StageFailedPanel>({.embattle = getLineUpDoor(), .leave = leave});
}

// Returns a function that opens the line-up for the lost stage. Returns null if the player can't improve the line-up,
// or has no challenges left for this stage.
std::function<void()> GameStageManager::getLineUpDoor() const {
    const GameStage* stage = getStage(m_fought, m_stageType);
    if (!stage || stage->getLeftChallengeTimes() <= 0 || !hasBetterOnBench(getEmbattleHero())) return nullptr;
    // Copies the id, because m_fought changes with the next fight while this function may still be
    // held by the panel.
    return [id = m_fought] {
        g_scene->openDialog<StagePanel>({.lastchapter = true}).openDialog<EmbattleHeroPanel>({.stageId = id});
    };
}

void GameStageManager::onSkipBattleReply(const msg::msgs10704& reply) { m_fight.onSkipReply(!isRefused(reply)); }
