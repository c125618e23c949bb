#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Metadatas/TableRows.h"
#include "proto/Player.names.h"

class Sprite;

// Rows of FunctionNoticeConfig that code asks for.
enum class FunctionOpenId {
    kMingWang = 4,
    kWangDao = 11,
    kJueWei = 25
};

// When a feature opens, what the player hears of it before, and what he gets for it.
struct FunctionNoticeConfig : Table<FunctionNoticeConfig> {
    enum class Condition {
        kLordLevel = 1,
        kMainHall,
        kMatchTier,
        kServerDay
    };
    struct Panel {
        std::string name;  // a dialog, or a feature's key
        nlohmann::json arg;
        FIELDS(name, arg);
    };
    int id = 0;
    std::string name, desc;
    std::string icon, character;  // its picture, and the sign that stands in for it
    Condition open_condition = Condition::kLordLevel;
    int open_level = 0;  // the level, tier or day of the condition
    int is_notice = 0;   // 1: announced on the home screen
    Panel panel;
    std::vector<std::pair<int, int64_t>> reward;

    FIELDS(id, name, desc, icon, character, open_condition, open_level, is_notice, panel, reward);
};

void showFunctionIcon(Sprite& icon, const FunctionNoticeConfig& row);

inline constexpr Event<> function_reward_changed{"function_reward_changed"};

struct FunctionNoticeObserver {
    virtual void onGetFunctionReward(int /*id*/) {}

protected:
    ~FunctionNoticeObserver() = default;
};

// Which features are open to the player. Those without a row are.
class FunctionNoticeManager : public BaseModel<FunctionNoticeObserver>, public Singleton<FunctionNoticeManager> {
public:
    FunctionNoticeManager();

    bool checkOpen(int id) const;
    bool checkOpen(FunctionOpenId id) const { return checkOpen(static_cast<int>(id)); }
    std::string getOpenTips(int id) const;  // "20级开启"
    std::string getOpenTips(FunctionOpenId id) const { return getOpenTips(static_cast<int>(id)); }
    int getOpenLevel(int id) const;
    int getOpenLevel(FunctionOpenId id) const { return getOpenLevel(static_cast<int>(id)); }
    // The next feature that the lord's level will open; null when all are open.
    const FunctionNoticeConfig* getFunctionNoticeForHomeUI() const;

    // A feature that has opened pays once.
    bool canGetReward(const FunctionNoticeConfig& row) const;
    bool isRewarded(int id) const;
    void onGetRewardRequest(int id);

private:
    void onGetRewardReply(const msg::msgs10216& reply);
};
