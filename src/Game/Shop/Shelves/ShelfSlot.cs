namespace RibbonRoom;

/// <summary>A shelf of the shop. Each item is limited in number until the shelf is restocked.</summary>
public interface IShopShelf
{
    IEnumerable<ShelfSlot> Slots { get; }

    /// <summary>The milliseconds until the shelf is restocked, or a negative value if it is never restocked.</summary>
    long MsUntilRestock { get; }
}

/// <summary>One item on a shelf, with limited stock.</summary>
public abstract class ShelfSlot
{
    public abstract RewardEntry OfferedReward { get; }
    public abstract ShelfSlotPriceType PriceType { get; }
    public abstract int GemPrice { get; }
    public abstract int InitialStock { get; }
    public abstract int RemainingStock { get; }

    /// <summary>The reported reason for spending gems or watching the ad.</summary>
    public abstract string PurchaseReasonForAnalytics { get; }

    public virtual bool ShowsRemainingStock => true;

    /// <summary>The action that shows details of the item, or null if there are none.</summary>
    public virtual Action? ShowInfoAction => null;

    public bool IsInStock() => RemainingStock > 0;

    public abstract void ReportRewardShown();

    /// <summary>Grants the item, reduces the stock and reports the sale.</summary>
    public void GrantRewardAndReportSale()
    {
        GrantReward();
        EventBus<ShopShelfEvents.ShelfItemSold>.Raise(new(this));
        Log.RunAndLogErrors(ReportSale);
        Log.RunAndLogErrors(ReportRewardShown);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Buys the item after a click on its price. If the price is an ad, the item is granted after the ad.</summary>
    /// <param name="button">The node at which a warning appears if no ad is available.</param>
    /// <param name="onGranted">Called after the item was granted.</param>
    /// <param name="onNotEnoughGems">Called if the player has too few gems. Nothing is bought then.</param>
    public void BuyReward(Node button, Action onGranted, Action onNotEnoughGems)
    {
        if (!IsInStock())
            return;
        if (PriceType == ShelfSlotPriceType.Rewarded)
        {
            AdController.ShowRewardedAdOrWarning(button, PurchaseReasonForAnalytics, GrantAfterAd);
            return;
        }
        bool isBought = CurrentGame.ChangeSaveOrRestore(TryPayAndGrant);
        if (isBought)
            onGranted();
        else
            onNotEnoughGems();

        bool TryPayAndGrant()
        {
            bool isPaid =
                PriceType == ShelfSlotPriceType.Free
                || CurrentGame.Player!.Wallet.TrySpend(CollectableType.Gem, GemPrice, PurchaseReasonForAnalytics);
            if (isPaid)
                GrantRewardAndReportSale();
            return isPaid;
        }

        void GrantAfterAd()
        {
            CurrentGame.ChangeSaveOrRestore(GrantRewardAndReportSale);
            onGranted();
        }
    }

    /// <summary>Grants the item and reduces the stock.</summary>
    protected abstract void GrantReward();

    protected abstract void ReportSale();
}
