#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Bag/BagSlots.h"
#include "Hero/HeroManager.h"
#include "LordEquip/LordEquipManager.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"

// What a tab recycles. The first three can be reborn, all can be taken apart; heroes then by their fragments.
enum class RecycleTab {
    kHero = 1,
    kEquip,
    kFabao,
    kEquipSpall,
    kLordEquip,
    kInscription,
    kTactics
};

// What both kinds of tabs share.
class RecycleBaseNode : public NodeUI, public DepotObserver, public HeroObserver {
public:
    explicit RecycleBaseNode(RecycleTab tab) : m_tab(tab) {}
    void refresh();  // the slots are empty again

    void itemUpdate(const RewardList&) override;
    void onHeroReset(int) override { refresh(); }
    void onClearHeroResetTime() override { refreshInner(); }
    void onSellItemNew(const std::vector<int64_t>&) override { refresh(); }

protected:
    void initListener() override;
    virtual void refreshInner() {}
    // The tab's description and the way to where its things come from; `texts` begins the keys of both.
    void showTexts(const std::string& texts, std::function<void()> jump);

    virtual void refreshAction();  // it is grey as long as nothing lies in the slots
    bool isEmpty() const { return m_slots.getSlots(true).empty(); }
    void onAction(std::function<void()> handler);  // with empty slots the player is told what to do first

    RecycleTab m_tab;
    BagSlots m_slots;
};

// One hero, piece of equipment or treasure goes back to its beginnings.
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

// Up to four things are taken apart.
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
    // Precious tactics only after a question; false while it is open.
    bool putInChosen(const std::vector<int64_t>& uids, PropChoosePanel& chooser);
    std::string getAutoFillRefusal() const;  // by itself
    void putIn(const std::vector<int64_t>& uids);
    void resolve();
    std::function<void()> m_closeFun;
};
