/*
 * Checks that a prize the player has begun to work for keeps its promised contents when the
 * configuration changes, and that one not yet begun takes the new contents. The theory reads the
 * prizes as text, lets Change alter the numbers behind them, and reads them again with the same
 * arguments. Begin has to run before the first reading, and it saves the board so that the begun
 * state survives the reopening in Change.
 */
using Newtonsoft.Json.Linq;
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>A new version or a designer pays other prizes.</summary>
public sealed class BegunPrizesTests : IDisposable
{
    private readonly HeadlessGame _game = new(developer: true);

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
        HeadlessEngine.AlsoRun("EndlessTreasure", "CardAlbum", "HatTrick");
        _game.OpenServices();
        // Only the garden case starts six days later, at 6 * 86400 = 518400 seconds.
        _game.ReturnAt(12, what == "garden" ? 6 * 86400 : 0);
        if (hasBegun)
            Begin(what);
        var promised = Prizes(what, hasBegun);
        // Two empty texts would be equal, so without this check a begun case could pass with no
        // prize at all.
        Assert.NotEmpty(promised);
        Change(what);
        // Covers both directions: begun prizes must read the same, others must differ. A change
        // that never reached the prizes therefore fails the cases with false.
        Assert.Equal(hasBegun, promised == Prizes(what, hasBegun));
    }

    /// <summary>
    /// A level has no branch here because the player is always within one; for it only the save
    /// runs.
    /// </summary>
    private void Begin(string what)
    {
        if (what == "trail")
            EndlessTreasureOfferHandler.Current!.Claim();
        else if (what == "album")
            CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!.StartCollection();
        else if (what == "hats")
            Hats.StartEvent();
        else if (what == "garden")
        {
            // Raising the event only asks for the screen, so the next line steps until the event
            // board is shown and initialized.
            EventBus<CanvasEvent.OpenEventScreen>.Raise(new(EventPlay.Index));
            _game.StepUntil(() => SceneController.Instance?.BoardController is { IsEventBoard: true, IsInitialized: true });
        }
        else if (what == "safe")
            SafeHandler.Record.AddGems(SafeHandler.Data, 1, keepsOverflow: true);
        else if (what == "makeover")
            MetaCharacterHandler.Pay(new() { Level = 1, TaskNo = 1 });
        EventBusRaiser.SaveBoard();
    }

    private static HatTrickHandler Hats => CurrentGame.Features!.GetHandler<HatTrickHandler>()!;

    /// <param name="hasBegun">The player is always in the middle of a level: only the next one has not begun.</param>
    private static string Prizes(string what, bool hasBegun)
    {
        // Everything is looked up anew on each call, because Change may have reopened the game or
        // replaced the table since the last reading.
        var levels = CurrentGame.Balance.BalanceLevelRewardConfig.LevelData;
        IEnumerable<RewardEntry> prizes =
            what == "trail" ? EndlessTreasureOfferHandler.Current!.GetStep(0).Read()
            : what == "album" ? CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!.Album.Categories[1].Reward.Read()
            : what == "hats" ? Hats.GrandPrizes
            : what == "garden" ? CurrentGame.Features!.BoardWeekHandler.Current!.Levels.LevelItems.SelectMany(level => level.LevelUpReward.Read())
            : what == "safe" ? [RewardEntry.Currency((int)CollectableType.Gem, SafeHandler.Data.GetCurrentMax(SafeHandler.Record))]
            : what == "level"
                ? (
                    hasBegun ? levels.GetCurrentLevelData(CurrentGame.Player!.User) : levels.GetNextLevelData(CurrentGame.Player!.User)
                ).LevelUpReward.Read()
            : MetaCharacterHandler.GetMetaCharacterRewardList(1)[^1].MetaCharacterReward.Read();
        // Order and amounts both count: two prizes could read "5:10 7:1", and any other amount
        // gives another text.
        return string.Join(' ', prizes.Select(prize => $"{prize.Id}:{prize.Amount}"));
    }

    private void Change(string what)
    {
        if (what == "makeover")
        {
            var table = BalanceConfig.GetBalanceConfig().BalanceMetaTaskConfig;
            // Builds new entries instead of editing the old ones, so whoever still holds an old
            // entry keeps its old reward. This case needs neither publishing nor reopening.
            table.MetaCharacterRewardList = table.MetaCharacterRewardList.ConvertAll(task => new MetaRewardConfig
            {
                CharacterLevel = task.CharacterLevel,
                TaskNo = task.TaskNo,
                MetaCharacterReward = new() { Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = 777 }] },
            });
            return;
        }
        // The last arm serves the hats, found by their configuration type; Single throws unless
        // exactly one such feature exists.
        var feature = what switch
        {
            "trail" => (RemoteFeature)EndlessTreasureFeature.Config,
            "album" => CardAlbumFeature.Config,
            "garden" => RemoteFeatures.EventBoards,
            "level" => RemoteFeatures.Levels,
            "safe" => SafeFeature.Config,
            _ => RemoteFeatures.All.OfType<RemoteFeature<HatTrickConfigItem>>().Single(),
        };
        // The clone keeps the edits below out of the forced record and the built-in JSON.
        var record = (JObject)(ConfigPack.FindForced(feature.Key) ?? feature.BuiltInJson).DeepClone();
        // Amounts are matched by property name at any depth. ToList ends the walk through the tree
        // before its values are replaced.
        foreach (
            var amount in record
                .Descendants()
                .OfType<JProperty>()
                .Where(member => member.Name is "Quantity" or "MaxCoinCount" or "Max")
                .ToList()
        )
            amount.Value = 777;
        _game.Services!.Publish(feature.Key, record);
        _game.Reopen(60);
    }
}
