namespace RibbonRoom;

// Grants the remaining rewards after the end of an event run, and shows them on the home screen before the end popup.
public abstract partial class RecurringEventHandlerBase : IEventRunHandler
{
    /// <summary>True if time ran out during the event's tutorial.</summary>
    private bool _hasEndedDuringTutorial;

    public EventRun EventRun =>
        IsInitialized
            ? new(
                EventState == RecurringEventState.Finished ? 0 : ScheduledRun.EndMs,
                HasPlayerJoinedEvent,
                SavedEvent.IsFinishedCompletely
            )
            : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown;

    /// <summary>The name that reports use for the popup that lists the granted rewards.</summary>
    public virtual string RewardsPopupNameForAnalytics => "feature_claimable_rewards";

    public virtual string GrantedRewardsPopupText => Localizer.GetText("key_finished_claimable_rewards_explain");

    /// <summary>True if the event's popup must show a final result and grant its rewards before the end popup opens.</summary>
    protected virtual bool HasResultToShowBeforeEndPopup => false;

    private bool HasPlayerJoinedEvent => _hasEndedDuringTutorial || HasPlayerTakenPart(SavedEvent);

    /// <summary>
    /// Grants what the player has earned but not claimed. A reward that can't be granted is left out, so that the event can still end.
    /// </summary>
    public GrantedRewards ClaimRemainingRewards()
    {
        if (EventState != RecurringEventState.Finished)
            FinishEvent(EventEndReason.TimeOut);
        GrantedRewards remainingRewards = new([]);
        SaveChanges.ChangeDespiteErrors(playerSave, runStep =>
        {
            runStep(ExchangeRemainingItemsForPoints);
            if (!HasResultToShowBeforeEndPopup)
                GrantRemainingRewardsInSteps(runStep);
        });
        return remainingRewards;

        void GrantRemainingRewardsInSteps(Action<Action> runStep)
        {
            bool areAllGranted = false;
            int previousStepNumber;
            do
            {
                previousStepNumber = Progress.CurrentStepNumber;
                runStep(() =>
                {
                    remainingRewards = GrantRemainingRewards();
                    areAllGranted = true;
                });
                // An event step whose reward could not be granted already counts as claimed. The ones after it follow now.
            } while (!areAllGranted && Progress.CurrentStepNumber != previousStepNumber);
        }
    }

    /// <summary>
    /// Shows the final result or the list of granted rewards, if any. Otherwise shows the end popup, which closes the event run.
    /// </summary>
    public virtual void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (remainingRewards.Rewards.Count > 0)
            PopupManager.Open<RecurringEventGrantedRewardsPopup>(popup => popup.Initialize(this, remainingRewards));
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
            PopupManager.OpenWhenIdle<RecurringEventCurrencyConversionPopup>(
                popup => popup.Initialize(this, conversion),
                RecurringEventContentReader.SharedConfig.CurrencyConversionPopup
            );
    }

    /// <summary>When the event ends, exchanges the remaining items for points.</summary>
    protected virtual void ExchangeRemainingItemsForPoints() { }

    protected virtual GrantedRewards GrantRemainingRewards() => Progress.ClaimSteps(Content.CodeName);

    /// <summary>
    /// Exchanges the event's remaining currency and returns the rewards, which the caller must show, or null if nothing is left.
    /// </summary>
    public virtual CurrencyConversionResult? ConvertRemainingEventCurrencyToRewards() => null;
}
