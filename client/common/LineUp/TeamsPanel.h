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

// The editor of several line-ups: which heroes stand in which of them. A hero stands in one at most. It works on a
// draft, which only saveTroops() makes known. Those that derive from it say how many line-ups there are, where they
// come from and where they go:
//
//   class CompetitionArrayPanel : public TeamsPanel {
//   public:
//       struct Args {};
//       explicit CompetitionArrayPanel(Args) : TeamsPanel(Setup{.troops = 5, .title = "Competition_array"})
//       {}
//   protected:
//       TroopList getTroopSource() const override { return CompetitionManager::instance().getMyTroop(); }
//       void saveTroops(const TroopList& troops) override { CompetitionManager::instance().reqSaveTroopData(troops); }
//   };
class TeamsPanel : public Dialog, public TeamOwner {
public:
    ~TeamsPanel() override;

    // Both work on the line-up that is being filled, and show what comes of it.
    void addTroopList(const Hero& hero);
    void delTroopList(int64_t uid);
    int getCardTroop(int64_t uid) const override;
    int getSelectTroop() const override { return m_selectTroop; }

protected:
    struct Setup {
        int troops = 0;                              // up to 10: more than five stand in two columns
        std::string title;                           // a key
        std::string taken = "PeakContest_hasTroop";  // what a hero says who has his place already
        bool keepsDeputies = false;                  // who has become one still counts where he stands
    };
    explicit TeamsPanel(Setup setup);
    void initNode() override;

    // --- what editors say of themselves
    virtual TroopList getTroopSource() const = 0;
    virtual std::vector<Hero*> getHeroSource() const;  // who can be chosen, the best first
    virtual std::string getTroopName(int troop) const;
    virtual std::string getTroopLock(int) const { return {}; }  // why nobody can be put into it yet; "": he can
    // Whether the button saves here; elsewhere it leads on to the next line-up.
    virtual bool canSaveHere() const { return m_selectTroop == getTroopCount(); }
    virtual std::string getRefusal() const;  // why the draft can't be saved yet, and the button is grey; "": it can
    virtual void onSave();                   // asks what there is to ask, saves and closes
    virtual void saveTroops(const TroopList& troops) = 0;
    virtual void refresh();  // after each change

    const TroopList& getTroops() const { return m_troopList; }
    const std::vector<int64_t>& getTroop(int troop) const { return m_troopList.at(static_cast<size_t>(troop - 1)); }
    int getTroopCount() const { return static_cast<int>(m_troopList.size()); }
    void setTroops(TroopList troops);  // the draft begins anew with these
    void selectTroop(int troop);

private:
    void makeTabs();
    void updateTroopList();
    void updateHeroList();
    void updateTroopNum();
    void selectCountry(int country);

    const Setup m_setup;
    TroopList m_troopList;
    std::map<int64_t, int> m_cardTroopList;       // the line-up of each hero
    std::vector<ArenaHeroView::Info> m_heroList;  // those of the country
    std::vector<std::shared_ptr<TeamTab>> m_tabs;
    int m_selectCountry = 5, m_selectTroop = 1;  // 5: all countries
};

// "(4/6)"
std::string countOf(const std::vector<int64_t>& troop);
int64_t powerOf(const std::vector<int64_t>& troop);
// The first line-up with less than six heroes, from 1; 0: all are full.
int findShortTroop(const TroopList& troops);
// Why they can't be used: one of them has nobody. "": they can.
std::string getEmptyRefusal(const TroopList& troops);
// As long as they can't be, changing them is the next step.
void showNextStep(const TroopList& troops, Button& change, Button& use, std::function<void()> act);
// Asks whether a line-up may stay short, and goes on if it may, or if none is.
void confirmShortTroops(DialogOwner& owner, const TroopList& troops, std::function<void()> onConfirm);
