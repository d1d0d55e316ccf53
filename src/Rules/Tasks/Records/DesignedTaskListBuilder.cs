namespace RibbonRoom;

/// <summary>
/// Creates the built-in list of designed tasks from <c>content/tasks/plan.json</c>. Together, the tasks of a level grant exactly the XP
/// that the player needs to complete the level.
/// </summary>
public class DesignedTaskListBuilder
{
    // How many tasks of each level already open one level earlier, so that the strip stays full until the level-up. The tasks of the first
    // planned level never open early, because generated tasks that start at this level would have to wait for them.
    private const int NumberOfTasksOpenedOneLevelEarly = 2;
    private const int MinRequiredItemLevel = 2;

    public List<DesignedTask> Written = [];
    public int FirstPlannedLevel;
    public int FirstLoopedLevel;

    /// <summary>
    /// After the end of the list, the tasks of the last levels repeat. This is the number of these levels. It must be a multiple of the
    /// number of levels that repeat in the level table, so that each repeated level always gets the same tasks.
    /// </summary>
    public int LoopedLevels;
    public int FirstLoopedTask;
    public int LoopedTasks;

    /// <summary>
    /// How fast the number of tasks per level grows until the loop starts. It is a fraction of the number of tasks in the first calculated
    /// level: with 0.1, each level has a tenth of that number more than the level before.
    /// </summary>
    public float MoreTasksALevel;
    public float EnergyForOneXp;
    public float MoreEnergyForOneXpALevel;
    public float CoinsForOneEnergy;

    /// <summary>
    /// The energy that each task of a level costs, relative to the average of the level. The values are used one after the other, and then
    /// from the start again.
    /// </summary>
    public float[] SizeRhythm = [];

    /// <summary>The number of goals of each task. The values are used one after the other, and then from the start again.</summary>
    public int[] GoalRhythm = [];

    /// <summary>The item sets that tasks require, in rotation. Sets that the player cannot make yet are skipped.</summary>
    public List<PlannedItemSet> Sets = [];

    private int _nextItemSetIndex;

    /// <param name="Level">The player level from which the task can open.</param>
    /// <param name="Goals">The required items as "set_level", separated by spaces.</param>
    /// <param name="XP">The XP that the task grants.</param>
    /// <param name="Coins">The coins that the task grants.</param>
    /// <param name="Alone">True if no further task opens until this one is completed.</param>
    public record DesignedTask(int Level, string? Goals, int XP, int Coins, bool Alone);

    /// <summary>
    /// An item set that tasks can require. The numbers are the player level from which the player can make its items, the energy that an
    /// item of level 1 costs, and the highest item level that tasks require.
    /// </summary>
    public record PlannedItemSet(int Set, int FromLevel, float Energy, int MaxLevel);

    public static DesignedTaskData LoadTaskData(LevelData levels) =>
        levels.LevelItems.Count == 0 ? new() : Assets.ReadJson<DesignedTaskListBuilder>("tasks/plan.json").BuildTaskData(levels);

    /// <summary>Divides the total into whole numbers in proportion to the weights.</summary>
    private static int[] DivideTotalByWeights(int total, List<float> weights)
    {
        var shares = new int[weights.Count];
        float totalWeight = weights.Sum(),
            weightSoFar = 0;
        int sharesSoFar = 0;
        for (int i = 0; i < shares.Length; i++)
        {
            weightSoFar += weights[i];
            shares[i] = Maths.RoundToInt(total * weightSoFar / totalWeight) - sharesSoFar;
            sharesSoFar += shares[i];
        }
        return shares;
    }

    private static void AddTask(
        DesignedTaskData data,
        int level,
        IEnumerable<(int Set, int Level)> items,
        int xp,
        int coins,
        bool blocksNextTasks = false
    )
    {
        int taskNo = data.TaskList.Count + 1;
        var countsByItem = items.CountBy(item => item);
        List<TaskGoal> goals = [.. countsByItem.Select(entry => new TaskGoal(entry.Key.Set, entry.Key.Level, entry.Value))];
        int seasonPoints = (int)Math.Ceiling(Math.Sqrt(coins));
        data.TaskList.Add(new CustomerTask(taskNo, blocksNextTasks, level, goals, seasonPoints, xp, coins));
    }

    private DesignedTaskData BuildTaskData(LevelData levels)
    {
        var data = new DesignedTaskData { StartIndex = FirstLoopedTask, Mod = LoopedTasks };
        AddTasksWrittenInPlanFile(data);

        int taskCountBeforeLoop = FirstLoopedTask - 1 - Written.Count;
        var levelIndexesBeforeLoop = Enumerable.Range(0, FirstLoopedLevel - FirstPlannedLevel);
        List<float> growingWeights = [.. levelIndexesBeforeLoop.Select(index => 1 + MoreTasksALevel * index)];
        AddLevels(FirstPlannedLevel, DivideTotalByWeights(taskCountBeforeLoop, growingWeights));

        var loopedLevels = Enumerable.Range(FirstLoopedLevel, LoopedLevels);
        List<float> xpOfLoopedLevels = [.. loopedLevels.Select(level => (float)GetLevelXp(level))];
        AddLevels(FirstLoopedLevel, DivideTotalByWeights(LoopedTasks, xpOfLoopedLevels));
        return data;

        void AddLevels(int firstLevel, int[] taskCounts)
        {
            foreach (var (index, taskCount) in taskCounts.Index())
                AddTasksOfLevel(data, firstLevel + index, GetLevelXp(firstLevel + index), taskCount);
        }

        int GetLevelXp(int level) => levels.LevelItems[levels.GetLevelRowNumber(level) - 1].TotalXP;
    }

    private void AddTasksWrittenInPlanFile(DesignedTaskData data)
    {
        foreach (var task in Written)
        {
            var items = (task.Goals ?? "").Split(' ').Select(ItemKeyConverter.ParseItemInfo);
            AddTask(data, task.Level, items.Select(item => (item.SetID, item.Level)), task.XP, task.Coins, task.Alone);
        }
    }

    private void AddTasksOfLevel(DesignedTaskData data, int level, int xp, int count)
    {
        var goalsOfTasks = PickGoalsOfTasksAtLevel(level, xp, count, firstTaskIndex: data.TaskList.Count);
        var energies = goalsOfTasks.ConvertAll(goals => goals.Sum(goal => goal.Energy));
        int[] xpShares = DivideTotalByWeights(xp, energies);
        for (int i = 0; i < count; i++)
        {
            int openingLevel = i < NumberOfTasksOpenedOneLevelEarly ? Math.Max(level - 1, FirstPlannedLevel) : level;
            var items = goalsOfTasks[i].Select(goal => (goal.Set, goal.Level));
            int coins = Maths.RoundToInt(energies[i] * CoinsForOneEnergy);
            AddTask(data, openingLevel, items, xpShares[i], coins);
        }
    }

    private List<List<(int Set, int Level, float Energy)>> PickGoalsOfTasksAtLevel(int level, int xp, int taskCount, int firstTaskIndex)
    {
        int levelsSinceFirstPlanned = Math.Min(level, FirstLoopedLevel) - FirstPlannedLevel;
        float averageEnergy = xp * (EnergyForOneXp + MoreEnergyForOneXpALevel * levelsSinceFirstPlanned) / taskCount;
        List<List<(int Set, int Level, float Energy)>> goalsOfTasks = [];
        for (int i = 0; i < taskCount; i++)
        {
            int taskIndex = firstTaskIndex + i;
            int goalCount = GoalRhythm[taskIndex % GoalRhythm.Length];
            float energy = averageEnergy * SizeRhythm[taskIndex % SizeRhythm.Length];
            int levelThatCanMakeItems = i < NumberOfTasksOpenedOneLevelEarly ? level - 1 : level;
            goalsOfTasks.Add(PickGoalsOfTask(levelThatCanMakeItems, goalCount, energy));
        }
        return goalsOfTasks;
    }

    private List<(int Set, int Level, float Energy)> PickGoalsOfTask(int playerLevel, int count, float totalEnergy)
    {
        var goals = new List<(int, int, float)>();
        float remainingEnergy = totalEnergy;
        while (goals.Count < count)
        {
            var set = Sets[_nextItemSetIndex % Sets.Count];
            _nextItemSetIndex++;
            if (set.FromLevel > playerLevel)
                continue;
            int missingGoalCount = count - goals.Count;
            float energyForGoal = MathF.Max(1, remainingEnergy / missingGoalCount);
            int affordableLevel = 1 + Maths.RoundToInt(MathF.Log2(energyForGoal / set.Energy));
            int level = Math.Clamp(affordableLevel, MinRequiredItemLevel, set.MaxLevel);
            float itemEnergy = set.Energy * MergeRules.CountLevelOneItems(level);
            goals.Add((set.Set, level, itemEnergy));
            remainingEnergy -= itemEnergy;
        }
        return goals;
    }
}
