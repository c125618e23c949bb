/*
 * Redraws a tab for the chosen treasure and remembers which treasure and step it showed, so that
 * the next refresh can tell growth from a mere change of choice.
 */
#include "Treasures/FabaoTabNode.h"

#include <algorithm>

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Treasures/FabaoItemView.h"

void FabaoTabNode::refresh() {
    constexpr size_t kMaxFlashes = 3;
    const Fabao* fabao = getFabao();
    setVisible(fabao != nullptr);
    if (!fabao) return;
    need<FabaoItemView>("EquipItem").setFabao(fabao->getUid());
    const auto [step, values] = setFabao(*fabao);
    // Without the comparison of uids, choosing a treasure of a higher level would flash too.
    if (fabao->getUid() == m_shownUid && step > m_shownStep && isShown())
        createAttrEffect(find("effect"), static_cast<int>(std::min(values, kMaxFlashes)), m_spacing);
    m_shownUid = fabao->getUid();
    m_shownStep = step;
}

bool FabaoTabNode::canGrow(bool isTop, const char* topKey, int lordLevel) {
    const bool isLordBelow = GamePlayer::instance().getLevel() < lordLevel;
    // If both reasons apply, the tip is the one about the top.
    if (isTop || isLordBelow) tell(Serialize::text(isTop ? topKey : "fabao_lordLevel"));
    return !isTop && !isLordBelow;
}
