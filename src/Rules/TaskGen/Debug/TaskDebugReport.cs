using System.Text;

namespace RibbonRoom;

internal sealed partial class TaskDebugReport(PlayerSave? player, GeneratedTaskHandler? handler)
{
    private const int MaxListedSpawners = 10;

    private const int HeadingFontSizePercent = 85,
        TextFontSizePercent = 80,
        DetailFontSizePercent = 75;

    private readonly StringBuilder _reportText = new();

    private static TaskDebugRecord LastTaskGeneration => TaskDebugRecorder.LastTaskGeneration;

    private TaskTierConfig? TierConfig => handler?.Tier?.Config;

    public string CreateReportText()
    {
        _reportText.Append("<color=#FFD700><size=120%>═══ LEVEL CONFIG ═══</size></color>\n");
        if (player == null)
            _reportText.Append('\n').Append(ColorText("#FF6B6B", "Board entity not available")).Append('\n');
        else
            WriteSection("#A0522D", "LEVEL CONFIG", WriteTaskSlotConfig);
        WriteSectionAboutSave("#4682B4", "MAIN INFO", WriteSkillRatingsAndItemSets, textWithoutSave: "Board entity missing");
        WriteSection("#2E8B57", "LAST GENERATION", WriteLastTaskGeneration);
        WriteSectionAboutSave("#800080", "LIVE TIMERS", WriteTaskSlotCooldowns);
        WriteSection("#CD5C5C", "PERFORMANCE", WriteDurationsOfGenerationSteps);
        WriteSectionAboutSave("#4169E1", "ACTIVE TASKS", WriteActiveTasks);
        WriteSectionAboutSave("#DAA520", "EXTRA STATS", WritePlayerLevelStatistics);
        return _reportText.ToString();
    }

    private static string ColorText(string color, object text) => $"<color={color}>{text}</color>";

    private static string FormatGems(float value) =>
        Math.Abs(value) switch
        {
            > 1e9f => "INF",
            > 1000 => $"{value:E1}",
            _ => $"{value:F1}",
        };

    private static string FormatGoals(CustomerTask task) =>
        string.Join(", ", task.SplitIntoSingleItemGoals().Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}"));

    private void WriteLine(int fontSizePercent, string text) => _reportText.Append($"<size={fontSizePercent}%>{text}</size>\n");

    private void WriteSection(string color, string title, Action writeContent)
    {
        _reportText.Append('\n').Append(ColorText(color, title)).Append('\n');
        writeContent();
    }

    private void WriteSectionAboutSave(string color, string title, Action<SavedTasksEntity> writeContent, string? textWithoutSave = null) =>
        WriteSection(color, title, () =>
        {
            if (player != null)
                writeContent(player.BoardTask);
            else if (textWithoutSave != null)
                WriteLine(HeadingFontSizePercent, ColorText("#FF6B6B", textWithoutSave));
        });

    private void WriteTaskSlotConfig()
    {
        if (handler?.Tier?.LevelConfig is not { } level)
        {
            WriteLine(TextFontSizePercent, "<i>No Active Level Config</i>");
            return;
        }
        WriteLine(HeadingFontSizePercent, $"Lvl: {level.Level} | Backups: {TierConfig?.BackupTaskCount ?? 0}");
        foreach (var model in TierConfig?.TaskTypes ?? [])
            WriteLine(
                TextFontSizePercent,
                $"• {model.DifficultyType}: {model.SlotCount} slots, {model.CooldownSecond}s CD, RNG [{model.GemMin}-{model.GemMax}]"
            );
    }

    private void WriteSkillRatingsAndItemSets(SavedTasksEntity savedTasks)
    {
        WriteLine(HeadingFontSizePercent, $"Rating: Task {savedTasks.TaskRating} | XP {savedTasks.XpRating}");
        WriteLine(TextFontSizePercent, $"Tier Info: {handler?.DescribeSkillRatingsForReport()}");
        WriteLine(HeadingFontSizePercent, $"Active Tasks: {savedTasks.ActiveTasks.Count}/{TierConfig?.TotalSlotCount ?? 0}");
        WriteLine(HeadingFontSizePercent, "Available Item Sets:");
        WriteLine(
            TextFontSizePercent,
            LastTaskGeneration.AvailableItemSetIds.Count > 0 ? "  " + string.Join(", ", LastTaskGeneration.AvailableItemSetIds)
                : savedTasks.UnlockedItemSetIds.Count > 0 ? "  Unlocked: " + string.Join(", ", savedTasks.UnlockedItemSetIds)
                : "  <i>(No data - complete a task to populate)</i>"
        );
        WriteSpawners(FindOwnedSpawners(player!));
    }

    private void WriteSpawners(List<(ItemInfo Item, string Place)> spawners)
    {
        WriteLine(HeadingFontSizePercent, "Active Spawners:");
        foreach (var (item, place) in spawners.Take(MaxListedSpawners))
            WriteLine(TextFontSizePercent, $"  • Set {item.SetID} (L{item.Level}) @ {place}");
        if (spawners.Count > MaxListedSpawners)
            WriteLine(TextFontSizePercent, $"  ... +{spawners.Count - MaxListedSpawners} more");
        if (spawners.Count == 0)
            WriteLine(TextFontSizePercent, "  <i>(No active spawners found)</i>");
    }

    private static List<(ItemInfo Item, string Place)> FindOwnedSpawners(PlayerSave player)
    {
        var itemsOnBoard = player.Positions.Select(position => (Item: position.Item.ToItemInfo(), Place: "Board"));
        var itemsInInventory = player.Inventory.InventoryItems.Select(item => (Item: item.ToItemInfo(), Place: "Inventory"));
        var rewards = player.RewardClaimableItemList.Select(item => (Item: item, Place: "Reward"));
        var heldItems = itemsOnBoard.Concat(itemsInInventory).Concat(rewards);
        return [.. heldItems.Where(held => HasSpawner(held.Item.SetID)).Distinct()];

        static bool HasSpawner(int setId) =>
            CurrentGame.MainBoardData.FindItems(setId)?.Exists(level => level is RechargingSpawnerBoardItem) == true;
    }

    private void WriteTaskSlotCooldowns(SavedTasksEntity savedTasks)
    {
        long now = DateUtils.GetCurrentUnixMilliseconds();
        WriteLine(HeadingFontSizePercent, "Cooldown Timers for each slot:");
        foreach (var cooldown in savedTasks.SlotCooldowns)
        {
            long left = Math.Max(0, cooldown.EndTime - now) / 1000,
                total = TierConfig?.FindSlotConfig(cooldown.Difficulty)?.CooldownSecond ?? 0;
            string value = left < 1 ? ColorText("green", "READY") : $"{left}s left ({Math.Max(0, total - left)}/{total})";
            WriteLine(TextFontSizePercent, $"  S{cooldown.SlotIndex}: {cooldown.Difficulty} = {value}");
        }
        if (savedTasks.SlotCooldowns.Count == 0)
            WriteLine(TextFontSizePercent, "  <i>No Slot Cooldowns Active</i>");
        WriteBackupTaskStatus(savedTasks, now);
    }

    private void WriteBackupTaskStatus(SavedTasksEntity savedTasks, long now)
    {
        int maximum = TierConfig?.BackupTaskCount ?? 0;
        WriteLine(HeadingFontSizePercent, "BackupTask Reset Duration Cooldown:");
        WriteLine(TextFontSizePercent, $"  Current Backups: {savedTasks.BackupTaskCount}/{maximum}");
        if (savedTasks.BackupTaskCount >= maximum)
            WriteLine(TextFontSizePercent, "  Status: " + ColorText("green", "FULL"));
        else if (!savedTasks.HasHadCooldownSinceLastReset)
            WriteLine(TextFontSizePercent, $"  Status: {ColorText("orange", "NOT ELIGIBLE")} (No cooldown since reset)");
        else if (savedTasks.SlotCooldowns.Count > 0)
            WriteLine(TextFontSizePercent, $"  Status: {ColorText("orange", "NOT ELIGIBLE")} (Slots on cooldown)");
        else if (TierConfig is { BackupTaskCooldownSeconds.Count: > 0 } tier && savedTasks.BackupRefillEndTime > 0)
            WriteBackupTaskRefill(savedTasks, tier, Math.Max(0, savedTasks.BackupRefillEndTime - now) / 1000f);
        else
            WriteLine(TextFontSizePercent, "  Status: " + ColorText("cyan", "READY TO START"));
    }

    private void WriteBackupTaskRefill(SavedTasksEntity savedTasks, TaskTierConfig tier, float secondsLeft)
    {
        WriteLine(TextFontSizePercent, "  Status: " + ColorText("yellow", "REFILLING"));
        int runningCountdownSeconds = tier.GetBackupTaskCooldownSeconds(savedTasks.BackupRefillDurationIndex);
        float secondsPassed = runningCountdownSeconds - secondsLeft;
        int refillingBackupNo = savedTasks.BackupTaskCount + 1;
        for (int backupNo = 1; backupNo <= tier.BackupTaskCount; backupNo++)
        {
            int configuredSeconds = tier.GetBackupTaskCooldownSeconds(backupNo - 1);
            string progress;
            if (backupNo < refillingBackupNo)
                progress = ColorText("green", $"Done {configuredSeconds}/{configuredSeconds}");
            else if (backupNo == refillingBackupNo)
                progress = ColorText("yellow", $"{secondsPassed:F0}/{configuredSeconds}");
            else
                progress = ColorText("orange", $"Waiting 0/{configuredSeconds}");
            WriteLine(DetailFontSizePercent, $"    BackupTask {backupNo} = {progress}");
        }
    }

    private void WritePlayerLevelStatistics(SavedTasksEntity savedTasks)
    {
        var tasks = savedTasks.ActiveTasks.FindAll(task => task.UsesGeneratedTaskSlot);
        int level = player!.User.Level;
        WriteLine(
            HeadingFontSizePercent,
            "Current Gem Average: "
                + (tasks.Count > 0 ? $"{tasks.Average(task => task.GemValue):F1} (from {tasks.Count} tasks)" : "N/A (no active tasks)")
        );
        WriteLine(
            HeadingFontSizePercent,
            $"Dynamic Tasks: {tasks.Count(task => task.CreatedAtLevel == level)} at L{level}, {tasks.Count} total"
        );
        var ratings = handler?.GetSkillRatingHandler();
        string boardTime = ratings == null ? "N/A" : $@"{TimeSpan.FromSeconds(ratings.GetSecondsOnBoardSinceLevelUp()):hh\:mm\:ss}";
        WriteLine(HeadingFontSizePercent, $"Time in Level: {boardTime}");
        WriteLine(HeadingFontSizePercent, $"Tasks Completed (This Level): {savedTasks.CurrentLevelTaskCount}");
        if (savedTasks.CurrentLevelTaskCount > 0)
            WriteLine(
                HeadingFontSizePercent,
                $"Avg Gem (Completed): {savedTasks.CurrentLevelTotalTaskGemValue / savedTasks.CurrentLevelTaskCount:F1}"
            );
    }
}
