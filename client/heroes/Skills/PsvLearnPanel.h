#pragma once

#include <map>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

// Where heroes learn passive skills from books. A new skill fills an open slot or replaces what lies there; one slot of
// a hero can be kept from that, as long as the dialog is open.
class PsvLearnPanel : public Dialog, public HeroObserver, public DepotObserver {
public:
    enum class Tab {
        kCommon = 1,
        kHighLv = 2,
        kRecommand = 3  // to the chosen hero
    };
    struct Args {
        int heroId = 0;  // by default the best one
        FIELDS(heroId);
    };
    explicit PsvLearnPanel(Args args) : m_heroId(args.heroId) { fileName = "MenuScene/NodeUI/HeroPassiveSkill"; }
    void onOpen() override;
    void onExit() override;

    void onEquipPsvSkill(int heroId, int pos) override;
    void onValuesChanged(int heroId) override;
    void onLockPsvSkill(int) override { refreshSolts(); }
    void onUnlockPsvSkill(int) override { refreshSolts(); }
    void onGetHeroPsvScore(int64_t) override { refreshScore(); }
    void itemUpdate(const RewardList& gains) override;

protected:
    void initNode() override;

private:
    const Hero* getHero() const { return HeroManager::instance().getHero(m_heroId); }
    std::vector<int> findBooks() const;
    void loadHeroes();
    void showHeroes();
    void showBooks();
    void chooseHero(int heroId);
    void chooseBook(int bookId);
    Dialog* offerSlot(const Hero& hero);  // null for none that he could open
    void learn();
    void refresh();
    void refreshSolts();
    void refreshCost();
    void refreshScore();
    void showLost(int skillId);  // what the last new skill has replaced; 0 for nothing

    int m_heroId, m_bookId = 0;
    Tab m_tab = Tab::kRecommand;
    std::vector<int> m_heroIds, m_bookIds;
    std::map<int, int> m_before;  // what the hero knew, by slot, when he was last to learn something
};

// A hero who can learn.
class PsvHeroView : public NodeView {
public:
    struct Info {
        int heroId = 0;
        bool isSelected = false;
    };
    explicit PsvHeroView(std::function<void(int heroId)> select);
    void setModel(const Info& info);

private:
    const std::function<void(int heroId)> m_select;
    int m_heroId = 0;
};

// A book: how many heroes can learn it, and whether one has.
class PsvSkillView : public NodeView {
public:
    struct Info {
        int bookId = 0;
        int heroId = 0;  // for whom it is meant; 0: for nobody yet
        bool isSelected = false;
    };
    explicit PsvSkillView(std::function<void(int bookId)> select);
    void setModel(const Info& info);

private:
    const std::function<void(int bookId)> m_select;
    int m_bookId = 0;
};
