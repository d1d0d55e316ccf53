using Newtonsoft.Json.Linq;

namespace Tests.StartupTests;

/// <summary>A new version or a designer pays other prizes.</summary>
public sealed class BegunPrizesTests : IDisposable
{
    private readonly PlayedGame _game = new(developer: true);

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("trail", true)]
    [InlineData("trail", false)]
    [InlineData("album", true)]
    [InlineData("album", false)]
    [InlineData("makeover", true)]
    [InlineData("makeover", false)]
    public void WhatHasBegunPaysWhatItPromised(string what, bool hasBegun)
    {
        Bench.AlsoRun("EndlessTreasure", "CardAlbum");
        _game.OpenServices();
        _game.ReturnAt(12);
        if (hasBegun)
            Begin(what);
        var promised = Prizes(what);
        Assert.NotEmpty(promised);
        Change(what);
        Assert.Equal(hasBegun, promised == Prizes(what));
    }

    private static void Begin(string what)
    {
        if (what == "trail")
            EndlessTreasureOfferHandler.Current!.Claim();
        else if (what == "album")
            CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!.StartCollection();
        else
            MetaCharacterHandler.Pay(new() { Level = 1, TaskNo = 1 });
        EventBusRaiser.SaveBoard();
    }

    private static string Prizes(string what)
    {
        IEnumerable<Prize> prizes =
            what == "trail" ? EndlessTreasureOfferHandler.Current!.GetStep(0).Read()
            : what == "album" ? CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!.Album.Categories[1].Reward.Read()
            : MetaCharacterHandler.GetMetaCharacterRewardList(1)[^1].MetaCharacterReward.Read();
        return string.Join(' ', prizes.Select(prize => $"{prize.Id}:{prize.Amount}"));
    }

    private void Change(string what)
    {
        if (what == "makeover")
        {
            var table = VeskModelBalanceConfig.GetBalanceConfig().BalanceMetaTaskConfig;
            table.VeskMetaCharacterRewardList = table.VeskMetaCharacterRewardList.ConvertAll(task => new VeskMetaCharacterReward
            {
                CharacterLevel = task.CharacterLevel,
                TaskNo = task.TaskNo,
                MetaCharacterReward = new() { Collectables = [new() { Id = (int)CollectableType.Gem, Quantity = 777 }] },
            });
            return;
        }
        var feature = what == "trail" ? (RemoteFeature)EndlessTreasureFeature.Config : CardAlbumFeature.Config;
        var record = ConfigPack.FindForced(feature.Key) ?? (JObject)feature.ReadBuiltInJson();
        foreach (var amount in record.Descendants().OfType<JProperty>().Where(member => member.Name == "Quantity").ToList())
            amount.Value = 777;
        _game.Services!.Publish(feature.Key, record);
        _game.Reopen(60);
    }
}
