#pragma once

// Creates managers when the client starts, so that they receive the messages of the server from the login on. They
// receive a message in the order of their creation.
void initManagers();
