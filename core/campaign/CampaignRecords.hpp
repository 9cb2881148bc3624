#pragma once
#include "core/campaign/CampaignData.hpp"
#include "core/records/Stored.hpp"

// Stores campaigns as bytes. Writers use the newest version. Readers fill in what versions 1 to 4 lack, and throw
// Base::BinaryError if the data isn't a valid record. The game itself only reads whole campaigns; the other readers are
// there for tools.
namespace Gushmere {

extern template struct Stored::Form<Campaign::CampaignData>;
extern template struct Stored::Form<Campaign::TenantData>;
extern template struct Stored::Form<Campaign::Estate>;
extern template struct Stored::Form<Campaign::SaloonOffer>;
extern template struct Stored::Form<Campaign::ArtifactMarketOffer>;
extern template struct Stored::Form<Campaign::DynamiteOffer>;
extern template struct Stored::Form<Campaign::SaloonOfferDefinition>;
extern template struct Stored::Form<Campaign::SaloonModifier>;

}  // namespace Gushmere

namespace Gushmere::Campaign {

inline constexpr int CAMPAIGN_DATA_VERSION = 5;

using Gushmere::Write;

// Reads a campaign without its definition. Afterwards, call BindDefinition with the definition whose Name equals the
// stored ID.
inline constexpr Stored::Reader<CampaignData> ReadCampaignData;
inline constexpr Stored::Reader<TenantData> ReadTenantData;  // needs the version of the campaign, like ReadEstate
inline constexpr Stored::Reader<Estate> ReadEstate;
inline constexpr Stored::Reader<SaloonOffer> ReadSaloonOffer;
inline constexpr Stored::Reader<ArtifactMarketOffer> ReadArtifactMarketOffer;
inline constexpr Stored::Reader<DynamiteOffer> ReadDynamiteOffer;
inline constexpr Stored::Reader<SaloonOfferDefinition> ReadSaloonOfferDefinition;
inline constexpr Stored::Reader<SaloonModifier> ReadSaloonModifier;

// Connects a loaded campaign with its definition. Throws std::invalid_argument if the two don't fit together, since
// saves come from files and definitions change.
void BindDefinition(CampaignData& data, CampaignPtr campaign);

}  // namespace Gushmere::Campaign
