/*
 * Holds what the home and board bars have in common: the counters, their arrival animations, the
 * targets of reward flights and the raising of elements above popups. A subclass calls Initialize
 * when a board is ready; until then PlayerSave and BoardData are null and energy events are
 * ignored. Counter events set the text and pulse the counter if the hit was on this bar's screen.
 * Popups address elements by the name constants, which FindElement maps to nodes and their sorting
 * state.
 */
namespace RibbonRoom;

/// <summary>
/// The base class of the top bars, with the counters, the avatar and the shop button. While rewards are flying to a counter, the counter
/// shows a lower amount than the save contains.
/// </summary>
public abstract partial class TopBarController
    : GameComponent,
        IEventReceiver<CurrencyCounterEvents.UpdateCoinCounter>,
        IEventReceiver<CurrencyCounterEvents.UpdateGemCounter>,
        IEventReceiver<CurrencyCounterEvents.UpdateEnergyCounter>,
        IEventReceiver<CurrencyCounterEvents.UpdateXpBar>,
        IEventReceiver<HomeScreenEvents.HomeScreenToggled>
{
    public const string AvatarButtonName = "AvatarButton";
    public const string EnergyPanelName = "EnergyBackground";
    public const string CoinPanelName = "CoinPanel";
    public const string GemPanelName = "GemPanel";
    public const string ShopButtonName = "ShopButton";
    private const float CounterIconPulseScale = 0.9f;
    private const float CounterIconPulseSeconds = 0.025f;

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
    public AnimationPreset CounterPulseAnimation = AnimationPreset.GetByName("CounterHit");
    public string StarBurstViewName = "CounterStars";

    /// <summary>
    /// Filled by Initialize, with at most one entry per currency. Arrivals before that play no
    /// pulse.
    /// </summary>
    private readonly Dictionary<CounterKind, CurrencyArrivalAnimation> _arrivalAnimationsByCurrency = [];
    /// <summary>
    /// Each entry holds the stack of earlier sortings of its node, so a raise and the later lower
    /// must reach the same instance.
    /// </summary>
    private readonly Dictionary<string, NodeAbovePopups> _elementsAbovePopups = [];
    /// <summary>
    /// One tween for all the icons: while it runs, a pulse of another currency's icon is skipped as
    /// well.
    /// </summary>
    private Tween? _counterIconPulseTween;

    public static TopBarController? CurrentTopBar => FindTopBar(isAtHome: !CurrentGame.IsBoardShown);

    /// <summary>
    /// Returns null while the scene controller is missing, and at home also while there is no home
    /// screen service.
    /// </summary>
    public static TopBarController? FindTopBar(bool isAtHome) =>
        isAtHome
            ? BoardSceneController.Instance?.HomeScreenService?.HomeUIController.TopBar
            : BoardSceneController.Instance?.BoardScreenView.TopBarProvider.ActiveTopBar;

    /// <summary>True while the shop or the item collection is open. They show the top bar, but its buttons do nothing there.</summary>
    public static bool AreTopBarButtonsDisabled =>
        PopupManager.IsPopupActive<ShopPopup>() || PopupManager.IsPopupActive<ItemCollectionPopup>();

    public abstract bool IsOnHomeScreen { get; }

    protected PlayerSave? PlayerSave { get; private set; }
    protected BoardData? BoardData { get; private set; }
    protected BoardWeekEntity? BoardWeekEntity { get; private set; }
    protected static RewardFlights RewardFlights => CurrentGame.RewardFlights;

    /// <summary>
    /// Null on a bar without an avatar, which then has no flight target and no animation for XP.
    /// </summary>
    private Node? XPBarNode => PlayerAvatar?.XPBarBackground.Node;

    /// <summary>
    /// True if the top bar of this board shows the energy of the board week <paramref name="boardWeekId"/>. Ids below 1 mean the player's
    /// normal energy.
    /// </summary>
    public static bool IsEnergyShownOnBoard(BoardData? boardData, int boardWeekId)
    {
        if (boardData == null)
            return false;
        // An event board matches only its own week, and only if it uses event energy. On a normal
        // board 0 and -1 match, while 5 doesn't.
        return boardData.IsEventBoard() ? boardWeekId == boardData.BoardWeekId && boardData.UsesEventEnergy() : boardWeekId < 1;
    }

    public void SetEnergyText(int energy) => EnergyText.Text = NumberFormatter.Format(energy);

    public Node GetShopButtonNode() => ShopButton.Node;

    public void SetRewardFlightTargets() =>
        RewardFlights.FlightTargets.SetHomeCounters(CoinImage.Node, GemImage.Node, EnergyImage.Node, XPBarNode);

    /// <summary>
    /// Each call needs one later LowerElementsBehindPopup with the same names, because a raise
    /// pushes a sorting and a lower pops one. Names without a node are skipped.
    /// </summary>
    public void RaiseElementsAbovePopup(int popupSortingOrder, string[] elementNames)
    {
        foreach (var element in elementNames.Select(FindElement))
            element?.RaiseAbovePopup(popupSortingOrder);
    }

    public void LowerElementsBehindPopup(string[] elementNames)
    {
        foreach (var element in elementNames.Select(FindElement))
            element?.LowerBehindPopup();
    }

    public void OnEvent(CurrencyCounterEvents.UpdateCoinCounter e)
    {
        CoinText.Text = NumberFormatter.Format(e.CurrentCoins);
        PlayCurrencyArrivalAnimation(CounterKind.Coin, e.CounterToAnimate);
        CurrentGame.HomeUI?.MakeoverButton.UpdateUI();
    }

    public void OnEvent(CurrencyCounterEvents.UpdateGemCounter e)
    {
        GemText.Text = NumberFormatter.Format(e.CurrentGems);
        PlayCurrencyArrivalAnimation(CounterKind.Gem, e.CounterToAnimate);
    }

    public void OnEvent(CurrencyCounterEvents.UpdateEnergyCounter e)
    {
        // An event that runs on the player's energy needs this separate test, because
        // IsEnergyShownOnBoard accepts an event board only if it uses event energy. A missing week
        // id becomes -1 below, which matches the player's energy on a normal board.
        var showsPlayerEnergy = BoardWeekEntity is { UseDefaultEnergy: true } && !e.IsEventEnergy;
        if (!showsPlayerEnergy && !IsEnergyShownOnBoard(BoardData, e.BoardWeekId ?? -1))
            return;
        SetEnergyText(e.CurrentEnergy);
        PlayCurrencyArrivalAnimation(CounterKind.Energy, e.CounterToAnimate);
    }

    public void OnEvent(CurrencyCounterEvents.UpdateXpBar e)
    {
        if (PlayerAvatar == null)
            return;
        XpBars.PlayXPChangeAnimation(PlayerAvatar, e);
        PlayCurrencyArrivalAnimation(CounterKind.XP, e.CounterToAnimate);
    }

    public void OnEvent(HomeScreenEvents.HomeScreenToggled e)
    {
        if (e.IsHomeScreenOpen == IsOnHomeScreen)
            SetRewardFlightTargets();
    }

    private NodeAbovePopups? FindElement(string name)
    {
        // The node is looked up on each call, so a removed avatar gives null even if an entry for
        // it exists.
        var node = name switch
        {
            AvatarButtonName => PlayerAvatar?.Node,
            EnergyPanelName => EnergyPanel,
            CoinPanelName => CoinPanel,
            GemPanelName => GemPanel,
            ShopButtonName => ShopButton.Node,
            _ => null,
        };
        if (node != null && !_elementsAbovePopups.ContainsKey(name))
            _elementsAbovePopups[name] = new(node);
        return node == null ? null : _elementsAbovePopups[name];
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ShopButton.Clicked += () =>
        {
            // Without this check, a click while the shop is open would open it again.
            if (!PopupManager.IsPopupActive<ShopPopup>())
                ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        };
    }

    /// <summary>
    /// May run again for another board: the save, board data and event are replaced, while the
    /// animations from the first call are kept.
    /// </summary>
    protected void Initialize(BoardEvents.BoardInitialized e, BoardWeekEntity? boardWeekEntity)
    {
        PlayerSave = e.PlayerSave;
        BoardData = e.BoardData;
        BoardWeekEntity = boardWeekEntity;
        // The pulse scales the whole button, whereas the flights aim at the icon.
        AddCurrencyArrivalAnimation(CounterKind.Energy, EnergyButton.Node);
        AddCurrencyArrivalAnimation(CounterKind.Coin, CoinButton.Node);
        AddCurrencyArrivalAnimation(CounterKind.Gem, GemButton.Node);
        if (XPBarNode is { } xpBar)
            AddCurrencyArrivalAnimation(CounterKind.XP, xpBar);

        var counters = CurrentGame.CurrencyCounters!;
        // An event with its own energy has a separate displayed amount. A null entity, as on the
        // home screen, selects the player's energy.
        SetEnergyText(boardWeekEntity is { UseDefaultEnergy: false } ? counters.DisplayedEventEnergy : counters.DisplayedEnergy);
    }
}
