namespace RibbonRoom;

/// <summary>A pass for the season in force, or for the next if that has one.</summary>
public sealed class ShopSeasonPassPackage : ShopBasePackage
{
    public enum SeasonPassPackageType
    {
        None,

        /// <summary>Opens the pass side of the track, and the bank.</summary>
        GoldPass,

        /// <summary>The same, with more points for every task.</summary>
        SuperPass,

        /// <summary>The pass side of a season that has ended.</summary>
        LastChance,

        /// <summary>From the gold pass to the super pass.</summary>
        Upgrade,
    }

    public SeasonPassPackageType Type;

    /// <summary>Comes only with the season's first pass.</summary>
    public int Energy;

    public override PackageContents Contents => new(Energy: CurrentGame.Season is { SavedProgress.IsPaid: true } ? 0 : Energy);

    public override ReportedOffer? ReportedOffer =>
        Type switch
        {
            SeasonPassPackageType.GoldPass => CreateReportedOffer("goldpass"),
            SeasonPassPackageType.SuperPass => CreateReportedOffer("superpass"),
            SeasonPassPackageType.LastChance => CreateReportedOffer("goldpass_lastchance"),
            SeasonPassPackageType.Upgrade => CreateReportedOffer("superpass_upgrade"),
            _ => null,
        };

    public override string GetSaleEventName(string productId) => $"purchase_{productId}";

    public override bool PaysEventEnergy => false;

    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        // A season that is over takes the last chance that was bought for it, and not a pass that waits for the next.
        SeasonPassHandler.PendingPasses.Insert(0, Type);
        SeasonPassHandler.ActivatePendingPass();
        if (grantedContents.Energy > 0)
            SeasonPassHandler.Current?.QueueRewards(new([RewardEntry.CreateCurrency((int)CollectableType.Energy, grantedContents.Energy)]));
    }

    /// <summary>The last chance is answered by the popup that sold it. One that comes in the next season is a pass for that.</summary>
    public override void ShowPurchaseComplete(PackageContents grantedContents, PendingPurchase pendingPurchase)
    {
        if (SeasonPassHandler.PendingPasses.Contains(Type))
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(pendingPurchase.ProductID));
        else if (Type == SeasonPassPackageType.LastChance && CurrentGame.Season is { IsOver: true })
            EventBus<CanvasEvents.SeasonPassLastChancePurchased>.Raise(new());
        else
            PopupManager.Open<SeasonPassPurchaseSuccessPopup>(popup => popup.Initialize(CurrentGame.Season!, Type));
    }

    private static ReportedOffer CreateReportedOffer(string type) =>
        new(type, CurrentGame.Season?.GetText("season_pass_season_title") ?? LocalizedTexts.Get("season_pass_season_title"));
}

public sealed partial class IAPPackagesConfig
{
    public List<ShopSeasonPassPackage> GetSeasonPassPackages() => [.. Packages.OfType<ShopSeasonPassPackage>()];
}
