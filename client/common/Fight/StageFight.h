#pragma once

#include <functional>
#include <memory>
#include <set>

#include "Battle/BattleLoadingScene.h"
#include "RewardItem.h"
#include "Scene.h"

// The fight that a feature has started, from the server's reply to the result that came with it. It shows the result
// when the replay ends, or when the server lets the player skip it.
//
//   StageFight m_fight{[](const StageFight::Result& result) { ... }, [] { Socket::instance().sendAndLock(...); }};
//   m_fight.start(reply, {.isWin = reply.win()}, PlayMode::kStage);
class StageFight final : public BattleObserver {
public:
    struct Result {
        bool isWin = false;
        int starLv = 0;
        RewardList items;
    };
    StageFight(std::function<void(const Result&)> show, std::function<void()> askSkip)
        : m_show(std::move(show)), m_askSkip(std::move(askSkip)) {}

    template <class Reply>
    void start(const Reply& reply, Result result, PlayMode mode, int bgId = 1, bool isImmediate = true) {
        start(BattleLoadingScene::argsOf(reply, mode, bgId, isImmediate), std::move(result));
    }
    void start(BattleLoadingScene::Args args, Result result) {
        m_result = std::move(result);
        m_battleIds = {args.report ? args.report->id() : 0};
        for (const PendingBattle& next : args.nextBattles) m_battleIds.insert(next.reportId);
        BattleDataManager::instance().addObserver(*this);
        switchScene<BattleLoadingScene>(std::move(args));
    }
    void onSkipReply(bool isAllowed) {
        if (!isAllowed) return BattleDataManager::instance().resumeBattle();
        if (!isOwn()) return;
        end();
        BattleDataManager::instance().clear();
    }

    // The player leaves a fight that has no result to show; where to, the feature knows.
    void quit() { BattleDataManager::instance().removeObserver(*this); }

    void onBattleVictory() override { end(); }
    void onBattleFailed() override { end(); }
    void onBattleSkip(BattleResult) override {
        if (isOwn()) m_askSkip();
    }

private:
    // A fight may end without a word, when a push takes the player elsewhere. The next one is then another feature's.
    bool isOwn() const { return m_battleIds.contains(BattleDataManager::instance().getBattleId()); }
    void end() {
        if (!isOwn()) return;
        BattleDataManager::instance().removeObserver(*this);
        m_show(m_result);
    }

    const std::function<void(const Result&)> m_show;
    const std::function<void()> m_askSkip;
    Result m_result;
    std::set<int64_t> m_battleIds;  // several, if the fight has several reports
};
