/*
 * Draws the content of a war dialog for each phase, from the registration to the winners. The
 * stages read the war through data() on each refresh and store none of it, while actions go back
 * through m_panel, so the same classes serve both wars. The stages before the fights share
 * LegionWarSignUpStage::refresh(), which sets the labels from Words. Derived versions must call it
 * first and then change what it has shown or hidden. The fight stage reuses the list and the
 * companies of the preparation and adds the way to the map.
 */
#include "LegionWar/LegionWarStages.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "Figures/Company.h"
#include "Item/ItemRow.h"
#include "Legion/FamilyManager.h"
#include "LegionWar/LegionWarPanel.h"
#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/Text.h"
#include "WarMap/GameMapManager.h"
#include "platform/Art.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/war/PlayTypeConfig.h"

namespace {

// Empty if the player has no legion, so callers needn't test for that.
std::string ownWord() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    return family ? Text::getChar(family->getName(), 1) : std::string();
}

// A row with a legion of the war. The player's own legion is highlighted.
class LegionWarPrepareItemView : public NodeView {
public:
    LegionWarPrepareItemView() { fileName = "MenuScene/NodeUI/LegionWarItem"; }
    void setModel(const WarGroup& group) {
        // Without a legion no row counts as the player's own, whatever getMyFamilyId() returns
        // then.
        const bool isOwn =
            FamilyManager::instance().hasFamily() && group.id == FamilyManager::instance().getMyFamilyId();
        need("xuanzhong").setVisible(isOwn);
        // Stripes the list: rows 1, 3, 5 and so on get this background. The player's own row has
        // the highlight instead, even at an odd index.
        need("weixuanzhong").setVisible(!isOwn && group.index % 2 == 1);
        need<Label>("rank").setString(std::to_string(group.index));
        need<Label>("rank").setColorId(isOwn ? "A2" : "New3");
        need<Label>("name").setString(group.name);
        need<Label>("name").setColorId(isOwn ? "G2" : "A0");
        need<Label>("number").setString(group.getServerText());
    }
};

}  // namespace

const ResponseWarData& ResponseWarStage::data() const { return m_panel.getData(); }

// The colour is looked up from the set of all legions in the war. The set is ordered by id, so the
// order of the server's list has no influence, but a different set of legions may change the
// colours.
std::string ResponseWarStage::getColor(int64_t legionId) const {
    std::set<int64_t> legions;
    for (const WarGroup& group : data().getGroupList()) legions.insert(group.id);
    return WarMap::getLegionColor(legions, legionId);
}
std::string ResponseWarStage::getOwnColor() const {
    const std::string color = getColor(FamilyManager::instance().getMyFamilyId());
    return color.empty() ? "legion1" : color;  // the server hasn't sent the opponents yet
}

// ---------------------------------------------------------------- before the fights

LegionWarSignUpStage::LegionWarSignUpStage(ResponseWarPanel& panel, Words words)
    : ResponseWarStage(panel), m_words(words) {
    fileName = panel.getLayouts().signUp;
}

void LegionWarSignUpStage::refresh() {
    // A null key converts to false and hides the node. The same keys are tested again below,
    // before they are turned into text.
    need("caption").setVisible(m_words.time);
    need("time").setVisible(m_words.time);
    need("status").setVisible(m_words.status);
    if (m_words.time) need<Label>("caption").setString(Serialize::text(m_words.time));
    if (m_words.status) need<Label>("status").setString(Serialize::text(m_words.status));
    // The fight flag can be known before the number of responses. With 5 needed, the flag set and
    // a count of 0, this shows 5 companies and not 0.
    showCompanies(data().isSignedUp() ? data().getMaxResponse() : data().getCurResponse());
}

// Shows a place for each response that the legion needs. A company fills the place when a member has responded. If the
// layout has no nodes for the places, they form a V.
void LegionWarSignUpStage::showCompanies(int count) {
    constexpr float kWidth = 760, kDepth = 12, kHeight = 118;
    Node& holder = need("companies");
    // Each refresh builds the places anew; without this, they would pile up on the old ones.
    holder.removeAllChildren();
    // At least 1, because the next line divides by it.
    const int places = std::max(data().getMaxResponse(), 1);
    const float step = kWidth / static_cast<float>(places);
    // Only the last place is looked up: for 5 responses, a node "place5" means that the layout has
    // its own positions.
    const bool hasPlaces = find("place" + std::to_string(places));
    // In the V, a company must fit its step. 10 places give a step of 76 and a size of about 59; 5
    // places give a step of 152, and the size is capped at 118.
    const float size = hasPlaces ? kHeight * 0.86f : std::min(kHeight, step * 0.78f);
    for (int i = 0; i < places; ++i) {
        // Distance from the centre in steps. For 5 places it runs from -2 to 2, which puts the
        // outer ones at x = -304 and 304 with y = 24, and the middle one at 0, 0.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(places - 1) / 2;
        std::shared_ptr<Node> company;
        if (i < count) {
            auto present = std::make_shared<Company>(size);
            present->show(ownWord(), getOwnColor());
            company = present;
        } else {
            company = std::make_shared<Art>(Art::Picture{"standard-awaited", "", size / kHeight});
        }
        // If a single node is missing from the layout, that place falls back to its position in
        // the V.
        const Node* place = hasPlaces ? find("place" + std::to_string(i + 1)) : nullptr;
        holder.add(company).setPosition(place ? place->getPosition()
                                              : Vec{fromMiddle * step, std::abs(fromMiddle) * kDepth});
    }
}

void LegionWarBeforeNode::refresh() {
    // Has to come first: this stage has no Words, so the base class hides "status", and the lines
    // below show it again.
    LegionWarSignUpStage::refresh();
    std::string days;
    for (const PlayTypeConfig& run : PlayTypeConfig::rows()) {
        // The table holds runs of other wars too; only those on this war's map count.
        if (run.map_type != data().getMapType()) continue;
        days += (days.empty() ? "" : "、") + EntrantManager::getFightDay(run);
    }
    need("status").setVisible(true);
    need<Label>("status").setString(Serialize::format("LegionWar_days", days));
}

void LegionWarResponseNode::initNode() {
    need("respond").onTap([this] {
        // refresh() doesn't look at the remaining time for this button, so the tap itself checks
        // that the registration is still open, and also that a response is still needed and wasn't
        // given yet.
        if (!data().isSignedUp() && !data().getIsResponse() && data().getStateLeftTime() > 0) m_panel.respond();
    });
}

void LegionWarResponseNode::refresh() {
    LegionWarSignUpStage::refresh();
    const bool isSignedUp = data().isSignedUp();
    // The base class shows "status" because its key is set. Here it may appear only once the
    // legion has enough responses, and the button takes its place until then.
    need("status").setVisible(isSignedUp);
    need("reward").setVisible(true);
    need<ItemRow>("reward.items").show(m_panel.getFirstPrize());
    auto& respond = need<Button>("respond");
    respond.setVisible(!isSignedUp);
    respond.setEnabledLook(!data().getIsResponse());
    respond.setString(Serialize::format(data().getIsResponse() ? "LegionWar_responded" : "LegionWar_respond",
                                        data().getCurResponse(), data().getMaxResponse()));
}

// Starting from the present time delays the first request by a full pause instead of sending it at
// once.
LegionWarGroupNode::LegionWarGroupNode(ResponseWarPanel& panel)
    : LegionWarSignUpStage(panel, {.status = "LegionWar_grouping"}), m_lastReqTime(serverTime()) {}

void LegionWarGroupNode::updateLeftTime(int64_t) {
    constexpr int64_t kPause = 60;
    const int64_t now = serverTime();
    // With a last request at 100, a call at 160 still returns and one at 161 sends.
    if (now <= m_lastReqTime + kPause) return;
    // Set before a reply has come, so the calls in the meantime don't send more requests.
    m_lastReqTime = now;
    m_panel.request();
}

// ---------------------------------------------------------------- the opponents

void LegionWarPrepareNode::refresh() {
    const std::vector<WarGroup>& groups = data().getGroupList();
    showRows<LegionWarPrepareItemView>(need("list"), groups);
    need<Button>("enter").setEnabledLook(!data().isOut());
    need<Company>("own").show(ownWord(), getOwnColor());
    // A copy, since the player's own legion is removed from it while the list above still shows
    // that legion.
    std::vector<WarGroup> foes = groups;
    std::erase_if(foes, [own = FamilyManager::instance().getMyFamilyId()](const auto& one) { return one.id == own; });
    // The layout has three places for opponents. Unused ones are hidden; further opponents appear
    // only in the list.
    for (size_t i = 0; i < 3; ++i) {
        auto& foe = need<Company>("foe" + std::to_string(i + 1));
        foe.setVisible(i < foes.size());
        if (i < foes.size()) foe.show(Text::getChar(foes[i].name, 1), getColor(foes[i].id));
    }
}

void LegionWarFightNode::initNode() {
    // The layout is the same as in the preparation, so the countdown has to be hidden and the way
    // to the map shown.
    need("caption").setVisible(false);
    need("time").setVisible(false);
    need("blow").setVisible(true);
    need("enter").setVisible(true);
    need("enter").onTap([this] { warMap(data().getMapType()).enter(); });
}

void LegionWarFightNode::refreshNode() {
    LegionWarPrepareNode::refreshNode();
    // Lets onGetMapInfoFail() reach this stage when the map chosen by "enter" can't be loaded.
    observe(warMap(data().getMapType()));
}

void LegionWarFightNode::onGetMapInfoFail(int errorCode) {
    // A failure can mean that the stored result is out of date, so it is requested again. If the
    // legion is already known to be out, its own tip replaces the message for the error code.
    m_panel.request();
    if (data().isOut())
        g_scene->showTipByKey("LegionWar_out");
    else
        g_scene->handleErrorCode(errorCode);
}

// ---------------------------------------------------------------- the winners

LegionWarResultNode::LegionWarResultNode(ResponseWarPanel& panel) : ResponseWarStage(panel) {
    fileName = panel.getLayouts().result;
}

void LegionWarResultNode::initNode() {
    need("ranking").onTap([this] { m_panel.openRanking(); });
    // Optional, because the layout comes from the panel and may lack this node.
    if (Node* area = find("areaRanking")) area->onTap([this] { m_panel.openAreaRanking(); });
}

void LegionWarResultNode::refresh() {
    const std::vector<WarGroup>& legions = data().getGroupRank();
    // A place is a position in the sorted list, counted from 1, and not the rank itself. With two
    // legions, places 3 and 4 give an empty name, and the loop below hides their badges.
    const auto nameOf = [&legions](size_t place) { return place <= legions.size() ? legions[place - 1].name : ""; };
    need<Label>("winner").setString(nameOf(1));
    for (size_t place = 2; place <= 4; ++place) {
        Node& row = need("legion" + std::to_string(place));
        row.need<Label>("name").setString(nameOf(place));
        row.need("badge").setVisible(place <= legions.size());
    }
    if (auto* own = find<Company>("own")) own->show(ownWord(), getOwnColor());
    showWinners(m_panel.getWinners());
}
