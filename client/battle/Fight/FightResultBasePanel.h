#pragma once

#include <functional>
#include <string>

#include "Dialog.h"

// The suggestions after a lost fight.
enum class FailedJumpType {
    shengji = 1,    // 升级: raise the level of a hero
    shengxing = 2,  // 升星: raise the stars of a hero
    peiyang = 3,    // 培养: any other way to become stronger
    shouchong = 4   // 首充: the gift for the first payment
};

// Base class of the dialogs after a fight that the player may have lost. After a defeat, their buttons open the screens
// on which the player can become stronger. A button is grey if the player can't improve anything there now.
// The layouts for a defeat have the node `buzhen` and some of the nodes `shengji`, `shengxing`, `peiyang` and
// `shouchong`. After a defeat, initNode() must call initFailedGuide() with the parent of these nodes.
class FightResultBasePanel : public Dialog {
protected:
    // `embattle` opens the line-up with which the player lost. Pass it only if he has better heroes for this line-up:
    // the button for it appears only then.
    void initFailedGuide(Node& guides, std::function<void()> embattle = nullptr);
    void onFailedJump(FailedJumpType type);
    // Returns the scene in which the suggested screen opens: by default the world map if the player is there, else
    // home.
    virtual std::string getJumpToTargetScene() const;
    // Returns a function that is also called when the player follows a suggestion, or null.
    virtual std::function<void()> getSwitchSceneCallback() const { return nullptr; }

private:
    void jump(std::function<void()> open) const;
};
