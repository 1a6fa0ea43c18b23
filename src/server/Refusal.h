#pragma once
// For everything that answers requests: how to refuse one, and what texts of players may be stored.
#include <stdexcept>

#include "base/Json.h"

// Sent to the client: `code` says what went wrong.
struct Refusal : std::runtime_error {
  Refusal(int status, int code, const char* text) : std::runtime_error(text), status(status), code(code) {}
  int status, code;
};
inline Refusal NotSignedIn() { return {401, 211, "Sign in first."}; }
inline Refusal NotFound() { return {404, 101, "Not found."}; }
inline Refusal NotAllowed(const char* text) { return {400, 1, text}; }

constexpr size_t LongestName = 96, LongestAddress = 300;  // bytes
// Removes markup: other players see names and addresses.
std::string Plain(std::string text, size_t longest);

int64_t Now();  // Unix seconds
