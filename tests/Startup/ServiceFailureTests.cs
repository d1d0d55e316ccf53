using Newtonsoft.Json.Linq;
using Tests.PacksTests;
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.StartupTests;

/// <summary>What the game is not told, cannot read or has not got just now is not gone: all that she has of it waits.</summary>
public sealed class MissingAnswerTests : IDisposable
{
    /// <summary>From the bench's first day to two in spring, and what their parties and events lay on the board.</summary>
    private static readonly Dictionary<int, string[]> Things = new()
    {
        // A case to be emptied, and a piñata's sweets.
        [34] = ["3021_1", "4101_2"],
        // Lamps with a choice of wishes.
        [39] = ["3030_1", "3031_1"],
    };

    private const string Album = "postcards";

    private static readonly string[] Records =
    [
        DailyChallengeFeature.Config.Key,
        CardAlbumFeature.Config.Key,
        SeasonPassFeature.Config.Key,
        SpecialOffersFeature.Config.Key,
        RemoteFeatures.FeatureCalendar.Key,
        ConfigKeys.Prefix + "orlans_pinata_party_config",
    ];

    private readonly PackHost _host = new PackHost().PutProjectPack(Album).Publish();
    private readonly HeadlessGame _game = new();
    private readonly FakeServices _services;

    public MissingAnswerTests()
    {
        HeadlessEngine.EnableFeatures("CardAlbum", "DailyChallenge", "PinataParty", "SeasonPass", "SpecialOffers");
        HeadlessEngine.SetPaymentStoreOpen(true);
        Settings.Overrides["AddressableCdnHost"] = _host.Address;
        Settings.Overrides["ServiceProfile"] = "packs";
        _services = _game.StartFakeServices();
    }

    public enum Trouble
    {
        Silence,
        AnswerAfterAMoment,
        AnswerAfterSeconds,
        HalfAnAnswer,
        BrokenRecords,
        BrokenRecordsAlone,
        CalendarWithoutParts,
        PartySwitchedOff,
        PackMissing,
    }

    public static IEnumerable<object[]> Troubles =>
        from trouble in Enum.GetValues<Trouble>()
        from day in Things.Keys
        select new object[] { trouble, day };

    public void Dispose()
    {
        _game.Dispose();
        _host.Dispose();
    }

    [Theory]
    [MemberData(nameof(Troubles))]
    public void AllThatSheHasIsThereWhenAllIsWellAgain(Trouble trouble, int day)
    {
        _game.ReturnAt(12, day * 86400);
        _game.RunUntil(() => CurrentGame.Season != null && CardAlbumManager.Current!.CurrentAlbum != null);
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        var season = CurrentGame.Season!.SavedProgress;
        season.IsOpenedBefore = true;
        CurrentGame.Season.AddPoints(84);
        season.SetPass(PassType.GoldPass);
        foreach (var (i, thing) in Things[day].Index())
            _game.PutItem(thing, 3 + i, 4);
        foreach (var won in (string[])["1_3", "1_5", "12_3", .. Things[day]])
            _game.User.AddWonItem(int.Parse(won.Split('_')[0]), int.Parse(won.Split('_')[1]), "test");
        _game.Board.Save();
        // A start gives lost spawners back.
        _game.Restart();
        _game.RunFor(4);
        var before = Owned();
        var discovered = _game.Master.BoardEntity.RewardClaimableItemList.ToHashSet();
        _game.Close();

        var setRight = Begin(trouble);
        _game.Start();
        _game.RunFor(15);
        Assert.Equal(season.ID, CurrentGame.Season?.Config.ID);
        TakeWonItemsUntil(12);
        TryToUse(_game.Board.Items.Where(item => UnavailableFeatureItems.FindItemSet(item.Entity.SetID) != null));
        _game.Close();

        setRight();
        _game.Start();
        _game.RunFor(4);
        _game.Restart();
        _game.RunFor(4);
        Assert.Equal(before, Owned());
        // What was packed away is met anew.
        if (trouble != Trouble.PartySwitchedOff)
            Assert.Superset(discovered, _game.Master.BoardEntity.RewardClaimableItemList.ToHashSet());
    }

    /// <summary>Nothing that waits keeps her from what lies below.</summary>
    private void TakeWonItemsUntil(int setID)
    {
        for (var taps = 0; taps < 12 && _game.User.ActiveRewards.Exists(reward => reward.SetID == setID); taps++)
        {
            _game.Tap("RewardsAreaController/Button");
            _game.RunFor(1);
        }
        Assert.DoesNotContain(_game.User.ActiveRewards, reward => reward.SetID == setID);
    }

    private void TryToUse(IEnumerable<ItemController> things)
    {
        foreach (var place in things.Select(thing => thing.Entity.BoardIndex).ToList())
        {
            for (var taps = 0; taps < 4; taps++)
            {
                _game.Tap($"{place.x},{place.y}");
                _game.RunFor(0.5f);
            }
            // What it is worth is not known either.
            var name = HeadlessEngine.FindVisibleNode("SelectedItemInfo/NameText")!.GetComponent<Label>()!.Text;
            Assert.NotEqual("", name);
            Assert.DoesNotContain("[", name);
        }
    }

    /// <returns>What sets it right.</returns>
    private Action Begin(Trouble trouble)
    {
        if (trouble is Trouble.Silence)
            DataFiles.WriteText(ConfigStore.CacheFileName, "damaged");
        else if (trouble is Trouble.AnswerAfterAMoment or Trouble.AnswerAfterSeconds or Trouble.HalfAnAnswer or Trouble.BrokenRecordsAlone)
            DataFiles.Delete(ConfigStore.CacheFileName);
        switch (trouble)
        {
            case Trouble.Silence:
                _services.ConfigurationState = ServiceState.Silent;
                break;
            case Trouble.AnswerAfterAMoment or Trouble.AnswerAfterSeconds:
                _services.ConfigurationState = ServiceState.Slow;
                // Two answers of 0.2 s come when the start no longer waits for them, and before the board is built.
                _services.SlowResponseSeconds = trouble == Trouble.AnswerAfterAMoment ? 0.2f : 5;
                break;
            case Trouble.HalfAnAnswer:
                _services.WithheldFeatures.UnionWith(Records);
                break;
            case Trouble.BrokenRecords or Trouble.BrokenRecordsAlone:
                return Publish(7, Records);
            case Trouble.CalendarWithoutParts:
                return Publish(new JObject(), RemoteFeatures.FeatureCalendar.Key);
            case Trouble.PartySwitchedOff:
                return Publish(new JObject { ["Disable"] = true }, DailyChallengeFeature.Config.Key);
            case Trouble.PackMissing:
                Directory.Delete(DataFiles.GetPath("packs"), recursive: true);
                _host.TurnOff();
                return _host.TurnOn;
        }
        return () =>
        {
            _services.ConfigurationState = ServiceState.Well;
            _services.WithheldFeatures.Clear();
        };
    }

    private Action Publish(JToken value, params string[] keys)
    {
        var sound = keys.ToDictionary(
            key => key,
            key =>
                LocalConfigService.Profile.Features.GetValueOrDefault(key).Record?.SelectToken("Rules[0].Force")
                ?? RemoteFeatures.All.First(feature => feature.Key == key).BuiltInJson
        );
        foreach (var key in keys)
            _services.PublishFeature(key, value);
        return () =>
        {
            foreach (var (key, record) in sound)
                _services.PublishFeature(key, record);
        };
    }

    /// <summary>Things may lie elsewhere than before.</summary>
    private string Owned()
    {
        var player = _game.Master.BoardEntity;
        var things = player
            .Positions.Select(place => place.Item)
            .Concat(player.Inventory.InventoryItems)
            .OfType<ItemEntity>()
            .Select(item => item.ToItemInfo())
            .Concat(player.User.ActiveRewards.Select(reward => reward.ToItemInfo()));
        return string.Join(
            '\n',
            Text(things),
            Text(player.SeenItemList),
            string.Join(' ', player.User.SeasonPassEntity!.Seasons.Select(season => $"{season.ID}: {season.Point} {season.IsPaid}")),
            string.Join(' ', player.GetOffers().Offers.Select(offer => $"{offer.OfferID} {offer.CalculatedEndTimeMillis} {offer.Ended}")),
            $"album {CardAlbumManager.Current?.CurrentAlbum?.ID}",
            $"party {DailyChallengeManager.Current?.CurrentDay?.ID}"
        );

        static string Text(IEnumerable<ItemInfo> items) => string.Join(' ', items.Select(item => $"{item}").Order());
    }
}
