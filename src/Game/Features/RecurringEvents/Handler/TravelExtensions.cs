namespace RibbonRoom;

/// <summary>A place on an event's way: the step, from 1, and the points into it.</summary>
public readonly record struct TravelPosition(int Step, int PointsIntoStep) : IComparable<TravelPosition>
{
    public int CompareTo(TravelPosition other) => (Step, PointsIntoStep).CompareTo((other.Step, other.PointsIntoStep));
}

/// <summary>A journey that is still to be shown. What lay on its way is the player's already.</summary>
public sealed record Journey(TravelPosition From, TravelPosition To, GrantedRewards GrantedRewards)
{
    public bool ChangesPosition => From != To;
}

/// <summary>An event whose points move somebody on only as its popup opens, and pay what she passes.</summary>
public interface ITravelHandler
{
    /// <summary>The points into the step when the player last looked.</summary>
    int LastSeenProgress { get; set; }
}

public static class TravelExtensions
{
    public static bool HasUnseenProgress<T>(this T handler)
        where T : RecurringEventHandlerBase, ITravelHandler =>
        !handler.AreAllRewardsClaimed() && handler.Progress != handler.LastSeenProgress;

    /// <summary>Nobody moves.</summary>
    public static Journey CreateEmptyJourney(this RecurringEventHandlerBase handler)
    {
        var here = new TravelPosition(handler.Step, handler.Progress);
        return new(here, here, new([]));
    }

    /// <summary>Goes on by all points that were not seen yet, in one save.</summary>
    /// <param name="grantRewardsBetween">Pays what lies between two places.</param>
    public static Journey TravelToCurrentProgress<T>(
        this T handler,
        Func<TravelPosition, TravelPosition, IEnumerable<GrantedRewards>> grantRewardsBetween
    )
        where T : RecurringEventHandlerBase, ITravelHandler
    {
        if (!handler.HasUnseenProgress())
            return handler.CreateEmptyJourney();
        var from = new TravelPosition(handler.Step, handler.LastSeenProgress);
        var (step, points) = handler.GetProgressAfterClaimingAll();
        var hasReachedEnd = step > handler.Rewards.Count;
        var newProgress = hasReachedEnd ? points + handler.Rewards[^1].NeededPoint : points;

        // The record moves on before anything is paid: a crash must not pay twice.
        handler.RecurringEventEntity.Step = step;
        handler.RecurringEventEntity.Progress = newProgress;
        handler.LastSeenProgress = newProgress;
        var to = new TravelPosition(step, points);
        var rewards = grantRewardsBetween(from, to).SelectMany(grantedRewards => grantedRewards.Rewards).ToList();
        if (hasReachedEnd)
            handler.FinishEvent(FeatureEndType.MaxReached);
        EventBusRaiser.SaveBoard();
        return new(from, to, new(rewards));
    }
}
