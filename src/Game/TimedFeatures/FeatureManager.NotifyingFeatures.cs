namespace RibbonRoom;

public partial class FeatureManager
{
    /// <summary>Notifies features of a tap on a spawner of the main board that has given an item.</summary>
    public void NotifyOfSpawnerTap(SpawnerTap tap)
    {
        var setID = ItemChainManager.GetSetIdInFirstChainVersion(tap.SpawnerInfo.SetID);
        NotifyFeatures<ISpawnerTapHandler>(nameof(ISpawnerTapHandler.OnSpawnerTapped), feature =>
        {
            if (feature.AreTapsOnSpawnerCounted(setID))
                feature.OnSpawnerTapped(tap);
        });
    }

    /// <summary>Notifies features of a completed task on any board. Called while the task is saved as completed.</summary>
    public void NotifyOfCompletedTask(CompletedTask completed)
    {
        foreach (var feature in GetHandlers<IPlayerActionHandler>().OrderBy(feature => feature.TaskCountingOrder))
            RunAndLogFailure(feature.GetType().Name, nameof(IPlayerActionHandler.OnTaskCompleted), () =>
                feature.OnTaskCompleted(completed)
            );
    }

    public void NotifyOfLevelUp() => ForEachHandlerNewestFirst(nameof(FeatureHandlerBase.OnLevelUp), handler => handler.OnLevelUp());

    public void NotifyOfInitializedBoard()
    {
        foreach (var handler in _activeHandlers.Values.Where(handler => handler.IsWaitingForBoardInitialization).ToList())
        {
            handler.IsWaitingForBoardInitialization = false;
            RunAndLogFailure(handler.GetType().Name, nameof(FeatureHandlerBase.OnBoardInitialized), handler.OnBoardInitialized);
        }
    }

    /// <summary>Called after midnight. If several days have passed, it may be called once for all of them.</summary>
    public void OnNewDay(int daysMissed)
    {
        DailyCalendar.OnNewDay(daysMissed);
        CurrentGame.GeneratedTasks?.OnNewDay();
        ForEachHandlerNewestFirst(nameof(FeatureHandlerBase.OnNewDay), handler => handler.OnNewDay(daysMissed));
    }
}
