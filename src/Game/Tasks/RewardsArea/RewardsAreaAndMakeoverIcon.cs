namespace RibbonRoom;

public class RewardsAreaAndMakeoverIcon
    : TaskStripEntry,
        IEventReceiver<PlayerDataEvents.CurrencyChanged>,
        IEventReceiver<HomeScreenEvents.MakeoverTaskCompleted>,
        IEventReceiver<HomeScreenEvents.CurrentCharacterChanged>
{
    private const float IdleSecondsBeforeMakeoverIcon = 1,
        IdleSecondsBeforeMovingDoneButtons = 3;

    public RewardsAreaController RewardsAreaController = null!;
    public TaskStripMakeoverButton AffordableMakeoverIcon = null!;

    private PlayerSave? _playerSave;
    private BoardData _boardData = null!;
    private bool _isMakeoverIconOutdated;

    public bool IsRewardsAreaVisible => RewardsAreaController.TakesSpaceOnStrip;

    public bool IsMakeoverIconVisible => AffordableMakeoverIcon.Node.Active;

    // The icon takes the place of the first card. It only appears when the player is not tapping there, and even later if it would move the
    // done button of a customer who can be served.
    private bool MustMakeoverIconWait
    {
        get
        {
            if (IsMakeoverIconVisible)
                return false;
            bool canServeCustomer = CurrentGame.TaskStrip?.Row.TaskCards.Exists(card => card.AreGoalsSatisfied) == true;
            float idleSeconds = canServeCustomer ? IdleSecondsBeforeMovingDoneButtons : IdleSecondsBeforeMakeoverIcon;
            return GameRoot.Instance?.PointerPressTracker.IsIdleForSeconds(idleSeconds) == false;
        }
    }

    public void Initialize(PlayerSave playerSave, BoardData boardData)
    {
        _playerSave = playerSave;
        _boardData = boardData;
        RewardsAreaController.IsAreaDisabled = !boardData.ShowRewardsController;
        if (boardData.ShowRewardsController)
            RewardsAreaController.Initialize(playerSave, boardData, this);
        else
            RewardsAreaController.HideAndCollapseArea();
        UpdateMakeoverIcon();
    }

    public void SetMakeoverIconVisible(bool isVisible)
    {
        if (isVisible && !IsMakeoverIconVisible)
            EventRaiser.ReportScreenElementShown(AnalyticsEvents.ScreenElement.MakeoverTaskIcon);
        AffordableMakeoverIcon.SetVisible(isVisible);
        UpdateSize();
        CurrentGame.TaskStrip?.UpdatePlaces();
    }

    public bool IsAreaOrIconVisible() => IsRewardsAreaVisible || IsMakeoverIconVisible;

    public void UpdateSize()
    {
        if (IsAreaOrIconVisible())
            RestoreDefaultSize();
        else
            CollapseToZeroSize();
    }

    public override void OnRemovingFromStrip() => AffordableMakeoverIcon.NotificationBadge.HideBadge();

    public void OnEvent(PlayerDataEvents.CurrencyChanged e)
    {
        _isMakeoverIconOutdated |= e.CurrencyId == (int)CollectableType.Coin;
        UpdateEveryFrame();
    }

    public void OnEvent(HomeScreenEvents.MakeoverTaskCompleted e) => UpdateMakeoverIcon();

    public void OnEvent(HomeScreenEvents.CurrentCharacterChanged e) => UpdateMakeoverIcon();

    /// <summary>Shows the makeover icon if the player can afford a makeover.</summary>
    public void UpdateMakeoverIcon()
    {
        _isMakeoverIconOutdated = false;
        if (_playerSave == null)
            return;
        var makeovers = _boardData.MakeoverData?.GetActiveTasks(_playerSave.Meta) ?? [];
        SetMakeoverIconVisible(makeovers.Exists(makeover => makeover.CoinAmount <= _playerSave.User.Coin));
    }

    /// <summary>
    /// Like <see cref="UpdateMakeoverIcon"/>, but an icon that would move cards under the player's finger appears later. The strip scrolls
    /// to a new icon.
    /// </summary>
    public void UpdateMakeoverIconIfCardsCanMove()
    {
        if (MustMakeoverIconWait)
            return;
        bool wasVisible = IsMakeoverIconVisible;
        UpdateMakeoverIcon();
        if (IsMakeoverIconVisible && !wasVisible)
            CurrentGame.TaskStrip?.ScrollToEntry();
    }

    // Updates the makeover icon only while no customer is leaving. Otherwise the cards would move while the player is about to tap a done
    // button.
    protected override void UpdateEveryFrame()
    {
        if (_isMakeoverIconOutdated && Node.GetComponentInParents<TaskStripController>() is { IsTaskStripIdle: true })
            UpdateMakeoverIconIfCardsCanMove();
    }
}
