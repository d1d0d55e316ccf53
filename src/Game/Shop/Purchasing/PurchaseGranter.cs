/*
 * Turns a paid package into changes to the player's save. GrantPackage first settles the contents,
 * the board that receives energy and the analytics reasons. SaveChanges.ChangeDespiteErrors then
 * runs the local function, which records the purchase and pays the contents out in separate steps.
 * Nothing here checks whether the order was granted before, so callers must ask the purchase
 * history first.
 */
namespace RibbonRoom;

/// <summary>Adds a paid package to the player's save. The counters are updated when the rewards fly.</summary>
public static class PurchaseGranter
{
    /// <summary>
    /// Adds a package to the purchase history and grants its contents. Because an order in the history is never granted again, an error does
    /// not stop the remaining steps.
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
        // Energy goes to the event only if its board has its own energy, the purchase was made
        // outside the shop popup and the package pays event energy. Otherwise energyBoard stays
        // null and the energy is granted without a board.
        bool grantsEventEnergy = hasEventEnergy && !pendingPurchase.IsInsideShopPopup && package.PaysEventEnergy;
        var energyBoard = grantsEventEnergy ? board : null;

        // This choice pairs with the OnPurchaseGranted step below: an unchanged offer pays
        // Contents and runs that step, while a changed one pays ContentsAndFreeGifts and skips it.
        var promisedContents = isOfferUnchanged ? pendingPurchase.Contents : pendingPurchase.ContentsAndFreeGifts;
        var contents = promisedContents.PostponeItemsOfInactiveEvent().PickExactContentsToGrant() with
        {
            EventBoardReceivingEnergy = energyBoard?.BoardData,
        };

        string prefix = AnalyticsEvents.AnalyticsReasonPrefix.Purchase.Text;
        string product = pendingPurchase.ProductID + pendingPurchase.OfferTrigger;
        string reason = $"{prefix}_{product}";
        string eventPrefix = board is null ? "" : $"{board.BoardData.EventData?.EventTag}_";
        // With prefix P, event tag E and product X, energy gets the reason P_E_X, while gems,
        // coins and stars get E_P_X unless the package has a GemTrigger.
        string energyReason = $"{prefix}_{eventPrefix}{product}";

        SaveChanges.ChangeDespiteErrors(player, AddAndGrantPackage);
        Log.RunAndLogErrors(package.UpdateQueuedPopupsAfterPurchase);
        if (contents.Energy > 0)
            Log.RunAndLogErrors(PopupManager.RemoveFromQueue<EnergyPopup>);
        return contents;

        void AddAndGrantPackage(Action<Action> runStep)
        {
            var purchase = player.Meta.AddPurchase(package);
            // Set before the reward steps, because PurchaseProcess looks for this ID in the
            // history when an order is reported again.
            purchase.TransactionID = transactionID;
            if (!string.IsNullOrEmpty(transactionID) && GameRoot.Instance.AccountLinkController.AccountIdForPurchases is { } account)
                player.Meta.SavePurchaseDetails(purchase, pendingPurchase, account);

            runStep(() => IAPController.Instance?.ShopOfferManager?.OnPackagePurchased(purchase));
            if (package.EndsAds)
                runStep(() => player.User.DisableAds());
            if (contents.Slots > 0)
                runStep(() => (board?.EventEntity.Inventory ?? player.Inventory).IncreaseInventorySize(contents.Slots));
            runStep(() =>
                new PackageContents
                {
                    Boosters = contents.Boosters,
                    Items = contents.SplitIntoSingleItemsOfAlternatingKinds(),
                    UnlimitedEnergyLevel = contents.UnlimitedEnergyLevel,
                }.GrantReward(reason, board, player)
            );
            runStep(() =>
                new PackageContents(contents.Gems) { Coins = contents.Coins, Stars = contents.Stars }.GrantReward(
                    package.GemTrigger ?? eventPrefix + reason,
                    player: player
                )
            );
            runStep(() => new PackageContents(Energy: contents.Energy).GrantReward(energyReason, energyBoard, player));
            runStep(() => ShopSpecialOfferPackage.GrantEventCurrencyAndSaveContentsForNextEventRun(contents, reason));
            if (isOfferUnchanged)
                runStep(() => package.OnPurchaseGranted(player, pendingPurchase, contents));
            // Comes last so that the save is requested after the rewards were added.
            runStep(() => EventRaiser.RequestPlayerDataSave());
        }
    }
}
