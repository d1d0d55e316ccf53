namespace RibbonRoom;

// Grants the chests. The sprint ends when the player opens a chest.
public abstract partial class RaceHandler
{
    /// <summary>True if the player has reached a chest and not opened it yet.</summary>
    public bool CanOpenChest => Race != null && Progress.IsCurrentStepClaimable;

    public IReward? GetChestRewardForRank(int rank) =>
        rank switch
        {
            1 => Progress.CurrentStep,
            2 or 3 => Progress.CurrentStep?.SupRewards?.ElementAtOrDefault(rank - 2),
            _ => null,
        };

    /// <summary>Grants the chest for the player's rank and starts the next sprint, in one save. The last chest ends the event.</summary>
    public GrantedRewards ClaimChestAndStartNextSprint() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var rank = Race!.PlayerRank;
            var sprint = Progress.CurrentStepNumber;
            var chest = GetChestRewardForRank(rank);
            // Deactivates the race, so that coins from the chest don't count for it.
            Race.EndCurrentSprint();
            // Raised before the next sprint starts, because the report contains the completed sprint.
            EventBus<AnalyticsEvents.RaceSprintCompleted>.Raise(new(ID, rank, sprint));
            StartNextSprint();
            var grantedRewards = chest.GrantReward($"{Content.CodeName}_{sprint}_{rank}");
            if (Progress.AreAllStepsCompleted && IsActive)
                FinishEvent(EventEndReason.MaxReached);
            SavePlayerData();
            return grantedRewards;
        });

    private void StartNextSprint()
    {
        Progress.CompleteCurrentStep();
        Progress.SetPoints(0);
        Race!.StartSprint();
        SavedRaceEvent.FirstMainPopupOfSprint = true;
        SavedRaceEvent.ShowLastMainPopup = false;
    }

    public override string GetProgressForAnalytics(int gainedPoints) =>
        EventProgressReport.DescribeProgress(
            Content.CodeName,
            gainedPoints,
            Progress,
            (Progress.CurrentStepNumber, Progress.PointsInCurrentStep),
            GetProgressWithinSprintForAnalytics()
        );

    /// <summary>
    /// Divides the sprint into ten parts. Returns the number of the player's current part, the points within it, and the points missing to
    /// the goal of the sprint.
    /// </summary>
    private (int RewardNumber, int PointsIntoReward, int MissingPoints) GetProgressWithinSprintForAnalytics()
    {
        var goal = Progress.CurrentStep?.NeededPoint ?? 0;
        var missingPoints = goal - Progress.PointsInCurrentStep;
        var tenth = goal / RacerPositionsInPopup.PlatformCountBeforeChests;
        if (tenth == 0)
            return (0, Progress.PointsInCurrentStep, missingPoints);
        var progressInTenth = Progress.PointsInCurrentStep == goal ? Progress.PointsInCurrentStep : Progress.PointsInCurrentStep % tenth;
        return (Progress.PointsInCurrentStep / tenth, progressInTenth, missingPoints);
    }
}
