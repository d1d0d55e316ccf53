namespace RibbonRoom;

// Finished tasks throw their points at the icon on the strip.
public sealed partial class SeasonPassHandler : ITaskRewardFlightHandler, IEventReceiver<TaskEvents.SeasonPassPointsArrived>
{
    // Longer than any flight: points that got lost must not keep a full track on show.
    private const float MaxFlightSeconds = 8;

    private double _newPhaseFlightEndTime;

    /// <summary>The points of a task that opened a phase, or filled the bank, are still on their way.</summary>
    public bool AreNewPhasePointsFlying => Time.GameSeconds < _newPhaseFlightEndTime;

    /// <summary>Whether tasks of the main board show and pay season points.</summary>
    public bool ShouldTasksShowPoints => AreNewPhasePointsFlying || CurrentGame.Season is { CanGainPoints: true };

    /// <returns>Whether they reach a new phase, or leave nothing more to earn.</returns>
    public bool AddTaskPoints(BoardTaskItem task)
    {
        if (CurrentGame.Season is not { CanGainPoints: true } season)
            return false;
        int phase = season.CurrentPhase;
        season.AddPoints(task.GetMultipliedSeasonPoints());
        if (!season.IsEverythingEarned && season.CurrentPhase == phase)
            return false;
        LogManager.LogDebug($"SeasonPass: new phase: {season.CurrentPhase} old phase:  {phase}  totalpoint: {season.SavedProgress.Point}");
        _newPhaseFlightEndTime = Time.GameSeconds + MaxFlightSeconds;
        return true;
    }

    public void OnEvent(TaskEvents.SeasonPassPointsArrived e)
    {
        if (!e.IsLast)
            return;
        _newPhaseFlightEndTime = 0;
        if (CurrentGame.Season is { IsEverythingEarned: true })
            EventBus<MetaEvents.ActiveSeasonChanged>.Raise(new());
    }

    public TaskRewardFlight? GetTaskRewardFlight(BoardTaskItem task)
    {
        if (SceneController.Instance is not { } scene || CurrentGame.Season is not { } season)
            return null;
        if (!scene.ShouldShowSeasonPassBadge(scene.BoardController.BoardData, task))
            return null;
        return new(
            TaskRewardFlightOrder.Season,
            task.GetMultipliedSeasonPoints(),
            season.PointSprite,
            () => FindTaskStripIcon()?.SeasonImage.Node,
            piece =>
            {
                if (piece.IsFirst || piece.IsLast)
                    EventBus<TaskEvents.SeasonPassPointsArrived>.Raise(new(piece.IsFirst, piece.IsLast));
            },
            MasterController.Instance.GameConfig.TaskSeasonPointAnimationParameters
        );
    }

    internal static SeasonPassTaskStripIcon? FindTaskStripIcon() =>
        CurrentGame.ShownBoard?.TaskStripController?.FindFeatureIcon(FeatureIDs.SeasonPass) as SeasonPassTaskStripIcon;
}
