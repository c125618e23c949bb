#pragma once

#include <map>

#include "ArmyArrays/ArmyTactical.h"
#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct ArmyTacticalObserver {
    virtual void onArmyTactInfoReply() {}
    virtual void onArmyTactAdjustReply(const ArmyTactical&) {}
    virtual void onArmyTactUpStageReply(const ArmyTactical&) {}
    virtual void onArmyTactUpLevelReply(const ArmyTactical&) {}

protected:
    ~ArmyTacticalObserver() = default;
};

// The army arrays: the stronger the heroes in them, the more all heroes gain.
class ArmyTacticalManager : public BaseModel<ArmyTacticalObserver>, public Singleton<ArmyTacticalManager> {
public:
    ArmyTacticalManager();

    static int getOpenLevel();
    static bool checkOpen();
    static std::string getOpenTips();

    const std::map<int, ArmyTactical>& getAllArmyTactical() const { return m_ats; }  // by id
    const ArmyTactical& getArmyTactical(int id) const { return m_ats.at(id); }
    AttributeMap getAttr() const;  // of all of them, for every hero
    // It can be raised to give more, or is empty, and who stands in none would bring it a level.
    bool canGrow(const ArmyTactical& array) const;

    void onArmyTactInfoRequest();
    // Who stands in another array leaves that one first.
    void onArmyTactAdjustRequest(int id, const std::vector<int64_t>& heroUids);
    void onArmyTactUpStageRequest(int id);
    void onArmyTactUpLevelRequest(int id);

private:
    template <class Reply>
    void listenToChange(void (ArmyTacticalObserver::*notice)(const ArmyTactical&));

    std::map<int, ArmyTactical> m_ats;
};
