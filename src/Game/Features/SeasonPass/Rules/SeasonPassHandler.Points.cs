namespace RibbonRoom;

// Finished tasks throw their points at the icon on the strip.
public sealed partial class SeasonPassHandler : ITaskRewardFlightHandler, IEventReceiver<TaskEvent.SeasonPassPointAnimationComplete>
{
    // Longer than any flight: points that got lost must not keep a full track on show.
    private const float LongestFlightSeconds = 8;

    private double _phaseUpdateEnds;

    /// <summary>The points of a task that opened a phase, or filled the bank, are still on their way.</summary>
    public bool IsPhaseUpdating => Time.Now < _phaseUpdateEnds;

    /// <summary>Whether tasks of the main board show and pay season points.</summary>
    public bool CollectsPoints => IsPhaseUpdating || CurrentGame.Season is { TakesPoints: true };

    /// <returns>Whether they reach a new phase, or leave nothing more to earn.</returns>
    public bool AddTaskPoints(BoardTaskItem task)
    {
        if (CurrentGame.Season is not { TakesPoints: true } season)
            return false;
        int phase = season.Phase;
        season.AddPoints(task.GetSeasonPoint());
        if (!season.IsFull && season.Phase == phase)
            return false;
        LogManager.LogDebug($"SeasonPass: new phase: {season.Phase} old phase:  {phase}  totalpoint: {season.Record.Point}");
        _phaseUpdateEnds = Time.Now + LongestFlightSeconds;
        return true;
    }

    public void OnEvent(TaskEvent.SeasonPassPointAnimationComplete e)
    {
        if (!e.IsLast)
            return;
        _phaseUpdateEnds = 0;
        if (CurrentGame.Season is { IsFull: true })
            EventBus<MetaEvent.ActiveSeasonStatusChange>.Raise(new());
    }

    public TaskRewardFlight? PlanTaskReward(BoardTaskItem task)
    {
        if (
            SceneController.Instance is not { } scene
            || !scene.GetSeasonPassBadgeStatus(scene.BoardController.BoardData, task)
            || CurrentGame.Season is not { Coin: var coin }
        )
            return null;
        return new(
            TaskRewardPlace.Season,
            task.GetSeasonPoint(),
            coin,
            () => FindStripIcon()?.SeasonImage.Node,
            piece =>
            {
                if (piece.IsFirst || piece.IsLast)
                    EventBus<TaskEvent.SeasonPassPointAnimationComplete>.Raise(new(piece.IsFirst, piece.IsLast));
            },
            MasterController.Instance.GameConfig.TaskSeasonPointAnimationParameters
        );
    }

    internal static SeasonPassScrollableIconPresenter? FindStripIcon() =>
        CurrentGame.ShownBoard?.BoardScrollableAreaController?.GetFeatureIcon(FeatureIDs.SeasonPass) as SeasonPassScrollableIconPresenter;
}
