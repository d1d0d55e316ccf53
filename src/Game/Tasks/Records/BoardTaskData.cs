namespace RibbonRoom;

/// <summary>The designed task list. After its last task the numbers run through the looped block again and again.</summary>
public partial class BoardTaskData
{
    public List<BoardTaskItem> TaskList = [];

    /// <summary>The length of the looped block.</summary>
    public int Mod;

    /// <summary>The number of the looped block's first task.</summary>
    public int StartIndex;

    private int TaskCount => TaskList?.Count ?? 0;

    public bool IsInLoop(int taskNo) => taskNo > TaskCount && Mod > 0;

    public int GetDefinitionNo(int taskNo) => IsInLoop(taskNo) ? StartIndex + (taskNo - TaskCount - 1) % Mod : taskNo;

    public BoardTaskItem? GetTaskDefinition(int taskNo)
    {
        int number = GetDefinitionNo(taskNo);
        if (number >= 1 && number <= TaskCount && TaskList[number - 1].TaskNo == number)
            return TaskList[number - 1];
        return TaskList?.Find(task => task.TaskNo == number);
    }

    /// <summary>The pass through the looped block that is open once this task is completed; 0 within the list itself.</summary>
    public int GetLoopAfterTask(int completedTaskNo) =>
        Mod > 0 && completedTaskNo >= TaskCount ? (completedTaskNo - TaskCount) / Mod + 1 : 0;

    /// <summary>The number that a definition's instance has in a pass through the looped block.</summary>
    public int GetTaskNoInLoop(int definitionNo, int loop) =>
        loop == 0 ? definitionNo : TaskCount + Mod * (loop - 1) + definitionNo - (StartIndex - 1);

    /// <summary>The boundary between two tasks whose summed XP lies nearest to a total; a tie goes to the earlier one.</summary>
    public (int TaskNo, int CumulativeXP) FindClosestTaskBoundary(int targetTotalXP)
    {
        int taskNo = 1,
            lastTaskNoWithXp = 0;
        int totalXp = 0;
        while (true)
        {
            var task = GetTaskDefinition(taskNo);
            // A looped block that pays nothing would never reach the target.
            bool isLoopWithoutXp = taskNo - lastTaskNoWithXp > TaskCount;
            if (task == null || isLoopWithoutXp)
                return (taskNo, totalXp);
            int previousTotalXp = totalXp;
            totalXp += task.XP;
            if (totalXp >= targetTotalXP)
            {
                bool isEarlierNearer = targetTotalXP - previousTotalXp <= totalXp - targetTotalXP;
                return isEarlierNearer && previousTotalXp >= 1 ? (taskNo - 1, previousTotalXp) : (taskNo, totalXp);
            }
            if (task.XP > 0)
                lastTaskNoWithXp = taskNo;
            taskNo++;
        }
    }
}
