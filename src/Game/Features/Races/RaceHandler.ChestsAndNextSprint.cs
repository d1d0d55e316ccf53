namespace RibbonRoom;

// Grants the chests. The sprint ends when the player opens a chest.
public abstract partial class RaceHandler
{
    /// <summary>True if the player has reached a chest and not opened it yet.</summary>
    public bool CanOpenChest => Race != null && IsCurrentRewardClaimable();

    public IReward? GetChestRewardForRank(int rank) =>
        rank switch
        {
            1 => CurrentStepData,
            2 or 3 => CurrentStepData?.SupRewards?.ElementAtOrDefault(rank - 2),
            _ => null,
        };

    /// <summary>Grants the chest for the player's rank and starts the next sprint, in one save. The last chest ends the event.</summary>
    public GrantedRewards ClaimChestAndStartNextSprint() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var rank = Race!.PlayerRank;
            var sprint = CurrentStepNumber;
            var chest = GetChestRewardForRank(rank);
            // Deactivates the race, so that coins from the chest don't count for it.
            Race.EndCurrentSprint();
            // Raised before the next sprint starts, because the report contains the completed sprint.
            EventBus<AnalyticsEvents.RaceSprintCompleted>.Raise(new(ID, rank, sprint));
            StartNextSprint();
            var grantedRewards = chest.GrantReward($"{Content.CodeName}_{sprint}_{rank}");
            if (AreAllRewardsClaimed() && IsActive)
                FinishEvent(EventEndReason.MaxReached);
            SavePlayerData();
            return grantedRewards;
        });

    private void StartNextSprint()
    {
        IncreaseStepNumber(1);
        SavedEvent.Progress = 0;
        Race!.StartSprint();
        SavedRaceEvent.FirstMainPopupOfSprint = true;
        SavedRaceEvent.ShowLastMainPopup = false;
    }

    public override (int Step, int Progress) GetStepProgressForAnalytics() => (CurrentStepNumber, PointsInCurrentStep);

    /// <summary>
    /// Divides the sprint into ten parts. Returns the number of the player's current part, the points within it, and the points missing to
    /// the goal of the sprint.
    /// </summary>
    public override (int RewardNumber, int PointsIntoReward, int MissingPoints) GetSmallRewardProgressForAnalytics()
    {
        var goal = CurrentStepData?.NeededPoint ?? 0;
        var missingPoints = goal - PointsInCurrentStep;
        var tenth = goal / RacerPositionsInPopup.PlatformCountBeforeChests;
        if (tenth == 0)
            return (0, PointsInCurrentStep, missingPoints);
        var progressInTenth = PointsInCurrentStep == goal ? PointsInCurrentStep : PointsInCurrentStep % tenth;
        return (PointsInCurrentStep / tenth, progressInTenth, missingPoints);
    }
}
