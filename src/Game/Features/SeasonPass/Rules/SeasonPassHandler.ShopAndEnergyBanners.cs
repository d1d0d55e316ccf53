namespace RibbonRoom;

// The banners for the pass in the shop and in the energy popup.
public sealed partial class SeasonPassHandler : IFeatureWithOfferTeasers
{
    public string? GetShopSectionViewName() => CurrentGame.Season is { IsPassForSale: true } ? "SeasonPassSection" : null;

    public string? GetEnergyPopupBannerViewName() =>
        CurrentGame.Season is { IsPassForSale: true, SavedSeasonProgress.IsPaid: false } ? "SeasonPassEnergyPopupBanner" : null;
}
