#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Dialog.h"
#include "LineUp/LineUp.h"

class StageHeroItemView;

// The formation: who fights, in six places. What it is for, those say that derive from it:
//
//   class ArenaEmbattlePanel : public FormationPanel {
//   public:
//       struct Args { std::string target; };
//       explicit ArenaEmbattlePanel(Args args) : m_args(args) {}
//   protected:
//       LineUp getHeroSource() const override { return ArenaManager::instance().getDefence(); }
//       void initBaseInfo() override { showTarget(m_args.target, GamePlayer::instance().getRoleName()); }
//       void onConfirm() override { save(getLineUp()); }
//   };
class FormationPanel : public Dialog {
protected:
    struct Setup {
        bool isFixed = false;  // only shown: nobody can be put in or taken out
        std::string fileName = "GameScene/NodeUI/LineUp";
    };
    FormationPanel() : FormationPanel(Setup{}) {}
    explicit FormationPanel(Setup setup);
    void initNode() override;

    const LineUp& getLineUp() const { return m_lineUp; }
    // Whom or what it is for, and who leads it.
    void showTarget(const std::string& target, const std::string& lord);
    // --- changes on the screen; they save nothing
    void addHero(int pos, int heroId);  // in place of who stands there
    void removeHero(int pos);
    void setHero(int pos, int heroId);  // the player's choice
    void refreshButtons();              // getRefusal() may say something else now

    // --- what line-ups say of themselves
    virtual LineUp getHeroSource() const = 0;         // who stands there at first
    virtual void initBaseInfo() = 0;                  // what it is for
    virtual void refreshBaseInfo();                   // after each change
    virtual std::vector<int> getAllHeroList() const;  // whom the one-key fill takes, the best first
    virtual int64_t getTotalHp() const;
    virtual std::shared_ptr<StageHeroItemView> getHeroView(int heroId) const;
    virtual void openSelectPanel(int pos);  // ends with setHero()
    virtual void onEmbattleOnceKey();
    virtual bool gainsByFilling() const;     // so that the one-key fill wears a dot
    virtual void onChange() {}               // the player has changed something
    virtual std::string getRefusal() const;  // why it can't be confirmed yet, and its button is grey; "": it can
    // The one-key fill is the next step.
    virtual bool isFillNext() const { return m_lineUp.size() < kLineUpSize && !getRefusal().empty(); }
    virtual void onConfirm() = 0;

private:
    void refresh();
    void refreshFetterInfo();

    const bool m_isFixed;
    LineUp m_lineUp;
    std::map<int, std::shared_ptr<StageHeroItemView>> m_cards;  // by position
    std::vector<int> m_fetters;                                 // active bonds, as they are listed
};

// Asks whether fewer than six may go, and goes on if they may, or if none is missing.
void confirmIncompleteLineUp(DialogOwner& owner, const LineUp& lineUp, std::function<void()> onConfirm);
