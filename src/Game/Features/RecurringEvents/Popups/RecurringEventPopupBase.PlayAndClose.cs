namespace RibbonRoom;

// Where each form leads.
public abstract partial class RecurringEventPopupBase
{
    /// <summary>Prizes were shown and wait for the popup to close.</summary>
    private bool _hasQueuedRewards;

    public void OnPlayClicked()
    {
        using var show = BlockInputForRewards();
        switch (State)
        {
            case EventState.EligibleOnlyTeaser or EventState.Teaser or EventState.Finished:
                OnCloseClicked();
                break;
            case EventState.StartTime:
                CloseStartPopup(isByPlayButton: true);
                break;
            case EventState.Active when WillAnotherEventPopupOpen():
                EndTutorial();
                OnCloseClicked();
                break;
            default:
                OnPlayClickedWhileActive();
                break;
        }
        FlyQueuedRewards();
    }

    public override void OnCloseClicked()
    {
        using var show = BlockInputForRewards();
        switch (State)
        {
            case EventState.StartTime:
                CloseStartPopup(isByPlayButton: false);
                break;
            case EventState.Finished:
                Close();
                break;
            default:
                CloseActivePopup();
                break;
        }
        FlyQueuedRewards();
    }

    /// <summary>Celebrates prizes over the open popup. They fly to their counters as it closes.</summary>
    protected Task ShowAndQueueRewards(GrantedRewards rewards, RewardsShowOptions options)
    {
        _hasQueuedRewards |= rewards.Rewards.Count > 0;
        return rewards.ShowAndQueueForFlight(options, DestroyToken);
    }

    /// <summary>A step that can be claimed is paid where the player stands. Otherwise the way leads to the board, where the event is played.</summary>
    protected virtual void OnPlayClickedWhileActive()
    {
        EndTutorial();
        var isAtHome = !CurrentGame.IsBoardShown;
        var claims = Handler.IsCurrentRewardClaimable();
        Close();
        if (claims && isAtHome)
            Handler.ClaimReward();
        else if (claims)
            Handler.TaskStripIcon?.ClaimWhenVisible().FireAndForget();
        else if (isAtHome)
            SceneController.Instance?.ScreenNavigator.OpenGameplayScreen();
        // On the screen to which this leads.
        Handler.OpenOfferIfDue(SpecialOfferOccasion.MainPopupClose);
    }

    /// <summary>The invitation leads into the event, or else to the lesson that shows the way.</summary>
    /// <param name="isByPlayButton">What follows then counts in reports as opened by itself, and after the X as asked for.</param>
    private void CloseStartPopup(bool isByPlayButton)
    {
        var leadsIn = Handler.IsTutorialCompleted;
        Close();
        if (leadsIn)
            Handler.OpenPopup(isAutomatic: isByPlayButton);
    }

    protected virtual void CloseActivePopup()
    {
        Lessons.SkipFeatureTutorial(Handler);
        if (State == EventState.Active)
            Handler.OpenOfferIfDue(SpecialOfferOccasion.MainPopupClose);
        Close();
    }

    /// <summary>They have yet to take off when the popup has gone, and what comes by itself is not to open below them.</summary>
    private InputBlock? BlockInputForRewards() => _hasQueuedRewards ? ScreenInput.BlockAutomaticActions() : null;

    private void FlyQueuedRewards()
    {
        if (!_hasQueuedRewards)
            return;
        _hasQueuedRewards = false;
        RewardLayer.RunIfLayerExists(() => GrantedRewards.FlyQueuedRewards());
    }

    /// <summary>Whoever leaves has heard enough, however much was still to be said.</summary>
    private void EndTutorial()
    {
        if (Handler.IsTutorialRunning)
            Handler.OnTutorialPlayClicked();
        Lessons.SkipFeatureTutorial(Handler);
    }
}
