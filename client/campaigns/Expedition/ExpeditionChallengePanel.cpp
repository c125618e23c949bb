/*
 * Lets the player pick a hero and send him against one guard or the boss. The dialog stores only
 * the level and the hero's uid, and refresh() looks up the current guard and slot from
 * ExpeditionManager each time. Server updates, a changed hero and a new choice all end in
 * refresh(), which needs the card that initNode() creates.
 */
#include "Expedition/ExpeditionHeroChoosePanel.h"
#include "Expedition/ExpeditionManager.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemRow.h"
#include "Item/ItemUtil.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// Shown before the fight against a guard: his soldiers, the reward, and the hero whom the player sends.
class ExpeditionChallengePanel : public Dialog, public ExpeditionObserver {
public:
    struct Args {
        int level = -1;  // 0: the boss
        FIELDS(level);
    };
    explicit ExpeditionChallengePanel(Args args) : m_level(args.level) { fileName = "MenuScene/NodeUI/RuinsChallenge"; }
    void onEnter() override;
    void onGetExpeditionInfo() override { refresh(); }
    void onSyncSlotInfo() override { refresh(); }
    void onChallengeLevel() override { g_scene->closeAllDialog(); }

protected:
    void initNode() override;

private:
    // Fetched anew on each call and not stored, because the manager replaces the chapter object
    // when new state arrives. Null means there is no chapter or no such level.
    const ExpeditionMonster* getGuard() const {
        const ExpeditionChapter* chapter = ExpeditionManager::instance().getCurChapter();
        return chapter ? chapter->getLevel(m_level) : nullptr;
    }
    void refresh();
    void chooseHero();

    const int m_level;
    // Uid of the chosen hero. It is kept as a uid, not as a slot pointer, so that each refresh can
    // check whether the hero still has a slot.
    int64_t m_hero = 0;
    ExpeditionHeroSlotView* m_card = nullptr;
};
REGISTER_DIALOG(ExpeditionChallengePanel, "Expedition.ExpeditionChallengePanel");

void ExpeditionChallengePanel::initNode() {
    // The card comes before the observers are registered, since refresh() writes to m_card as soon
    // as a slot is found.
    m_card = &need("hero1.card").add(create<ExpeditionHeroSlotView>());
    m_card->setPlacement({});
    need("selectbg").onTap([this] { chooseHero(); });
    need("hero1").onTap([this] { chooseHero(); });
    observe(ExpeditionManager::instance());
    listen(saint_change, &ExpeditionChallengePanel::refresh);  // the chosen hero may have become a deputy
}

void ExpeditionChallengePanel::onEnter() {
    Dialog::onEnter();
    refresh();
}

// Closes the dialog if the guard has been defeated in the meantime.
void ExpeditionChallengePanel::refresh() {
    const ExpeditionMonster* guard = getGuard();
    // A missing chapter or an unknown level closes the dialog too; the lines below rely on a guard
    // that exists.
    if (!guard || guard->isDead()) return close();
    need<ItemNode>("hero2").initItem(guard->getImageId());
    need<Label>("guard").setString(ItemUtil::getName(guard->getImageId()));
    showHpLeft(need<ProgressBar>("guardHp"), guard->getHp());
    need<ItemRow>("itemtipslist").show(guard->getReward());
    // If the chosen hero no longer has a slot, hero1 is hidden and selectbg returns, so the player
    // can choose again.
    const ExpeditionHeroSlot* slot = ExpeditionManager::instance().getSlot(m_hero);
    need("hero1").setVisible(slot != nullptr);
    need("selectbg").setVisible(!slot);
    // Both functions read m_hero when they are called, not when they are installed. The first
    // returns the refusal text, which is empty once the hero has a slot.
    onTapIf(
        need<Button>("button"),
        [this] { return ExpeditionManager::instance().getSlot(m_hero) ? "" : Serialize::text("Expedition_sendHero"); },
        [this] { ExpeditionManager::instance().onChallengeLevelRequest(m_hero, m_level); });
    if (slot) m_card->setModel(*slot);
}

void ExpeditionChallengePanel::chooseHero() {
    openDialog<ExpeditionHeroChoosePanel>(
        {.list = ExpeditionUtil::filterAlive(ExpeditionManager::instance().getSlotList()),
         .selected = m_hero,
         .selectHandler = [this](int64_t heroUid) {
             m_hero = heroUid;
             refresh();
         }});
}
