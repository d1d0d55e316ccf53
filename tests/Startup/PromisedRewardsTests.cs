/*
 * Checks that something the player has begun keeps its promised prizes when the configuration
 * changes, while something not yet begun takes the new ones. The theory brings the game to a
 * suitable time, optionally calls Begin, notes the prizes as text through Prizes, raises the
 * amounts through Change, and reads the prizes again. The helpers share the name in the what
 * parameter, so a new case needs a branch in each of them or must fit their last branch. They look
 * up the running game through static members and so need a started game.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>A new version or a designer pays other prizes.</summary>
public sealed class BegunPrizesTests : IDisposable
{
    /// <summary>
    /// Not started here, because the test has to enable features and start the fake services first.
    /// </summary>
    private readonly HeadlessGame _game = new(isDeveloper: true);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("trail", true)]
    [InlineData("trail", false)]
    [InlineData("album", true)]
    [InlineData("album", false)]
    [InlineData("makeover", true)]
    [InlineData("makeover", false)]
    [InlineData("garden", true)]
    [InlineData("garden", false)]
    [InlineData("hats", true)]
    [InlineData("hats", false)]
    [InlineData("level", true)]
    [InlineData("level", false)]
    [InlineData("safe", true)]
    [InlineData("safe", false)]
    public void WhatHasBegunPaysWhatItPromised(string what, bool hasBegun)
    {
        HeadlessEngine.EnableFeatures("EndlessTreasure", "CardAlbum", "HatTrick");
        _game.StartFakeServices();
        // The garden case returns six days later (518,400 seconds) than the others.
        _game.ReturnAt(12, what == "garden" ? 6 * 86400 : 0);
        if (hasBegun)
            Begin(what);
        var promised = Prizes(what, hasBegun);
        // Two empty texts would be equal, and the begun cases would pass without comparing any
        // prize.
        Assert.NotEmpty(promised);
        Change(what);
        // Tests both directions: begun prizes must stay the same, and the others must really
        // change, which also proves that Change had an effect.
        Assert.Equal(hasBegun, promised == Prizes(what, hasBegun));
    }

    /// <summary>
    /// The level case has no branch, because a player is always within some level.
    /// </summary>
    private void Begin(string what)
    {
        if (what == "trail")
            EndlessTreasureHandler.Current!.ClaimFreeStep();
        else if (what == "album")
            CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        else if (what == "hats")
            Hats.StartEvent();
        else if (what == "garden")
        {
            EventBus<CanvasEvents.OpenEventScreen>.Raise(new(EventPlay.Index));
            // Opening the event screen takes several frames, so the test waits until the event
            // board is ready.
            _game.RunUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true });
        }
        else if (what == "safe")
            SafeHandler.PlayerSafe.AddGems(SafeHandler.SafeData, 1, keepsOverflow: true);
        else if (what == "makeover")
            MakeoverRewards.GrantTaskRewards(new() { Level = 1, TaskNo = 1 });
        // Change restarts the game in all cases but the makeover, so the begun state has to be in
        // the save.
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Looked up anew on each use, so after a restart it returns the handler of the running game.
    /// </summary>
    private static HatTrickHandler Hats => CurrentGame.Features!.GetHandler<HatTrickHandler>()!;

    /// <param name="hasBegun">The player is always in the middle of a level: only the next one has not begun.</param>
    private static string Prizes(string what, bool hasBegun)
    {
        // In the level case the current level stands for begun and the next one for not begun.
        var levels = CurrentGame.Balance.BalanceLevelRewardConfig.LevelData;
        IEnumerable<RewardEntry> prizes =
            what == "trail" ? EndlessTreasureHandler.Current!.GetStep(0).GetValidEntries()
            : what == "album" ? CardAlbumManager.Current!.CurrentAlbum!.AlbumConfig.Categories[1].Reward.GetValidEntries()
            : what == "hats" ? Hats.GrandRewards
            : what == "garden"
                ? CurrentGame.Features!.BoardWeekHandler.CurrentWeek!.Levels.LevelItems.SelectMany(level =>
                    level.LevelUpReward.GetValidEntries()
                )
            : what == "safe"
                ? [RewardEntry.CreateCurrency((int)CollectableType.Gem, SafeHandler.SafeData.GetMaxGems(SafeHandler.PlayerSafe))]
            : what == "level"
                ? (
                    hasBegun ? levels.GetCurrentLevelData(CurrentGame.Player!.User) : levels.GetNextLevelData(CurrentGame.Player!.User)
                ).LevelUpReward.GetValidEntries()
            : MakeoverRewards.GetRewardConfigs(1)[^1].MetaCharacterReward.GetValidEntries();
        // Text can be compared across a restart, whatever objects hold the prizes then. Prizes 4
        // and 7 with amounts 10 and 2 would give "4:10 7:2".
        return string.Join(' ', prizes.Select(prize => $"{prize.Id}:{prize.Amount}"));
    }

    private void Change(string what)
    {
        if (what == "makeover")
        {
            // Makeover rewards are replaced directly in the active balance values, so this case
            // needs neither publishing nor a restart.
            var table = BalanceConfig.GetActiveBalanceValues().BalanceMetaTaskConfig;
            table.MetaCharacterRewardList = table.MetaCharacterRewardList.ConvertAll(task => new MetaRewardConfig
            {
                CharacterLevel = task.CharacterLevel,
                TaskNo = task.TaskNo,
                MetaCharacterReward = new() { Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = 777 }] },
            });
            return;
        }
        // Hats are the last case; Single throws if there is not exactly one feature with that
        // configuration type.
        var feature = what switch
        {
            "trail" => (RemoteFeature)EndlessTreasureFeature.Config,
            "album" => CardAlbumFeature.Config,
            "garden" => RemoteFeatures.EventBoards,
            "level" => RemoteFeatures.Levels,
            "safe" => SafeFeature.Config,
            _ => RemoteFeatures.All.OfType<RemoteFeature<HatTrickConfigItem>>().Single(),
        };
        // Starts from the forced value if there is one, otherwise from the built-in JSON. The
        // clone keeps the edits below out of that source.
        var record = (JObject)(ConfigProfile.FindForcedValue(feature.Key) ?? feature.BuiltInJson).DeepClone();
        // The list is complete before the first value is replaced, so the edits cannot disturb the
        // walk through the tree. Amounts under other names stay as they are, and a prize that uses
        // one would fail the cases not yet begun.
        foreach (
            var amount in record
                .Descendants()
                .OfType<JProperty>()
                .Where(member => member.Name is "Quantity" or "MaxCoinCount" or "Max")
                .ToList()
        )
            amount.Value = 777;
        // Published before the restart, so the next start, a minute later, can fetch the new
        // amounts.
        _game.Services!.PublishFeature(feature.Key, record);
        _game.Restart(60);
    }
}
