#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Bag/BagSlots.h"
#include "Hero/HeroManager.h"
#include "LordEquip/LordEquipManager.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"

// What a tab recycles. Heroes, equipment and treasures can be reborn (重生). All except heroes can be decomposed
// (分解); the tab of the heroes decomposes their fragments.
enum class RecycleTab {
    kHero = 1,
    kEquip,
    kFabao,
    kEquipSpall,
    kLordEquip,
    kInscription,
    kTactics
};

// Base class of the recycling tabs.
class RecycleBaseNode : public NodeUI, public DepotObserver, public HeroObserver {
public:
    explicit RecycleBaseNode(RecycleTab tab) : m_tab(tab) {}
    void refresh();  // empties the slots

    void itemUpdate(const RewardList&) override;
    void onHeroReset(int) override { refresh(); }
    void onClearHeroResetTime() override { refreshInner(); }
    void onSellItemNew(const std::vector<int64_t>&) override { refresh(); }

protected:
    void initListener() override;
    virtual void refreshInner() {}
    // Shows the tab's description and the link to a place where the player gets such items. `texts` is the beginning of
    // both text keys.
    void showTexts(const std::string& texts, std::function<void()> jump);

    virtual void refreshAction();  // the button is grey while all slots are empty
    bool isEmpty() const { return m_slots.getSlots(true).empty(); }
    // Sets the handler of the button; while all slots are empty, a tap shows a tip instead.
    void onAction(std::function<void()> handler);

    RecycleTab m_tab;
    BagSlots m_slots;
};

// The tab for rebirth (重生): resets one hero, piece of equipment or treasure and returns what was spent on the
// upgrades.
class RecycleOneNode : public RecycleBaseNode {
public:
    explicit RecycleOneNode(RecycleTab tab) : RecycleBaseNode(tab) { fileName = "MenuScene/NodeUI/RebornOne"; }

protected:
    void initNode() override;
    void refreshInner() override;

private:
    void choose();
    void reborn();
    RecycleTargetType target() const { return static_cast<RecycleTargetType>(m_tab); }
};

// The tab for decomposing (分解): turns up to four items into resources.
class RecycleMultiNode : public RecycleBaseNode, public LordEquipObserver {
public:
    RecycleMultiNode(RecycleTab tab, std::function<void()> closeFun)
        : RecycleBaseNode(tab), m_closeFun(std::move(closeFun)) {
        fileName = "MenuScene/NodeUI/RebornMultiple";
    }
    void onGetInfor() override { m_slots.follow(); }

protected:
    void initNode() override;
    void initListener() override;
    void refreshAction() override;

private:
    void jump();
    bool canTake(const BaseItemModel& item) const;
    bool isStack() const { return m_tab == RecycleTab::kHero || m_tab == RecycleTab::kEquipSpall; }
    bool isOfLord() const { return m_tab == RecycleTab::kLordEquip || m_tab == RecycleTab::kInscription; }
    void choose();
    // Puts the chosen items into the slots. If valuable tactics items are among them, it asks for confirmation first
    // and returns false, so that the chooser stays open.
    bool putInChosen(const std::vector<int64_t>& uids, PropChoosePanel& chooser);
    std::string getAutoFillRefusal() const;  // why the button "auto" can't fill a slot; empty if it can
    void putIn(const std::vector<int64_t>& uids);
    void resolve();
    std::function<void()> m_closeFun;
};
