/*
 * Lets the player page through chapters and visit one of up to three heroes in each. A visit
 * starts the light and sends a request; the reply only stores the result, and the timer steps
 * bring the light to the right card before the result is shown. While a visit is waiting, the page
 * must not change, because the chapter and its cards are looked up through the current page.
 * Reply, refusal, timeout and closing all end the wait through setWaiting(false).
 */
#include "Campaign/StageVisitHeroPanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Bag/OwnedNote.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Pictures/ThemePeople.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(StageVisitHeroPanel, "Stage.StageVisitHeroPanel");

namespace {
constexpr int kCards = 3;
constexpr float kStepTime = 0.3f;
std::string nameOf(int pos) { return "hero" + std::to_string(pos); }
}  // namespace

StageVisitHeroPanel::StageVisitHeroPanel(Args args) : m_firstChapter(args.chapterId) {
    fileName = "MenuScene/NodeUI/StageVisitHero";
}

void StageVisitHeroPanel::initNode() {
    const GameChapter* first = GameStageManager::instance().getChapter(m_firstChapter);
    const auto [chapters, page] = mustExist(first).getVisitChapterList();
    m_chapters = chapters;
    m_pageView = &need<PageView>("PageView");
    m_pageView->setTurnHandler([this](int index) { onTurn(index); });
    for (size_t i = 0; i < m_chapters.size(); ++i) {
        const std::shared_ptr<Node> cards = Layout::load("MenuScene/NodeUI/StageVisitHeroUI");
        m_pages.push_back(cards.get());
        m_pageView->addPage(cards);
    }
    need("left").onTap([this] {
        // On another page, getChapter() would return another chapter, and onVisitHero() would then
        // ignore the reply to the running visit.
        if (!m_isWaiting) m_pageView->scrollToPage(m_pageView->getCurrentPage() - 1);
    });
    need("right").onTap([this] {
        if (!m_isWaiting) m_pageView->scrollToPage(m_pageView->getCurrentPage() + 1);
    });
    need("visitbutton").onTap([this] { askToVisit(); });
    // Without chapters there is no current page, and the lookups with at() would throw.
    if (m_chapters.empty()) return;
    // `page` counts from 1, the PageView from 0. The new pages are still bare layouts. onTurn()
    // fills this one and its neighbours, and later turns fill the others.
    m_pageView->scrollToPage(page - 1, 0);
    onTurn(page - 1);
    observe(GameStageManager::instance());
}

void StageVisitHeroPanel::onExit() {
    // If the dialog closes during a visit, the tips of the scene must be switched on again, since
    // the scene outlives the dialog. This also removes the timer of the light.
    setWaiting(false);
    Dialog::onExit();
}

const GameChapter& StageVisitHeroPanel::getChapter() const {
    return mustExist(
        GameStageManager::instance().getChapter(m_chapters.at(static_cast<size_t>(m_pageView->getCurrentPage()))));
}

Node& StageVisitHeroPanel::getPage() const { return *m_pages.at(static_cast<size_t>(m_pageView->getCurrentPage())); }

void StageVisitHeroPanel::onTurn(int index) {
    need("left").setGray(index == 0);
    need("right").setGray(index + 1 == static_cast<int>(m_chapters.size()));
    // The neighbouring pages are visible while the player drags the page.
    for (const int beside : {index - 1, index + 1}) {
        if (beside >= 0 && beside < m_pageView->getPageCount()) showCards(beside);
    }
    refreshPage();
}

void StageVisitHeroPanel::showCards(int index) {
    const GameChapter& chapter =
        mustExist(GameStageManager::instance().getChapter(m_chapters.at(static_cast<size_t>(index))));
    Node& page = *m_pages.at(static_cast<size_t>(index));
    page.need("lock").setVisible(!chapter.isPassAllStages());
    const auto& heroes = chapter.getCurVisitHeroList();
    // Card positions count from 1, the hero list from 0. With two heroes, position 3 has no row
    // and its card is hidden.
    for (int pos = 1; pos <= kCards; ++pos) {
        Node& card = page.need(nameOf(pos));
        card.need("selected").setVisible(false);
        const auto row = pos <= static_cast<int>(heroes.size())
                             ? HeroConfig::find(heroes[static_cast<size_t>(pos - 1)].heroId)
                             : nullptr;
        card.setVisible(row != nullptr);
        if (!row) continue;
        auto& picture = card.need<Sprite>("icon");
        picture.setImage("HeroCard/" + std::to_string(row->card) + ".png",
                         Theme::heroCard(personOf(*row), card.getContentSize()));
        card.onTap([this, id = row->id] {
            if (!m_isWaiting) g_scene->openDialog("Recruit.RecruitHeroPanel", {{"heroId", id}});
        });
        const bool isMine = heroes[static_cast<size_t>(pos - 1)].isMine;
        // step() reads the visibility of this mark to find out which heroes the light must skip,
        // so it is more than decoration.
        card.need("yizhaomu").setVisible(isMine);
        showOwned(card.need("pieces"), isMine ? "" : getOwnedWarning(row->id));
    }
}

void StageVisitHeroPanel::refreshPage() {
    const GameChapter& chapter = getChapter();
    showCards(m_pageView->getCurrentPage());
    light(0);
    const auto isFree = [](int id) { return GameStageManager::instance().getChapter(id)->canVisitFree(); };
    // The red dots point to free visits on other pages, so the current chapter belongs to neither
    // range. With chapters 3, 5 and 8 and page 5 open, the left dot depends on 3 and the right one
    // on 8.
    const auto here = std::ranges::find(m_chapters, chapter.getId());
    refreshRedDot(need("left"), std::any_of(m_chapters.begin(), here, isFree));
    refreshRedDot(need("right"), std::any_of(here + 1, m_chapters.end(), isFree));
    refreshVisitStateNode();
}

void StageVisitHeroPanel::refreshVisitStateNode() {
    const GameChapter& chapter = getChapter();
    const int price = chapter.getVisitPrice();
    // A positive price is paid in ingots, 0 means a free visit, and a negative price means that
    // the chapter has no visit left. The last case hides the button and shows the text for a
    // finished chapter.
    const bool isOpen = chapter.isPassAllStages(), canVisit = isOpen && price >= 0;
    need<Label>("stagename").setString(chapter.getTitle() + " " + chapter.getName());
    auto& button = need<Button>("visitbutton");
    button.setVisible(canVisit);
    button.setPrice(price > 0 ? Theme::drawing("ingot") : nullptr, std::to_string(price));
    button.setString(Serialize::text(price > 0 ? "Stage_visitShort" : "Stage_visitFree"));
    button.setKind(price > 0 ? Button::Kind::Secondary : Button::Kind::Primary);
    auto& condition = need<Label>("condition");
    condition.setVisible(!canVisit);
    condition.setString(isOpen ? Serialize::text("Stage_allVisited")
                               : Serialize::format("Stage_visitLocked", chapter.getTitle()));
}

// --- a visit

void StageVisitHeroPanel::setWaiting(bool isWaiting) {
    // A call that changes nothing returns at once, so onExit() and onVisitRefused() can call this
    // without a running visit.
    if (std::exchange(m_isWaiting, isWaiting) == isWaiting) return;
    // Until the light has stopped, nothing else may reveal the new hero, see Scene::setIsEnableShowTips().
    g_scene->setIsEnableShowTips(!isWaiting);
    m_pageView->setTouchEnabled(!isWaiting);
    if (isWaiting) return;
    m_isRunning = false;
    removeTimer("light");
}

void StageVisitHeroPanel::askToVisit() {
    const int price = getChapter().getVisitPrice();
    if (m_isWaiting) return;
    // A free visit needs no question. For a paid one, the diamonds are checked before the question
    // opens.
    if (price <= 0) return visit();
    if (!GamePlayer::instance().checkDiamond(price)) return;
    openDialog<CostConfirmPanel>({.cost = price,
                                  .desc = Serialize::text("Stage_askVisit"),
                                  .notips = "StageVisitHeroPanel" + std::to_string(price),
                                  .okHandler = [this] { visit(); }});
}

void StageVisitHeroPanel::visit() {
    // The light moves only during the first two visits. At the last visit, only one hero is left.
    constexpr int kRuns = 2;
    const GameChapter& chapter = getChapter();
    m_ownedHeroes.clear();
    for (const GameChapter::VisitHero& hero : chapter.getCurVisitHeroList()) {
        if (HeroManager::instance().isGotHero(hero.heroId)) m_ownedHeroes.push_back(hero.heroId);
    }
    // The order matters. onVisitHero() drops replies unless the dialog is waiting, so this comes
    // before the request. The old result must be cleared before the first step(), which would
    // otherwise take it for the reply to this visit.
    setWaiting(true);
    m_won = {};
    m_steps = 0;
    // With 0 or 1 earlier visits the light runs, with 2 it stays off and the reply leads directly
    // to showResult().
    m_isRunning = chapter.getVisitHeroTimes() < kRuns;
    if (m_isRunning) step();
    GameStageManager::instance().onVisitHeroRequest(chapter.getId());
}

void StageVisitHeroPanel::light(int pos) {
    m_lightPos = pos;
    for (int card = 1; card <= kCards; ++card) getPage().need(nameOf(card) + ".selected").setVisible(card == pos);
}

// Moves the light to the next hero who hasn't been visited. After the reply, the light makes at least six more steps
// and then stops at the new hero.
void StageVisitHeroPanel::step() {
    constexpr int kPatience = 600;  // steps without a result until the dialog stops waiting for the server
    // From 0 or 3 the light goes to card 1. If that hero has been visited, it goes on to 2. One
    // skip is enough, because the light runs only while at most one hero has been visited.
    int next = m_lightPos % kCards + 1;
    if (getPage().need(nameOf(next) + ".yizhaomu").isVisible()) next = next % kCards + 1;
    light(next);
    // The countdown starts only after the reply and must come before the comparison of positions,
    // so that every step counts. If the reply arrives at card 1 and the new hero is at 3, the
    // sixth step ends at card 1 again, and the light stops at the eighth.
    if (m_won.heroId && --m_stepsLeft <= 0 && m_lightPos == m_won.heroIndex) return stopOnHero();
    // 600 steps of 0.3 seconds are about three minutes. A reply that arrives after this is
    // ignored, because the dialog is no longer waiting.
    if (++m_steps >= kPatience) {
        setWaiting(false);
        light(0);
        g_scene->showTipByKey("Stage_noAnswer");
        return;
    }
    setTimer(kStepTime, [this] { step(); }, "light");
}

void StageVisitHeroPanel::onVisitHero(const StageVisit& visit) {
    if (!m_isWaiting || visit.copyId != getChapter().getId()) return;
    m_won = visit;
    // Two full rounds over three cards. A running light isn't stopped here; its next step() sees
    // the result.
    m_stepsLeft = 2 * kCards;
    if (!m_isRunning) showResult();
}

void StageVisitHeroPanel::onVisitRefused() {
    setWaiting(false);
    light(0);
}

void StageVisitHeroPanel::stopOnHero() {
    constexpr int kBlinks = 3;
    Node& frame = getPage().need(nameOf(m_won.heroIndex) + ".selected");
    // Each fade takes 0.1 seconds, so the six of them fill the 0.6 seconds until the result. The
    // last one ends at full opacity, which leaves the frame visible for later use.
    const float half = kStepTime / kBlinks;
    frame.runAction(sequence(fadeTo(half, 0), fadeTo(half, 255), fadeTo(half, 0), fadeTo(half, 255), fadeTo(half, 0),
                             fadeTo(half, 255)));
    // The timer has the same name as that of the steps, so setWaiting(false) cancels it too if the
    // dialog closes during the blinking.
    setTimer(2 * kStepTime, [this] { showResult(); }, "light");
}

void StageVisitHeroPanel::showResult() {
    // Must be read before setWaiting(false), which clears `m_isRunning`. That call also allows
    // tips again before the card is shown.
    const bool showsCard = m_isRunning;
    setWaiting(false);
    if (showsCard) {
        // The list was stored before the request, so a hero won just now doesn't count as one that
        // the player already had.
        const bool isGot = std::ranges::find(m_ownedHeroes, m_won.heroId) != m_ownedHeroes.end();
        g_scene->showCard({{m_won.heroId, isGot}});
    }
    // Updates the marks on the cards, the price and the red dots, and turns off the light.
    refreshPage();
}
