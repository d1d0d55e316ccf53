namespace RibbonRoom;

/// <summary>Writes a paid package into the player's record. The counters catch up when its contents fly.</summary>
public static class PurchaseGrant
{
    /// <summary>
    /// An order is granted once and whole. What fails before it stands in the player's history leaves it with the store; from there on
    /// a failure costs only itself, as the order would not be granted again.
    /// </summary>
    /// <returns>What was granted.</returns>
    public static PackageContents UpdateEntitiesAfterPurchaseSuccess(
        ShopBasePackage package,
        PendingPurchase slip,
        BoardEntity player,
        string? transactionID = null
    )
    {
        var board = slip.FindEvent(player);
        bool isAwaited = package.IsAwaited(slip),
            paysEventEnergy = board is { Turn.UseDefaultEnergy: false } && !slip.IsInsideShopPopup && package.PaysEventEnergy;
        var contents = (isAwaited ? slip.Contents : slip.Whole).SetAsideForEvent().Settle() with
        {
            EnergyBoard = paysEventEnergy ? board!.Data : null,
        };
        string prefix = ReportEvent.TriggerPrefix.Purchase.Value,
            product = slip.ProductID + slip.OfferTrigger,
            trigger = $"{prefix}_{product}",
            eventPrefix = board is null ? "" : $"{board.Data.EventData?.EventTag}_";

        var purchase = player.Meta.AddPurchase(package);
        purchase.TransactionID = transactionID;
        if (!string.IsNullOrEmpty(transactionID) && MasterController.Instance.AccountController.AccountID is { } account)
            player.Meta.KeepSlip(purchase, slip, account);

        Action[] steps =
        [
            () => MasterController.GetIAPPackageManager()?.PurchaseSuccess(purchase),
            () =>
            {
                if (package.EndsAds)
                    player.User.EnableNoAds();
            },
            () =>
            {
                if (contents.Slots > 0)
                    (board?.Turn.Inventory ?? player.Inventory).IncreaseInventorySize(contents.Slots);
            },
            () =>
                new PackageContents
                {
                    Boosters = contents.Boosters,
                    Items = contents.ItemsInTurn(),
                    UnlimitedEnergyLevel = contents.UnlimitedEnergyLevel,
                }.Pay(trigger, board: board),
            () =>
                new PackageContents(contents.Gems) { Coins = contents.Coins, Stars = contents.Stars }.Pay(
                    package.GemTrigger ?? eventPrefix + trigger
                ),
            () =>
                new PackageContents(Energy: contents.Energy).Pay($"{prefix}_{eventPrefix}{product}", board: paysEventEnergy ? board : null),
            () => ShopTieredOfferPackage.PayEvent(contents, trigger),
            () =>
            {
                if (isAwaited)
                    package.Book(player, slip, contents);
            },
            () => EventBusRaiser.SaveBoard(),
        ];
        Array.ForEach(steps, Log.Guard);
        if (contents.Energy > 0)
            PopupManager.Forget<EnergyPopup>();
        return contents;
    }
}
