#pragma once

#include <vector>

#include "Dialog.h"
#include "Equip/WearerView.h"
#include "Hero/HeroManager.h"

class CultivateTab;
class RankPageListLayer;

// Where something grows that heroes wear: chosen at the left, from the heroes or from the bag, and grown in the tabs at
// the right. Lists, marks and tabs follow one choice.
class CultivatePanel : public Dialog, public HeroObserver {
public:
    enum class List {
        hero = 1,
        backpack = 2
    };
    int64_t getChosenUid() const { return m_choice.uid; }  // 0 for nothing
    void onEquipChanged(int heroId) override;

protected:
    // A hero's slot, which may be empty, or a thing of the bag.
    struct Choice {
        int heroId = 0, pos = 0;
        int64_t uid = 0;
    };
    struct Page {
        std::string name;
        const char* verb;  // the text of what is done there
        std::shared_ptr<Node> (*make)(CultivatePanel&);
    };
    template <class Tab>
    static std::shared_ptr<Node> make(CultivatePanel& panel) {
        return create<Tab>(panel);
    }
    // `hint`: the text that asks for something to be chosen. Pages count from 1.
    CultivatePanel(const char* layout, std::vector<Page> pages, const char* hint, List list, int page);

    virtual std::vector<int> getHeroIds(bool wearersOnly) const = 0;
    virtual std::vector<std::shared_ptr<BaseItemModel>> getBag() const = 0;  // what nobody wears, the best first
    virtual int getSlotCount() const = 0;                                    // of a hero
    virtual int64_t getWorn(const Hero& hero, int pos) const = 0;
    virtual std::shared_ptr<WearerView> createHeroRow(WearerView::Handlers handlers) const = 0;
    virtual void openChooser(int heroId, int pos) = 0;  // for an empty slot
    virtual void takeOff(int heroId, int pos) = 0;
    // What is chosen when the chosen slot has changed to this.
    virtual Choice followed(Choice slot) const { return slot; }
    virtual bool mayOpen(int /*page*/) { return true; }
    virtual bool canGrow(int64_t /*uid*/) const { return true; }  // on the page that is open
    virtual int getPageOfNewList() const { return m_page; }

    // After the choice has been made.
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;
    void onAddTabNode(Node& node, const std::string& name) override;

    Choice slotOf(int heroId, int pos) const;
    void choose(Choice choice);
    Choice getFirst() const;  // of the heroes' things that can grow, if one can
    void loadHeroes();        // their order stays until then, however they grow
    // These return the list that they show.
    RankPageListLayer& showHeroes();
    RankPageListLayer& showBag();
    RankPageListLayer& refreshLists();
    void refreshTab();
    void onGrown(int64_t uid);

    List m_list;
    int m_page;
    Choice m_choice;
    Choice m_given;  // what a hero has been given, and is chosen once he wears it

private:
    void showList(List list);
    int placeOfChoice() const;  // in the list that is shown; 0: it isn't there
    void tapSlot(int heroId, int pos);

    const std::vector<Page> m_pages;
    const char* const m_hint;
    CultivateTab* m_tab = nullptr;
    std::vector<int> m_heroIds;
    std::vector<std::shared_ptr<BaseItemModel>> m_bag;
};
