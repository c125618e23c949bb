#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Bag.names.h"
#include "proto/Fabao.names.h"
#include "proto/type2.names.h"
#include "shared/heroes/FabaoUtil.h"

class FabaoItemModel;

// A treasure (法宝) that the player owns.
class Fabao {
public:
    explicit Fabao(const msg::msgbagitem& record);
    void updateInfo(const msg::msgbagitem& record);
    int64_t getUid() const { return m_uid; }
    int getItemId() const { return m_itemId; }
    int getLevel() const { return m_level; }
    int getJinglianDegree() const { return m_refine; }
    int getJinglianProgress() const { return m_progress; }
    int getStarLevel() const { return m_star; }
    int64_t getHeroUid() const { return m_heroUid; }  // the hero who wears the treasure; 0: none
    bool isEquipped() const { return m_heroUid > 0; }
    void setHeroUid(int64_t heroUid) { m_heroUid = heroUid; }
    const std::shared_ptr<FabaoItemModel>& asItem() const { return m_item; }
    AttributePairs getAdditionalAttributeListOnLevel() const {
        return FabaoUtil::getLevelAttributeList(m_itemId, m_level, m_star);
    }
    AttributePairs getAdditionalAttributeListOnJinglianDegree() const {
        return FabaoUtil::getJinglianAttributeList(m_itemId, m_refine, m_star);
    }
    // Returns the sum of the attributes from level, refinement and stars.
    AttributeMap getAllAdditionalAttributes() const {
        return FabaoUtil::getAllAttributes(m_itemId, m_level, m_refine, m_star);
    }
    std::map<int, int64_t> getRebornReturn() const {
        return FabaoUtil::getRebornReturn(m_itemId, m_level, m_refine, m_star);
    }
    bool canReborn() const { return m_level > 0 || m_star > 0 || m_refine > 0 || m_progress > 0; }

private:
    int64_t m_uid, m_heroUid = 0;
    int m_itemId = 0, m_level = 0, m_star = 0, m_refine = 0, m_progress = 0;
    std::shared_ptr<FabaoItemModel> m_item;
};

struct FabaoObserver {
    virtual void onUnequippedFabaosChanged() {}
    // DepotManager handles the message about the change later, so its item counts are still the old ones.
    virtual void onFabaoDataChanged(int64_t /*uid*/) {}
    virtual void onFabaoRefineSuccessful(int64_t /*uid*/, int /*progress*/) {}

protected:
    ~FabaoObserver() = default;
};

// The player's treasures (法宝). Each hero can wear one.
class FabaoManager : public BaseModel<FabaoObserver>, public Singleton<FabaoManager> {
public:
    FabaoManager();
    Fabao* getFabao(int64_t uid) const;  // null if the player doesn't own the treasure
    std::vector<std::shared_ptr<FabaoItemModel>> getAllUnequippedFabaoItemList() const;
    void changeFabaoToEquipped(int64_t uid, int64_t heroUid);
    void changeFabaoToUnequipped(int64_t uid) { changeFabaoToEquipped(uid, 0); }

    // Both functions return whether the lord's level allows treasures. If it doesn't, checkOpen() also shows a tip with
    // the required level.
    static bool isOpen();
    static bool checkOpen();

    // The server reports the new state of the treasure as a change of the bag.
    void onUpgradeFabaoLevelRequest(int64_t uid, int levels);
    void onRefineFabaoRequest(int64_t uid, int times);
    void onUpgradeFabaoStarRequest(int64_t uid, const std::vector<int64_t>& eaten);

private:
    void onReceiveFabaoRefineResultReply(const msg::msgs10440& reply);
    void onReceiveAllOwnedEquipableItem(const msg::msgs10600& push);
    void onReceiveChangedEquipableItems(const msg::msgs10601& push);
    std::map<int64_t, std::unique_ptr<Fabao>> m_fabaos;
};
