namespace RibbonRoom;

public partial class SavedTasksEntity
{
    private const int TaskNumbersHandledPerFrame = 2000;

    public bool IsTaskCompleted(int taskNo) =>
        (CompletedMaxTaskNoInRow >= 1 && taskNo <= CompletedMaxTaskNoInRow) || CompletedTasks.Contains(taskNo);

    /// <summary>
    /// Saves the number of a completed designed task. Tasks of other types are ignored. Returns true if the number was not saved before.
    /// </summary>
    public bool TryAddToCompletedTasks(int taskNo, BoardTaskType boardTaskType)
    {
        if (boardTaskType != BoardTaskType.Default || IsTaskCompleted(taskNo))
            return false;
        CompletedTasks.Add(taskNo);
        if (taskNo == CompletedMaxTaskNoInRow + 1)
            CompletedMaxTaskNoInRow = taskNo;
        return true;
    }

    public bool CompleteActiveTask(int completedTaskNo, BoardTaskType boardTaskType)
    {
        bool added = TryAddToCompletedTasks(completedTaskNo, boardTaskType);
        RemoveTask(completedTaskNo);
        return added;
    }

    public void RemoveFromCompletedTasks(int taskNo)
    {
        if (taskNo <= 0)
            return;
        CompletedMaxTaskNoInRow = Math.Min(CompletedMaxTaskNoInRow, taskNo - 1);
        CompletedTasks.Remove(taskNo);
    }

    /// <summary>Returns the highest number of a completed designed task, which is the game's main measure of progress.</summary>
    public int GetHighestCompletedTaskNumber()
    {
        int max = CompletedMaxTaskNoInRow;
        foreach (int taskNo in CompletedTasks)
            max = Math.Max(max, taskNo);
        return max;
    }

    public int GetCompletedDesignedTaskCount()
    {
        int count = CompletedMaxTaskNoInRow;
        foreach (int taskNo in CompletedTasks)
            count += taskNo > CompletedMaxTaskNoInRow ? 1 : 0;
        return count;
    }

    public int GetCompletedTaskCountOfAllTypes() => Math.Max(GetCompletedDesignedTaskCount(), TotalCompletedTaskCount);

    public int GetCompletedTaskCountForAdRules() => GetCompletedTaskCountOfAllTypes();

    public HashSet<int> GetCompletedTaskNumbers() => [.. Enumerable.Range(1, Math.Max(0, CompletedMaxTaskNoInRow)), .. CompletedTasks];

    /// <summary>
    /// Returns the lowest number of a task that is open, or that was skipped between two completed tasks. Returns
    /// <see cref="int.MaxValue"/> if there is none.
    /// </summary>
    public int GetLowestUncompletedTaskNumber()
    {
        int minActiveTaskNo = int.MaxValue;
        foreach (var task in GetTasksCountedTowardsLimit())
            minActiveTaskNo = Math.Min(minActiveTaskNo, task.TaskNo);
        int? skippedTaskNo = FindFirstSkippedTaskNumber();
        return Math.Min(minActiveTaskNo, skippedTaskNo ?? int.MaxValue);
    }

    private int? FindFirstSkippedTaskNumber()
    {
        var sortedTaskNumbers = CompletedTasks.Order().ToList();
        for (int i = 1; i < sortedTaskNumbers.Count; i++)
        {
            int nextTaskNo = sortedTaskNumbers[i - 1] + 1;
            bool isGap = sortedTaskNumbers[i] > nextTaskNo;
            if (isGap)
                return nextTaskNo;
        }
        return null;
    }

    /// <summary>
    /// Shortens the list of completed tasks: only the highest number before the first gap is kept, which stands for all lower numbers.
    /// Returns true if the save has changed.
    /// </summary>
    public async Task<bool> TryShortenCompletedTaskList()
    {
        long start = DateUtils.GetCurrentUnixMilliseconds();
        var completedTaskNumbers = await CopyCompletedTaskNumbersOverSeveralFrames();
        if (completedTaskNumbers.Count == 0)
            return false;
        int maxTaskNoInRow = await FindLastTaskNumberBeforeFirstGap(completedTaskNumbers);
        bool isChanged = maxTaskNoInRow > CompletedMaxTaskNoInRow;
        if (isChanged)
        {
            CompletedMaxTaskNoInRow = maxTaskNoInRow;
            CompletedTasks.RemoveAll(taskNo => taskNo <= maxTaskNoInRow);
        }
        LogManager.LogAlways(
            $"OptimizeCompletedTaskData last in ms: {DateUtils.GetCurrentUnixMilliseconds() - start} isChanged: {isChanged}"
        );
        return isChanged;
    }

    private static async Task<int> FindLastTaskNumberBeforeFirstGap(HashSet<int> completedTaskNumbers)
    {
        int taskNo = 0;
        while (completedTaskNumbers.Contains(taskNo + 1))
        {
            taskNo++;
            if (taskNo % TaskNumbersHandledPerFrame == 0)
                await Async.WaitForNextFrame();
        }
        return taskNo;
    }

    private async Task<HashSet<int>> CopyCompletedTaskNumbersOverSeveralFrames()
    {
        var taskNumbers = new HashSet<int>();
        foreach (int[] chunk in CompletedTasks.Chunk(TaskNumbersHandledPerFrame).ToList())
        {
            taskNumbers.UnionWith(chunk);
            if (chunk.Length == TaskNumbersHandledPerFrame)
                await Async.WaitForNextFrame();
        }
        return taskNumbers;
    }
}
