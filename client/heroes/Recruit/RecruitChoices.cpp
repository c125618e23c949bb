/*
 * Lets the player choose a country for draws or for a card pack, and shows the reward boxes of the
 * draw score. The country dialog keeps the marked country in its arguments until confirm() hands
 * it to the handler. The card pack dialog reuses that marking, but opens every country and sends
 * the choice to RecruitManager itself. The box dialog observes RecruitManager, which supplies its
 * boxes and score.
 */
#include "Recruit/RecruitChoices.h"

#include "Bag/OwnedNote.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/heroes/RecruitTables.h"

REGISTER_DIALOG(SelectCountryPanel, "Recruit.SelectCountryPanel");
REGISTER_DIALOG(SelectFavourCardPanel, "Recruit.SelectFavourCardPanel");
REGISTER_DIALOG(RecruitRewardPanel, "Recruit.RecruitRewardPanel");

SelectCountryPanel::SelectCountryPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/HeroRecruitChange";
}

void SelectCountryPanel::initNode() {
    for (int country = Country::kShuGuo; country <= Country::kQunXiong; ++country)
        need("node" + std::to_string(country)).onTap([this, country] { select(country); });
    need("surebutton").onTap([this] { confirm(); });
    refresh();
}

void SelectCountryPanel::confirm() {
    if (m_args.handler) m_args.handler(m_args.country);
    close();
}

// A tap on a locked country that has a table row shows the conditions and leaves the earlier
// choice marked.
void SelectCountryPanel::select(int country) {
    const auto row = CountryConfig::find(country);
    if (!isOpen(country) && row)
        return void(g_scene->showTips(Serialize::format("Recruit_countryLocked", row->card_num.second,
                                                        HeroUtil::CountryName(row->card_num.first), row->day)));
    m_args.country = country;
    refresh();
}

// isOpen() is virtual, so the card pack dialog hides "zhezhao" for all countries.
void SelectCountryPanel::refresh() {
    for (int country = Country::kShuGuo; country <= Country::kQunXiong; ++country) {
        const Node& node = need("node" + std::to_string(country));
        node.need("choose").setVisible(country == m_args.country);
        node.need("zhezhao").setVisible(!isOpen(country));
    }
}

// The empty arguments mark country 1 at first. No handler is needed, because confirm() is
// overridden.
SelectFavourCardPanel::SelectFavourCardPanel() : SelectCountryPanel({}) {
    fileName = "GameScene/NodeUI/HeroRecruitHeroChoose";
}

void SelectFavourCardPanel::initNode() {
    SelectCountryPanel::initNode();
    for (int country = Country::kShuGuo; country <= Country::kQunXiong; ++country)
        showOwned(need("node" + std::to_string(country) + ".owned"), getOwnedWarning(packOf(country)));
}

void SelectFavourCardPanel::confirm() {
    // The country is read when this runs, so it is the one marked at that moment.
    const auto take = [this] {
        RecruitManager::instance().onRecruitFavoursRequest(m_args.country);
        close();
    };
    // An empty warning means there is nothing to ask. Otherwise the request waits for the OK of a
    // second dialog, and this one stays open behind it.
    if (getOwnedWarning(packOf(m_args.country)).empty()) return take();
    openDialog<ConfirmPanel>({.text = Serialize::text("Recruit_packOwned"), .okHandler = take});
}

void RecruitRewardPanel::initNode() {
    RewardBoxesPanel::initNode();
    need<Label>("title").setString(Serialize::text("Recruit_box"));
}

void RecruitRewardPanel::onGetTurnBox() {
    need<Label>("number").setString(Serialize::text("Recruit_score") + " " +
                                    std::to_string(RecruitManager::instance().getBoxRewardScore()));
    RewardBoxesPanel::onGetTurnBox();
}

std::shared_ptr<RewardBoxView> RecruitRewardPanel::createItemView(const RewardBox& box) {
    return create<RecruitRewardItemView>(RewardBoxView::Args{.box = box});
}

// This just sends the request. The boxes change when the reply has reached the manager and it
// notifies its observers.
void RecruitRewardItemView::onPickUpBtnClick() { RecruitManager::instance().onGetBoxRewardRequest(getBox().id); }
