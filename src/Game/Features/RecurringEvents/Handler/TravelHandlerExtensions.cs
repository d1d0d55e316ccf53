namespace RibbonRoom;

/// <summary>A position on the way of an event: the step, from 1, and the points within it.</summary>
public readonly record struct TravelPosition(int Step, int PointsIntoStep) : IComparable<TravelPosition>
{
    public int CompareTo(TravelPosition other) => (Step, PointsIntoStep).CompareTo((other.Step, other.PointsIntoStep));
}

/// <summary>A journey that has yet to be shown. Its rewards are already granted.</summary>
public sealed record Journey(TravelPosition From, TravelPosition To, GrantedRewards GrantedRewards)
{
    public bool ChangesPosition => From != To;
}

/// <summary>
/// An event with a figure that travels when the popup opens. The figure moves by all points that were earned since the popup was last open.
/// The rewards on the way are granted at the same time.
/// </summary>
public interface ITravelHandler
{
    /// <summary>The points within the step when the player last opened the popup.</summary>
    int LastSeenProgress { get; set; }
}

public static class TravelHandlerExtensions
{
    public static bool HasUnseenProgress<T>(this T handler)
        where T : RecurringEventHandlerBase, ITravelHandler =>
        !handler.AreAllRewardsClaimed() && handler.Progress != handler.LastSeenProgress;

    /// <summary>Returns a journey without movement or rewards.</summary>
    public static Journey CreateEmptyJourney(this RecurringEventHandlerBase handler)
    {
        var here = new TravelPosition(handler.Step, handler.Progress);
        return new(here, here, new([]));
    }

    /// <summary>Travels by all points that the player has not seen yet, and grants the rewards on the way, in one save.</summary>
    /// <param name="grantRewardsBetween">Grants the rewards between two positions.</param>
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
        var newProgress = points;
        if (hasReachedEnd)
        {
            var pointsOfFullLastStep = handler.Rewards[^1].NeededPoint;
            newProgress += pointsOfFullLastStep;
        }

        // The new position is saved before the rewards are granted, so that a crash can't grant them twice.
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
