/*
 * Lets the player fill the places of a formation, then saves it or begins a fight with it. Changes
 * on the screen run through addHero() and removeHero(), which keep the line-up and its cards in
 * step and refresh the rest. What the player does goes on to gotoBattle(), whose flag tells a mere
 * change from the wish to begin. The fight itself waits for onEmbattleHeros(), which reads what
 * the last request left in m_fightsAfterSave.
 */
#include "LineUp/EmbattleHeroPanel.h"

#include <algorithm>
#include <set>

#include "Hero/GameFetter.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroTables.h"
#include "LineUp/StageSelectHeroPanel.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(EmbattleHeroPanel, "Stage.EmbattleHeroPanel");

EmbattleHeroPanel::EmbattleHeroPanel(Setup setup) : m_stageId(setup.stageId), m_isFixed(setup.isFixed) {
    fileName = std::move(setup.fileName);
}

void EmbattleHeroPanel::initNode() {
    if (Node* march = find("march")) march->setVisible(m_stageId <= 0);
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        // The tap looks at the line-up when it comes, not now, so a place that has been emptied
        // opens the choice again.
        need("bg2.Cardbg" + std::to_string(pos) + ".need").onTap([this, pos] {
            if (!m_isFixed && !m_lineUp.contains(pos)) openSelectPanel(pos);
        });
    }
    need("automaticbutton").setVisible(!m_isFixed);
    need("automaticbutton").onTap([this] { onEmbattleOnceKey(); });
    need("Battlebutton").onTap([this] { onConfirmBtnClick(); });
    HelpTips::explainOnTap(need("helpbutton"), Serialize::text("embattle_help_tips"));
    initBaseInfo();
    // addHero() and not setHero(): opening the panel must not send a save. The refresh after the
    // loop is for an empty source, where addHero() never runs.
    for (const auto& [pos, heroId] : getHeroSource()) addHero(pos, heroId);
    refresh();
}

void EmbattleHeroPanel::initListener() { observe(GameStageManager::instance()); }

const GameStage* EmbattleHeroPanel::getStage() const {
    const GameStageManager& campaign = GameStageManager::instance();
    return campaign.getStage(m_stageId, campaign.getStageType());
}

LineUp EmbattleHeroPanel::getHeroSource() const { return GameStageManager::instance().getEmbattleHero(); }

void EmbattleHeroPanel::initBaseInfo() {
    // Hidden here and not in initNode(), so a line-up that replaces this method keeps its help
    // button unless it hides it too.
    need("helpbutton").setVisible(false);
    need<Label>("bg3.name").setString(GamePlayer::instance().getRoleName());
    const GameStage* stage = getStage();
    need<Label>("bg3.taget").setString(stage ? stage->getName() : "");
    need<Label>("bg3.cost").setString(std::to_string(stage ? stage->getPowerCost() : 0));
}

void EmbattleHeroPanel::refreshBaseInfo() { need<Label>("bg3.totalhp").setString(std::to_string(getTotalHp())); }

int64_t EmbattleHeroPanel::getTotalHp() const {
    int64_t sum = 0;
    for (const auto& [pos, heroId] : m_lineUp)
        sum += static_cast<int64_t>(HeroManager::instance().getHero(heroId)->getAttr(AttrType::kMaxHp));
    return sum;
}

std::vector<int> EmbattleHeroPanel::getAllHeroList() const {
    std::vector<Hero*> heroes =
        HeroManager::instance().getAllHeroGotWithSort([](const Hero& hero) { return !hero.isDeputy(); });
    // Deputies are already left out. Heroes of equal power keep the order in which the manager
    // gave them, so the one-key fill gives the same result each time.
    std::ranges::stable_sort(heroes, std::greater(), &Hero::getFightPower);
    std::vector<int> ids;
    for (const Hero* hero : heroes) ids.push_back(hero->getId());
    return ids;
}

std::shared_ptr<StageHeroItemView> EmbattleHeroPanel::getHeroView(int heroId) const {
    return create<StageHeroItemView>(heroId);
}

// --- changes

void EmbattleHeroPanel::addHero(int pos, int heroId) {
    // Takes the former card off its place first; otherwise its node would stay there under the new
    // one. For an empty place this does nothing.
    removeHero(pos);
    m_lineUp[pos] = heroId;
    const auto card = m_cards[pos] = getHeroView(heroId);
    Node& place = need("bg2.Cardbg" + std::to_string(pos));
    card->setAnchorPoint({0.5f, 0.5f});
    card->setPosition(place.getContentSize().width / 2, place.getContentSize().height / 2);
    if (!m_isFixed) {
        card->setCancelHandler([this, pos](int) {
            removeHero(pos);
            // Passed as a change, so that taking out the last hero is saved too: with false, an
            // empty line-up would be turned away.
            gotoBattle(m_lineUp, true);
        });
    }
    place.addChild(card);
    refresh();
}

void EmbattleHeroPanel::removeHero(int pos) {
    if (m_lineUp.erase(pos) == 0) return;
    // Each position in m_lineUp has its card in m_cards, so at() finds it here. Whatever changes
    // one map must change the other.
    m_cards.at(pos)->removeFromParent();
    m_cards.erase(pos);
    refresh();
}

void EmbattleHeroPanel::setHero(int pos, int heroId) {
    addHero(pos, heroId);
    gotoBattle(m_lineUp, true);
}

void EmbattleHeroPanel::openSelectPanel(int pos) {
    std::set<int> chosen;
    for (const auto& [place, heroId] : m_lineUp) chosen.insert(heroId);
    openDialog<StageSelectHeroPanel>(
        {.haveSelected = std::move(chosen), .selectHandler = [this, pos](int heroId) { setHero(pos, heroId); }});
}

void EmbattleHeroPanel::onEmbattleOnceKey() {
    const std::vector<int> heroes = getAllHeroList();
    // With four heroes, places 1 to 4 get them by rank and 5 and 6 are emptied. On the way a hero
    // may stand in two places, his old and his new one; this ends because the loop goes over each
    // place. The save therefore comes once, after it.
    for (int pos = 1; pos <= kLineUpSize; ++pos) {
        if (pos <= static_cast<int>(heroes.size()))
            addHero(pos, heroes[static_cast<size_t>(pos - 1)]);
        else
            removeHero(pos);
    }
    gotoBattle(m_lineUp, true);
}

void EmbattleHeroPanel::refresh() {
    refreshFetterInfo();
    refreshBaseInfo();
    refreshButtons();
}

void EmbattleHeroPanel::refreshButtons() {
    // The highlight moves with the state: while nobody stands there the fill button is primary,
    // and afterwards it steps back to secondary.
    need<Button>("automaticbutton").setKind(canConfirm() ? Button::Kind::Secondary : Button::Kind::Primary);
    need<Button>("Battlebutton").setEnabledLook(canConfirm());
}

// Bonds stay in their places as long as they hold; new ones come behind them.
void EmbattleHeroPanel::refreshFetterInfo() {
    std::vector<int> heroes;
    for (const auto& [pos, heroId] : m_lineUp) heroes.push_back(heroId);
    // Keyed by bond, so one that several heroes of the line-up share is listed once. Each is
    // tested against the whole line-up, not just the hero whose table row names it.
    std::map<int, std::string> active;
    for (const int heroId : heroes) {
        for (const int fetterId : HeroManager::instance().getHero(heroId)->getConfig().fetter) {
            const auto fetter = HeroManager::createFetter(heroId, fetterId);
            if (!fetter) continue;
            fetter->addFetterWithHero(heroes);
            if (fetter->isActive()) active[fetterId] = fetter->getName();
        }
    }
    // Dropping comes before adding, so what remains keeps its order. If 5 and 9 were listed and
    // now 3 and 9 are active, the list becomes 9, 3.
    std::erase_if(m_fetters, [&](int id) { return !active.contains(id); });
    for (const auto& [id, name] : active) {
        if (std::ranges::find(m_fetters, id) == m_fetters.end()) m_fetters.push_back(id);
    }
    if (Node* note = find("noFetters")) note->setVisible(m_fetters.empty());
    constexpr Size kRoom{92, 30};
    auto& list = need<ScrollView>("FetterScrollView");
    list.clear();
    for (const int id : m_fetters) {
        auto place = std::make_shared<Node>();
        place->setContentSize(kRoom);
        place->add(std::make_shared<Label>(active[id], Label::Style{.size = 17, .color = "New5"}))
            .setPlacement({.left = 0});
        list.pushNode(place, kRoom, 2);
    }
}

// --- saving, and the fight

void EmbattleHeroPanel::gotoBattle(const LineUp& lineUp, bool isOnceKey) {
    const GameStage* stage = getStage();
    // Without a stage there are no tries to count. With none left, nothing is sent, neither a
    // change nor a fight.
    if (stage && stage->getLeftChallengeTimes() <= 0) {
        g_scene->say("Stage_noTries");
        return;
    }
    if (lineUp.empty() && !isOnceKey) return g_scene->say("add_embattle_hero");
    // Holds its own copy of the line-up, as the dialog may call it after this method has returned.
    // The flag is set before the request, so the answer finds it, and a later change sets it back
    // to false.
    const auto save = [this, lineUp, isOnceKey] {
        m_fightsAfterSave = !isOnceKey;
        GameStageManager::instance().onEmbattleHerosRequest(lineUp);
    };
    // Only the wish to begin with free places asks first: four heroes and the battle button open
    // the dialog, while four heroes after a change are saved at once.
    if (isOnceKey || lineUp.size() >= kLineUpSize) return save();
    openDialog<ConfirmPanel>({.text = Serialize::text("Stage_notFull"), .okHandler = save});
}

void EmbattleHeroPanel::onEmbattleHeros() {
    // Reading the flag also clears it, so one confirmed start enters the stage once, and answers
    // to mere changes leave the panel as it is.
    if (std::exchange(m_fightsAfterSave, false)) GameStageManager::instance().enterStage(m_stageId);
}
