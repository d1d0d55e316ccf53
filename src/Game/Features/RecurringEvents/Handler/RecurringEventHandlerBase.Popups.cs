namespace RibbonRoom;

// Which of the event's popups is due, and which view it has.
public abstract partial class RecurringEventHandlerBase : IPopupHandler
{
    /// <summary>The start popup of this turn has been seen since the game was started.</summary>
    private bool _wasStartPopupShown;

    /// <summary>The player's own deed leads to the next invitation, so it is never held back.</summary>
    protected bool IsPopupRequestedByPlayer { get; set; }

    private bool IsAnnouncementDue =>
        EventState switch
        {
            EventState.StartTime => !_wasStartPopupShown,
            EventState.Teaser or EventState.EligibleOnlyTeaser => !RecurringEventEntity.IsTeaserShown,
            _ => false,
        };

    /// <summary>The state by which popups are chosen.</summary>
    public EventState GetPopupState()
    {
        var isEndPopupPending = EventState == EventState.Finished && !RecurringEventEntity.IsFinishedCompletely;
        return isEndPopupPending && HasFinalResultToShow ? EventState.Active : EventState;
    }

    public string GetPopupViewName(EventState state) => Content.PopupPrefabs.GetValueOrDefault(state, Content.MainPopup);

    /// <summary>In the lessons the popup looks as if the event ran already.</summary>
    public string GetPopupViewName(bool isTutorial) => GetPopupViewName(isTutorial ? EventState.Active : GetPopupState());

    /// <summary>The turn is announced, or begins.</summary>
    public virtual PopupRequest? GetDuePopup()
    {
        if (!IsAnnouncementDue)
            return null;
        var priority = IsPopupRequestedByPlayer ? PopupPriority.Hers : PopupPriority.News;
        var isTutorialDue = EventState == EventState.StartTime && !IsTutorialCompleted;
        return new(priority, () => OpenPopup(isAutomatic: true))
        {
            // What has waited for days goes first: who comes once a day is to hear of each event in time.
            OrderWithinPriority = 20 * ((int)EventState - DaysSinceStart) + RecurringEventOrder.GetEventOrder(ID),
            WasDelayedBefore = DaysSinceStart > 0,
            Tutorial = isTutorialDue ? MainTutorialStep : TutorialStepId.None,
            PopupKey = (ID, EventState, RecurringEventEntity.StartUnix),
        };
    }

    private int DaysSinceStart => (int)TimeSpan.FromMilliseconds(Math.Max(0, -MsUntilStart)).TotalDays;

    /// <summary>Opens the popup of the present state, or its form for the lessons.</summary>
    public virtual void OpenPopup(bool isTutorial = false, bool isAutomatic = false) =>
        PopupManager.Open<RecurringEventPopupBase>(
            popup => popup.Initialize(this, isTutorial),
            GetPopupViewName(isTutorial),
            isAutomatic: isAutomatic
        );

    /// <summary>The rules behind a form of the popup, which only shows it.</summary>
    public void OnPopupShown(EventState popupState)
    {
        if (popupState == EventState.StartTime)
            StartEventOrTutorial();
        else if (popupState == EventState.Finished)
            OnEndPopupShown();
        else if (popupState is EventState.Teaser or EventState.EligibleOnlyTeaser)
            MarkTeaserAsShown();
    }

    /// <summary>Whoever sells things for events may make an offer now.</summary>
    public void OpenOfferIfDue(SpecialOfferOccasion occasion)
    {
        if (!RecurringEventEntity.IsFinishedCompletely)
            GetMasterFeatureHandler().GetHandler<IRecurringEventOfferHandler>()?.OpenOfferIfDue(this, occasion);
    }

    /// <summary>Whether a button may lead to an offer.</summary>
    public bool HasOffer => GetMasterFeatureHandler().GetHandler<IRecurringEventOfferHandler>()?.HasOffer(this) == true;

    /// <summary>Called by the popups as they show the start of a turn.</summary>
    public void MarkStartPopupAsShown()
    {
        _wasStartPopupShown = true;
        IsPopupRequestedByPlayer = false;
    }
}
