/*
 * Shows the champion of the own server and those of other servers, and lets the player like them.
 * The champions belong to CompetitionManager: the views keep only a role id and look the champion
 * up again when they need his state. A tap on a heart sends a request, and the heart changes only
 * when onSupportPlayer() reports back. The tab redraws its two parts separately, through
 * onHonorInfo() and onHonorInfos().
 */
#include "NodeUI.h"
#include "NodeView.h"
#include "Palace/WinnerCard.h"
#include "Registry.h"
#include "Serialize.h"
#include "Tournament/CompetitionManager.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

namespace {

// A champion of the tournament, with a button to like him.
class HonorItemView : public NodeView, public CompetitionObserver {
public:
    // Both layouts must have the child `stand`, since the rest of the class works on that node
    // alone.
    explicit HonorItemView(bool isOwnServer = false) {
        fileName =
            isOwnServer ? "MenuScene/NodeUI/KingPalaceCompetitionWinner" : "MenuScene/NodeUI/KingPalaceCompetitionItem";
    }
    void onEnter() override {
        NodeView::onEnter();
        observe(tournament());
    }
    void setModel(const CompetitionChampion& champion, int index = 1) {
        constexpr float kStep = 18;
        m_roleId = champion.roleId;
        WinnerCard::show(stand(), champion.roleId, champion.roleName, champion.icon);
        // The champions stand on rocks. Every second rock is lower.
        stand().setPlacement({.top = index % 2 == 0 ? kStep : 0});
        stand().need<Art>("rock").setMirrored(index % 2 == 0);
        showHeart();
    }

protected:
    void initNode() override {
        stand().need("xin").onTap([this] {
            // The state is read at the time of the tap, so a champion who has been liked since he
            // was drawn, or who is no longer known, causes no request.
            const CompetitionChampion* champion = tournament().findHonor(m_roleId);
            if (champion && champion->canLike()) tournament().onSupportPlayerRequest(m_roleId);
        });
    }

private:
    Node& stand() const { return need("stand"); }
    void showHeart() {
        const CompetitionChampion* champion = tournament().findHonor(m_roleId);
        // A champion who can't be found gets the same heart as one who has been liked.
        WinnerCard::showHeart(stand(),
                              champion && champion->canLike() ? WinnerCard::Heart::kFree : WinnerCard::Heart::kGiven);
    }
    void onSupportPlayer(int64_t roleId) override {
        // Each view that observes the manager hears of the like, so a view must ignore those for
        // other champions.
        if (roleId != m_roleId) return;
        showHeart();
        WinnerCard::thank(stand());
    }

    int64_t m_roleId = 0;
};
REGISTER_VIEW(HonorItemView, "Competition.HonorItemView");

}  // namespace

// The hall of honour (荣誉殿) with the champions of the tournament, a tab of PalacePanel. CompetitionManager requests
// the champions when PalacePanel opens.
class HonorTab : public NodeUI, public CompetitionObserver {
public:
    HonorTab() { fileName = "MenuScene/NodeUI/KingPalaceCompetition"; }
    void onEnter() override {
        NodeUI::onEnter();
        observe(tournament());
        // Draws what the manager already knows, as the replies may have arrived before this tab
        // was entered.
        onHonorInfo();
        onHonorInfos();
        // Lets update() run in each frame, so that the arrows follow the list while it scrolls.
        scheduleUpdate();
    }

protected:
    void initNode() override {
        HelpTips::explainOnTap(need("wenhao"), Serialize::text("Competition_HonorTab_1"));
        need("before").onTap([this] { need<ScrollView>("scrollView").turnPage(-1); });
        need("more").onTap([this] { need<ScrollView>("scrollView").turnPage(1); });
    }
    void onHonorInfo() override {
        const CompetitionChampion& champion = tournament().getHonors();
        const bool isThere = champion.roleId > 0;
        need("noone1").setVisible(!isThere);
        need("winer1").setVisible(isThere);
        if (!isThere) return;
        // The view is created for the first champion and then used again. The node `winer1` holds
        // it, and m_winner only points to it.
        if (!m_winner) {
            m_winner = &need("winer1").add(create<HonorItemView>(true));
            m_winner->setPlacement({});
        }
        m_winner->setModel(champion);
    }
    void onHonorInfos() override {
        need("noone2").setVisible(tournament().getOtherHonors().empty());
        // The last argument goes to the constructor of HonorItemView and selects the layout for
        // other servers.
        showRows<HonorItemView>(need("scrollView"), tournament().getOtherHonors(), false);
    }
    void update(float) override { showMore(); }

private:
    // Shows arrows if there are more champions to the left or right. The usual shadow at the edge of a list would
    // darken the sky in the background.
    void showMore() {
        constexpr float kNearly = 4;
        const auto& row = need<ScrollView>("scrollView");
        // The position is 0 at the left end and falls as the list scrolls on. With 900 of content
        // in a view of 600, a position of -100 shows both arrows. At -300 the right edge is at
        // 600, which isn't beyond 604, so `more` disappears.
        const float left = row.getInnerPosition().x;
        need("before").setVisible(left < -kNearly);
        need("more").setVisible(left + row.getInnerSize().width > row.getContentSize().width + kNearly);
    }

    HonorItemView* m_winner = nullptr;
};
REGISTER_VIEW(HonorTab, "Competition.HonorTab");
