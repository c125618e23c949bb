/*
 * Builds the office dialog with its three tabs, the page that lists the offices, and the dialog in
 * which a salary or an office box is taken. The views keep no copy of the reward state: refresh()
 * reads it from MatchManager, and the manager's notices run refresh() again. Taking a reward goes
 * from the button to a request in MatchManager. Only its notice leads to showPay(), which shows
 * the reward and closes the dialog.
 */
#include "Match/MatchOfficePanel.h"

#include <algorithm>
#include <ranges>

#include "Elements/Backgrounds.h"
#include "Elements/Marks.h"
#include "Item/ItemRow.h"
#include "Match/MatchTier.h"
#include "RewardItem.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchingConfig.h"

REGISTER_DIALOG(MatchOfficePanel, "Match.MatchOfficePanel");
REGISTER_DIALOG(MatchOfficeBoxPanel, "Match.MatchOfficeBoxPanel");
REGISTER_VIEW(MatchingLevelListLookPanel, "Match.MatchingLevelListLookPanel");

namespace {
// The tier is 0 until the server has sent it. Raising it to 1 gives the callers an office that the
// list contains.
int ownTier() { return std::max(1, MatchManager::instance().getRankLv()); }
RewardList payOf(int tier, bool isSalary) {
    const MatchingConfig& row = MatchTier::rowOf(tier);
    return rewardsOf(isSalary ? row.per_diem : row.office_box);
}
}  // namespace

void MatchOfficePanel::initNode() {
    const auto addTab = [this](const char* tab, const char* page) {
        // The handler keeps only the pointer `page`, so the text must live as long as the tab. The
        // string literals below do.
        addTabButton(tab, need(tab), [this, page] { return openTabNode(page) != nullptr; });
    };
    addTab("tep1", "Match.MatchingLevelListLookPanel");
    addTab("tep2", "Match.MatchingLevelListRewardPanel");
    addTab("tep3", "Match.MatchingLevelListRechargePanel");
    HelpTips::explainOnTap(need("help"), Serialize::text("guanzhi_help"));
    // Must come after the addTab() calls, because it selects one of the tabs that they add.
    selectTabButton("tep1");
}

// ---------------------------------------------------------------- all offices

void MatchingLevelListLookPanel::initNode() {
    // ownTier() is read at the tap, not when the page is built, so the dialog opens with the tier
    // that the player has by then.
    const auto openSalary = [] { g_scene->openDialog<MatchOfficeBoxPanel>({.level = ownTier(), .isSalary = true}); };
    need("boxGet").onTap(openSalary);
    need("salary").onTap(openSalary);
}

void MatchingLevelListLookPanel::onEnter() {
    NodeUI::onEnter();
    observe(MatchManager::instance());
    // Shows what the manager knows already. Later replies reach refresh() through the observer.
    refresh();
}

void MatchingLevelListLookPanel::refresh() {
    MatchTier::show(*this, ownTier());
    need<Crest>("ground").setQuality(MatchTier::rowOf(ownTier()).matching_area);
    const bool isGot = MatchManager::instance().isGotDailyReward();
    need<Chest>("boxGet").setState(isGot ? Chest::State::Taken : Chest::State::Ready);
    need<Button>("salary").setEnabledLook(!isGot);
    // The rows run from the highest tier down to 1, so the player's row is at place
    // kMaxMatchRankLv + 1 - tier, counted from 1. With 10 tiers and tier 8, the rows begin 10, 9,
    // 8, and 10 + 1 - 8 = 3.
    showRows<MatchOfficeItemView>(need("tray.ScrollView"),
                                  std::views::iota(1, kMaxMatchRankLv + 1) | std::views::reverse)
        .openAt(kMaxMatchRankLv + 1 - ownTier());
}

void MatchOfficeItemView::initNode() {
    // Reads m_tier at the tap, so the handler stays right when setModel() gives the row another
    // tier. isSalary keeps its default false, which selects the box.
    need("Box").onTap([this] { g_scene->openDialog<MatchOfficeBoxPanel>({.level = m_tier}); });
}

void MatchOfficeItemView::setModel(int tier) {
    m_tier = tier;
    const MatchingConfig& row = MatchTier::rowOf(tier);
    const bool isOwn = tier == ownTier();
    need<ThemeBox>("bg").setLook(isOwn ? Look::ListRowSelected : Look::ListRow);
    MatchTier::show(*this, tier);
    need<Label>("marquis").setColorId(isOwn ? "G2" : "A0");
    need<Label>("describe1").setRichText(row.comment1);
    // The table marks a missing second comment with an empty text or with "0". Both hide the title
    // and clear the label.
    const bool hasMore = !row.comment2.empty() && row.comment2 != "0";
    need("dtitle").setVisible(hasMore);
    need<Label>("describe2").setRichText(hasMore ? row.comment2 : "");
    const MatchManager& match = MatchManager::instance();
    auto& box = need<Chest>("Box");
    box.setVisible(!row.office_box.empty());
    // A box that is neither ready nor taken is drawn closed, for example that of an office the
    // player hasn't reached.
    box.setState(match.canPickUpLevelReward(tier) ? Chest::State::Ready
                 : match.hasGotLevelReward(tier)  ? Chest::State::Taken
                                                  : Chest::State::Closed);
}

// ---------------------------------------------------------------- salary and boxes

MatchOfficeBoxPanel::MatchOfficeBoxPanel(Args args) : m_isSalary(args.isSalary), m_own(ownTier()), m_tier(args.level) {
    fileName = "MenuScene/NodeUI/MatchingLevelBox";
}

void MatchOfficeBoxPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_isSalary ? "Match_salary" : "Match_officeBox"));
    need("left").onTap([this] { changeTier(-1); });
    need("right").onTap([this] { changeTier(1); });
    // The conditions are checked again at the tap, so a reward that is already taken sends no
    // request.
    need("button").onTap([this] {
        MatchManager& match = MatchManager::instance();
        if (m_isSalary && !match.isGotDailyReward())
            match.onPickUpDailyRewardRequest();
        else if (!m_isSalary && match.canPickUpLevelReward(m_tier))
            match.onPickUpLevelRewardRequest(m_tier);
    });
    refresh();
    observe(MatchManager::instance());
}

// Shows the salary of the player's own office, or of the office directly below or above it.
void MatchOfficeBoxPanel::changeTier(int step) {
    // With own tier 5 the range is 4 to 6, and with own tier 1 it is 1 to 2. At the highest tier
    // it ends at that tier. m_own is at least 1 because it comes from ownTier().
    m_tier = std::clamp(m_tier + step, std::max(1, m_own - 1), std::min(kMaxMatchRankLv, m_own + 1));
    refresh();
}

void MatchOfficeBoxPanel::refresh() {
    const MatchManager& match = MatchManager::instance();
    Node &left = need("left"), &right = need("right");
    left.setVisible(m_isSalary);
    right.setVisible(m_isSalary);
    // These are the same limits as in changeTier(). An arrow turns grey where a further step would
    // leave m_tier unchanged.
    left.setGray(m_tier <= std::max(1, m_own - 1));
    right.setGray(m_tier >= std::min(kMaxMatchRankLv, m_own + 1));
    MatchTier::show(*m_csNode, m_tier);
    auto& rewards = need<ItemRow>("rewards");
    rewards.show(payOf(m_tier, m_isSalary));
    constexpr float kRoom = 430;
    ViewUtil::shrinkToWidth(rewards, kRoom);

    // A salary is open for the player's own tier only. Boxes go by the highest tier ever, so a
    // player who has fallen from 7 to 5 can still open the page of box 7 with its button.
    const bool isOpen = m_isSalary ? m_tier == m_own : m_tier <= match.getMaxRankLvInHistory();
    const bool isGot = m_isSalary ? match.isGotDailyReward() : match.hasGotLevelReward(m_tier);
    auto& button = need<Button>("button");
    button.setVisible(isOpen);
    button.setEnabledLook(!isGot);
    button.setString(Serialize::text(isGot ? "Match_taken" : "Match_take"));
    // Takes the place of the button: exactly one of the two is visible, depending on isOpen.
    auto& condition = need<Label>("condition");
    condition.setVisible(!isOpen);
    condition.setString(Serialize::format(m_isSalary ? "Match_salaryOf" : "Match_boxOf", MatchTier::nameOf(m_tier)));
}

void MatchOfficeBoxPanel::showPay() {
    // The scene shows the reward, not this dialog, which closes right afterwards.
    g_scene->showReward(payOf(m_tier, m_isSalary));
    close();
}
