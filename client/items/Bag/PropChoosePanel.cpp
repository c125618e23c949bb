/*
 * Shows the bag items that pass a caller's filter and collects the uids that the player taps.
 * getItemList() makes the list, showChoices() draws it from m_choices and m_selected, and onTap()
 * asks selectHandler before it changes the selection. The caller finishes either through the
 * confirm button or by an answer that closes the dialog at the first tap. Selection is kept by uid
 * and not by position, so it outlives a new sort order.
 */
#include "Bag/PropChoosePanel.h"

#include <algorithm>
#include <ranges>

#include "Bag/DepotItemView.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/ScrollView.h"

REGISTER_DIALOG(PropChoosePanel, "Bag.PropChoosePanel");

// The file name is read from m_args because args has already been moved from.
PropChoosePanel::PropChoosePanel(Args args) : m_args(std::move(args)) { fileName = m_args.fileName; }

// Items of the kinds in kCopies count one by one and use their uid; other items share a key with
// everything of the same item id.
int64_t PropChoosePanel::keyOf(const BaseItemModel& item) {
    using enum ItemCommonType;
    constexpr ItemCommonType kCopies[] = {kEquip, kFaBao, kLordEquip, kInscription, kRune, kTactics};
    return std::ranges::find(kCopies, item.getType()) == std::end(kCopies) ? item.getId() : item.getUid();
}

std::vector<DepotManager::Choice> PropChoosePanel::getItemList(const Args& args, bool alone) {
    // Returns how many units can still be chosen, or 0 for an item that fails the check. With 5 in
    // the stack and 2 reserved under its key, 3 are free.
    const auto free = [&args, alone](const BaseItemModel& item) -> int64_t {
        if (args.checkHandler ? !args.checkHandler(item) : !ItemUtil::isPassiveSkill(item.getId())) return 0;
        // If each unit is a separate choice, the key of an inscription is its item id.
        const bool isByItem = alone && item.isInscription();
        return item.getCount() - valueIn(args.reserved, isByItem ? item.getId() : keyOf(item));
    };
    const DepotManager& bag = DepotManager::instance();
    return alone ? bag.getItemIdsListByFilter(free, args.compare) : bag.getItemListByFilter(free, args.compare);
}

void PropChoosePanel::initNode() {
    constexpr float kCell = 80, kSpaceY = 10;  // kSpaceY leaves room for the frame of selected items
    m_choices = getItemList(m_args);
    auto& view = need<ScrollView>("scrollView");
    view.setGap(m_args.spaceX);
    view.setRowGap(kSpaceY);
    // Each column takes the cell and one gap: a width of 600 with a gap of 5 gives 600 / 85, so 7
    // columns. The lower limit of 1 keeps a narrow view from getting none.
    view.setColumns(std::max(1, static_cast<int>(view.getContentSize().width / (kCell + m_args.spaceX))));
    showChoices();
    const bool isEmpty = m_choices.empty();
    if (Node* sort = find("sort")) {
        sort->setVisible(!isEmpty);
        need("sort.mark").setVisible(false);
        sort->onTap([this] {
            m_isBestFirst = !m_isBestFirst;
            need("sort.mark").setVisible(m_isBestFirst);
            // The first tap puts the best first, as the flag starts out false: quality 5 becomes
            // -5 and comes before -3. A stable sort keeps items of equal quality in the order they
            // had.
            std::ranges::stable_sort(m_choices, {}, [this](const DepotManager::Choice& choice) {
                return m_isBestFirst ? -choice.item->getQuality() : choice.item->getQuality();
            });
            showChoices();
        });
    }
    Node& confirm = need("confirm");
    // Without a confirmHandler the button stays hidden, which also keeps its tap from calling an
    // empty function. The hint takes its place.
    confirm.setVisible(m_args.confirmHandler && !isEmpty);
    if (Node* hint = find("hint")) hint->setVisible(!m_args.confirmHandler && !isEmpty);
    confirm.onTap([this] {
        if (m_args.confirmHandler(m_selected, *this)) close();
    });
}

void PropChoosePanel::showChoices() {
    const auto infoOf = [this](const DepotManager::Choice& choice) {
        // fcount is the reserved part: 5 in the stack with 3 free gives 2.
        return DepotItemView::Info{.item = choice.item,
                                   .fcount = choice.item->getCount() - choice.free,
                                   .isSelected = std::ranges::count(m_selected, choice.item->getUid()) > 0};
    };
    using enum DepotItemView::Caption;
    const auto isEquip = [](const DepotManager::Choice& choice) { return choice.item->isEquip(); };
    // One piece of equipment among the choices is enough to switch the caption of all cells to
    // Worth.
    const auto caption = std::ranges::any_of(m_choices, isEquip) ? Worth : Name;
    showRows(need("scrollView"), m_choices | std::views::transform(infoOf), [this, caption] {
        constexpr float kScale = 0.92f;
        auto cell = create<DepotItemView>([this](DepotItemView& tapped) { onTap(tapped); }, caption);
        cell->setScale(kScale);
        cell->showTipsWhenHeld();
        return cell;
    });
}

void PropChoosePanel::onTap(DepotItemView& view) {
    const int64_t uid = view.getItem()->getUid();
    const auto chosen = std::ranges::find(m_selected, uid);
    const bool isChosen = chosen != m_selected.end();
    Answer answer;
    // The handler gets the state from before the tap, so `chosen` doesn't count a newly tapped
    // item yet. Without a handler the empty answer lets each tap through.
    if (m_args.selectHandler)
        answer = m_args.selectHandler(*view.getItem(), static_cast<int>(m_selected.size()), isChosen);
    if (answer.closes) return close();
    if (!answer.error.empty()) {
        g_scene->showTips(answer.error);
        return;
    }
    if (isChosen)
        m_selected.erase(chosen);
    else
        m_selected.push_back(uid);
    view.setSelected(!isChosen);
}
