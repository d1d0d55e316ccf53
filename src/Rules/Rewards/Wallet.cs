namespace RibbonRoom;

/// <summary>
/// Adds and spends coins, gems, energy and experience. Each change is reported immediately, and written to disk with the next save.
/// </summary>
/// <remarks>
/// A board week can have its own energy. Pass the event entity to use it. If the event has no energy of its own, the player's energy is
/// used.
/// </remarks>
public sealed class Wallet(PlayerSave player)
{
    private UserEntity User => player.User;

    public bool CanAfford(CollectableType currency, int price, BoardWeekEntity? boardWeek = null) =>
        price <= 0
        || currency switch
        {
            CollectableType.Energy when boardWeek is { UseDefaultEnergy: false } => boardWeek.SpecialEnergy >= price,
            CollectableType.Energy => User.UnlimitedEnergyEntity.Active || User.Energy >= price,
            CollectableType.Gem => User.Gem >= price,
            CollectableType.Coin => User.Coin >= price,
            _ => false,
        };

    /// <summary>
    /// Adds an amount of a currency. By default, the counter on the screen is updated only when the flying rewards reach it.
    /// </summary>
    /// <param name="reason">If empty, nothing is reported.</param>
    /// <param name="updatesCounterNow">True to update the counter at once, because no reward flies to it.</param>
    /// <returns>True if the added experience completes the level.</returns>
    public bool Add(
        CollectableType currency,
        int amount,
        string reason,
        BoardWeekEntity? boardWeek = null,
        bool updatesCounterNow = false
    ) => Add(currency, amount, [(reason, amount)], boardWeek, updatesCounterNow, reason);

    /// <summary>Adds an amount of a currency that has several sources. Each source is reported with its share of the amount.</summary>
    /// <inheritdoc cref="Add(CollectableType, int, string, BoardWeekEntity?, bool)"/>
    public bool Add(CollectableType currency, int amount, (string Reason, float Amount)[] reasons, BoardWeekEntity? boardWeek) =>
        Add(currency, amount, reasons, boardWeek, updatesCounterNow: false, "");

    /// <summary>Adds energy that has regenerated over time. This is not reported as a reward.</summary>
    public void AddRegeneratedEnergy(int energy, BoardWeekEntity? boardWeek = null)
    {
        Add(CollectableType.Energy, energy, "", boardWeek, updatesCounterNow: true);
        EventBus<PlayerDataEvents.EnergyRegenerated>.Raise(new(energy, boardWeek));
    }

    /// <summary>Spends an amount of a currency. Returns false if the player does not have enough.</summary>
    /// <param name="isCounterAlreadyUpdated">True if the counter already shows the new amount.</param>
    /// <returns>True if the price was paid.</returns>
    public bool TrySpend(
        CollectableType currency,
        int price,
        string reason,
        BoardWeekEntity? boardWeek = null,
        bool isCounterAlreadyUpdated = false
    )
    {
        if (!CanAfford(currency, price, boardWeek))
            return false;
        ChangeCurrencyAmount(currency, -price, reason, boardWeek, updatesCounterNow: !isCounterAlreadyUpdated);
        Log.RunAndLogErrors(() => ReportSpentCurrency(currency, price, reason));
        return true;
    }

    private void ReportSpentCurrency(CollectableType currency, int price, string reason)
    {
        if (currency == CollectableType.Gem)
            EventBus<AnalyticsEvents.GemsSpent>.Raise(new(player, price, reason));
        else if (currency == CollectableType.Coin && price > 0)
            EventBus<AnalyticsEvents.CoinsSpent>.Raise(new(player, price, reason));
    }

    private bool Add(
        CollectableType currency,
        int amount,
        (string Reason, float Amount)[] reasons,
        BoardWeekEntity? boardWeek,
        bool updatesCounterNow,
        string reasonInChangeEvent
    )
    {
        bool mayCompleteFullLevel = amount == 0 && currency == CollectableType.XP;
        if (amount <= 0 && !mayCompleteFullLevel)
            return false;
        bool completesLevel = ChangeCurrencyAmount(currency, amount, reasonInChangeEvent, boardWeek, updatesCounterNow);
        foreach (var (reason, amountForReason) in reasons)
        {
            if (reason != "" && amountForReason > 0)
                Log.RunAndLogErrors(() => ReportAddedCurrency(currency, amountForReason, reason, boardWeek));
        }
        return completesLevel;
    }

    private bool ChangeCurrencyAmount(
        CollectableType currency,
        int change,
        string reason,
        BoardWeekEntity? boardWeek,
        bool updatesCounterNow
    )
    {
        var isOwnEnergyOfBoardWeek = currency == CollectableType.Energy && boardWeek is { UseDefaultEnergy: false };
        if (!isOwnEnergyOfBoardWeek)
            return User.ChangeCurrency(currency, change, updatesCounterNow, reason);
        boardWeek!.ChangeOwnEnergy(change, updatesCounterNow);
        return false;
    }

    private void ReportAddedCurrency(CollectableType currency, float amount, string reason, BoardWeekEntity? boardWeek)
    {
        switch (currency)
        {
            case CollectableType.Energy:
                EventBus<AnalyticsEvents.EnergyReceived>.Raise(new(player, amount, reason, boardWeek));
                break;
            case CollectableType.Gem:
                EventBus<AnalyticsEvents.GemsReceived>.Raise(new(player, amount, reason));
                break;
            case CollectableType.Coin:
                EventBus<AnalyticsEvents.CoinsReceived>.Raise(new(player, amount, reason));
                break;
            case CollectableType.XP:
                EventBus<AnalyticsEvents.XpReceived>.Raise(new(player, amount, reason));
                break;
        }
    }
}

public static class PlayerWallet
{
    extension(PlayerSave player)
    {
        public Wallet Wallet => new(player);
    }
}
