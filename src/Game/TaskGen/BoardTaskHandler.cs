/*
 * Answers questions about generated tasks with fixed results, such as false, 0 or null, and
 * ignores the notifications about play. This holds even if the config has Enabled set. Only the
 * config, its initial level and the pending intro sets come from real data.
 */
namespace VevazAzovaz.TaskGen;

/// <summary>Owns generated tasks. Generation is off: the designed list feeds the strip at every level.</summary>
public partial class BoardTaskHandler(DynamicBoardTaskConfig? config)
{
    public DynamicBoardTaskConfig? Config { get; } = config;

    public bool IsConfigEnabled => false;

    /// <summary>
    /// Without a config the level is 0.
    /// </summary>
    public int DynamicTaskLevel => Config?.DynamicTaskInitialLevel ?? 0;

    public bool AreXpRewardSettingsActive() => false;

    public BoardTaskLevelModel? FindLevelConfig(int level) => null;

    public int GetLevelXpRequirement(int level, int xpRating) => 0;

    /// <summary>
    /// Merges the sets of all pending batches: [3, 5], null and [5] give 3 and 5.
    /// </summary>
    public HashSet<int> GetPendingIntroTaskSetIds(BoardTaskEntity entity) =>
        [.. entity.PendingIntroBatches.SelectMany(batch => batch.UnlockedItemSets ?? [])];

    /// <summary>
    /// Null tells the caller that nothing was picked, whatever the arguments are.
    /// </summary>
    public List<BoardTaskItem>? PickTaskItems(List<BoardTaskItem> activeTasks, BoardTaskDifficultyType? completedTaskDifficulty,
        string source, string trigger, BoardTaskItem? completedTask) => null;

    public void Initialize() { }

    public void UpdateTick(float deltaTime) { }

    public void TriggerFirstEnableTaskGeneration() { }

    public void TriggerLevelUpTaskGeneration() { }

    public void OnTaskClaimed(BoardTaskItem task) { }

    public void OnLevelComplete(int level) { }

    public void OnApplicationPause() { }

    public void OnApplicationResume() { }
}
