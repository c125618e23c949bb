/*
 * Declares the bag's page of war boxes and the view of a single slot. The page listens to matches,
 * the player and VIP status, and leads each of the events handled here to the same refresh(), so
 * no handler has to know which slot an event concerns. A slot view reports through the callback it
 * was given and so doesn't depend on the page's class.
 */
#pragma once

#include <array>

#include "Match/MatchManager.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Vip/VipManager.h"

// One of the bag's slots for war boxes. The last one is open to members.
class DepotBoxView : public NodeView {
public:
    DepotBoxView(int slot, std::function<void(int)> choose) : m_slot(slot), m_choose(std::move(choose)) {
        fileName = "MenuScene/NodeUI/DepotPropBoxItem";
    }
    void refresh(bool isChosen);

protected:
    void initData() override;

private:
    // Const, so a view stays bound to one slot for its whole life.
    const int m_slot;
    std::function<void(int)> m_choose;
};

// The bag's page of war boxes.
class DepotBoxesTabNode : public NodeUI, public MatchObserver, public PlayerObserver, public VipObserver {
public:
    DepotBoxesTabNode() { fileName = "MenuScene/NodeUI/DepotPropBox"; }
    void onEnter() override;

    void getBoxInfo() override { refresh(); }
    void onOpenBox(const MatchBox&) override { refresh(); }
    void onUnlockBox(const MatchBox&) override { refresh(); }
    void onFinishBoxCD(const MatchBox&) override { refresh(); }
    void updateTime() override { refresh(); }
    void onPlayerLevelChanged(int) override { refresh(); }
    void onVipActivated(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void open();

    // The pointers start as null and don't own the views.
    std::array<DepotBoxView*, 4> m_slots{};
    int m_chosen = 1;
};
