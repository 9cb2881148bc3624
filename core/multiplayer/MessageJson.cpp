/*
 * Expands the shared message lists with a macro, so that a type added to a list gets its JSON
 * functions here without another edit; bare lists and the nested type are named separately.
 */
#include "core/multiplayer/Messages.hpp"
#include "core/multiplayer/OtherMessages.hpp"
#include "core/records/JsonFields.hpp"

#define MESSAGE(Name) GUSHMERE_JSON_RECORD(Gushmere::Multiplayer::Models::Name)
#define MESSAGE_LIST(Name) GUSHMERE_JSON_RECORD(std::vector<Gushmere::Multiplayer::Models::Name>)

GUSHMERE_MESSAGES(MESSAGE)
GUSHMERE_OTHER_MESSAGES(MESSAGE)

// Messages that are also sent as lists, without a surrounding record.
MESSAGE_LIST(ActiveCampaign)
MESSAGE_LIST(Friend)
MESSAGE_LIST(FriendRequest)
MESSAGE_LIST(SingleGameInfo)
MESSAGE_LIST(GetChallenge)
MESSAGE_LIST(PlayerScore)
MESSAGE(SearchFriendResults::SearchMatch)
