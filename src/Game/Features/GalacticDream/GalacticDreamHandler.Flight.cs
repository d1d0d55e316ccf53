namespace VevazAzovaz.RecurringEvents;

/// <summary>Where the heroine floats: on her way to a station, with so many of its points.</summary>
public readonly record struct DreamPlace(int Station, int Points);

/// <summary>A flight whose presents are the player's already.</summary>
public sealed record DreamFlight(DreamPlace From, DreamPlace To, Payment Presents)
{
    public bool IsMoving => From != To;
}

// Only her opening popup moves the heroine, and pays what she passes.
public sealed partial class GalacticDreamHandler
{
    private bool HasUnseenPoints => !IsAllRewardsClaimed() && Progress != Extra.LastSeenProgress;

    /// <summary>A dream that ended with points to fly opens for them first.</summary>
    public override EventState GetEventStateForPopupInitialize() =>
        EventState == EventState.Finished && !RecurringEventEntity.IsFinishedCompletely && HasUnseenPoints ? EventState.Active : EventState;

    /// <summary>Where she floats now.</summary>
    public DreamFlight Stay()
    {
        var here = new DreamPlace(Step, Progress);
        return new(here, here, new([]));
    }

    /// <summary>Flies on all points that were not seen yet, and pays the stations on the way.</summary>
    public DreamFlight Fly()
    {
        if (!HasUnseenPoints)
            return Stay();
        var from = new DreamPlace(Step, Extra.LastSeenProgress);
        if (IsGoingToMaxOut())
            ConvertLeftovers();
        var (step, points) = CalculateClaimableStepProgress();

        // The record moves on before anything is paid: a crash must not pay twice.
        var passed = Rewards[(Step - 1)..(step - 1)];
        RecurringEventEntity.Step = step;
        RecurringEventEntity.Progress = Extra.LastSeenProgress = points;
        Extra.FirstSessionCycle = false;
        SetCurrentRewardData();
        var paid = passed.SelectMany(station => ReceiveMainReward(station).Rewards).ToList();
        if (IsAllRewardsClaimed())
            FinishEvent(FeatureEndType.MaxReached);
        EventBus<RecurringEvent.RewardClaimed>.Raise(new(ID));
        SaveBoard();
        return new(from, new(step, points), new(RewardsShowAreaRaiser.PackEpisodeRewards(paid)));
    }

    /// <summary>The turn is over: stars that still lie around carry her on, too.</summary>
    public DreamFlight FlyLeftovers()
    {
        ConvertLeftovers();
        return Fly();
    }

    public override void OnTimeoutFinish()
    {
        ConvertLeftovers();
        ShowGenericPopup(false, false);
    }

    public override void OnMaxReachedFinish() => OnTimeoutFinish();

    protected override Payment ReceiveMainReward(RecurringRewardData step) =>
        RewardDataConverter.Convert(step.GetSortedMainRewardListWithoutSupReward()).Pay($"{Content.CodeName}_{step.Id}");

    /// <summary>For cheats: what lies after that point is flown and paid once more.</summary>
    public void SetSeenPoints(int points) => Extra.LastSeenProgress = points;
}
