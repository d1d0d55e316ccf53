namespace RibbonRoom;

/// <summary>
/// The base class of the top bars, with the counters, the avatar and the shop button. The counters show the displayed amounts, which can
/// differ from the saved ones while rewards fly.
/// </summary>
public abstract partial class TopBarController
    : GameComponent,
        IEventReceiver<PlayerDataEvents.UpdateCoinCounter>,
        IEventReceiver<PlayerDataEvents.UpdateGemCounter>,
        IEventReceiver<PlayerDataEvents.UpdateEnergyCounter>,
        IEventReceiver<PlayerDataEvents.UpdateXpBar>,
        IEventReceiver<MetaEvents.HomeScreenToggled>,
        IEventReceiver<CurrencyCounterEvents.PlayCounterArrivalAnimation>
{
    private const float IconHitScale = 0.9f;
    private const float IconHitSeconds = 0.025f;

    public AvatarButtonController? PlayerAvatar;
    public Label CoinText = null!,
        EnergyText = null!,
        GemText = null!;
    public Picture CoinImage = null!,
        EnergyImage = null!,
        GemImage = null!;
    public Node EnergyPanel = null!,
        CoinPanel = null!,
        GemPanel = null!;
    public Button EnergyButton = null!,
        CoinButton = null!,
        GemButton = null!,
        ShopButton = null!;
    public AnimationLoop CounterHitLoop = AnimationLoop.GetByName("CounterHit");
    public string StarBurstView = "CounterStars";

    private readonly Dictionary<CounterKind, CounterArrivalAnimation> _arrivalAnimationsByCounter = [];
    private Tween? _iconHitTween;

    public abstract bool IsOnHomeScreen { get; }

    protected BoardEntity? BoardEntity { get; private set; }
    protected BoardData? BoardData { get; private set; }
    protected BoardWeekEntity? EventEntity { get; private set; }
    protected static RewardFlights RewardFlights => MasterController.Instance.RewardFlights;

    private Node? XPBarNode => PlayerAvatar?.XPBarBackground.Node;

    /// <summary>
    /// True if the board's top bar shows the energy that belongs to <paramref name="eventIndex"/>. The main board shows the player's energy
    /// (indexes below 1). An event board shows only the energy of its own event.
    /// </summary>
    public static bool IsEnergyShownOnBoard(BoardData? boardData, int eventIndex)
    {
        if (boardData == null)
            return false;
        var boardEvent = boardData.EventData;
        if (boardEvent == null)
            return eventIndex < 1;
        return eventIndex == boardEvent.Index && !boardEvent.UseDefaultEnergies;
    }

    public void SetEnergyText(int amount) => EnergyText.Text = amount.ToString();

    public Node GetShopButtonNode() => ShopButton.Node;

    public void SetRewardFlightTargets() =>
        RewardFlights.FlightTargets.SetHomeCounters(CoinImage.Node, GemImage.Node, EnergyImage.Node, XPBarNode);

    public void OnEvent(PlayerDataEvents.UpdateCoinCounter e)
    {
        CoinText.Text = e.CurrentAmount.ToString();
        PlayCounterArrivalAnimation(CounterKind.Coin, e.CounterHit);
        CurrentGame.HomeUI?.MakeoverButton.UpdateUI();
    }

    public void OnEvent(PlayerDataEvents.UpdateGemCounter e)
    {
        GemText.Text = e.CurrentAmount.ToString();
        PlayCounterArrivalAnimation(CounterKind.Gem, e.CounterHit);
    }

    public void OnEvent(PlayerDataEvents.UpdateEnergyCounter e)
    {
        var showsPlayerEnergy = EventEntity is { UseDefaultEnergy: true } && !e.IsEventEnergy;
        if (!showsPlayerEnergy && !IsEnergyShownOnBoard(BoardData, e.EventIndex ?? -1))
            return;
        SetEnergyText(e.CurrentAmount);
        PlayCounterArrivalAnimation(CounterKind.Energy, e.CounterHit);
    }

    public void OnEvent(PlayerDataEvents.UpdateXpBar e)
    {
        if (PlayerAvatar == null)
            return;
        XpBars.PlayXPChangeAnimation(PlayerAvatar, e);
        PlayCounterArrivalAnimation(CounterKind.XP, e.CounterHit);
    }

    public void OnEvent(MetaEvents.HomeScreenToggled e)
    {
        if (e.IsEnabled == IsOnHomeScreen)
            SetRewardFlightTargets();
    }

    public void OnEvent(CurrencyCounterEvents.PlayCounterArrivalAnimation e)
    {
        if (e.IsOnHomeScreen != IsOnHomeScreen || e.Type == CounterKind.XP || _iconHitTween is { IsRunning: true })
            return;
        var icon = FindCounterIcon(e.Type);
        if (icon != null)
            _iconHitTween = icon.ScaleTo(IconHitScale, IconHitSeconds).SetLoops(2, yoyo: true);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ShopButton.Clicked += () =>
        {
            if (!PopupManager.IsPopupActive<ShopPopup>())
                ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        };
    }

    protected void Initialize(BoardEvents.BoardInitialized e, BoardWeekEntity? eventEntity)
    {
        BoardEntity = e.BoardEntity;
        BoardData = e.BoardData;
        EventEntity = eventEntity;
        AddCounterArrivalAnimation(CounterKind.Energy, EnergyButton.Node);
        AddCounterArrivalAnimation(CounterKind.Coin, CoinButton.Node);
        AddCounterArrivalAnimation(CounterKind.Gem, GemButton.Node);
        if (XPBarNode is { } xpBar)
            AddCounterArrivalAnimation(CounterKind.XP, xpBar);

        var counters = MasterController.Instance.CurrencyCounters;
        SetEnergyText(eventEntity is { UseDefaultEnergy: false } ? counters.DisplayedEventEnergy : counters.DisplayedEnergy);
        UpdateEnergyCountdown();
    }

    protected Node? FindCounterIcon(CounterKind currency) =>
        currency switch
        {
            CounterKind.Gem => GemImage.Node,
            CounterKind.Coin => CoinImage.Node,
            CounterKind.Energy => EnergyImage.Node,
            CounterKind.XP => XPBarNode,
            _ => null,
        };

    protected virtual int GetArrivalsPerStarBurst(CounterKind currency) => 3;

    private void AddCounterArrivalAnimation(CounterKind currency, Node counter) =>
        _arrivalAnimationsByCounter.TryAdd(
            currency,
            new CounterArrivalAnimation(StarBurstView, CounterHitLoop, counter, GetArrivalsPerStarBurst(currency))
        );

    private void PlayCounterArrivalAnimation(CounterKind currency, CounterHit hitLocation)
    {
        if (hitLocation == (IsOnHomeScreen ? CounterHit.AtHome : CounterHit.OnBoard))
            _arrivalAnimationsByCounter.GetValueOrDefault(currency)?.PlayArrivalPulse();
    }
}
