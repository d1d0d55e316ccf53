namespace VevazAzovaz.Shop;

/// <summary>Writes a paid package into the player's record. The counters catch up when its contents fly.</summary>
public static class PurchaseGrant
{
    /// <returns>What was granted.</returns>
    public static PackageContents Grant(ShopBasePackage package, BoardEntity player, bool isInsideShop)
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

        var (user, eventBoard) = (player.User, Live.ShownBoard is { IsEventBoard: true } shown ? shown : null);
        var eventEntity = eventBoard?.EventEntity;
        bool paysEventEnergy = eventEntity is { UseDefaultEnergy: false } && !isInsideShop && package is not ShopSeasonPassPackage;
        var contents = package.Contents.Settle() with { EnergyBoard = paysEventEnergy ? eventBoard!.BoardData : null };
        string product = package.GetPlatformBasedPackageID(),
            trigger = $"{FirebaseEvent.TriggerPrefix.Purchase.Value}_{product}",
            eventPrefix = eventBoard is null ? "" : $"{eventBoard.BoardData.EventData?.EventTag}_";
        foreach (var booster in contents.Boosters)
            user.ChangeBooster(booster.BoosterID, booster.Amount, trigger, false);
        GrantItems(contents.Items, trigger, eventBoard);
        GrantWhatIsSpecial(package, player, eventEntity);

        if (contents.Gems > 0)
        {
            user.ChangeGem(contents.Gems, sendUpdate: false);
            EventBusRaiser.FirebaseGemGet(player, contents.Gems, eventPrefix + trigger);
        }

        if (contents.Energy > 0)
        {
            if (paysEventEnergy)
                eventEntity!.ChangeEnergy(contents.Energy, false, true);
            else
                user.ChangeEnergy(contents.Energy, sendUpdate: false);
            string energyTrigger = $"{FirebaseEvent.TriggerPrefix.Purchase.Value}_{eventPrefix}{product}";
            EventBus<FirebaseEvent.EnergyGet>.Raise(new(player, contents.Energy, energyTrigger, eventEntity));
            PopupManager.RemoveRequest(PopupType.Energy);
        }

        package.Book(player);
        EventBusRaiser.SaveBoard();
        return contents;
    }

    /// <summary>One of each kind in turn, so that the pile of won items is mixed. What an event's board knows is for that board.</summary>
    private static void GrantItems(IReadOnlyList<BundleItemExtra> items, string trigger, BoardController? eventBoard)
    {
        for (int pass = 0; items.Any(item => pass < item.Amount); pass++)
        {
            foreach (var item in items.Where(item => pass < item.Amount))
            {
                if (eventBoard?.BoardData.GetBoardItemDataFallback(item.SetID, item.LevelID, skipWarning: true) != null)
                    eventBoard.EventEntity!.ChangeActiveRewards(eventBoard.BoardData, item.SetID, item.LevelID, 1, trigger);
                else
                    item.ReceiveReward(trigger);
            }
        }

        eventBoard?.EventEntity?.SaveBoard();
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
