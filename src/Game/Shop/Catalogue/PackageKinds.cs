namespace RibbonRoom;

/// <summary>Gems, and whatever else.</summary>
public sealed class ShopGemPackage : ShopBasePackage
{
    public override string Title =>
        ExtraPackage is null ? $"{Contents.Gems} {Localizer.Text($"key_shop_currency_{(int)CollectableType.Gem}")}" : base.Title;
}

/// <summary>A bundle that changes nothing but what the player has.</summary>
public sealed class ShopBundlePackage : ShopBasePackage;

/// <summary>A bundle for a player who lacks energy.</summary>
public sealed class ShopGemEnergyBoosterPackage : ShopBasePackage
{
    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid) => PopupManager.Forget<IReturnsAfterShop>();
}

/// <summary>A daily bundle, the starter pack or an event's hamper; its tag says which.</summary>
public sealed class ShopTieredPackage : ShopBasePackage
{
    public string Tag = "";
    public int Version;

    /// <summary>How many tiers the daily bundles climb after this one is bought.</summary>
    public int TierIncrementCount;

    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid)
    {
        if (Tag == IAPPackagesConfig.StarterPackTag)
        {
            player.GetShopEntity().SetStarterPackDisabled();
            player.RunOut?.StarterPack = null;
        }
        else if (Tag == IAPPackagesConfig.BoardEventOfferPopupTag)
            slip.FindEvent(player)?.Turn.AddToPurchasedPackages(GetPlatformBasedPackageID());
    }
}

/// <summary>More room in the bag.</summary>
public sealed class ShopInventorySlotPackage : ShopBasePackage
{
    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid)
    {
        if (CurrentGame.IsBoardShown)
            PopupManager.OpenLater<InventoryPopup>(popup => popup.Initialize());
    }
}

/// <summary>The pack offered when the energy runs out.</summary>
public sealed class ShopOutOfEnergyPackage : ShopBasePackage
{
    /// <summary>One that was bought yesterday takes none of today's.</summary>
    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid)
    {
        if (DateUtils.ReturnDaysSinceTimeParallel(slip.Time) == 0)
            player.GetShopEntity().OutOfEnergyPackEntity.PackPurchased();
    }
}

/// <summary>The offer inside the energy popup.</summary>
public sealed class EnergyPopupOfferPackage : ShopBasePackage
{
    public override void Book(BoardEntity player, PendingPurchase slip, PackageContents paid)
    {
        if (slip.FindEvent(player) is null)
            (player.User.EnergizedBundlePurchasedBefore, player.User.EnergizedBundlePurchasedTime) = (true, DateUtils.CurrentMillisecond());
        PopupManager.Forget<IReturnsAfterShop>();
    }
}

/// <summary>The end of ads between screens.</summary>
public sealed class ShopNoAdsPackage : ShopBasePackage;

/// <summary>What is left of a package that is no longer sold, and been paid for: its slip.</summary>
public sealed class ShopSoldPackage : ShopBasePackage
{
    private readonly string _product;

    public ShopSoldPackage(PendingPurchase slip) =>
        (_product, ID, PriceCent, Image) = (slip.ProductID, slip.PackageID, slip.PriceCent, "shop/bundle-2");

    public override bool IsAwaited(PendingPurchase slip) => false;

    public override string GetPlatformPackageID(string platformOverride) => _product;
}
