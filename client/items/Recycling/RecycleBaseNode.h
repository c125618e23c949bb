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
    // Shows the tab's description and the button `jump`, which opens a related screen, for example the shop where the
    // player spends what he gets. `texts` is the beginning of both text keys. If there is no text for the button, the
    // button is hidden.
    void showTexts(const std::string& texts, std::function<void()> jump);

    virtual void refreshAction();  // updates the button `action`
    // Returns the reason why the button `action` is grey, for example because all slots are empty, or "".
    virtual std::string getRefusal() const;
    virtual void act() = 0;  // called by the button `action`
    bool isEmpty() const { return m_slots.getSlots(true).empty(); }

    RecycleTab m_tab;
    BagSlots m_slots;
};

// The tab for rebirth (重生): resets one hero, piece of equipment or treasure and returns items that were spent on the
// upgrades.
class RecycleOneNode : public RecycleBaseNode {
public:
    explicit RecycleOneNode(RecycleTab tab) : RecycleBaseNode(tab) { fileName = "MenuScene/NodeUI/RebornOne"; }
    void onValuesChanged(int) override { refreshAction(); }

protected:
    void initNode() override;
    void refreshInner() override;
    std::string getRefusal() const override;
    void act() override;

private:
    void choose();
    RecycleTargetType target() const { return static_cast<RecycleTargetType>(m_tab); }
};

// The tab for decomposing (分解): turns the items in up to four slots into resources.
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
    void act() override;

private:
    void jump();
    bool canTake(const BaseItemModel& item) const;
    bool isStack() const { return m_tab == RecycleTab::kHero || m_tab == RecycleTab::kEquipSpall; }
    bool isOfLord() const { return m_tab == RecycleTab::kLordEquip || m_tab == RecycleTab::kInscription; }
    void choose();
    // Puts the chosen items into the slots and returns true. If valuable tactics items are among them, the function
    // returns false. The handler of a CostConfirmPanel then puts the items into the slots and closes the chooser.
    bool putInChosen(const std::vector<int64_t>& uids, PropChoosePanel& chooser);
    std::string getAutoFillRefusal() const;  // why the button "auto" can't fill a slot; empty if it can
    void putIn(const std::vector<int64_t>& uids);
    std::function<void()> m_closeFun;
};
