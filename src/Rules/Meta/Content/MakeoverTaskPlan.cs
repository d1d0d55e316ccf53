namespace RibbonRoom;

/// <summary>A short description from which the table of makeover tasks is generated.</summary>
public sealed class MakeoverTaskPlan
{
    private const int PriceRoundingStep = 5;

    public int Characters;

    /// <summary>Several sequences of task names, which the characters use in turn.</summary>
    public List<List<string>> Orders = [];
    public Dictionary<string, string> Cameras = [];

    /// <summary>The posture for each task of a character. The last one applies to all further tasks.</summary>
    public List<string> Postures = [];
    public List<int> FirstPrices = [];

    /// <summary>
    /// The average price of the second character's tasks, its increase for each further character, and its maximum. A task's price is this
    /// average multiplied by the task's value in <see cref="PriceShares"/>.
    /// </summary>
    public int SecondPrice,
        MorePriceACharacter,
        HighestPrice;
    public List<float> PriceShares = [];
    public List<PlannedReward> Rewards = [];

    public static MakeoverTaskPlan Load() => BuiltInConfigFiles.Load<MakeoverTaskPlan>("default_meta_task_config") ?? new();

    public List<string> GetTaskNamesInOrder(int characterLevel) => Orders[(characterLevel - 1) % Orders.Count];

    public MakeoverTasksConfig CreateTasksConfig()
    {
        var config = new MakeoverTasksConfig();
        for (var level = 1; level <= Characters; level++)
        {
            foreach (var (taskIndex, name) in GetTaskNamesInOrder(level).Index())
            {
                var task = CreateTask(level, taskIndex, name);
                config.MainMetaTaskData.MetaTasks.Add(task);
                if (FindRewardOfTask(task) is { } reward)
                    config.MetaCharacterRewardList.Add(reward);
            }
        }
        return config;
    }

    private MakeoverTaskRewardConfig? FindRewardOfTask(MakeoverTask task)
    {
        var plannedReward = Rewards.FindLast(reward => reward.TaskNo == task.TaskNo && reward.FromCharacter <= task.Level);
        if (plannedReward == null)
            return null;
        return new()
        {
            CharacterLevel = task.Level,
            TaskNo = task.TaskNo,
            MetaCharacterReward = plannedReward.CreateReward(task.Level),
        };
    }

    private MakeoverTask CreateTask(int characterLevel, int taskIndex, string name)
    {
        var taskNo = taskIndex + 1;
        var stageWithOnlyThisTask = taskNo;
        return new()
        {
            Level = characterLevel,
            TaskNo = taskNo,
            Precondition = stageWithOnlyThisTask,
            TaskName = name,
            Camera = Cameras.GetValueOrDefault(name, "Clothes"),
            Posture = Postures[Math.Min(taskIndex, Postures.Count - 1)],
            CoinAmount = CalculateTaskPrice(characterLevel, taskIndex),
        };
    }

    private int CalculateTaskPrice(int characterLevel, int taskIndex)
    {
        if (characterLevel == 1)
            return FirstPrices[taskIndex];
        var averagePrice = Math.Min(SecondPrice + MorePriceACharacter * (characterLevel - 2), HighestPrice);
        return PriceRoundingStep * Maths.RoundToInt(averagePrice * PriceShares[taskIndex] / PriceRoundingStep);
    }

    /// <summary>
    /// The reward for completing a task, for all characters from <see cref="FromCharacter"/> on. The characters get the boosters in turn.
    /// </summary>
    public sealed class PlannedReward
    {
        public int TaskNo,
            FromCharacter,
            Energy,
            Gems;
        public List<int> Boosters = [];

        public CombinedReward CreateReward(int characterLevel)
        {
            List<ConfiguredCurrencyReward> currencies = [];
            AddCurrency(CollectableType.Energy, Energy);
            AddCurrency(CollectableType.Gem, Gems);
            List<ConfiguredBoosterReward> boosters = [];
            if (Boosters.Count > 0)
            {
                boosters.Add(
                    new()
                    {
                        Id = Boosters[characterLevel % Boosters.Count],
                        Quantity = 1,
                        Sorting = currencies.Count + 1,
                    }
                );
            }
            return new() { Collectables = currencies, Boosters = boosters };

            void AddCurrency(CollectableType currency, int amount)
            {
                if (amount > 0)
                    currencies.Add(
                        new()
                        {
                            Id = (int)currency,
                            Quantity = amount,
                            Sorting = currencies.Count + 1,
                        }
                    );
            }
        }
    }
}
