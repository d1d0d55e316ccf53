namespace RibbonRoom;

// The pass is offered in the shop and among the ways to get energy, and sold in the season's own popup only.
public sealed partial class SeasonPassHandler : IOfferTeaserHandler
{
    public string? GetShopSectionView() => CurrentGame.Season is { IsPassForSale: true } ? "SeasonPassSection" : null;

    public string? GetEnergyPopupView() =>
        CurrentGame.Season is { IsPassForSale: true, SavedProgress.IsPaid: false } ? "SeasonPassEnergyBanner" : null;
}
