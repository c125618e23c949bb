#pragma once

#include <map>
#include <set>

#include "Base/SecondTick.h"
#include "BossHall/PrincipalBossManager.h"
#include "Dialog.h"

class RankPageListLayer;

// The boss hall (首领), with one tab for each kind of boss. At first it shows the boss whom the player challenged last,
// if there is one.
class PrincipalBossPanel : public Dialog, public PrincipalBossObserver {
public:
    explicit PrincipalBossPanel(Args = {}) { fileName = "MenuScene/NodeUI/KingBoss"; }
    void onGetSelfWholeBossInfo() override { refresh(); }
    void onGetWholeBossListInfo() override;
    void onBuyWholeBossInfo() override { refresh(); }
    void onGetBossRankInfo() override { refreshPage(); }
    void onBuyExBossFight() override { refreshPage(); }
    void onReceiveWholeBossBox() override { refreshPage(); }

protected:
    void initNode() override;

private:
    void choose(const BossKey& boss);
    void setChosen(const BossKey& boss);
    void chooseFirst();
    void refresh();
    void refreshPage();
    void refreshTimes();
    void everySecond();
    void showWholePage();
    void showExclusivePage();
    void fight();
    BossKey chosen() const { return {m_kind, m_chosen.at(m_kind)}; }

    BossKind m_kind = BossKind::kAllBoss;
    std::map<BossKind, int> m_chosen;
    std::set<BossKind> m_isChosen;  // kinds whose selected boss doesn't change when new data arrives
    RankPageListLayer* m_list = nullptr;
    SecondTick m_tick{[this] { everySecond(); }};
};
