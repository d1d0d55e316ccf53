using VevazAzovaz.RewardFx;

namespace VevazAzovaz.RecurringEvents;

/// <summary>A drive whose prizes are the player's already.</summary>
public sealed record RushDrive(RushPlace From, RushPlace To, Payment Prizes)
{
    public bool IsMoving => From != To;
}

// Only the opening map moves the van, and pays what it passes.
public partial class OrlansRushHandler
{
    /// <summary>The steps change with the turn.</summary>
    public OrlansRushRoad Road => new(Rewards, Content);

    private OrlansRushExtraEntity Seen => boardEntity.FeatureEntity!.OrlansRushExtraEntity ??= new();

    public bool HasUnseenMiles => !IsAllRewardsClaimed() && Progress != Seen.LastSeenProgress;

    /// <summary>An event that ended with miles to drive opens its map for them first.</summary>
    public override EventState GetEventStateForPopupInitialize() =>
        EventState == EventState.Finished && !RecurringEventEntity.IsFinishedCompletely && HasUnseenMiles ? EventState.Active : EventState;

    /// <summary>For cheats: what lies after that place is paid once more.</summary>
    public void SetSeenMiles(int miles) => Seen.LastSeenProgress = miles;

    /// <summary>Where the van stands.</summary>
    public RushDrive Stay()
    {
        var here = new RushPlace(Step, Progress);
        return new(here, here, new([]));
    }

    /// <summary>Drives all miles that were not driven yet, and pays the prizes on the way.</summary>
    public RushDrive Drive()
    {
        if (!HasUnseenMiles)
            return Stay();
        var from = new RushPlace(Step, Seen.LastSeenProgress);
        var (step, miles) = CalculateClaimableStepProgress();
        var to = new RushPlace(step, miles);
        var passed = Road.Between(from, to).ToList();

        // The record moves on before anything is paid: a crash must not pay twice.
        var isLast = step > Rewards.Count;
        RecurringEventEntity.Step = step;
        RecurringEventEntity.Progress = Seen.LastSeenProgress = isLast ? miles + Rewards[^1].NeededPoint : miles;
        SetCurrentRewardData();
        var paid = passed.SelectMany(prize => RewardDataConverter.Convert(prize.Parts).Pay(TriggerOf(prize)).Rewards).ToList();
        if (isLast)
            FinishEvent(FeatureEndType.MaxReached);
        EventBus<RecurringEvent.RewardClaimed>.Raise(new(ID));
        SaveBoard();
        return new(from, to, new(RewardsShowAreaRaiser.PackEpisodeRewards(paid)));
    }

    /// <summary>How many small prizes of the step are passed, the miles since the last, and those that the next one still lacks.</summary>
    public override (int, int, int) GetSupStepInfoForFirebase()
    {
        var small = CurrentRewardData?.SupRewards ?? [];
        var behind = ModelData.GetSupReward(Step, Progress);
        var (passed, miles) = (behind.Count, Progress - behind.Sum(prize => prize.NeededPoint));
        return small.Count == 0 ? default
            : passed == small.Count ? (passed, small[^1].NeededPoint, 0)
            : (passed, miles, small[passed].NeededPoint - miles);
    }

    public override void OnTimeoutFinish() => ShowGenericPopup(false, false);

    public override void OnMaxReachedFinish() => ShowGenericPopup(false, false);

    private string TriggerOf(RushPrize prize) =>
        prize.Small == null ? $"{Content.CodeName}_{prize.Step.Id}" : $"{Content.CodeName}_{prize.Step.Id}_{prize.Number}";
}
