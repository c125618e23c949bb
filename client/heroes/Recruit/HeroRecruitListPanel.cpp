/*
 * Lists the heroes of the HeroConfig table by country and shows the details of one. The catalogue
 * collects and sorts all heroes once when it opens; each tab then filters that list without
 * changing its order. A tap on a card opens RecruitHeroPanel with the heroes of the same country,
 * and its arrows move through them. There, page() chooses the hero and refresh() fills in the
 * texts, the voice and the values.
 */
#include <fmt/format.h>
#include <algorithm>
#include <cmath>
#include <functional>
#include <nlohmann/json.hpp>
#include <vector>

#include "Dialog.h"
#include "Hero/AttrListNode.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Audio.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/battle/AttrType.h"
#include "shared/battle/SkillConfig.h"
#include "shared/heroes/HeroTables.h"

// A hero in the catalogue. Heroes that the player doesn't own are dark.
class RecruitHeroView : public NodeView {
public:
    explicit RecruitHeroView(std::function<void(int heroId)> onSelect = nullptr);
    void setModel(int heroId);

private:
    // May be empty; a tap on the card then does nothing.
    std::function<void(int)> m_onSelect;
};

// The catalogue of the heroes that can be recruited (名将录), by country.
class HeroRecruitListPanel : public Dialog {
public:
    HeroRecruitListPanel() { fileName = "GameScene/NodeUI/HeroRecruitList"; }

protected:
    void initNode() override;

private:
    void showCountry(int country);
    std::vector<int> m_heroes;  // the highest quality first
};

// Shows the skill, the bonds, the initial attributes and the growth of a hero. Opens with a tap in the catalogue, and
// on pictures of heroes in other dialogs.
class RecruitHeroPanel : public Dialog {
public:
    struct Args {
        int heroId = 0;
        std::vector<int> heroList;  // the heroes that the arrows show
        FIELDS(heroId, heroList);
    };
    explicit RecruitHeroPanel(Args args);
    void onExit() override;

protected:
    void initNode() override;

private:
    // Moves along heroList by `step`; 0 shows the current hero.
    void page(int step);
    void switchAttributes();
    void refresh();

    // heroId changes with each page and is the hero on display, not just the one the dialog was
    // opened with.
    Args m_args;
    // The handle of the voice that was started last, 0 if the current hero has none.
    int m_voice = 0;
    // Null at first, so page() has to check it before passing on a new hero.
    AttrListNode* m_attributes = nullptr;
};
REGISTER_VIEW(RecruitHeroView, "Recruit.RecruitHeroView");
REGISTER_DIALOG(HeroRecruitListPanel, "Recruit.HeroRecruitListPanel");
REGISTER_DIALOG(RecruitHeroPanel, "Recruit.RecruitHeroPanel");

// --- a card

RecruitHeroView::RecruitHeroView(std::function<void(int)> onSelect) : m_onSelect(std::move(onSelect)) {
    fileName = "GameScene/NodeUI/HeroRecruitListItem";
}

void RecruitHeroView::setModel(int heroId) {
    const auto row = HeroConfig::find(heroId);
    // An unknown id leaves the card as it was, without a tap handler from this call.
    if (!row) return;
    showHeroPicture(need<Sprite>("icon"), *row, row->quality);
    need("xingdian").setVisible(row->is_awaken);
    need("missing").setVisible(!HeroManager::instance().isGotHero(heroId));
    onTap([this, heroId] {
        if (m_onSelect) m_onSelect(heroId);
    });
}

// --- the catalogue

void HeroRecruitListPanel::initNode() {
    constexpr int kLastOfOld = 10200, kFirstOfNew = 11001;  // the catalogue leaves out the ids in between
    // Reads the table instead of creating Hero objects, because HeroManager would have to keep these objects up to
    // date.
    std::vector<std::tuple<int, int>> order;
    int owned = 0;
    for (const HeroConfig& row : HeroConfig::rows()) {
        // Rows without a positive country belong to no tab. Both bounds are kept themselves: 10200
        // and 11001 are listed, 10201 to 11000 are not.
        if (row.country <= 0 || (row.id > kLastOfOld && row.id < kFirstOfNew)) continue;
        const bool isGot = HeroManager::instance().isGotHero(row.id);
        owned += isGot;
        // Negative qualities make the ascending sort put the highest first, and equal ones follow
        // by id: quality 5 with id 300, quality 3 with id 100 and quality 5 with id 200 end up as
        // 200, 300, 100. An owned hero is ranked by the quality he has now, the others by the one
        // in the table.
        order.emplace_back(isGot ? -HeroManager::instance().getHero(row.id)->getQuality() : -row.quality, row.id);
    }
    std::ranges::sort(order);
    for (const auto& [quality, id] : order) m_heroes.push_back(id);
    // Counts the heroes of all countries, so the label stays the same when the tab changes.
    need<Label>("count").setString(std::to_string(owned) + "/" + std::to_string(m_heroes.size()));
    // Relies on the countries having consecutive values, which also number the tab nodes.
    for (int country = Country::kShuGuo; country <= Country::kQunXiong; ++country) {
        const std::string name = "teb" + std::to_string(country);
        // showCountry() returns nothing; the comma makes the handler return true after it.
        addTabButton(name, need(name), [this, country] { return showCountry(country), true; });
    }
    // Has to come last, because showing a country needs the tabs and the finished m_heroes.
    selectTabButton("teb1");
}

void HeroRecruitListPanel::showCountry(int country) {
    std::vector<int> shown;
    // The ids were taken from the table's own rows, so the lookup finds each of them.
    std::ranges::copy_if(m_heroes, std::back_inserter(shown),
                         [country](int id) { return HeroConfig::find(id)->country == country; });
    need<ScrollView>("heroList").scrollToTop();
    showRows<RecruitHeroView>(need("heroList"), shown, [this](int heroId) {
        std::vector<int> list;
        // Built anew at the tap from m_heroes, so the arrows follow the order of the catalogue and
        // stay within the country of this hero.
        std::ranges::copy_if(m_heroes, std::back_inserter(list), [heroId](int id) {
            return HeroConfig::find(id)->country == HeroConfig::find(heroId)->country;
        });
        g_scene->openDialog<RecruitHeroPanel>({.heroId = heroId, .heroList = std::move(list)});
    });
}

// --- one hero

RecruitHeroPanel::RecruitHeroPanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/HeroRecruitInfomation";
}

void RecruitHeroPanel::initNode() {
    // refresh() uses the row without checking it, so an unknown hero must not get that far.
    if (!HeroConfig::find(m_args.heroId)) return addOpenCallBack([this] { close(); });
    need("zuo").onTap([this] { page(-1); });
    need("you").onTap([this] { page(1); });
    need("bestlegion").onTap([this] { switchAttributes(); });
    need("left.heronode.xingdian").onTap([this] {
        g_scene->openDialog("AwakeInfoPanel", {{"heroId", m_args.heroId}});
    });
    // Fills the dialog for the first time. Step 0 passes the check in page() that otherwise skips
    // an unchanged hero.
    page(0);
}

void RecruitHeroPanel::onExit() {
    // Otherwise the voice could go on after the dialog has closed.
    Audio::stopEffect(m_voice);
    Dialog::onExit();
}

void RecruitHeroPanel::page(int step) {
    // The new hero is worked out from the old id before exchange() stores it, and `old` receives
    // the previous one.
    const int old = std::exchange(m_args.heroId, turnToHero(*this, m_args.heroList, m_args.heroId, step));
    // If the arrow leads to the same hero, nothing is redrawn and his voice doesn't start again.
    if (step != 0 && m_args.heroId == old) return;
    if (m_attributes) m_attributes->setModel(m_args.heroId);
    refresh();
}

void RecruitHeroPanel::switchAttributes() {
    AttrListNode::turnCard(m_attributes, need("left"), "heronode", need<Button>("bestlegion"), m_args.heroId);
}

void RecruitHeroPanel::refresh() {
    const HeroConfig& row = *HeroConfig::find(m_args.heroId);
    const Node &card = need("left.heronode"), &info = need("info");
    showHeroPicture(card.need<Sprite>("icon"), row, row.quality);
    card.need("xingdian").setVisible(row.is_awaken);
    // The handle is reset along with the stop. If the next hero has no sound, m_voice stays 0 and
    // a later stop doesn't use the old handle.
    Audio::stopEffect(std::exchange(m_voice, 0));
    if (!row.sound.empty()) m_voice = Audio::playEffect(row.sound);

    const auto skill = SkillConfig::find(row.skill_id);
    // Without a skill the texts are emptied, because the labels may still show the hero of the
    // previous page.
    info.need<Label>("skillname").setString(skill ? skill->name : "");
    info.need<Label>("skilldes").setRichText(skill ? skill->desp : "");
    // The first anger_cost icons are visible: a cost of 3 shows 1 to 3 and hides 4. Without a
    // skill all are hidden.
    for (int i = 1; i <= 4; ++i) info.need("energ" + std::to_string(i)).setVisible(skill && skill->anger_cost >= i);

    // There are three labels, however many bonds the hero has. With two bonds, Fate3 is emptied,
    // and a fourth bond would not be shown.
    for (size_t i = 0; i < 3; ++i) {
        info.need<Label>("Fate" + std::to_string(i + 1))
            .setRichText(i < row.fetter.size() ? getFetterStr(row.fetter[i], "New7") : "");
    }

    const auto hero = Hero::create({.heroId = m_args.heroId});  // with his initial values
    if (!hero) return;
    // Each row joins the label of a value and its attribute with the label of the growth and its
    // rate.
    const std::tuple<const char*, int, const char*, double> values[] = {
        {"chief", AttrType::kChiefValue, "chiefgrowth", hero->getChiefGrowValue()},
        {"power", AttrType::kPower, "powergrowth", hero->getPowerGrowValue()},
        {"Intelligence", AttrType::kIntelligence, "Intelligencegrowth", hero->getIntelligenceGrowValue()},
        {"defense", AttrType::kDfs, "dfsgrow", hero->getDfsGrowValue()}};
    for (const auto& [value, attrId, growth, rate] : values) {
        // The cast cuts off the fraction, so 87.9 appears as 87, while a growth of 1.5 appears as
        // (+1.50).
        info.need<Label>(value).setString(std::to_string(static_cast<int>(hero->getAttr(attrId))));
        info.need<Label>(growth).setString(fmt::format("(+{:.2f})", rate));
    }
    // Speed has no growth label, and unlike the four values above it keeps two decimals.
    info.need<Label>("speed").setString(fmt::format("{:.2f}", hero->getAttr(AttrType::kFirst)));
}
