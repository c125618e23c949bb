#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "LineUp/PeakContestTeamItemView.h"

// A row with the six heroes of a line-up. In a layout:
//   <TeamRow name="team1" slot="52" gap="8" gaps="1"/>
// `slot` is the size of a place. With gaps="1", empty places are visible.
class PeakContestTeamRow : public Node {
public:
    struct Look {
        float slot = 72, gap = 8;
        bool showsGaps = false;
    };
    using Infos = std::vector<ArenaHeroView::Info>;  // from the first place; the remaining places are empty
    explicit PeakContestTeamRow(Look look) : m_look(look) {}
    void init() override;

    void show(const Infos& heroes, bool isHidden = false);  // hidden: question marks in all places
    void showOwn(const std::vector<int64_t>& uids);  // heroes that the player no longer owns leave an empty place
    // Sets the function that is called when the player taps a place. Heroes that are shown afterwards have a mark that
    // a tap removes them.
    void setRemoveHandler(PeakContestTeamItemView::Handler handler);
    PeakContestTeamItemView& getSlot(int slot) const { return *m_slots.at(static_cast<size_t>(slot - 1)); }

private:
    const Look m_look;
    std::vector<std::shared_ptr<PeakContestTeamItemView>> m_slots;
    bool m_canRemove = false;
};
