#pragma once
// One request and its answer over UDP (IPv4), as time servers use it.
#include <optional>
#include <string>

#include "base/Task.h"

// Finds the host, sends the message and gives the first datagram that the same host sends back. None when that takes
// longer than `seconds` of real time, or when there is no such host or no network.
Task<std::optional<std::string>> SendUdpRequest(std::string host, int port, std::string message, double seconds);
