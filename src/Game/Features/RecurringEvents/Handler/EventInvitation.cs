namespace RibbonRoom;

/// <summary>
/// Invites the player to an event: first with a teaser, then with the start popup, which starts the event or its tutorial.
/// </summary>
public sealed class EventInvitation(RecurringEventHandlerBase recurringEvent, PlayerSave playerSave)
{
    private const int PopupOrderGapBetweenEvents = 20;

    /// <summary>The start of the event run whose start popup was shown since the game was started.</summary>
    private long? _invitedRunStartMs;

    private bool _isCausedByPlayer;

    private RecurringEventEntity SavedEvent => recurringEvent.CurrentRun.SavedEvent;

    private int DaysSinceStart => (int)TimeSpan.FromMilliseconds(Math.Max(0, -recurringEvent.CurrentRun.Schedule.MsUntilStart)).TotalDays;

    private bool IsPopupDue =>
        recurringEvent.EventState switch
        {
            RecurringEventState.StartTime => _invitedRunStartMs != SavedEvent.StartUnix,
            RecurringEventState.Teaser or RecurringEventState.EligibleOnlyTeaser => !SavedEvent.IsTeaserShown,
            _ => false,
        };

    /// <summary>Returns the teaser or start popup, if it was not shown yet.</summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsPopupDue)
            return null;
        var state = recurringEvent.EventState;
        var isTutorialDue = state == RecurringEventState.StartTime && !recurringEvent.IsTutorialCompleted;
        // The popups of older events come first, so that a player who plays once a day sees each event in time.
        var orderWithTeasersFirst = PopupOrderGapBetweenEvents * (int)state;
        var advantageOfWaiting = PopupOrderGapBetweenEvents * DaysSinceStart;
        return new(_isCausedByPlayer ? PopupPriority.RequestedByPlayer : PopupPriority.News, () =>
            recurringEvent.OpenEventPopup(isAutomatic: true)
        )
        {
            OrderWithinPriority = orderWithTeasersFirst - advantageOfWaiting + recurringEvent.Content.DisplayOrder,
            WasDelayedFromEarlierDay = DaysSinceStart > 0,
            IsFeatureUnlockedByCurrentLevel = recurringEvent.Config.MinimumLevel == playerSave.User.Level,
            IsEventEndingSoon = recurringEvent.CurrentRun.Schedule.MsUntilEnd < DateUtils.MsPerDay,
            TutorialAfterPopup = isTutorialDue ? recurringEvent.TutorialId : TutorialStepId.None,
            PopupKey = (recurringEvent.ID, state, SavedEvent.StartUnix),
        };
    }

    public void MarkTeaserAsShown()
    {
        SavedEvent.IsTeaserShown = true;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Starts the event because the player has seen the start popup, or its tutorial if that must come first.</summary>
    public void Accept()
    {
        MarkTeaserAsShown();
        _invitedRunStartMs = SavedEvent.StartUnix;
        _isCausedByPlayer = false;
        // The tutorial is skipped if a level-up popup is due. Otherwise neither could start: the tutorial must wait until the player has
        // opened the level-up chest, and the event must wait for the tutorial.
        var isTutorialSkipped = !recurringEvent.IsTutorialCompleted && playerSave.User.IsLevelUpPending();
        if (isTutorialSkipped)
            Tutorials.MarkStepCompleted(recurringEvent.TutorialId);
        if (isTutorialSkipped || recurringEvent.IsTutorialCompleted)
        {
            recurringEvent.StartEvent();
            return;
        }
        recurringEvent.OnTutorialStarted();
        Tutorials.StartFeatureTutorialWithoutPause(recurringEvent);
    }

    /// <summary>Makes the start popup due again, because the player can play the same event run again.</summary>
    public void Repeat() => _invitedRunStartMs = null;

    /// <summary>Lets the next popup open before the popups of other features, because it results from a player's action.</summary>
    public void OpenBeforeOtherFeatures() => _isCausedByPlayer = true;
}
