namespace RibbonRoom;

// Which of the event's popups is due, and which view it has.
public abstract partial class RecurringEventHandlerBase : IPopupHandler
{
    /// <summary>The start popup of this turn has been seen since the game was started.</summary>
    private bool _wasStartShown;

    /// <summary>The player's own deed leads to the next invitation, so it is never held back.</summary>
    protected bool IsAsked { get; set; }

    private bool IsInvitationDue =>
        EventState switch
        {
            EventState.StartTime => !_wasStartShown,
            EventState.Teaser or EventState.EligibleOnlyTeaser => !RecurringEventEntity.IsTeaserShown,
            _ => false,
        };

    /// <summary>The state by which popups are chosen.</summary>
    public EventState GetEventStateForPopupInitialize() =>
        EventState == EventState.Finished && !RecurringEventEntity.IsFinishedCompletely && HasLastShow ? EventState.Active : EventState;

    public string GetPopupPrefab(EventState state) => Content.PopupPrefabs.GetValueOrDefault(state, Content.MainPopup);

    /// <summary>In the lessons the popup looks as if the event ran already.</summary>
    public string GetPopupPrefab(bool isTutorial) => GetPopupPrefab(isTutorial ? EventState.Active : GetEventStateForPopupInitialize());

    /// <summary>The turn is announced, or begins.</summary>
    public virtual PopupRequest? GetPopup() =>
        IsInvitationDue
            ? new(IsAsked ? PopupPriority.Hers : PopupPriority.News, () => ShowGenericPopup(byItself: true))
            {
                // What has waited for days goes first: who comes once a day is to hear of each event in time.
                Order = 20 * ((int)EventState - DaysSinceStart) + RecurringEventHelper.GetRecurringEventOrder(ID),
                IsLate = DaysSinceStart > 0,
                Lesson = EventState == EventState.StartTime && !IsTutorialCompleted ? TutorialIndex : TutorialIndex.None,
                Key = (ID, EventState, RecurringEventEntity.StartUnix),
            }
            : null;

    private int DaysSinceStart => (int)TimeSpan.FromMilliseconds(Math.Max(0, -RemainingTimeToStart)).TotalDays;

    /// <summary>Opens the popup of the present state, or its form for the lessons.</summary>
    public virtual void ShowGenericPopup(bool isTutorial = false, bool byItself = false) =>
        PopupManager.Open<RecurringEventPopupBase>(
            popup => popup.Initialize(this, isTutorial),
            GetPopupPrefab(isTutorial),
            byItself: byItself
        );

    /// <summary>The rules behind a form of the popup, which only shows it.</summary>
    public void Enter(EventState form)
    {
        if (form == EventState.StartTime)
            Begin();
        else if (form == EventState.Finished)
            SayFarewell();
        else if (form is EventState.Teaser or EventState.EligibleOnlyTeaser)
            SetTeaserShown();
    }

    /// <summary>Whoever sells things for events may make an offer now.</summary>
    public void Offer(SpecialOfferTriggerType trigger)
    {
        if (!RecurringEventEntity.IsFinishedCompletely)
            GetMasterFeatureHandler().GetHandler<IRecurringEventOfferHandler>()?.Offer(this, trigger);
    }

    /// <summary>Whether a button may lead to an offer.</summary>
    public bool HasOffer => GetMasterFeatureHandler().GetHandler<IRecurringEventOfferHandler>()?.HasOffer(this) == true;

    /// <summary>Called by the popups as they show the start of a turn.</summary>
    public void SetStartShown() => (_wasStartShown, IsAsked) = (true, false);
}
