/*
 * Calculates the coins and XP of tasks and updates active tasks when the rules for their rewards
 * change. XP is adjusted once per version of the XP settings during initialization, and season
 * points are recalculated from UpdateTasks once a season is active. Both updates change the saved
 * tasks directly and call SaveAndUpdateTaskCards only if a value really changed.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Set when a task is generated while no season is active, and cleared by the recalculation.
    /// </summary>
    private bool _isSeasonPointUpdatePending;

    private static bool IsSeasonActive => CurrentGame.Season != null;

    /// <summary>
    /// Values the task item by item with the generator's prices. The result is 0 without a task or
    /// a config.
    /// </summary>
    public int CalculateTaskCoins(CustomerTask? task) =>
        task == null ? 0 : _config?.CalculateTaskCoins(task.SplitIntoSingleItemGoals(), _taskGenerator?.Prices) ?? 0;

    public int CalculateTaskXp(CustomerTask? task)
    {
        if (task == null || _config == null)
            return 0;
        // The XP per coin depends on the task type. Missing settings or a rate of 0 mean that the
        // task grants no XP.
        float multiplier = _config.XpRewardSettings?.GetXpPerCoin(task.BoardTaskType) ?? 0;
        return multiplier > 0 ? _config.CalculateTaskXp(task.SplitIntoSingleItemGoals(), multiplier, _taskGenerator?.Prices) : 0;
    }

    private void UpdateTaskXpIfSettingsChanged(SavedTasksEntity entity)
    {
        if (_config is not { Enabled: true, XpRewardSettings: { } settings } || !UsesXpRewardSettings())
            return;
        // Changed settings reach existing tasks only if their version number is higher than the
        // last one applied.
        if (entity.LastAppliedXpSettingsVersion >= settings.Version)
            return;
        LogManager.Log(
            $"[XpSettings] Version changed: {entity.LastAppliedXpSettingsVersion} -> {settings.Version}. "
                + "Recalculating XP on active tasks."
        );
        entity.LastAppliedXpSettingsVersion = settings.Version;
        bool changed = false;
        foreach (var task in entity.ActiveTasks.Where(task => task.BoardTaskType != BoardTaskType.Default))
            changed |= SetWhetherTaskGrantsXp(task, shouldGrantXp: settings.GetXpPerCoin(task.BoardTaskType) > 0);
        if (changed)
            SaveAndUpdateTaskCards();
    }

    /// <summary>
    /// Only switches XP on or off. If the rate rises from 0.5 to 0.8, a task with 40 XP keeps its
    /// 40. If the rate drops to 0, CalculateTaskXp returns 0 and the task loses its XP.
    /// </summary>
    private bool SetWhetherTaskGrantsXp(CustomerTask task, bool shouldGrantXp)
    {
        bool grantsXp = task.XP > 0;
        if (grantsXp == shouldGrantXp)
            return false;
        int xp = CalculateTaskXp(task);
        LogManager.Log(
            $"[XpSettings] Task #{task.TaskNo}: " + (shouldGrantXp ? $"XP enabled, set to {xp}" : $"XP disabled, was {task.XP}, now {xp}")
        );
        task.XP = xp;
        return true;
    }

    /// <summary>
    /// Derives the points from the coin reward already stored in the task, so tasks with less than
    /// 1 coin are skipped.
    /// </summary>
    private void RecalculateSeasonPointsOfTasks(SavedTasksEntity entity)
    {
        _isSeasonPointUpdatePending = false;
        bool changed = false;
        foreach (var task in entity.ActiveTasks.Where(task => task.CoinReward >= 1))
        {
            int points = TaskSeasonPoints.CalculateForCoins(task.CoinReward);
            if (points == task.SeasonPoint)
                continue;
            LogManager.Log($"[SeasonPointRecalc] Task #{task.TaskNo}: SeasonPoint {task.SeasonPoint} -> {points} (Coin={task.CoinReward})");
            task.SeasonPoint = points;
            changed = true;
        }
        if (changed)
            SaveAndUpdateTaskCards();
        LogManager.Log(
            "[SeasonPointRecalc] " + (changed ? "Season points recalculated and views refreshed" : "No season point changes needed")
        );
    }

    /// <summary>
    /// Saves first and then raises the event, which tells listeners that rewards have changed
    /// without naming the tasks.
    /// </summary>
    private void SaveAndUpdateTaskCards()
    {
        EventRaiser.RequestPlayerDataSave();
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }
}
