#pragma once

#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct PeakContestObserver {
    virtual void updateFirstGroup() {}

protected:
    ~PeakContestObserver() = default;
};

// The peak arena.
class PeakContestManager : public BaseModel<PeakContestObserver>, public Singleton<PeakContestManager> {
public:
    std::string getFirstGroupName() const { return {}; }  // the leading legion
};
