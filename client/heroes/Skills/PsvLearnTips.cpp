/*
 * Asks the player to confirm that a hero learns from a book, and checks that he can pay if one of
 * the hero's skills is locked. questionOf() prepares the texts and handlers before the base class
 * is constructed; initNode() then adds the parts that belong to this layout.
 */
#include "Skills/PsvLearnTips.h"

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "Skills/PsvSkillSolt.h"
#include "UI/ViewUtil.h"
#include "Util/FindIn.h"

REGISTER_DIALOG(PsvLearnTips, "PsvSkill.PsvLearnTips");

// A list without exactly two values, id and amount, gives a default RewardItem. The money is the
// price of one item times the number of items: {7, 2} and {3, 50} give 100 of id 3.
LuckyLockCost LuckyLockCost::get() {
    const auto read = [](const char* key) {
        const std::vector<double> values = ArgConfig::getList(key);
        return values.size() == 2 ? RewardItem(static_cast<int>(values[0]), static_cast<int64_t>(values[1]))
                                  : RewardItem();
    };
    const RewardItem item = read("skill_lock_item"), price = read("skill_lock_item_cost");
    return {.item = item, .money = {price.id, price.count * item.count}};
}

// Returns a reference into this object. After get().due() the object ends with the statement, so
// callers copy the result.
const RewardItem& LuckyLockCost::due() const {
    return DepotManager::instance().isItemOrResEnough(item.id, item.count) ? item : money;
}

namespace {

CostConfirmPanel::Args questionOf(const PsvLearnTips::Args& who) {
    const Hero* hero = HeroManager::instance().getHero(who.heroId);
    const HeroPsvSkill* book = HeroManager::instance().getPsvSkill(who.bookId);
    CostConfirmPanel::Args question{.fileName = "MenuScene/NodeUI/LearnPassiveSkill"};
    // Without texts and handlers the question is unusable; initNode() finds the same gap and
    // closes the dialog.
    if (!hero || !book) return question;
    const bool hasLock = hero->getPsvSlotLock() > 0;
    question.simple = Serialize::format("PsvSkill_askLearn", hero->getName(), book->getName());
    if (hasLock) {
        const RewardItem due = LuckyLockCost::get().due();
        question.note = Serialize::format("PsvSkill_lockNote", due.count, ItemUtil::getName(due.id));
    }
    question.notips = hasLock ? "PsvLearnTips.lock" : "PsvLearnTips.unlock";
    // Has its own key, because the question doesn't contain the warning while a slot is free.
    if (PsvLearnTips::mayReplace(*hero)) question.notips += ".replace";
    question.check = [hero, book] {
        const HeroCheck check = book->isCanEquiped(*hero);
        if (!check) g_scene->handleErrorCode(check.error);
        return static_cast<bool>(check);
    };
    // Reads the locked slot when it is called, not when the question is built. 0 means that no
    // skill is locked.
    question.okHandler = [hero, bookId = who.bookId] {
        HeroManager::instance().onEquipPsvSkillRequest(bookId, hero->getUid(), hero->getPsvSlotLock());
    };
    return question;
}

}  // namespace

// An open, empty slot decides at once. Otherwise one learned skill outside the locked slot is
// enough: if only slot 1 is open and its skill is locked, the result is false.
bool PsvLearnTips::mayReplace(const Hero& hero) {
    bool isAnyLearned = false;
    for (int pos = 1; pos <= Hero::kPsvSolts; ++pos) {
        const PsvSkillSolt& slot = mustExist(hero.getSoltByPos(pos));
        if (slot.isUnlock() && slot.isEmpty()) return false;
        isAnyLearned |= pos != hero.getPsvSlotLock() && !slot.isEmpty();
    }
    return isAnyLearned;
}

PsvLearnTips::PsvLearnTips(Args args) : CostConfirmPanel(questionOf(args)), m_who(args) {}

void PsvLearnTips::initNode() {
    const Hero* hero = HeroManager::instance().getHero(m_who.heroId);
    const HeroPsvSkill* book = HeroManager::instance().getPsvSkill(m_who.bookId);
    if (!hero || !book) return addOpenCallBack([this] { close(); });
    need<Label>("learn2").setString(book->getDescripe());
    need("tishi").setVisible(mayReplace(*hero));
    ViewUtil::blinkView(need("tishi"), true);
    CostConfirmPanel::initNode();
    // The price matters only with a lock. due() falls back to the money, so a failed check means
    // that the player has enough of neither.
    need("ok").onTap([this, hero] {
        const RewardItem due = LuckyLockCost::get().due();
        const auto held = DepotManager::instance().isItemOrResEnough(due.id, due.count);
        if (hero->getPsvSlotLock() > 0 && !held)
            g_scene->handleErrorCode(held.error);
        else
            confirm();
    });
}
