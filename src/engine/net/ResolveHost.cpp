/*
 * Returns the first lookup result that can be written as an IPv4 address and skips the others; a
 * failed lookup and a list without such an address both give nullopt.
 */
#include "engine/net/ResolveHost.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <memory>

namespace engine {
namespace {

const void* IPv4BytesOf(const addrinfo& entry) {
  if (entry.ai_family == AF_INET) return &reinterpret_cast<const sockaddr_in*>(entry.ai_addr)->sin_addr;
  if (entry.ai_family != AF_INET6) return nullptr;
  const in6_addr& address = reinterpret_cast<const sockaddr_in6*>(entry.ai_addr)->sin6_addr;
  // A mapped address has the form ::ffff:a.b.c.d, so the IPv4 address is the last four of its
  // sixteen bytes.
  return IN6_IS_ADDR_V4MAPPED(&address) ? &address.s6_addr[12] : nullptr;
}

}  // namespace

std::optional<std::string> ResolveHost(const std::string& hostName) {
  // One socket type, or getaddrinfo would list each address once per type.
  const addrinfo wanted{.ai_family = AF_UNSPEC, .ai_socktype = SOCK_DGRAM};
  addrinfo* first = nullptr;
  if (getaddrinfo(hostName.c_str(), nullptr, &wanted, &first) != 0) return std::nullopt;
  const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> list(first, freeaddrinfo);
  for (const addrinfo* entry = first; entry; entry = entry->ai_next) {
    char text[INET_ADDRSTRLEN];
    if (const void* bytes = IPv4BytesOf(*entry); bytes && inet_ntop(AF_INET, bytes, text, sizeof text)) return text;
  }
  return std::nullopt;
}

}  // namespace engine
