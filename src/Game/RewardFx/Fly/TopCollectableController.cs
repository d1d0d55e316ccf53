namespace RibbonRoom;

/// <summary>What the counters show: the player's record less what is still in flight.</summary>
public sealed class TopCollectableController
{
    /// <summary>Longer than any pause between a grant and the start of its flight.</summary>
    private const float StaleAfterSeconds = 3;

    private readonly InFlight _energy = new(),
        _gem = new(),
        _coin = new(),
        _xp = new(),
        _eventEnergy = new();
    private BoardEntity? _boardEntity;
    private bool _isInitialized;
    private float _staleFor;
    private (int Energy, int Gem, int Coin) _announced;

    public int Energy => _energy.Shown(User?.Energy);
    public int Gem => _gem.Shown(User?.Gem);
    public int Coin => _coin.Shown(User?.Coin);
    public int XP => _xp.Shown(User?.LevelXP);
    public int BoardEventSpecialEnergy => _eventEnergy.Shown(CurrentGame.ShownBoard?.EventEntity?.SpecialEnergy);

    private UserEntity? User => _boardEntity?.User;

    private InFlight[] All => field ??= [_energy, _gem, _coin, _xp, _eventEnergy];

    public void InjectEntity(BoardEntity boardEntity)
    {
        if (_isInitialized)
            return;
        _isInitialized = true;
        _boardEntity = boardEntity;
        ForceUpdateEntityData();
    }

    /// <summary>The counter shows all of it at once.</summary>
    public void ForgetEventEnergyInFlight() => _eventEnergy.Clear();

    public void ForgetXPInFlight() => _xp.Clear();

    public void UpdateTexts()
    {
        UpdateCurrencyTexts();
        LandXP(0);
    }

    /// <summary>Takes everything as landed.</summary>
    public void ForceUpdateEntityData()
    {
        foreach (var currency in All)
            currency.Clear();
        UpdateTexts();
    }

    /// <summary>The record has changed. The counter follows with the next changes that are announced, which add up to the same.</summary>
    public void Expect(CounterCurrency pocket, int change) => Of(pocket).Expect(change);

    /// <summary>A piece got lost on its way. What it carried is the player's all the same.</summary>
    public void Lose(CounterCurrency pocket, int amount) => Of(pocket).Land(amount);

    /// <summary>Shows at once what has changed without an announcement. Once all is at rest, nothing can be in flight any more.</summary>
    public void Watch(bool rewardsUnderway, float elapsed)
    {
        if (!_isInitialized)
            return;
        if (_announced != (Energy, Gem, Coin))
            UpdateCurrencyTexts();
        _staleFor = !rewardsUnderway && All.Any(currency => !currency.IsEmpty) ? _staleFor + elapsed : 0;
        if (_staleFor < StaleAfterSeconds)
            return;
        LogManager.Log($"Counters reloaded; they showed energy {Energy}, gems {Gem}, coins {Coin}, XP {XP}");
        ForceUpdateEntityData();
    }

    /// <summary>A gain has reached the counter, or a price has left it. So with the other three.</summary>
    /// <param name="eventIndex">For an event's own energy.</param>
    public void LandEnergy(int change, CounterHit hit = CounterHit.None, int? eventIndex = null)
    {
        (eventIndex is null ? _energy : _eventEnergy).Land(change);
        _announced.Energy = Energy;
        int amount = eventIndex is null ? Energy : BoardEventSpecialEnergy;
        EventBus<EntityUpdateEvent.EnergyUpdateUI>.Raise(new(amount, change, hit, eventIndex));
    }

    public void LandGems(int change, CounterHit hit = CounterHit.None)
    {
        _gem.Land(change);
        EventBus<EntityUpdateEvent.GemUpdateUI>.Raise(new(_announced.Gem = Gem, hit));
    }

    public void LandCoins(int change, CounterHit hit = CounterHit.None)
    {
        _coin.Land(change);
        EventBus<EntityUpdateEvent.CoinUpdateUI>.Raise(new(_announced.Coin = Coin, hit));
    }

    public void LandXP(int change, CounterHit hit = CounterHit.None, bool isGoingLevelUp = false)
    {
        _xp.Land(change);
        EventBus<EntityUpdateEvent.XPUpdateUI>.Raise(new(XP, hit, isGoingLevelUp));
    }

    private void UpdateCurrencyTexts()
    {
        LandEnergy(0);
        LandGems(0);
        LandCoins(0);
    }

    private InFlight Of(CounterCurrency pocket) =>
        pocket.Currency switch
        {
            CollectableType.Energy => pocket.IsEventEnergy ? _eventEnergy : _energy,
            CollectableType.Gem => _gem,
            CollectableType.Coin => _coin,
            _ => _xp,
        };

    /// <summary>One currency's gains and prices that are on their way.</summary>
    private sealed class InFlight
    {
        private int _gained,
            _spent;

        public bool IsEmpty => _gained == 0 && _spent == 0;

        public int Shown(int? record) => Math.Max(0, (record ?? 0) - _gained + _spent);

        public void Expect(int change)
        {
            _gained += Math.Max(0, change);
            _spent += Math.Max(0, -change);
        }

        /// <summary>No more can be gained than was paid. But a price may leave the counter before it is taken.</summary>
        public void Land(int change)
        {
            _gained = Math.Max(0, _gained - Math.Max(0, change));
            _spent += Math.Min(0, change);
        }

        public void Clear() => _gained = _spent = 0;
    }
}

/// <summary>Whose counter a landing shakes.</summary>
public enum CounterHit
{
    None,
    OnBoard,
    AtHome,
}
