/*
 * Keeps the coin, gem, energy and experience counters of a top bar in step with the amounts that
 * UI events carry. Initialize stores the current board and event, creates one impact handler per
 * counter and fills in the energy text; from then on the OnEvent methods write each new amount and
 * call Impact. IsMeta tells home bars from board bars: it decides which hits, goal pulses and
 * MetaEnabled events a bar answers. The end points of reward flights are shared between bars, so
 * the bar coming on screen must claim them through SetAnimationTargets.
 */
namespace RibbonRoom;

/// <summary>A top bar: the counters, which show the displayed values and never the record, with the avatar and the shop.</summary>
public abstract partial class BaseCollectableController
    : BaseSubscriber,
        IEventReceiver<EntityUpdateEvent.CoinUpdateUI>,
        IEventReceiver<EntityUpdateEvent.GemUpdateUI>,
        IEventReceiver<EntityUpdateEvent.EnergyUpdateUI>,
        IEventReceiver<EntityUpdateEvent.XPUpdateUI>,
        IEventReceiver<MetaEvent.MetaEnabled>,
        IEventReceiver<CollectibleEvent.AnimateGoal>
{
    private const float PunchScale = 0.9f;
    private const float PunchSeconds = 0.025f;

    public AvatarButtonController? AvatarButtonController;
    public Label CoinText = null!,
        EnergyText = null!,
        GemText = null!;
    public Picture CoinImage = null!,
        EnergyImage = null!,
        GemImage = null!;
    public Node EnergyPanelBackground = null!,
        CoinBackground = null!,
        GemBackground = null!;
    public Button EnergyButton = null!,
        CoinButton = null!,
        GemButton = null!,
        ShopButton = null!;
    public AnimationLoop CollectableScaleUpDown = AnimationLoop.Named("CounterHit");
    public string CollectibleUIStars = "CounterStars";

    /// <summary>
    /// Empty until Initialize has run; before that, amounts are written but no counter shows an
    /// impact.
    /// </summary>
    private readonly Dictionary<CounterKind, CollectableUIImpactHandler> _impacts = [];
    /// <summary>
    /// One pulse shared by all counters, so a gem goal is dropped while the coin icon is still
    /// moving.
    /// </summary>
    private Tween? _punch;

    public abstract bool IsMeta { get; }

    protected BoardEntity? BoardEntity { get; private set; }
    protected BoardData? BoardData { get; private set; }
    protected EventEntity? EventEntity { get; private set; }
    protected static RewardFlights Flights => MasterController.Instance.Flights;

    /// <summary>
    /// Null on a bar without an avatar; callers then leave out the experience counter.
    /// </summary>
    private Node? XpTarget => AvatarButtonController?.LevelProgressBackgroundImage.Node;

    /// <summary>The main board's bars follow the player's energy, an event board's only that event's own.</summary>
    public static bool ValidateEnergyUpdate(BoardData? boardData, int eventIndex) =>
        boardData != null && (boardData.EventData is { } data ? eventIndex == data.Index && !data.UseDefaultEnergies : eventIndex < 1);

    public void SetEnergyText(int amount) => EnergyText.Text = amount.ToString();

    public Node GetShopButtonRectTransform() => ShopButton.Node;

    public void SetAnimationTargets() => Flights.AnimationEndTargets.SetTargets(CoinImage.Node, GemImage.Node, EnergyImage.Node, XpTarget);

    public void OnEvent(EntityUpdateEvent.CoinUpdateUI e)
    {
        CoinText.Text = e.CurrentAmount.ToString();
        Impact(CounterKind.Coin, e.Hit);
        CurrentGame.Home?.TaskButton.UpdateUI();
    }

    public void OnEvent(EntityUpdateEvent.GemUpdateUI e)
    {
        GemText.Text = e.CurrentAmount.ToString();
        Impact(CounterKind.Gem, e.Hit);
    }

    public void OnEvent(EntityUpdateEvent.EnergyUpdateUI e)
    {
        // An event board that uses the player's energy accepts an update of that energy whatever
        // index it carries.
        var borrowsPlayerEnergy = EventEntity is { UseDefaultEnergy: true } && !e.IsEventEnergy;
        // A missing index counts as -1, which the main board accepts because it is below 1. An
        // event board with index 3 and its own energy takes only 3, and before Initialize the null
        // board data rejects the update.
        if (!borrowsPlayerEnergy && !ValidateEnergyUpdate(BoardData, e.EventIndex ?? -1))
            return;
        SetEnergyText(e.CurrentAmount);
        Impact(CounterKind.Energy, e.Hit);
    }

    public void OnEvent(EntityUpdateEvent.XPUpdateUI e)
    {
        if (AvatarButtonController == null)
            return;
        XpBars.Show(AvatarButtonController, e);
        Impact(CounterKind.XP, e.Hit);
    }

    public void OnEvent(MetaEvent.MetaEnabled e)
    {
        // Enabling the home screen matches the home bar and disabling it matches the board bar, so
        // one event makes just the right bar claim the targets.
        if (e.IsEnable == IsMeta)
            SetAnimationTargets();
    }

    public void OnEvent(CollectibleEvent.AnimateGoal e)
    {
        // A pulse started in mid-shrink would take the smaller size as its resting size, so a
        // running one is left to finish.
        if (e.Meta != IsMeta || e.Type == CounterKind.XP || _punch is { IsRunning: true } || GetIcon(e.Type) is not { } icon)
            return;
        // Two yoyo loops go down to 0.9 and back, 0.05 seconds in all.
        _punch = icon.ScaleTo(PunchScale, PunchSeconds).Loops(2, yoyo: true);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ShopButton.Clicked += () =>
        {
            if (!PopupManager.IsPopupActive<ShopPopup>())
                ShopPopup.Open(new(IsUserClick: true, IsShopIconClick: true));
        };
    }

    /// <summary>
    /// Can run again for each new board: the board fields are replaced, while the impact handlers
    /// of the first run stay.
    /// </summary>
    protected void Initialize(BoardEvent.InitializeBoard e, EventEntity? eventEntity)
    {
        (BoardEntity, BoardData, EventEntity) = (e.BoardEntity, e.BoardData, eventEntity);
        AddImpact(CounterKind.Energy, EnergyButton.Node);
        AddImpact(CounterKind.Coin, CoinButton.Node);
        AddImpact(CounterKind.Gem, GemButton.Node);
        if (XpTarget is { } star)
            AddImpact(CounterKind.XP, star);

        // The starting number is the displayed energy, which may differ from the recorded one
        // while rewards are in flight.
        var shown = MasterController.Instance.TopCollectableController;
        SetEnergyText(eventEntity is { UseDefaultEnergy: false } ? shown.BoardEventSpecialEnergy : shown.Energy);
        UpdateEnergyClock();
    }

    protected Node? GetIcon(CounterKind currency) =>
        currency switch
        {
            CounterKind.Gem => GemImage.Node,
            CounterKind.Coin => CoinImage.Node,
            CounterKind.Energy => EnergyImage.Node,
            CounterKind.XP => XpTarget,
            _ => null,
        };

    /// <summary>
    /// Read only as a handler is created, so an override has to give its final answer by the first
    /// Initialize.
    /// </summary>
    protected virtual int LandingsPerStars(CounterKind currency) => 3;

    private void AddImpact(CounterKind currency, Node counter) =>
        _impacts.TryAdd(
            currency,
            new CollectableUIImpactHandler(CollectibleUIStars, CollectableScaleUpDown, counter, LandingsPerStars(currency))
        );

    private void Impact(CounterKind currency, CounterHit hit)
    {
        // The text changes on every update, but the impact plays only for a hit on this bar's own
        // screen; other hits are ignored here.
        if (hit == (IsMeta ? CounterHit.AtHome : CounterHit.OnBoard))
            _impacts.GetValueOrDefault(currency)?.Impact();
    }
}
