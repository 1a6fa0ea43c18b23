#pragma once
// Offers the monthly card that would have helped just now. Skips cards that the player has.
#include <string>

enum class ResType;

void OfferCardWithFeature(const std::string& vipFeature);
void OfferCardWithDaily(ResType resType);  // the card that brings some of it every day
