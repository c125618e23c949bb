#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "LineUp/PeakContestTeamItemView.h"

// A line-up: six heroes side by side, 80 apart in a row whose places are 72 large. In a layout:
//   <TeamRow name="team1" slot="52" gap="8" gaps="1"/>    gaps="1": empty places show
class PeakContestTeamRow : public Node {
public:
    struct Look {
        float slot = 72, gap = 8;
        bool showsGaps = false;
    };
    using Infos = std::vector<ArenaHeroView::Info>;  // from the first place on; those behind them are empty
    explicit PeakContestTeamRow(Look look) : m_look(look) {}
    void init() override;

    void show(const Infos& heroes, bool isHidden = false);  // hidden: question marks in all places
    void showOwn(const std::vector<int64_t>& uids);         // whoever isn't owned any more leaves his place empty
    // Hears a tap on a place; its heroes then show that the tap takes them out.
    void setRemoveHandler(PeakContestTeamItemView::Handler handler);
    PeakContestTeamItemView& getSlot(int slot) const { return *m_slots.at(static_cast<size_t>(slot - 1)); }

private:
    const Look m_look;
    std::vector<std::shared_ptr<PeakContestTeamItemView>> m_slots;
    bool m_canRemove = false;
};
