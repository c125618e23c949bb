/*
 * Shows the recruiting hall and turns taps into draws, country choices and reward boxes. The panel
 * stores no counters: refresh() reads them from RecruitManager and redraws everything, after each
 * notification and after events such as a new day. A tap on a draw checks tokens or asks for
 * diamonds before the request is sent. The drawn heroes come back through onRecruitCard(), which
 * opens the view with the cards. While that view is open, refresh() does nothing, and recruit_end
 * catches up on it.
 */
#include "Recruit/RecruitPanel.h"

#include <algorithm>
#include <array>

#include "Bag/DepotManager.h"
#include "Elements/Marks.h"
#include "Item/ItemNodes.h"
#include "Pictures/ThemePeople.h"
#include "Player/GamePlayer.h"
#include "Recruit/RecruitChoices.h"
#include "Recruit/RecruitView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroUtil.h"

REGISTER_DIALOG(RecruitPanel, "Recruit.RecruitPanel");

namespace {

// The heroes above the prices, by country. They show what the player can expect: the chance to draw one of the most
// famous heroes is 1 in 18,000 or less.
using Heroes = std::array<int, 3>;
// The row is the number of the country minus 1, so both tables need a row for each country, in the
// order of their numbers.
constexpr Heroes kCommon[] = {{10011, 10012, 10010},
                              {10062, 10067, 10066},
                              {10111, 10112, 10110},
                              {10159, 10160, 10155}},
                 kSpecial[] = {
                     {10007, 10006, 10005}, {10058, 10056, 10055}, {10109, 10106, 10105}, {10182, 10156, 10158}};

void showHeroes(const Node& stage, const std::string& group, const Heroes& heroes) {
    constexpr float kScales[] = {0.72f, 0.72f, 0.87f};  // the third hero stands in front
    for (size_t i = 0; i < heroes.size(); ++i)
        stage.need<Art>(group + std::to_string(i + 1)).setArt({.name = faceOfHero(heroes[i]).art, .scale = kScales[i]});
}

}  // namespace

RecruitPanel::RecruitPanel() {
    fileName = "GameScene/NodeUI/HeroRecruitHero";
    openSound = "Recruit_Open.mp3";
}

void RecruitPanel::initNode() {
    // The hall has no name of its own here, so it is found as the parent of one of its buttons.
    Node& stage = *need("free").getParent();
    fitHall();
    // "recruit3" and "free" start the same kind of draw. refresh() shows one or the other, and
    // onRecruitBtnClick() decides whether it costs anything.
    constexpr std::pair<const char*, ExtractType> kDraws[] = {{"recruit1", ExtractType::kSingleCommon},
                                                              {"recruit2", ExtractType::kMultiCommon},
                                                              {"recruit3", ExtractType::kSingleSpecial},
                                                              {"free", ExtractType::kSingleSpecial},
                                                              {"recruit4", ExtractType::kMultiSpecial}};
    for (const auto& [child, type] : kDraws) stage.need(child).onTap([this, type] { onRecruitBtnClick(type); });
    need("close").onTap([this] { close(); });
    stage.need("change").onTap([this] { chooseCountry(); });
    stage.need("mingjianglu").onTap([] { g_scene->openDialog("HeroRecruitListPanel"); });
    stage.need("box").onTap([this] { openDialog<RecruitRewardPanel>(); });
    // Until the fortune is full, a tap shows how to increase it.
    stage.need("favours").onTap([this] {
        if (RecruitManager::instance().getFavours() < kMaxFavoursValue)
            return need("luckyhelp").getTouch()->onEnded({});
        checkFavours();
    });
    constexpr std::pair<const char*, const char*> kHelps[] = {{"help", "wanneng_suipian_help_tips"},
                                                              {"luckyhelp", "recruit_lucky_help"}};
    for (const auto& [child, text] : kHelps) HelpTips::explainOnTap(need(child), Serialize::text(text));
    refresh();
    observe(RecruitManager::instance());
}

void RecruitPanel::setContentSize(Size size) {
    Dialog::setContentSize(size);
    // Before the layout is loaded there is no hall to fit. initNode() fits it once the nodes
    // exist.
    if (m_csNode) fitHall();
}

// On narrow screens, the hall is smaller, so that all of it is visible.
void RecruitPanel::fitHall() { ViewUtil::shrinkToWidth(*need("free").getParent(), getContentSize().width); }

void RecruitPanel::initListener() {
    // The view closes before it sends this event, so refresh() is no longer held back and shows
    // the values of the draw. The card pack is offered now and not on top of the cards.
    listen(recruit_end, [this] {
        refresh();
        checkFavours();
    });
    // The discount for drawing ten heroes is available once a day.
    listen(day_passed_withoutnet, [this] { refresh(); });
    // The number of tokens decides which of the common draws can be paid.
    listen(item_zml_changed, [this] { refresh(); });
}

void RecruitPanel::onOpen() {
    Dialog::onOpen();
    // The fortune may have been full before the panel was opened, for example if the player closed
    // the choice without taking a pack.
    checkFavours();
    EventDispatcher::instance().dispatcher(recruit_panel_animate_end);
}

void RecruitPanel::checkFavours() {
    if (RecruitManager::instance().getFavours() >= kMaxFavoursValue) openDialog<SelectFavourCardPanel>();
}

void RecruitPanel::chooseCountry() {
    openDialog<SelectCountryPanel>({
        .country = RecruitManager::instance().getCountry(),
        .handler =
            [this](int country) {
                // The manager has to know the country first, because refresh() reads it from
                // there.
                RecruitManager::instance().setCountry(country);
                refresh();
            },
    });
}

// Common draws are paid with tokens and are refused with a tip if there are too few. Special draws
// go through the diamond dialog, except for a single one whose waiting time is over.
void RecruitPanel::onRecruitBtnClick(ExtractType type) {
    RecruitManager& recruit = RecruitManager::instance();
    const int country = recruit.getCountry();
    // This is the same price that refreshPrices() shows, with the discount already taken off.
    const int64_t price = recruit.getRecruitCost(type).count;
    if (type == ExtractType::kSingleCommon || type == ExtractType::kMultiCommon) {
        if (recruit.getRecruitmentOrder() >= price)
            recruit.onRecruitCommonRequest(country, type);
        else
            g_scene->showTipByKey("Recruit_noTokens");
        return;
    }
    // Country and type are copied, so the draw keeps the values of the tap even if the player
    // confirms later. The panel itself isn't captured, so the request doesn't depend on it.
    const auto ask = [country, type] { RecruitManager::instance().onRecruitSpecialRequest(country, type); };
    // The free draw sends the same request as a paid one, without asking for diamonds.
    if (type == ExtractType::kSingleSpecial && recruit.getLeftTime() == 0) return ask();
    const std::string& title =
        Serialize::text(type == ExtractType::kSingleSpecial ? "Recruit_title" : "Recruit_special");
    GamePlayer::instance().costDiamond({.cost = price, .okHandler = ask, .title = title, .desc = title});
}

void RecruitPanel::onRecruitCard(const std::vector<HeroCard>& heroes, ExtractType type) {
    // The place on the screen where the fragments for heroes already owned will fly to. It is in
    // world coordinates, because the view converts it for the scene.
    const Vec pieces = need("equipSpall").worldBox().getCenterXY();
    // The view has to be opened during this call: right after it, the manager looks for the view
    // to decide whether the draw is over.
    g_scene->openDialog<RecruitView>({.particle = pieces}).showExtractEffect(heroes, type);
}

void RecruitPanel::refreshPrices() {
    const Node& stage = *need("free").getParent();
    // The numbers are those of ExtractType and also end the names of the buttons. Types 1 and 2
    // take tokens.
    for (int type = 1; type <= 4; ++type) {
        const RewardItem price = RecruitManager::instance().getRecruitCost(static_cast<ExtractType>(type));
        auto& button = stage.need<Button>("recruit" + std::to_string(type));
        const bool takesTokens = type <= 2;
        showPrice(button, price);
        // With 3 tokens and a price of 10, the button is marked as not payable. Special draws stay
        // payable here, as diamonds are dealt with after the tap.
        const bool isPayable = !takesTokens || RecruitManager::instance().getRecruitmentOrder() >= price.count;
        button.setPayable(isPayable);
        if (!isPayable) button.need<Label>("price").setColorId("R0");
    }
    stage.need("recruit4.VIPdiscount").setVisible(RecruitManager::instance().isCanDiscount(ExtractType::kMultiSpecial));
}

// Also runs every second while the free draw is being waited for, which keeps the countdown going.
void RecruitPanel::refresh() {
    if (g_scene->getDialog<RecruitView>()) return;  // the new values appear after the cards
    const RecruitManager& recruit = RecruitManager::instance();
    const Node& stage = *need("free").getParent();
    refreshPrices();
    const int64_t left = recruit.getLeftTime();
    // At 0 seconds the free button appears; above 0, the paid button and the countdown take its
    // place.
    stage.need("free").setVisible(left == 0);
    for (const char* child : {"recruit3", "cooling"}) stage.need(child).setVisible(left > 0);
    stage.need<Label>("cooling.time").setRichText(Serialize::format("Recruit_freeIn", formatTime("H:M:S", left)));

    // After 4 heroes, 5 - 4 = 1 is left and the text says that the next one is sure. After 2
    // heroes it names the 3 that are left. From 5 on, the note is hidden.
    const int until = kSureDrawTimes - recruit.getProgressTime();
    stage.need("sure").setVisible(until > 0);
    stage.need<Label>("sure.zhaomutime")
        .setRichText(until == 1 ? Serialize::text("Recruit_sureNow") : Serialize::format("Recruit_sureIn", until));

    const int country = recruit.getCountry();
    stage.need<Label>("country").setString(HeroUtil::CountryName(country));
    stage.need<Art>("flag").setArt({"banner", "country" + std::to_string(country)});
    // Country 1 uses row 0. The country has to be within the rows of the tables, as nothing checks
    // it here.
    const auto place = static_cast<size_t>(country - 1);
    showHeroes(stage, "common", kCommon[place]);
    showHeroes(stage, "special", kSpecial[place]);

    stage.need<Label>("luckynum").setString(std::to_string(recruit.getFavours()));
    // A fortune of 250 fills 250 * 100 / 500 = 50 percent. More than 500 would give over 100, so
    // the bar is capped.
    stage.need<ProgressBar>("jifenbg").runTo(
        std::min(100.f, static_cast<float>(recruit.getFavours()) * 100 / kMaxFavoursValue), 1);

    const auto isTaken = [](const RewardBox& box) { return box.state == RewardBox::State::kClose; };
    // A box that can be opened comes first, even if others are already taken. The chest counts as
    // taken when no box is left, and all_of() also returns true for an empty list.
    stage.need<Chest>("box.box").setState(recruit.getIsCanReward() ? Chest::State::Ready
                                          : std::ranges::all_of(recruit.getRewardList(), isTaken)
                                              ? Chest::State::Taken
                                              : Chest::State::Closed);
    stage.need<Label>("box.num").setString(std::to_string(recruit.getBoxRewardScore()) + "/" +
                                           std::to_string(recruit.getMinBoxStarLv()));
}
