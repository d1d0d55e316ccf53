namespace RibbonRoom;

/// <summary>The order of the task cards on the strip.</summary>
public static class TaskCardSortOrder
{
    private const int GapBetweenProgressGroups = 10000;

    /// <summary>
    /// Returns the position of the task among the cards on the strip. Tasks that can be completed come first, starting with the highest
    /// reward. They are followed by the tasks with the most satisfied goals.
    /// </summary>
    public static int Calculate(CustomerTask task, bool isSatisfied, int satisfiedGoalCount, bool isEventBoard)
    {
        const int maxGoalCount = 3,
            groupOfSatisfiedTasks = 1,
            groupWithoutProgress = 10,
            groupOfOpenSpecialTasks = 11;
        if (task.BoardTaskType == BoardTaskType.Special)
            return isSatisfied ? 0 : groupOfOpenSpecialTasks * GapBetweenProgressGroups;
        if (isSatisfied)
        {
            int reward = isEventBoard ? task.XP : task.CoinReward;
            return groupOfSatisfiedTasks * GapBetweenProgressGroups - reward;
        }
        if (satisfiedGoalCount > 0)
        {
            int group = groupOfSatisfiedTasks + (maxGoalCount - satisfiedGoalCount);
            return group * GapBetweenProgressGroups - task.CoinReward;
        }
        int orderWithoutProgress = groupWithoutProgress * GapBetweenProgressGroups;
        return task.BoardTaskType == BoardTaskType.TimeLimited ? orderWithoutProgress - 1 : orderWithoutProgress;
    }
}
