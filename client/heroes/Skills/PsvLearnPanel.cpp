/*
 * Lets the player pick a hero and a skill book and learn the skill. m_heroId, m_tab and m_bookId
 * hold the choice, and the lists, slots and price are redrawn from them. A handler first changes
 * these fields, then lets chooseFirstBook fill an empty book choice, and redraws last. learn
 * checks the choice, may offer to unlock a slot, and then opens PsvLearnTips. When the skill has
 * been learned, onEquipPsvSkill compares with m_before to name the skill that was lost.
 */
#include "Skills/PsvLearnPanel.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <tuple>

#include "Hero/HeroDisplay.h"
#include "Hero/HeroSteps.h"
#include "Item/Balance.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Metadatas/ArgConfig.h"
#include "Serialize.h"
#include "Skills/PsvLearnTips.h"
#include "Skills/PsvSkillSolt.h"
#include "Skills/PsvSoltView.h"
#include "Skills/SoltUnlockPanel.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/OnTop.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"
#include "shared/heroes/PsvSkillTables.h"

REGISTER_DIALOG(PsvLearnPanel, "PsvSkill.PsvLearnPanel");

void PsvLearnPanel::initNode() {
    need<CheckBox>("deputies").setHandler([this](bool) {
        // loadHeroes comes first, because it may replace the chosen hero, and the list of books
        // depends on that hero.
        loadHeroes();
        chooseFirstBook();
        refresh();
    });
    need<CheckBox>("owned").setHandler([this](bool isOn) {
        const HeroPsvSkill* book = HeroManager::instance().getPsvSkill(m_bookId);
        if (!isOn && book && book->isOwned()) m_bookId = 0;
        chooseFirstBook();
        showBooks();
    });
    constexpr Tab kTabs[] = {Tab::kRecommand, Tab::kCommon, Tab::kHighLv};  // the tabs from left to right
    for (size_t i = 0; i < std::size(kTabs); ++i) {
        const std::string name = "tab" + std::to_string(i + 1);
        addTabButton(name, need(name), [this, tab = kTabs[i]] {
            m_tab = tab;
            // The old choice has to go before chooseFirstBook, which keeps a book that is already
            // chosen.
            m_bookId = 0;
            need<ScrollView>("bookList").scrollToTop();
            chooseFirstBook();
            showBooks();
            return true;
        });
    }
    need("learn.xuexibutton").onTap([this] { learn(); });
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("PsvSkill_learnHelp"));

    loadHeroes();
    showHeroes();
    // Selects the best book that would improve the hero, if there is one.
    const HeroPsvSkill* book = getHero() ? HeroSteps::findBook(*getHero()) : nullptr;
    // The predicate sets m_tab on purpose, because findBooks reads it. The search stops at the
    // first tab that lists the book. If that is the second one, tab - kTabs is 1 and "tab2" is
    // selected; without a match, it is "tab1".
    const Tab* tab = std::ranges::find_if(kTabs, [this, book](Tab one) {
        m_tab = one;
        return book && std::ranges::count(findBooks(), book->getId()) > 0;
    });
    selectTabButton("tab" + std::to_string(tab == std::end(kTabs) ? 1 : tab - kTabs + 1));
    // This must follow the selection of the tab, because the tab's handler sets m_bookId to 0.
    if (book) chooseBook(book->getId());
    refreshSolts();
    refreshScore();
    observe(HeroManager::instance());
    observe(DepotManager::instance());
    HeroManager::instance().onGetHeroPsvScoreRequest();
}

void PsvLearnPanel::onOpen() {
    Dialog::onOpen();
    const Hero* hero = getHero();
    if (hero && HeroSteps::canTake(*hero, HeroStep::kSkill)) offerSlot(*hero);
}

// Returns null if there is no slot to offer or if the slot found is already open. Otherwise the
// caller gets the opened dialog and can adapt its buttons, as learn does.
Dialog* PsvLearnPanel::offerSlot(const Hero& hero) {
    const PsvSkillSolt* slot = HeroSteps::findFreeSlot(hero, HeroStep::kSkill);
    if (!slot || slot->isUnlock()) return nullptr;
    return &openDialog<SoltUnlockPanel>({.heroId = m_heroId, .solt = slot->getIndex()});
}

// The server doesn't store the locks. They are only valid while the dialog is open.
void PsvLearnPanel::onExit() {
    Dialog::onExit();
    // Covers all heroes and not only the chosen one, because the player may have locked skills of
    // several heroes while switching between them.
    for (const auto& [id, hero] : HeroManager::instance().getAllHero()) {
        if (PsvSkillSolt* solt = hero->getSoltByPos(hero->getPsvSlotLock())) solt->unlock();
    }
}

// --- list of heroes

void PsvLearnPanel::loadHeroes() {
    m_heroIds = HeroManager::instance().getHeroList(need<CheckBox>("deputies").isSelected());
    // Keeps the chosen hero while he is still listed. Otherwise the first hero takes his place, or
    // 0 if the list is empty.
    if (std::ranges::count(m_heroIds, m_heroId) == 0) m_heroId = m_heroIds.empty() ? 0 : m_heroIds.front();
}

void PsvLearnPanel::showHeroes() {
    const auto infoOf = [this](int heroId) { return PsvHeroView::Info{heroId, heroId == m_heroId}; };
    // openAt gets a position that counts from 1, so the hero at index 2 gives 3. If m_heroId isn't
    // in the list, the result is the size of the list plus 1.
    showRows<PsvHeroView>(need("heroList"), m_heroIds | std::views::transform(infoOf), [this](int heroId) {
        chooseHero(heroId);
    }).openAt(static_cast<int>(std::ranges::find(m_heroIds, m_heroId) - m_heroIds.begin()) + 1);
}

void PsvLearnPanel::chooseHero(int heroId) {
    m_heroId = heroId;
    // The text about a lost skill belongs to the previous hero.
    showReplacedSkill(0);
    chooseFirstBook();
    refresh();
}

// --- list of skill books

std::vector<int> PsvLearnPanel::findBooks() const {
    const Hero* hero = getHero();
    const bool onlyOwned = need<CheckBox>("owned").isSelected();
    std::vector<const HeroPsvSkill*> books;
    for (const PassiveSkillConfig& row : PassiveSkillConfig::rows()) {
        const HeroPsvSkill* book = row.id > 0 ? HeroManager::instance().getPsvSkill(row.id) : nullptr;
        if (!book || book->getQuality() == 0 || (onlyOwned && !book->isOwned())) continue;
        // Outside the recommended tab, the value of the enum is the quality that a row must have.
        if (m_tab == Tab::kRecommand ? book->isRecommand(m_heroId) : row.quality == static_cast<int>(m_tab))
            books.push_back(book);
    }
    std::ranges::stable_sort(books, {}, [hero](const HeroPsvSkill* book) {
        // Books that the hero has learned come first, then owned ones, then the rest, each part by
        // rising quality. A learned book of quality 3 thus stands before an owned one of quality
        // 1. The stable sort keeps the order of the table among equals.
        return std::tuple(!(hero && book->isHeroEquiped(hero->getUid())), !book->isOwned(), book->getQuality());
    });
    std::vector<int> ids;
    std::ranges::transform(books, std::back_inserter(ids), &HeroPsvSkill::getId);
    return ids;
}

void PsvLearnPanel::showBooks() {
    m_bookIds = findBooks();
    // A filter or another hero can remove the chosen book from the list. The choice is dropped
    // before the rows and the price are drawn, so both agree with it.
    if (std::ranges::count(m_bookIds, m_bookId) == 0) m_bookId = 0;
    const auto infoOf = [this](int bookId) { return PsvSkillView::Info{bookId, m_heroId, bookId == m_bookId}; };
    showRows<PsvSkillView>(need("bookList"), m_bookIds | std::views::transform(infoOf),
                           [this](int bookId) { chooseBook(bookId); });
    refreshCost();
}

void PsvLearnPanel::chooseFirstBook() {
    // Searches again instead of using m_bookIds, which still holds the previous list until
    // showBooks runs.
    const std::vector<int> books = findBooks();
    if (m_bookId == 0 && !books.empty()) m_bookId = books.front();
}

void PsvLearnPanel::chooseBook(int bookId) {
    m_bookId = bookId;
    showBooks();
}

// --- slots, price and learning

void PsvLearnPanel::refresh() {
    showHeroes();
    showBooks();
    refreshSolts();
}

void PsvLearnPanel::refreshSolts() {
    const Hero* hero = getHero();
    auto& name = need<Label>("heroName");
    name.setString(hero ? hero->getName() : "");
    if (hero) name.setColorId("Q" + std::to_string(hero->getQuality()));
    need<PsvSoltsView>("solts").show(hero, PsvSoltView::Use::kLearn);
    refreshCost();
}

void PsvLearnPanel::refreshCost() {
    const Hero* hero = getHero();
    auto& book = need<Cost>("learn.book");
    book.setVisible(m_bookId > 0);
    if (m_bookId > 0) book.show({m_bookId, 1});

    const HeroPsvSkill* skill = HeroManager::instance().getPsvSkill(m_bookId);
    auto& learn = need<Button>("learn.xuexibutton");
    learn.setKind(hero && PsvLearnTips::mayReplace(*hero) ? Button::Kind::Secondary : Button::Kind::Primary);
    // The hero and the skill are checked first, because isCanEquiped needs both. This only sets
    // the look of the button; learn repeats the check and reports the error.
    learn.setEnabledLook(hero && skill && !!skill->isCanEquiped(*hero));

    const LuckyLockCost cost = LuckyLockCost::get();
    need("learn.lockbook").setVisible(hero && hero->getPsvSlotLock() > 0);
    need<Cost>("learn.lockbook.item").show(cost.item);
    // The price in money is filled in either way, but only visible if the money is what is due,
    // not the item.
    need("learn.lockbook.spend").setVisible(cost.due().id == cost.money.id);
    need<Price>("learn.lockbook.spend.price").show(cost.money);
}

void PsvLearnPanel::refreshScore() {
    const auto max = static_cast<int64_t>(ArgConfig::getNumber("skill_jifen_limit"));
    const int64_t score = HeroManager::instance().getHeroPsvScore();
    need<Label>("learn.score").setString(fmt::format("{}/{}", score, max));
    // A score of 30 with a limit of 200 gives 15 %. A limit of 0 gives an empty bar and no
    // division by zero.
    need<ProgressBar>("learn.jindutiao")
        .setPercent(max > 0 ? static_cast<float>(score) / static_cast<float>(max) * 100 : 0);
}

void PsvLearnPanel::learn() {
    const Hero* hero = getHero();
    const HeroPsvSkill* book = HeroManager::instance().getPsvSkill(m_bookId);
    if (!hero || !book) return g_scene->showTipByKey("PsvSkill_choose");
    if (const HeroCheck check = book->isCanEquiped(*hero); !check) return g_scene->handleErrorCode(check.error);
    showReplacedSkill(0);
    const auto ask = [this, hero] {
        // The skills must be saved before learning, because the hero already has the new ones when
        // onEquipPsvSkill runs.
        m_before = hero->getInfo().skills;
        openDialog<PsvLearnTips>({.heroId = m_heroId, .bookId = m_bookId});
    };
    Dialog* offer = offerSlot(*hero);
    // With a slot to unlock, the question waits until the player taps "quxiao" in the offer;
    // otherwise it comes at once.
    if (!offer) return ask();
    offer->need<Button>("quxiao").setString(Serialize::text("PsvSkill_learnAnyway"));
    closeOnTap(*offer, "quxiao", ask);
}

void PsvLearnPanel::onValuesChanged(int heroId) {
    // Another hero's values only appear in the list of heroes, so the books, slots and price can
    // stay.
    if (heroId == m_heroId)
        refresh();
    else
        showHeroes();
}

void PsvLearnPanel::onEquipPsvSkill(int heroId, int pos) {
    if (heroId != m_heroId) return;
    // The slots are redrawn first, so that the effects play on the slot with its new skill.
    refresh();
    PsvSoltView& solt = need<PsvSoltsView>("solts").getSolt(pos);
    const auto flash = [](Node& node, const char* effect) {
        playEffect(node, effect, {node.getContentSize().width / 2, node.getContentSize().height / 2});
    };
    flash(need("learn.book"), "TiHuan1");
    flash(solt, "TiHuan2");
    solt.showAction();
    // If the slot was empty before, the id is 0 and the text is cleared.
    showReplacedSkill(m_before[pos]);
}

void PsvLearnPanel::showReplacedSkill(int skillId) {
    need<Label>("lost").setString(skillId > 0 ? Serialize::format("PsvSkill_lost", ItemUtil::getName(skillId)) : "");
}

void PsvLearnPanel::itemUpdate(const RewardList& gains) {
    showBooks();
    // The reward is only shown while this dialog is on top; the list of books is updated in any
    // case.
    if (!gains.empty() && isOnTop(*this)) g_scene->showReward(gains);
}

// --- rows of the lists

PsvHeroView::PsvHeroView(std::function<void(int heroId)> select) : m_select(std::move(select)) {
    fileName = "MenuScene/NodeUI/HeroPassiveList";
    // The handler reads m_heroId at the time of the tap, so setModel can give the row another hero
    // without a new handler.
    onTap([this] { m_select(m_heroId); });
}

void PsvHeroView::setModel(const Info& info) {
    constexpr float kIndent = 10;  // indent of deputies
    const Hero& hero = mustExist(HeroManager::instance().getHero(info.heroId));
    m_heroId = info.heroId;
    need<ThemeBox>("bg").setLook(info.isSelected ? Look::ListRowSelected : Look::ListRow);
    Node& all = need("all");
    // The placement is also set for heroes who aren't deputies, so a row that gets another hero
    // doesn't keep the indent.
    all.setPlacement({.left = hero.isDeputy() ? kIndent : 0});
    auto& icon = all.need<ItemNode>("icon");
    icon.initItem(hero.getId());
    icon.setTouchEnable(false);
    auto& name = all.need<Label>("mingzi");
    name.setString(hero.getName());
    name.setColorId("Q" + std::to_string(hero.getQuality()));
    showStars(all, hero.getStarLv());
    need<Label>("level").setString(std::to_string(hero.getLevel()));
}

PsvSkillView::PsvSkillView(std::function<void(int bookId)> select) : m_select(std::move(select)) {
    fileName = "MenuScene/NodeUI/PassiveItem";
    onTap([this] { m_select(m_bookId); });
}

void PsvSkillView::setModel(const Info& info) {
    const HeroPsvSkill& book = mustExist(HeroManager::instance().getPsvSkill(info.bookId));
    // The hero may be missing, for example with the id 0 of an empty list, and the marks that
    // depend on him are then hidden. The book must exist.
    const Hero* hero = HeroManager::instance().getHero(info.heroId);
    const int64_t held = DepotManager::instance().getItemOrResCount(info.bookId);
    const bool isLearned = hero && book.isHeroEquiped(hero->getUid());
    m_bookId = info.bookId;
    need<ThemeBox>("bg").setLook(info.isSelected ? Look::ListRowSelected : Look::ListRow);
    need<ItemNode>("item").initItem(info.bookId);
    showItemName(need<Label>("name"), info.bookId);
    need<Label>("zhuangbeishu").setString(Serialize::format("PsvSkill_most", book.getMaxCanEquipNum()));
    need<Label>("zhuangbeishu1").setString(Serialize::format("PsvSkill_learnedBy", book.getHeroCount()));
    need<Label>("shuliang").setString(Serialize::format("PsvSkill_held", held));
    need<Label>("shuliang").setColorId(held > 0 ? "A7" : "Gray");
    need("xuehui").setVisible(isLearned);
    // A learned skill shows only "xuehui", even if the player still holds copies of the book.
    need("yongyou").setVisible(hero && !isLearned && held > 0);
    need("tuijian").setVisible(hero && book.isRecommand(info.heroId));
}
