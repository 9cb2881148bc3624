#pragma once

namespace Gushmere::Client {

class MainStreet;

// What a campaign of the Drillfest forbids isn't offered: loans in its first years. Any other campaign stays as it is.
void ApplyDrillfestLimits(MainStreet& street);

}  // namespace Gushmere::Client
