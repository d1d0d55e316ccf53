namespace VevazAzovaz.Shop;

/// <summary>Writes a paid package into the player's record. The counters catch up when its contents fly.</summary>
public static class PurchaseGrant
{
    /// <returns>What was granted.</returns>
    public static PackageContents UpdateEntitiesAfterPurchaseSuccess(ShopBasePackage package, BoardEntity player, bool isInsideShop)
    {
        var purchase = player.Meta.AddPurchase(
            package.ID,
            package.Name,
            package.GetPriceCent(),
            package.GetPlatformPackageID(GeneralUtils.PlatformAndroid),
            package.GetPlatformPackageID(GeneralUtils.PlatformIOS),
            package.ExtraPackage
        );
        MasterController.GetIAPPackageManager()?.PurchaseSuccess(purchase);

        var board = Live.ShownBoard is { IsEventBoard: true } shown ? shown : null;
        bool paysEventEnergy = board?.EventEntity is { UseDefaultEnergy: false } && !isInsideShop && package is not ShopSeasonPassPackage;
        var contents = package.Contents.Settle() with { EnergyBoard = paysEventEnergy ? board!.BoardData : null };
        string prefix = FirebaseEvent.TriggerPrefix.Purchase.Value,
            product = package.GetPlatformBasedPackageID() + package.OfferTrigger,
            eventPrefix = board is null ? "" : $"{board.BoardData.EventData?.EventTag}_";
        GrantWhatIsSpecial(package, player, board?.EventEntity);

        var items = contents.ItemsInTurn().ToLookup(item => item.IsIapBundleItemFeaturePurchaseHandler());
        items[true].ToList().ReceiveReward($"{prefix}_{product}");
        new PackageContents
        {
            Boosters = contents.Boosters,
            Items = [.. items[false]],
            UnlimitedEnergyLevel = contents.UnlimitedEnergyLevel,
        }
            .ToRewards()
            .Pay($"{prefix}_{product}", board: board);
        new PackageContents(contents.Gems).ToRewards().Pay(package.GemTrigger ?? $"{eventPrefix}{prefix}_{product}");
        new PackageContents(Energy: contents.Energy)
            .ToRewards()
            .Pay($"{prefix}_{eventPrefix}{product}", board: paysEventEnergy ? board : null);
        if (contents.Energy > 0)
            PopupManager.RemoveRequest(PopupType.Energy);

        package.Book(player);
        board?.EventEntity?.SaveBoard();
        EventBusRaiser.SaveBoard();
        return contents;
    }

    private static void GrantWhatIsSpecial(ShopBasePackage package, BoardEntity player, EventEntity? eventEntity)
    {
        if (package.EndsAds)
            player.User.EnableNoAds();
        switch (package)
        {
            case ShopSeasonPassPackage pass:
                pass.Activate(MasterController.Instance.ActiveSeason);
                break;
            case ShopInventorySlotPackage slots:
                (eventEntity?.Inventory ?? player.Inventory).IncreaseInventorySize(slots.FetchedSlotCount);
                PopupManager.EnqueueInventoryTriggered();
                break;
            case ShopTieredPackage { Tag: IAPPackagesConfig.StarterPackTag }:
                player.GetShopEntity().SetStarterPackDisabled();
                break;
            case ShopOutOfEnergyPackage:
                player.GetShopEntity().OutOfEnergyPackEntity.PackPurchased();
                break;
            case EnergyPopupOfferPackage when eventEntity is null:
                player.User.EnergizedBundlePurchasedBefore = true;
                player.User.EnergizedBundlePurchasedTime = DateUtils.CurrentMillisecond();
                break;
        }

        if (package is EnergyPopupOfferPackage or ShopGemEnergyBoosterPackage)
            PopupManager.RemoveRequestForceTriggers();
    }
}
