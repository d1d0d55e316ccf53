/*
 * Checks how customer tasks are generated: which item sets and how many goals they ask for, how
 * well they keep to a gem range, and how an item's gem price follows from taps, refills and held
 * items. Tests that need a game call StartAtLevel first and then build a generator on that state.
 * GenerateTask and GenerateTasksAtPlayerLevel11 return finished tasks, whose goals are compared
 * with the configuration. The price tests pass item codes to AssertGemPriceOfItem with a price
 * worked out from rates per tap. Some tests edit the live configuration or the saved tasks, and
 * must do so before they generate.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskContentGeneratorTests() : GeneratedTaskTestBase(developer: true)
{
    private const float PriceRangeWideningPerStep = 0.1f;

    /// <summary>
    /// Reads the current board, so StartAtLevel must have run before. GenerateTask makes a new
    /// generator for each call, so whatever has to last from task to task, such as the rest of a
    /// series of goal counts, must be in the saved tasks.
    /// </summary>
    private TaskGenerator CreateGenerator() => new(Game.Board.PlayerSave, Game.Board.BoardData, Handler.TaskGenerationConfig);

    /// <summary>
    /// An empty string gives an empty list, which the price tests use for a player without items.
    /// </summary>
    private static List<ItemInfo> ParseItems(string items) =>
        [.. items.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(ItemKeyConverter.ParseItemInfo)];

    /// <summary>The gem values apply to a player who has none of the items.</summary>
    private CustomerTask? GenerateTask(float minGemValue, float maxGemValue, List<int>? excludedSetIds = null) =>
        CreateGenerator()
            .GenerateTask(
                new(minGemValue, maxGemValue, PriceRangeWideningPerStep, "test", [], JustCompletedTask: null)
                {
                    ItemSetIdsBeingIntroduced = excludedSetIds ?? [],
                }
            );

    [Fact]
    public void GeneratedTasksAreNearlyAlwaysInTheirGemRangeAndOtherwiseLogWhyNot()
    {
        var tasksInRange = 0;
        // The log is read inside the loop because the iterator clears it before it generates the
        // next task. Collecting the tasks in a list first would leave only the messages of the
        // last one.
        foreach (var (slot, task) in GenerateTasksAtPlayerLevel11())
            if (slot.GemMin <= task.GemValue && task.GemValue <= slot.GemMax)
                tasksInRange++;
            else
                Assert.Contains(Game.LogMessages, line => line.Contains("range expanded") || line.Contains("Last resort selected"));
        // 0.95 * 500 = 475, so the test fails from the 26th task outside its range.
        Assert.InRange(tasksInRange, 0.95 * GeneratedTaskCount, GeneratedTaskCount);
    }

    [Fact]
    public void GeneratedTasksAskForAllItemSetsThatCanBeSpawnedAndForNoOthers()
    {
        var wantedSets = new HashSet<int>();
        foreach (var (_, task) in GenerateTasksAtPlayerLevel11())
            wantedSets.UnionWith(task.SplitIntoSingleItemGoals().Select(goal => goal.ItemSet));
        // No task asks for coffee, because coffee is itself a spawner.
        int[] spawners = [MakeupBagSetId, SportsBagSetId, GiftBoxSetId, ItemSetIDs.SewingMachine];
        // The left side keeps duplicates while the right side is a set, so the spawners must not
        // share an item set. The 500 tasks have to be enough for even the rarest set to turn up.
        Assert.Equal(
            spawners.SelectMany(spawner => CurrentGame.ItemChains.FindChainVersionOfSpawner(spawner)!.SpawnedItemSetIds).Order(),
            wantedSets.Order()
        );
    }

    [Fact]
    public void GeneratedTaskHasOneToThreeGoalsAndAllRewardsAndDiffersFromOpenTasksAndTheLastOne()
    {
        CustomerTask? last = null;
        foreach (var (_, task) in GenerateTasksAtPlayerLevel11())
        {
            Assert.InRange(task.SplitIntoSingleItemGoals().Count, 1, 3);
            Assert.True(task is { CoinReward: > 0, XP: > 0, SeasonPoint: > 0 });
            // Tasks are compared by their goals, so one with other rewards but the same goals
            // counts as a repeat. In the first round an empty task stands in for the last one.
            Assert.DoesNotContain(
                PlayerLevelLog.DescribeGoals(task),
                TasksInSlots.Append(last ?? new()).Select(PlayerLevelLog.DescribeGoals)
            );
            last = task;
        }
    }

    /// <summary>
    /// The generator has to use up its retries here, but must still return a task.
    /// </summary>
    private CustomerTask GenerateTaskWithImpossibleGemRange() => GenerateTask(90_000, 99_000)!;

    private const int GeneratedTaskCount = 500;

    /// <summary>When a task is returned, the log contains only its messages.</summary>
    private IEnumerable<(TaskSlotConfig Slot, CustomerTask Task)> GenerateTasksAtPlayerLevel11()
    {
        StartAtLevel(
            11,
            SportsBagLevel4,
            WishingTreeLevel4,
            GiftLevel2,
            SewingBoxLevel4,
            SewingMachineLevel1,
            CoffeeMachineLevel6,
            MakeupLevel4,
            SportswearLevel3
        );
        var generator = CreateGenerator();
        CustomerTask? last = null;
        // Runs lazily: a task is generated only when the caller asks for it, so the caller's
        // checks take place between two rounds.
        for (int i = 0; i < GeneratedTaskCount; i++)
        {
            // Takes the first three slot types in turn, so the config needs at least three. Round
            // 4, for example, uses index 1.
            var slot = Handler.Tier!.Config.TaskTypes![i % 3];
            Game.LogMessages.Clear();
            // The argument is read before the assignment, so it is still the task of the round
            // before, or null in the first round.
            last = generator.GenerateTask(new(slot.GemMin, slot.GemMax, PriceRangeWideningPerStep, "test", SavedTasks.ActiveTasks, last))!;
            yield return (slot, last);
        }
    }

    private const float GemCostPerTap = 0.4f;

    /// <summary>The average number of items of level 1.</summary>
    private const float MakeupItemsPerTap = 0.62f;

    /// <summary>
    /// Makeup4 is worth 2 * 2 * 2 = 8 items of level 1. They take 8 / 0.62 = 12.9 taps, which cost
    /// 5.16 gems, and 12.9 / 60 of a refill, which costs 1.08 gems: 6.24 in total.
    /// </summary>
    [Fact]
    public void ItemPriceConsistsOfTheTapsAndTheRefillsOfItsSpawner()
    {
        StartWithManySpawners();
        const int MakeupOfLevel1 = 8;
        AssertGemPriceOfItem(
            MakeupLevel4,
            heldItems: "",
            GetGemPriceOfTaps(MakeupOfLevel1 / MakeupItemsPerTap, gemsPerRefill: 5, tapsPerRefill: 60),
            expectedUsedItemCount: 0
        );
    }

    /// <summary>
    /// Held items count by their worth in items of level 1, which doubles with each level, and only
    /// until nothing is missing. In the last case Makeup3 needs a worth of 4, which two Makeup2
    /// cover, so the third Makeup2 and the Makeup1 stay unused.
    /// </summary>
    [Fact]
    public void ItemPriceFallsWithTheItemsThatThePlayerAlreadyHas()
    {
        StartWithManySpawners();
        // The held Makeup4 is the wanted item itself, so Makeup3 is not used.
        AssertGemPriceOfItem(MakeupLevel4, heldItems: $"{MakeupLevel4} {MakeupLevel3}", expectedGems: 0, expectedUsedItemCount: 1);
        // Makeup4 consists of eight items of level 1. The player has four of them as Makeup3 and one as Makeup1.
        const int MissingMakeupOfLevel1 = 8 - 4 - 1;
        // Makeup5 is above the wanted level and Hair2 belongs to another set, so neither lowers
        // the price. The three missing items take 4.84 taps and cost 2.34 gems with their share of
        // a refill.
        AssertGemPriceOfItem(
            MakeupLevel4,
            heldItems: $"{MakeupLevel3} {MakeupLevel1} {MakeupLevel5} {HairLevel2}",
            GetGemPriceOfTaps(MissingMakeupOfLevel1 / MakeupItemsPerTap, gemsPerRefill: 5, tapsPerRefill: 60),
            expectedUsedItemCount: 2
        );
        // Two of the items of level 2 are enough.
        AssertGemPriceOfItem(
            MakeupLevel3,
            heldItems: $"{MakeupLevel2} {MakeupLevel1} {MakeupLevel2} {MakeupLevel2}",
            expectedGems: 0,
            expectedUsedItemCount: 2
        );
    }

    /// <summary>The camera gives photos without a tap.</summary>
    [Fact]
    public void ItemPriceConsistsOnlyOfTheRefillsIfTheSpawnerNeedsNoTaps()
    {
        StartWithManySpawners();
        // Photos3 is worth four photos of level 1. With an average worth of 1.25 this takes 3.2
        // photos, or 0.53 refills, which cost 4.27 gems.
        const int NeededPhotosOfLevel1 = 4,
            PhotosPerRefill = 6,
            GemsPerRefill = 8;
        // A quarter of the photos have level 2.
        const float AverageWorthOfPhoto = 0.75f + 0.25f * 2,
            NeededRefills = NeededPhotosOfLevel1 / AverageWorthOfPhoto / PhotosPerRefill;
        AssertGemPriceOfItem(PhotosLevel3, heldItems: "", NeededRefills * GemsPerRefill, expectedUsedItemCount: 0);
    }

    /// <summary>The wishing tree gives parts. 16 parts merge to a gift box, which gives 12 toys.</summary>
    [Fact]
    public void TheGemPriceOfAToyIncludesThePriceOfMissingGiftBoxes()
    {
        StartWithManySpawners();
        // Toy5 is worth 16 toys of level 1, which take 16 / 1.9 = 8.42 taps. These use up 0.70 of
        // a gift box, so 11.23 parts are needed. The price counts this share and is not rounded up
        // to a whole box.
        const int ToysOfLevel1 = 16,
            TapsPerGiftBox = 12,
            PartsPerGiftBox = 16,
            PartsInGift3 = 4;
        const float ToysPerTap = 1.9f,
            TapsOnGiftBoxes = ToysOfLevel1 / ToysPerTap,
            NeededParts = TapsOnGiftBoxes / TapsPerGiftBox * PartsPerGiftBox;
        AssertGemPriceOfItem(
            ToyLevel5,
            heldItems: "",
            TapsOnGiftBoxes * GemCostPerTap + GetPriceOfParts(NeededParts),
            expectedUsedItemCount: 0
        );
        // Gift3 is not yet a gift box but saves 4 of the 11.23 parts, so the price falls from 7.79
        // to 6.22 gems. The taps on the gift boxes cost the same as before.
        AssertGemPriceOfItem(
            ToyLevel5,
            heldItems: GiftLevel3,
            TapsOnGiftBoxes * GemCostPerTap + GetPriceOfParts(NeededParts - PartsInGift3),
            expectedUsedItemCount: 1
        );

        static float GetPriceOfParts(float parts)
        {
            const float PartsPerTap = 1.65f;
            return GetGemPriceOfTaps(parts / PartsPerTap, gemsPerRefill: 6, tapsPerRefill: 24);
        }
    }

    /// <summary>The vending machine gives 4 sweets for each token from the pouch.</summary>
    [Fact]
    public void TheGemPriceOfASweetIncludesThePriceOfMissingTokens()
    {
        StartWithManySpawners();
        // Two spawners form a chain: 4 / 0.75 = 5.33 taps on the machine use 1.33 tokens, which
        // take 1.21 taps on the pouch.
        const int SweetsOfLevel1 = 4,
            TapsPerToken = 4;
        const float SweetsPerTap = 0.75f,
            TokensPerTap = 1.1f,
            TapsOnMachine = SweetsOfLevel1 / SweetsPerTap,
            TapsOnPouch = TapsOnMachine / TapsPerToken / TokensPerTap;
        // The 1.21 taps cost 0.48 gems and their share of a refill 0.61. With 2.13 gems for the
        // taps on the machine, the sweets cost 3.22.
        var priceOfTokens = GetGemPriceOfTaps(TapsOnPouch, gemsPerRefill: 6, tapsPerRefill: 12);
        AssertGemPriceOfItem(SweetsLevel3, heldItems: "", TapsOnMachine * GemCostPerTap + priceOfTokens, expectedUsedItemCount: 0);
        // A token of level 3 is worth four tokens.
        AssertGemPriceOfItem(SweetsLevel3, heldItems: TokenLevel3, TapsOnMachine * GemCostPerTap, expectedUsedItemCount: 1);
    }

    /// <summary>The sewing machine gives 14 items and must then be built again.</summary>
    [Fact]
    public void TheGemPriceOfClothesIncludesThePriceOfRebuildingTheSewingMachine()
    {
        StartWithManySpawners();
        // Clothes5 takes 16 / 1.05 = 15.24 taps, 1.24 more than one machine allows. The second
        // machine is charged only for the share 1.24 / 14 = 0.09, so 2.09 sewing items are needed.
        const int ClothesOfLevel1 = 16,
            TapsPerMachine = 14,
            SewingItemsForWholeMachine = 2,
            SewingItemsForPartlyUsedMachine = 1;
        const float SewingItemsPerTap = 0.35f,
            TapsOnMachine = ClothesOfLevel1 / ClothingItemsPerTap,
            UsedShareOfSecondMachine = TapsOnMachine / TapsPerMachine - 1,
            // Only the most expensive item that builds a machine counts.
            SewingItems = SewingItemsForWholeMachine + UsedShareOfSecondMachine * SewingItemsForPartlyUsedMachine;
        // The sewing items take 5.97 taps, which cost 3.22 gems with their refills. The taps on
        // the machine add 6.10, which makes 9.31.
        var priceOfSewingItems = GetGemPriceOfTaps(SewingItems / SewingItemsPerTap, gemsPerRefill: 5, tapsPerRefill: 36);
        AssertGemPriceOfItem(ClothesLevel5, heldItems: "", TapsOnMachine * GemCostPerTap + priceOfSewingItems, expectedUsedItemCount: 0);
    }

    /// <summary>Without this limit, clothes of level 15 would need more than a thousand sewing machines.</summary>
    [Fact]
    public void TheGemPriceOfClothesIncludesThePriceOfAtMostTenSewingMachines()
    {
        StartWithManySpawners();
        var generator = CreateGenerator();
        // Clothes16 needs twice as many taps as Clothes15, so the price of the machines can be
        // equal only if the limit applies to both. The tolerance leaves room for float rounding in
        // prices of several thousand gems.
        Assert.Equal(GetPriceOfMachines(15), GetPriceOfMachines(16), 0.1f);

        // Subtracts the cost of the taps on the machines, so that only the price of building them
        // is left. For level 15 these are 2^14 / 1.05 = 15,604 taps.
        float GetPriceOfMachines(int level) =>
            generator.Prices.GetGemPriceIgnoringOwnedItems(ClothesSetId, level)
            - MathF.Pow(2, level - 1) / ClothingItemsPerTap * GemCostPerTap;
    }

    private const float ClothingItemsPerTap = 1.05f;

    /// <summary>
    /// Must run before CreateGenerator, which reads the board set up here. The expected prices
    /// belong to these spawners, so a change of their levels may need other rates in the tests.
    /// </summary>
    private void StartWithManySpawners() =>
        StartAtLevel(11, WishingTreeLevel4, SewingBoxLevel4, SewingMachineLevel1, TokenPouchLevel1, VendingMachineLevel1, CameraLevel6);

    /// <summary>
    /// Refills count in proportion, not as whole ones: 12 taps at 6 gems per refill of 24 taps cost
    /// 4.8 + 3 = 7.8 gems.
    /// </summary>
    private static float GetGemPriceOfTaps(float tapCount, float gemsPerRefill, float tapsPerRefill) =>
        tapCount * GemCostPerTap + tapCount / tapsPerRefill * gemsPerRefill;

    /// <param name="heldItems">The items that the player already has.</param>
    /// <param name="expectedUsedItemCount">The number of held items that make the item cheaper.</param>
    private void AssertGemPriceOfItem(string item, string heldItems, float expectedGems, int expectedUsedItemCount)
    {
        var (wanted, pool, generator) = (ParseItems(item)[0], ParseItems(heldItems), CreateGenerator());
        float fullPrice = generator.Prices.GetGemPriceIgnoringOwnedItems(wanted.SetID, wanted.Level);
        float price = generator.Prices.CalculateGemPriceReducedByOwnedItems(wanted.SetID, wanted.Level, fullPrice, pool, out var used);

        Assert.Equal(expectedGems, price, 0.01f);
        Assert.Equal(expectedUsedItemCount, used.Count);
        // The calculation must not remove used items from the pool, but report them in a list of
        // their own. Parsing the codes again gives a fresh list to compare with.
        Assert.Equal(ParseItems(heldItems), pool);
        // Nothing can lower the price here, so both prices must be equal without any tolerance.
        if (heldItems == "")
            Assert.Equal(fullPrice, price);
    }

    [Fact]
    public void ImpossibleGemRangeResultsInATaskForOneOfTheMostExpensiveItems()
    {
        const int HighestItemLevel = 9;
        StartAtLevel(6);

        var task = GenerateTaskWithImpossibleGemRange();

        var goal = Assert.Single(task.SplitIntoSingleItemGoals());
        Assert.True(goal.ItemSet is MakeupSetId or HairSetId);
        // Level 8 passes too, because the task may ask for one of the most expensive items and not
        // just for the top one.
        Assert.InRange(goal.ItemLevel, HighestItemLevel - 1, HighestItemLevel);
        Assert.Contains(Game.LogMessages, line => line.Contains("after 50 total retries"));
    }

    [Fact]
    public void AGeneratedTaskSavesThePlayersSkillRatingTiersForXpAndForTasks()
    {
        StartAtLevel(6);
        // The XP rating belongs to a high tier, and the task rating to a low one.
        SavedTasks.SetSkillRatings(xpRating: 1500, taskRating: 100);
        var task = GenerateTask(1, 500)!;
        // Compares only the order of the tiers, so the test does not depend on their exact limits.
        // If one rating served for both, the tiers would be equal and the test would fail.
        Assert.True(task.GeneratedAtTaskTier < task.GeneratedAtXpTier);
    }

    [Fact]
    public void NoTaskIsGeneratedIfIntroTasksReserveAllAvailableItemSets()
    {
        StartAtLevel(6);
        // Makeup and hair are the only sets available here, so nothing is left to ask for. Unlike
        // an impossible gem range, this gives null and no substitute.
        Assert.Null(GenerateTask(5, 10, excludedSetIds: [MakeupSetId, HairSetId]));
    }

    [Fact]
    public void ItemsOfASpawnerInTheInventoryCountAsAvailable()
    {
        StartAtLevel(6);
        Game.Board.PlayerSave.Inventory.AddToInventory(ItemEntityFactory.Create(new(SportsBagSetId, 4), "DP"));
        var sets = new TaskItemSetFinder(Game.Board.PlayerSave, Game.Board.BoardData).GetMaxLevelsByItemSetId([]).Keys;
        Assert.Equal([MakeupSetId, HairSetId, SportswearSetId, SportsGearSetId], sets.Order());
    }

    [Fact]
    public void TasksHaveEachNumberOfGoalsAsOftenAsConfiguredEvenAfterARestart()
    {
        // The restart falls within a series. The configured frequencies must add up to at least 4,
        // or the second call would get a negative count.
        const int TasksBeforeRestart = 4;
        StartAtLevel(6, SportsBagLevel4, BathroomSpawnerLevel4);
        // Begins a new series, in which each number of goals occurs as often as configured.
        SavedTasks.ItemCountBagRemaining = null;
        var frequencies = Handler.Tier!.LevelConfig.ItemCountBag!.Dict;

        var goalCounts = GenerateTasksAndCountGoals(TasksBeforeRestart);
        // The rest of the series is kept in the saved tasks, so they are saved before the restart.
        Game.Board.SavePlayerData();
        RestartOnBoard();
        goalCounts.AddRange(GenerateTasksAndCountGoals(frequencies.Values.Sum() - TasksBeforeRestart));

        // Sorting before CountBy puts the pairs in the same order as the sorted config. A
        // configured frequency of zero would have no counterpart and make the test fail.
        Assert.Equal(frequencies.OrderBy(entry => entry.Key), goalCounts.Order().CountBy(count => count));

        List<int> GenerateTasksAndCountGoals(int count) =>
            [.. Enumerable.Range(0, count).Select(_ => GenerateTask(1, 500)!.SplitIntoSingleItemGoals().Count)];
    }

    /// <summary>New item chains have replaced the configured ones at level 20.</summary>
    [Theory]
    [InlineData(6, SportsBagLevel4, BathroomSpawnerLevel4)]
    [InlineData(PlayerLevelWithReplacedItemChains, StageTrunkLevel5, BeachBagLevel5)]
    public void TasksAskForEachItemSetAsOftenAsConfigured(int level, params string[] spawners)
    {
        StartAtLevel(level, spawners);
        var setFrequencies = ConfigureTasksAndGetItemSetFrequencies();

        // 1 + 5 + 2 = 8 goals are one whole series, so the sets must occur exactly that often, in
        // whatever order.
        var wantedSets = GenerateGoals(setFrequencies.Values.Sum()).ConvertAll(goal => goal.ItemSet);

        // At level 20 the goals have the ids of the replacing sets, while the frequencies are
        // configured for the first ones. Mapping the ids back lets one table serve both levels.
        Assert.Equal(
            setFrequencies.OrderBy(entry => entry.Key),
            wantedSets.Select(ItemChainManager.GetSetIdInFirstChainVersion).Order().CountBy(set => set)
        );
        const int FirstIdOfReplacingSets = 100_000;
        Assert.All(wantedSets, set => Assert.Equal(level == PlayerLevelWithReplacedItemChains, set > FirstIdOfReplacingSets));
    }

    private const int PlayerLevelWithReplacedItemChains = 20;

    /// <summary>With double energy, spawners give no items of the lowest levels.</summary>
    [Theory]
    [InlineData(6, SportsBagLevel4, BathroomSpawnerLevel4)]
    [InlineData(PlayerLevelWithReplacedItemChains, StageTrunkLevel5, BeachBagLevel5)]
    public void TasksAskForNoItemsBelowTheMinLevelOfTheEnergyMultiplier(int level, params string[] spawners)
    {
        StartAtLevel(level, spawners);
        var setFrequencies = ConfigureTasksAndGetItemSetFrequencies();
        // The minimum must be configured for the item sets that tasks ask for at this level.
        var wantedSets = GenerateGoals(setFrequencies.Values.Sum()).ConvertAll(goal => goal.ItemSet);
        CurrentGame.EnergyMultiplier.Entity!.Multiplier = 2;

        // Even if the configured minimum is zero, items have at least level 1.
        foreach (var minLevel in (int[])[4, 0])
        {
            var minLevels = wantedSets.ConvertAll(set => new ItemSetWithMinItemLevel { SetId = set, MinLevel = minLevel });
            Handler.TaskGenerationConfig.EnergyMultiplierMinLevels = [new() { Multiplier = 2, MinLevels = [.. minLevels] }];
            // 16 goals are two whole series of eight, so each set is checked. The allowed levels
            // are 4 to 9 in the first round and 1 to 9 in the second.
            Assert.All(GenerateGoals(16), goal => Assert.InRange(goal.ItemLevel, Math.Max(1, minLevel), 9));
        }
    }

    /// <returns>How often the tasks ask for each item set.</returns>
    private Dictionary<int, int> ConfigureTasksAndGetItemSetFrequencies()
    {
        // A series that has begun would go on with the old frequencies. Null makes the next task
        // begin a new one from the dictionaries changed below.
        SavedTasks.ItemCountBagRemaining = SavedTasks.ItemSetBagRemaining = null;
        // This is the dictionary of the live config, not a copy. With 1 as its only key, each task
        // has one goal, on which GenerateGoals relies.
        var goalCounts = Handler.Tier!.LevelConfig.ItemCountBag!.Dict;
        goalCounts.Clear();
        goalCounts[1] = 1;
        var setFrequencies = Handler.Tier!.LevelConfig.ItemSetBag!.Dict;
        setFrequencies.Clear();
        (setFrequencies[MakeupSetId], setFrequencies[HairSetId], setFrequencies[SportswearSetId]) = (1, 5, 2);
        // Callers get the dictionary that the config itself uses, so they should only read it.
        return setFrequencies;
    }

    private List<TaskGoal> GenerateGoals(int count) =>
        [.. Enumerable.Range(0, count).Select(_ => GenerateTask(0, 5000)!.SplitIntoSingleItemGoals()[0])];

    [Fact]
    public void ItemsThatOpenTasksNeedAreNotAvailableForNewTasks()
    {
        // Sportswear5 stays free because it is above the wanted level 4. Levels 1 and 3 are
        // reserved although together they are worth only 5 of the 8 needed items of level 1.
        StartAtLevel(6, MakeupLevel1, MakeupLevel1, MakeupLevel3, SportswearLevel1, SportswearLevel3, SportswearLevel5, HairLevel2);
        SavedTasks.ActiveTasks = [new() { Goals = [new(MakeupSetId, 3, 1), new(SportswearSetId, 4, 1)] }];
        // The first goal needs Makeup3, and the second needs sportswear of levels 1 and 3.
        Assert.Equal(
            ParseItems($"{MakeupLevel1} {MakeupLevel1} {SportswearLevel5} {HairLevel2}"),
            new UnneededItemFinder(Game.Board.PlayerSave)
                .GetItemsNotNeededByTasks()
                .Where(item => item.SetID is MakeupSetId or HairSetId or SportswearSetId)
        );
    }

    [Fact]
    public void OnlyTheMostExpensiveSetOfEachSpawnerCountsForTheGemPriceOfATask()
    {
        const int Spawner = 5;
        const int UnknownSpawner = 0;
        var task = new TaskItemCombination([
            CreateGoal(HairSetId, Spawner, price: 10),
            CreateGoal(HairSetId, Spawner, price: 4),
            CreateGoal(BathSetId, Spawner, price: 9),
            CreateGoal(ToySetId, UnknownSpawner, price: 3),
        ]);
        // Goals of the same set are added up before the sets of a spawner are compared: hair with
        // 14 beats bath with 9, which then costs nothing. The toy has no known spawner, so its 3
        // gems are added in full.
        Assert.Equal(10 + 4 + 3, task.GemPriceReducedByOwnedItems);

        static TaskItemCandidate CreateGoal(int set, int spawner, float price) => new(set, 1, price, price, spawner, []);
    }

    /// <summary>
    /// The cumulative shares are 0.25, 0.75 and 1. A number equal to a limit still picks the set
    /// that ends there, so 0.25 gives makeup and 1 the last set.
    /// </summary>
    [Theory]
    [InlineData(0, MakeupSetId)]
    [InlineData(0.25f, MakeupSetId)]
    [InlineData(0.26f, HairSetId)]
    [InlineData(1, SportswearSetId)]
    public void WeightedPickTakesTheFirstSetWhoseCumulativeShareReachesTheRandomNumber(float randomNumber, int pickedSet)
    {
        // The shares are a quarter, a half and a quarter.
        var weights = new OrderedDictionary<int, float>([new(MakeupSetId, 1), new(HairSetId, 2), new(SportswearSetId, 1)]);
        // The shares are added up in the order of the entries, so this order matters. The weights
        // need not add up to 1; here their sum is 4.
        Assert.Equal(pickedSet, TaskItemCombiner.PickItemSetByWeight(weights, randomNumber));
    }

    [Fact]
    public void DebugPopupOfDevelopersExplainsHowEachTaskWasGenerated()
    {
        StartAtLevel(6);
        // The popup is meant for developers, so this test depends on the developer flag that the
        // class passes to its base.
        Game.PressKey(Key.F3);
        Game.RunFor(1);

        string text = PopupManager.FindPopupInTopLayer<TaskDebugPopup>()!.ContentText.Text;
        Assert.All(TasksInSlots, task => Assert.Contains($"#{task.TaskNo} [L6] ({task.Difficulty})", text));
        Assert.Contains("Gen: Trigger=", text);
    }
}
