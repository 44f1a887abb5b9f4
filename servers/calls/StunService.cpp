/*
 * Tells UDP clients which address and port their datagrams come from. The constructor binds the
 * socket and starts a thread in Serve, which checks each datagram and sends back what Answer
 * builds. If binding fails, no thread starts and the port stays 0.
 */
#include "StunService.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace calls {
namespace {

constexpr uint32_t kMagicCookie = 0x2112a442;
constexpr uint16_t kBindingRequest = 0x0001, kBindingSuccess = 0x0101, kXorMappedAddress = 0x0020, kIPv4 = 1;
constexpr uint16_t kMappedAddress = 0x0001;

// In network byte order.
struct Header {
  uint16_t type, length;
  uint32_t cookie;
  uint8_t transaction[12];
};
// The 20 bytes of the header and one attribute of 12; the fields align without padding, so the
// struct is sent as it is.
struct Response {
  Header header;
  uint16_t attribute, attributeLength, family, port;
  uint32_t address;
};
static_assert(sizeof(Response) == 32);

// Clients of the older RFC 3489 send no cookie, and get the address unmasked.
Response Answer(const Header& request, const sockaddr_in& sender) {
  // XOR with a mask of 0 changes nothing, so both kinds of client share the code below. With the
  // cookie, port 50000 (0xc350) is masked by the upper half, 0x2112, and becomes 0xe242.
  const uint32_t mask = request.cookie == htonl(kMagicCookie) ? kMagicCookie : 0;
  // Copying the header returns the transaction id, by which the client matches the response to its
  // request.
  Response response{.header = request,
                    .attribute = htons(mask ? kXorMappedAddress : kMappedAddress),
                    .attributeLength = htons(8),
                    .family = htons(kIPv4),
                    .port = static_cast<uint16_t>(sender.sin_port ^ htons(mask >> 16)),
                    .address = sender.sin_addr.s_addr ^ htonl(mask)};
  response.header.type = htons(kBindingSuccess);
  response.header.length = htons(sizeof(Response) - sizeof(Header));
  return response;
}

}  // namespace

StunService::StunService(const std::string& address, int port)
    : socket_(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in local{.sin_family = AF_INET};
  const auto bindTo = [&](int wanted) {
    local.sin_port = htons(static_cast<uint16_t>(wanted));
    return bind(socket_, reinterpret_cast<sockaddr*>(&local), sizeof local) == 0;
  };
  // Port 0 lets the system choose, so getsockname has to read the real port back.
  if (inet_pton(AF_INET, address.c_str(), &local.sin_addr) != 1 || !(bindTo(port) || bindTo(0))) return;
  socklen_t size = sizeof local;
  getsockname(socket_, reinterpret_cast<sockaddr*>(&local), &size);
  port_ = ntohs(local.sin_port);
  thread_ = std::jthread([this](const std::stop_token& stop) { Serve(stop); });
}

StunService::~StunService() {
  // The stop is requested first so that the woken thread sees it. The socket is closed after the
  // join, when the thread no longer uses its number.
  thread_.request_stop();
  shutdown(socket_, SHUT_RD);  // wakes the thread
  if (thread_.joinable()) thread_.join();
  close(socket_);
}

void StunService::Serve(const std::stop_token& stop) const {
  while (!stop.stop_requested()) {
    Header request{};
    sockaddr_in sender{};
    socklen_t senderSize = sizeof sender;
    auto* from = reinterpret_cast<sockaddr*>(&sender);
    // MSG_TRUNC gives the datagram's full length although just the header is copied: with 8 bytes
    // of attributes, 28 must equal 20 + 8. A failure gives -1 and leaves the type 0, so it's
    // skipped.
    const ssize_t size = recvfrom(socket_, &request, sizeof request, MSG_TRUNC, from, &senderSize);
    if (request.type != htons(kBindingRequest) || size != ssize_t{sizeof request} + ntohs(request.length)) continue;
    const Response response = Answer(request, sender);
    sendto(socket_, &response, sizeof response, MSG_NOSIGNAL, from, senderSize);
  }
}

}  // namespace calls
