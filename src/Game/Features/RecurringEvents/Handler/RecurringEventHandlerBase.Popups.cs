namespace RibbonRoom;

// Decides which popup of the event is due, and which view it uses.
public abstract partial class RecurringEventHandlerBase : IAutoPopupHandler
{
    private const int PopupOrderAdvantagePerDay = 20;

    /// <summary>True if the start popup was shown since the game was started.</summary>
    private bool _wasStartPopupShownThisSession;

    /// <summary>True if the event's next popup results from a player's action, and opens before the popups of other features.</summary>
    protected bool HasPlayerRequestedPopup { get; set; }

    private bool IsTeaserOrStartPopupDue =>
        EventState switch
        {
            EventState.StartTime => !_wasStartPopupShownThisSession,
            EventState.Teaser or EventState.EligibleOnlyTeaser => !SavedEvent.IsTeaserShown,
            _ => false,
        };

    /// <summary>
    /// Returns the state that the popup shows. After the event has ended, this is still <see cref="EventState.Active"/> until the player
    /// has seen the final result.
    /// </summary>
    public EventState GetEventStateForPopup()
    {
        var isEndPopupPending = EventState == EventState.Finished && !SavedEvent.IsFinishedCompletely;
        return isEndPopupPending && HasFinalResultToShow ? EventState.Active : EventState;
    }

    public string GetPopupViewName(EventState state) => Content.PopupPrefabs.GetValueOrDefault(state, Content.MainPopup);

    /// <summary>Returns the name of the view. In the tutorial the popup looks as if the event were active.</summary>
    public string GetPopupViewName(bool isTutorial) => GetPopupViewName(isTutorial ? EventState.Active : GetEventStateForPopup());

    /// <summary>Returns the teaser or start popup, if it was not shown yet.</summary>
    public virtual PopupRequest? GetDuePopupRequest()
    {
        if (!IsTeaserOrStartPopupDue)
            return null;
        var priority = HasPlayerRequestedPopup ? PopupPriority.RequestedByPlayer : PopupPriority.News;
        var isTutorialDue = EventState == EventState.StartTime && !IsTutorialCompleted;
        // The popups of older events come first, so that a player who plays once a day sees each event in time.
        var orderByState = PopupOrderAdvantagePerDay * (int)EventState;
        var advantageOfWaiting = PopupOrderAdvantagePerDay * DaysSinceStart;
        return new(priority, () => OpenEventPopup(isAutomatic: true))
        {
            OrderWithinPriority = orderByState - advantageOfWaiting + RecurringEventOrder.GetPositionInEventOrder(ID),
            WasDelayedFromEarlierDay = DaysSinceStart > 0,
            TutorialAfterPopup = isTutorialDue ? MainTutorialStep : TutorialStepId.None,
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

    /// <summary>Updates the event after its popup was shown, for example starts it.</summary>
    public void OnPopupShown(EventState popupState)
    {
        if (popupState == EventState.StartTime)
            StartEventOrTutorial();
        else if (popupState == EventState.Finished)
            OnEndPopupShown();
        else if (popupState is EventState.Teaser or EventState.EligibleOnlyTeaser)
            MarkTeaserAsShown();
    }

    /// <summary>Opens a special offer for the event, if one is due.</summary>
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
        HasPlayerRequestedPopup = false;
    }
}
