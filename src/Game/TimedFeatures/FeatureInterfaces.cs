namespace RibbonRoom;

/// <summary>A feature with content that should be downloaded before the game starts, if the network connection allows it.</summary>
public interface IFeatureWithDownloadableContent
{
    /// <summary>True if the player already uses the content. Then the game does not start without it.</summary>
    bool IsContentRequiredAtStartup => false;

    IEnumerable<string> GetContentPackLabels();
}

/// <summary>A feature that is also updated while an event board is open.</summary>
public interface IFeatureUpdatedOnEventBoard
{
    void UpdateOnEventBoard();
}

/// <summary>A feature with a section on the first page of the shop.</summary>
public interface IFeatureWithShopSection : IFeatureHandler
{
    ShopSectionOrder ShopSectionOrder { get; }

    /// <summary>
    /// Adds the feature's section, a <see cref="LockedShopSection"/>, or nothing. Raise
    /// <see cref="ShopShelfEvents.ShelfAvailabilityChanged"/> when this changes.
    /// </summary>
    void AddShopSection(ShopPagesController shop);
}

/// <summary>The order of the features' sections on the first page of the shop.</summary>
public enum ShopSectionOrder
{
    SeasonPass,
    DailySupplies,
    CardPacks,
    HotSales,
}

/// <summary>A feature that advertises an offer in the energy popup.</summary>
public interface IFeatureWithEnergyPopupBanner : IFeatureHandler
{
    /// <summary>Returns the view name of a banner as wide as the popup's cards, or null if there is no offer.</summary>
    string? GetEnergyPopupBannerViewName();
}

public interface IMissingGemsOfferHandler : IFeatureHandler
{
    /// <returns>True if the offer was opened.</returns>
    bool TryOpenMissingGemsOffer(int gemsRequired);
}

public interface ICardAlbumManager
{
    /// <summary>Returns the content of a card pack's tooltip, or null for a joker, which needs no explanation.</summary>
    IRewardTooltipContent? GetCardPackTooltipContent(ItemInfo pack);
}

/// <summary>A feature whose progress is part of reports.</summary>
public interface IFeatureWithReportedProgress
{
    /// <param name="gainedPoints">The points that the player has just gained.</param>
    string GetProgressForAnalytics(int gainedPoints);

    string GetFeatureNameForAnalytics();
}
