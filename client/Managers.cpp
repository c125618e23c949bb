#include "Managers.h"

#include "EventDispatcher.h"
#include "Net/Socket.h"

void initManagers() {
    EventDispatcher::instance();
    Socket::instance();
}
