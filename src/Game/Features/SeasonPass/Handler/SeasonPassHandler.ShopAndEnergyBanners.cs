namespace RibbonRoom;

// The banners for the pass in the shop and in the energy popup.
public sealed partial class SeasonPassHandler : IFeatureWithShopSection, IFeatureWithEnergyPopupBanner
{
    public ShopSectionOrder ShopSectionOrder => ShopSectionOrder.SeasonPass;

    public void AddShopSection(ShopPagesController shop)
    {
        if (CurrentSeason is { IsPassForSale: true })
            shop.AddSectionToTodayPage<ShopSection>("SeasonPassSection");
    }

    public string? GetEnergyPopupBannerViewName() =>
        CurrentSeason is { IsPassForSale: true, SavedSeasonProgress.IsPaid: false } ? "SeasonPassEnergyPopupBanner" : null;
}
