#include "Equip/EquipChoosePanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Equip/EquipManager.h"
#include "Fabao/FabaoUtil.h"
#include "Hero/HeroManager.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(EquipChoosePanel, "Equip.EquipChoosePanel");

namespace {

void wear(int heroId, ItemCommonType type, int pos, int64_t uid) {
    const Hero* hero = HeroManager::instance().getHero(heroId);
    if (!hero) return;
    if (type == ItemCommonType::kEquip)
        HeroManager::instance().onUpdateEquipRequest(heroId, pos, uid);
    else
        HeroManager::instance().onEquipFabaoRequest(hero->getUid(), uid);
}

PropChoosePanel::Args argsOf(const EquipChoosePanel::Args& args) {
    const auto isOffered = [args](const BaseItemModel& item) {
        if (!item.checkCommonType(args.type) || item.isEquipped()) return false;
        if (!args.uids.empty()) return std::ranges::find(args.uids, item.getUid()) != args.uids.end();
        const Equip* equip = EquipManager::instance().getEquip(item.getUid());
        return !equip || args.pos == 0 || equip->getWearPos() == args.pos;
    };
    const auto select = [args](const BaseItemModel& item, int, bool) {
        if (args.selectHandler)
            args.selectHandler(item.getUid());
        else
            wear(args.heroId, args.type, args.pos, item.getUid());
        return PropChoosePanel::Answer{.closes = true};
    };
    return {.checkHandler = isOffered,
            .compare = FabaoUtil::equipmentAndFabaoSortFunc,
            .spaceX = 10,
            .fileName = "GameScene/NodeUI/EquipChooseList",
            .selectHandler = select};
}

}  // namespace

void from_json(const nlohmann::json& json, EquipChoosePanel::Args& args) {
    args.pos = json.value("pos", 0);
    args.heroId = json.value("heroId", 0);
    args.emptyHint = json.value("emptyHint", "");
    const auto type = json.find("type");
    if (type != json.end() && (*type == "fabao" || *type == static_cast<int>(ItemCommonType::kFaBao)))
        args.type = ItemCommonType::kFaBao;
}

EquipChoosePanel::EquipChoosePanel(Args args)
    : PropChoosePanel(argsOf(args)),
      m_emptyText(!args.emptyHint.empty()               ? args.emptyHint
                  : args.type == ItemCommonType::kFaBao ? Serialize::text("equip_choose_noTreasure")
                                                        : Serialize::text("equip_choose_empty")) {}

void EquipChoosePanel::initNode() {
    PropChoosePanel::initNode();
    need<Label>("empty").setString(m_emptyText);
}
