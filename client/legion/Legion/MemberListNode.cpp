/*
 * Lists the legion's members and opens the menu for the one that is tapped. MemberListNode copies
 * the members out of FamilyManager and turns each into an Info for a row. A tap travels back from
 * the row through its callback to choose, which marks the member and opens MemberControlPanel.
 * While that menu is open the list only updates the members it already shows, and it is loaded
 * afresh once a dialog closes.
 */
#include <functional>
#include <ranges>

#include "Legion/FamilyManager.h"
#include "Legion/MemberControlPanel.h"
#include "Looks/PlayerPictures.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/ServerDate.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

// One row of the list. It knows nothing of the menu and only reports the member's id and the place
// of the tap.
class FamilyMemberItemView : public NodeView {
public:
    struct Info {
        FamilyMemberModel member;
        bool isChosen = false;
    };
    explicit FamilyMemberItemView(std::function<void(int64_t id, Vec place)> choose);
    void setModel(const Info& info);

protected:
    void initNode() override;

private:
    std::function<void(int64_t, Vec)> m_choose;
    // The member shown now. The tap handler reads it at the time of the tap, so the row can be
    // given another model.
    int64_t m_id = 0;
};

// The list of the legion's members. A tap on a member opens MemberControlPanel.
class MemberListNode : public NodeView, public FamilyObserver {
public:
    MemberListNode() { fileName = "MenuScene/NodeUI/FamilyPeople"; }

protected:
    void refreshNode() override;

private:
    void onMyFamilyChange() override;
    void choose(int64_t id, Vec place);

    // Copies in the order on screen, which may lag behind the legion's own list while the menu is
    // open.
    std::vector<FamilyMemberModel> m_members;
    // Stays set after the menu has closed, so the row remains marked. It is 0 before the first
    // tap.
    int64_t m_chosen = 0;
};
REGISTER_VIEW(MemberListNode, "Family.MemberListNode");

namespace {

// Returns how long the member has been offline, as a text. A month has 30 days.
std::string awayText(int64_t since) {
    // Divisions round down: 7199 seconds are 1 hour, and 100 days are 3 months. From 360 days on
    // (12 * 30) a fixed text is shown. A time slightly ahead of the server's gives a negative
    // difference and falls under the first case.
    constexpr int64_t kMinute = 60, kHour = 3600, kMonth = 30 * kDaySeconds;
    const int64_t seconds = serverTime() - since;
    if (seconds < kMinute) return Serialize::text("family_MemberItem_2");
    if (seconds < kHour) return Serialize::format("family_minutesAgo", seconds / kMinute);
    if (seconds < kDaySeconds) return Serialize::format("family_hoursAgo", seconds / kHour);
    if (seconds < kMonth) return Serialize::format("family_daysAgo", seconds / kDaySeconds);
    if (seconds < 12 * kMonth) return Serialize::format("family_monthsAgo", seconds / kMonth);
    return Serialize::text("family_MemberItem_1");
}

}  // namespace

FamilyMemberItemView::FamilyMemberItemView(std::function<void(int64_t, Vec)> choose) : m_choose(std::move(choose)) {
    fileName = "MenuScene/NodeUI/FamilyPeopleList";
}

void FamilyMemberItemView::initNode() {
    need("row").setTouch({.onEnded = [this](const Touch& touch) { m_choose(m_id, touch.location); }});
    need("row").setCareful();
}

void FamilyMemberItemView::setModel(const Info& info) {
    const FamilyMemberModel& member = info.member;
    m_id = member.getId();
    need<ThemeBox>("row").setLook(info.isChosen ? Look::ListRowSelected : Look::ListRow);
    setPlayerIconNodeImage(need<Sprite>("icon"), member.getIcon(), member.getName());
    const bool isSelf = m_id == GamePlayer::instance().getPlayerID();
    const auto show = [&](const char* name, const std::string& text, const char* color) {
        auto& label = need<Label>(name);
        label.setString(text);
        // The player's own row takes one colour for all these labels, whatever colour was passed.
        label.setColorId(isSelf ? "G2" : color);
    };
    show("name", member.getName(), "A0");
    show("level", "Lv." + std::to_string(member.getLevel()), "A0");
    show("post", member.getTitleDesc(), "A0");
    // Set without `show`, so the rank keeps its colour in the player's own row too.
    need<Label>("military").setString(member.getMilitaryDesc());
    show("contribution", Serialize::fill("%d", member.getContribution()), "New2");
    show("vitality", Serialize::fill("%d", member.getVitality()), "New2");
    show("score", Serialize::fill("%d", member.getScore()), "New2");
    need<Label>("state").setString(member.isOnline() ? Serialize::text("family_online")
                                                     : awayText(member.getLastOnlineTime()));
    need<Label>("state").setColorId(member.isOnline() ? "G2" : "Gray");
}

void MemberListNode::refreshNode() {
    observe(FamilyManager::instance());
    // Catches up on the changes that were held back while the menu was open.
    listen(dialog_close, [this](Dialog*) { onMyFamilyChange(); });
    onMyFamilyChange();
}

// While the menu is open, every member keeps his row, because the menu is beside the row of its member.
void MemberListNode::onMyFamilyChange() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    if (family && g_scene->getDialog<MemberControlPanel>()) {
        for (FamilyMemberModel& member : m_members) {
            // A member who has left keeps his old data and his row, and new members don't appear
            // yet. Removing or adding rows here would move the others away from the menu.
            if (const FamilyMemberModel* current = family->getMember(member.getId())) member = *current;
        }
    } else {
        // Without a legion the list becomes empty.
        m_members = family ? family->getMemberList() : std::vector<FamilyMemberModel>();
    }
    const auto infoOf = [this](const FamilyMemberModel& member) {
        return FamilyMemberItemView::Info{.member = member, .isChosen = member.getId() == m_chosen};
    };
    showRows<FamilyMemberItemView>(need("list"), m_members | std::views::transform(infoOf),
                                   [this](int64_t id, Vec place) { choose(id, place); });
}

void MemberListNode::choose(int64_t id, Vec place) {
    m_chosen = id;
    // Runs before the menu opens, so the list is still loaded in full and the chosen row is
    // marked. From then on the rows stay in place.
    onMyFamilyChange();
    g_scene->openDialog<MemberControlPanel>({.memberId = id, .place = place});
}
