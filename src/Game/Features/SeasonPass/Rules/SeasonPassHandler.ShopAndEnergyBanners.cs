namespace RibbonRoom;

// The banners for the pass in the shop and in the energy popup. They lead to the season's popup, which sells the pass.
public sealed partial class SeasonPassHandler : IOfferTeaserHandler
{
    public string? GetShopSectionViewName() => CurrentGame.Season is { IsPassForSale: true } ? "SeasonPassSection" : null;

    public string? GetEnergyPopupViewName() =>
        CurrentGame.Season is { IsPassForSale: true, SavedProgress.IsPaid: false } ? "SeasonPassEnergyBanner" : null;
}
