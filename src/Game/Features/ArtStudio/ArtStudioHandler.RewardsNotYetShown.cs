namespace RibbonRoom;

// A claim grants the rewards of all completed steps at once. The popup may show them later, so the save contains the steps that it has not
// shown yet.
public partial class ArtStudioHandler
{
    public int UnshownStepCount => ShownProgress.FinishableStepCount;

    public int LastShownStep => ShownProgress.LastStep;

    public int LastShownProgress => ShownProgress.LastProgress;

    private ArtStudioShownProgressEntity ShownProgress => playerSave.FeatureEntity!.ArtStudioExtraEntity ??= new();

    public GrantedRewards GetUnshownRewards() =>
        new(GetStepsInRange(CurrentStepNumber - UnshownStepCount, CurrentStepNumber).GetValidRewards());

    /// <summary>Saves that the popup has shown all steps up to the current progress.</summary>
    public void MarkAllStepsShown()
    {
        SetLastShownProgress(CurrentStepNumber, PointsInCurrentStep, unshownStepCount: 0);
        SavePlayerData();
    }

    public void MarkStepsUnshown(int stepCount) =>
        SetLastShownProgress(CurrentStepNumber - stepCount, pointsInStep: 0, unshownStepCount: stepCount);

    private void SetLastShownProgress(int step, int pointsInStep, int unshownStepCount)
    {
        ShownProgress.LastStep = step;
        ShownProgress.LastProgress = pointsInStep;
        ShownProgress.FinishableStepCount = unshownStepCount;
    }

    /// <summary>If nothing was claimed, the popup shows the current progress without an animation.</summary>
    public override void OpenEventPopup(bool isTutorial = false, bool isAutomatic = false)
    {
        if (!isAutomatic)
            MarkAllStepsShown();
        base.OpenEventPopup(isTutorial, isAutomatic);
    }

    public override bool CanClaimFromHomeIcon => IsCurrentRewardClaimable();

    protected override bool WillNextClaimEndEvent => CanClaimAllRemainingRewards();

    /// <summary>Returns no rewards, because the end popup itself shows them.</summary>
    protected override GrantedRewards GrantRemainingRewards()
    {
        GrantRewardsOfAllClaimableSteps();
        return new([]);
    }

    /// <summary>Opens the popup, which shows the rewards after the renovation.</summary>
    protected override void ShowClaimedStepRewards(RecurringEventStepData step, GrantedRewards grantedRewards)
    {
        if (PopupManager.IsAnyPopupActive())
            PopupManager.OpenWhenIdle<RecurringEventPopupBase>(() => base.OpenEventPopup());
        else
            base.OpenEventPopup();
    }

    /// <summary>Claims all steps at once, even if only one is requested.</summary>
    protected override GrantedRewards GrantRewardsOfClaimableSteps(int maxStepCount) => GrantRewardsOfAllClaimableSteps();

    /// <summary>
    /// Claims all steps for which the player has earned enough coins. The steps are counted before the rewards are granted, because coins
    /// among the rewards add progress again.
    /// </summary>
    private GrantedRewards GrantRewardsOfAllClaimableSteps()
    {
        var firstStep = CurrentStepNumber;
        var (nextStep, remainingProgress) = GetProgressAfterClaimingEarnedRewards();
        if (nextStep == firstStep)
            return new([]);
        SetLastShownProgress(firstStep, PointsInCurrentStep, unshownStepCount: nextStep - firstStep);
        SavedEvent.Step = nextStep;
        SavedEvent.Progress = remainingProgress;
        var claimedSteps = GetStepsInRange(firstStep, nextStep);
        return GrantedRewards.CombineGrantedRewards([.. claimedSteps.Select(step => step.GrantReward($"{Content.CodeName}_{step.Id}"))]);
    }

    /// <summary>Returns the rewards from the initial step up to, but without, the target step.</summary>
    private List<RecurringEventStepData> GetStepsInRange(int firstStep, int endStep) => Steps.GetRange(firstStep - 1, endStep - firstStep);
}
