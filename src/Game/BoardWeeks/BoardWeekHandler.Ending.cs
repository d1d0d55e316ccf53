namespace RibbonRoom;

// Shows the end popup of a finished event run on the home screen, even if another event has started.
public sealed partial class BoardWeekHandler : IEventRunHandler
{
    /// <summary>The first finished event run whose end popup was not shown yet. The popup waits for the event's content.</summary>
    public BoardWeekEntity? FinishedRunAwaitingEndPopup
    {
        get
        {
            foreach (var savedRun in CurrentGame.Player?.BoardEventEntities ?? [])
            {
                if (NeedsEndPopup(savedRun?.PreviousRun))
                    return savedRun!.PreviousRun;
                if (NeedsEndPopup(savedRun))
                    return savedRun;
            }
            return null;
        }
    }

    private bool _isPlayerOpeningEndPopup;

    public EventRun EventRun => new(0, HasPlayerJoined: FinishedRunAwaitingEndPopup != null, WasEndPopupShown: false);

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    private static IEnumerable<BoardWeekEntity> AllEventRuns =>
        (CurrentGame.Player?.BoardEventEntities ?? [])
            .SelectMany(savedRun => new[] { savedRun?.PreviousRun, savedRun })
            .OfType<BoardWeekEntity>();

    /// <summary>
    /// Opens the popup of the current board week. If a finished run still awaits its end popup, ends that run and opens its end popup
    /// instead.
    /// </summary>
    public void OpenEventPopup()
    {
        if (FinishedRunAwaitingEndPopup == null)
        {
            PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize());
            return;
        }
        _isPlayerOpeningEndPopup = true;
        GetFeatureManager().EndEvent(this);
        _isPlayerOpeningEndPopup = false;
    }

    public GrantedRewards ClaimRemainingRewards() => FinishedRunAwaitingEndPopup?.ClaimRemainingRewards() ?? new([]);

    /// <summary>
    /// Shows the event's end popup. An open invitation to the event becomes the end popup. If the event's content is missing, the player
    /// gets the remaining rewards without this popup.
    /// </summary>
    public void ShowEndPopup(GrantedRewards remainingRewards)
    {
        var finishedRun = FinishedRunAwaitingEndPopup;
        if (finishedRun == null)
            return;
        var eventTheme = GetEventTheme(finishedRun.Index);
        if (eventTheme == null)
            ShowRemainingRewardsWithoutEndPopup(finishedRun, remainingRewards);
        else if (PopupManager.FindActivePopup<BoardWeekPopup>() is { } invitation && invitation.ShownEventRun == finishedRun)
            invitation.BecomeEndPopup(remainingRewards);
        else
            PopupManager.Open<BoardWeekPopup>(
                popup => popup.ShowEventEnd(finishedRun, eventTheme, remainingRewards),
                isAutomatic: !_isPlayerOpeningEndPopup
            );
    }

    private static void ShowRemainingRewardsWithoutEndPopup(BoardWeekEntity finishedRun, GrantedRewards remainingRewards)
    {
        finishedRun.MarkEndPopupAsShown();
        if (remainingRewards.Rewards.Count > 0)
            remainingRewards.ShowThenFly(new() { TitleKey = "key_offer_gifts_arrive" });
    }

    /// <summary>If the event is no longer in the config, only players who have played it get the end popup.</summary>
    private bool NeedsEndPopup(BoardWeekEntity? eventRun)
    {
        if (eventRun?.ShouldShowEndPopup() != true)
            return false;
        var isWeekKnown = FindWeekConfig(eventRun.Index) != null;
        return isWeekKnown ? GetEventTheme(eventRun.Index) != null : eventRun.IsInitialized;
    }

    /// <summary>Older versions did not always grant the remaining rewards, so the end popup is shown again.</summary>
    private static void RequestEndPopupsForUnclaimedRewards()
    {
        foreach (var eventRun in AllEventRuns.Where(eventRun => eventRun.IsFinishPopupShown && eventRun.HasRemainingRewards()))
            eventRun.IsFinishPopupShown = false;
    }
}
