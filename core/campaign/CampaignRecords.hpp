#pragma once
#include "base/Binary.hpp"
#include "core/campaign/CampaignData.hpp"

// Stores campaigns as bytes. Writers use the newest version. Readers fill in what versions 1 to 4 lack, and throw
// Base::BinaryError if the data isn't a valid record.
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

// Reads a campaign without its definition. Afterwards, call BindDefinition with the definition whose Name equals the
// stored ID.
CampaignData ReadCampaignData(Base::BinaryReader& reader);
TenantData ReadTenantData(Base::BinaryReader& reader, int version);
Estate ReadEstate(Base::BinaryReader& reader, int version);
SaloonOffer ReadSaloonOffer(Base::BinaryReader& reader);
ArtifactMarketOffer ReadArtifactMarketOffer(Base::BinaryReader& reader);
DynamiteOffer ReadDynamiteOffer(Base::BinaryReader& reader);
SaloonOfferDefinition ReadSaloonOfferDefinition(Base::BinaryReader& reader);
SaloonModifier ReadSaloonModifier(Base::BinaryReader& reader);

// Connects a loaded campaign with its definition. Throws std::invalid_argument if the two don't fit together, since
// saves come from files and definitions change.
void BindDefinition(CampaignData& data, CampaignPtr campaign);

}  // namespace Gushmere::Campaign
