/*
 * Shows one country's array at a time: its souls, its stages and the next achievement of each
 * type, which can be activated here. Selecting a tab sets m_country and redraws everything through
 * refresh(). A tap on an achievement remembers where the button was and sends a request; the reply
 * comes back through ArrayManager as onActivationArray, which redraws and starts the flying light.
 * While the light is on its way, m_soulsOnWay holds its souls back from the counter. When a hero
 * grows, the panel asks the server for the state again and redraws on the reply.
 */
#include <fmt/format.h>

#include "CountryArrays/ArrayManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "NodeView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/Text.h"
#include "platform/Art.h"
#include "platform/Audio.h"
#include "platform/DrawnNodes.h"
#include "platform/Widgets.h"

#include <nlohmann/json.hpp>

namespace {

// The pair holds an attribute's id and its value. Name and text of the value are joined without a
// space.
std::string giftOf(const std::pair<int, double>& gift) {
    const AttrText text = getAttrStr(gift.first, gift.second);
    return text.name + text.value;
}

// Returns the value that each hero needs, for example "60级", "3星2阶" or "一阶觉醒".
std::string goalOf(const GameArrayData::Achievement& achievement) {
    // The second parameter is what each hero must reach; the first, used in setModel, is how many
    // heroes must do so.
    const int threshold = achievement.parameter.second;
    switch (achievement.type) {
        case 1: return Serialize::format("Hero_saintLevel", threshold);
        // The threshold counts phases, so it is split into whole stars and the rest: 3 * kPhases +
        // 2 gives 3 and 2.
        case 2: return Serialize::format("Array_stars", threshold / HeroUtil::kPhases, threshold % HeroUtil::kPhases);
        default: return HeroUtil::PhaseName(threshold) + Serialize::text("Awake_title");
    }
}

}  // namespace

// An achievement of the array: its requirement, the progress and the bonus.
class ArraySoulView : public NodeView {
public:
    using Activate = std::function<void(int id, const Node& button)>;
    explicit ArraySoulView(Activate activate) : m_activate(std::move(activate)) {
        fileName = "MenuScene/NodeUI/CountryArraySoul";
    }
    void setModel(const GameArrayData::Achievement* achievement);

private:
    const Activate m_activate;
};

// Fills the view for one achievement and puts it into one of three states: ready to activate, not
// yet reached, or done.
void ArraySoulView::setModel(const GameArrayData::Achievement* achievement) {
    const std::string type = std::to_string(achievement->type);
    const std::string& country = HeroUtil::CountryName(achievement->country);
    const auto [isMet, count] = ArrayManager::getConditionState(*achievement);
    // This asks about the whole line. It fits the single achievement because getSoulItemList
    // offers the next one while the line is unfinished, and the last one when all are activated.
    const bool isDone = ArrayManager::instance().getArrayData().isComplete(achievement->country, achievement->type);
    // A finished achievement keeps the highlighted colour even if fewer heroes meet its goal now.
    const char* color = isMet || isDone ? "New2" : "A0";
    const int wanted = achievement->parameter.first;

    need<Label>("sign").setString(Serialize::text("Array_sign" + type));
    need<Label>("level").setString(Serialize::text("Array_type" + type));
    need<Label>("num1").setString(Serialize::format("Array_soulGain", achievement->deployment_soul));
    need<Label>("num2").setColorId(color);
    // The wanted number goes in twice, for the requirement and for the progress: with 5 wanted and
    // 3 reached, the last two values are 3 and 5.
    need<Label>("num2").setString(
        Serialize::format("Array_need", wanted, country, goalOf(*achievement), count, wanted));
    std::string gifts;
    for (const auto& gift : achievement->arg) gifts += "  " + giftOf(gift);
    need<Label>("num3").setColorId(color);
    need<Label>("num3").setString(Serialize::format("Array_effect", country, gifts));

    // Once isDone is true, both buttons are hidden and "num4" shows instead. Otherwise isMet
    // chooses between "button1", which activates, and "button2", which opens the list of heroes.
    need("ready").setVisible(isMet && !isDone);
    need("button1").setVisible(isMet && !isDone);
    need("button2").setVisible(!isMet && !isDone);
    need("num4").setVisible(isDone);
    // The id is copied, so the handler doesn't depend on the achievement pointer later. The button
    // goes along because the panel needs its place as the start of the light.
    need("button1").onTap([this, id = achievement->id] { m_activate(id, need("button1")); });
    need("button2").onTap([] { g_scene->openDialog("HeroListPanel"); });
}

// The country arrays (阵法). A tab shows the souls, the stages and the next achievements of one country.
class CountryArrayPanel : public Dialog, public ArrayObserver, public HeroObserver {
public:
    CountryArrayPanel() { fileName = "MenuScene/NodeUI/CountryArray"; }

    void onGetArrayInfo() override { refresh(); }
    void onActivationArray(int id) override;
    // A hero's growth can change how many heroes meet a goal. The panel isn't redrawn here but in
    // onGetArrayInfo, when the reply has arrived.
    void onUpgradeLevel(int) override { ArrayManager::instance().onGetArrayInfoRequest(); }
    void onUpgradeStarLv(int) override { ArrayManager::instance().onGetArrayInfoRequest(); }
    void onAddAttrPoint(int) override { ArrayManager::instance().onGetArrayInfoRequest(); }

protected:
    void initNode() override;

private:
    const GameArrayData& data() const { return ArrayManager::instance().getArrayData(); }
    void refresh();
    void refreshSouls();
    void refreshStages();

    int m_country = Country::kShuGuo;
    Vec m_tapped;                     // centre of the button for the last activation
    std::map<int, int> m_soulsOnWay;  // souls by country whose animation hasn't reached the counter yet
};
REGISTER_DIALOG(CountryArrayPanel, "Awake.CountryArrayPanel");

void CountryArrayPanel::initNode() {
    for (int country = 1; country <= GameArrayData::kCountries; ++country) {
        const std::string name = "troop" + std::to_string(country);
        addTabButton(name, need(name), [this, country] {
            m_country = country;
            // Without this, the list of the new country would start at the offset to which the
            // previous one was scrolled.
            need<ScrollView>("soul").scrollToTop();
            refresh();
            return true;
        });
    }
    need("button").onTap([] { g_scene->openDialog("CountryArrayResonatePanel"); });
    need("details").onTap([this] { g_scene->openDialog("CountryValuePanel", {{"coutryId", m_country}}); });
    observe(ArrayManager::instance());
    observe(HeroManager::instance());
    // Opens the first country that has an achievement to activate.
    int first = 1;
    // The loop runs backwards and doesn't stop at a match, so the lowest country wins. If 2 and 4
    // have something to activate, first becomes 4 and then 2; if none has, it stays 1.
    for (int country = GameArrayData::kCountries; country >= 1; --country) {
        if (ArrayManager::instance().hasArrayActivation(country)) first = country;
    }
    selectTabButton("troop" + std::to_string(first));
    // The request follows observe() above, so the panel is registered when the reply comes.
    ArrayManager::instance().onGetArrayInfoRequest();
}

void CountryArrayPanel::refresh() {
    constexpr const char* kBeasts[] = {"sky-dragon", "sky-tiger", "sky-sparrow", "sky-tortoise"};
    // The name and description of the whole array are taken from its first stage, so each country
    // needs at least one. The reference is to the table's row, not into the temporary vector, and
    // stays valid after this line.
    const DeploymentDetailsConfig& first = *GameArrayData::getStages(m_country).front();
    // Countries count from 1 and the array from 0, so m_country must lie between 1 and 4.
    need<Art>("sky.icon").setArt({kBeasts[m_country - 1], ""});
    std::string downwards;
    // Puts each character on a line of its own. It counts characters, not bytes, because a Chinese
    // character takes several bytes in UTF-8. Positions start at 1, and only the first has no line
    // break before it.
    for (int i = 1; i <= Text::utf8Len(first.name); ++i)
        downwards += (i > 1 ? "\n" : "") + Text::getChar(first.name, i);
    need<Label>("sky.name").setString(downwards);
    need<Label>("sky.describe").setString(first.desc);
    need<Label>("sky.tips")
        .setRichText(
            Serialize::format("Array_tips", first.name, Serialize::text("Array_Tips_" + std::to_string(m_country))));
    refreshSouls();
    refreshStages();
    showRows<ArraySoulView>(need("soul"), ArrayManager::instance().getSoulItemList(m_country),
                            ArraySoulView::Activate([this](int id, const Node& button) {
                                // The position is stored at the tap, in world coordinates, because
                                // refresh() shows the rows anew before the light starts.
                                m_tapped = button.worldBox().getCenterXY();
                                ArrayManager::instance().onActivationRequest(id);
                            }));
}

void CountryArrayPanel::refreshSouls() {
    // With 30 souls in the data and 10 still flying, the counter shows 20. For a country without
    // an entry, operator[] creates one with 0.
    need<Label>("sky.num").setString(
        Serialize::format("Array_souls", data().getSoulNum(m_country) - m_soulsOnWay[m_country]));
}

void CountryArrayPanel::refreshStages() {
    const auto stages = GameArrayData::getStages(m_country);
    // The number of reached stages is also the index of the next one. With 2 reached, indexes 0
    // and 1 are reached, 2 is next and the rest come later.
    const size_t reached = static_cast<size_t>(data().getArrayStage(m_country));
    // The layout decides how many lines there are: the loop ends at the first name that isn't
    // found. Lines beyond the last stage are hidden.
    for (size_t i = 0; Node* line = find("sky.value.value" + std::to_string(i + 1)); ++i) {
        line->setVisible(i < stages.size());
        if (i >= stages.size()) continue;
        const std::string state = i < reached    ? Serialize::text("Array_reached")
                                  : i == reached ? Serialize::format("Array_next", std::to_string(stages[i]->stage))
                                                 : Serialize::text("Array_later");
        line->need("star").setVisible(i < reached);
        auto& text = line->need<Label>("text");
        text.setColorId(i < reached ? "A1" : "A0");
        // Only the stage's first attribute is shown, so each stage must have at least one.
        text.setString(Serialize::format("Array_stage", i + 1, HeroUtil::CountryName(m_country),
                                         giftOf(stages[i]->stage_arg.at(0)), state));
    }
}

// A light flies from the button to the counter of the souls. The counter then includes the new souls.
void CountryArrayPanel::onActivationArray(int id) {
    const auto achievement = GameArrayData::Achievement::find(id);
    // The player may have changed the tab while the request was under way. The light would then
    // fly to another country's counter, so the panel is just redrawn.
    if (!achievement || achievement->country != m_country) return refresh();
    // This must come before refresh(). The data already includes the new souls, so if 10 raise the
    // total from 20 to 30, the counter shows 30 - 10 = 20 until the light arrives.
    m_soulsOnWay[m_country] += achievement->deployment_soul;
    refresh();
    Audio::playEffect("Recruit_Change.mp3");
    auto& light = add(std::make_shared<MovingLight>(), getMaxLocalZOrder() + 1);
    light.setPosition(convertToNodeSpace(m_tapped));
    const Vec counter = convertToNodeSpace(need("sky.num").worldBox().getCenterXY());
    // After a flight of one second the souls are released. They are booked under the achievement's
    // country, not m_country, since the tab may have changed meanwhile; refreshSouls() then
    // updates whichever country is open. The light removes itself last, after the callback has
    // run.
    light.runAction(sequence(moveTo(1, counter).eased(Ease::SineInOut), call([this, achievement] {
                                 m_soulsOnWay[achievement->country] -= achievement->deployment_soul;
                                 refreshSouls();
                             }),
                             removeSelf()));
}
