/*
 * Shows a list of places and a separate row for the player, both made of PlaceRow. initNode()
 * creates the player's row once and names it, and show() finds it by the path `mine.row`, so
 * show() has to come after initNode(). A tap on a place's reward opens a RewardShowPanel.
 */
#include "Standings/RewardRankPanel.h"

#include "Elements/Rows.h"
#include "NodeUI.h"
#include "Rewards/RewardShowPanel.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

namespace {

class PlaceRow : public NodeUI {
public:
    explicit PlaceRow(bool isMine) : m_isMine(isMine) { fileName = "MenuScene/NodeUI/BattleDrumRankColumn"; }
    void setModel(const RewardRankPanel::Place& place);

private:
    const bool m_isMine;
};

void PlaceRow::setModel(const RewardRankPanel::Place& place) {
    need<RankRow>("bg").setPlace(place.rank, m_isMine);
    need<Label>("userid").setString(place.name.empty() ? Serialize::text("Drum_vacant") : place.name);
    // The order of the checks matters: the player's own row gets G2 even if its name is empty.
    need<Label>("userid").setColorId(m_isMine ? "G2" : place.name.empty() ? "Gray" : "A0");
    need<Label>("value").setString(place.value);
    need("reward").setVisible(!place.rewards.empty());
    // The rank and the rewards are copied into the callback, since `place` may be gone at the time
    // of the tap. The panel gets neither a state nor a handler, so it shows the text and no
    // button.
    need("reward").onTap([rank = place.rank, rewards = place.rewards] {
        g_scene->openDialog<RewardShowPanel>({.title = Serialize::format("Drum_rankReward", rank),
                                              .text = Serialize::text("Drum_rankPaid"),
                                              .rewards = rewards});
    });
}

}  // namespace

void RewardRankPanel::initNode() {
    Node& row = need("mine").add(create<PlaceRow>(true));
    row.setName("row");
    row.setPlacement({});
}

void RewardRankPanel::show(std::vector<Place> places, Place own) {
    showRows<PlaceRow>(need("Scroll"), std::move(places), false);
    need<PlaceRow>("mine.row").setModel(own);
}
