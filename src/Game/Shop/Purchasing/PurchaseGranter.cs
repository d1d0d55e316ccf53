namespace RibbonRoom;

/// <summary>Adds a paid package to the player's save. The counters are updated when the rewards fly.</summary>
public static class PurchaseGranter
{
    /// <summary>
    /// Grants a package in several steps, one of which adds it to the purchase history. If an error occurs before that step, the order
    /// stays unconfirmed and the store reports it again later. After that step, the order is never granted again, so errors are only logged
    /// and the remaining steps still run.
    /// </summary>
    /// <returns>The granted contents.</returns>
    public static PackageContents GrantPackage(
        ShopPackage package,
        PendingPurchase pendingPurchase,
        PlayerSave player,
        string? transactionID = null
    )
    {
        var board = pendingPurchase.FindBoardWeek(player);
        bool isOfferUnchanged = package.IsOfferUnchangedSince(pendingPurchase);
        bool hasEventEnergy = board is { EventEntity.UseDefaultEnergy: false };
        bool grantsEventEnergy = hasEventEnergy && !pendingPurchase.IsInsideShopPopup && package.PaysEventEnergy;
        var energyBoard = grantsEventEnergy ? board : null;

        var promisedContents = isOfferUnchanged ? pendingPurchase.Contents : pendingPurchase.ContentsAndFreeGifts;
        var contents = promisedContents.PostponeItemsOfInactiveEvent().PickExactContentsToGrant() with
        {
            EventBoardReceivingEnergy = energyBoard?.BoardData,
        };

        string prefix = AnalyticsEvents.AnalyticsReasonPrefix.Purchase.Text;
        string product = pendingPurchase.ProductID + pendingPurchase.OfferTrigger;
        string reason = $"{prefix}_{product}";
        string eventPrefix = board is null ? "" : $"{board.BoardData.EventData?.EventTag}_";
        string energyReason = $"{prefix}_{eventPrefix}{product}";

        var purchase = player.Meta.AddPurchase(package);
        purchase.TransactionID = transactionID;
        if (!string.IsNullOrEmpty(transactionID) && GameRoot.Instance.AccountLinkController.AccountIdForPurchases is { } account)
            player.Meta.SavePurchaseDetails(purchase, pendingPurchase, account);

        Log.RunAndLogErrors(() => GameRoot.GetShopOfferManager()?.OnPackagePurchased(purchase));
        if (package.EndsAds)
            Log.RunAndLogErrors(() => player.User.DisableAds());
        if (contents.Slots > 0)
            Log.RunAndLogErrors(() => (board?.EventEntity.Inventory ?? player.Inventory).IncreaseInventorySize(contents.Slots));
        Log.RunAndLogErrors(() =>
            new PackageContents
            {
                Boosters = contents.Boosters,
                Items = contents.SplitIntoSingleItemsOfAlternatingKinds(),
                UnlimitedEnergyLevel = contents.UnlimitedEnergyLevel,
            }.GrantReward(reason, boardWeek: board)
        );
        Log.RunAndLogErrors(() =>
            new PackageContents(contents.Gems) { Coins = contents.Coins, Stars = contents.Stars }.GrantReward(
                package.GemTrigger ?? eventPrefix + reason
            )
        );
        Log.RunAndLogErrors(() => new PackageContents(Energy: contents.Energy).GrantReward(energyReason, boardWeek: energyBoard));
        Log.RunAndLogErrors(() => ShopSpecialOfferPackage.GrantEventCurrencyAndSaveContentsForNextEventRun(contents, reason));
        if (isOfferUnchanged)
            Log.RunAndLogErrors(() => package.OnPurchaseGranted(player, pendingPurchase, contents));
        Log.RunAndLogErrors(() => EventRaiser.RequestPlayerDataSave());

        if (contents.Energy > 0)
            PopupManager.RemoveFromQueue<EnergyPopup>();
        return contents;
    }
}
