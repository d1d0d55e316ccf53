public sealed partial class DebugOptions
{
    /// <summary>
    /// Logs the saved state of the player's offers, not their configuration, with one entry for
    /// each offer. It lists ended offers as well, because nothing is filtered.
    /// </summary>
    [Option("63-Offer", SortOrder = 80)]
    public void DebugOfferEntityData()
    {
        // Without a player or saved offers the loop gets an empty list and logs nothing.
        foreach (var offer in CurrentGame.Player?.PopupOffersEntity?.Offers ?? [])
            LogManager.LogWarningAlways(
                $"Offers, offer info => Offer type: {offer.Type} IsSpecialOffer: {offer.IsSpecialOffer} ID: {offer.OfferID} "
                    + $"FeatureID: {offer.FeatureID} FirstSeenTime: {offer.FirstSeenTime} Cap: {offer.Cap} ShownCount: {offer.ShownCount} "
                    + $"Ended: {offer.Ended} OfferClaimCount: {offer.OfferClaimCount} "
                    + $"CalculatedEndTimeMillis: {offer.CalculatedEndTimeMillis} TimeStart: {offer.TimeStart} TimeEnd: {offer.TimeEnd} "
            );
    }
}
