namespace RibbonRoom;

// The first three racers at the goal win a chest. The player's chest ends the sprint.
public abstract partial class RaceHandler
{
    /// <summary>True if the player has reached a chest and not opened it yet.</summary>
    public bool CanOpenChest => Race != null && IsCurrentRewardClaimable();

    public IReward? GetRewardByRank(int rank) =>
        rank switch
        {
            1 => CurrentRewardData,
            2 or 3 => CurrentRewardData?.SupRewards?.ElementAtOrDefault(rank - 2),
            _ => null,
        };

    /// <summary>Grants the chest for the player's rank and starts the next sprint, in one save. The last chest ends the event.</summary>
    public GrantedRewards ClaimChestAndStartNextSprint()
    {
        var rank = Race!.PlayerRank;
        var sprint = Step;
        var chest = GetRewardByRank(rank);
        // Deactivates the race, so that coins from the chest don't count for it.
        Race.EndSprint();
        // Raised before the next sprint starts, because the report contains the state of the completed sprint.
        EventBus<ReportEvents.RaceSprintCompleted>.Raise(new(ID, rank, sprint));
        AdvanceSteps(1);
        RecurringEventEntity.Progress = 0;
        Race.StartSprint();
        ExtraEntity.FirstMainPopupOfSprint = true;
        ExtraEntity.ShowLastMainPopup = false;
        var grantedRewards = chest.GrantReward($"{Content.CodeName}_{sprint}_{rank}");
        if (AreAllRewardsClaimed() && IsActive)
            FinishEvent(FeatureEndType.MaxReached);
        SaveBoard();
        return grantedRewards;
    }

    public override (int Step, int Progress) GetStepProgress() => (Step, Progress);

    /// <summary>Returns the tenth of the sprint that the player is in, the points within it, and the points missing to the goal.</summary>
    public override (int RewardNumber, int PointsIntoReward, int MissingPoints) GetSmallRewardProgress()
    {
        var goal = CurrentRewardData?.NeededPoint ?? 0;
        var missingPoints = goal - Progress;
        var tenth = goal / RaceSnapshot.PlatformCountBeforeChests;
        if (tenth == 0)
            return (0, Progress, missingPoints);
        var progressInTenth = Progress == goal ? Progress : Progress % tenth;
        return (Progress / tenth, progressInTenth, missingPoints);
    }
}
