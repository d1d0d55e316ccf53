namespace RibbonRoom;

// One claim grants the rewards of all completed steps. The popup may show them later, so the save contains the steps that it has not shown
// yet.
public partial class ArtStudioHandler
{
    public int UnshownStepCount => ShownProgress.FinishableStepCount;

    public int LastShownStep => ShownProgress.LastStep;

    public int LastShownProgress => ShownProgress.LastProgress;

    private ArtStudioShownProgressEntity ShownProgress => playerSave.FeatureEntity!.ArtStudioExtraEntity ??= new();

    public GrantedRewards GetUnshownRewards() =>
        new(GetStepsInRange(Progress.CurrentStepNumber - UnshownStepCount, Progress.CurrentStepNumber).GetValidRewards());

    /// <summary>Saves that the popup has shown all steps up to the current progress.</summary>
    public void MarkAllStepsShown()
    {
        SetLastShownProgress(Progress.CurrentStepNumber, Progress.PointsInCurrentStep, unshownStepCount: 0);
        SavePlayerData();
    }

    public void MarkStepsUnshown(int stepCount) =>
        SetLastShownProgress(Progress.CurrentStepNumber - stepCount, pointsInStep: 0, unshownStepCount: stepCount);

    private void SetLastShownProgress(int step, int pointsInStep, int unshownStepCount)
    {
        ShownProgress.LastStep = step;
        ShownProgress.LastProgress = pointsInStep;
        ShownProgress.FinishableStepCount = unshownStepCount;
    }

    /// <summary>If the player opens the popup, it shows the current progress without an animation.</summary>
    public override void OpenEventPopup(bool isTutorial = false, bool isAutomatic = false)
    {
        if (!isAutomatic)
            MarkAllStepsShown();
        base.OpenEventPopup(isTutorial, isAutomatic);
    }

    public override bool CanClaimFromHomeIcon => Progress.IsCurrentStepClaimable;

    /// <summary>Claims all steps with enough points, and opens the popup, which shows the rewards after the renovation.</summary>
    public override void ClaimRewards()
    {
        if (Progress.AreAllRemainingStepsClaimable)
        {
            FinishEventAndGrantLastRewardAtHome();
            return;
        }
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            GrantRewardsOfAllClaimableSteps();
            SavePlayerData();
        });
        if (PopupManager.IsAnyPopupActive())
            PopupManager.OpenWhenIdle<RecurringEventPopupBase>(() => base.OpenEventPopup());
        else
            base.OpenEventPopup();
    }

    /// <summary>Grants the remaining rewards, but returns an empty list, because the end popup itself shows them.</summary>
    protected override GrantedRewards GrantRemainingRewards()
    {
        GrantRewardsOfAllClaimableSteps();
        return new([]);
    }

    /// <summary>
    /// Claims all steps for which the player has earned enough coins. The steps are counted before the rewards are granted, because coins
    /// among the rewards add progress again.
    /// </summary>
    private void GrantRewardsOfAllClaimableSteps()
    {
        var firstStep = Progress.CurrentStepNumber;
        var (nextStep, remainingProgress) = Progress.GetProgressAfterClaims();
        if (nextStep == firstStep)
            return;
        SetLastShownProgress(firstStep, Progress.PointsInCurrentStep, unshownStepCount: nextStep - firstStep);
        Progress.JumpToStep(nextStep, remainingProgress);
        foreach (var step in GetStepsInRange(firstStep, nextStep))
            step.GrantReward($"{Content.CodeName}_{step.Id}");
    }

    /// <summary>Returns the steps from <paramref name="firstStep"/> up to, but not including, <paramref name="endStep"/>.</summary>
    private List<RecurringEventStepData> GetStepsInRange(int firstStep, int endStep) =>
        Progress.Steps.GetRange(firstStep - 1, endStep - firstStep);
}
