/*
 * Runs the menu for one member, whose id stays fixed in m_args while his data is looked up again
 * at each use. It starts narrow, and showList widens it with the posts or the military ranks. A
 * tap on a row leads to appoint or appointMilitary, which check the player's rights before they
 * send a request. refresh keeps the open list current and closes the menu when the member has
 * left.
 */
#include "Legion/MemberControlPanel.h"

#include <algorithm>

#include "Grades/FamilyRatingManager.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "platform/Application.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(MemberControlPanel, "Family.MemberControlPanel");

MemberControlPanel::MemberControlPanel(Args args) : m_args(args) {
    fileName = "MenuScene/NodeUI/FamilyAdministration";
    maskOpacity = 0;
    isQuickExit = isBesideNode = true;
}

void MemberControlPanel::initNode() {
    need("look").onTap([this] {
        g_scene->openDialog("Player.RoleInfoPanel", {{"id", m_args.memberId}});
        close();
    });
    need("expel").onTap([this] { askToExpel(); });
    need("posts").onTap([this] { showList(List::Posts); });
    need("ranks").onTap([this] {
        const FamilyModel* family = FamilyManager::instance().getMyFamily();
        // Ranks need a legion whose rating id is at least 1. Without a legion the tap goes on to
        // showList, which then does nothing.
        if (family && family->getRatingData().getId() < 1) return g_scene->showTipByKey("family_Manipulate_9");
        showList(List::Ranks);
    });
    arrange();
}

// Places the menu beside the tapped point, and leaves room for the list of posts or ranks.
void MemberControlPanel::arrange() {
    const bool hasList = m_list != List::None;
    constexpr float kHeight = 230, kGap = 8, kBeside = 24, kNarrow = 138, kWide = 314;
    const Size size{hasList ? kWide : kNarrow, kHeight};
    m_csNode->setContentSize(size);
    need("list").setVisible(hasList);
    need<TabButton>("posts").setLight(m_list == List::Posts);
    need<TabButton>("ranks").setLight(m_list == List::Ranks);
    const Rect visible = Application::instance().visibleRect();
    // Reserves the wide size even while the menu is narrow, so that it doesn't jump sideways when
    // a list opens. If the right edge is at 1000, the menu starts at 678 at the latest (1000 - 8 -
    // 314).
    const float left = std::min(m_args.place.x + kBeside, visible.getMaxX() - kGap - kWide);
    // Centres the menu on the tap but keeps it on the screen. With the lower edge at 0, a tap at
    // 50 would give -65 and is raised to 8.
    const float foot = std::clamp(m_args.place.y - kHeight / 2, visible.y + kGap, visible.getMaxY() - kGap - kHeight);
    // `left` and `foot` are the corner, while the position is the middle of the menu.
    m_csNode->setPosition(left + size.width / 2, foot + size.height / 2);
}

void MemberControlPanel::refresh(const FamilyModel& family) {
    const FamilyMemberModel* member = family.getMember(m_args.memberId);
    if (!member) return close();
    // Kept for the questions in askToExpel and appoint.
    m_name = member->getName();
    if (m_list != List::None) showList(m_list);
}

void MemberControlPanel::showList(List list) {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    if (!family) return;
    // Stores the new list before arrange reads m_list, and tells a redraw of the same list from a
    // switch to the other.
    const bool isSame = std::exchange(m_list, list) == list;
    arrange();
    auto& view = need<ScrollView>("list.posts");
    // Must be read before the rows are cleared. It is restored only for the same list, so an
    // update doesn't scroll the player away from his place.
    const Vec position = view.getInnerPosition();
    view.clear();
    // Takes posts and ranks alike, since both have a name, holders and a limit.
    const auto add = [&](const auto& place, std::function<void()> choose) {
        const auto row = Layout::load("MenuScene/NodeUI/FamilyPostItem");
        row->need<Label>("text").setRichText(
            Serialize::format("family_postHolders", place.name, place.holders, place.limit));
        row->onTap(std::move(choose));
        row->setCareful();
        view.pushNode(row);
    };
    // The tap handlers run after the loop has ended, so they hold copies of the title or the rank.
    if (list == List::Posts) {
        for (const FamilyModel::Post& post : family->getTitleList())
            add(post, [this, title = post.title] { appoint(title); });
    } else {
        for (const FamilyModel::Military& rank : family->getMilitaryList())
            add(rank, [this, rank] { appointMilitary(rank); });
    }
    if (isSame) view.setInnerPosition(position);
}

void MemberControlPanel::askToExpel() {
    const FamilyMemberModel* self = FamilyManager::instance().getMySelfMemeberInfo();
    if (self && self->hasPower(FamilyPower::kKickOff, {.target = m_args.memberId}) == FamilyGrant::kAllowed) {
        g_scene->openDialog<CostConfirmPanel>({
            .simple = Serialize::format("family_askExpel", Label::escape(m_name)),
            .okHandler =
                [id = m_args.memberId] {
                    // The handler holds a copy of the id instead of the menu, which closes as soon
                    // as the question is open.
                    if (id == GamePlayer::instance().getPlayerID()) return g_scene->showTipByKey("family_Manipulate_1");
                    FamilyManager::instance().onMemberKickOffRequest(id);
                },
        });
    } else {
        g_scene->showTipByKey("family_Manipulate_2");
    }
    close();
}

void MemberControlPanel::appoint(FamilyTitle title) {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    const FamilyMemberModel* self = family ? family->getSelfMemberInfo() : nullptr;
    const FamilyAction action{.target = m_args.memberId, .post = title};
    const FamilyGrant grant = self ? self->hasPower(FamilyPower::kAppoint, action) : FamilyGrant::kNotApplicable;
    // Copies the action and the title but not the menu, so the question can call it later.
    const auto request = [=] { FamilyManager::instance().onMemberAppointRequest(action.target, title); };
    if (grant != FamilyGrant::kAllowed) {
        // A player without a member record gets kNotApplicable and thus the second text.
        g_scene->showTipByKey(grant == FamilyGrant::kDenied ? "family_Manipulate_5" : "family_Manipulate_6");
        close();
    } else if (title == FamilyTitle::kMengZhu) {
        // Handing over the leadership needs a confirmation. This case comes before the test of the
        // limit, so a post that is already held doesn't block it.
        g_scene->openDialog<CostConfirmPanel>(
            {.simple = Serialize::format("family_Manipulate_3", Label::escape(m_name)), .okHandler = request});
    } else if (family->isReachTitleLimit(title)) {
        g_scene->showTipByKey("family_Manipulate_4");
    } else {
        request();
    }
}

void MemberControlPanel::appointMilitary(const FamilyModel::Military& rank) {
    // The right is tested before the free places. The counts in `rank` are those of the moment
    // when the row was built, and refresh builds the rows anew.
    if (!FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kAppointMilitary))
        g_scene->showTipByKey("family_Manipulate_8");
    else if (rank.holders >= rank.limit)
        g_scene->showTipByKey("family_Manipulate_7");
    else
        FamilyRatingManager::instance().onGetMilltaryRequest(m_args.memberId, rank.rank);
    // Closes after a refusal as well as after a request.
    close();
}
