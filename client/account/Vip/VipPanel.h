#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Dialog.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "TabGroup.h"
#include "Vip/VipManager.h"

// A membership card in VipPanel: its privileges, its next reward, and its remaining time or its price.
class VipCardView : public NodeView, public VipObserver {
public:
    explicit VipCardView(int level) : m_level(level) { fileName = "MenuScene/NodeUI/VipCard"; }
    void onEnter() override;

    void onGetVipInfo() override { refresh(); }
    void updateVipTime(int64_t) override { refreshTime(); }

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    void refreshTime();

    const int m_level;
};

// The membership dialog (会员) with the three cards.
class VipPanel : public Dialog {
public:
    VipPanel() { fileName = "MenuScene/NodeUI/Vip"; }

protected:
    void initNode() override;
};

// A gift in VipMainPanel (会员见面礼, 会员至尊礼). Each player can take it once.
class VipGiftView : public NodeView, public PlayerObserver {
public:
    explicit VipGiftView(int id) : m_id(id) { fileName = "MenuScene/NodeUI/VipGift"; }
    void onEnter() override;

    void onGetVipReward(int giftId) override;

protected:
    void initNode() override;
    void refreshNode() override { refresh(); }

private:
    void refresh();
    const int m_id;
};

// The membership dialog with two tabs: the cards and the gifts.
class VipMainPanel : public VipPanel {
public:
    VipMainPanel() { fileName = "MenuScene/NodeUI/VipMain"; }

protected:
    void initNode() override;

private:
    TabGroup<int> m_tabs;
};
