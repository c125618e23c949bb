#pragma once

#include "Login/LoginManager.h"
#include "Scene.h"

class DragSelectContainer;
class Skeleton;

// The scene in which a new player chooses a portrait and a name for his lord (君主).
class CreateRoleScene : public Scene, public LoginObserver {
public:
    void init() override;
    void onEnter() override;
    void onLoginLoginServer(int errorCode) override;
    void onRoleRefused(const std::vector<std::string>& words) override;

    // Returns the name as rich text, with the refused words in red.
    static std::string markWords(const std::string& name, const std::vector<std::string>& words);
    // Returns the tip that says why a name is invalid, or "" if the name is valid.
    static std::string findFault(const std::string& name);

private:
    void selectRole(int position);
    void showRole();
    void showSurname();
    void showInput();
    void submit();

    DragSelectContainer* m_carousel = nullptr;
    Skeleton* m_flag = nullptr;
    int m_position = 0;
    int m_server = 0;  // the id of the server on which the lord is created
};
