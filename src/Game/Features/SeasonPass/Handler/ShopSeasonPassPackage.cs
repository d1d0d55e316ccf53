namespace RibbonRoom;

/// <summary>A pass for the current season, or for the next one if the player already has this pass.</summary>
public sealed class ShopSeasonPassPackage : ShopPackage
{
    public SeasonPassType Type;

    /// <summary>The energy that comes with the pass. Only the first pass of a season grants it.</summary>
    public int Energy;

    public override PackageContents Contents => new(Energy: CurrentGame.Season is { SavedSeasonProgress.IsPaid: true } ? 0 : Energy);

    public override OfferReportValues? ReportedOffer =>
        Type switch
        {
            SeasonPassType.GoldPass => CreateOfferReportValues("goldpass"),
            SeasonPassType.SuperPass => CreateOfferReportValues("superpass"),
            SeasonPassType.LastChance => CreateOfferReportValues("goldpass_lastchance"),
            SeasonPassType.Upgrade => CreateOfferReportValues("superpass_upgrade"),
            _ => null,
        };

    public override string FindNameOfExtraReportAfterPurchase(string productId) => $"purchase_{productId}";

    public override bool PaysEventEnergy => false;

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        // Passes are activated in the order of this list. A new pass is put first, because a last-chance pass must be used for the season
        // that has ended, even if another pass is waiting for the next season.
        SeasonPassHandler.PurchasedPassesToActivate.Insert(0, Type);
        SeasonPassHandler.Current?.ActivatePurchasedPass();
        if (grantedContents.Energy > 0)
            SeasonPassHandler.Current?.QueueRewardsForFlight(
                new([RewardEntry.CreateForCurrency((int)CollectableType.Energy, grantedContents.Energy)])
            );
    }

    public override bool HasOwnPurchasePopup => true;

    public override void ShowPurchase(PackageContents grantedContents, PendingPurchase pendingPurchase) =>
        SeasonPassPurchaseSuccessPopup.ShowPurchaseResult(Type, pendingPurchase.ProductID);

    private static OfferReportValues CreateOfferReportValues(string offerType) =>
        new(offerType, CurrentGame.Season?.GetSeasonText("season_pass_season_title") ?? LocalizedTexts.Get("season_pass_season_title"));
}

public sealed partial class IAPPackagesConfig
{
    public List<ShopSeasonPassPackage> GetSeasonPassPackages() => [.. Packages.OfType<ShopSeasonPassPackage>()];
}
