/*
 * Makes a socket into a ScriptHost whose calls each send one request and block until the answer
 * comes.
 */
#include "engine/driver/ScriptHost.h"

#include <fcntl.h>
#include <sys/socket.h>

namespace engine {

ScriptHost HostAtSocket(int socket) {
  fcntl(socket, F_SETFD, FD_CLOEXEC);
  return [socket](const std::vector<std::string>& request) -> std::string {
    std::string packet;
    for (const std::string& word : request) packet += word + '\0';
    // The last byte is never received into, so even the longest answer ends with a 0.
    char answer[4096] = {};
    const bool isAnswered =
        send(socket, packet.data(), packet.size(), MSG_NOSIGNAL) > 0 && recv(socket, answer, sizeof answer - 1, 0) > 0;
    return isAnswered ? answer : "the script's host doesn't answer";
  };
}

}  // namespace engine
