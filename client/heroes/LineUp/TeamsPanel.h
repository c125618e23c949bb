#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Dialog.h"
#include "LineUp/LineUp.h"
#include "LineUp/PeakContestTeamItemView.h"

class Button;
class Hero;
class TeamTab;

// Base class of the dialogs in which the player edits several line-ups. Each hero can be in only one of them. The
// dialog changes a draft until saveTroops() saves the line-ups. Derived classes say how many line-ups there are, and
// how they are loaded and saved:
//
//   class CompetitionArrayPanel : public TeamsPanel {
//   public:
//       struct Args {};
//       explicit CompetitionArrayPanel(Args) : TeamsPanel(Setup{.troops = 5, .title = "Competition_arrayTitle"}) {}
//   protected:
//       TroopList getTroopSource() const override { return CompetitionManager::instance().getMyTroop(); }
//       void saveTroops(const TroopList& troops) override { CompetitionManager::instance().reqSaveTroopData(troops); }
//   };
class TeamsPanel : public Dialog, public TeamOwner {
public:
    ~TeamsPanel() override;

    // Add a hero to the selected line-up, or remove him from it, and update the dialog.
    void addTroopList(const Hero& hero);
    void delTroopList(int64_t uid);
    int getCardTroop(int64_t uid) const override;
    int getSelectTroop() const override { return m_selectTroop; }

protected:
    struct Setup {
        int troops = 0;                              // up to 10; more than 5 are shown in two columns
        std::string title;                           // key of the caption
        std::string taken = "PeakContest_hasTroop";  // key of the tip for a tap on a hero who is already in a line-up
        bool keepsDeputies = false;                  // heroes who have become deputies stay in their line-up
    };
    explicit TeamsPanel(Setup setup);
    void initNode() override;

    // --- functions that derived classes override
    virtual TroopList getTroopSource() const = 0;
    virtual std::vector<Hero*> getHeroSource() const;  // the heroes in the list, best first
    virtual std::string getTroopName(int troop) const;
    virtual std::string getTroopLock(int) const { return {}; }  // the reason why the line-up is locked; "" if it isn't
    // Returns true if the dialog shows the button that saves. Otherwise it shows a button that selects the next
    // line-up.
    virtual bool canSaveHere() const { return m_selectTroop == getTroopCount(); }
    virtual std::string getRefusal() const;  // the reason why the save button is grey; "" if the draft can be saved
    // Saves and closes. If a line-up has fewer than six heroes, the player must confirm it first.
    virtual void onSave();
    virtual void saveTroops(const TroopList& troops) = 0;
    virtual void onLeave() { close(); }  // called when the player has left with the × and confirmed it if necessary
    virtual void refresh();              // called after each change

    const TroopList& getTroops() const { return m_troopList; }
    const std::vector<int64_t>& getTroop(int troop) const { return m_troopList.at(static_cast<size_t>(troop - 1)); }
    int getTroopCount() const { return static_cast<int>(m_troopList.size()); }
    void setTroops(TroopList troops);  // replaces the draft
    void selectTroop(int troop);

private:
    TroopList withoutMissing(TroopList troops) const;
    void leave();  // asks before it closes if the draft has changes that aren't saved
    void makeTabs();
    void updateTroopList();
    void updateHeroList();
    void updateTroopNum();
    void selectCountry(int country);

    const Setup m_setup;
    TroopList m_troopList;
    std::map<int64_t, int> m_cardTroopList;       // the line-up of each hero, by the hero's uid
    std::vector<ArenaHeroView::Info> m_heroList;  // the heroes of the selected country
    std::vector<std::shared_ptr<TeamTab>> m_tabs;
    int m_selectCountry = 5, m_selectTroop = 1;  // 5: all countries
};

// Returns the number of heroes, such as "(4/6)".
std::string countOf(const std::vector<int64_t>& troop);
int64_t powerOf(const std::vector<int64_t>& troop);
// Returns the number (from 1) of the first line-up with fewer than six heroes, or 0 if all are full.
int findShortTroop(const TroopList& troops);
// Returns the reason why the line-ups can't be used (one of them is empty), or "" if they can.
std::string getEmptyRefusal(const TroopList& troops);
// If a line-up is empty, highlights the button `change` and makes the button `use` grey. Otherwise a tap on `use` calls
// `act`.
void showNextStep(const TroopList& troops, Button& change, Button& use, std::function<void()> act);
// If a line-up has fewer than six heroes, asks the player whether he wants to continue. Calls `onConfirm` if he agrees
// or if all line-ups are full.
void confirmShortTroops(DialogOwner& owner, const TroopList& troops, std::function<void()> onConfirm);
