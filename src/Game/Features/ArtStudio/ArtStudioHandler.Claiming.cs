namespace RibbonRoom;

// A claim grants its rewards at once, and saves which claimed steps the popup has not shown yet.
public partial class ArtStudioHandler
{
    public int UnshownStepCount => ShownState.FinishableStepCount;

    public int LastShownStep => ShownState.LastStep;

    public int LastShownProgress => ShownState.LastProgress;

    private ArtStudioExtraEntity ShownState => boardEntity.FeatureEntity!.ArtStudioExtraEntity ??= new();

    /// <summary>Returns the rewards of all steps whose renovation the popup still has to show.</summary>
    public GrantedRewards GetUnshownRewards() => new(GetStepRewards(Step - UnshownStepCount, Step).GetValidEntries());

    /// <summary>Marks everything up to the current progress as shown.</summary>
    public void MarkAllStepsShown()
    {
        SetShownState(unshownStepCount: 0, Step, Progress);
        SaveBoard();
    }

    /// <summary>For cheats: marks the last steps as not shown, so that the popup shows them again.</summary>
    public void MarkStepsUnshown(int stepCount) => SetShownState(unshownStepCount: stepCount, Step - stepCount, progress: 0);

    private void SetShownState(int unshownStepCount, int step, int progress)
    {
        ShownState.FinishableStepCount = unshownStepCount;
        ShownState.LastStep = step;
        ShownState.LastProgress = progress;
    }

    /// <summary>When the player opens the popup without claiming anything, it shows the current progress without an animation.</summary>
    public override void OpenPopup(bool isTutorial = false, bool isAutomatic = false)
    {
        if (!isAutomatic)
            MarkAllStepsShown();
        base.OpenPopup(isTutorial, isAutomatic);
    }

    public override bool CanClaimFromHomeIcon => IsCurrentRewardClaimable();

    protected override bool WillNextClaimEndEvent => CanClaimAllRemainingSteps();

    /// <summary>Returns no rewards, because the end popup itself shows the last renovations and their rewards.</summary>
    protected override GrantedRewards GrantRemainingRewards()
    {
        GrantRewardsOfClaimableSteps(int.MaxValue);
        return new([]);
    }

    /// <summary>Opens the popup, which shows the rewards after the renovation.</summary>
    protected override void ShowClaimedStepRewards(RecurringRewardData step, GrantedRewards payment)
    {
        if (PopupManager.IsAnyPopupActive())
            PopupManager.OpenWhenIdle<RecurringEventPopupBase>(() => base.OpenPopup());
        else
            base.OpenPopup();
    }

    /// <summary>
    /// Claims all steps that the coins cover. The steps are counted before the rewards are granted, because coins among the rewards add
    /// progress again.
    /// </summary>
    protected override GrantedRewards GrantRewardsOfClaimableSteps(int maxSteps)
    {
        var firstStep = Step;
        var (nextStep, remainingProgress) = GetProgressAfterClaimingAll();
        if (nextStep == firstStep)
            return new([]);
        SetShownState(unshownStepCount: nextStep - firstStep, firstStep, Progress);
        RecurringEventEntity.Step = nextStep;
        RecurringEventEntity.Progress = remainingProgress;
        var claimedSteps = GetStepRewards(firstStep, nextStep);
        return GrantedRewards.Combine([.. claimedSteps.Select(step => step.GrantReward($"{Content.CodeName}_{step.Id}"))]);
    }

    /// <summary>Returns the rewards from the initial step up to the target step. The target step's own reward is not included.</summary>
    private List<RecurringRewardData> GetStepRewards(int initialStep, int targetStep) =>
        Rewards.GetRange(initialStep - 1, targetStep - initialStep);
}
