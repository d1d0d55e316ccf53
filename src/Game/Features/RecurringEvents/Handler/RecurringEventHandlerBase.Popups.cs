namespace VevazAzovaz.RecurringEvents;

// Which of the event's popups is due, and which view it has.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>The start popup of this turn has been seen since the game was started.</summary>
    private bool _wasStartShown;

    /// <summary>The state by which popups are chosen.</summary>
    public EventState GetEventStateForPopupInitialize() =>
        EventState == EventState.Finished && !RecurringEventEntity.IsFinishedCompletely && HasLastShow ? EventState.Active : EventState;

    public virtual string GetPopupPrefab(EventState state) => Content.PopupPrefabs.GetValueOrDefault(state, Content.MainPopup);

    /// <summary>In the lessons the popup looks as if the event ran already.</summary>
    public string GetPopupPrefab(bool isTutorial) => GetPopupPrefab(isTutorial ? EventState.Active : GetEventStateForPopupInitialize());

    public PopupType GetRecurringEventPopupType(bool isTutorial) =>
        isTutorial
            ? PopupType.RecurringEventStart
            : GetEventStateForPopupInitialize() switch
            {
                EventState.EligibleOnlyTeaser => PopupType.RecurringEventEligibleOnlyTeaser,
                EventState.Teaser => PopupType.RecurringEventTeaser,
                EventState.StartTime => PopupType.RecurringEventStart,
                EventState.Finished => PopupType.RecurringEventFinished,
                _ => PopupType.RecurringEventMain,
            };

    public virtual string GetRecurringEventInfoPopupController() => Content.InfoPopup;

    public virtual string GetCurrencyConversionPopup() => RecurringEventContent.Shared.CurrencyConversionPopup;

    /// <summary>Opens the popup of the present state at once.</summary>
    public virtual void ShowGenericPopup(bool isTutorial, bool userClicked) =>
        PopupManager.ShowRecurringEventMainPopup(this, isTutorial, userClicked);

    /// <param name="isAsked">The player's own deed leads there.</param>
    public virtual void EnqueueGenericPopup(bool isTutorial, bool userClicked, bool isAsked = false) =>
        PopupManager.EnqueueRecurringEventMainPopup(this, isTutorial, userClicked, isAsked);

    /// <summary>Opens it over whatever is open, at the next occasion.</summary>
    public virtual void EnqueueTriggerGenericPopup(bool isTutorial, bool userClicked) =>
        PopupManager.EnqueueRecurringEventMainPopupAsTriggered(this, isTutorial, !userClicked);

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
    public void SetStartShown() => _wasStartShown = true;

    /// <summary>Queues the popup that the state calls for.</summary>
    /// <param name="isAsked">The player's own deed leads there, so it is never held back.</param>
    protected virtual void ArrangePopups(bool isAsked = false)
    {
        switch (EventState)
        {
            case EventState.StartTime when !_wasStartShown:
                EnqueueGenericPopup(false, false, isAsked);
                EventBus<RecurringEvent.TeaserTimeFinish>.Raise(new());
                break;
            case EventState.Teaser or EventState.EligibleOnlyTeaser when !RecurringEventEntity.IsTeaserShown:
                EnqueueGenericPopup(false, false, isAsked);
                break;
        }
    }
}
