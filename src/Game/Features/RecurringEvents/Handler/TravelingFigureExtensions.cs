namespace RibbonRoom;

/// <summary>The position of an event's traveling figure: the step, starting at 1, and the points within this step.</summary>
public readonly record struct TravelingFigurePosition(int Step, int PointsInStep) : IComparable<TravelingFigurePosition>
{
    public int CompareTo(TravelingFigurePosition other) => (Step, PointsInStep).CompareTo((other.Step, other.PointsInStep));
}

/// <summary>A journey of the event's figure that the popup has yet to show. The rewards on the way are already granted.</summary>
public sealed record TravelingFigureJourney(TravelingFigurePosition From, TravelingFigurePosition To, GrantedRewards GrantedRewards)
{
    public bool HasChangedPosition => From != To;
}

/// <summary>
/// An event with a figure that travels when the popup opens. The distance depends on the points earned since the popup was last open. The
/// rewards on the way are granted at the same time.
/// </summary>
public interface IEventWithTravelingFigure
{
    /// <summary>The points that the player had in the current step when the popup was last open.</summary>
    int LastSeenPoints { get; set; }
}

public static class TravelingFigureExtensions
{
    public static bool HasUnseenProgress<T>(this T handler)
        where T : RecurringEventHandlerBase, IEventWithTravelingFigure =>
        !handler.Progress.AreAllStepsCompleted && handler.Progress.PointsInCurrentStep != handler.LastSeenPoints;

    /// <summary>Opens the popup, which grants the rewards. If the figure can reach the end, the rest is granted on the home screen.</summary>
    public static void OpenPopupOrFinishEvent<T>(this T handler)
        where T : RecurringEventHandlerBase, IEventWithTravelingFigure
    {
        if (handler.Progress.AreAllRemainingStepsClaimable)
            handler.FinishEventAndGrantLastRewardAtHome();
        else
            handler.OpenEventPopup(isAutomatic: true);
    }

    /// <summary>Returns a journey without movement or rewards.</summary>
    public static TravelingFigureJourney CreateEmptyJourney(this RecurringEventHandlerBase handler)
    {
        var here = new TravelingFigurePosition(handler.Progress.CurrentStepNumber, handler.Progress.PointsInCurrentStep);
        return new(here, here, new([]));
    }

    /// <summary>
    /// Moves the figure by all points that the player has not seen yet, and grants the rewards on the way in the same save.
    /// </summary>
    public static TravelingFigureJourney CreateJourneyAndGrantRewards<T>(
        this T handler,
        Func<TravelingFigurePosition, TravelingFigurePosition, IEnumerable<GrantedRewards>> grantRewardsBetween
    )
        where T : RecurringEventHandlerBase, IEventWithTravelingFigure =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (!handler.HasUnseenProgress())
                return handler.CreateEmptyJourney();
            var from = new TravelingFigurePosition(handler.Progress.CurrentStepNumber, handler.LastSeenPoints);
            var (step, points) = handler.Progress.GetProgressAfterClaims();

            // The new position is saved before the rewards are granted, so that a crash can't grant them twice.
            handler.Progress.JumpToStep(step, points);
            var hasReachedEnd = handler.Progress.AreAllStepsCompleted;
            if (hasReachedEnd)
                handler.Progress.FillLastStep();
            handler.LastSeenPoints = handler.Progress.PointsInCurrentStep;
            var to = new TravelingFigurePosition(step, points);
            var rewards = grantRewardsBetween(from, to).SelectMany(grantedRewards => grantedRewards.Rewards).ToList();
            if (hasReachedEnd)
                handler.FinishEvent(EventEndReason.MaxReached);
            EventRaiser.RequestPlayerDataSave();
            return new(from, to, new(rewards));
        });
}
