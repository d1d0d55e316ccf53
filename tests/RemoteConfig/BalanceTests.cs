/*
 * Tests the rules that turn balance values into what a player gets: balance groups, ad limits,
 * update prompts, extra tasks, XP after a change of the level table, and shop packages. Most tests
 * build a small config in code or from short JSON text, so their numbers don't depend on the
 * game's content. Tests with a player start from a new PlayerSave for the main board and change
 * only the fields that matter. The longer checks go through shared helpers, whose constants and
 * expected values have to be changed together.
 */
using Newtonsoft.Json.Linq;
using static RibbonRoom.LevelRewardsConfig;

namespace Tests.RemoteConfigTests;

public sealed class BalanceTests : IDisposable
{
    /// <summary>
    /// The config expresses "no limit" as this plain number and not as null, so code that compares
    /// ad counts needs no special case.
    /// </summary>
    private const int UnlimitedAds = 99_999;

    /// <summary>
    /// xUnit creates the class again for each test case, so each case gets its own engine, and
    /// Dispose ends it afterwards.
    /// </summary>
    private readonly HeadlessEngine _engine = new();

    private static BoardData MainBoardData => BoardDataLoader.LoadMainBoard();

    public void Dispose() => _engine.Dispose();

    /// <summary>
    /// The number is the letter's distance from A, so Z gives 25.
    /// </summary>
    [Theory]
    [InlineData("A", 0)]
    [InlineData("Z", 25)]
    public void TheLetterOfABalanceGroupGivesItsNumber(string letter, int group) =>
        Assert.Equal(group, BalanceConfig.GetBalanceGroupNumber(letter));

    /// <summary>
    /// Lower-case letters are not converted, and a text of two letters is not cut to its first one.
    /// Invalid input gives 26, one more than Z, so it can't be mistaken for a real group.
    /// </summary>
    [Theory]
    [InlineData("a")]
    [InlineData("AB")]
    [InlineData(null)]
    public void AnInvalidLetterGivesTheBalanceGroupAfterZ(string? letter)
    {
        const int GroupAfterZ = 26;
        Assert.Equal(GroupAfterZ, BalanceConfig.GetBalanceGroupNumber(letter));
    }

    private const int BalanceGroupA = 0,
        BalanceGroupB = 1;

    private static PlayerSave CreatePlayerWithoutBalanceGroup()
    {
        var player = new PlayerSave(MainBoardData);
        // This is the state of a save in which no group has been stored yet. The null! only
        // silences the compiler, because the property is declared as never null.
        player.User.BalanceTestEntity = null!;
        return player;
    }

    /// <summary>A player without a saved group counts as a member of group B.</summary>
    [Fact]
    public void AChangeOfTheBalanceGroupIsReturnedOnce()
    {
        var player = CreatePlayerWithoutBalanceGroup();
        // The first call moves the player from the assumed group B to A and reports that once. The
        // second call finds A in the save, so code that reacts to a change does not run again.
        Assert.Equal((IsChanged: true, OldGroup: BalanceGroupB), BalanceLoader.SaveBalanceGroup(player, BalanceGroupA));
        Assert.Equal((IsChanged: false, OldGroup: BalanceGroupA), BalanceLoader.SaveBalanceGroup(player, BalanceGroupA));
    }

    /// <summary>A player without a saved group counts as a member of group B.</summary>
    [Fact]
    public void KeepingTheBalanceGroupReturnsNoChange()
    {
        var player = CreatePlayerWithoutBalanceGroup();
        // The result is the same with and without a saved group, so a caller can't learn from it
        // that the group was missing.
        Assert.Equal((IsChanged: false, OldGroup: BalanceGroupB), BalanceLoader.SaveBalanceGroup(player, BalanceGroupB));
        Assert.Equal((IsChanged: false, OldGroup: BalanceGroupB), BalanceLoader.SaveBalanceGroup(player, BalanceGroupB));
    }

    [Theory]
    [InlineData(BalanceGroupA, true)]
    [InlineData(BalanceGroupB, false)]
    public void OnlyBalanceGroupAHasTheSewingTutorial(int group, bool hasTutorial)
    {
        var player = CreatePlayerWithoutBalanceGroup();
        BalanceLoader.SaveBalanceGroup(player, group);
        // A group has the tutorial if its last step is still open. For group B the step counts as
        // completed although the player has never done it, so the group must be saved before this
        // is read.
        Assert.Equal(hasTutorial, !player.IsTutorialStepCompleted((int)TutorialStepId.AskSewingMachineLast));
    }

    [Fact]
    public void ThereIsNoAdLimitWithoutRowsInTheConfig() => Assert.Equal(UnlimitedAds, GetAdLimitOnFirstDay(configRows: "[]"));

    /// <summary>
    /// The end of an interval is inclusive: a row that ends on day 1 still applies on the first
    /// day, while one that ends on day 0, as in the next test, is over.
    /// </summary>
    [Fact]
    public void TheFirstConfigRowGivesTheAdLimitOnTheFirstDay() =>
        Assert.Equal(3, GetAdLimitOnFirstDay("[{ NthDayIntervalEnd: 1, BubblePopAdCap: 3 }, { NthDayIntervalEnd: 9, BubblePopAdCap: 4 }]"));

    [Fact]
    public void AConfigRowThatHasEndedDoesNotGiveTheAdLimit() =>
        Assert.Equal(4, GetAdLimitOnFirstDay("[{ NthDayIntervalEnd: 0, BubblePopAdCap: 3 }, { NthDayIntervalEnd: 9, BubblePopAdCap: 4 }]"));

    /// <summary>No row contains the first day, so the next row is used.</summary>
    [Fact]
    public void AConfigRowThatHasNotBegunCanGiveTheAdLimit() =>
        Assert.Equal(4, GetAdLimitOnFirstDay("[{ NthDayIntervalStart: 5, NthDayIntervalEnd: 9, BubblePopAdCap: 4 }]"));

    /// <summary>
    /// BubblePopAdCap takes no day as an argument. It chooses the row by the current day, which is
    /// the first one in a new engine. The rows may leave out the quotes around names because the
    /// JSON library accepts that.
    /// </summary>
    private static int GetAdLimitOnFirstDay(string configRows) =>
        JsonUtils.Deserialize<RewardedAdsConfig>($"{{ConfigItemList: {configRows}}}")!.BubblePopAdCap;

    [Fact]
    public void NoUpdateIsNeededIfTheRequiredVersionIsInstalled()
    {
        // The required version equals the installed one, so this also shows that only an older
        // version must be updated.
        var config = new MainConfig { force_version = App.Version, max_version = "" };
        Assert.False(config.IsUpdateRequired());
        Assert.False(config.IsUpdateAvailable());
    }

    [Fact]
    public void AnUpdateIsOfferedIfThereIsANewerVersion()
    {
        var config = new MainConfig { force_version = "", max_version = "99.0" };
        Assert.False(config.IsUpdateRequired());
        Assert.True(config.IsUpdateAvailable());
    }

    [Fact]
    public void AnUpdateIsRequiredIfTheInstalledVersionIsTooOld()
    {
        // The config names no newest version here, but a required update also counts as an
        // available one.
        var config = new MainConfig { force_version = "99.0.1", max_version = "" };
        Assert.True(config.IsUpdateRequired());
        Assert.True(config.IsUpdateAvailable());
    }

    [Fact]
    public void InvalidVersionsInTheConfigAreIgnored()
    {
        // Neither text can be read as a version, and each then counts as no demand at all. A
        // typing error in the config therefore doesn't ask players for an update.
        var config = new MainConfig { force_version = "soon", max_version = "9.x" };
        Assert.False(config.IsUpdateRequired());
        Assert.False(config.IsUpdateAvailable());
    }

    [Fact]
    public void ExtraTasksAskForUnlockedItemsOfAnAllowedValue()
    {
        const int PlayerLevel = 1,
            MaxItems = 3,
            SetThatUnlocksAtLevel9 = ItemCodes.SportswearSetId;
        // The constant for the locked set must name the entry that has UnlockLevel 9 in this
        // config. Repeating the draw makes it likely, though not certain, that a forbidden item or
        // value would turn up.
        var config = CreateExtraTaskConfig();
        // The tasks are random.
        for (var i = 0; i < 200; i++)
        {
            var countsByItem = config.PickItemsForShortTask(PlayerLevel, out var coins);
            Assert.InRange(countsByItem.Values.Sum(), 1, MaxItems);
            // CoinMax is exclusive here: with a CoinMax of 8, a task pays at most 7 coins.
            Assert.InRange(coins, 1, config.CoinMax - 1);
            Assert.DoesNotContain(countsByItem.Keys, item => item.SetID == SetThatUnlocksAtLevel9);
        }
    }

    [Fact]
    public void ExtraTasksPreferItemsOnTheBoardThatAreNotInJelly()
    {
        const int CoinsPerComb = 4;
        var comb = new ItemEntity { SetID = ItemCodes.HairSetId, Level = 3 };
        var brushInJelly = new ItemEntity
        {
            SetID = ItemCodes.MakeupSetId,
            Level = 2,
            IsJelly = true,
        };
        const int CombsOnBoard = 2;
        ItemEntity[] board = [comb, comb, brushInJelly];
        // The brush has an entry in the config too, so only the jelly keeps it out of the task.
        // Both combs are asked for at 4 coins each. The 8 coins equal CoinMax, so the limit of
        // CoinMax - 1 from the test above does not hold for this call.
        var (item, count) = Assert.Single(CreateExtraTaskConfig().PickItemsForShortTask(board, playerLevel: 1, out var coins));
        Assert.Equal(comb.SetID, item.SetID);
        Assert.Equal(CombsOnBoard, count);
        Assert.Equal(CombsOnBoard * CoinsPerComb, coins);
    }

    /// <summary>
    /// The two entries without an UnlockLevel can be used at level 1. The tests repeat some of
    /// these numbers, such as the 4 coins for a comb, so change them together.
    /// </summary>
    private static BoardTasksConfig CreateExtraTaskConfig() =>
        JsonUtils.Deserialize<BoardTasksConfig>(
            """
            { CoinMin: 2, CoinMax: 8, ItemValueList: [
              { SetID: 11, Level: 2, CoinVal: 1 }, { SetID: 12, Level: 3, CoinVal: 4 },
              { SetID: 21, Level: 3, CoinVal: 1, UnlockLevel: 9 } ] }
            """
        )!;

    /// <summary>The player had half of the XP for the next level. Now this is 50 XP, which is rounded up to the XP of two tasks.</summary>
    [Fact]
    public void ThePlayersXpIsScaledAndRoundedUpToFullTasksIfALevelNowNeedsMore() =>
        AssertProgressAfterChangeOfLevelTable(xp: 40, oldXpForLevel: 80, expectedXp: 2 * TaskXp, expectedCompletedTasks: 2);

    /// <summary>
    /// 40 XP lies between one task and two, yet it is not rounded. An unchanged table leaves the XP
    /// alone unless advanceToEndOfTask is set.
    /// </summary>
    [Fact]
    public void ThePlayersProgressStaysIfALevelStillNeedsTheSameXp() =>
        AssertProgressAfterChangeOfLevelTable(xp: 40, oldXpForLevel: XpForFirstLevel, expectedXp: 40, expectedCompletedTasks: 0);

    /// <summary>One task gives 30 experience.</summary>
    [Fact]
    public void TheConfigCanRoundThePlayersXpUpToFullTasks() =>
        AssertProgressAfterChangeOfLevelTable(
            xp: 40,
            oldXpForLevel: XpForFirstLevel,
            advanceToEndOfTask: true,
            expectedXp: 2 * TaskXp,
            expectedCompletedTasks: 2
        );

    /// <summary>95 experience is rounded up to four tasks. They give 120, and the first level needs only 100.</summary>
    [Fact]
    public void ThePlayerReachesTheNextLevelIfTheRoundedXpIsEnough() =>
        AssertProgressAfterChangeOfLevelTable(
            xp: 95,
            oldXpForLevel: XpForFirstLevel,
            advanceToEndOfTask: true,
            expectedLevel: 2,
            expectedXp: 4 * TaskXp - XpForFirstLevel,
            expectedCompletedTasks: 4
        );

    /// <summary>
    /// 95 XP would need four tasks, but there are only two, worth 60 XP. The player keeps the 95
    /// XP, and no task is marked as completed.
    /// </summary>
    [Fact]
    public void ThePlayersXpStaysIfThereAreTooFewTasks() =>
        AssertProgressAfterChangeOfLevelTable(
            xp: 95,
            oldXpForLevel: XpForFirstLevel,
            advanceToEndOfTask: true,
            taskCount: 2,
            expectedXp: 95,
            expectedCompletedTasks: 0
        );

    private const int XpForFirstLevel = 100,
        TaskXp = 30;

    /// <summary>Updates the player's progress twice, because the update at the next start must not change anything more.</summary>
    private static void AssertProgressAfterChangeOfLevelTable(
        int xp,
        int oldXpForLevel,
        int expectedXp,
        int expectedCompletedTasks,
        bool advanceToEndOfTask = false,
        int taskCount = 6,
        int expectedLevel = 1
    )
    {
        var balance = new BalanceValues();
        balance.LevelRewardsConfig.LevelData = new()
        {
            LoopIndex = 1,
            LevelItems = [new() { TotalXP = XpForFirstLevel }, new() { TotalXP = 250 }],
        };
        // The tasks are numbered from 1 without gaps and all give the same XP, so the number of
        // the last completed task is also the count of tasks that the XP pays for.
        balance.BoardTasksConfig.BoardTaskData = new()
        {
            TaskList = [.. Enumerable.Range(1, taskCount).Select(number => new CustomerTask { TaskNo = number, XP = TaskXp })],
        };
        // The save remembers how much XP its level needed before. The migration compares this with
        // the new table: 80 against 100 means a change, 100 against 100 means none.
        var player = new PlayerSave(MainBoardData)
        {
            LastLegacyLevelXPRange = oldXpForLevel,
            LastLegacyLevelXPRangeLevel = 1,
            BoardTask = new(),
        };
        player.User.LevelXP = player.User.TotalXP = xp;

        new PlayerProgressMigration(player, balance).AdaptProgressToChangedTables(advanceToEndOfTask);
        // The first call must also bring the remembered XP of the level up to date. If 80 were
        // still saved, the 60 XP from the first call would be scaled again to 75 and rounded up to
        // 90.
        new PlayerProgressMigration(player, balance).AdaptProgressToChangedTables(advanceToEndOfTask);

        Assert.Equal(expectedLevel, player.User.Level);
        Assert.Equal(expectedXp, player.User.LevelXP);
        Assert.Equal(expectedCompletedTasks, player.BoardTask.CompletedMaxTaskNoInRow);
        // The total is the XP of the finished levels plus that of the current one, for example 100
        // + 20 = 120 after four tasks. The formula works only up to level 2, because it counts
        // each finished level as 100 XP.
        Assert.Equal((expectedLevel - 1) * XpForFirstLevel + expectedXp, player.User.TotalXP);
    }

    [Fact]
    public void AShopPackageTakesMissingValuesFromThePackageBelow()
    {
        AppSettings.OverridesByName["ShopPackageIdPrefixAndroid"] = "shop.";
        PackageConfig above =
                new()
                {
                    GemAmount = 50,
                    EnergyAmount = 0,
                    SerializedAndroidPackageID = "",
                    BoosterCountById = [0, 2],
                },
            below =
                new()
                {
                    GemAmount = 80,
                    EnergyAmount = 7,
                    PriceCent = 199,
                    SerializedAndroidPackageID = "bundle",
                    SerializedIOSPackageID = "bundle_ios",
                };
        // The package above wins wherever it has a value, so its 50 gems stay. It has no price and
        // no iOS ID, and these come from the package below. The prefix from the settings is put
        // before the Android ID only.
        var combined = above.CopyWithMissingValuesFrom(below);
        Assert.Equal(below.PriceCent, combined.PriceCent);
        Assert.Equal("bundle_ios", combined.IOSPackageID);
        // An empty ID counts as missing, but an amount of 0 does not.
        Assert.Equal("shop.bundle", combined.AndroidPackageID);
        Assert.Equal(above.GemAmount, combined.ConfiguredContents.Gems);
        Assert.Equal(0, combined.ConfiguredContents.Energy);
        // The position in BoosterCountById gives the booster's ID, counted from 1. In [0, 2]
        // booster 1 has a count of 0 and is left out, and booster 2 is given twice.
        var booster = Assert.Single(combined.ConfiguredContents.Boosters);
        Assert.Equal(2, booster.BoosterID);
        Assert.Equal(2, booster.Amount);
    }
}
