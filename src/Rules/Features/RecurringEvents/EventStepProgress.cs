namespace RibbonRoom;

/// <summary>
/// The steps of an event run, and how far the player has come. When a step has enough points, the player claims its rewards, and surplus
/// points count for the next step. If no step needs points, the event itself decides when a step is completed.
/// </summary>
/// <param name="savedEvent">The saved event run.</param>
/// <param name="config">The event's configuration.</param>
/// <param name="canClaimSteps">False if the event itself completes the steps, whatever points the configuration gives them.</param>
public sealed class EventStepProgress(RecurringEventEntity savedEvent, RecurringEventMainConfig config, bool canClaimSteps = true)
{
    /// <summary>The steps of the event. They stay the same during an event run.</summary>
    public List<RecurringEventStepData> Steps => savedEvent.SavedActiveRewards is { Count: > 0 } saved ? saved : config.Rewards;

    /// <summary>The number of the first step that is not completed, starting at 1.</summary>
    public int CurrentStepNumber => savedEvent.Step;

    public int PointsInCurrentStep => savedEvent.Progress;

    /// <summary>The step that the player is working on, or the last one if all are completed. Null if the event has no steps.</summary>
    public RecurringEventStepData? CurrentStep => GetStepOrLast(CurrentStepNumber);

    public bool IsAtLastStep => CurrentStepNumber == Steps.Count;

    public bool AreAllStepsCompleted => Steps.Count > 0 && CurrentStepNumber > Steps.Count;

    public bool IsCurrentStepClaimable => ClaimableStepCount > 0;

    /// <summary>True if the player can claim all steps up to the last one.</summary>
    public bool AreAllRemainingStepsClaimable => GetProgressAfterClaims().Step > Steps.Count;

    public int ClaimableStepCount => GetProgressAfterClaims().Step - CurrentStepNumber;

    private bool AreStepsClaimedWithPoints => canClaimSteps && Steps.Exists(step => step.NeededPoint > 0);

    /// <summary>Returns the step with this number, or the last one if the number is too high. Null if the event has no steps.</summary>
    public RecurringEventStepData? GetStepOrLast(int stepNumber) =>
        Steps is { Count: > 0 } steps ? steps[Math.Min(stepNumber, steps.Count) - 1] : null;

    /// <summary>Returns the step and points that the player would have after claiming all steps with enough points.</summary>
    public (int Step, int Points) GetProgressAfterClaims()
    {
        var (step, points) = (CurrentStepNumber, PointsInCurrentStep);
        if (!AreStepsClaimedWithPoints)
            return (step, points);
        while (step <= Steps.Count && points >= Steps[step - 1].NeededPoint)
        {
            points -= Steps[step - 1].NeededPoint;
            step++;
        }
        return (step, points);
    }

    public void AddPoints(int points) => savedEvent.Progress += points;

    public void SetPoints(int points) => savedEvent.Progress = points;

    /// <summary>Continues with the next step. The points stay the same.</summary>
    public void CompleteCurrentStep()
    {
        LogManager.Log($"IncrementStep called {savedEvent.ID}");
        savedEvent.Step++;
    }

    public void JumpToStep(int stepNumber, int points) => (savedEvent.Step, savedEvent.Progress) = (stepNumber, points);

    /// <summary>Gives the last step its points back after it was claimed, so that its progress bar stays full.</summary>
    public void FillLastStep() => AddPoints(Steps[^1].NeededPoint);

    /// <summary>
    /// Claims as many steps as the points allow, up to the given number, and grants their rewards. Each step is marked as claimed before its
    /// rewards are granted.
    /// </summary>
    /// <param name="eventName">The event's name in reports.</param>
    /// <param name="maxStepCount">The highest number of steps to claim.</param>
    public GrantedRewards ClaimSteps(string eventName, int maxStepCount = int.MaxValue)
    {
        List<GrantedRewards> rewardsByStep = [];
        while (rewardsByStep.Count < maxStepCount && IsCurrentStepClaimable)
        {
            var step = CurrentStep!;
            var rewardReason = GetRewardReasonForAnalytics(eventName);
            savedEvent.Progress -= step.NeededPoint;
            CompleteCurrentStep();
            rewardsByStep.Add(step.GrantReward(rewardReason));
        }
        return GrantedRewards.CombineGrantedRewards(rewardsByStep);
    }

    /// <summary>Grants the rewards that are left at the end of the event. A step whose reward can't be granted is left out.</summary>
    /// <param name="claimSteps">Claims all remaining steps.</param>
    /// <param name="runStep">Runs a part of the change, and may log its exception instead of throwing it.</param>
    public GrantedRewards GrantRemainingRewards(Func<GrantedRewards> claimSteps, Action<Action> runStep)
    {
        GrantedRewards? grantedRewards = null;
        int previousStepNumber;
        do
        {
            previousStepNumber = CurrentStepNumber;
            runStep(() => grantedRewards = claimSteps());
            // An event step whose reward could not be granted already counts as claimed. The ones after it follow now.
        } while (grantedRewards == null && CurrentStepNumber != previousStepNumber);
        return grantedRewards ?? new([]);
    }

    /// <summary>Returns the reason for the rewards of the current step.</summary>
    public string GetRewardReasonForAnalytics(string eventName) => $"{eventName}_{CurrentStepNumber}";
}
