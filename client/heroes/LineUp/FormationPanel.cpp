/*
 * Lets the player put heroes into the positions of a line-up and shows what they add up to.
 * m_lineUp holds the heroes and m_cards their views, and both have the same positions because
 * addHero() and removeHero() change them together. These two also refresh the bonds, total HP and
 * buttons. onChange() is called by the player's actions, after the line-up has changed, and not
 * while the first line-up is filled in.
 */
#include "LineUp/FormationPanel.h"

#include <algorithm>
#include <set>

#include "Hero/Fighters.h"
#include "Hero/GameFetter.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

FormationPanel::FormationPanel(Setup setup) : m_isFixed(setup.isFixed) { fileName = std::move(setup.fileName); }

void FormationPanel::initNode() {
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        need("bg2.Cardbg" + std::to_string(pos) + ".need").onTap([this, pos] {
            // Opens the choice for an empty position only. A filled one is emptied through its
            // card's cancel handler or replaced by the one-key fill.
            if (!m_isFixed && !m_lineUp.contains(pos)) openSelectPanel(pos);
        });
    }
    need("automaticbutton").setVisible(!m_isFixed);
    need("automaticbutton").onTap([this] { onEmbattleOnceKey(); });
    HelpTips::explainOnTap(need("helpbutton"), Serialize::text("embattle_help_tips"));
    initBaseInfo();
    for (const auto& [pos, heroId] : getHeroSource()) addHero(pos, heroId);
    // addHero() has refreshed already, but with an empty first line-up it never ran, so this call
    // draws the empty state.
    refresh();
}

void FormationPanel::showTarget(const std::string& target, const std::string& lord) {
    constexpr float kBesideCaption = 110;
    need<Label>("bg3.taget").setString(target);
    ViewUtil::shrinkToWidth(need("bg3.taget"), kBesideCaption);
    need<Label>("bg3.name").setString(lord);
}

void FormationPanel::refreshBaseInfo() { need<Label>("bg3.totalhp").setString(std::to_string(getTotalHp())); }

int64_t FormationPanel::getTotalHp() const {
    int64_t sum = 0;
    // The ids must belong to heroes that HeroManager knows, since the result of getHero() is used
    // unchecked. Fractions are cut off per hero, not from the sum: 100.6 and 200.7 give 300.
    for (const auto& [pos, heroId] : m_lineUp)
        sum += static_cast<int64_t>(HeroManager::instance().getHero(heroId)->getAttr(AttrType::kMaxHp));
    return sum;
}

std::vector<int> FormationPanel::getAllHeroList() const { return getFighterIds(); }

std::shared_ptr<StageHeroItemView> FormationPanel::getHeroView(int heroId) const {
    return create<StageHeroItemView>(heroId);
}

// --- changes of the line-up

void FormationPanel::addHero(int pos, int heroId) {
    // Takes the old card off its place first. Otherwise it would stay there under the new one,
    // with no entry in m_cards left to remove it by.
    removeHero(pos);
    m_lineUp[pos] = heroId;
    const auto card = m_cards[pos] = getHeroView(heroId);
    Node& place = need("bg2.Cardbg" + std::to_string(pos));
    card->setAnchorPoint({0.5f, 0.5f});
    card->setPosition(place.getContentSize().width / 2, place.getContentSize().height / 2);
    if (!m_isFixed) {
        card->setCancelHandler([this, pos](int) {
            removeHero(pos);
            onChange();
        });
    }
    place.addChild(card);
    refresh();
}

void FormationPanel::removeHero(int pos) {
    // An empty position ends here, without a refresh. Going on would make m_cards.at() throw.
    if (m_lineUp.erase(pos) == 0) return;
    m_cards.at(pos)->removeFromParent();
    m_cards.erase(pos);
    refresh();
}

void FormationPanel::setHero(int pos, int heroId) {
    addHero(pos, heroId);
    onChange();
}

void FormationPanel::openSelectPanel(int pos) {
    std::set<int> chosen;
    // Contains the heroes of all positions, so that the choice knows who is already in the
    // line-up.
    for (const auto& [place, heroId] : m_lineUp) chosen.insert(heroId);
    openDialog<StageSelectHeroPanel>(
        {.haveSelected = std::move(chosen), .selectHandler = [this, pos](int heroId) { setHero(pos, heroId); }});
}

void FormationPanel::onEmbattleOnceKey() {
    const std::vector<int> heroes = getAllHeroList();
    // Positions follow the order of the list: 4 heroes fill positions 1 to 4, and 5 and 6 are
    // emptied. During the loop a hero may stand in two positions, for example when he moves from 3
    // to 1. The line-up is consistent again after the last step, so onChange() waits until then.
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        if (pos <= static_cast<int>(heroes.size()))
            addHero(pos, heroes[static_cast<size_t>(pos - 1)]);
        else
            removeHero(pos);
    }
    onChange();
}

void FormationPanel::refresh() {
    refreshFetterInfo();
    refreshBaseInfo();
    refreshButtons();
}

std::string FormationPanel::getRefusal() const { return m_lineUp.empty() ? Serialize::text("add_embattle_hero") : ""; }

bool FormationPanel::gainsByFilling() const { return hasBetterOnBench(m_lineUp, getAllHeroList()); }

void FormationPanel::refreshButtons() {
    // A fixed line-up skips the comparison, as its button is hidden.
    refreshRedDot(need("automaticbutton"), !m_isFixed && gainsByFilling());
    need<Button>("automaticbutton").setKind(isFillNext() ? Button::Kind::Primary : Button::Kind::Secondary);
    onTapIf(need<Button>("Battlebutton"), [this] { return getRefusal(); }, [this] { onConfirm(); });
}

// Active bonds keep their order in the list. New ones are added at the end.
void FormationPanel::refreshFetterInfo() {
    std::vector<int> heroes;
    for (const auto& [pos, heroId] : m_lineUp) heroes.push_back(heroId);
    // Keyed by the bond's id, so a bond that several of the heroes share appears once in the list.
    std::map<int, std::string> active;
    for (const int heroId : heroes) {
        for (const auto& fetter : activeFetters(heroId, heroes)) active[fetter->getId()] = fetter->getName();
    }
    // Ended bonds go first, then new ones are appended by id. If the list was 7, 9, 3 and now 3, 5
    // and 7 are active, it becomes 7, 3, 5.
    std::erase_if(m_fetters, [&](int id) { return !active.contains(id); });
    for (const auto& [id, name] : active) {
        if (std::ranges::find(m_fetters, id) == m_fetters.end()) m_fetters.push_back(id);
    }
    // The note is optional in a layout: find() may return null here, unlike the parts fetched with
    // need().
    if (Node* note = find("noFetters")) note->setVisible(m_fetters.empty());
    constexpr Size kRoom{92, 30};
    auto& list = need<ScrollView>("FetterScrollView");
    list.clear();
    for (const int id : m_fetters) {
        auto place = std::make_shared<Node>();
        place->setContentSize(kRoom);
        place->add(std::make_shared<Label>(active[id], Label::Style{.size = 17, .color = "New5"}))
            .setPlacement({.left = 0});
        HelpTips::explainOnTap(*place, getFetterStr(id, "A1"));
        list.pushNode(place, kRoom, 2);
    }
}

void confirmIncompleteLineUp(DialogOwner& owner, const LineUp& lineUp, std::function<void()> onConfirm) {
    // The size counts filled positions, so a gap anywhere leads to the question, and so does an
    // empty line-up.
    if (lineUp.size() >= kLineUpSize) return onConfirm();
    owner.openDialog<ConfirmPanel>({.text = Serialize::text("Stage_notFull"), .okHandler = std::move(onConfirm)});
}
