namespace RibbonRoom;

/// <summary>
/// Determines which amounts the currency counters show. A counter doesn't include rewards that are still flying to it, although they are
/// already saved.
/// </summary>
public sealed class CurrencyCounters
    : IEventReceiver<PlayerDataEvents.SavedAmountChanged>,
        IEventReceiver<PlayerDataEvents.ShowAmountChange>
{
    /// <summary>
    /// The time after which a counter is corrected if it differs from the saved amount although nothing is flying to it. It is longer than
    /// any pause before a flight.
    /// </summary>
    private const float MaxSecondsWithWrongCounters = 3;

    private readonly InFlightAmounts _energyInFlight = new(),
        _gemsInFlight = new(),
        _coinsInFlight = new(),
        _xpInFlight = new(),
        _eventEnergyInFlight = new();
    private PlayerSave? _playerSave;
    private bool _isInitialized;
    private float _secondsWithWrongCounters;
    private (int Energy, int Gem, int Coin) _amountsShownInCounters;

    public int DisplayedEnergy => _energyInFlight.GetDisplayedAmount(User?.Energy);
    public int DisplayedGems => _gemsInFlight.GetDisplayedAmount(User?.Gem);
    public int DisplayedCoins => _coinsInFlight.GetDisplayedAmount(User?.Coin);
    public int DisplayedXP => _xpInFlight.GetDisplayedAmount(User?.LevelXP);
    public int DisplayedEventEnergy => _eventEnergyInFlight.GetDisplayedAmount(CurrentGame.View?.Board?.EventEntity?.SpecialEnergy);

    private UserEntity? User => _playerSave?.User;

    private InFlightAmounts[] AllInFlightAmounts =>
        field ??= [_energyInFlight, _gemsInFlight, _coinsInFlight, _xpInFlight, _eventEnergyInFlight];

    public void Initialize(PlayerSave playerSave)
    {
        if (_isInitialized)
            return;
        _isInitialized = true;
        _playerSave = playerSave;
        ShowSavedAmounts();
    }

    /// <summary>Shows the saved amount of the event's energy at once, even if some of it is still flying to the counter.</summary>
    public void ShowSavedEventEnergy() => _eventEnergyInFlight.Clear();

    public void ShowSavedXP() => _xpInFlight.Clear();

    public void RefreshAllCounters()
    {
        RefreshCountersExceptXP();
        ShowXPChange(0);
    }

    /// <summary>Shows the saved amounts in all counters and treats all rewards as landed.</summary>
    public void ShowSavedAmounts()
    {
        foreach (var currency in AllInFlightAmounts)
            currency.Clear();
        RefreshAllCounters();
    }

    public void OnEvent(PlayerDataEvents.SavedAmountChanged e) => AddInFlightChange(e.Currency, e.Change);

    public void OnEvent(PlayerDataEvents.ShowAmountChange e) => ShowChange(e.Currency, e.Change, boardWeekId: e.BoardWeekId);

    /// <summary>
    /// Registers a change of a saved amount that the counter does not show yet. Later calls of the Show…Change methods must add up to the
    /// same change.
    /// </summary>
    public void AddInFlightChange(CurrencyKind currency, int change) => GetInFlightAmounts(currency).AddChange(change);

    /// <summary>Registers an amount that will fly to the counter, unless the counter already excludes it.</summary>
    public void EnsureInFlightGain(CurrencyKind currency, int amount) => GetInFlightAmounts(currency).EnsureGain(amount);

    /// <summary>Adds the amount of a flying piece to the counter after the piece was destroyed on its way.</summary>
    public void AddRewardOfCanceledFlight(CurrencyKind currency, int amount) => GetInFlightAmounts(currency).MarkChangeAsShown(amount);

    /// <summary>
    /// Corrects the counters if they have differed from the saved amounts for some seconds, although no rewards are waiting to fly.
    /// </summary>
    public void CorrectWrongCounters(bool areRewardsPending, float elapsedSeconds)
    {
        if (!_isInitialized)
            return;
        if (_amountsShownInCounters != (DisplayedEnergy, DisplayedGems, DisplayedCoins))
            RefreshCountersExceptXP();
        bool areAmountsStuckInFlight = !areRewardsPending && AllInFlightAmounts.Any(currency => !currency.IsEmpty);
        _secondsWithWrongCounters = areAmountsStuckInFlight ? _secondsWithWrongCounters + elapsedSeconds : 0;
        if (_secondsWithWrongCounters < MaxSecondsWithWrongCounters)
            return;
        LogManager.Log(
            $"Counters reloaded; they showed energy {DisplayedEnergy}, gems {DisplayedGems}, coins {DisplayedCoins}, XP {DisplayedXP}"
        );
        ShowSavedAmounts();
    }

    /// <summary>Updates the counter of a currency when a reward has landed or a price was paid.</summary>
    /// <param name="boardWeekId">The id of the board week if its own energy has changed.</param>
    public void ShowChange(
        CurrencyKind currency,
        int change,
        CounterHit animatedCounter = CounterHit.None,
        int? boardWeekId = null,
        bool isLevelingUp = false
    )
    {
        switch (currency.CollectableType)
        {
            case CollectableType.Energy:
                ShowEnergyChange(change, animatedCounter, boardWeekId);
                break;
            case CollectableType.Gem:
                ShowGemChange(change, animatedCounter);
                break;
            case CollectableType.Coin:
                ShowCoinChange(change, animatedCounter);
                break;
            default:
                ShowXPChange(change, animatedCounter, isLevelingUp);
                break;
        }
    }

    /// <summary>Updates the energy counter when a reward has landed or a price was paid.</summary>
    /// <param name="boardWeekId">The id of the board week if its own energy has changed. Null for the player's normal energy.</param>
    public void ShowEnergyChange(int change, CounterHit animatedCounter = CounterHit.None, int? boardWeekId = null)
    {
        (boardWeekId is null ? _energyInFlight : _eventEnergyInFlight).MarkChangeAsShown(change);
        _amountsShownInCounters.Energy = DisplayedEnergy;
        int amount = boardWeekId is null ? DisplayedEnergy : DisplayedEventEnergy;
        EventBus<CurrencyCounterEvents.UpdateEnergyCounter>.Raise(new(amount, change, animatedCounter, boardWeekId));
    }

    public void ShowGemChange(int change, CounterHit animatedCounter = CounterHit.None)
    {
        _gemsInFlight.MarkChangeAsShown(change);
        _amountsShownInCounters.Gem = DisplayedGems;
        EventBus<CurrencyCounterEvents.UpdateGemCounter>.Raise(new(DisplayedGems, animatedCounter));
    }

    public void ShowCoinChange(int change, CounterHit animatedCounter = CounterHit.None)
    {
        _coinsInFlight.MarkChangeAsShown(change);
        _amountsShownInCounters.Coin = DisplayedCoins;
        EventBus<CurrencyCounterEvents.UpdateCoinCounter>.Raise(new(DisplayedCoins, animatedCounter));
    }

    public void ShowXPChange(int change, CounterHit animatedCounter = CounterHit.None, bool isLevelingUp = false)
    {
        _xpInFlight.MarkChangeAsShown(change);
        EventBus<CurrencyCounterEvents.UpdateXpBar>.Raise(new(DisplayedXP, animatedCounter, isLevelingUp));
    }

    private void RefreshCountersExceptXP()
    {
        ShowEnergyChange(0);
        ShowGemChange(0);
        ShowCoinChange(0);
    }

    private InFlightAmounts GetInFlightAmounts(CurrencyKind currency) =>
        currency.CollectableType switch
        {
            CollectableType.Energy => currency.IsEventEnergy ? _eventEnergyInFlight : _energyInFlight,
            CollectableType.Gem => _gemsInFlight,
            CollectableType.Coin => _coinsInFlight,
            _ => _xpInFlight,
        };

    /// <summary>The changes of one currency that its counter does not show yet.</summary>
    private sealed class InFlightAmounts
    {
        private int _gainedAmountNotShown,
            _spentAmountNotShown;

        public bool IsEmpty => _gainedAmountNotShown == 0 && _spentAmountNotShown == 0;

        public int GetDisplayedAmount(int? savedAmount) => Math.Max(0, (savedAmount ?? 0) - _gainedAmountNotShown + _spentAmountNotShown);

        public void AddChange(int change)
        {
            _gainedAmountNotShown += Math.Max(0, change);
            _spentAmountNotShown += Math.Max(0, -change);
        }

        public void EnsureGain(int amount) => _gainedAmountNotShown = Math.Max(_gainedAmountNotShown, amount);

        /// <summary>
        /// Removes a change that is now shown. The spent amount can fall below 0, because the counter may show that a price was paid
        /// before the save contains the payment.
        /// </summary>
        public void MarkChangeAsShown(int change)
        {
            _gainedAmountNotShown = Math.Max(0, _gainedAmountNotShown - Math.Max(0, change));
            _spentAmountNotShown += Math.Min(0, change);
        }

        public void Clear() => _gainedAmountNotShown = _spentAmountNotShown = 0;
    }
}

/// <summary>Determines whether the counter on the board or on the home screen is animated when a reward lands.</summary>
public enum CounterHit
{
    None,
    OnBoard,
    AtHome,
}
