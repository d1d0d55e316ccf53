namespace RibbonRoom;

// Handles the play and close buttons in each state of the event.
public abstract partial class RecurringEventPopupBase
{
    /// <summary>True if the popup has shown rewards that must fly to their counters when it closes.</summary>
    private bool _hasQueuedRewards;

    public void OnPlayClicked()
    {
        using var inputBlock = BlockInputForRewards();
        switch (ShownEventState)
        {
            case RecurringEventState.EligibleOnlyTeaser or RecurringEventState.Teaser or RecurringEventState.Finished:
                CloseAccordingToEventState();
                break;
            case RecurringEventState.StartTime:
                CloseStartPopupAndOpenEvent(wasPlayClicked: true);
                break;
            case RecurringEventState.Active when WillAnotherEventPopupOpen():
                EndTutorial();
                CloseAccordingToEventState();
                break;
            default:
                OnPlayClickedDuringEvent();
                break;
        }
        FlyQueuedRewards();
    }

    public override void OnCloseClicked()
    {
        using var inputBlock = BlockInputForRewards();
        CloseAccordingToEventState();
        FlyQueuedRewards();
    }

    private void CloseAccordingToEventState()
    {
        switch (ShownEventState)
        {
            case RecurringEventState.StartTime:
                CloseStartPopupAndOpenEvent(wasPlayClicked: false);
                break;
            case RecurringEventState.Finished:
                Close();
                break;
            default:
                ClosePopupOfTeaserOrActiveEvent();
                break;
        }
    }

    /// <summary>Shows rewards above this popup. They fly to their counters when this popup closes.</summary>
    protected Task ShowRewardsAndQueueTheirFlight(GrantedRewards rewards, RewardPresentationOptions options)
    {
        _hasQueuedRewards |= rewards.Rewards.Count > 0;
        return rewards.ShowAndQueueForFlight(options, DestroyToken);
    }

    /// <summary>Claims the current step if possible. Otherwise opens the board.</summary>
    protected virtual void OnPlayClickedDuringEvent()
    {
        EndTutorial();
        var isAtHome = !CurrentGame.IsBoardShown;
        var canClaim = Handler.Progress.IsCurrentStepClaimable;
        Close();
        if (canClaim && isAtHome)
            Handler.ClaimRewards();
        else if (canClaim)
            Handler.TaskStripIcon?.ClaimRewardWhenIconVisible().FireAndForget();
        else if (isAtHome)
            BoardSceneController.Instance?.ScreenNavigator.OpenGameplayScreen();
        // Called after the screen has changed, so that the offer opens on the new screen.
        OpenSpecialOfferIfDue(EventOfferOpenReason.MainPopupClose);
    }

    /// <summary>Closes the start popup and opens the event, unless the tutorial must come first.</summary>
    /// <param name="wasPlayClicked">True if the play button was pressed.</param>
    private void CloseStartPopupAndOpenEvent(bool wasPlayClicked)
    {
        var canOpenEvent = Handler.IsTutorialCompleted;
        Close();
        if (canOpenEvent)
            Handler.OpenEventPopup(isAutomatic: wasPlayClicked);
    }

    protected virtual void ClosePopupOfTeaserOrActiveEvent()
    {
        Tutorials.SkipFeatureTutorial(Handler);
        if (ShownEventState == RecurringEventState.Active)
            OpenSpecialOfferIfDue(EventOfferOpenReason.MainPopupClose);
        Close();
    }

    /// <summary>Prevents automatic popups from opening below the rewards that are about to fly.</summary>
    private InputBlock? BlockInputForRewards() => _hasQueuedRewards ? InputBlocker.BlockAutomaticActions() : null;

    private void FlyQueuedRewards()
    {
        if (!_hasQueuedRewards)
            return;
        _hasQueuedRewards = false;
        FlyingRewardsLayer.RunIfLayerExists(() => GrantedRewards.FlyQueuedRewards());
    }

    private void EndTutorial()
    {
        if (Handler.IsTutorialRunning)
            OnPlayClickedDuringTutorial();
        Tutorials.SkipFeatureTutorial(Handler);
    }

    /// <summary>Ends the tutorial when the player presses the play button.</summary>
    protected virtual void OnPlayClickedDuringTutorial() => Tutorials.NotifyOfStepActionDone(TutorialStepId.FeaturePlayButton);

    public void OnEvent(RecurringEvent.EventFinished e)
    {
        if (e.EventHandler != Handler || !ShouldCloseWhenEventEnds(e.EndReason))
            return;
        Close();
        // The end popup follows immediately, unless other popups are open.
        if (!PopupManager.IsAnyPopupActive() && Handler.EventRun.IsEndPopupDue)
            CurrentGame.Features!.EndEvent(Handler);
    }

    /// <summary>True if the popup closes when the event ends, because the end popup replaces it.</summary>
    protected virtual bool ShouldCloseWhenEventEnds(EventEndReason endReason) =>
        ShownEventState != RecurringEventState.Finished && !IsEventAnimationPlaying && endReason != EventEndReason.MaxReached;
}
