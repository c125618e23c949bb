#pragma once

#include "Login/LoginManager.h"
#include "Scene.h"

// For developers: signs one of the test accounts in and enters the selected server, without any input.
class TestLoginScene : public Scene, public LoginObserver {
public:
    void init() override;
    void onEnter() override;
    void onLoginLoginServer(int errorCode) override;
};
