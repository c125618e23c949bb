/*
 * Shows one fate and lets the player raise it. The panel holds only the ids of hero and fate and
 * gets the fate anew through fate() each time, so it draws the present level. A tap goes through
 * raise() to HeroManager, whose notice comes back in onActFateivate() and redraws the panel.
 */
#include "Dialog.h"
#include "Fates/FateHeroView.h"
#include "Fates/FateInfo.h"
#include "Hero/HeroManager.h"
#include "Serialize.h"
#include "platform/Widgets.h"

// The details of a fate (宿命): its conditions, the bonuses of all levels, and the requirements of the next level.
class FateInfoPanel : public Dialog, public HeroObserver {
public:
    struct Args {
        int hero = 0, fate = 0;
        FIELDS(hero, fate);
    };
    explicit FateInfoPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/HeroFatalism"; }

    // The hero that changed may be another than the owner, as conditions can depend on other
    // heroes too.
    void onValuesChanged(int heroId) override {
        if (fate()->dependsOn(heroId)) refresh();
    }
    void onActFateivate(int heroId, int fateId) override;

protected:
    void initNode() override;

private:
    std::optional<HeroFate> fate() const {
        return HeroManager::instance().getFateInfo().getFate(m_args.hero, m_args.fate);
    }
    void refresh();
    void raise();

    Args m_args;
};
REGISTER_DIALOG(FateInfoPanel, "Awake.FateInfoPanel");

void FateInfoPanel::initNode() {
    const auto shown = fate();
    // Without such a fate the panel closes as soon as it has opened. The return also skips
    // observe(): the handlers below dereference fate() without a check, so no notice may reach
    // them in this case.
    if (!shown) return addOpenCallBack([this] { close(); });
    need<Label>("title").setString(shown->getName());
    need("jihuobutton").onTap([this] { raise(); });
    need("jihuobutton").setCareful(false);  // several levels in quick succession
    need("jihuobutton").countEachClick();
    observe(HeroManager::instance());
    refresh();
}

void FateInfoPanel::refresh() {
    const HeroFate shown = *fate();
    FateHeroView::showAll(need("conds"), shown);
    for (int level = 1; Node* line = find("suming" + std::to_string(level)); ++level) {
        const bool isNow = level == shown.getLevel();
        line->setVisible(level <= shown.getMaxLevel());
        line->need("star").setVisible(level <= shown.getLevel());
        line->need("now").setVisible(isNow);
        line->need<Label>("text").setString(shown.getDescByLevel(level));
        line->need<Label>("text").setColorId(isNow ? "good" : "8898BE");
    }
    const bool isActive = shown.getLevel() > 0;
    need("jihuobutton").setVisible(!shown.isFull());
    need<Label>("updesc").setString(
        shown.isFull() ? Serialize::text("Fate_full")
                       : shown.getNeedText() + Serialize::text(isActive ? "Fate_toRaise" : "Fate_toActivate"));
    auto& button = need<Button>("jihuobutton");
    button.setString(Serialize::text(isActive ? "Fate_raise" : "Fate_activate"));
    // Changes only the look, so raise() checks canUpgrade() again and answers a tap that comes too
    // early with a tip.
    button.setEnabledLook(shown.canUpgrade());
}

void FateInfoPanel::raise() {
    const HeroFate shown = *fate();
    if (shown.canUpgrade())
        HeroManager::instance().onActivateFateRequest(shown.getId(),
                                                      HeroManager::instance().getHero(m_args.hero)->getUid());
    else
        g_scene->showTipByKey("Fate_lack");
}

void FateInfoPanel::onActFateivate(int heroId, int fateId) {
    if (heroId != m_args.hero || fateId != m_args.fate) return;
    // Relies on the new level being stored before this notice comes: 1 then means that the fate
    // has just become active, and anything higher that it was raised.
    g_scene->showTips(Serialize::text(fate()->getLevel() == 1 ? "Fate_activated" : "Fate_raised"));
    refresh();
}
