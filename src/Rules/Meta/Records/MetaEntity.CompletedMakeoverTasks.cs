/*
 * Manages the list of completed makeover tasks, in which TryAddCompletedTask lets a pair of level
 * and task number occur only once. The lookups search this list by that pair or by level alone,
 * and treat a missing list as empty. Methods that speak of the current character use MetaLevel as
 * the level.
 */
namespace RibbonRoom;

public partial class MetaEntity
{
    /// <summary>
    /// Returns null and leaves the list as it is if the task is already in it.
    /// CompleteAndPayForTask relies on this to stop before it grants a reward or takes coins.
    /// </summary>
    public virtual CompletedMakeoverTaskEntity? TryAddCompletedTask(MakeoverTask task, int selectedOptionIndex)
    {
        CompletedMetaTaskItemEntities ??= [];
        if (FindCompletedTask(task) != null)
        {
            LogManager.LogWarning($"Meta task {task.GetTaskIdForAnalytics()} is already completed.");
            return null;
        }

        var entry = new CompletedMakeoverTaskEntity(
            task,
            selectedOptionIndex,
            firstSelectedOptionIndex: selectedOptionIndex,
            isOptional: task.HasOptions()
        );
        CompletedMetaTaskItemEntities.Add(entry);
        return entry;
    }

    public void AddCompletedTaskWithFirstOption(MakeoverTask task) => TryAddCompletedTask(task, 0);

    public void ChangeSelectedOption(MakeoverTask task, int selectedOptionIndex)
    {
        if (FindCompletedTask(task) is not { } entry)
        {
            LogManager.LogWarning("Error: Can not update meta task. Since it has not completed yet!!");
            return;
        }

        // Changes the current option only, so FirstSelectedOptionIndex still holds the choice made
        // on completion.
        entry.SelectedOptionIndex = selectedOptionIndex;
    }

    public List<CompletedMakeoverTaskEntity> GetCompletedTasksOfCharacter(int characterLevel) =>
        CompletedMetaTaskItemEntities?.FindAll(entry => entry.Level == characterLevel) ?? [];

    public CompletedMakeoverTaskEntity? FindFurthestCompletedTaskOfCurrentCharacter() => FindFurthestCompletedTask(MetaLevel);

    /// <summary>
    /// Gives the highest number, not a count: with tasks 1, 2 and 4 completed it returns 4, and
    /// with none it returns 0.
    /// </summary>
    public int GetHighestCompletedMakeoverTaskNumber() => FindFurthestCompletedTaskOfCurrentCharacter()?.TaskNo ?? 0;

    public CompletedMakeoverTaskEntity? FindCompletedTask(MakeoverTask task) => FindCompletedTaskByNumber(task.Level, task.TaskNo);

    public CompletedMakeoverTaskEntity? FindCompletedTaskByNumber(int characterLevel, int taskNo) =>
        CompletedMetaTaskItemEntities?.Find(entry => entry.Level == characterLevel && entry.TaskNo == taskNo);

    public CompletedMakeoverTaskEntity? FindFurthestCompletedTask(int characterLevel) =>
        GetCompletedTasksOfCharacter(characterLevel).MaxBy(entry => entry.TaskNo);

    public int GetCompletedMakeoverTaskCount() => CompletedMetaTaskItemEntities?.Count ?? 0;
}
