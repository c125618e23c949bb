/*
 * Merges two attribute tables into one list of gains and hands it to showRows() together with a
 * function that creates the rows. Without a second table, a gain has no next value, and its row
 * hides everything but the name and the current value. The values are rounded before they reach a
 * row, so a row only subtracts and prints.
 */
#include "Hero/AttributeGains.h"

#include <cmath>
#include <optional>

#include "Hero/HeroDisplay.h"
#include "NodeUI.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/Label.h"

namespace {

// Rounds down below zero, too: -0.5 becomes -1, where a plain cast would give 0.
int64_t wholeOf(double value) { return static_cast<int64_t>(std::floor(value)); }

struct AttributeGain {
    int attrId = 0;
    int64_t now = 0;
    std::optional<int64_t> next;
};

class AttributeGainRow : public NodeUI {
public:
    AttributeGainRow() { fileName = "MenuScene/NodeUI/MythicalAnimalsMeInfoLvValue"; }
    void setModel(const AttributeGain& gain) {
        Node& row = need("bg");
        row.need<Label>("txt1").setString(getAttrStr(gain.attrId, 0).name);
        row.need<Label>("txt2").setString(std::to_string(gain.now));
        for (const char* child : {"txt3", "txt4", "jiantou"}) row.need(child).setVisible(gain.next.has_value());
        if (!gain.next) return;
        row.need<Label>("txt3").setString(std::to_string(*gain.next));
        // The increase is the difference of the rounded values, so it matches the numbers beside
        // it: 1.6 and 2.4 show 1, 2 and (1).
        row.need<Label>("txt4").setString("(" + std::to_string(*gain.next - gain.now) + ")");
    }
};

}  // namespace

int showAttributeGains(Node& scrollView, const AttributeMap& now, const AttributeMap* next) {
    AttributeMap all = now;
    if (next) {
        // An attribute that only `next` contains gets a row that starts at 0. Present values
        // aren't overwritten.
        for (const auto& [attrId, value] : *next) all.try_emplace(attrId, 0);
    }
    std::vector<AttributeGain> gains;
    for (const auto& [attrId, value] : all) {
        gains.push_back({attrId, wholeOf(value), {}});
        if (next) gains.back().next = wholeOf(valueIn(*next, attrId));
    }
    showRows(scrollView, gains, [width = scrollView.getContentSize().width] {
        auto row = create<AttributeGainRow>();
        row->setContentSize({width, row->getContentSize().height});
        return row;
    });
    return static_cast<int>(gains.size());
}
