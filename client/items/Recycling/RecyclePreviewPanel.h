#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Equip/EquipManager.h"
#include "Hero/HeroManager.h"

// Shows what the player gets back for a rebirth or for decomposed items, and asks for confirmation. After the server's
// reply, the items that he has got are shown as a reward.
class RecyclePreviewPanel : public Dialog, public DepotObserver, public EquipObserver, public HeroObserver {
public:
    struct Args {
        bool reborn = true;
        int heroId = 0;             // the hero to reset; 0 for items
        std::vector<int64_t> uids;  // the items, if heroId is 0
        int cost = 0;               // in diamonds
        std::function<void(int pay)> handler;
    };
    explicit RecyclePreviewPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/RebornGet"; }
    void updateEquipClearMaster(int64_t uid, int level, int exp) override;
    void onSellItemNew(const std::vector<int64_t>& uids) override;
    void onHeroReset(int heroId) override;

    // Shows the price in diamonds. For a hero, it shows a reset card (武将重置卡) instead and returns false if the
    // player has one. Without a price, the node is hidden.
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
    std::map<int64_t, Returns> m_returns;  // what each item returns, by uid; for a hero the key is 0
    bool m_isConfirmed = false;
};
