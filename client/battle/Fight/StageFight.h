#pragma once

#include <functional>
#include <utility>

#include "Battle/BattleLoadingScene.h"
#include "RewardItem.h"
#include "Scene.h"

// The fight that a feature shows, from the server's reply to the result that came with it. Every fight begins here, and
// the one that began last is the one that ends: starting it lets go of the one before, of whichever feature.
//
//   StageFight m_fight{[](const StageFight::Result& result) { ... }};
//   m_fight.start(reply, {.isWin = reply.win()}, PlayMode::kStage);
//
// A fight whose end is known is skipped at once. Where the server has a word in it, the feature gives `askSkip`, which
// asks it, and hands its answer to onSkipReply().
class StageFight final : public BattleObserver {
public:
    struct Result {
        bool isWin = false;
        int starLv = 0;
        RewardList items;
    };
    explicit StageFight(std::function<void(const Result&)> show, std::function<void()> askSkip = nullptr)
        : m_show(std::move(show)), m_askSkip(std::move(askSkip)) {}
    ~StageFight() { quit(); }
    StageFight(const StageFight&) = delete;
    StageFight& operator=(const StageFight&) = delete;

    template <class Reply>
    void start(const Reply& reply, Result result, PlayMode mode, int bgId = 1, bool isImmediate = true) {
        start(BattleLoadingScene::argsOf(reply, mode, bgId, isImmediate), std::move(result));
    }
    void start(BattleLoadingScene::Args args, Result result) {
        if (s_last) s_last->quit();
        BattleDataManager::instance().clear();  // it is no longer watched, though its scene stays for a frame
        BattleDataManager::instance().addObserver(*this);
        s_last = this;
        m_result = std::move(result);
        switchScene<BattleLoadingScene>(std::move(args));
    }
    void onSkipReply(bool isAllowed) {
        if (!isAllowed) return BattleDataManager::instance().resumeBattle();
        // The answer may come when the player is elsewhere already.
        if (s_last != this || !BattleDataManager::instance().isInBattle()) return;
        end();
        BattleDataManager::instance().clear();
    }

    // The player leaves a fight that has no result to show; where to, the feature knows.
    void quit() {
        if (s_last != this) return;
        s_last = nullptr;
        if (auto* battle = BattleDataManager::existing()) battle->removeObserver(*this);
    }

    void onBattleVictory() override { end(); }
    void onBattleFailed() override { end(); }
    void onBattleSkip(BattleResult) override { m_askSkip ? m_askSkip() : onSkipReply(true); }

private:
    void end() {
        quit();
        m_show(m_result);
    }

    inline static StageFight* s_last = nullptr;
    const std::function<void(const Result&)> m_show;
    const std::function<void()> m_askSkip;
    Result m_result;
};
