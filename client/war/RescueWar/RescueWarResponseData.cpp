/*
 * Keeps the legions in the order of the message and derives the rest from it. handleMsg() replaces
 * the whole state, and the getters then compare the ranks with the number of fighters or look up
 * the player's own legion. The view at the end shows a single entry.
 */
#include "RescueWar/RescueWarResponseData.h"

#include "Legion/FamilyManager.h"
#include "NodeView.h"
#include "Registry.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "platform/Label.h"

static constexpr size_t kFighters = 4;

void RescueWarResponseData::handleMsg(const RescueWarResponses& list) {
    m_hasResponded = list.signupflag == 1;
    m_legions.clear();
    for (const RescueWarResponses::Legion& legion : list.rescuermperor_group_list) {
        // The message has no rank, so the position gives it: the list is still empty for the first
        // legion, which becomes 0 + 1 = 1. The message must therefore be sorted.
        const int rank = static_cast<int>(m_legions.size()) + 1;
        m_legions.push_back({rank, legion.group_id, legion.group_name, legion.times, legion.power,
                             legion.group_id == list.last_week_win_id});
    }
}

std::vector<RescueWarResponseData::Entry> RescueWarResponseData::getRankByPhase(EntrantState phase) const {
    std::vector<Entry> entries = m_legions;
    // Relies on the order of the phases in EntrantState. Nine legions are cut to four, while three
    // stay three. The cut affects only the copy, so getMyRank() still finds a legion in fifth
    // place.
    if (phase >= EntrantState::kGroup && entries.size() > kFighters) entries.resize(kFighters);
    return entries;
}

const RescueWarResponseData::Entry* RescueWarResponseData::getMyRank() const {
    const FamilyManager& families = FamilyManager::instance();
    // The pointer leads into m_legions, so it must not be kept beyond the next handleMsg().
    return families.hasFamily() ? findIn(m_legions, families.getMyFamilyId(), &Entry::id) : nullptr;
}

RescueWarResponseData::State RescueWarResponseData::getResponseState() const {
    const Entry* own = getMyRank();
    if (!own) return State::kUnqualified;
    // Checked before the player's own response, so a member of last week's winner gets kLastWinner
    // even if he has responded.
    if (own->isLastWinner) return State::kLastWinner;
    return m_hasResponded ? State::kResponded : State::kFree;
}

bool RescueWarResponseData::isHasQuaFight() const {
    const Entry* own = getMyRank();
    // Ranks start at 1, so rank 4 still fights and rank 5 doesn't. A legion outside the ranking
    // never does.
    return own && own->rank <= static_cast<int>(kFighters);
}

// A row with a legion in the ranking by responses.
class RescueWarResponseItemView : public NodeView {
public:
    using Args = RescueWarResponseData::Entry;
    explicit RescueWarResponseItemView(Args entry) : m_entry(std::move(entry)) {
        fileName = "RescueEmperor/RescueEmperorQualificationList";
    }

protected:
    void initNode() override {
        // Every second row, beginning with rank 2, gets this node, so that neighbouring rows
        // differ.
        need("xuanzhong").setVisible(m_entry.rank % 2 == 0);
        need<Label>("rank").setString(std::to_string(m_entry.rank));
        need<Label>("name").setString(m_entry.name);
        // Last week's winner has no number of responses here, and a text takes the place of its
        // power.
        need<Label>("number").setString(m_entry.isLastWinner ? "" : std::to_string(m_entry.responses));
        need<Label>("power").setString(m_entry.isLastWinner ? Serialize::text("RescueWar_lastWinner")
                                                            : Serialize::fill("%d", m_entry.power));
    }

private:
    const Args m_entry;
};
REGISTER_VIEW(RescueWarResponseItemView, "RescueEmperor.RescueWarResponseItemView");
