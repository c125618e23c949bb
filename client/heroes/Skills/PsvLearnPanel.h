#pragma once

#include <map>
#include <vector>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"

// The dialog "学习技能", where heroes learn passive skills from skill books. A new skill fills an empty slot. If there
// is none, it replaces a learned skill. The player can lock one skill of each hero against this; the locks end when the
// dialog closes.
class PsvLearnPanel : public Dialog, public HeroObserver, public DepotObserver {
public:
    enum class Tab {
        kCommon = 1,
        kHighLv = 2,
        kRecommand = 3  // books that are recommended for the chosen hero
    };
    struct Args {
        int heroId = 0;  // hero type; 0: the first hero in the list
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
    // Chooses the first book if none is chosen. Called only after taps of the player, not after messages of the server.
    // Otherwise the next tap on 学习 could use up a book that the player hasn't chosen.
    void chooseFirstBook();
    // Opens the dialog for unlocking another slot. Returns null if an open slot is empty, or if the hero can't unlock
    // another one now.
    Dialog* offerSlot(const Hero& hero);
    void learn();
    void refresh();
    void refreshSolts();
    void refreshCost();
    void refreshScore();
    void showReplacedSkill(int skillId);  // the skill that was replaced; 0: none

    int m_heroId, m_bookId = 0;
    Tab m_tab = Tab::kRecommand;
    std::vector<int> m_heroIds, m_bookIds;
    std::map<int, int> m_before;  // the hero's skills by slot, before he learns another one
};

// A hero in the list of PsvLearnPanel.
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

// A skill book in the list of PsvLearnPanel.
class PsvSkillView : public NodeView {
public:
    struct Info {
        int bookId = 0;
        int heroId = 0;  // the hero who would learn from the book; 0: none
        bool isSelected = false;
    };
    explicit PsvSkillView(std::function<void(int bookId)> select);
    void setModel(const Info& info);

private:
    const std::function<void(int bookId)> m_select;
    int m_bookId = 0;
};
