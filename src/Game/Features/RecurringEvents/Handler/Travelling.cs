namespace RibbonRoom;

/// <summary>A place on an event's way: the step, from 1, and the points into it.</summary>
public readonly record struct TravelPlace(int Step, int Points) : IComparable<TravelPlace>
{
    public int CompareTo(TravelPlace other) => (Step, Points).CompareTo((other.Step, other.Points));
}

/// <summary>A journey that is still to be shown. What lay on its way is the player's already.</summary>
public sealed record Travel(TravelPlace From, TravelPlace To, GrantedRewards Prizes)
{
    public bool IsMoving => From != To;
}

/// <summary>An event whose points move somebody on only as its popup opens, and pay what she passes.</summary>
public interface ITravelHandler
{
    /// <summary>The points into the step when the player last looked.</summary>
    int LastSeenProgress { get; set; }
}

public static class Travelling
{
    public static bool HasUnseenProgress<T>(this T handler)
        where T : RecurringEventHandlerBase, ITravelHandler =>
        !handler.IsAllRewardsClaimed() && handler.Progress != handler.LastSeenProgress;

    /// <summary>Nobody moves.</summary>
    public static Travel Stay(this RecurringEventHandlerBase handler)
    {
        var here = new TravelPlace(handler.Step, handler.Progress);
        return new(here, here, new([]));
    }

    /// <summary>Goes on by all points that were not seen yet, in one save.</summary>
    /// <param name="pay">Pays what lies between two places.</param>
    public static Travel MoveOn<T>(this T handler, Func<TravelPlace, TravelPlace, IEnumerable<GrantedRewards>> pay)
        where T : RecurringEventHandlerBase, ITravelHandler
    {
        if (!handler.HasUnseenProgress())
            return handler.Stay();
        var from = new TravelPlace(handler.Step, handler.LastSeenProgress);
        var (step, points) = handler.CalculateClaimableStepProgress();
        var isLast = step > handler.Rewards.Count;

        // The record moves on before anything is paid: a crash must not pay twice.
        handler.RecurringEventEntity.Step = step;
        handler.RecurringEventEntity.Progress = handler.LastSeenProgress = isLast ? points + handler.Rewards[^1].NeededPoint : points;
        var to = new TravelPlace(step, points);
        var paid = pay(from, to).SelectMany(payment => payment.Prizes).ToList();
        if (isLast)
            handler.FinishEvent(FeatureEndType.MaxReached);
        EventBusRaiser.SaveBoard();
        return new(from, to, new(paid));
    }
}
