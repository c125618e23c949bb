#pragma once

#include "Equip/CultivatePanel.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "NodeUI.h"
#include "RewardItem.h"

// One way of growing what a dialog shows. Tabs know their dialog, so it makes them itself.
class CultivateTab : public NodeUI {
public:
    virtual void refresh() = 0;
    const char* getHelpKey() const { return m_helpKey; }

protected:
    CultivateTab(CultivatePanel& panel, const char* layout, const char* helpKey) : m_panel(panel), m_helpKey(helpKey) {
        fileName = layout;
    }

    static RewardList listOf(const std::map<int, int64_t>& costs);
    // True when the player has all that; else he is told what he lacks.
    static bool canPay(const RewardList& costs);
    // A level and the one to come, with what they give: without the latter there is none.
    struct Step {
        int quality = 0, level = 0, next = 0;
        bool isLordBelow = false;  // the next level needs a higher lord
        std::vector<AttrText> now, then;
    };
    void showStep(const Step& step);
    // A sound, and a flash over each line that has grown.
    void celebrate(const char* effect, size_t rows, float spacing);
    static void tell(const std::string& text);  // as a tip

    CultivatePanel& m_panel;

private:
    const char* const m_helpKey;
};
