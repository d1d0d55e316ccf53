/*
 * Adds season points as soon as a task is completed, while their icons still have to fly to the
 * season's icon in the task strip. If the points complete a phase, OnTaskCompleted opens a time
 * window in which tasks keep showing points, even if the season can't gain more. The arrival of
 * the last icon closes the window, or else the time limit does. FindPointsOnCard supplies the
 * values for both the card and the flight, so the two agree.
 */
namespace RibbonRoom;

// Grants season points for completed tasks.
public sealed partial class SeasonPassHandler
    : IPlayerActionHandler,
        IFeatureWithTaskRewardFlight,
        IEventReceiver<CustomerTaskEvents.SeasonPassPointsArrived>
{
    // The time after which flying points count as landed. Without this limit, lost points would keep the season's icon visible after the
    // track is completed.
    private const float MaxPointFlightSeconds = 8;

    private double _phaseCompletingFlightEndsAtGameSeconds;

    /// <summary>True while points that complete a phase or the whole track are flying to the season's icon.</summary>
    public bool WillFlyingPointsCompletePhase => Time.GameSeconds < _phaseCompletingFlightEndsAtGameSeconds;

    /// <summary>True if tasks on the main board show and grant season points.</summary>
    public bool ShouldTasksShowPoints => WillFlyingPointsCompletePhase || CurrentSeason is { CanGainPoints: true };

    public TaskCountingOrder TaskCountingOrder => TaskCountingOrder.SeasonPass;

    public void OnTaskCompleted(CompletedTask completed)
    {
        if (!completed.CanGrantFeaturePoints || CurrentSeason is not { CanGainPoints: true } season)
            return;
        // Must be read before the points are added, because adding them can change the phase.
        int previousPhase = season.CurrentPhaseNumber;
        season.AddSeasonPoints(completed.Task.GetSeasonPointsWithMultiplier());
        bool isLastPhaseCompleted = season.AreAllRewardsEarned;
        // The end of the track is tested separately, so it counts even if the phase number stays
        // the same.
        bool isPhaseCompleted = isLastPhaseCompleted || season.CurrentPhaseNumber != previousPhase;
        if (!isPhaseCompleted)
            return;
        LogManager.LogDebug(
            $"SeasonPass: new phase: {season.CurrentPhaseNumber} old phase:  {previousPhase}  totalpoint: {season.SavedSeasonProgress.Point}"
        );
        // At 100 game seconds the window lasts until 108. Another completed phase restarts it.
        _phaseCompletingFlightEndsAtGameSeconds = Time.GameSeconds + MaxPointFlightSeconds;
    }

    public void OnEvent(CustomerTaskEvents.SeasonPassPointsArrived e)
    {
        if (!e.IsLastPointsIcon)
            return;
        // Closes the window before the event is raised, so receivers that check it already see the
        // final state.
        _phaseCompletingFlightEndsAtGameSeconds = 0;
        if (CurrentSeason is { AreAllRewardsEarned: true })
            EventBus<HomeScreenEvents.ActiveSeasonChanged>.Raise(new());
    }

    public TaskPointsOnCard? FindPointsOnCard(CustomerTask task, BoardData board)
    {
        bool showsPoints = ShouldTasksShowPoints && task.CanGrantFeaturePoints(board.IsEventBoard());
        // The window can still be open when there is no season any more, so the season is checked
        // again.
        return showsPoints && CurrentSeason is { } season
            ? new(TaskRewardFlightOrder.Season, task.GetSeasonPointsWithMultiplier(), season.PointSprite)
            : null;
    }

    public TaskRewardFlight? GetTaskRewardFlight(CustomerTask task)
    {
        if (FindPointsOnCard(task, CurrentGame.ShownBoardData) is not { } onCard)
            return null;
        return new(
            onCard.Order,
            onCard.Points,
            onCard.Sprite,
            () => FindTaskStripIcon()?.SeasonImage.Node,
            piece =>
            {
                // Pieces in between raise nothing. The last one must, as it closes the window in
                // OnEvent.
                if (piece.IsFirst || piece.IsLast)
                    EventBus<CustomerTaskEvents.SeasonPassPointsArrived>.Raise(new(piece.IsFirst, piece.IsLast));
            },
            CurrentGame.GameConfig.TaskSeasonPointAnimationParameters
        );
    }

    internal static SeasonPassTaskStripIcon? FindTaskStripIcon() =>
        CurrentGame.TaskStrip?.Icons.FindFeatureIcon(FeatureIDs.SeasonPass) as SeasonPassTaskStripIcon;
}
