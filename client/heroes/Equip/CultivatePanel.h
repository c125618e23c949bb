#pragma once

#include <vector>

#include "Dialog.h"
#include "Equip/WearerView.h"
#include "Hero/HeroManager.h"

class CultivateTab;
class RankPageListLayer;

// Base class of the dialogs that improve equipment (装备) and treasures (法宝). On the left, the player chooses an item
// from a hero or from the bag. The tabs on the right improve it.
class CultivatePanel : public Dialog, public HeroObserver {
public:
    enum class List {
        hero = 1,
        backpack = 2
    };
    int64_t getChosenUid() const { return m_choice.uid; }  // 0 if no item is chosen
    void onEquipChanged(int heroId) override;

protected:
    // A slot of a hero, which can be empty, or an item of the bag.
    struct Choice {
        int heroId = 0, pos = 0;
        int64_t uid = 0;
    };
    struct Page {
        std::string name;
        const char* verb;  // text key of what the tab does, for example "equip_tab_level"
        std::shared_ptr<Node> (*make)(CultivatePanel&);
    };
    template <class Tab>
    static std::shared_ptr<Node> make(CultivatePanel& panel) {
        return create<Tab>(panel);
    }
    // `hint` is the key of the text that asks the player to choose an item. Pages count from 1.
    CultivatePanel(const char* layout, std::vector<Page> pages, const char* hint, List list, int page);

    virtual std::vector<int> getHeroIds(bool wearersOnly) const = 0;
    // The items that no hero wears, the best first.
    virtual std::vector<std::shared_ptr<BaseItemModel>> getBag() const = 0;
    virtual int getSlotCount() const = 0;  // number of slots that a hero has
    virtual int64_t getWorn(const Hero& hero, int pos) const = 0;
    virtual std::shared_ptr<WearerView> createHeroRow(WearerView::Handlers handlers) const = 0;
    // Lets the player choose an item for an empty slot. Called after a tap on the slot, and when the equipment dialog
    // opens with an empty slot.
    virtual void openChooser(int heroId, int pos) = 0;
    virtual void takeOff(int heroId, int pos) = 0;
    // Returns the new choice after a change of the chosen hero's items. `slot` is the chosen slot with its current
    // item.
    virtual Choice followed(Choice slot) const { return slot; }
    virtual bool mayOpen(int /*page*/) { return true; }
    virtual bool canGrow(int64_t /*uid*/) const { return true; }  // if false, the open page can't improve the item
    virtual int getPageOfNewList() const { return m_page; }

    // Derived classes can set m_choice before they call this function.
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;
    void onAddTabNode(Node& node, const std::string& name) override;

    Choice slotOf(int heroId, int pos) const;
    void choose(Choice choice);
    Choice getFirst() const;  // in the list of heroes, prefers an item for which canGrow() is true
    void loadHeroes();        // loads the order of the heroes, which stays the same until the next call
    // showHeroes(), showBag() and refreshLists() return the list that they show.
    RankPageListLayer& showHeroes();
    RankPageListLayer& showBag();
    RankPageListLayer& refreshLists();
    void refreshTab();
    void onGrown(int64_t uid);

    List m_list;
    int m_page;
    Choice m_choice;
    Choice m_given;  // an item that a hero is about to wear; it is chosen when he wears it

private:
    void showList(List list);
    int placeOfChoice() const;  // place of the choice in the visible list, from 1; 0: it isn't there
    void tapSlot(int heroId, int pos);

    const std::vector<Page> m_pages;
    const char* const m_hint;
    CultivateTab* m_tab = nullptr;
    std::vector<int> m_heroIds;
    std::vector<std::shared_ptr<BaseItemModel>> m_bag;
};
