/*
 * Compares a city's current level with the next one and handles the upgrade, which is paid with
 * ore and then sped up by formations in the building slots. refresh() updates the whole dialog and
 * derives its height from the number of rows that refreshAttrs() returns, while a timer updates
 * only the slots each second. upgrade() checks the conditions, asks for confirmation and sends the
 * request. The notifications about this city then lead through follow() back to refresh().
 */
#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "Elements/Rows.h"
#include "Legion/FamilyManager.h"
#include "LegionWar/LegionCityDialog.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "WarMap/CityPicture.h"
#include "WarMap/LegionCardView.h"
#include "platform/Sprite.h"
#include "shared/legion/FamilyPowerConfig.h"

// The dialog for upgrading a city (城池建设). The player starts the upgrade with ore. After that, formations do the
// work.
class LegionCityConstructePanel : public LegionCityDialog {
public:
    struct Args {
        int city = 0;
        FIELDS(city);
    };
    explicit LegionCityConstructePanel(Args args) : LegionCityDialog(args.city) {
        fileName = "LegionScene/NodeUI/LegionCityConstructe";
    }
    void onUpgradeCity(int cityId) override { follow(cityId); }
    void onCityUpgradeAddSpeed(int cityId) override { follow(cityId); }

protected:
    void initNode() override;
    void refresh() override;

private:
    void follow(int cityId) {
        if (cityId == m_cityId) refresh();
    }
    // Needs an existing city, because getCity() isn't checked here.
    bool isHighest() const { return getCity()->getLevel() >= getCity()->getMaxLevel(); }
    int refreshAttrs();
    void refreshSlots();
    void upgrade();
};
REGISTER_DIALOG(LegionCityConstructePanel, "Map.LegionCityConstructePanel");

void LegionCityConstructePanel::initNode() {
    need("upgrade.up").onTap([this] { upgrade(); });
    // Positions count from 1, in the names of the nodes as well as in getTroopInfo().
    for (int pos = 1; pos <= LegionCity::kTechTroopCount; ++pos) {
        need("building.slot" + std::to_string(pos)).onTap([this, pos] {
            if (getCity() && !getCity()->getTroopInfo(pos))
                g_scene->openDialog("Map.LegionTechSelectJSDPanel", {{"city", m_cityId}, {"pos", pos}});
        });
    }
    setTimer(
        1,
        [this] {
            // The timer also fires when there is no city, and refreshSlots() would dereference
            // null.
            if (getCity()) refreshSlots();
        },
        "time", Timer::kForever);
}

void LegionCityConstructePanel::refresh() {
    constexpr float kRow = 28, kAttrs = 208, kTray = 136, kFoot = 18;
    const LegionCity& city = *getCity();
    need<CityPicture>("now.city").show(legionWar(), city);
    need<CityPicture>("next.city").show(legionWar(), city);
    need<Label>("now.name").setString(city.getBuildName());
    need<Label>("next.name").setString(city.getBuildNameNextLevel());
    need("next.scaffold").setVisible(city.isInBuilding());
    for (const char* part : {"next", "arrow"}) need(part).setVisible(!isHighest());
    need("most").setVisible(isHighest());
    const Placement middle{.top = 160}, besideNext{.left = 196, .top = 160};
    // At the highest level, the next city and the arrow are hidden, so the current city moves to
    // the middle.
    need("now").setPlacement(isHighest() ? middle : besideNext);
    need("upgrade").setVisible(!isHighest() && !city.isInBuilding());
    need("building").setVisible(!isHighest() && city.isInBuilding());
    const auto rows = static_cast<float>(refreshAttrs());
    // With 3 rows, the height is 208 + 3 * 28 + 136 = 428. At the highest level the small foot
    // replaces the tray, which gives 208 + 84 + 18 = 310.
    m_csNode->setContentSize({m_csNode->getContentSize().width, kAttrs + rows * kRow + (isHighest() ? kFoot : kTray)});

    showOre("upgrade.cost", "upgrade.up", city.getLevelUpCost());
    // The maximum is raised to at least 1, so the division below also works if the city reports 0.
    // 50 of 200 points fill 25 percent of the bar.
    const int64_t reached = city.getCurJianSheDu(), needed = std::max<int64_t>(city.getMaxJianSheDu(), 1);
    need<ProgressBar>("building.bar").setPercent(static_cast<float>(reached) / static_cast<float>(needed) * 100);
    need<Label>("building.points").setString(std::to_string(reached) + "/" + std::to_string(needed));
    refreshSlots();
}

// Shows the attributes that the next level improves, with their old and new values. At the highest level, shows the
// current values. Returns the number of rows.
int LegionCityConstructePanel::refreshAttrs() {
    constexpr size_t kShown = 2;  // attributes per technology
    struct Texts {
        std::string before, after;
    };
    // Technologies that affect the same group share a row, with their texts joined by commas. The
    // map sorts by group, so the rows keep their order from one refresh to the next.
    std::map<int, Texts> groups;
    for (const LegionTech* tech : getCity()->getTechList()) {
        // side selects the column to fill, so the same code collects the old and the new values.
        // Texts of group 0 don't get a row.
        const auto collect = [&](int level, std::string Texts::* side) {
            const LegionTech::Attrs& attrs = tech->getAttrList(level);
            for (size_t i = 0; i < std::min(kShown, attrs.size()); ++i) {
                const LegionTechAttrText text = getLegionTechAttrText(attrs[i].first, attrs[i].second);
                if (text.group == 0) continue;
                std::string& joined = groups[text.group].*side;
                joined += (joined.empty() ? "" : ", ") + text.text;
            }
        };
        collect(tech->getLevel(), &Texts::before);
        if (!isHighest()) collect(getCity()->getTechNextLevel(tech->getTechType()), &Texts::after);
    }
    // Drops the groups that the upgrade doesn't change. At the highest level, after is empty
    // everywhere and so differs from the collected values, which therefore stay.
    std::erase_if(groups, [](const auto& group) { return group.second.before == group.second.after; });
    Node& rows = need("attrs");
    // Without this, each refresh would add its rows below the old ones.
    rows.removeAllChildren();
    for (const auto& [group, texts] : groups) {
        auto& row = rows.add(std::make_shared<Growth>(getLegionTechAttrTarget(group)));
        row.show(texts.before, texts.after);
        // The height must match kRow in refresh(), which reserves the space for the rows.
        row.setContentSize({724, 28});
    }
    return static_cast<int>(groups.size());
}

void LegionCityConstructePanel::refreshSlots() {
    const int64_t now = serverTime();
    for (int pos = 1; pos <= LegionCity::kTechTroopCount; ++pos) {
        Node& slot = need("building.slot" + std::to_string(pos));
        const LegionTechTroop* helper = getCity()->getTroopInfo(pos);
        const LegionTroop* troop = helper ? legionWar().getTroop(helper->troopId) : nullptr;
        // A slot is busy only while its formation exists, has cards, is in the state kTechAddSpeed
        // and hasn't reached its end time. troop is null whenever helper is, so testing troop
        // first also protects the access to helper. The test for cards protects front() below.
        const bool isBusy = troop && !troop->getCardList().empty() &&
                            troop->getState() == LegionTroopState::kTechAddSpeed && helper->endTime >= now;
        slot.need("free").setVisible(!isBusy);
        slot.need("icon").setVisible(isBusy);
        slot.need("time").setVisible(isBusy);
        if (!isBusy) continue;
        showPortrait(slot.need<Sprite>("icon"), troop->getCardList().front());
        // isBusy guarantees endTime >= now, so the time shown is never negative.
        slot.need<Label>("time").setString(formatTime("H:M:S", helper->endTime - now));
    }
}

void LegionCityConstructePanel::upgrade() {
    if (!getCity() || getCity()->isInBuilding()) return;
    // A player whose post doesn't allow upgrades is told which posts do.
    if (!FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kLegionTechnologyLevelUp))
        return void(g_scene->showTips(Serialize::format(
            "Map_CityConstructe_1", LegionWarPowerConfig::find("legion_technology_level_up")->getPosts())));
    // The first match wins, so a city at the highest level is reported as such whatever its price
    // is. Otherwise a price of 0 or less is refused, so the question below has a price above 0.
    const char* refusal = isHighest()                        ? "LegionWorks_highest"
                          : getCity()->getLevelUpCost() <= 0 ? "LegionWorks_fixed"
                                                             : nullptr;
    if (refusal) return g_scene->showTipByKey(refusal);
    // Gives 0 as soon as the upgrade is running. As the price in the question is above 0, an
    // upgrade that somebody else starts in the meantime appears to the check as a different price.
    const auto getPrice = [](const LegionCity& city) { return city.isInBuilding() ? 0 : city.getLevelUpCost(); };
    const int64_t price = getPrice(*getCity());
    openDialog<CostConfirmPanel>({.cost = price,
                                  .costId = kLegionIronOreItemId,
                                  .desc = Serialize::text("LegionWorks_up"),
                                  .okHandler = [id = m_cityId] { legionWar().onUpgradeCityRequest(id); },
                                  .check = makePriceCheck(price, getPrice)});
}
