namespace RibbonRoom;

// Who reaches the goal among the first three opens a chest, and the next sprint waits to be announced.
public abstract partial class RaceHandler
{
    /// <summary>The player has reached a chest and not opened it yet.</summary>
    public bool CanOpenChest => Race != null && IsCurrentRewardClaimable();

    public IReward? GetRewardByRank(int rank) =>
        rank switch
        {
            1 => CurrentRewardData,
            2 or 3 => CurrentRewardData?.SupRewards?.ElementAtOrDefault(rank - 2),
            _ => null,
        };

    /// <summary>Pays the chest of the player's rank and moves on to the next sprint, all in one save. The last one ends the race.</summary>
    public GrantedRewards ClaimChestAndStartNextSprint()
    {
        var rank = Race!.PlayerRank;
        var sprint = Step;
        var chest = GetRewardByRank(rank);
        // Asleep from here on: the coins in the chest win nothing.
        Race.EndSprint();
        // Its report tells how the sprint stood.
        EventBus<ReportEvents.RaceSprintCompleted>.Raise(new(ID, rank, sprint));
        IncrementStep(1);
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

    /// <summary>The tenth of the way that the player is in, how far into it, and what is missing to the goal.</summary>
    public override (int, int, int) GetSmallRewardProgress()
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
