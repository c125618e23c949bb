#pragma once

#include <functional>
#include <string>
#include <utility>

#include "Battle/BattleLoadingScene.h"
#include "RewardItem.h"
#include "Scene.h"

// Shows the replay of a fight for a feature. At the end, it calls the feature's function `show`, which shows the
// result. Only one fight can run at a time. When a fight starts, the previous one ends without a result, even if it
// belongs to another feature.
//
//   StageFight m_fight{[](const StageFight::Result& result) { ... }};
//   m_fight.in("night").start(reply, {.isWin = reply.win()}, PlayMode::kStage);
//
// The land is that of the battlefield's drawing, see `battle.svg` in data/art/README.md. A feature without a land of
// its own leaves `in` out.
//
// By default, the result appears immediately when the player skips the fight. If the server has to allow this, the
// feature passes `askSkip`, which sends the request, and calls onSkipReply() when the reply arrives.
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

    StageFight& in(std::string land) {
        m_land = std::move(land);
        return *this;
    }
    template <class Reply>
    void start(const Reply& reply, Result result, PlayMode mode, int bgId = 1, bool isImmediate = true) {
        start(BattleLoadingScene::argsOf(reply, mode, bgId, isImmediate), std::move(result));
    }
    void start(BattleLoadingScene::Args args, Result result) {
        if (s_last) s_last->quit();
        // Ends the previous fight, whose scene exists until the end of the frame.
        BattleDataManager::instance().clear();
        BattleDataManager::instance().addObserver(*this);
        s_last = this;
        m_result = std::move(result);
        if (!m_land.empty()) args.land = std::exchange(m_land, {});
        switchScene<BattleLoadingScene>(std::move(args));
    }
    void onSkipReply(bool isAllowed) {
        if (!isAllowed) return BattleDataManager::instance().resumeBattle();
        // The player may have left the fight before the reply arrived.
        if (s_last != this || !BattleDataManager::instance().isInBattle()) return;
        end();
        BattleDataManager::instance().clear();
    }

    // Stops following the fight, so that no result is shown. The feature must change the scene itself.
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
    std::string m_land;  // of the next fight
};
