#pragma once
#include "base/Binary.hpp"
#include "core/campaign/CampaignData.hpp"

// A campaign as bytes. Writers know the newest version; readers fill what versions 1 to 4 lack and throw
// Base::BinaryError on anything that isn't a record.
namespace Gushmere::Campaign {

inline constexpr int CAMPAIGN_DATA_VERSION = 5;

void Write(Base::BinaryWriter& writer, const CampaignData& data);
void Write(Base::BinaryWriter& writer, const TenantData& tenant);
void Write(Base::BinaryWriter& writer, const Estate& estate);
void Write(Base::BinaryWriter& writer, const SaloonOffer& offer);
void Write(Base::BinaryWriter& writer, const ArtifactMarketOffer& offer);
void Write(Base::BinaryWriter& writer, const DynamiteOffer& offer);
void Write(Base::BinaryWriter& writer, const SaloonOfferDefinition& definition);
void Write(Base::BinaryWriter& writer, const SaloonModifier& modifier);

// The definition isn't part of it: bind the one whose Name is the ID.
CampaignData ReadCampaignData(Base::BinaryReader& reader);
TenantData ReadTenantData(Base::BinaryReader& reader, int version);
Estate ReadEstate(Base::BinaryReader& reader, int version);
SaloonOffer ReadSaloonOffer(Base::BinaryReader& reader);
ArtifactMarketOffer ReadArtifactMarketOffer(Base::BinaryReader& reader);
DynamiteOffer ReadDynamiteOffer(Base::BinaryReader& reader);
SaloonOfferDefinition ReadSaloonOfferDefinition(Base::BinaryReader& reader);
SaloonModifier ReadSaloonModifier(Base::BinaryReader& reader);

// Joins a loaded state with its definition, or throws std::invalid_argument where they don't fit together: saves come
// from files, and definitions change.
void BindDefinition(CampaignData& data, CampaignPtr campaign);

}  // namespace Gushmere::Campaign
