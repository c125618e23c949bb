#include "World/CitySlip.h"

#include "Hero/HeroManager.h"
#include "Looks/PlayerPictures.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "WarMap/CityPicture.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

void CitySlip::show(const WorldCity& city) {
    need<CityPlate>("owner").show(WorldMapManager::instance().getRole(city.getOwnerId()));
    need<Label>("name").setString(city.getName());
    need<Label>("level").setString(Serialize::format("World_levelOf", city.getLevel()));
    need("own").setVisible(city.isMy());
    need("other").setVisible(!city.isMy());
    const float height = city.isMy() ? showTroops(city) : showOwner(city);
    setContentSize({getContentSize().width, height});
    setPlacement({.left = 0, .top = 0});
}

float CitySlip::showTroops(const WorldCity& city) {
    Node& own = need("own");
    own.need<Label>("reserve").setString(Text::formatCount(static_cast<int64_t>(city.getReserveHp())));
    own.need<Label>("product").setString(Serialize::format("World_perHour", city.getReserveHpProduct()));
    const WorldTroops troops = city.getTroops();
    auto next = troops.begin();
    for (int row = 1; Node* line = own.find("troop" + std::to_string(row)); ++row) {
        line->setVisible(next != troops.end());
        if (next == troops.end()) continue;
        const WorldTroop& troop = next->second;
        const Hero* hero = HeroManager::instance().getHero(troop.heroId);
        line->need<Label>("hero").setString(hero ? hero->getName() : "");
        line->need<Label>("hp").setString(Text::formatCount(troop.hp));
        line->need<ProgressBar>("bar").setPercent(static_cast<float>(troop.hp) /
                                                  static_cast<float>(std::max<int64_t>(troop.maxHp, 1)) * 100);
        ++next;
    }
    constexpr float kHead = 82, kRow = 26;
    return kHead + kRow * static_cast<float>(troops.size());
}

float CitySlip::showOwner(const WorldCity& city) {
    Node& other = need("other");
    const WorldMapManager& map = WorldMapManager::instance();
    const WorldRole* owner = map.getRole(city.getOwnerId());
    other.need("icon").setVisible(owner != nullptr);
    other.need("lord").setVisible(owner != nullptr);
    if (owner) {
        setPlayerIconNodeImage(other.need<Sprite>("icon"), owner->icon, owner->name);
        other.need<Label>("lord").setString(owner->name);
    }
    other.need<Label>("family").setString(owner ? owner->groupName : Serialize::text("World_nobody"));
    other.need("family").setPlacement({.left = owner ? 56.f : 0.f, .top = 26});
    const std::string unknown = Serialize::text("World_unknown");
    const WorldCity::Guard guard = city.getGuard();
    other.need<Label>("guard").setString(
        city.isKnown() ? Serialize::format("World_guards", guard.count, Text::formatCount(guard.hp)) : unknown);
    other.need<Label>("time").setString(formatTime("H:M:S", WorldRules::marchTime(city.isOur())));
    constexpr float kHeight = 172;
    return kHeight;
}
