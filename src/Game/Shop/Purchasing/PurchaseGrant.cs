namespace VevazAzovaz.Shop;

/// <summary>Writes a paid package into the player's record. The counters catch up when its contents fly.</summary>
public static class PurchaseGrant
{
    /// <returns>The gems that were granted.</returns>
    public static int Grant(ShopBasePackage package, BoardEntity player, bool isInsideShop)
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

        var (contents, user, eventEntity) = (package.Contents, player.User, Live.ShownBoard?.EventEntity);
        string trigger = $"{FirebaseEvent.TriggerPrefix.Purchase.Value}_{package.GetPlatformBasedPackageID()}";
        foreach (var booster in contents.Boosters)
            user.ChangeBooster(booster.BoosterID, booster.Amount, trigger, false);
        GrantItems([.. contents.DeliverableItems], trigger);
        GrantWhatIsSpecial(package, player, eventEntity);

        if (contents.Gems > 0)
        {
            user.ChangeGem(contents.Gems, sendUpdate: false);
            EventBusRaiser.FirebaseGemGet(player, contents.Gems, trigger);
        }

        if (contents.Energy > 0)
        {
            if (eventEntity is null || isInsideShop || package is ShopSeasonPassPackage)
                user.ChangeEnergy(contents.Energy, sendUpdate: false);
            else
                eventEntity.ChangeEnergy(contents.Energy, false, true);
            EventBus<FirebaseEvent.EnergyGet>.Raise(new(player, contents.Energy, trigger, eventEntity));
            PopupManager.RemoveRequest(PopupType.Energy);
        }

        EventBusRaiser.SaveBoard();
        return contents.Gems;
    }

    /// <summary>One of each kind in turn, so that the pile of won items is mixed.</summary>
    private static void GrantItems(List<BundleItemExtra> items, string trigger)
    {
        for (int pass = 0; items.Exists(item => pass < item.Amount); pass++)
        {
            foreach (var item in items.Where(item => pass < item.Amount))
                item.ReceiveReward(trigger);
        }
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
