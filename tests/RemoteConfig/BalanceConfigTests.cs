/*
 * Tests balance rules directly on config and save objects, without playing through the game's
 * screens. The subjects are test group letters and their saving, the daily ad limit, version
 * checks, item picks for short tasks, the migration of XP after a table change, and the merging of
 * shop packages. Small helpers build a config from inline JSON or a player in a known state, and
 * the tests compare the result with numbers that can be worked out by hand. The migration tests
 * share one helper, which applies the migration twice to show that repeating it is harmless.
 */
using Newtonsoft.Json.Linq;
using static RibbonRoom.LevelRewardsConfig;

namespace Tests.RemoteConfigTests;

public sealed class BalanceConfigTests : IDisposable
{
    private const int AdLimitThatMeansUnlimited = 99_999;

    /// <summary>
    /// The tests do not call the game themselves. xUnit creates a new instance of the class per
    /// test case, so each case gets its own game and disposes it afterwards.
    /// </summary>
    private readonly HeadlessGame _game = new();

    private static BoardData MainBoardData => BoardDataLoader.LoadMainBoard();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The number is the letter's distance from A, and these cases are the two ends of the range.
    /// </summary>
    [Theory]
    [InlineData("A", 0)]
    [InlineData("Z", 25)]
    public void TheLetterOfABalanceTestGroupGivesItsNumber(string letter, int group) =>
        Assert.Equal(group, BalanceConfig.GetBalanceTestGroupNumber(letter));

    /// <summary>
    /// A lowercase letter, more than one letter and null all give 26, one past the number of Z, so
    /// an invalid letter cannot be mistaken for a real group.
    /// </summary>
    [Theory]
    [InlineData("a")]
    [InlineData("AB")]
    [InlineData(null)]
    public void AnInvalidLetterOfABalanceTestGroupGivesTheNumberOfAnUnknownGroup(string? letter)
    {
        const int GroupAfterZ = 26;
        Assert.Equal(GroupAfterZ, BalanceConfig.GetBalanceTestGroupNumber(letter));
    }

    private const int BalanceTestGroupA = 0,
        BalanceTestGroupB = 1;

    /// <summary>
    /// A null entity stands for a player whose group was never saved, which the tests below need as
    /// their starting point.
    /// </summary>
    private static PlayerSave CreatePlayerWithoutBalanceTestGroup()
    {
        var player = new PlayerSave(MainBoardData);
        player.User.BalanceTestEntity = null!;
        return player;
    }

    /// <summary>
    /// The first call moves the player from the assumed group B to A. The second finds A already
    /// saved, so it reports A as the old group and no change.
    /// </summary>
    [Fact]
    public void ANewBalanceTestGroupCountsAsAChangeOnlyWhenItIsFirstSaved()
    {
        var player = CreatePlayerWithoutBalanceTestGroup();
        Assert.Equal((IsChanged: true, OldGroup: BalanceTestGroupB), BalanceLoader.SaveBalanceTestGroup(player, BalanceTestGroupA));
        Assert.Equal((IsChanged: false, OldGroup: BalanceTestGroupA), BalanceLoader.SaveBalanceTestGroup(player, BalanceTestGroupA));
    }

    /// <summary>A player without a saved group counts as a member of group B.</summary>
    [Fact]
    public void SavingTheCurrentBalanceTestGroupDoesNotCountAsAChange()
    {
        var player = CreatePlayerWithoutBalanceTestGroup();
        Assert.Equal((IsChanged: false, OldGroup: BalanceTestGroupB), BalanceLoader.SaveBalanceTestGroup(player, BalanceTestGroupB));
        Assert.Equal((IsChanged: false, OldGroup: BalanceTestGroupB), BalanceLoader.SaveBalanceTestGroup(player, BalanceTestGroupB));
    }

    [Theory]
    [InlineData(BalanceTestGroupA, true)]
    [InlineData(BalanceTestGroupB, false)]
    public void OnlyBalanceTestGroupAHasTheSewingTutorial(int group, bool hasTutorial)
    {
        var player = CreatePlayerWithoutBalanceTestGroup();
        BalanceLoader.SaveBalanceTestGroup(player, group);
        // Saving group B marks the tutorial step as completed, even though B is also the assumed
        // group and its saving is not reported as a change.
        Assert.Equal(hasTutorial, !player.IsTutorialStepCompleted((int)TutorialStepId.AskSewingMachineLast));
    }

    [Fact]
    public void ThereIsNoAdLimitWithoutRowsInTheConfig() => Assert.Equal(AdLimitThatMeansUnlimited, GetAdLimitOnFirstDay(configRows: "[]"));

    /// <summary>
    /// The first matching row wins: an end of 1 still covers the first day, so the limit is 3 and
    /// not 4.
    /// </summary>
    [Fact]
    public void TheFirstConfigRowSetsTheAdLimitOnTheFirstDay() =>
        Assert.Equal(3, GetAdLimitOnFirstDay("[{ NthDayIntervalEnd: 1, BubblePopAdCap: 3 }, { NthDayIntervalEnd: 9, BubblePopAdCap: 4 }]"));

    /// <summary>
    /// An end of 0 lies before the first day, so the search moves on to the row with limit 4.
    /// </summary>
    [Fact]
    public void AConfigRowForEarlierDaysDoesNotSetTheAdLimit() =>
        Assert.Equal(4, GetAdLimitOnFirstDay("[{ NthDayIntervalEnd: 0, BubblePopAdCap: 3 }, { NthDayIntervalEnd: 9, BubblePopAdCap: 4 }]"));

    /// <summary>No row contains the first day, so the next row is used.</summary>
    [Fact]
    public void AConfigRowForLaterDaysCanSetTheAdLimit() =>
        Assert.Equal(4, GetAdLimitOnFirstDay("[{ NthDayIntervalStart: 5, NthDayIntervalEnd: 9, BubblePopAdCap: 4 }]"));

    /// <summary>
    /// The doubled braces become the literal braces of the JSON object around the rows. Names in
    /// the rows are unquoted, which the deserializer has to accept.
    /// </summary>
    private static int GetAdLimitOnFirstDay(string configRows) =>
        JsonUtils.Deserialize<RewardedAdsConfig>($"{{ConfigItemList: {configRows}}}")!.MaxBubblePopAdsPerDay;

    /// <summary>
    /// A required version equal to the installed one is already satisfied, and the empty
    /// max_version offers nothing.
    /// </summary>
    [Fact]
    public void NoUpdateIsNeededIfTheRequiredVersionIsInstalled()
    {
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

    /// <summary>
    /// A required update also counts as available, even though max_version is empty.
    /// </summary>
    [Fact]
    public void AnUpdateIsRequiredIfTheInstalledVersionIsTooOld()
    {
        var config = new MainConfig { force_version = "99.0.1", max_version = "" };
        Assert.True(config.IsUpdateRequired());
        Assert.True(config.IsUpdateAvailable());
    }

    /// <summary>
    /// A value that does not parse as a version must not trigger an update, not even "9.x", which
    /// starts with a number.
    /// </summary>
    [Fact]
    public void InvalidVersionsInTheConfigAreIgnored()
    {
        var config = new MainConfig { force_version = "soon", max_version = "9.x" };
        Assert.False(config.IsUpdateRequired());
        Assert.False(config.IsUpdateAvailable());
    }

    [Fact]
    public void ShortTasksAskForAtMostThreeUnlockedItemsOfAnAllowedValue()
    {
        const int PlayerLevel = 1,
            MaxItems = 3,
            SetThatUnlocksAtLevel9 = ItemCodes.SportswearSetId;
        var config = CreateConfigForShortTasks();
        // Many calls give varying picks a chance to break one of the limits.
        for (var i = 0; i < 200; i++)
        {
            var countsByItem = config.PickFewItemsForShortTask(PlayerLevel, out var coins);
            Assert.InRange(countsByItem.Values.Sum(), 1, MaxItems);
            // The upper bound is 7, because CoinMax is 8 and this overload has to stay below it.
            // Two items worth 4 coins would already be too many.
            Assert.InRange(coins, 1, config.CoinMax - 1);
            Assert.DoesNotContain(countsByItem.Keys, item => item.SetID == SetThatUnlocksAtLevel9);
        }
    }

    [Fact]
    public void ShortTasksPreferItemsOnTheBoardThatAreNotInJelly()
    {
        // This is the CoinVal of the row for set 12 at level 3 in the shared config, so the two
        // must change together.
        const int CoinsPerComb = 4;
        var comb = new ItemEntity { SetID = ItemCodes.HairSetId, Level = 3 };
        var brushInJelly = new ItemEntity
        {
            SetID = ItemCodes.MakeupSetId,
            Level = 2,
            IsJelly = true,
        };
        const int CombsOnBoard = 2;
        // The same object is listed twice and must count as two combs, so the count goes by board
        // entries. The brush also has a row in the config, which leaves its jelly as the reason to
        // pass it over.
        ItemEntity[] board = [comb, comb, brushInJelly];
        var (item, count) = Assert.Single(CreateConfigForShortTasks().PickFewItemsForShortTask(board, playerLevel: 1, out var coins));
        Assert.Equal(comb.SetID, item.SetID);
        Assert.Equal(CombsOnBoard, count);
        // The total of 2 * 4 = 8 equals CoinMax, so this overload accepts a sum that the random
        // picks above must stay below.
        Assert.Equal(CombsOnBoard * CoinsPerComb, coins);
    }

    /// <summary>
    /// CoinMin and CoinMax frame the reward, and CoinVal is the worth of one item. The row with
    /// UnlockLevel 9 is there to be rejected for a player at level 1.
    /// </summary>
    private static BoardTasksConfig CreateConfigForShortTasks() =>
        JsonUtils.Deserialize<BoardTasksConfig>(
            """
            { CoinMin: 2, CoinMax: 8, ItemValueList: [
              { SetID: 11, Level: 2, CoinVal: 1 }, { SetID: 12, Level: 3, CoinVal: 4 },
              { SetID: 21, Level: 3, CoinVal: 1, UnlockLevel: 9 } ] }
            """
        )!;

    /// <summary>Half of the new level is 50 XP, which is rounded up to the XP of two tasks.</summary>
    [Fact]
    public void ThePlayersXpIsScaledAndRoundedUpToWholeTasksIfALevelNowNeedsMoreXp() =>
        AssertProgressAfterPlayerLevelTableChange(
            xp: 40,
            oldXpToCompleteLevel: 80,
            expectedXp: 2 * XpRewardPerTask,
            expectedCompletedTasks: 2
        );

    /// <summary>
    /// Without a changed range or advanceToEndOfTask nothing is rounded: the player keeps 40 XP and
    /// no task is marked as completed, although 40 XP would pay for one.
    /// </summary>
    [Fact]
    public void ThePlayersProgressStaysIfALevelStillNeedsTheSameXp() =>
        AssertProgressAfterPlayerLevelTableChange(
            xp: 40,
            oldXpToCompleteLevel: XpToCompleteFirstPlayerLevel,
            expectedXp: 40,
            expectedCompletedTasks: 0
        );

    /// <summary>40 XP are rounded up to two tasks.</summary>
    [Fact]
    public void TheConfigCanRaiseThePlayersXpToTheEndOfTheCurrentTask() =>
        AssertProgressAfterPlayerLevelTableChange(
            xp: 40,
            oldXpToCompleteLevel: XpToCompleteFirstPlayerLevel,
            advanceToEndOfTask: true,
            expectedXp: 2 * XpRewardPerTask,
            expectedCompletedTasks: 2
        );

    /// <summary>95 XP are rounded up to 120 XP, and the first level needs only 100.</summary>
    [Fact]
    public void ThePlayerReachesTheNextLevelIfTheRaisedXpIsEnough() =>
        AssertProgressAfterPlayerLevelTableChange(
            xp: 95,
            oldXpToCompleteLevel: XpToCompleteFirstPlayerLevel,
            advanceToEndOfTask: true,
            expectedLevel: 2,
            expectedXp: 4 * XpRewardPerTask - XpToCompleteFirstPlayerLevel,
            expectedCompletedTasks: 4
        );

    /// <summary>95 XP would be rounded up to four tasks, but the table has only two.</summary>
    [Fact]
    public void ThePlayersXpStaysIfThereAreTooFewTasks() =>
        AssertProgressAfterPlayerLevelTableChange(
            xp: 95,
            oldXpToCompleteLevel: XpToCompleteFirstPlayerLevel,
            advanceToEndOfTask: true,
            taskCount: 2,
            expectedXp: 95,
            expectedCompletedTasks: 0
        );

    /// <summary>
    /// The expected values of the migration tests come from these two numbers. For example, 95 XP
    /// need four tasks of 30, which makes 120 and leaves 20 after the first level.
    /// </summary>
    private const int XpToCompleteFirstPlayerLevel = 100,
        XpRewardPerTask = 30;

    /// <summary>Updates the progress twice, because the second update must not change anything.</summary>
    private static void AssertProgressAfterPlayerLevelTableChange(
        int xp,
        int oldXpToCompleteLevel,
        int expectedXp,
        int expectedCompletedTasks,
        bool advanceToEndOfTask = false,
        int taskCount = 6,
        int expectedLevel = 1
    )
    {
        // The second level's 250 is high enough that the 20 XP carried over from level 1 cannot
        // cause another level-up.
        var balance = new BalanceValues();
        balance.LevelRewardsConfig.LevelData = new()
        {
            LoopIndex = 1,
            LevelItems = [new() { TotalXP = XpToCompleteFirstPlayerLevel }, new() { TotalXP = 250 }],
        };
        balance.BoardTasksConfig.BoardTaskData = new()
        {
            TaskList = [.. Enumerable.Range(1, taskCount).Select(number => new CustomerTask { TaskNo = number, XP = XpRewardPerTask })],
        };
        // The old range is stored together with the level it belongs to, here the player's current
        // level 1. The migration compares it with the new range of 100 to decide whether to scale.
        var player = new PlayerSave(MainBoardData)
        {
            LastLegacyLevelXPRange = oldXpToCompleteLevel,
            LastLegacyLevelXPRangeLevel = 1,
            BoardTask = new(),
        };
        player.User.LevelXP = player.User.TotalXP = xp;

        new LevelAndTaskTableMigration(player, balance).AdaptToChangedLevelAndTaskTables(advanceToEndOfTask);
        // A fresh migration object sees only what the first one left in the save. If the old range
        // of 80 were still stored, 60 XP would be scaled to 75 and rounded up to 90.
        new LevelAndTaskTableMigration(player, balance).AdaptToChangedLevelAndTaskTables(advanceToEndOfTask);

        Assert.Equal(expectedLevel, player.User.Level);
        Assert.Equal(expectedXp, player.User.LevelXP);
        Assert.Equal(expectedCompletedTasks, player.BoardTask.CompletedMaxTaskNoInRow);
        // TotalXP also includes the levels already completed, so level 2 with 20 XP must give 120.
        // The formula holds up to level 2, since it counts 100 XP per completed level.
        Assert.Equal((expectedLevel - 1) * XpToCompleteFirstPlayerLevel + expectedXp, player.User.TotalXP);
    }

    [Fact]
    public void AShopPackageTakesMissingValuesFromItsFallback()
    {
        AppSettings.SettingOverridesByName["ShopPackageIdPrefixAndroid"] = "shop.";
        // The package leaves the price and the iOS ID unset, while its gems and energy compete
        // with different amounts in the fallback.
        PackageConfig package =
                new()
                {
                    GemAmount = 50,
                    EnergyAmount = 0,
                    SerializedAndroidPackageID = "",
                    BoosterCountById = [0, 2],
                },
            fallback =
                new()
                {
                    GemAmount = 80,
                    EnergyAmount = 7,
                    PriceCent = 199,
                    SerializedAndroidPackageID = "bundle",
                    SerializedIOSPackageID = "bundle_ios",
                };
        var combined = package.CopyWithMissingValuesFrom(fallback);
        Assert.Equal(fallback.PriceCent, combined.PriceCent);
        // The iOS ID comes through unchanged, whereas the Android ID below gets the configured
        // prefix in front of it.
        Assert.Equal("bundle_ios", combined.IOSProductId);
        // An empty ID counts as missing, but an amount of 0 does not.
        Assert.Equal("shop.bundle", combined.AndroidProductId);
        Assert.Equal(package.GemAmount, combined.ConfiguredContents.Gems);
        Assert.Equal(0, combined.ConfiguredContents.Energy);
        // The list starts with booster ID 1, so its second entry gives two of booster 2. The count
        // of 0 for ID 1 produces no entry, which leaves exactly one booster.
        var booster = Assert.Single(combined.ConfiguredContents.Boosters);
        Assert.Equal(2, booster.BoosterID);
        Assert.Equal(2, booster.Amount);
    }
}
