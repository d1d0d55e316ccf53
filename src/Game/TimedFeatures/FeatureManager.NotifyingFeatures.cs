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

    /// <summary>
    /// Notifies features of a completed task on any board. Called while the task is saved as completed. If a feature fails, it changes
    /// nothing in the save.
    /// </summary>
    public void NotifyOfCompletedTask(CompletedTask completed) =>
        NotifyOfCompletedTask(completed, [.. GetHandlers<IPlayerActionHandler>().OrderBy(feature => feature.TaskCountingOrder)]);

    /// <summary>
    /// Notifies all features in one step, because a step for each of them would copy the save too often. If one fails, the step is undone
    /// and repeated without it.
    /// </summary>
    private void NotifyOfCompletedTask(CompletedTask completed, List<IPlayerActionHandler> features)
    {
        IPlayerActionHandler? notifiedFeature = null;
        try
        {
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                foreach (var feature in features)
                {
                    notifiedFeature = feature;
                    feature.OnTaskCompleted(completed);
                }
            });
        }
        catch (Exception failure) when (notifiedFeature != null)
        {
            LogFailureOnce(notifiedFeature.GetType().Name, nameof(IPlayerActionHandler.OnTaskCompleted), failure);
            features.Remove(notifiedFeature);
            NotifyOfCompletedTask(completed, features);
        }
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
