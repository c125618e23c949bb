#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// The smithy's fortune is raised by elixirs and by the help of friends and comrades.
class TerrFortunePanel : public Dialog, public TerrBlackSmithObserver, public TerrQueueObserver, public DepotObserver {
public:
    struct Args {
        bool isEquipMake = false;  // opened where inscriptions are made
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
    std::string getRefusal(const LuckyItemConfig& elixir) const;  // empty if the player can use or buy it
    void use(const LuckyItemConfig& elixir);
    std::string getHelpRefusal(SmithHelp from) const;  // empty: he may ask them
    void askFor(SmithHelp from);
    // The work of the page, which goes by the fortune with which it began.
    TerrBlackSmithJob& getJob() const;

    const Args m_args;
    TerrBuildingTieJiangPu& m_build = TerrBuildingTieJiangPu::get();
};
