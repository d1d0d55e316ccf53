using Newtonsoft.Json.Linq;
using static RibbonRoom.BalanceLevelRewardConfigModel;

namespace Tests.RemoteConfigTests;

public sealed class BalanceTests : IDisposable
{
    private const int NoAdLimit = 99_999;

    private readonly HeadlessEngine _bench = new();

    private static BoardData Board => BoardDataLoader.LoadMainBoard();

    public void Dispose() => _bench.Dispose();

    [Theory]
    [InlineData("A", 0)]
    [InlineData("Z", 25)]
    public void TheLetterOfABalanceGroupGivesItsNumber(string letter, int group) =>
        Assert.Equal(group, BalanceConfig.GetBalanceGroup(letter));

    [Theory]
    [InlineData("a")]
    [InlineData("AB")]
    [InlineData(null)]
    public void AnInvalidLetterGivesTheBalanceGroupAfterZ(string? letter)
    {
        const int GroupAfterZ = 26;
        Assert.Equal(GroupAfterZ, BalanceConfig.GetBalanceGroup(letter));
    }

    private const int BalanceGroupA = 0,
        BalanceGroupB = 1;

    /// <summary>A player without a saved group counts as a member of group B.</summary>
    private static BoardEntity CreatePlayerWithoutBalanceGroup()
    {
        var player = new BoardEntity(Board);
        player.User.BalanceTestEntity = null!;
        return player;
    }

    [Fact]
    public void AChangeOfTheBalanceGroupIsReportedOnce()
    {
        var player = CreatePlayerWithoutBalanceGroup();
        Assert.Equal((IsChanged: true, OldGroup: BalanceGroupB), BalanceHandler.UpdateBalanceGroup(player, BalanceGroupA));
        Assert.Equal((IsChanged: false, OldGroup: BalanceGroupA), BalanceHandler.UpdateBalanceGroup(player, BalanceGroupA));
    }

    [Fact]
    public void KeepingTheBalanceGroupIsNoChange()
    {
        var player = CreatePlayerWithoutBalanceGroup();
        Assert.Equal((IsChanged: false, OldGroup: BalanceGroupB), BalanceHandler.UpdateBalanceGroup(player, BalanceGroupB));
        Assert.Equal((IsChanged: false, OldGroup: BalanceGroupB), BalanceHandler.UpdateBalanceGroup(player, BalanceGroupB));
    }

    [Theory]
    [InlineData(BalanceGroupA, true)]
    [InlineData(BalanceGroupB, false)]
    public void OnlyBalanceGroupAHasTheSewingTutorial(int group, bool hasTutorial)
    {
        var player = CreatePlayerWithoutBalanceGroup();
        BalanceHandler.UpdateBalanceGroup(player, group);
        Assert.Equal(hasTutorial, !player.IsTutorialStepCompleted((int)TutorialStepId.AskSewingMachineLast));
    }

    [Theory]
    [InlineData("[]", NoAdLimit)]
    [InlineData("[{NthDayIntervalEnd: 1, BubblePopAdCap: 3}, {NthDayIntervalEnd: 9, BubblePopAdCap: 4}]", 3)]
    [InlineData("[{NthDayIntervalEnd: 0, BubblePopAdCap: 3}, {NthDayIntervalStart: 5, NthDayIntervalEnd: 9, BubblePopAdCap: 4}]", 4)]
    public void OnTheFirstDayTheAdLimitIsThatOfTheFirstRowWhichHasNotEnded(string rows, int cap) =>
        Assert.Equal(cap, JsonUtils.Deserialize<BalanceRewardedAdConfigModel>($"{{ConfigItemList: {rows}}}")!.BubblePopAdCap);

    [Theory]
    [InlineData("this one", "", false, false)]
    [InlineData("", "99.0", false, true)]
    [InlineData("99.0.1", "", true, true)]
    [InlineData("soon", "9.x", false, false)]
    public void AnUpdateIsRequiredOrOfferedDependingOnTheConfiguredVersions(
        string requiredVersion,
        string newestVersion,
        bool isRequired,
        bool isOffered
    )
    {
        var config = new MainConfig
        {
            force_version = requiredVersion == "this one" ? App.Version : requiredVersion,
            max_version = newestVersion,
        };
        Assert.Equal((isRequired, isOffered), (config.IsUpdateRequired(), config.IsUpdateAvailable()));
    }

    [Fact]
    public void ExtraTasksAskForUnlockedItemsOfAnAllowedValue()
    {
        var config = CreateExtraTaskConfig();
        for (var i = 0; i < 200; i++)
        {
            var chosen = config.SelectTaskItems(1, out var coins);
            Assert.InRange(chosen.Values.Sum(), 1, 3);
            Assert.InRange(coins, 1, 7);
            // Set 21 unlocks at level 9.
            Assert.DoesNotContain(chosen.Keys, item => item.SetID == 21);
        }
    }

    [Fact]
    public void ExtraTasksPreferItemsOnTheBoardThatAreNotInJelly()
    {
        const int CombSet = 12,
            CoinsPerComb = 4;
        ItemEntity[] board =
        [
            new() { SetID = CombSet, Level = 3 },
            new() { SetID = CombSet, Level = 3 },
            new()
            {
                SetID = 11,
                Level = 2,
                IsJelly = true,
            },
        ];
        var (item, count) = Assert.Single(CreateExtraTaskConfig().SelectTaskItems(board, 1, out var coins));
        Assert.Equal((CombSet, 2, 2 * CoinsPerComb), (item.SetID, count, coins));
    }

    private static BalanceBoardTaskConfigModel CreateExtraTaskConfig() =>
        JsonUtils.Deserialize<BalanceBoardTaskConfigModel>(
            """
            { CoinMin: 2, CoinMax: 8, ItemValueList: [
              { SetID: 11, Level: 2, CoinVal: 1 }, { SetID: 12, Level: 3, CoinVal: 4 },
              { SetID: 21, Level: 3, CoinVal: 1, UnlockLevel: 9 } ] }
            """
        )!;

    /// <summary>The first player level takes 100 experience, and each task gives 30.</summary>
    /// <param name="oldRange">The experience that the player's level took in the old table.</param>
    /// <param name="appliesRollout">True if the config asks for the player's tasks to be matched with the experience.</param>
    [Theory]
    [InlineData(40, 80, false, 6, 1, 60, 2)]
    [InlineData(40, 100, false, 6, 1, 40, 0)]
    [InlineData(40, 100, true, 6, 1, 60, 2)]
    [InlineData(95, 100, true, 6, 2, 20, 4)]
    [InlineData(95, 100, true, 2, 1, 95, 0)]
    public void WithANewLevelTableThePlayersExperienceLevelAndTasksAreAdjustedOnce(
        int xp,
        int oldRange,
        bool appliesRollout,
        int tasks,
        int newLevel,
        int newXp,
        int completed
    )
    {
        var balance = new BalanceValues();
        balance.BalanceLevelRewardConfig.LevelData = new()
        {
            LoopIndex = 1,
            LevelItems = [new() { TotalXP = 100 }, new() { TotalXP = 250 }],
        };
        balance.BalanceBoardTaskConfig.BoardTaskData = new()
        {
            TaskList = [.. Enumerable.Range(1, tasks).Select(n => new BoardTaskItem { TaskNo = n, XP = 30 })],
        };
        var player = new BoardEntity(Board)
        {
            LastLegacyLevelXPRange = oldRange,
            LastLegacyLevelXPRangeLevel = 1,
            BoardTask = new(),
        };
        player.User.LevelXP = player.User.TotalXP = xp;

        new PlayerProgressUpdater(player, balance).UpdatePlayerProgress(appliesRollout);
        // The next start changes nothing more.
        new PlayerProgressUpdater(player, balance).UpdatePlayerProgress(appliesRollout);

        Assert.Equal((newLevel, newXp), (player.User.Level, player.User.LevelXP));
        Assert.Equal(completed, player.BoardTask.CompletedMaxTaskNoInRow);
        Assert.Equal((newLevel - 1) * 100 + newXp, player.User.TotalXP);
    }

    [Fact]
    public void APackageEntryTakesMissingValuesFromTheEntryBelow()
    {
        Settings.OverriddenValues["ShopPackageIdPrefixAndroid"] = "shop.";
        PackageEntry above =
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
        var sold = above.CopyWithDefaultsFrom(below);
        // An empty id is missing, but an amount of 0 is a value.
        Assert.Equal((199, "shop.bundle", "bundle_ios"), (sold.PriceCent, sold.AndroidPackageID, sold.IOSPackageID));
        Assert.Equal((50, 0), (sold.ConfiguredContents.Gems, sold.ConfiguredContents.Energy));
        var booster = Assert.Single(sold.ConfiguredContents.Boosters);
        Assert.Equal((2, 2), (booster.BoosterID, booster.Amount));
    }

    private static string ToJson(object value) => JToken.FromObject(value).ToString();
}
