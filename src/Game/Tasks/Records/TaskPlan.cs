namespace RibbonRoom;

/// <summary>
/// The source of the built-in task list, <c>content/tasks/plan.json</c>: the first tasks written by hand, and rules from which
/// the later levels are worked out without chance, so that each level's tasks pay exactly its XP.
/// </summary>
public class TaskPlan
{
    // So many tasks of a level may come a level early, which keeps the strip full up to the level-up. Those of the first planned level
    // don't: where tasks are generated from there on, the new ones would wait for the last of these to be done.
    private const int EarlyTasksPerLevel = 2;
    private const int MinItemLevel = 2;

    public List<HandwrittenTask> Written = [];
    public int FirstPlannedLevel;
    public int FirstLoopedLevel;

    /// <summary>Whole rounds of the level table's own loop, so that tasks and levels stay in step for ever.</summary>
    public int LoopedLevels;
    public int FirstLoopedTask;
    public int LoopedTasks;

    /// <summary>By what share of the first planned level's number of tasks each further level grows, up to the loop.</summary>
    public float MoreTasksALevel;
    public float EnergyForOneXp;
    public float MoreEnergyForOneXpALevel;
    public float CoinsForOneEnergy;

    /// <summary>The tasks' sizes against the level's average, in turn.</summary>
    public float[] SizeRhythm = [];

    /// <summary>The tasks' numbers of goals, in turn.</summary>
    public int[] GoalRhythm = [];

    /// <summary>Asked for in turn, as far as the player can make them.</summary>
    public List<PlannedItemSet> Sets = [];

    private int _nextSetIndex;

    /// <param name="Level">The player level from which it may come.</param>
    /// <param name="Goals">Items as "set_level", parted by spaces.</param>
    /// <param name="XP">What it pays in XP.</param>
    /// <param name="Coins">What it pays in coins.</param>
    /// <param name="Alone">No further task comes until this one is done.</param>
    public record HandwrittenTask(int Level, string? Goals, int XP, int Coins, bool Alone);

    /// <summary>
    /// An item set, the player level that can make it, the energy that its first level costs, and the highest level asked for.
    /// </summary>
    public record PlannedItemSet(int Set, int FromLevel, float Energy, int MaxLevel);

    public static BoardTaskData LoadTaskData(LevelData levels) =>
        levels.LevelItems.Count == 0 ? new() : Assets.ReadJson<TaskPlan>("tasks/plan.json").BuildTaskData(levels);

    /// <summary>Whole shares in the proportion of the weights, which add up to the total.</summary>
    private static int[] DivideByWeights(int total, List<float> weights)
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
        BoardTaskData data,
        int level,
        IEnumerable<(int Set, int Level)> items,
        int xp,
        int coins,
        bool blocksNextTasks = false
    ) =>
        data.TaskList.Add(
            new BoardTaskItem(
                data.TaskList.Count + 1,
                blocksNextTasks,
                level,
                [.. items.CountBy(item => item).Select(kind => new BoardTaskGoal(kind.Key.Set, kind.Key.Level, kind.Value))],
                (int)Math.Ceiling(Math.Sqrt(coins)),
                xp,
                coins
            )
        );

    private BoardTaskData BuildTaskData(LevelData levels)
    {
        var data = new BoardTaskData { StartIndex = FirstLoopedTask, Mod = LoopedTasks };
        foreach (var task in Written)
        {
            var items = (task.Goals ?? "").Split(' ').Select(ItemKeyParser.ParseItemInfo);
            AddTask(data, task.Level, items.Select(item => (item.SetID, item.Level)), task.XP, task.Coins, task.Alone);
        }
        int taskCountBeforeLoop = FirstLoopedTask - 1 - Written.Count;
        var levelsBeforeLoop = Enumerable.Range(0, FirstLoopedLevel - FirstPlannedLevel);
        var loopedLevels = Enumerable.Range(FirstLoopedLevel, LoopedLevels);
        int[] taskCounts =
        [
            .. DivideByWeights(taskCountBeforeLoop, [.. levelsBeforeLoop.Select(step => 1 + MoreTasksALevel * step)]),
            .. DivideByWeights(LoopedTasks, [.. loopedLevels.Select(level => (float)GetLevelXp(level))]),
        ];
        for (int step = 0; step < taskCounts.Length; step++)
        {
            int level = FirstPlannedLevel + step;
            AddTasksOfLevel(data, level, GetLevelXp(level), taskCounts[step]);
        }
        return data;

        int GetLevelXp(int level) => levels.LevelItems[levels.GetLoopedLevel(level) - 1].TotalXP;
    }

    private void AddTasksOfLevel(BoardTaskData data, int level, int xp, int count)
    {
        int steps = Math.Min(level, FirstLoopedLevel) - FirstPlannedLevel;
        float averageEnergy = xp * (EnergyForOneXp + MoreEnergyForOneXpALevel * steps) / count;
        List<List<(int Set, int Level, float Energy)>> goalsOfTasks = [];
        for (int i = 0; i < count; i++)
        {
            int taskIndex = data.TaskList.Count + i;
            int goalCount = GoalRhythm[taskIndex % GoalRhythm.Length];
            float energy = averageEnergy * SizeRhythm[taskIndex % SizeRhythm.Length];
            goalsOfTasks.Add(PickGoals(i < EarlyTasksPerLevel ? level - 1 : level, goalCount, energy));
        }

        var energies = goalsOfTasks.ConvertAll(goals => goals.Sum(goal => goal.Energy));
        int[] xpShares = DivideByWeights(xp, energies);
        for (int i = 0; i < count; i++)
        {
            bool isEarly = i < EarlyTasksPerLevel && level != FirstPlannedLevel;
            AddTask(
                data,
                isEarly ? level - 1 : level,
                goalsOfTasks[i].Select(goal => (goal.Set, goal.Level)),
                xpShares[i],
                Maths.RoundToInt(energies[i] * CoinsForOneEnergy)
            );
        }
    }

    private List<(int Set, int Level, float Energy)> PickGoals(int playerLevel, int count, float energy)
    {
        var goals = new List<(int, int, float)>();
        while (goals.Count < count)
        {
            var set = Sets[_nextSetIndex % Sets.Count];
            _nextSetIndex++;
            if (set.FromLevel > playerLevel)
                continue;
            float energyShare = MathF.Max(1, energy / (count - goals.Count));
            int affordableLevel = 1 + Maths.RoundToInt(MathF.Log2(energyShare / set.Energy));
            int level = Math.Clamp(affordableLevel, MinItemLevel, set.MaxLevel);
            float itemEnergy = set.Energy * (1 << (level - 1));
            goals.Add((set.Set, level, itemEnergy));
            energy -= itemEnergy;
        }
        return goals;
    }
}
