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

    public override PackageContents Contents => new(Energy: CurrentGame.Season is { Record.IsPaid: true } ? 0 : Energy);

    public override ReportedOffer? ReportedOffer =>
        Type switch
        {
            SeasonPassPackageType.GoldPass => Named("goldpass"),
            SeasonPassPackageType.SuperPass => Named("superpass"),
            SeasonPassPackageType.LastChance => Named("goldpass_lastchance"),
            SeasonPassPackageType.Upgrade => Named("superpass_upgrade"),
            _ => null,
        };

    public override string NameSale(string product) => $"purchase_{product}";

    public override bool PaysEventEnergy => false;

    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid)
    {
        // A season that is over takes the last chance that was bought for it, and not a pass that waits for the next.
        SeasonPassHandler.OwedPasses.Insert(0, Type);
        SeasonPassHandler.TakePass();
        if (paid.Energy > 0)
            SeasonPassHandler.Current?.ShowLater(new([RewardEntry.Currency((int)CollectableType.Energy, paid.Energy)]));
    }

    /// <summary>The last chance is answered by the popup that sold it. One that comes in the next season is a pass for that.</summary>
    public override void ShowThanks(PackageContents paid, PendingPurchase slip)
    {
        if (SeasonPassHandler.OwedPasses.Contains(Type))
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(slip.ProductID));
        else if (Type == SeasonPassPackageType.LastChance && CurrentGame.Season is { IsOver: true })
            EventBus<CanvasEvent.LastChancePurchased>.Raise(new());
        else
            PopupManager.Open<SeasonPassPurchaseSuccessPopup>(popup => popup.Initialize(CurrentGame.Season!, Type));
    }

    private static ReportedOffer Named(string type) =>
        new(type, CurrentGame.Season?.Text("season_pass_season_title") ?? LocalizedTexts.Get("season_pass_season_title"));
}

public sealed partial class IAPPackagesConfig
{
    public List<ShopSeasonPassPackage> GetSeasonPassPackages() => [.. Packages.OfType<ShopSeasonPassPackage>()];
}
