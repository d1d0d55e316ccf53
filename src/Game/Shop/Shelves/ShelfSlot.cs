namespace RibbonRoom;

/// <summary>Whoever stocks a shelf of the shop with things that are free, or cost a clip or gems.</summary>
public interface IShelf
{
    IEnumerable<ShelfSlot> Slots { get; }

    /// <summary>Until it is restocked, in milliseconds; negative where it never is.</summary>
    long RemainingMs { get; }
}

/// <summary>One thing on a shelf, in limited stock.</summary>
public abstract class ShelfSlot
{
    public abstract RewardEntry RewardOnSale { get; }
    public abstract ShelfSlotPriceType PriceType { get; }
    public abstract int GemCost { get; }
    public abstract int InitialStock { get; }
    public abstract int RemainingStock { get; }

    /// <summary>What reports call the gems or the clip that it costs.</summary>
    public abstract string ReportReason { get; }

    /// <summary>Whether its card says how many are left.</summary>
    public virtual bool ShowsRemainingStock => true;

    /// <summary>Tells the player more about it; null where there is no more to tell.</summary>
    public virtual Action? ShowInfo => null;

    public bool IsInStock() => RemainingStock > 0;

    public abstract void ReportShown();

    /// <summary>Hands it over, counts and reports it.</summary>
    public void GrantAndReport()
    {
        GrantReward();
        EventBus<ShelfEvents.ShelfItemSold>.Raise(new(this));
        ReportSold();
        ReportShown();
        EventBusRaiser.SaveBoard();
    }

    /// <summary>A press on the price: what is free or can be paid comes at once, the prize of a clip after the clip.</summary>
    /// <param name="button">A clip that can't be had says so there.</param>
    /// <param name="onGranted">Runs once the player has it.</param>
    /// <param name="onNotEnoughGems">Runs in place of that if she can't pay.</param>
    public void Buy(Node button, Action onGranted, Action onNotEnoughGems)
    {
        if (!IsInStock())
            return;
        if (PriceType == ShelfSlotPriceType.Rewarded)
        {
            AdController.ShowRewardedOrWarning(button, ReportReason, GrantSlot);
            return;
        }
        bool isPaid = PriceType == ShelfSlotPriceType.Free || Wallet.TrySpend(CollectableType.Gem, GemCost, ReportReason);
        if (isPaid)
            GrantSlot();
        else
            onNotEnoughGems();

        void GrantSlot()
        {
            GrantAndReport();
            onGranted();
        }
    }

    /// <summary>Pays it, and takes it out of the stock.</summary>
    protected abstract void GrantReward();

    protected abstract void ReportSold();
}
