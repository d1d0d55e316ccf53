/*
 * Checks for each feature in a list whether its rewards stay the same when a new configuration
 * with other amounts arrives. DoesNewConfigKeepRewards runs the whole course: it prepares and
 * starts the game, starts the feature if asked, describes the rewards as text, publishes new
 * amounts and compares the text with a second description. The feature names are plain strings
 * that StartFeature, DescribeRewards and PublishNewRewardAmounts each branch on, so a new name
 * needs a look at all three.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

public sealed class RewardConfigChangeTests : IDisposable
{
    /// <summary>
    /// Has to differ from the configured amounts, or a changed reward would look like a kept one.
    /// </summary>
    private const int NewRewardAmount = 777;

    public static TheoryData<string> FeaturesWithConfiguredRewards =>
        ["endless treasure", "album", "makeover", "board week", "hat trick", "player level", "safe"];

    private readonly HeadlessGame _game = new(isDeveloper: true);

    public void Dispose() => _game.Dispose();

    [Theory]
    [MemberData(nameof(FeaturesWithConfiguredRewards))]
    public void ANewConfigKeepsTheRewardsOfAFeatureThatThePlayerHasStarted(string feature) =>
        Assert.True(DoesNewConfigKeepRewards(feature, isStarted: true));

    [Theory]
    [MemberData(nameof(FeaturesWithConfiguredRewards))]
    public void ANewConfigChangesTheRewardsOfAFeatureThatThePlayerHasNotStarted(string feature) =>
        Assert.False(DoesNewConfigKeepRewards(feature, isStarted: false));

    /// <summary>
    /// True means that ids, amounts and their order are the same before and after. The player level
    /// has no branch in StartFeature; there isStarted only chooses which row of the level table is
    /// described.
    /// </summary>
    private bool DoesNewConfigKeepRewards(string feature, bool isStarted)
    {
        // Features and online services are set up before StartAtLevel, so that they are in place
        // when play begins. Only the board week passes a time other than 0, which is six days in
        // seconds.
        HeadlessGame.EnableGameFeatures("EndlessTreasure", "CardAlbum", "HatTrick");
        _game.StartFakeOnlineServices();
        const int DaysUntilBoardWeek = 6;
        _game.StartAtLevel(12, feature == "board week" ? DaysUntilBoardWeek * DateUtils.SecondsPerDay : 0);
        if (isStarted)
            StartFeature(feature);
        var rewardsBefore = DescribeRewards(feature, isStarted);
        // Two empty texts would be equal, and the test for started features would pass without
        // having compared a reward.
        Assert.NotEmpty(rewardsBefore);
        PublishNewRewardAmounts(feature);
        return rewardsBefore == DescribeRewards(feature, isStarted);
    }

    /// <summary>
    /// Takes the smallest step that counts as a start, such as one gem for the safe or the first
    /// task of level 1 for the makeover.
    /// </summary>
    private void StartFeature(string feature)
    {
        if (feature == "endless treasure")
            EndlessTreasureHandler.Current!.ClaimRewardsOfFreeStep();
        else if (feature == "album")
            CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        else if (feature == "hat trick")
            HatTrick.StartEvent();
        else if (feature == "board week")
        {
            BoardSceneController.Instance!.ScreenNavigator.OpenEventScreen(BoardWeekTestGame.DefaultBoardWeekId);
            // The screen opens over several frames, and the scene controller may be absent
            // meanwhile, so it is looked up anew in each check.
            _game.RunUntil(() => BoardSceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true });
        }
        else if (feature == "safe")
            GemSafeHandler.SavedGemSafe.AddGems(GemSafeHandler.GemSafeRules, gems: 1, keepsExcessForNextSafe: true);
        else if (feature == "makeover")
            MakeoverRewardHandler.GrantTaskRewards(new() { Level = 1, TaskNo = 1 });
        // Asks for a save so that the started state is still there after the restart in
        // PublishNewRewardAmounts.
        EventRaiser.RequestPlayerDataSave();
    }

    private static BoardWeekHandler BoardWeeks => CurrentGame.Features!.BoardWeekHandler;

    private static HatTrickHandler HatTrick => CurrentGame.Features!.GetHandler<HatTrickHandler>()!;

    /// <param name="isStarted">For levels, true returns the rewards of the current level and false those of the next one.</param>
    private static string DescribeRewards(string feature, bool isStarted)
    {
        // Everything is read from the current game at each call, never from a kept object, so the
        // second call sees what the new configuration has done.
        var levels = CurrentGame.Balance.LevelRewardsConfig.LevelData;
        // The last branch takes every name that is not matched above it, which in the list is the
        // makeover. It reads the last reward of level 1, while StartFeature grants task 1.
        IEnumerable<RewardEntry> prizes =
            feature == "endless treasure" ? EndlessTreasureHandler.Current!.GetUpcomingStep(stepsAhead: 0).GetValidRewards()
            : feature == "album" ? CardAlbumManager.Current!.CurrentAlbum!.AlbumConfig.Categories[1].Reward.GetValidRewards()
            : feature == "hat trick" ? HatTrick.GrandPrizeRewards
            : feature == "board week"
                ? BoardWeeks
                    .ShownOrRunningWeekConfig!.Levels.CreateLevelsOfEventRun(BoardWeeks.ShownOrRunningWeekEntity!)
                    .SelectMany(level => level.LevelUpReward.GetValidRewards())
            : feature == "safe"
                ?
                [
                    RewardEntry.CreateForCurrency(
                        (int)CollectableType.Gem,
                        GemSafeHandler.GemSafeRules.GetMaxGems(GemSafeHandler.SavedGemSafe)
                    ),
                ]
            : feature == "player level"
                ? (
                    isStarted ? levels.GetCurrentLevelRow(CurrentGame.Player!.User) : levels.GetNextLevelRow(CurrentGame.Player!.User)
                ).LevelUpReward.GetValidRewards()
            : MakeoverRewardHandler.GetRewardConfigs(1)[^1].MetaCharacterReward.GetValidRewards();
        // An entry with Id 5 and Amount 777 becomes "5:777", and entries are separated by a space.
        return string.Join(' ', prizes.Select(prize => $"{prize.Id}:{prize.Amount}"));
    }

    private void PublishNewRewardAmounts(string feature)
    {
        if (feature == "makeover")
        {
            // Makeover rewards are changed directly in the active balance values, without
            // publishing or a restart. ConvertAll builds a new list of new rows, so rows that were
            // handed out earlier keep their amounts. Level and task number are copied because they
            // identify the row.
            var table = BalanceConfig.GetActiveBalanceValues().MakeoverTasksConfig;
            table.MetaCharacterRewardList = table.MetaCharacterRewardList.ConvertAll(task => new MakeoverTaskRewardConfig
            {
                CharacterLevel = task.CharacterLevel,
                TaskNo = task.TaskNo,
                MetaCharacterReward = new() { Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = NewRewardAmount }] },
            });
            return;
        }
        // The last arm serves the hat trick, and Single throws unless exactly one feature in the
        // list has that configuration type.
        var remoteFeature = feature switch
        {
            "endless treasure" => (RemoteFeature)EndlessTreasureFeature.RemoteConfig,
            "album" => CardAlbumFeature.RemoteConfig,
            "board week" => RemoteFeatures.BoardWeeks,
            "player level" => RemoteFeatures.LevelRewards,
            "safe" => GemSafeFeature.RemoteConfig,
            _ => AllRemoteFeatures.List.OfType<RemoteFeature<HatTrickConfig>>().Single(),
        };
        // A local override goes before the built-in JSON. The clone keeps the edits below out of
        // the source object, which would otherwise carry the new amounts before they are
        // published.
        var config = (JObject)(LocalConfigProfile.FindFeatureOverride(remoteFeature.Key) ?? remoteFeature.BuiltInJson).DeepClone();
        // ToList collects the matches first, because the loop changes the same tree that
        // Descendants walks through.
        foreach (
            var amount in config
                .Descendants()
                .OfType<JProperty>()
                .Where(member => member.Name is "Quantity" or "MaxCoinCount" or "Max")
                .ToList()
        )
            amount.Value = NewRewardAmount;
        _game.OnlineServices!.PublishRemoteFeature(remoteFeature.Key, config);
        // The second description is then taken from a game that has started with the published
        // configuration available.
        _game.Restart(60);
    }
}
