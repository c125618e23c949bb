#pragma once

#include "Equip/CultivatePanel.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNodes.h"
#include "NodeUI.h"
#include "RewardItem.h"

// A tab of a CultivatePanel: one way to improve the chosen item. The panel passes itself to the constructor, so it has
// to create its tabs itself.
class CultivateTab : public NodeUI {
public:
    virtual void refresh() = 0;
    const char* getHelpKey() const { return m_helpKey; }

protected:
    CultivateTab(CultivatePanel& panel, const char* layout, const char* helpKey) : m_panel(panel), m_helpKey(helpKey) {
        fileName = layout;
    }

    static RewardList listOf(const std::map<int, int64_t>& costs);
    // Returns true if the player has all these items. Otherwise a tip names a missing one.
    static bool canPay(const RewardList& costs);
    // The current level of an item and the one that the tab offers, with their attributes. `next` is 0 at the highest
    // level.
    struct Step {
        int quality = 0, level = 0, next = 0;
        bool isLordBelow = false;  // the next level requires a higher lord level
        std::vector<AttrText> now, then;
    };
    void showStep(const Step& step);
    // Plays a sound, and a flash over each line with an attribute.
    void celebrate(const char* effect, size_t rows, float spacing);
    static void tell(const std::string& text);  // shows a tip

    CultivatePanel& m_panel;

private:
    const char* const m_helpKey;
};
