#pragma once

#include <map>
#include <vector>

#include "Campaign/GameStageManager.h"
#include "Dialog.h"

class StageHeroItemView;

// The formation: who fights, in six places. This one is the campaign's: every change is saved at once, and the battle
// button begins the fight for a stage.
//
// Line-ups of other features derive from it. Most replace getHeroSource() (who stands there at first), initBaseInfo()
// (what it is for) and gotoBattle() (what becomes of it):
//
//   class ArenaEmbattlePanel : public EmbattleHeroPanel {
//   public:
//       struct Args { bool isAttack = false; };
//       explicit ArenaEmbattlePanel(Args args) : EmbattleHeroPanel(Setup{}), m_args(args) {}
//   protected:
//       LineUp getHeroSource() const override { return ArenaManager::instance().getDefence(); }
//       void gotoBattle(const LineUp& lineUp, bool isOnceKey) override { if (!isOnceKey) save(lineUp); }
//   };
class EmbattleHeroPanel : public Dialog, public GameStageObserver {
public:
    struct Args {
        int stageId = 1;  // of the campaign that the player is in
        FIELDS(stageId);
    };
    explicit EmbattleHeroPanel(Args args) : EmbattleHeroPanel(Setup{.stageId = args.stageId}) {}
    void initListener() override;
    void onEmbattleHeros() override;

protected:
    struct Setup {
        int stageId = 0;       // 0: it isn't for a stage
        bool isFixed = false;  // only shown: nobody can be put in or taken out
        std::string fileName = "GameScene/NodeUI/LineUp";
    };
    explicit EmbattleHeroPanel(Setup setup);
    void initNode() override;

    const LineUp& getLineUp() const { return m_lineUp; }
    const GameStage* getStage() const;
    // --- changes on the screen; they save nothing
    void addHero(int pos, int heroId);  // in place of who stands there
    void removeHero(int pos);

    // --- what other line-ups replace
    virtual LineUp getHeroSource() const;
    virtual void initBaseInfo();
    virtual void refreshBaseInfo();                   // after each change
    virtual std::vector<int> getAllHeroList() const;  // whom the one-key fill takes, the best first
    virtual int64_t getTotalHp() const;
    virtual std::shared_ptr<StageHeroItemView> getHeroView(int heroId) const;
    virtual void openSelectPanel(int pos);  // ends with setHero()
    // The player has changed something (isOnceKey), or wants to begin.
    virtual void gotoBattle(const LineUp& lineUp, bool isOnceKey);
    virtual bool canConfirm() const { return !m_lineUp.empty(); }  // until then the button is grey
    virtual void onConfirmBtnClick() { gotoBattle(m_lineUp, false); }
    virtual void onEmbattleOnceKey();
    void setHero(int pos, int heroId);  // the player's choice: shows and saves it

private:
    void refresh();
    void refreshButtons();  // until it can be used, filling it is the next step
    void refreshFetterInfo();

    int m_stageId;
    bool m_isFixed;
    LineUp m_lineUp;
    std::map<int, std::shared_ptr<StageHeroItemView>> m_cards;  // by position
    std::vector<int> m_fetters;                                 // active bonds, as they are listed
    bool m_fightsAfterSave = false;
};
