#pragma once

#include <string>
#include <vector>

#include "Bag/DepotManager.h"
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"

// Base class of the dialogs that show one mythical beast (神兽) at a time. The BeastLeaf `leaf` on the left shows the
// beast, and two arrows switch to the previous and the next one.
class BeastPanel : public Dialog, public GodBeastObserver, public DepotObserver {
public:
    void onGetInfor() override { refresh(); }
    void onGetUpdateBeast(int) override { refresh(); }
    void onGetModifyBeast(int) override { refresh(); }
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    // `page` is the id of a beast, unless the derived class overrides getBeast().
    explicit BeastPanel(int page) : m_page(page) {}
    void initNode() override;
    virtual std::vector<int> getPages() const = 0;
    virtual const GameBeast* getBeast() const { return GodBeastManager::instance().getBeast(m_page); }
    virtual void show(const GameBeast& beast) = 0;  // fills the rest of the dialog
    // Changes nothing if there is no beast.
    void refresh();

    // Fills the node `about` with this level and these attributes, and with the beast's skill and description.
    void showAbout(const GameBeast& beast, int level, const std::vector<std::string>& attributes);

    int m_page;

private:
    int getNeighbour(int step) const;  // 0 if there is none
    void turn(int step);
};
