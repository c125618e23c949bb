/*
 * Edits a working copy of one queue. m_heroes holds the hero types in order and m_queue shows a
 * card for each, so every change has to be made to both, in the same places. The lower strip
 * offers the fighters that m_heroes lacks and is rebuilt after each addition or removal. Saving
 * sends m_heroes; the dialog closes only when the reply arrives.
 */
#include "Queues/ListEditorPanel.h"

#include <algorithm>

#include "Deputies/LegionItemView.h"
#include "Hero/Fighters.h"
#include "Hero/HeroManager.h"
#include "LineUp/StageHeroItemView.h"
#include "Queues/QueueRenamePanel.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "UI/SwapLayer.h"
#include "Util/FindIn.h"
#include "platform/Label.h"

REGISTER_DIALOG(ListEditorPanel, "List.ListEditorPanel");

namespace {
constexpr float kCardWidth = 91;  // eight cards fit between the arrows
}

ListEditorPanel::ListEditorPanel(Args args) : m_args(args) { fileName = "GameScene/NodeUI/ListEditor"; }

void ListEditorPanel::initNode() {
    const HeroQueue* queue = HeroListManager::instance().getList(m_args.index);
    // Closing waits for the open callback instead of happening inside initNode().
    if (!queue) return addOpenCallBack([this] { close(); });
    m_heroes = queue->getHeroList();
    need<Label>("queue").setString(queue->getName());
    m_queue = &SwapLayer::addTo(need<ScrollView>("ScrollView1"),
                                {.itemWidth = 108, .itemHeight = 156, .spaceX = 16, .spaceY = 6, .column = 6});
    m_queue->setSwapHandler([this](int index1, int index2) {
        // The layer counts places from 1 and the vector from 0: a swap of cards 1 and 3 exchanges
        // elements 0 and 2.
        std::swap(m_heroes[static_cast<size_t>(index1 - 1)], m_heroes[static_cast<size_t>(index2 - 1)]);
    });
    need("cancel").onTap([this] { close(); });
    need("empty").onTap([this] {
        // Card 1 is removed as often as there are heroes. That the vector shrinks from the other
        // end doesn't matter, since both end up empty.
        for (; !m_heroes.empty(); m_heroes.pop_back()) m_queue->removeNode(1);
        refreshOthers();
    });
    need("preservation").onTap([this] { save(); });
    need("rename").onTap([this] { rename(); });
    // Three cards with 8 added to each: 3 * (91 + 8) = 297.
    constexpr float kStep = 3 * (kCardWidth + 8);
    need("leftbutton").onTap([this] { scroll(-kStep); });
    need("rightbutton").onTap([this] { scroll(kStep); });
    // m_heroes is already filled, so this adds only the cards; addHero() would enter each hero
    // twice.
    for (const int id : m_heroes) showHero(id);
    refreshOthers();
    observe(HeroListManager::instance());
}

// --- the heroes

void ListEditorPanel::showHero(int heroId) {
    auto view = create<StageHeroItemView>(heroId);
    // The card reports its hero, not its place, because swaps and removals move the cards.
    view->setCancelHandler([this](int id) { removeHero(id); });
    m_queue->pushNode(std::move(view));
}

void ListEditorPanel::refreshOthers() {
    auto others = getFighterIds([this](const Hero& hero) { return std::ranges::count(m_heroes, hero.getId()) == 0; });
    showRows(need("ScrollView2"), std::move(others), [this] {
        auto view = create<LegionItemView>(LegionItemView::Args{.size = {kCardWidth, 130}});
        view->setSelectHandler([this](int heroId) { addHero(heroId); });
        return view;
    });
}

void ListEditorPanel::addHero(int heroId) {
    if (m_heroes.size() >= kMaxHeroCountInQueue) return g_scene->showTipByKey("ListEditor_full");
    m_heroes.push_back(heroId);
    showHero(heroId);
    refreshOthers();
    need<ScrollView>("ScrollView1").scrollToBottom();
}

// The list keeps its scroll position, while addHero() scrolls to the end.
void ListEditorPanel::removeHero(int heroId) {
    const auto place = std::ranges::find(m_heroes, heroId);
    // The hero must be in m_heroes. His place is needed for the card before erase() makes the
    // iterator invalid; element 4 is card 5.
    m_queue->removeNode(static_cast<int>(place - m_heroes.begin()) + 1);
    m_heroes.erase(place);
    refreshOthers();
}

void ListEditorPanel::scroll(float way) {
    auto& strip = need<ScrollView>("ScrollView2");
    const float room = strip.getInnerSize().width - strip.getContentSize().width;
    // The inner position becomes negative as the strip moves on, so subtracting it adds the
    // distance already scrolled. With room 990, x -99 and way 297, the target is 396 / 990 = 40%.
    // The clamp stops at both ends, and the check on room avoids a division by zero when all cards
    // fit.
    if (room > 0) strip.scrollToPercent(std::clamp((way - strip.getInnerPosition().x) / room * 100, 0.f, 100.f), 0.3f);
}

// --- saving

void ListEditorPanel::save() {
    m_isSaving = true;
    HeroListManager::instance().onEditListHeroRequest(m_args.index, m_heroes);
}

void ListEditorPanel::rename() {
    const HeroQueue& queue = mustExist(HeroListManager::instance().getList(m_args.index));
    // If the server has refused the last save, the changes are still unsaved. Without this line, the reply to the new
    // name would close the dialog.
    m_isSaving = false;
    g_scene->openDialog<QueueRenamePanel>(
        {.defaultStr = queue.getName(), .renameHandler = [index = m_args.index](const std::string& name) {
             HeroListManager::instance().onEditListNameRequest(index, name);
         }});
}

void ListEditorPanel::onEditList(int index) {
    if (index != m_args.index) return;
    g_scene->showTipByKey("ListEditor_saved");
    need<Label>("queue").setString(HeroListManager::instance().getList(index)->getName());
    // Clears the flag as it reads it. A reply to a rename finds it false, so the dialog stays open
    // with the unsaved heroes.
    if (std::exchange(m_isSaving, false)) close();
}
