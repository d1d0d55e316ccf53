namespace RibbonRoom;

/// <summary>Gems, and whatever else.</summary>
public sealed class ShopGemPackage : ShopBasePackage
{
    public override string Title =>
        ExtraPackage is null ? $"{Contents.Gems} {Localizer.GetText($"key_shop_currency_{(int)CollectableType.Gem}")}" : base.Title;
}

/// <summary>A bundle that changes nothing but what the player has.</summary>
public sealed class ShopBundlePackage : ShopBasePackage;

/// <summary>A bundle for a player who lacks energy.</summary>
public sealed class ShopGemEnergyBoosterPackage : ShopBasePackage
{
    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents) =>
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
}

/// <summary>A daily bundle, the starter pack or an event's hamper; its tag says which.</summary>
public sealed class ShopTieredPackage : ShopBasePackage
{
    public string Tag = "";
    public int Version;

    /// <summary>How many tiers the daily bundles climb after this one is bought.</summary>
    public int TierIncrementCount;

    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (Tag == IAPPackagesConfig.StarterPackTag)
        {
            player.GetShopEntity().DisableStarterPack();
            player.RunOut?.StarterPack = null;
        }
        else if (Tag == IAPPackagesConfig.BoardEventOfferPopupTag)
            pendingPurchase.FindBoardWeek(player)?.EventEntity.AddToPurchasedPackages(GetProductId());
    }
}

/// <summary>More room in the bag.</summary>
public sealed class ShopInventorySlotPackage : ShopBasePackage
{
    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (CurrentGame.IsBoardShown)
            PopupManager.OpenWhenIdle<InventoryPopup>(popup => popup.Initialize());
    }
}

/// <summary>The pack offered when the energy runs out.</summary>
public sealed class ShopOutOfEnergyPackage : ShopBasePackage
{
    /// <summary>One that was bought yesterday takes none of today's.</summary>
    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (DateUtils.GetCalendarDaysSince(pendingPurchase.Time) == 0)
            player.GetShopEntity().OutOfEnergyPackEntity.AddPurchasedPack();
    }
}

/// <summary>The offer inside the energy popup.</summary>
public sealed class EnergyPopupOfferPackage : ShopBasePackage
{
    public override void OnGranted(BoardEntity player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (pendingPurchase.FindBoardWeek(player) is null)
        {
            player.User.EnergizedBundlePurchasedBefore = true;
            player.User.EnergizedBundlePurchasedTime = DateUtils.GetCurrentMilliseconds();
        }
        PopupManager.RemoveFromQueue<IReopensAfterShop>();
    }
}

/// <summary>The end of ads between screens.</summary>
public sealed class ShopNoAdsPackage : ShopBasePackage;

/// <summary>What is left of a package that is no longer sold, and been paid for: its slip.</summary>
public sealed class DiscontinuedPackage : ShopBasePackage
{
    private readonly string _productId;

    public DiscontinuedPackage(PendingPurchase pendingPurchase)
    {
        _productId = pendingPurchase.ProductID;
        ID = pendingPurchase.PackageID;
        PriceCent = pendingPurchase.PriceCent;
        Image = "shop/bundle-2";
    }

    public override bool IsOfferUnchanged(PendingPurchase pendingPurchase) => false;

    public override string GetProductIdForPlatform(string platform) => _productId;
}
