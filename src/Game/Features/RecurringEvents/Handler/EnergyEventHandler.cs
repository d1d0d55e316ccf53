namespace RibbonRoom;

/// <summary>
/// An event that lives on the energy which the player spends anyway: taps on spawners bring a currency of its own, its popup spends it, and
/// what is left at the end is exchanged.
/// </summary>
public abstract class EnergyEventHandler<T>(
    BoardEntity boardEntity,
    RecurringEventConfigItem config,
    List<int>? spawners,
    RecurringConversionData? conversion
) : RecurringEventHandler<T>(boardEntity, config), IEventCurrencyHandler, ISpawnerEnergyConsumeBaseHandler
    where T : RecurringEventContentBase
{
    /// <summary>The trigger of currency that the board brings.</summary>
    protected const string FromBoard = "board";

    public List<int> SpawnerList { get; } = spawners ?? [];

    public void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult)
    {
        if (energyConsumeResult.SpawnerUsedEnergy && IsActive)
            CountEnergy(energyConsumeResult);
    }

    public int GetEventCurrencyAmount() => RecurringEventEntity.EventCurrency;

    public bool HaveEventCurrency() => GetEventCurrencyAmount() > 0;

    public abstract Sprite? GetEventCurrencySprite();

    public void IncreaseEventCurrency(int currencyAmount, string trigger)
    {
        RecurringEventEntity.EventCurrency += currencyAmount;
        SendFeatureCurrencyGetEvent(currencyAmount, trigger);
        SaveBoard();
    }

    /// <summary>What a chest holds, together with the event's own currency, which the event pays.</summary>
    protected List<RewardEntry> PrizesOf(IReward? chest, EventCurrencyReward? own)
    {
        var prizes = chest.Read();
        if (own is { Quantity: > 0 })
            prizes.Insert(
                prizes.TakeWhile(prize => prize.Place <= own.Sorting).Count(),
                RewardEntry.EventCurrency(own.Quantity, GetEventCurrencySprite())
            );
        return prizes;
    }

    protected void PayEventCurrency(EventCurrencyReward? own, string trigger)
    {
        if (own is { Quantity: > 0 })
            IncreaseEventCurrency(own.Quantity, trigger);
    }

    /// <summary>One piece is spent. Whoever calls it saves what it was spent on.</summary>
    public void OnEventCurrencyUsed() => RecurringEventEntity.EventCurrency = Math.Max(0, GetEventCurrencyAmount() - 1);

    public override CurrencyConversion? ConvertEventCurrency()
    {
        var left = GetEventCurrencyAmount();
        if (left < 1 || conversion == null || !IsOwedFarewell(RecurringEventEntity))
            return null;
        var received = new CollectableReward
        {
            Id = conversion.CollectableType,
            Quantity = (int)Math.Ceiling((decimal)conversion.Multiplier * left),
        };
        if (!received.HoldsAnything())
            return null;
        RecurringEventEntity.EventCurrency = 0;
        return new(GetEventCurrencySprite(), received.Pay(RecurringEventCurrencyConversionPopup.GetTrigger(this)));
    }

    /// <summary>The lesson spends one before any could be earned.</summary>
    public override void OnTutorialStart() => RecurringEventEntity.EventCurrency = Math.Max(1, GetEventCurrencyAmount());

    /// <summary>Nothing is claimed by points here.</summary>
    public override bool CanRewardClaimable(RecurringRewardData? step) => false;

    /// <summary>The player has spent energy on one of the event's spawners while the event runs.</summary>
    protected abstract void CountEnergy(EnergyConsumeResult spent);
}
