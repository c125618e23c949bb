#pragma once

// Creates the managers that need the messages of the server from the login on. Managers receive a message in the order
// of their creation.
void initManagers();
