/*
 * Shows two things that arrive independently. The emperor comes from OfficialManager, is drawn at
 * once on entering and again whenever the offices change. The lords are requested on entering and
 * fill the list when throne_rank_info delivers the reply, so the list never has to wait for the
 * emperor or the other way round.
 */
#include "Looks/PlayerPictures.h"
#include "NodeUI.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialManager.h"
#include "Rank/RankItemViews.h"
#include "Rank/RankManager.h"
#include "Registry.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// The throne (皇位): the emperor, and below him the lords with the highest tiers in the ranked match.
class ThronePanel : public NodeUI, public OfficialObserver {
public:
    ThronePanel() { fileName = "MenuScene/NodeUI/KingPalaceThrone"; }
    void onEnter() override {
        NodeUI::onEnter();
        introduceEmperor(need("emperor"));
        observe(OfficialManager::instance());
        // The listener has to be in place before the request below, so that its answer can't be
        // missed.
        listen(throne_rank_info, &ThronePanel::showLords);
        RankManager::instance().onThroneRankRequest();
        refresh();
    }

private:
    // While the throne is empty, the figure, the title and the family are hidden, but the name
    // stays visible because it carries the text that there is no emperor.
    void refresh() {
        const OfficialManager& court = OfficialManager::instance();
        const bool isHeld = court.isHaveEmperor();
        const msg::msgemperor& emperor = court.getCountryInfor();
        need("emperor").setVisible(isHeld);
        for (const char* word : {"title", "family"}) need(word).setVisible(isHeld);
        constexpr int kRobes = 102;  // the emperor's robes, whatever his own figure is
        setPlayerFigure(need<Sprite>("emperor"), kRobes);
        need<Label>("name").setString(isHeld ? emperor.name() : Serialize::text("Palace_noEmperor"));
        need<Label>("family").setString(emperor.group_name());
        constexpr float kPlate = 420;
        fitPlate(*this, kPlate);
        for (const char* banner : {"country1", "country2"}) need<Label>(banner).setString(court.getCountryName());
    }
    void showLords(const msg::msgs11600& reply) {
        // The rows get their own copy of the entries, so they don't depend on how long the reply
        // lives.
        showRows<RankOfficeItemView>(need("scrollView"),
                                     std::vector<msg::msgrankrank>(reply.rank_list().begin(), reply.rank_list().end()));
    }

    void onGetOfficialInfo() override { refresh(); }
    void onModifyOfficial(OfficialSearchType) override { refresh(); }
};

REGISTER_VIEW(ThronePanel, "Throne.ThronePanel");
