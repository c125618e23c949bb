#pragma once

#include "Login/LoginManager.h"
#include "Scene.h"

class DragSelectContainer;
class Skeleton;

// The player picks a portrait and a name for a new lord.
class CreateRoleScene : public Scene, public LoginObserver {
public:
    void init() override;
    void onEnter() override;
    void onLoginLoginServer(int errorCode) override;
    void onRoleRefused(const std::vector<std::string>& words) override;

    // The refused words of a name in red.
    static std::string markWords(const std::string& name, const std::vector<std::string>& words);
    // The tip that says what is wrong with a name; "" when it is fine.
    static std::string findFault(const std::string& name);

private:
    void selectRole(int position);
    void showRole();
    void showSurname();
    void showInput();
    void submit();

    DragSelectContainer* m_carousel = nullptr;
    Skeleton* m_figure = nullptr;
    int m_position = 0;
    int m_server = 0;  // where the lord will live
};
