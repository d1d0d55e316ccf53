namespace RibbonRoom;

/// <summary>Writes a paid package into the player's record. The counters catch up when its contents fly.</summary>
public static class PurchaseGranter
{
    /// <summary>
    /// An order is granted once and whole. What fails before it stands in the player's history leaves it with the store; from there on
    /// a failure costs only itself, as the order would not be granted again.
    /// </summary>
    /// <returns>What was granted.</returns>
    public static PackageContents GrantPackage(
        ShopBasePackage package,
        PendingPurchase pendingPurchase,
        BoardEntity player,
        string? transactionID = null
    )
    {
        var board = pendingPurchase.FindBoardWeek(player);
        bool isAwaited = package.IsOfferUnchanged(pendingPurchase),
            paysEventEnergy =
                board is { EventEntity.UseDefaultEnergy: false } && !pendingPurchase.IsInsideShopPopup && package.PaysEventEnergy;
        var contents = (isAwaited ? pendingPurchase.Contents : pendingPurchase.AllContents).PostponeEventItems().ResolveRandomAmounts() with
        {
            EnergyBoard = paysEventEnergy ? board!.BoardData : null,
        };
        string prefix = ReportEvents.ReasonPrefix.Purchase.Value,
            product = pendingPurchase.ProductID + pendingPurchase.OfferTrigger,
            trigger = $"{prefix}_{product}",
            eventPrefix = board is null ? "" : $"{board.BoardData.EventData?.EventTag}_";

        var purchase = player.Meta.AddPurchase(package);
        purchase.TransactionID = transactionID;
        if (!string.IsNullOrEmpty(transactionID) && MasterController.Instance.AccountController.AccountID is { } account)
            player.Meta.StorePendingPurchase(purchase, pendingPurchase, account);

        Action[] steps =
        [
            () => MasterController.GetShopOfferManager()?.OnPackagePurchased(purchase),
            () =>
            {
                if (package.EndsAds)
                    player.User.DisableAds();
            },
            () =>
            {
                if (contents.Slots > 0)
                    (board?.EventEntity.Inventory ?? player.Inventory).IncreaseInventorySize(contents.Slots);
            },
            () =>
                new PackageContents
                {
                    Boosters = contents.Boosters,
                    Items = contents.GetInterleavedItems(),
                    UnlimitedEnergyLevel = contents.UnlimitedEnergyLevel,
                }.GrantReward(trigger, board: board),
            () =>
                new PackageContents(contents.Gems) { Coins = contents.Coins, Stars = contents.Stars }.GrantReward(
                    package.GemTrigger ?? eventPrefix + trigger
                ),
            () =>
                new PackageContents(Energy: contents.Energy).GrantReward(
                    $"{prefix}_{eventPrefix}{product}",
                    board: paysEventEnergy ? board : null
                ),
            () => ShopSpecialOfferPackage.GrantEventContents(contents, trigger),
            () =>
            {
                if (isAwaited)
                    package.OnGranted(player, pendingPurchase, contents);
            },
            () => EventBusRaiser.SaveBoard(),
        ];
        Array.ForEach(steps, Log.RunAndLogErrors);
        if (contents.Energy > 0)
            PopupManager.RemoveFromQueue<EnergyPopup>();
        return contents;
    }
}
