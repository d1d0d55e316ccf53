/*
 * Builds the whole debugger text as rich text from the player's board state, the task handler and
 * the last recorded generation. Write runs the sections in a fixed order, and all of them append
 * to one shared buffer. Section is the gate for a missing board: it passes the board's task state
 * to a writer if there is a player, and otherwise calls the fallback, if one was given. The
 * handler may be missing too, so its values are read with defaults.
 */
using System.Text;

namespace RibbonRoom;

/// <summary>The task debugger's text: configuration, last generation, timers and open tasks.</summary>
internal sealed partial class TaskDebugReport(BoardEntity? player, BoardTaskHandler? handler)
{
    private const int ListedSpawners = 10;

    /// <summary>
    /// Nothing clears this buffer, so an instance is good for one report: a second Write would
    /// return the first text followed by the second.
    /// </summary>
    private readonly StringBuilder _text = new();

    private static TaskGenerationRecord Last => TaskDebugDataCollector.LastGeneration;

    /// <summary>
    /// Null without a handler or a current tier. Readers then show 0 backups and no slot lines.
    /// </summary>
    private TaskTierConfig? Tier => handler?.CurrentTierConfig;

    public string Write()
    {
        _text.Append("<color=#FFD700><size=120%>═══ LEVEL CONFIG ═══</size></color>\n");
        if (player == null)
            _text.Append('\n').Append(Tint("#FF6B6B", "Board entity not available")).Append('\n');
        else
            Section("#A0522D", "LEVEL CONFIG", WriteLevelConfig);
        Section("#4682B4", "MAIN INFO", WriteMainInfo, () => Line(85, Tint("#FF6B6B", "Board entity missing")));
        // The last generation does not depend on the board, so the same writer also serves as the
        // fallback when there is no player.
        Section("#2E8B57", "LAST GENERATION", _ => WriteLastGeneration(), WriteLastGeneration);
        Section("#800080", "LIVE TIMERS", WriteTimers);
        Section("#CD5C5C", "PERFORMANCE", _ => WritePerformance(), WritePerformance);
        Section("#4169E1", "ACTIVE TASKS", WriteActiveTasks);
        Section("#DAA520", "EXTRA STATS", WriteStatistics);
        return _text.ToString();
    }

    private static string Tint(string color, object text) => $"<color={color}>{text}</color>";

    /// <summary>
    /// Uses the absolute value, so negative prices are shortened in the same way. 1000 stays
    /// "1000.0", 1500 becomes "1.5E+003", and anything beyond a billion in either direction shows
    /// "INF".
    /// </summary>
    private static string Gems(float value) =>
        Math.Abs(value) switch
        {
            > 1e9f => "INF",
            > 1000 => $"{value:E1}",
            _ => $"{value:F1}",
        };

    private static string Goals(BoardTaskItem task) =>
        string.Join(", ", task.GetGoals().Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}"));

    private void Line(int percent, string text) => _text.Append($"<size={percent}%>{text}</size>\n");

    private void Section(string color, string title, Action<BoardTaskEntity> write, Action? writeWithoutBoard = null)
    {
        // The title is written first, so a section without a player and without a fallback still
        // shows its heading. Writers run only with a player, which is why they may use player
        // without a null check.
        _text.Append('\n').Append(Tint(color, title)).Append('\n');
        if (player != null)
            write(player.BoardTask);
        else
            writeWithoutBoard?.Invoke();
    }

    private void WriteLevelConfig(BoardTaskEntity state)
    {
        if (handler?.CurrentLevelConfig is not { } level)
        {
            Line(80, "<i>No Active Level Config</i>");
            return;
        }
        Line(85, $"Lvl: {level.Level} | Backups: {Tier?.BackupTaskCount ?? 0}");
        foreach (var model in Tier?.TaskTypes ?? [])
            Line(80, $"• {model.DifficultyType}: {model.SlotCount} slots, {model.CooldownSecond}s CD, RNG [{model.GemMin}-{model.GemMax}]");
    }

    private void WriteMainInfo(BoardTaskEntity state)
    {
        Line(85, $"Rating: Task {state.TaskRating} | XP {state.XpRating}");
        Line(80, $"Tier Info: {handler?.GetEloUserProperty()}");
        Line(85, $"Active Tasks: {state.ActiveTasks.Count}/{handler?.TotalSlots ?? 0}");
        Line(85, "Available Item Sets:");
        // Prefers the sets recorded by the last generation. Before any generation was recorded
        // that list is empty, so the saved unlocked sets are shown, and the hint appears only if
        // both are empty.
        Line(
            80,
            Last.AvailableItemSets.Count > 0 ? "  " + string.Join(", ", Last.AvailableItemSets)
                : state.UnlockedItemSetIds.Count > 0 ? "  Unlocked: " + string.Join(", ", state.UnlockedItemSetIds)
                : "  <i>(No data - complete a task to populate)</i>"
        );

        Line(85, "Active Spawners:");
        // An item counts as a spawner if any level of its set is one, so an item whose own level
        // spawns nothing is listed too. Sets that are not found are dropped. The place is part of
        // each entry, so the same item on the board and in the inventory stays as two entries
        // after Distinct.
        var spawners = player!
            .Positions.Select(position => (Item: position.Item.ToItemInfo(), Place: "Board"))
            .Concat(player.Inventory.InventoryItems.Select(item => (Item: item.ToItemInfo(), Place: "Inventory")))
            .Concat(player.RewardClaimableItemList.Select(item => (Item: item, Place: "Reward")))
            .Where(held => CurrentGame.MainBoard.GetBoardItemSetItems(held.Item.SetID)?.Exists(level => level is BoardItemSpawnerData) == true)
            .Distinct()
            .ToList();
        foreach (var (item, place) in spawners.Take(ListedSpawners))
            Line(80, $"  • Set {item.SetID} (L{item.Level}) @ {place}");
        // The rest is counted after duplicates are removed: 13 entries show 10 lines and "+3
        // more".
        if (spawners.Count > ListedSpawners)
            Line(80, $"  ... +{spawners.Count - ListedSpawners} more");
        if (spawners.Count == 0)
            Line(80, "  <i>(No active spawners found)</i>");
    }

    private void WriteTimers(BoardTaskEntity state)
    {
        // Read once, so that all timers in this section refer to the same moment.
        long now = DateUtils.CurrentMillisecond();
        Line(85, "Cooldown Timers for each slot:");
        foreach (var cooldown in state.SlotCooldowns)
        {
            // Times are in milliseconds and the division drops fractions, so the last 999 ms
            // already count as READY. With a total of 60 and 45 s left the line says "45s left
            // (15/60)". If no model is found the total is 0, and the elapsed part is held at 0
            // instead of going negative.
            long left = Math.Max(0, cooldown.EndTime - now) / 1000,
                total = handler?.FindModel(cooldown.Difficulty)?.CooldownSecond ?? 0;
            string value = left < 1 ? Tint("green", "READY") : $"{left}s left ({Math.Max(0, total - left)}/{total})";
            Line(80, $"  S{cooldown.SlotIndex}: {cooldown.Difficulty} = {value}");
        }
        if (state.SlotCooldowns.Count == 0)
            Line(80, "  <i>No Slot Cooldowns Active</i>");

        int maximum = Tier?.BackupTaskCount ?? 0;
        Line(85, "BackupTask Reset Duration Cooldown:");
        Line(80, $"  Current Backups: {state.BackupTaskCount}/{maximum}");
        // The order of the branches matters. A full stock wins over everything, also when the
        // maximum is 0. Next, a refill needs a cooldown since the last reset and an empty cooldown
        // list; an entry blocks it even if its time is up. Only then do a configured duration and
        // a set end time mean that a refill is running.
        if (state.BackupTaskCount >= maximum)
            Line(80, "  Status: " + Tint("green", "FULL"));
        else if (!state.HasHadCooldownSinceLastReset || state.SlotCooldowns.Count > 0)
            Line(
                80,
                $"  Status: {Tint("orange", "NOT ELIGIBLE")} "
                    + (state.HasHadCooldownSinceLastReset ? "(Slots on cooldown)" : "(No cooldown since reset)")
            );
        else if (Tier is { BackupTaskCooldownSeconds.Count: > 0 } tier && state.BackupRefillEndTime > 0)
            WriteRefill(state, tier, Math.Max(0, state.BackupRefillEndTime - now) / 1000f);
        else
            Line(80, "  Status: " + Tint("cyan", "READY TO START"));
    }

    private void WriteRefill(BoardTaskEntity state, TaskTierConfig tier, float secondsLeft)
    {
        Line(80, "  Status: " + Tint("yellow", "REFILLING"));
        for (int backup = 1; backup <= tier.BackupTaskCount; backup++)
        {
            // Backups are counted from 1 for display, but their durations are indexed from 0.
            int seconds = tier.GetBackupSeconds(backup - 1);
            // Backups are refilled one after another, so the distance to the current stock gives
            // the state. With 1 of 3 in stock, the first is done, the second is running and the
            // third waits. The running one shows elapsed time: a duration of 300 with 120 s left
            // gives 180.
            Line(
                75,
                $"    BackupTask {backup} = "
                    + (backup - state.BackupTaskCount) switch
                    {
                        <= 0 => Tint("green", $"Done {seconds}/{seconds}"),
                        1 => Tint("yellow", $"{tier.GetBackupSeconds(state.BackupRefillDurationIndex) - secondsLeft:F0}/{seconds}"),
                        _ => Tint("orange", $"Waiting 0/{seconds}"),
                    }
            );
        }
    }

    private void WriteStatistics(BoardTaskEntity state)
    {
        // Only tasks that hold a slot enter the average and the counts below.
        var tasks = state.ActiveTasks.FindAll(task => task.HoldsSlot);
        int level = player!.User.Level;
        // The check for tasks is needed because Average throws on an empty sequence.
        Line(
            85,
            "Current Gem Average: "
                + (tasks.Count > 0 ? $"{tasks.Average(task => task.GemValue):F1} (from {tasks.Count} tasks)" : "N/A (no active tasks)")
        );
        Line(85, $"Dynamic Tasks: {tasks.Count(task => task.CreatedAtLevel == level)} at L{level}, {tasks.Count} total");
        Line(
            85,
            "Time in Level: "
                + (
                    handler?.GetGlickoRatingHandler() is { } ratings
                        ? $@"{TimeSpan.FromSeconds(ratings.GetTotalBoardTimeSeconds()):hh\:mm\:ss}"
                        : "N/A"
                )
        );
        Line(85, $"Tasks Completed (This Level): {state.CurrentLevelTaskCount}");
        // Before the first completed task of the level the divisor would be 0, so the line is left
        // out.
        if (state.CurrentLevelTaskCount > 0)
            Line(85, $"Avg Gem (Completed): {state.CurrentLevelTotalTaskGemValue / state.CurrentLevelTaskCount:F1}");
    }
}
