#pragma once

#include "Dialog.h"

// A text notice; a tap beside it closes it.
class LoginTips : public Dialog {
public:
    struct Args {
        std::string content;
        FIELDS(content);
    };
    explicit LoginTips(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};

// The name of a guest's account, to be copied.
class TouristAccountTips : public Dialog {
public:
    struct Args {
        std::string username;
        FIELDS(username);
    };
    explicit TouristAccountTips(Args args);

protected:
    void initNode() override;

private:
    Args m_args;
};
