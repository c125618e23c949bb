#pragma once

#include <functional>
#include <string>

#include "Dialog.h"

// What a lost fight suggests.
enum class FailedJumpType {
    shengji = 1,    // a hero's level
    shengxing = 2,  // his stars
    peiyang = 3,    // whatever else makes him or the lord stronger
    shouchong = 4   // the first recharge
};

// Base of the panels after a lost fight: ways to more strength, each to what can be done now. Grey ones say what is
// lacking. Their layouts have some of the children `buzhen`, `shengji`, `shengxing`, `peiyang` and `shouchong`;
// initNode() calls initFailedGuide() with the node that holds them.
class FightResultBasePanel : public Dialog {
protected:
    // `embattle` opens the line-up that lost, if a better one stands ready: that helps first, and so it calls.
    void initFailedGuide(Node& guides, std::function<void()> embattle = nullptr);
    void onFailedJump(FailedJumpType type);
    // Where the suggested screen opens: by default on the map that the player is on.
    virtual std::string getJumpToTargetScene() const;
    // Runs there after it.
    virtual std::function<void()> getSwitchSceneCallback() const { return nullptr; }

private:
    void jump(std::function<void()> open) const;
};
