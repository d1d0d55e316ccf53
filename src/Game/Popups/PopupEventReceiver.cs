namespace RibbonRoom;

/// <summary>Receives the events of other parts of the game that affect popups.</summary>
public sealed class PopupEventReceiver
    : GameComponent,
        IEventReceiver<PurchaseEvents.PurchaseFinished>,
        IEventReceiver<BoardEvents.AppPauseChanged>,
        IEventReceiver<BoardEvents.BoosterTargetingChanged>,
        IEventReceiver<ScreenChangeEvents.ScreenReadyForPopups>
{
    /// <summary>
    /// After a long pause of the game, no popup opens automatically for this many seconds, so that all features can be updated first.
    /// </summary>
    private const float SecondsWithoutPopupsAfterLongPause = 1;

    protected override void OnCreate()
    {
        base.OnCreate();
        Button.AnyButtonClicked += OnAnyButtonClicked;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Button.AnyButtonClicked -= OnAnyButtonClicked;
    }

    private static void OnAnyButtonClicked(Button button)
    {
        if (CurrentGame.IsHomeScreenSelected && button.Node.GetComponentInParents<BasePopup>() is null)
            PopupManager.AutoPopupRules.OnHomeScreenButtonClicked();
    }

    public void OnEvent(PurchaseEvents.PurchaseFinished e)
    {
        if (e.IsSuccess)
            PopupManager.AutoPopupRules.OnPurchased();
    }

    public void OnEvent(BoardEvents.AppPauseChanged e)
    {
        if (e.IsPaused || e.PauseMilliseconds < AutoPopupRules.MinMsBetweenPlaySessions)
            return;
        PopupManager.AutoPopupRules.ResetPopupLimitsOfPlaySession();
        Tween.CallAfter(SecondsWithoutPopupsAfterLongPause, PopupManager.RequestCheckForDuePopups, Node);
    }

    public void OnEvent(BoardEvents.BoosterTargetingChanged e)
    {
        EventBus<ScreenEvents.BoardInteractivityChanged>.Raise(new(!e.IsChoosingTarget));
        if (e.IsChoosingTarget)
            BoosterTargetPopup.Open(e.BoosterButton!, e.BoosterEntity!);
    }

    public void OnEvent(ScreenChangeEvents.ScreenReadyForPopups e)
    {
        if (CurrentGame.ShownEventRun is { IsProgressPopupShown: false })
            PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize(), isAutomatic: true);
        if (CurrentGame.IsBoardShown)
            PopupManager.AutoPopupRules.ResetPopupLimitsOfHomeVisit();
        // Removes popups that were waiting to open again after the shop, because the player has gone to another screen.
        PopupManager.RemovePopupsWaitingToReopen();
        PopupManager.RemoveQueuedRequestsForOtherScreens();
    }
}
