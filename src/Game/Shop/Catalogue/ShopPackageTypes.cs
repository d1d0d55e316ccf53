namespace RibbonRoom;

/// <summary>A pack of gems, which may contain other things too.</summary>
public sealed class ShopGemPackage : ShopPackage
{
    public override string Title => ExtraPackage is null ? Localizer.GetText("key_gem_pack_name", Contents.Gems) : base.Title;
}

/// <summary>A bundle whose purchase only grants its contents.</summary>
public sealed class ShopBundlePackage : ShopPackage;

/// <summary>A bundle that is offered to a player who has run out of energy.</summary>
public sealed class ShopGemEnergyBoosterPackage : ShopPackage
{
    public override void UpdateQueuedPopupsAfterPurchase() => PopupManager.RemovePopupsWaitingToReopen();
}

/// <summary>A daily bundle, the starter pack or a board event's offer, depending on <see cref="Tag"/>.</summary>
public sealed class ShopTieredPackage : ShopPackage
{
    public string Tag = "";
    public int Version;

    /// <summary>The number of price tiers by which the daily bundles become more expensive after this bundle is bought.</summary>
    public int TierIncrementCount;

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (Tag == IAPPackagesConfig.StarterPackTag)
        {
            player.GetShopEntity().DisableStarterPack();
            player.ExpiryBackup?.StarterPack = null;
        }
        else if (Tag == IAPPackagesConfig.BoardEventOfferPopupTag)
            pendingPurchase.FindBoardWeek(player)?.EventEntity.AddPurchasedPackage(GetProductId());
    }
}

public sealed class ShopInventorySlotPackage : ShopPackage
{
    public override void UpdateQueuedPopupsAfterPurchase()
    {
        if (CurrentGame.IsBoardShown)
            PopupManager.OpenWhenIdle<InventoryPopup>(popup => popup.Initialize());
    }
}

public sealed class OutOfEnergyPackage : ShopPackage
{
    /// <summary>
    /// Counts the purchase towards the daily limit of this package, unless the player clicked its price on an earlier day.
    /// </summary>
    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (DateUtils.GetCalendarDaysSince(pendingPurchase.Time) == 0)
            player.GetShopEntity().OutOfEnergyPackEntity.IncrementPurchasedPackCount();
    }
}

public sealed class EnergyPopupOfferPackage : ShopPackage
{
    public override void UpdateQueuedPopupsAfterPurchase() => PopupManager.RemovePopupsWaitingToReopen();

    public override void OnPurchaseGranted(PlayerSave player, PendingPurchase pendingPurchase, PackageContents grantedContents)
    {
        if (pendingPurchase.FindBoardWeek(player) is not null)
            return;
        player.User.EnergizedBundlePurchasedBefore = true;
        player.User.EnergizedBundlePurchasedTime = DateUtils.GetCurrentUnixMilliseconds();
    }
}

public sealed class ShopNoAdsPackage : ShopPackage;

/// <summary>
/// Replaces a package that the player has paid for but that is no longer in the catalogue. Its values come from the pending purchase.
/// </summary>
public sealed class DiscontinuedPackage : ShopPackage
{
    private readonly string _productId;

    public DiscontinuedPackage(PendingPurchase pendingPurchase)
    {
        _productId = pendingPurchase.ProductID;
        ID = pendingPurchase.PackageID;
        PriceCent = pendingPurchase.PriceCent;
        Image = "shop/bundle-2";
    }

    public override bool IsOfferUnchangedSince(PendingPurchase pendingPurchase) => false;

    public override string GetProductIdForPlatform(string platform) => _productId;
}
