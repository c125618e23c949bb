#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Dialog.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "TabGroup.h"
#include "Vip/VipManager.h"

// A membership card: what it grants, what it pays next, how long it still runs or what it costs.
class VipCardView : public NodeView, public VipObserver {
public:
    explicit VipCardView(int level) : m_level(level) { fileName = "MenuScene/NodeUI/VipCard"; }
    void onEnter() override;

    void onGetVipInfo() override { refresh(); }
    void updateVipTime(int64_t) override { refreshTime(); }

protected:
    void initData() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    void refreshTime();

    const int m_level;
};

// The three cards.
class VipPanel : public Dialog {
public:
    VipPanel() { fileName = "MenuScene/NodeUI/Vip"; }

protected:
    void initNode() override;
};

// A gift for members, taken once.
class VipGiftView : public NodeView, public PlayerObserver {
public:
    explicit VipGiftView(int id) : m_id(id) { fileName = "MenuScene/NodeUI/VipGift"; }
    void onEnter() override;

    void onGetVipReward(int giftId) override;

protected:
    void initData() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    const int m_id;
};

// The cards and the gifts.
class VipMainPanel : public VipPanel {
public:
    VipMainPanel() { fileName = "MenuScene/NodeUI/VipMain"; }

protected:
    void initNode() override;

private:
    TabGroup<int> m_tabs;
};
