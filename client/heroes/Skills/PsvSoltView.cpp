/*
 * Draws single slots and the group of six, and opens the dialog that fits a tapped slot. A slot
 * view keeps a pointer to its model and a mark; each change of them leads to refresh(), which
 * derives all visible parts anew. The group passes a hero's slots to its views and then lights the
 * lines between them. Those lines change only in PsvSoltsView::show(), not when a single slot is
 * refreshed.
 */
#include "Skills/PsvSoltView.h"

#include <string>

#include "Bag/ItemModel.h"
#include "Elements/Stone.h"
#include "Hero/Hero.h"
#include "Item/ItemNode.h"
#include "Rune/RuneManager.h"
#include "Rune/RuneSkillPanel.h"
#include "Rune/RuneWearPanel.h"
#include "Skills/PsvDescripePanel.h"
#include "Skills/PsvLearnPanel.h"
#include "Skills/PsvLearnTips.h"
#include "Skills/PsvSkillSolt.h"
#include "Skills/SoltUnlockPanel.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

namespace {

constexpr float kRim = 4;  // width of the frame around the icon

const Layout::NewElement psvSoltElement("PsvSolt", [](LayoutElement&) { return create<PsvSoltView>(); });
// Attributes that the layout leaves out keep the defaults of Style.
const Layout::NewElement psvSoltsElement("PsvSolts", [](LayoutElement& e) {
    const PsvSoltsView::Style standard;
    return create<PsvSoltsView>(PsvSoltsView::Style{.columns = e.integer("columns", standard.columns),
                                                    .size = e.number("size", standard.size),
                                                    .gap = e.number("gap", standard.gap),
                                                    .rowGap = e.number("rowGap", standard.rowGap)});
});

// A skill's id serves as its item id, but a rune slot contains a uid, which has to be looked up
// first. Returns 0 if there is no such rune.
int itemOf(const PsvSkillSolt& solt) {
    if (!solt.isRune()) return static_cast<int>(solt.getPsvSkillId());
    const auto rune = RuneManager::instance().getRune(solt.getPsvSkillId());
    return rune ? rune->getId() : 0;
}

}  // namespace

void PsvSoltView::init() {
    Layout::loadInto(*this, "MenuScene/NodeUI/HeroPassiveItem");
    setAnchorPoint({0.5f, 0.5f});
    onTap([this] { open(); });
    refresh();
}

void PsvSoltView::setContentSize(Size size) {
    Node::setContentSize(size);
    // Uses find(), because the size can be set before init() has loaded the icon. A slot of 72
    // gets an icon cell of 72 - 2 * 4 = 64.
    if (auto* cell = find<ItemNode>("icon")) cell->setCellSize(size.width - 2 * kRim);
}

void PsvSoltView::setModel(const PsvSkillSolt* solt, Use use) {
    m_solt = solt;
    m_use = use;
    m_mark = Mark::kNone;
    refresh();
}

void PsvSoltView::setMark(Mark mark) {
    m_mark = mark;
    refresh();
}

// Exactly one of "lock", "unlock", "tianjiajineng" and "icon" is visible; without a model it is
// "lock". The other parts lie on top and depend on the lock or the mark. Example for kLearn with
// no empty slot and a lock on slot 2: slot 2 shows "suoding" and "kept", the other filled slots
// show "risk", and "suo" appears nowhere.
void PsvSoltView::refresh() {
    const bool isOpen = m_solt && m_solt->isUnlock(), isFilled = isOpen && !m_solt->isEmpty();
    const bool canOpen = m_solt && !isOpen && m_solt->isCanUnlock();
    const bool learns = m_use == Use::kLearn && isFilled;
    const PsvSkillSolt::LuckyLock lock = learns ? m_solt->hasLuckyLock() : PsvSkillSolt::LuckyLock();
    const std::pair<const char*, bool> parts[] = {
        {"lock", !isOpen && !canOpen},
        {"unlock", canOpen},
        {"tianjiajineng", isOpen && !isFilled},
        {"icon", isFilled},
        {"suo", learns && !lock.isAnywhere},
        {"suoding", lock.isHere},
        {"risk", (learns && !lock.isHere && PsvLearnTips::mayReplace(m_solt->getHero())) || m_mark == Mark::kLost},
        {"kept", lock.isHere || m_mark == Mark::kChanged},
        {"fresh", m_mark == Mark::kNew},
    };
    for (const auto& [child, isShown] : parts) need(child).setVisible(isShown);
    auto& icon = need<ItemNode>("icon");
    if (isFilled) icon.initItem(itemOf(*m_solt));
    // If a tap on the slot opens no dialog, the icon shows a tooltip instead.
    icon.setTouchEnable(m_use == Use::kNone || m_use == Use::kOnlyOpen);
}

// --- taps

void PsvSoltView::open() {
    // For a closed slot only level and stars are tested here, not the price. On an open slot,
    // kOnlyOpen does nothing and leaves the tap to the icon's tooltip.
    if (!m_solt || m_use == Use::kNone) return;
    if (m_solt->isUnlock()) {
        if (m_use != Use::kOnlyOpen) useOpened();
    } else if (const auto reason = m_solt->getLockReason()) {
        g_scene->showTips(*reason);
    } else {
        g_scene->openDialog<SoltUnlockPanel>(
            {.heroId = m_solt->getHero().getId(), .solt = m_solt->getIndex(), .isRune = m_solt->isRune()});
    }
}

// An empty skill slot leads to PsvLearnPanel, unless that panel is already open.
void PsvSoltView::useOpened() {
    const int heroId = m_solt->getHero().getId(), pos = m_solt->getIndex();
    if (m_solt->isRune()) {
        if (m_solt->isEmpty())
            g_scene->openDialog<RuneWearPanel>({.heroId = heroId, .solt = pos});
        else
            g_scene->openDialog<RuneSkillPanel>({.heroId = heroId, .solt = pos});
    } else if (!m_solt->isEmpty()) {
        g_scene->openDialog<PsvDescripePanel>({.heroId = heroId, .solt = pos, .learnMode = m_use == Use::kLearn});
    } else if (!g_scene->getDialog<PsvLearnPanel>()) {
        g_scene->openDialog<PsvLearnPanel>({.heroId = heroId});
    }
}

// --- effects

void PsvSoltView::showAction() {
    Node& icon = need("icon");
    icon.setOpacity(0);
    icon.runAction(fadeTo(0.3f, 255));
}

void PsvSoltView::showChosenEffect() { Layout::play(need("skillchoose"), "Blink1"); }

// --- the group of six slots

void PsvSoltsView::init() {
    const auto [columns, size, gap, rowGap] = m_style;
    // Rounds up: 6 slots in 4 columns need (6 + 3) / 4 = 2 rows.
    const int rows = (Hero::kPsvSolts + columns - 1) / columns;
    setAnchorPoint({0.5f, 0.5f});
    // The last column and row have no gap after them. 3 columns of 76 with gaps 9 and 6 give 3 *
    // 85 - 9 = 246 by 2 * 82 - 6 = 158.
    setContentSize(
        {static_cast<float>(columns) * (size + gap) - gap, static_cast<float>(rows) * (size + rowGap) - rowGap});
    // Captures the height, so the content size must be set before. Row 0 is at the top while y
    // grows upwards: in the example above, index 4 is at x = 38 + 85 = 123, y = 158 - 38 - 82 =
    // 38.
    const auto middleOf = [&, height = getContentSize().height](size_t index) {
        const size_t column = index % static_cast<size_t>(columns), row = index / static_cast<size_t>(columns);
        return Vec{size / 2 + static_cast<float>(column) * (size + gap),
                   height - size / 2 - static_cast<float>(row) * (size + rowGap)};
    };
    for (size_t i = 0; i < Hero::kPsvSolts; ++i) {
        // The first slot of a row has no left neighbour and so no line. With 3 columns the indices
        // 1, 2, 4 and 5 get one.
        if (i % static_cast<size_t>(columns) > 0) {
            const auto addVein = [&](bool isLit) {
                Node& vein = add(Stone::vein(isLit));
                vein.setContentSize({gap, vein.getContentSize().height});
                vein.setPosition(middleOf(i) - Vec{(size + gap) / 2, 0});
                return &vein;
            };
            m_veins.push_back({.lit = addVein(true), .dark = addVein(false), .left = i - 1});
        }
        auto& solt = add(create<PsvSoltView>());
        solt.setName("skill" + std::to_string(i + 1));
        solt.setContentSize({size, size});
        solt.setPosition(middleOf(i));
        m_solts.push_back(&solt);
    }
}

// Positions count from 1. at() throws if the position is outside the group.
PsvSoltView& PsvSoltsView::getSolt(int pos) const { return *m_solts.at(static_cast<size_t>(pos - 1)); }

// Without a hero the views get null, so they keep no pointers into an earlier hero.
void PsvSoltsView::show(const Hero* hero, PsvSoltView::Use use) {
    setVisible(hero != nullptr);
    for (int pos = 1; pos <= Hero::kPsvSolts; ++pos)
        getSolt(pos).setModel(hero ? hero->getSoltByPos(pos) : nullptr, use);
    for (const Vein& vein : m_veins) {
        const auto isFilled = [this](size_t index) {
            const PsvSkillSolt* solt = m_solts[index]->getModel();
            return solt && !solt->isEmpty();
        };
        // left + 1 is in the same row, since init() creates no line across a row break.
        const bool isLit = isFilled(vein.left) && isFilled(vein.left + 1);
        vein.lit->setVisible(isLit);
        vein.dark->setVisible(!isLit);
    }
}
