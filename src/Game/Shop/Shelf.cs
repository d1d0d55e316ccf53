namespace RibbonRoom;

/// <summary>Whoever stocks a shelf of the shop with things that are free, or cost a clip or gems.</summary>
public interface IShelf
{
    IEnumerable<ShelfSlot> Slots { get; }

    /// <summary>Until it is restocked, in milliseconds; negative where it never is.</summary>
    long RemainingTime { get; }
}

/// <summary>One thing on a shelf, in limited stock.</summary>
public abstract class ShelfSlot
{
    public abstract RewardEntry Prize { get; }
    public abstract SupplyPriceType SlotType { get; }
    public abstract int GemCost { get; }
    public abstract int InitialStock { get; }
    public abstract int RemainingCount { get; }

    /// <summary>What reports call the gems or the clip that it costs.</summary>
    public abstract string Trigger { get; }

    /// <summary>Whether its card says how many are left.</summary>
    public virtual bool IsCounted => true;

    /// <summary>Tells the player more about it; null where there is no more to tell.</summary>
    public virtual Action? Explain => null;

    public bool HasCount() => RemainingCount > 0;

    public abstract void ReportShown();

    /// <summary>Hands it over, counts and reports it.</summary>
    public void Gain()
    {
        HandOver();
        EventBus<ShelfEvents.Sold>.Raise(new(this));
        ReportSold();
        ReportShown();
        EventBusRaiser.SaveBoard();
    }

    /// <summary>A press on the price: what is free or can be paid comes at once, the prize of a clip after the clip.</summary>
    /// <param name="button">A clip that can't be had says so there.</param>
    /// <param name="gained">Runs once the player has it.</param>
    /// <param name="lacksGems">Runs in place of that if she can't pay.</param>
    public void Buy(Node button, Action gained, Action lacksGems)
    {
        if (!HasCount())
            return;
        if (SlotType == SupplyPriceType.Rewarded)
            AdController.Watch(button, Trigger, Take);
        else if (SlotType == SupplyPriceType.Free || Wallet.Spend(CollectableType.Gem, GemCost, Trigger))
            Take();
        else
            lacksGems();

        void Take()
        {
            Gain();
            gained();
        }
    }

    /// <summary>Pays it, and takes it out of the stock.</summary>
    protected abstract void HandOver();

    protected abstract void ReportSold();
}
