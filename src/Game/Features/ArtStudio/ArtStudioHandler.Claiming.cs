namespace RibbonRoom;

// A claim pays at once and leaves a note of what the popup has still to show.
public partial class ArtStudioHandler
{
    public int UnshownStepCount => ShownState.FinishableStepCount;

    public int LastShownStep => ShownState.LastStep;

    public int LastShownProgress => ShownState.LastProgress;

    private ArtStudioExtraEntity ShownState => boardEntity.FeatureEntity!.ArtStudioExtraEntity ??= new();

    /// <summary>The prizes of all steps whose renovation is still to be shown.</summary>
    public GrantedRewards GetUnshownRewards() => new(GetStepRewards(Step - UnshownStepCount, Step).GetValidEntries());

    /// <summary>The popup has shown everything up to the present state.</summary>
    public void MarkAllStepsShown()
    {
        SetShownState(unshownStepCount: 0, Step, Progress);
        SaveBoard();
    }

    /// <summary>For cheats: shows the last steps as if they had just been claimed.</summary>
    public void MarkStepsUnshown(int steps) => SetShownState(unshownStepCount: steps, Step - steps, progress: 0);

    private void SetShownState(int unshownStepCount, int step, int progress)
    {
        ShownState.FinishableStepCount = unshownStepCount;
        ShownState.LastStep = step;
        ShownState.LastProgress = progress;
    }

    /// <summary>Who taps an icon and claims nothing wants to see how things stand.</summary>
    public override void OpenPopup(bool isTutorial = false, bool isAutomatic = false)
    {
        if (!isAutomatic)
            MarkAllStepsShown();
        base.OpenPopup(isTutorial, isAutomatic);
    }

    public override bool CanClaimFromHomeIcon => IsCurrentRewardClaimable();

    protected override bool WillNextClaimEndEvent => CanClaimAllRemainingSteps();

    /// <summary>The farewell itself shows the last renovations, and their prizes.</summary>
    protected override GrantedRewards GrantRemainingRewards()
    {
        GrantClaimableSteps(int.MaxValue);
        return new([]);
    }

    /// <summary>The popup shows the prizes itself, after the renovation that earned them.</summary>
    protected override void ShowClaimedStepRewards(RecurringRewardData step, GrantedRewards payment)
    {
        if (PopupManager.IsAnyPopupActive())
            PopupManager.OpenWhenIdle<RecurringEventPopupBase>(() => base.OpenPopup());
        else
            base.OpenPopup();
    }

    /// <summary>All that the coins cover. They are counted first: coins among the prizes are points again.</summary>
    protected override GrantedRewards GrantClaimableSteps(int maxSteps)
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

    /// <summary>The steps from one up to another, which is still ahead.</summary>
    private List<RecurringRewardData> GetStepRewards(int initialStep, int targetStep) =>
        Rewards.GetRange(initialStep - 1, targetStep - initialStep);
}
