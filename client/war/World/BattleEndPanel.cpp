#include "Battle/BattleDataManager.h"
#include "Dialog.h"
#include "Hero/HeroDisplay.h"
#include "Looks/PlayerPictures.h"
#include "Report/ReportManager.h"
#include "Report/ReportNodes.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "World/WorldMapManager.h"
#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

namespace {

constexpr float kHero = 48, kStep = 53.6f;  // six heroes are as wide as the bar above them

// Shows the heroes of one side, beginning at the outer edge. Defeated heroes are grey.
void showHeroes(Node& row, const BattleHeroes& heroes, bool isEnemy) {
    const BattlePlayer& player = BattleDataManager::instance().getPlayer();
    float at = 0;
    for (const auto& [pos, hero] : heroes) {
        if (!HeroConfig::find(hero.heroId)) continue;  // the city wall isn't a hero
        const auto troops = player.getTroopsByHeroId(isEnemy, hero.heroId);
        const double left = troops ? troops->getAttr(AttrType::kHp) : 0;
        auto& icon = row.add(std::make_shared<Sprite>());
        icon.setFixedSize({kHero, kHero});
        showHeroPortrait(icon, hero.heroId, hero.quality);
        auto& bar = row.add(std::make_shared<ProgressBar>(Size{kHero, 8}));
        bar.setPercent(static_cast<float>(left / static_cast<double>(std::max<int64_t>(hero.hp, 1)) * 100));
        if (isEnemy) {
            icon.setPlacement({.right = at, .top = 0});
            bar.setPlacement({.right = at, .top = kHero + 5});
        } else {
            icon.setPlacement({.left = at, .top = 0});
            bar.setPlacement({.left = at, .top = kHero + 5});
        }
        if (left <= 0) icon.setGray(true);
        at += kStep;
    }
}

}  // namespace

// Shows the result after the player has watched a fight on the world map. Fights that have no dialog of their own use
// this one, too. A tap leaves the battle.
class BattleEndPanel : public Dialog {
public:
    struct Args {
        int64_t reportId = 0;
        FIELDS(reportId);
    };
    explicit BattleEndPanel(Args args) : m_args(args) {
        fileName = "GameScene/NodeUI/WorldBattleEnd";
        isAnnouncement = true;
    }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { ReportManager::instance().leaveReplay(); }

private:
    std::string getTitle(const Report& report) const;
    const Args m_args;
};
REGISTER_DIALOG(BattleEndPanel, "World.BattleEndPanel");

std::string BattleEndPanel::getTitle(const Report& report) const {
    const std::string town = report.getPlace();
    if (town.empty()) return "";
    const char* key = report.isOfDefence() ? (report.isWon() ? "World_held" : "World_fallen")
                                           : (report.isWon() ? "World_taken" : "World_notTaken");
    return Serialize::format(key, town);
}

void BattleEndPanel::initNode() {
    ViewUtil::pulse(need("continue"));
    const Report* report = ReportManager::instance().getReport(m_args.reportId);
    if (!report) return;
    const bool isWon = report->isWon();
    need("won").setVisible(isWon);
    need("lost").setVisible(!isWon);
    const std::string title = getTitle(*report);
    need("place").setVisible(!title.empty());
    need<Label>("place.text").setString(title);
    showSide(*m_csNode, {"name1", "legion1", "hp1", "bar1"}, report->getAttackerInfo());
    showSide(*m_csNode, {"name2", "legion2", "hp2", "bar2"}, report->getDefencerInfo());
    const BattleDataManager& battle = BattleDataManager::instance();
    showHeroes(need("men1"), battle.getAttackerHero(), false);
    showHeroes(need("men2"), battle.getDefenderHero(), true);

    // The picture shows the city in the colour of the fight's winner, with his flag.
    need<Art>("sky").setArt({isWon ? "glory" : "glory-lost"});
    const ReportSide& victor = report->isAttackerVictory() ? report->getAttackerInfo() : report->getDefencerInfo();
    const WorldRole* owner = WorldMapManager::instance().getRole(victor.id);
    const std::string tones = owner ? owner->getTones() : isWon ? "lord1" : "lord3";
    need<Art>("town").setTones(tones);
    need<Art>("flag").setTones(tones);
    need<Label>("mark").setString(owner ? owner->mark : Text::getChar(victor.name, 1));
}
