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
        float whole = weights.Sum(),
            reached = 0;
        for (int i = 0, given = 0; i < shares.Length; i++)
        {
            reached += weights[i];
            shares[i] = Maths.RoundToInt(total * reached / whole) - given;
            given += shares[i];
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
        int[] counts =
        [
            .. DivideByWeights(
                FirstLoopedTask - 1 - Written.Count,
                [.. Enumerable.Range(0, FirstLoopedLevel - FirstPlannedLevel).Select(step => 1 + MoreTasksALevel * step)]
            ),
            .. DivideByWeights(LoopedTasks, [.. Enumerable.Range(FirstLoopedLevel, LoopedLevels).Select(level => (float)XpOf(level))]),
        ];
        for (int step = 0; step < counts.Length; step++)
            AddTasksOfLevel(data, FirstPlannedLevel + step, XpOf(FirstPlannedLevel + step), counts[step]);
        return data;

        int XpOf(int level) => levels.LevelItems[levels.GetLoopedLevel(level) - 1].TotalXP;
    }

    private void AddTasksOfLevel(BoardTaskData data, int level, int xp, int count)
    {
        int steps = Math.Min(level, FirstLoopedLevel) - FirstPlannedLevel;
        float averageEnergy = xp * (EnergyForOneXp + MoreEnergyForOneXpALevel * steps) / count;
        var tasks = Enumerable
            .Range(0, count)
            .Select(i =>
            {
                int turn = data.TaskList.Count + i;
                int from = i < EarlyTasksPerLevel ? level - 1 : level;
                return (
                    From: level == FirstPlannedLevel ? level : from,
                    Goals: PickGoals(from, GoalRhythm[turn % GoalRhythm.Length], averageEnergy * SizeRhythm[turn % SizeRhythm.Length])
                );
            })
            .ToList();

        var energies = tasks.ConvertAll(task => task.Goals.Sum(goal => goal.Energy));
        int[] shares = DivideByWeights(xp, energies);
        for (int i = 0; i < count; i++)
            AddTask(
                data,
                tasks[i].From,
                tasks[i].Goals.Select(goal => (goal.Set, goal.Level)),
                shares[i],
                Maths.RoundToInt(energies[i] * CoinsForOneEnergy)
            );
    }

    private List<(int Set, int Level, float Energy)> PickGoals(int playerLevel, int count, float energy)
    {
        var goals = new List<(int, int, float)>();
        while (goals.Count < count)
        {
            var set = Sets[_nextSetIndex++ % Sets.Count];
            if (set.FromLevel > playerLevel)
                continue;
            float share = MathF.Max(1, energy / (count - goals.Count));
            int level = Math.Clamp(1 + Maths.RoundToInt(MathF.Log2(share / set.Energy)), MinItemLevel, set.MaxLevel);
            float cost = set.Energy * (1 << (level - 1));
            goals.Add((set.Set, level, cost));
            energy -= cost;
        }
        return goals;
    }
}
