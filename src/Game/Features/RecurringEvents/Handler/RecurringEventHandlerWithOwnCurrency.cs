namespace RibbonRoom;

/// <summary>
/// An event with a currency of its own. Energy spent on spawners grants this currency, and the player spends it in the event's popup.
/// </summary>
public abstract class RecurringEventHandlerWithOwnCurrency<T>(
    PlayerSave playerSave,
    RecurringEventMainConfig config,
    List<int>? spawners,
    RemainingCurrencyConversionData? conversion
) : RecurringEventHandler<T>(playerSave, config, canClaimSteps: false), IEventWithOwnCurrency, IEventWithOffers, ISpawnerTapHandler
    where T : RecurringEventContentBase
{
    protected const string SpawnerCurrencyReasonForAnalytics = "board";

    public List<int> ItemSetIdsOfSpawnersWithCountedTaps { get; } = spawners ?? [];

    public void OnSpawnerTapped(SpawnerTap tap)
    {
        if (tap.HasSpentEnergy && IsActive)
            OnSpawnerEnergySpent(tap);
    }

    public int GetEventCurrencyAmount() => CurrentRun.SavedEvent.EventCurrency;

    public bool DoesPlayerHaveEventCurrency() => GetEventCurrencyAmount() > 0;

    public abstract Sprite? GetEventCurrencySprite();

    // The sprite is part of the event's content, which may not be loaded yet if the event is inactive.
    public Sprite? FindCurrencySprite() => EnsureContentLoaded() ? GetEventCurrencySprite() : null;

    public void AddEventCurrency(int amount, string reason)
    {
        CurrentRun.SavedEvent.EventCurrency += amount;
        ReportGainedPoints(amount, reason);
        SavePlayerData();
    }

    /// <summary>Returns the rewards of a chest together with the event's own currency.</summary>
    protected List<RewardEntry> CombineRewardsWithEventCurrency(IReward? regularReward, EventCurrencyReward? eventCurrency)
    {
        var rewards = regularReward.GetValidRewards();
        if (eventCurrency is not { Quantity: > 0 })
            return rewards;
        var insertIndex = rewards.TakeWhile(reward => reward.SortOrder <= eventCurrency.Sorting).Count();
        rewards.Insert(insertIndex, RewardEntry.CreateForEventCurrency(eventCurrency.Quantity, GetEventCurrencySprite()));
        return rewards;
    }

    protected void GrantEventCurrency(EventCurrencyReward? eventCurrency, string reason)
    {
        if (eventCurrency is { Quantity: > 0 })
            AddEventCurrency(eventCurrency.Quantity, reason);
    }

    /// <summary>Spends one unit of the currency. The caller must save this together with the reward that the player got for it.</summary>
    public void SpendOneCurrencyUnit() => CurrentRun.SavedEvent.EventCurrency = Math.Max(0, GetEventCurrencyAmount() - 1);

    public override CurrencyConversionResult? ConvertRemainingEventCurrencyToRewards()
    {
        var remainingAmount = GetEventCurrencyAmount();
        if (remainingAmount < 1 || conversion == null || !HasPlayerTakenPart)
            return null;
        var reward = new CollectableReward
        {
            Id = conversion.CollectableType,
            Quantity = (int)Math.Ceiling((decimal)conversion.Multiplier * remainingAmount),
        };
        if (!reward.HasAnyReward())
            return null;
        CurrentRun.SavedEvent.EventCurrency = 0;
        return new(GetEventCurrencySprite(), reward.GrantReward(RecurringEventCurrencyConversionPopup.GetRewardReasonForAnalytics(this)));
    }

    /// <summary>Makes sure that the player has one unit to spend in the tutorial.</summary>
    protected internal override void OnTutorialStarted() => CurrentRun.SavedEvent.EventCurrency = Math.Max(1, GetEventCurrencyAmount());

    public override int GetCountOnHomeIcon() => IsActive ? GetEventCurrencyAmount() : 0;

    /// <summary>Called when the player has spent energy on one of the event's spawners.</summary>
    protected abstract void OnSpawnerEnergySpent(SpawnerTap tap);
}
