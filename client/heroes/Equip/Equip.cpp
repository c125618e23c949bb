#include "Equip/Equip.h"

#include "Depot/ItemModel.h"
#include "Equip/EquipTables.h"
#include "Hero/HeroUtil.h"
#include "Metadatas/Table.h"
#include "Util/Number.h"
#include "Util/TableAdd.h"
#include "proto/type2.pb.h"

REGISTER_TABLE(EquipConfig);
REGISTER_TABLE(EquipUpConfig);
REGISTER_TABLE(EquipLevelUpConfig);
REGISTER_TABLE(EquipmentQualityConfig);
REGISTER_TABLE(AffinationMasterConfig);

namespace {
template <class Config>
void addReturns(std::map<int, int64_t>& sum, int id, int64_t times = 1) {
    if (const Config* row = Config::find(id)) tableAdd(sum, row->returns, times);
}
}  // namespace

Equip::Equip(const msg::msgbagitem& record) : m_uid(record.id()), m_item(std::make_shared<EquipItemModel>(record)) {
    updateInfo(record);
}

void Equip::updateInfo(const msg::msgbagitem& record) {
    m_equipId = static_cast<int>(record.type_id());
    m_strengthLv = Number::toCount(record.strength_level());
    m_level = Number::toCount(record.level());
    m_washes = record.wash_attribute_size();
    m_item->updateInfo(record);
}

int64_t Equip::getHeroUid() const { return m_item->getEquipCardId(); }
void Equip::setHeroUid(int64_t heroUid) { m_item->setEquipCardId(heroUid); }

std::vector<Equip::Attribute> Equip::getAddAttr() const {
    std::vector<Attribute> list;
    for (const auto& [attrId, value] : ItemUtil::getEquipAttrList(m_equipId, m_strengthLv))
        list.push_back({attrId, double(value)});
    return list;
}

bool Equip::canReborn() const { return getHeroUid() <= 0 && (m_strengthLv > 0 || m_level > 0 || m_washes > 0); }

std::map<int, int64_t> Equip::getRebornReturn(int washExp) const {
    std::map<int, int64_t> sum;
    const EquipConfig* row = EquipConfig::find(m_equipId);
    const int place = (row ? row->type : 1) * 1000;
    if (m_strengthLv > 0) addReturns<EquipUpConfig>(sum, place + std::min(m_strengthLv, HeroUtil::kMaxStrengthLv));
    if (m_level > 0) addReturns<EquipLevelUpConfig>(sum, place + m_level);
    const int quality = ItemUtil::getQuality(m_equipId);
    const EquipmentQualityConfig* washing = EquipmentQualityConfig::find(quality);
    if (washExp > 0 && washing && washing->exp > 0)
        addReturns<EquipmentQualityConfig>(sum, quality, (washExp + washing->exp - 1) / washing->exp);
    return sum;
}
