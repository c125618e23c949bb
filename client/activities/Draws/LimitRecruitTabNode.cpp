/*
 * Sells one exclusive hero for diamonds, or a refresh of the offer, and shows how the player's
 * favour grows. initNode() sets the taps and the texts that stay the same, while refresh() redraws
 * what depends on the hero and the favour. Both buttons go through refuse() and then ask(), which
 * sends the request after the player has agreed. The recruited hero comes back through
 * onLimitRecruitHero(), which opens the recruiting view and, for a hero already owned, ends with
 * the flying fragments of showPieces().
 */
#include "Activity/ActivityHall.h"
#include "Draws/ActivityLimitRecruit.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/Balance.h"
#include "Item/ItemNodes.h"
#include "Item/ItemPicture.h"
#include "Questions/CostConfirmPanel.h"
#include "Recruit/RecruitView.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemIds.h"

// The page of the limited-time recruiting (限时招募). It shows the exclusive hero and his favour.
class LimitRecruitTabNode : public ActivityPage, public LimitRecruitObserver, public HeroObserver {
public:
    explicit LimitRecruitTabNode(Args args) : ActivityPage(args) {
        fileName = "MenuScene/NodeUI/ActivityLabourLimitRecruit";
    }

    void onEnter() override;
    void refresh() override;
    void onLimitRecruitHero(const HeroCard& hero) override;
    // A new hero can change hero()->isGot(), on which the recruit button and the favour text
    // depend.
    void onAddHero(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void showPieces();
    ActivityLimitRecruit* model() const { return activity<ActivityLimitRecruit>(); }
    bool refuse() const;  // if the activity is over or no exclusive hero is left, tells the player and returns true
    // Looked up anew at each call, so it follows the model when the exclusive hero changes. It is
    // null without an activity, and callers must check it.
    const Hero* hero() const { return model() ? HeroManager::instance().getHero(model()->getHeroId()) : nullptr; }
    // Asks before diamonds are spent, unless the player has switched this question off. `action` names the question.
    void ask(int64_t cost, const char* text, const char* action, void (ActivityLimitRecruit::*request)(),
             const std::string& note = {});
};
REGISTER_VIEW(LimitRecruitTabNode, "NewActivity.LimitRecruitTabNode");

void LimitRecruitTabNode::initNode() {
    need("recruit").onTap([this] {
        if (refuse()) return;
        // The player can own the exclusive hero while others are left, so refuse() lets this case
        // through. He then gets a tip and no question about the cost. Without a hero the tap does
        // nothing.
        if (hero() && hero()->isGot())
            g_scene->showTipByKey("LimitRecruit_owned");
        else if (hero())
            ask(ActivityLimitRecruit::kRecruitCost, "LimitRecruit_recruit", "recruit",
                &ActivityLimitRecruit::onRecruitHeroRequest);
    });
    need("shuaxin").onTap([this] {
        if (refuse()) return;
        const int favours = model()->getFavours();
        // If the player would lose favour, the question warns him. Switching off the question without this warning
        // doesn't switch off the one with it.
        ask(ActivityLimitRecruit::kRefreshCost, "LimitRecruit_refresh", favours > 0 ? "shuaxin.favours" : "shuaxin",
            &ActivityLimitRecruit::onRefreshLimitRecruitRequest,
            favours > 0 ? Serialize::format("LimitRecruit_loses", favours) : "");
    });
    // The taps above are set even without a model because they look it up when they run. The texts
    // and prices below need it now.
    if (!model()) return;
    need<Label>("act_title").setString(model()->getName());
    need<Label>("time").setString(model()->getPeriod());
    showPrice(need<Button>("recruit"), {ItemId::kDiamond, ActivityLimitRecruit::kRecruitCost});
    showPrice(need<Button>("shuaxin"), {ItemId::kDiamond, ActivityLimitRecruit::kRefreshCost});
    HelpTips::explainOnTap(need("help"), Serialize::text("LimitRecruit_help"));
}

bool LimitRecruitTabNode::refuse() const {
    if (refuseOver()) return true;
    if (model()->ownsAllHeroes()) g_scene->showTipByKey("LimitRecruit_complete");
    return model()->ownsAllHeroes();
}

void LimitRecruitTabNode::ask(int64_t cost, const char* text, const char* action,
                              void (ActivityLimitRecruit::*request)(), const std::string& note) {
    // The key of the switched-off question joins the activity's id and the action. For activity 7
    // the refresh has "Activity7shuaxin" without favour and "Activity7shuaxin.favours" with it, so
    // each is switched off by itself and for this activity alone. The request is a member pointer,
    // called on the model that exists when the player agrees.
    g_scene->openDialog<CostConfirmPanel>({.cost = cost,
                                           .desc = Serialize::text(text),
                                           .note = note,
                                           .notips = "Activity" + std::to_string(m_args.activityId) + action,
                                           .okHandler = [this, request] { (model()->*request)(); },
                                           .check = makeOfferCheck()});
}

void LimitRecruitTabNode::onEnter() {
    ActivityPage::onEnter();
    // The hero manager reports new heroes to onAddHero(), and recruits() reports the result of a
    // recruiting to onLimitRecruitHero().
    observe(HeroManager::instance());
    if (model()) observe(model()->recruits());
}

void LimitRecruitTabNode::refresh() {
    // Matches the checks in the button's tap: the activity must run, and there must be a hero whom
    // the player doesn't own yet.
    need<Button>("recruit").setEnabledLook(!isOver() && hero() && !hero()->isGot());
    need<Button>("shuaxin").setEnabledLook(!isOver() && !model()->ownsAllHeroes());
    if (!model()) return;
    need<Label>("cishu").setString(
        Serialize::format("LimitRecruit_left", model()->getLeftRecruits(), ActivityLimitRecruit::kMaxRecruits));
    need("hero").setVisible(hero() != nullptr);
    // This label has something to say in two cases: about the current hero, or that all heroes are
    // owned. The favour bar makes no sense in the second case and is hidden.
    need("haogandu").setVisible(hero() || model()->ownsAllHeroes());
    need("favours").setVisible(!model()->ownsAllHeroes());
    need<ProgressBar>("favours").setPercent(100 * static_cast<float>(model()->getFavours()) /
                                            ActivityLimitRecruit::kMaxFavours);
    // Must come before the return below, since there may be no exclusive hero once all are owned.
    // If there still is one, his text replaces this one.
    if (model()->ownsAllHeroes()) need<Label>("haogandu").setString(Serialize::text("LimitRecruit_complete"));
    if (!hero()) return;
    const bool isSure = model()->getFavours() >= ActivityLimitRecruit::kMaxFavours;
    // Ownership is tested first: a hero already met is shown as met even when the favour is full.
    // Full favour comes next, and otherwise the text gives the favour out of its maximum.
    need<Label>("haogandu")
        .setString(hero()->isGot() ? Serialize::format("LimitRecruit_met", hero()->getName())
                   : isSure        ? Serialize::format("LimitRecruit_sure", hero()->getName())
                                   : Serialize::format("LimitRecruit_favours", model()->getFavours(),
                                                       ActivityLimitRecruit::kMaxFavours));
    auto& picture = need<Sprite>("hero");
    // Fixes the size that the sprite has now before another hero's picture is put into it.
    picture.setFixedSize(picture.getContentSize());
    showHeroPicture(picture, *HeroConfig::find(hero()->getId()), hero()->getQuality());
    introduceHeroOnTap(picture, hero()->getId());
}

void LimitRecruitTabNode::onLimitRecruitHero(const HeroCard& card) {
    // Runs when the particle of the recruiting view has arrived, which may be after this page is
    // gone; hence the weak pointer. isGot is copied because the card is just a reference that may
    // have ended by then.
    const auto finish = [page = std::weak_ptr(shared_from_this()), this, isGot = card.isGot] {
        if (page.lock() && isGot) showPieces();
    };
    g_scene
        ->openDialog<RecruitView>(
            {.particle = need("equipSpall").worldBox().getCenterXY(), .particleFinishHandler = finish})
        .showExtractEffect({card}, ExtractType::kSingleSpecial);
}

// Shows an animation of the fragments that the player gets for a hero whom he already owns.
void LimitRecruitTabNode::showPieces() {
    constexpr float kGrows = 2, kFades = 1, kPiece = 58;
    Node& piece = add(std::make_shared<Sprite>(ItemPicture::icon(ItemId::kAnyPiece, kPiece)));
    // worldBox() is in world coordinates, but the piece is a child of this page, so the point has
    // to be converted. It is the same point at which the particle of the recruiting view ends.
    piece.setPosition(convertToNodeSpace(need("equipSpall").worldBox().getCenterXY()));
    piece.setScale(0.5f);
    piece.runAction(scaleTo(kGrows, 1.1f).eased(Ease::ElasticIn));
    // Runs alongside the growing. The removal waits in the sequence until the fading is over, so
    // no invisible pieces pile up on the page.
    piece.runAction(sequence(fadeOut(kFades), removeSelf()));
}
