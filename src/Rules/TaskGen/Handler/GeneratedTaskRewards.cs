/*
 * Derives coins and XP from a task's goals, split into single items, and season points from its
 * coins. The two update methods go through the active tasks and write only values that have to
 * change. If at least one did, they end in SaveAndUpdateTaskCards, which requests one save and
 * raises one event for the whole pass.
 */
namespace RibbonRoom;

/// <summary>Calculates the rewards of tasks, and updates those of open tasks when the config or the season has changed.</summary>
internal sealed class GeneratedTaskRewards(SavedTasksEntity savedTasks, GeneratedTaskConfig config, ItemGemPrices prices)
{
    public int CalculateCoins(CustomerTask task) => config.CalculateTaskCoins(task.SplitIntoSingleItemGoals(), prices);

    public int CalculateXp(CustomerTask task)
    {
        // Without XP settings the multiplier is 0, and the task gives no XP.
        float multiplier = config.XpRewardSettings?.GetXpPerCoin(task.BoardTaskType) ?? 0;
        return multiplier > 0 ? config.CalculateTaskXp(task.SplitIntoSingleItemGoals(), multiplier, prices) : 0;
    }

    public void UpdateXpIfSettingsChanged()
    {
        if (config is not { Enabled: true, XpRewardSettings: { } settings } || !savedTasks.UsesXpRewardSettings())
            return;
        // Each version is applied once: with 3 saved, a config with version 3 or lower changes
        // nothing.
        if (savedTasks.LastAppliedXpSettingsVersion >= settings.Version)
            return;
        LogManager.Log(
            $"[XpSettings] Version changed: {savedTasks.LastAppliedXpSettingsVersion} -> {settings.Version}. "
                + "Recalculating XP on active tasks."
        );
        savedTasks.LastAppliedXpSettingsVersion = settings.Version;
        bool changed = false;
        // The |= operator calls the method for each task even after changed is true; a
        // short-circuiting || would skip the remaining tasks.
        foreach (var task in savedTasks.ActiveTasks.Where(task => task.BoardTaskType != BoardTaskType.Default))
            changed |= SetWhetherTaskGrantsXp(task, shouldGrantXp: settings.GetXpPerCoin(task.BoardTaskType) > 0);
        if (changed)
            SaveAndUpdateTaskCards();
    }

    public void RecalculateSeasonPoints()
    {
        bool changed = false;
        // Tasks without coins keep the season points they have.
        foreach (var task in savedTasks.ActiveTasks.Where(task => task.CoinReward >= 1))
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
    /// Acts only when XP is switched on or off for the task's type. A task with 20 XP keeps 20 if
    /// the multiplier merely rises from 1 to 2. When XP is switched off, CalculateXp returns 0,
    /// because the multiplier is not above 0.
    /// </summary>
    private bool SetWhetherTaskGrantsXp(CustomerTask task, bool shouldGrantXp)
    {
        bool grantsXp = task.XP > 0;
        if (grantsXp == shouldGrantXp)
            return false;
        int xp = CalculateXp(task);
        LogManager.Log(
            $"[XpSettings] Task #{task.TaskNo}: " + (shouldGrantXp ? $"XP enabled, set to {xp}" : $"XP disabled, was {task.XP}, now {xp}")
        );
        task.XP = xp;
        return true;
    }

    private static void SaveAndUpdateTaskCards()
    {
        EventRaiser.RequestPlayerDataSave();
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }
}
