/*
 * Puts the troops of a battle player into a bare scene, so that their views can be seen without a
 * whole battle screen. While the scene is entered, it is both the player's field and its observer:
 * update() moves the player on, and its events add or remove views below the ground node. That
 * node keeps the views alive, while `views` finds them by troop id.
 */
#pragma once

#include <map>

#include "Battle/BattlePlayer.h"
#include "Battle/TroopsPlace.h"
#include "Battle/TroopsView.h"
#include "Scene.h"

// The least field that troops can be seen on.
class TroopsStage : public Scene, public BattleField, public BattlePlayerObserver {
public:
    explicit TroopsStage(BattlePlayer& player) : m_player(player) {}
    void onEnter() override {
        Scene::onEnter();
        ground = &add(std::make_shared<Node>());
        effects = &add(std::make_shared<Node>(), 1);
        m_player.setField(this);
        m_player.addObserver(*this);
        // Troops that the player already had before addObserver() are added by hand. Positions
        // count from 1 up to and including kWallSoilderIndex.
        for (const bool isEnemy : {false, true}) {
            for (int pos = 1; pos <= kWallSoilderIndex; ++pos) {
                if (const auto troops = m_player.getTroops(pos, isEnemy)) onAddTroops(*troops);
            }
        }
    }
    void onExit() override {
        // The player is only referenced and can live longer than this scene, so it mustn't keep
        // pointers to it.
        m_player.removeObserver(*this);
        m_player.setField(nullptr);
        Scene::onExit();
    }
    void update(float dt) override {
        Scene::update(dt);
        m_player.update(dt);
    }

    void after(float seconds, std::function<void()> listener) override {
        ground->setTimer(seconds, std::move(listener));
    }
    Node* getEffectLayer() override { return effects; }
    void shake(float x, float y, float seconds) override { ground->runAction(::shake(seconds, x, y)); }

    void onAddTroops(BattlePerformer& troops) override {
        if (troops.isMonster()) return;
        // Replaces an earlier view of the same id, which would otherwise stay on the ground
        // without an entry in `views`.
        onRemoveTroops(troops);
        const auto view = TroopsView::create(troops);
        const auto* slot = TroopsPlace::slotOf(troops);
        view->setPosition(TroopsPlace::getConfigPosition(troops));
        view->setScale(slot->scale);
        ground->addChild(view, slot->zorder);
        views[troops.getId()] = view.get();
    }
    void onRemoveTroops(BattlePerformer& troops) override {
        // For an unknown id, extract() returns an empty handle and nothing happens.
        if (const auto view = views.extract(troops.getId())) view.mapped()->removeFromParent();
    }

    Node *ground = nullptr, *effects = nullptr;
    std::map<int, TroopsView*> views;

private:
    BattlePlayer& m_player;
};
