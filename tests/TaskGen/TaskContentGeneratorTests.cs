using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskContentGeneratorTests() : GeneratedTaskTestBase(developer: true)
{
    private TaskContentGenerator CreateGenerator() => new(Game.Board.BoardEntity, Game.Board.BoardData, Handler.Config!);

    private static List<ItemInfo> ParseItems(string items) =>
        [.. items.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(ItemKeyParser.ParseItemInfo)];

    /// <summary>Generates a task whose items are worth this many gems to a player without any of them.</summary>
    private BoardTaskItem? GenerateTask(float minGems, float maxGems, List<int>? excludedSetIds = null) =>
        CreateGenerator()
            .GenerateTask(minGems, maxGems, [], excludedSetIds ?? [], taskSource: null, generationReason: null, 0.1f, completedTask: null);

    [Fact]
    public void GeneratedTasksAreInTheirGemRangeOrLogWhyNotAndAskOnlyForItemsThatCanBeSpawned()
    {
        StartAtLevel(11, SportsBag4, WishingTree4, Gift2, SewingBox4, SewingMachine1, CoffeeMachine6, Makeup4, Sportswear3);
        var (generator, wantedSets, tasksInRange) = (CreateGenerator(), new HashSet<int>(), 0);
        BoardTaskItem? last = null;
        const int TaskCount = 500;
        for (int i = 0; i < TaskCount; i++)
        {
            var model = Handler.CurrentTierConfig!.TaskTypes![i % 3];
            Game.LogMessages.Clear();
            var task = generator.GenerateTask(model.GemMin, model.GemMax, SavedTasks.ActiveTasks, [], "test", "test", 0.1f, last)!;

            if (model.GemMin <= task.GemValue && task.GemValue <= model.GemMax)
                tasksInRange++;
            else
                Assert.Contains(Game.LogMessages, line => line.Contains("range expanded") || line.Contains("Last resort selected"));
            Assert.DoesNotContain(LevelLog.DescribeGoals(task), SlotTasks.Append(last ?? new()).Select(LevelLog.DescribeGoals));
            Assert.True(task is { CoinReward: > 0, XP: > 0, SeasonPoint: > 0 });
            Assert.InRange(task.GetSingleItemGoals().Count, 1, 3);
            wantedSets.UnionWith(task.GetSingleItemGoals().Select(goal => goal.ItemSet));
            last = task;
        }

        Assert.InRange(tasksInRange, 0.95 * TaskCount, TaskCount);
        Assert.Equal([MakeupSetId, HairSetId, SportswearSetId, SportsGearSetId, ToySetId, ClothesSetId, ShoeSetId], wantedSets.Order());
    }

    [Fact]
    public void ItemPriceDependsOnItsSpawnerAndOnWhatThePlayerAlreadyHas()
    {
        StartAtLevel(11, WishingTree4, SewingBox4, SewingMachine1, TokenPouch1, VendingMachine1, Camera6);
        var generator = CreateGenerator();
        // Each tap costs one energy, which is worth 0.4 gems, and a share of the price for refilling the spawner.
        static float Taps(float taps, float refillGems, float capacity) => taps * 0.4f + taps / capacity * refillGems;
        // An item of level 4 takes 8 items of level 1, one of level 5 takes 16. They are divided by the number that one tap gives on average.
        (string Item, string HeldItems, float Gems, int UsedCount)[] cases =
        [
            // The make-up bag costs energy.
            (Makeup4, "", Taps(8 / 0.62f, 5, 60), 0),
            (Makeup4, $"{Makeup4} {Makeup3}", 0, 1),
            (Makeup4, $"{Makeup3} {Makeup1} {Makeup5} {Hair2}", Taps(3 / 0.62f, 5, 60), 2),
            (Makeup3, $"{Makeup2} {Makeup1} {Makeup2} {Makeup2}", 0, 2),
            // The camera gives items without a tap, so only its refills cost something.
            (Photos3, "", 4 / 1.25f / 6 * 8, 0),
            // A gift box gives 12 toys and is merged from 16 parts, which the wishing tree gives.
            (Toy5, "", 16 / 1.9f * 0.4f + Taps(16 * (16 / 1.9f / 12) / 1.65f, 6, 24), 0),
            (Toy5, Gift3, 16 / 1.9f * 0.4f + Taps((16 * (16 / 1.9f / 12) - 4) / 1.65f, 6, 24), 1),
            // The vending machine gives 4 items for each token of the pouch.
            (Sweets3, "", 4 / 0.75f * 0.4f + Taps(4 / 0.75f / 4 / 1.1f, 6, 12), 0),
            (Sweets3, Token3, 4 / 0.75f * 0.4f, 1),
            // The sewing machine gives 14 items, and then must be built again with items of the sewing box.
            (Clothes5, "", 16 / 1.05f * 0.4f + Taps((16 / 1.05f / 14 - 1) / 0.35f + 2 / 0.35f, 5, 36), 0),
        ];
        foreach (var (item, held, gems, usedCount) in cases)
        {
            var (wanted, pool) = (ParseItems(item)[0], ParseItems(held));
            float nominal = generator.GetFullGemPrice(wanted.SetID, wanted.Level);
            float real = generator.CalculateRemainingGemPrice(wanted.SetID, wanted.Level, nominal, pool, out var used);

            Assert.True(
                Math.Abs(real - gems) < 0.01 && used.Count == usedCount,
                $"{item} with [{held}] costs {real} and uses {used.Count}"
            );
            Assert.Equal(ParseItems(held), pool);
            Assert.True(held != "" || nominal == real);
        }

        // From level 15 on, more than a thousand machines would be needed. The price then contains only ten.
        float GetMachinePrice(int level) => generator.GetFullGemPrice(ClothesSetId, level) - MathF.Pow(2, level - 1) / 1.05f * 0.4f;
        Assert.Equal(GetMachinePrice(15), GetMachinePrice(16), 0.1f);
    }

    [Fact]
    public void ImpossibleGemRangeResultsInATaskForOneOfTheMostExpensiveItems()
    {
        StartAtLevel(6);
        SavedTasks.SetActiveRatings(xpRating: 1500, taskRating: 100);

        var task = GenerateTask(90_000, 99_000)!;

        // A single make-up or hair item of level 8 or 9.
        Assert.Matches("^1[12]_[89]$", LevelLog.DescribeGoals(task));
        Assert.Contains(Game.LogMessages, line => line.Contains("after 50 total retries"));
        Assert.True(task.GeneratedAtTaskTier < task.GeneratedAtXpTier);
    }

    [Fact]
    public void NoTaskIsGeneratedIfIntroTasksReserveAllAvailableItemSets()
    {
        StartAtLevel(6);
        Assert.Null(GenerateTask(5, 10, excludedSetIds: [MakeupSetId, HairSetId]));
    }

    [Fact]
    public void ItemsOfASpawnerInTheBagCountAsAvailable()
    {
        StartAtLevel(6);
        Game.Board.BoardEntity.Inventory.AddToInventory(ItemEntityFactory.Create(new(SportsBagSetId, 4), "DP"));
        var sets = new AvailableItemSetCalculator(Game.Board.BoardEntity, Game.Board.BoardData).GetMaxLevelsByItemSetId(null).Keys;
        Assert.Equal([MakeupSetId, HairSetId, SportswearSetId, SportsGearSetId], sets.Order());
    }

    [Fact]
    public void NumbersOfGoalsAreAsFrequentAsConfiguredEvenAcrossARestart()
    {
        StartAtLevel(6, SportsBag4, BathroomSpawner4);
        SavedTasks.ItemCountBagRemaining = null;
        var frequencies = Handler.CurrentLevelConfig!.ItemCountBag!.Dict;
        List<int> goalCounts = [];
        for (int i = 0; i < frequencies.Values.Sum(); i++)
        {
            goalCounts.Add(GenerateTask(1, 500)!.GetSingleItemGoals().Count);
            if (i == 3)
            {
                Game.Board.Save();
                RestartOnBoard();
            }
        }

        Assert.Equal(frequencies.OrderBy(entry => entry.Key), goalCounts.Order().CountBy(count => count));
    }

    /// <summary>At level 20, new item chains have replaced those that the config names.</summary>
    [Theory]
    [InlineData(6, SportsBag4, BathroomSpawner4)]
    [InlineData(20, StageTrunk5, BeachBag5)]
    public void TasksAskForEachItemSetAsOftenAsConfigured(int level, params string[] spawners)
    {
        StartAtLevel(level, spawners);
        var setFrequencies = UseTasksWithOneGoal();

        var wantedSets = GenerateGoals(setFrequencies.Values.Sum()).ConvertAll(goal => goal.ItemSet);

        Assert.Equal(
            setFrequencies.OrderBy(entry => entry.Key),
            wantedSets.Select(ItemChainManager.GetDefaultSetIDFromArchivedID).Order().CountBy(set => set)
        );
        const int FirstIdOfReplacingSets = 100_000;
        Assert.All(wantedSets, set => Assert.Equal(level == 20, set > FirstIdOfReplacingSets));
    }

    /// <summary>Spawners that use double energy give no items of the lowest levels.</summary>
    [Theory]
    [InlineData(6, SportsBag4, BathroomSpawner4)]
    [InlineData(20, StageTrunk5, BeachBag5)]
    public void TasksAskForNoItemsBelowTheMinLevelOfTheEnergyMultiplier(int level, params string[] spawners)
    {
        StartAtLevel(level, spawners);
        var setFrequencies = UseTasksWithOneGoal();
        var wantedSets = GenerateGoals(setFrequencies.Values.Sum()).ConvertAll(goal => goal.ItemSet);
        CurrentGame.Features!.EnergyMultiplierHandler.Entity!.Multiplier = 2;

        // Even with a minimum of zero, there are no items of level 0.
        foreach (var minLevel in (int[])[4, 0])
        {
            var minLevels = wantedSets.ConvertAll(set => new ItemSetMinLevel { SetId = set, MinLevel = minLevel });
            Handler.Config!.EnergyMultiplierMinLevels = [new() { Multiplier = 2, MinLevels = [.. minLevels] }];
            Assert.All(GenerateGoals(16), goal => Assert.InRange(goal.ItemLevel, Math.Max(1, minLevel), 9));
        }
    }

    /// <summary>Configures tasks with a single goal.</summary>
    /// <returns>How often they ask for each item set.</returns>
    private Dictionary<int, int> UseTasksWithOneGoal()
    {
        SavedTasks.ItemCountBagRemaining = SavedTasks.ItemSetBagRemaining = null;
        var goalCounts = Handler.CurrentLevelConfig!.ItemCountBag!.Dict;
        goalCounts.Clear();
        goalCounts[1] = 1;
        var setFrequencies = Handler.CurrentLevelConfig.ItemSetBag!.Dict;
        setFrequencies.Clear();
        (setFrequencies[MakeupSetId], setFrequencies[HairSetId], setFrequencies[SportswearSetId]) = (1, 5, 2);
        return setFrequencies;
    }

    private List<BoardTaskGoal> GenerateGoals(int count) =>
        [.. Enumerable.Range(0, count).Select(_ => GenerateTask(0, 5000)!.GetSingleItemGoals()[0])];

    [Fact]
    public void ItemsThatOpenTasksNeedAreNotAvailableForNewTasks()
    {
        StartAtLevel(6, Makeup1, Makeup1, Makeup3, Sportswear1, Sportswear3, Sportswear5, Hair2);
        SavedTasks.ActiveTasks = [new() { Goals = [new(MakeupSetId, 3, 1), new(SportswearSetId, 4, 1)] }];
        // The make-up of level 3 meets the first goal, and the sportswear of levels 1 and 3 helps with the second.
        Assert.Equal(
            ParseItems($"{Makeup1} {Makeup1} {Sportswear5} {Hair2}"),
            new PlayerItemAnalyzer(Game.Board.BoardEntity)
                .GetItemsNotNeededByTasks()
                .Where(item => item.SetID is MakeupSetId or HairSetId or SportswearSetId)
        );
    }

    [Fact]
    public void OnlyTheMostExpensiveSetOfEachSpawnerCountsForTheGemPriceOfATask()
    {
        const int Spawner = 5;
        const int UnknownSpawner = 0;
        var task = new TaskCombination([
            CreateGoal(HairSetId, Spawner, price: 10),
            CreateGoal(HairSetId, Spawner, price: 4),
            CreateGoal(BathSetId, Spawner, price: 9),
            CreateGoal(ToySetId, UnknownSpawner, price: 3),
        ]);
        Assert.Equal(10 + 4 + 3, task.RemainingGemPrice);

        static TaskItemCandidate CreateGoal(int set, int spawner, float price) => new(set, 1, price, price, spawner, []);
    }

    [Theory]
    [InlineData(0, MakeupSetId)]
    [InlineData(0.25f, MakeupSetId)]
    [InlineData(0.26f, HairSetId)]
    [InlineData(1, SportswearSetId)]
    public void WeightedPickTakesTheFirstSetWhoseTotalShareReachesTheRandomNumber(float randomNumber, int pickedSet)
    {
        // The shares are a quarter, a half and a quarter.
        var weights = new OrderedDictionary<int, float>([new(MakeupSetId, 1), new(HairSetId, 2), new(SportswearSetId, 1)]);
        Assert.Equal(pickedSet, TaskContentGenerator.PickWeightedSet(weights, randomNumber));
    }

    [Fact]
    public void DebugPopupOfDevelopersExplainsHowEachTaskWasGenerated()
    {
        StartAtLevel(6);
        Game.PressKey(Key.F3);
        Game.RunFor(1);

        string text = PopupManager.FindTopLayerPopup<TaskDebuggerPopup>()!.ContentText.Text;
        Assert.All(SlotTasks, task => Assert.Contains($"#{task.TaskNo} [L6] ({task.Difficulty})", text));
        Assert.Contains("Gen: Trigger=", text);
    }
}
