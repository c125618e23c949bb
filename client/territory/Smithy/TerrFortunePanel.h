#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// Raises the smithy's fortune (运势) with elixirs and with the help of friends and legion members.
class TerrFortunePanel : public Dialog, public TerrBlackSmithObserver, public TerrQueueObserver, public DepotObserver {
public:
    struct Args {
        bool isEquipMake = false;  // opened from the page for inscriptions
        FIELDS(isEquipMake);
    };
    explicit TerrFortunePanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/BlackSmithLuck"; }
    void onBegAccerlate() override;
    void onPloyFortuneChange(int, int) override {
        refreshFortune();
        refreshElixirs();
        refreshHelpBtns();
    }
    void onGetBuildHelpInfo() override { refreshHelpBtns(); }
    void itemUpdate(const RewardList&) override { refreshElixirs(); }
    void onQueueUpdateEnd(int) override { refreshElixirs(); }

protected:
    void initNode() override;

private:
    void refreshFortune();
    void refreshElixirs();
    void refreshHelpBtns();
    // Returns why the player can't use or buy the elixir, or "". This doesn't check whether he has enough diamonds.
    std::string getRefusal(const LuckyItemConfig& elixir) const;
    void use(const LuckyItemConfig& elixir);
    // Returns why the player can't ask this group, or "". This doesn't check whether anybody in the group is online.
    std::string getHelpRefusal(SmithHelp from) const;
    void askFor(SmithHelp from);
    // Returns the job of the page that has opened this dialog. A running job isn't affected by changes of the fortune.
    TerrBlackSmithJob& getJob() const;

    const Args m_args;
    TerrBuildingTieJiangPu& m_build = TerrBuildingTieJiangPu::get();
};
