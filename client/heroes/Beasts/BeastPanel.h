#pragma once

#include <string>
#include <vector>

#include "Beasts/GodBeastManager.h"
#include "Dialog.h"

// One beast at a time: it stands at the left, on the BeastLeaf `leaf`, and two arrows lead to its neighbours.
class BeastPanel : public Dialog, public GodBeastObserver {
public:
    void onGetInfor() override { refresh(); }
    void onGetUpdateBeast(int) override { refresh(); }
    void onGetModifyBeast(int) override { refresh(); }

protected:
    // The page is a beast, unless getBeast() says otherwise.
    explicit BeastPanel(int page) : m_page(page) {}
    void initNode() override;
    virtual std::vector<int> getPages() const = 0;
    virtual const GameBeast* getBeast() const { return GodBeastManager::instance().getBeast(m_page); }
    virtual void show(const GameBeast& beast) = 0;  // what stands beside it
    // Leaves everything as it is while there is no beast.
    void refresh();

    // What there is to know about it, in the list `about`, which also leads to its skill.
    void showAbout(const GameBeast& beast, int level, const std::vector<std::string>& attributes);

    int m_page;

private:
    int getNeighbour(int step) const;  // 0: there is none
    void turn(int step);
};
