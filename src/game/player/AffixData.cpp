#include "game/player/AffixData.h"

#include "engine/Content.h"
#include "engine/Node.h"

AffixData AffixData::Create(const std::string& affixName) {
  AffixData data{affixName};
  if (const Affix* affix = data.AffixRes()) data.Value = affix->GetValue();
  return data;
}
const Affix* AffixData::AffixRes() const {
  const Node* tree = Content::Find(AffixName);
  return tree ? tree->Get<Affix>() : nullptr;
}
