#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Dialog.h"
#include "LineUp/LineUp.h"

class StageHeroItemView;

// Base class of the dialogs with a line-up of up to six heroes (出战阵容). Derived classes say where the first line-up
// comes from and what happens at the end:
//
//   class DefencePanel : public FormationPanel {
//   protected:
//       LineUp getHeroSource() const override { return ArenaManager::instance().getDefence(); }
//       void initBaseInfo() override { showTarget("竞技场", GamePlayer::instance().getRoleName()); }
//       void onConfirm() override { save(getLineUp()); }
//   };
class FormationPanel : public Dialog {
protected:
    struct Setup {
        bool isFixed = false;  // the player can't change the line-up
        std::string fileName = "GameScene/NodeUI/LineUp";
    };
    FormationPanel() : FormationPanel(Setup{}) {}
    explicit FormationPanel(Setup setup);
    void initNode() override;

    const LineUp& getLineUp() const { return m_lineUp; }
    // Shows the opponent or purpose of the line-up, and the name of the player or his legion.
    void showTarget(const std::string& target, const std::string& lord);
    // --- changes of the line-up in this dialog
    void addHero(int pos, int heroId);  // replaces the hero at this position
    void removeHero(int pos);
    void setHero(int pos, int heroId);  // called when the player has chosen a hero
    void refreshButtons();              // call this when the result of getRefusal() may have changed

    // --- functions that derived classes override
    virtual LineUp getHeroSource() const = 0;         // the line-up when the dialog opens
    virtual void initBaseInfo() = 0;                  // called when the dialog opens; shows the purpose
    virtual void refreshBaseInfo();                   // called when the dialog opens, and after each change
    virtual std::vector<int> getAllHeroList() const;  // heroes for the one-key fill (一键上阵), best first
    virtual int64_t getTotalHp() const;
    virtual std::shared_ptr<StageHeroItemView> getHeroView(int heroId) const;
    virtual void openSelectPanel(int pos);  // calls setHero() when the player has chosen
    virtual void onEmbattleOnceKey();
    virtual bool gainsByFilling() const;     // true: the button of the one-key fill has a red dot
    virtual void onChange() {}               // called when the player has changed the line-up
    virtual std::string getRefusal() const;  // the reason why the confirm button is grey; "" if the player can confirm
    // Returns true if the button of the one-key fill should be highlighted as the next step.
    virtual bool isFillNext() const { return m_lineUp.size() < kLineUpSize && !getRefusal().empty(); }
    virtual void onConfirm() = 0;

private:
    void refresh();
    void refreshFetterInfo();

    const bool m_isFixed;
    LineUp m_lineUp;
    std::map<int, std::shared_ptr<StageHeroItemView>> m_cards;  // key: position
    std::vector<int> m_fetters;                                 // ids of the active bonds, in the order of the list
};

// If the line-up has fewer than six heroes, asks the player whether he wants to continue. Calls `onConfirm` if he
// agrees or if the line-up is complete.
void confirmIncompleteLineUp(DialogOwner& owner, const LineUp& lineUp, std::function<void()> onConfirm);
