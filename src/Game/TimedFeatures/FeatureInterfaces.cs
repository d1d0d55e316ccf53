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

/// <summary>
/// A feature that can show its offer in the shop and in the energy popup. The view names are requested when the shop or the popup opens.
/// </summary>
public interface IFeatureWithOfferTeasers : IFeatureHandler
{
    /// <summary>
    /// Returns the view name of a <see cref="ShopSection"/> at the top of the shop's first page, or null if there is no offer.
    /// </summary>
    string? GetShopSectionViewName();

    /// <summary>Returns the view name of a banner in the energy popup, as wide as its cards.</summary>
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
