namespace RibbonRoom;

// Decides which popup of the event is due, and which view it uses.
public abstract partial class RecurringEventHandlerBase : IAutoPopupHandler
{
    private const int PopupOrderGapBetweenEvents = 20;

    /// <summary>True if the start popup was shown since the game was started.</summary>
    private bool _wasStartPopupShownThisSession;

    /// <summary>
    /// True if the event's next popup opens before the popups of other features, because it results from a player's action.
    /// </summary>
    protected bool ShouldOpenNextPopupBeforeOtherFeatures { get; set; }

    private bool IsTeaserOrStartPopupDue =>
        EventState switch
        {
            RecurringEventState.StartTime => !_wasStartPopupShownThisSession,
            RecurringEventState.Teaser or RecurringEventState.EligibleOnlyTeaser => !SavedEvent.IsTeaserShown,
            _ => false,
        };

    /// <summary>
    /// Returns the state that the popup shows. After the event has ended, this is still <see cref="RecurringEventState.Active"/> until the
    /// player has seen the final result.
    /// </summary>
    public RecurringEventState GetEventStateForPopup()
    {
        var isEndPopupPending = EventState == RecurringEventState.Finished && !SavedEvent.IsFinishedCompletely;
        return isEndPopupPending && HasResultToShowBeforeEndPopup ? RecurringEventState.Active : EventState;
    }

    public string GetPopupViewName(RecurringEventState state) => Content.PopupPrefabs.GetValueOrDefault(state, Content.MainPopup);

    /// <summary>Returns the name of the view. In the tutorial the popup looks as if the event were active.</summary>
    public string GetPopupViewName(bool isTutorial) => GetPopupViewName(isTutorial ? RecurringEventState.Active : GetEventStateForPopup());

    /// <summary>Returns the teaser or start popup, if it was not shown yet.</summary>
    public virtual PopupRequest? GetDuePopupRequest()
    {
        if (!IsTeaserOrStartPopupDue)
            return null;
        var priority = ShouldOpenNextPopupBeforeOtherFeatures ? PopupPriority.RequestedByPlayer : PopupPriority.News;
        var isTutorialDue = EventState == RecurringEventState.StartTime && !IsTutorialCompleted;
        // The popups of older events come first, so that a player who plays once a day sees each event in time.
        var orderWithTeasersFirst = PopupOrderGapBetweenEvents * (int)EventState;
        var advantageOfWaiting = PopupOrderGapBetweenEvents * DaysSinceStart;
        return new(priority, () => OpenEventPopup(isAutomatic: true))
        {
            OrderWithinPriority = orderWithTeasersFirst - advantageOfWaiting + RecurringEventDisplayOrder.GetPositionInEventOrder(ID),
            WasDelayedFromEarlierDay = DaysSinceStart > 0,
            TutorialAfterPopup = isTutorialDue ? TutorialId : TutorialStepId.None,
            PopupKey = (ID, EventState, SavedEvent.StartUnix),
        };
    }

    private int DaysSinceStart => (int)TimeSpan.FromMilliseconds(Math.Max(0, -MsUntilStart)).TotalDays;

    /// <summary>Opens the popup for the current state, or for the tutorial.</summary>
    public virtual void OpenEventPopup(bool isTutorial = false, bool isAutomatic = false) =>
        PopupManager.Open<RecurringEventPopupBase>(
            popup => popup.Initialize(this, isTutorial),
            GetPopupViewName(isTutorial),
            isAutomatic: isAutomatic
        );

    /// <summary>Updates the event after its popup was shown. For example, the start popup starts the event.</summary>
    public void OnPopupShown(RecurringEventState popupState)
    {
        if (popupState == RecurringEventState.StartTime)
            StartEventOrTutorial();
        else if (popupState == RecurringEventState.Finished)
            OnEndPopupShown();
        else if (popupState is RecurringEventState.Teaser or RecurringEventState.EligibleOnlyTeaser)
            MarkTeaserAsShown();
    }

    public void OpenSpecialOfferIfDue(EventOfferOpenReason reason)
    {
        if (!SavedEvent.IsFinishedCompletely)
            GetFeatureManager().GetHandler<IRecurringEventOfferHandler>()?.OpenEventOfferIfDue(this, reason);
    }

    /// <summary>True if the popup may show a button for a special offer.</summary>
    public bool HasSpecialOffer => GetFeatureManager().GetHandler<IRecurringEventOfferHandler>()?.HasOfferForEvent(this) == true;

    /// <summary>Called by popups that show the start of an event run.</summary>
    public void MarkStartPopupAsShown()
    {
        _wasStartPopupShownThisSession = true;
        ShouldOpenNextPopupBeforeOtherFeatures = false;
    }
}
