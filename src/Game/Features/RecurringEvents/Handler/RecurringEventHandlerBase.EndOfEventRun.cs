namespace RibbonRoom;

// The end of an event run. First the remaining rewards are granted and shown on the home screen, then the end popup closes the run.
public abstract partial class RecurringEventHandlerBase : IEventRunHandler
{
    /// <summary>True if time ran out during the event's tutorial.</summary>
    private bool _hasEndedDuringTutorial;

    public EventRun EventRun =>
        IsAvailable
            ? new(
                EventState == RecurringEventState.Finished ? 0 : CurrentRun.Schedule.EndMs,
                HasPlayerJoinedEvent,
                CurrentRun.SavedEvent.IsFinishedCompletely
            )
            : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    /// <summary>True if the event's popup must show a final result and grant its rewards before the end popup opens.</summary>
    protected virtual bool HasResultToShowBeforeEndPopup => false;

    private bool HasPlayerJoinedEvent => _hasEndedDuringTutorial || HasPlayerTakenPart;

    /// <summary>
    /// Returns the state that the popup shows. After the event has ended, this is still <see cref="RecurringEventState.Active"/> until the
    /// player has seen the final result.
    /// </summary>
    public RecurringEventState GetEventStateForPopup()
    {
        var isEndPopupPending = EventState == RecurringEventState.Finished && !CurrentRun.SavedEvent.IsFinishedCompletely;
        return isEndPopupPending && HasResultToShowBeforeEndPopup ? RecurringEventState.Active : EventState;
    }

    /// <summary>
    /// Ends the event run. Only players who took part or were in the tutorial get an end popup. If the player ends the event by claiming its
    /// last reward, the claim is completed first.
    /// </summary>
    public void FinishEvent(EventEndReason endReason) => SaveChanges.RunWhenComplete(() => EndEventRun(endReason));

    private void EndEventRun(EventEndReason endReason)
    {
        // This method is called for the last claim and again for the end popup, so the second call must do nothing.
        if (EventState == RecurringEventState.Finished)
            return;
        _hasEndedDuringTutorial = IsTutorialRunning;
        ApplyEndOfEvent(endReason);
        if (_hasEndedDuringTutorial)
            Tutorials.CancelFeatureTutorial();
        // If a popup of the event is open, it receives this message and decides whether to close.
        EventBus<RecurringEvent.EventFinished>.Raise(new(endReason, this));
        // For players who have joined the event, the end popup closes the event run.
        if (!HasPlayerJoinedEvent)
            CloseEventRun();
    }

    private void ApplyEndOfEvent(EventEndReason endReason)
    {
        CurrentRun.Finish();
        OnEventFinished(endReason);
        (this as IEventWithTaskPoints)?.RemovePointsFromTasks(playerSave.BoardTask.ActiveTasks);
    }

    /// <summary>Ends the event. The last rewards are granted on the home screen, together with the end popup.</summary>
    public void FinishEventAndGrantLastRewardAtHome()
    {
        FinishEvent(EventEndReason.MaxReached);
        if (CurrentGame.IsBoardShown)
            BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        else
            GetFeatureManager().EndEvent(this);
    }

    // A reward that can't be granted is left out, so that the event can still end.
    public GrantedRewards ClaimRemainingRewards()
    {
        if (EventState != RecurringEventState.Finished)
            FinishEvent(EventEndReason.TimeOut);
        GrantedRewards remainingRewards = new([]);
        SaveChanges.ChangeDespiteErrors(playerSave, runStep =>
        {
            runStep(ExchangeRemainingItemsForPoints);
            if (!HasResultToShowBeforeEndPopup)
                remainingRewards = Progress.GrantRemainingRewards(GrantRemainingRewards, runStep);
        });
        return remainingRewards;
    }

    /// <summary>
    /// Shows the final result or the list of granted rewards, if any. Otherwise shows the end popup, which closes the event run.
    /// </summary>
    public virtual void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (remainingRewards.Rewards.Count > 0)
            RecurringEventGrantedRewardsPopup.Open(
                this,
                remainingRewards,
                Localizer.GetText("key_finished_claimable_rewards_explain"),
                nameForAnalytics: "feature_claimable_rewards"
            );
        else
            OpenEventPopup(isAutomatic: true);
    }

    /// <summary>Exchanges the event's remaining currency for rewards, and closes the event run.</summary>
    public void OnEndPopupShown()
    {
        CurrencyConversionResult? conversion = null;
        SaveChanges.ChangeDespiteErrors(playerSave, runStep =>
        {
            runStep(() => conversion = ConvertRemainingEventCurrencyToRewards());
            runStep(CloseEventRun);
        });
        if (conversion != null)
            RecurringEventCurrencyConversionPopup.OpenWhenIdle(this, conversion);
    }

    /// <summary>Closes the event run for good, after its end popup or if the player gets no end popup.</summary>
    private void CloseEventRun()
    {
        _hasEndedDuringTutorial = false;
        CurrentRun.SavedEvent.IsFinishedCompletely = true;
        OnEventRunClosed();
        SavePlayerData();
        DeactivateEvent();
        GetFeatureManager().RequestEventScheduleUpdate();
    }

    protected virtual void OnEventFinished(EventEndReason endReason) { }

    /// <summary>When the event ends, exchanges the remaining items for points.</summary>
    protected virtual void ExchangeRemainingItemsForPoints() { }

    protected virtual GrantedRewards GrantRemainingRewards() => Progress.ClaimSteps(Content.CodeName);

    /// <summary>
    /// Exchanges the event's remaining currency and returns the rewards, which the caller must show, or null if nothing is left.
    /// </summary>
    public virtual CurrencyConversionResult? ConvertRemainingEventCurrencyToRewards() => null;

    protected virtual void OnEventRunClosed() { }
}
