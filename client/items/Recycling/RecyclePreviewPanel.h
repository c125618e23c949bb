#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"

// What comes back, before it is done; and, once it is done, as a reward.
class RecyclePreviewPanel : public Dialog, public DepotObserver, public EquipObserver, public HeroObserver {
public:
    struct Args {
        bool reborn = true;
        int heroId = 0;             // of the hero that is reborn
        std::vector<int64_t> uids;  // else the items
        int cost = 0;               // in diamonds
        std::function<void(int pay)> handler;
    };
    explicit RecyclePreviewPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/RebornGet"; }
    void updateEquipClearMaster(int64_t uid, int level, int exp) override;
    void onSellItemNew(const std::vector<int64_t>& uids) override;
    void onHeroReset(int heroId) override;

    // In diamonds; for a hero one card pays, while there are some. False when a card does.
    static bool showPrice(Node& price, bool isHero, int cost);

protected:
    void initNode() override;

private:
    using Returns = std::map<int, int64_t>;
    static Returns resolveReturns(const BaseItemModel& item);
    RewardList listOf(const std::vector<int64_t>& uids) const;
    void showReturns();
    void confirm();
    void finish(const std::vector<int64_t>& uids);

    Args m_args;
    int m_pay = 0;
    std::map<int64_t, Returns> m_returns;  // by uid, the hero's under 0
    bool m_isConfirmed = false;
};
