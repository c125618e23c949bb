/*
 * Reads a skill's properties from its table row; the name comes from the item with the same id.
 */
#include "Awake/HeroPsvSkill.h"

#include "Depot/ItemUtil.h"
#include "Hero/HeroTables.h"

int HeroPsvSkill::getId() const { return m_config.id; }
const std::string& HeroPsvSkill::getName() const { return ItemUtil::getName(m_config.id); }
int HeroPsvSkill::getQuality() const { return m_config.quality; }
