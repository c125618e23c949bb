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

// The army arrays (军阵). The player puts heroes into each array. The more fight power they have, the higher the
// array's level can be, and the level strengthens all heroes.
class ArmyTacticalManager : public BaseModel<ArmyTacticalObserver>, public Singleton<ArmyTacticalManager> {
public:
    ArmyTacticalManager();

    static int getOpenLevel();
    static bool checkOpen();
    static std::string getOpenTips();

    const std::map<int, ArmyTactical>& getAllArmyTactical() const { return m_ats; }  // by id
    const ArmyTactical& getArmyTactical(int id) const { return m_ats.at(id); }
    AttributeMap getAttr() const;  // attributes that all arrays together add to every hero
    // True if the array should have a red dot: the player can take a step that strengthens the heroes, or the array
    // would have enough fight power for its next level if heroes who are in no array filled its free places.
    bool canGrow(const ArmyTactical& array) const;

    void onArmyTactInfoRequest();
    // Sets the heroes of an array. Heroes who are in another array are removed from it first.
    void onArmyTactAdjustRequest(int id, const std::vector<int64_t>& heroUids);
    void onArmyTactUpStageRequest(int id);
    void onArmyTactUpLevelRequest(int id);

private:
    template <class Reply>
    void listenToChange(void (ArmyTacticalObserver::*notice)(const ArmyTactical&));

    std::map<int, ArmyTactical> m_ats;
};
