/*
 * Starts the game while its configuration service or content pack host is failing and checks that
 * the player's belongings are the same afterwards. The single test gives the player items,
 * describes all of them as text, and closes the game. It then runs one start with the failure and
 * two without it, and compares the descriptions. Failures begin and end only while the game is
 * closed. The constructor must point the game to the pack host and the fake services before the
 * first start.
 */
using Newtonsoft.Json.Linq;
using Tests.PacksTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

/// <summary>The player must lose nothing if a service fails or a content pack is missing.</summary>
public sealed class ServiceFailureTests : IDisposable
{
    /// <summary>The keys are days after the first day of the test clock.</summary>
    private static readonly Dictionary<int, string[]> EventItemsByDay = new()
    {
        // A suitcase, and sweets of the piñata.
        [34] = ["3021_1", "4101_2"],
        // A brass lamp and a silver lamp.
        [39] = ["3030_1", "3031_1"],
    };

    private const string AlbumPackLabel = "postcards";

    /// <summary>
    /// These keys are withheld or made unreadable together, so that all of these features lose
    /// their configuration in the same start.
    /// </summary>
    private static readonly string[] ConfigKeysOfFeatures =
    [
        DailyChallengeFeature.RemoteConfig.Key,
        CardAlbumFeature.RemoteConfig.Key,
        SeasonPassFeature.RemoteConfig.Key,
        SpecialOffersFeature.RemoteConfig.Key,
        RemoteFeatures.FeatureCalendar.Key,
        ConfigKeys.FeatureKeyPrefix + "orlans_pinata_party_config",
    ];

    /// <summary>
    /// Field initializers run before the constructor body, so the host already has its address when
    /// the settings below need it.
    /// </summary>
    private readonly ContentPackHost _packHost = new ContentPackHost().AddPackFromProject(AlbumPackLabel).PublishPacks();
    /// <summary>
    /// Not started here, because each test case starts it on its own day.
    /// </summary>
    private readonly HeadlessGame _game = new();
    private readonly FakeOnlineServices _services;

    public ServiceFailureTests()
    {
        HeadlessGame.EnableGameFeatures("CardAlbum", "DailyChallenge", "PinataParty", "SeasonPass", "SpecialOffers");
        HeadlessGame.SetPaymentStoreEnabled(true);
        AppSettings.SettingOverridesByName["AddressableCdnHost"] = _packHost.Url;
        AppSettings.SettingOverridesByName["ServiceProfile"] = "packs";
        _services = _game.StartFakeOnlineServices();
    }

    public enum ServiceFailure
    {
        NoResponse,
        ResponseDuringStart,
        ResponseAfterSeconds,
        IncompleteResponse,
        UnreadableConfig,
        UnreadableConfigWithoutCache,
        CalendarWithoutParts,
        DailyChallengeSwitchedOff,
        ContentPackMissing,
    }

    /// <summary>
    /// Combines each of the 9 failures with both days, which gives 18 cases.
    /// </summary>
    public static IEnumerable<object[]> FailuresOnEachDay =>
        from failure in Enum.GetValues<ServiceFailure>()
        from day in EventItemsByDay.Keys
        select new object[] { failure, day };

    public void Dispose()
    {
        // The game goes first, so that it is no longer running when its pack host disappears.
        _game.Dispose();
        _packHost.Dispose();
    }

    [Theory]
    [MemberData(nameof(FailuresOnEachDay))]
    public void ATemporaryServiceFailureDoesNotChangeWhatThePlayerOwns(ServiceFailure failure, int day)
    {
        // The day is converted to seconds after the start of the test clock. It decides which
        // event items the case uses.
        _game.StartAtLevel(12, day * DateUtils.SecondsPerDay);
        // Season and album must have been loaded before points, passes and cards can be given.
        _game.RunUntil(() => CurrentGame.Season != null && CardAlbumManager.Current!.CurrentAlbum != null);
        CardAlbumManager.Current!.CurrentAlbum!.StartAlbum();
        GiveSeasonPointsAndGoldPass();
        GiveCardPacksAndHairItemAndEventItems(EventItemsByDay[day]);
        // A start restores missing spawners.
        _game.Restart();
        _game.RunFor(4);
        var ownedBefore = DescribeOwnedItems();
        var discoveredBefore = _game.GameRoot.PlayerSave.RewardClaimableItemList.ToHashSet();
        var seasonId = CurrentGame.Season!.Config.ID;
        _game.Close();

        // Must happen between Close and Start, since it may damage or delete files that the next
        // start reads.
        var endFailure = StartFailureAndGetEndAction(failure);
        _game.Start();
        // Fifteen seconds also cover the slowest response, which takes 5 seconds, so the case
        // includes what the game does when the configuration arrives late.
        _game.RunFor(15);
        AssertPlayerCanContinueDuringFailure();
        _game.Close();
        endFailure();

        // The second start must not restore items again.
        _game.Start();
        _game.RunFor(4);
        _game.Restart();
        _game.RunFor(4);
        // Items are described without their place, so those taken from the rewards area during the
        // failure still count as owned.
        Assert.Equal(ownedBefore, DescribeOwnedItems());
        // The player must discover the removed items again.
        if (failure != ServiceFailure.DailyChallengeSwitchedOff)
            Assert.Superset(discoveredBefore, _game.GameRoot.PlayerSave.RewardClaimableItemList.ToHashSet());

        void AssertPlayerCanContinueDuringFailure()
        {
            // The season must stay the same even while its configuration is missing, or its points
            // would belong to another one.
            Assert.Equal(seasonId, CurrentGame.Season?.Config.ID);
            TakeItemsOfSetFromRewardsArea(HairSetId);
            TapItems(_game.Board.Items.Where(item => ItemsOfFeaturesWithoutConfig.FindItemSet(item.Entity.SetID) != null));
        }
    }

    private static void GiveSeasonPointsAndGoldPass()
    {
        CurrentGame.Season!.SavedSeasonProgress.IsOpenedBefore = true;
        CurrentGame.Season.AddSeasonPoints(84);
        CurrentGame.Season.SavedSeasonProgress.SetPassType(SeasonPassType.GoldPass);
    }

    private void GiveCardPacksAndHairItemAndEventItems(string[] eventItems)
    {
        // Puts the two event items at (3, 4) and (4, 4). The next loop adds them to the rewards as
        // well, so both places are tested.
        foreach (var (index, item) in eventItems.Index())
            _game.PutItem(item, 3 + index, 4);
        // A code such as "3021_1" is split into the item set 3021 and the level 1.
        foreach (var item in (string[])[PinkCardPack, GoldenCardPack, HairLevel3, .. eventItems])
            _game.User.AddWonItem(int.Parse(item.Split('_')[0]), int.Parse(item.Split('_')[1]), "test");
        _game.Board.SavePlayerData();
    }

    /// <summary>Items of an unavailable feature must not block the items below them.</summary>
    private void TakeItemsOfSetFromRewardsArea(int itemSetId)
    {
        // One tap may take a different item that lies above, so it taps until the set is gone. The
        // limit of 12 keeps a blocked area from looping forever, and the assertion below then
        // fails.
        for (var taps = 0; taps < 12 && _game.User.ActiveRewards.Exists(reward => reward.SetID == itemSetId); taps++)
        {
            _game.Tap("RewardsAreaController/Button");
            _game.RunFor(1);
        }
        Assert.DoesNotContain(_game.User.ActiveRewards, reward => reward.SetID == itemSetId);
    }

    private void TapItems(IEnumerable<ItemController> items)
    {
        // The places are copied to a list first, because tapping can change the items on the board
        // while the loop runs.
        foreach (var place in items.Select(item => item.Entity.BoardIndex).ToList())
        {
            for (var taps = 0; taps < 4; taps++)
            {
                _game.Tap($"{place.x},{place.y}");
                _game.RunFor(0.5f);
            }
            var name = HeadlessEngine.FindVisibleNode("SelectedItemInfoPanel/NameText")!.GetComponent<Label>()!.Text;
            Assert.NotEqual("", name);
            Assert.DoesNotContain("[", name);
        }
    }

    /// <returns>An action that ends the failure.</returns>
    private Action StartFailureAndGetEndAction(ServiceFailure failure)
    {
        // A damaged cache together with a silent service leaves the game no readable configuration
        // at all. The four failures below delete the cache instead, and the remaining ones keep
        // it.
        if (failure is ServiceFailure.NoResponse)
            PlayerDataFiles.WriteText(ConfigSdkKeyValueStore.ConfigCacheFileName, "damaged");
        else if (
            failure
            is ServiceFailure.ResponseDuringStart
                or ServiceFailure.ResponseAfterSeconds
                or ServiceFailure.IncompleteResponse
                or ServiceFailure.UnreadableConfigWithoutCache
        )
            PlayerDataFiles.Delete(ConfigSdkKeyValueStore.ConfigCacheFileName);
        switch (failure)
        {
            case ServiceFailure.NoResponse:
                _services.ConfigurationServiceState = FakeOnlineServiceState.Silent;
                break;
            case ServiceFailure.ResponseDuringStart or ServiceFailure.ResponseAfterSeconds:
                _services.ConfigurationServiceState = FakeOnlineServiceState.Slow;
                // The responses arrive after the start has stopped waiting, but before the board is built.
                _services.SlowResponseSeconds = failure == ServiceFailure.ResponseDuringStart ? 0.2f : 5;
                break;
            case ServiceFailure.IncompleteResponse:
                _services.WithheldRemoteFeatureKeys.UnionWith(ConfigKeysOfFeatures);
                break;
            case ServiceFailure.UnreadableConfig or ServiceFailure.UnreadableConfigWithoutCache:
                // The number 7 is valid JSON but not the object that a feature's configuration
                // consists of.
                return PublishConfigAndGetUndoAction(7, ConfigKeysOfFeatures);
            case ServiceFailure.CalendarWithoutParts:
                return PublishConfigAndGetUndoAction(new JObject(), RemoteFeatures.FeatureCalendar.Key);
            case ServiceFailure.DailyChallengeSwitchedOff:
                return PublishConfigAndGetUndoAction(new JObject { ["Disable"] = true }, DailyChallengeFeature.RemoteConfig.Key);
            case ServiceFailure.ContentPackMissing:
                // Deleting the downloaded packs is not enough, as the game could fetch them again.
                // The server has to stop as well, and starting it ends the failure.
                Directory.Delete(PlayerDataFiles.GetPath("packs"), recursive: true);
                _packHost.StopServer();
                return _packHost.StartServer;
        }
        // Reached by the failures that only change the state of the service. It resets both
        // settings, whichever of them was changed.
        return () =>
        {
            _services.ConfigurationServiceState = FakeOnlineServiceState.Well;
            _services.WithheldRemoteFeatureKeys.Clear();
        };
    }

    private Action PublishConfigAndGetUndoAction(JToken value, params string[] keys)
    {
        // Read before anything is published, because publishing replaces these values. A key
        // without a forced rule falls back to the JSON built into the game.
        var originalValues = keys.ToDictionary(
            key => key,
            key =>
                LocalConfigService.Profile.ConfigDefinitionsByKey.GetValueOrDefault(key).Record?.SelectToken("Rules[0].Force")
                ?? AllRemoteFeatures.List.First(feature => feature.Key == key).BuiltInJson
        );
        foreach (var key in keys)
            _services.PublishRemoteFeature(key, value);
        return () =>
        {
            foreach (var (key, original) in originalValues)
                _services.PublishRemoteFeature(key, original);
        };
    }

    private string DescribeOwnedItems()
    {
        var player = _game.GameRoot.PlayerSave;
        // Board, inventory and rewards form one list, so moving an item between them changes
        // nothing. OfType also drops the null entries of empty places.
        var items = player
            .Positions.Select(place => place.Item)
            .Concat(player.Inventory.InventoryItems)
            .OfType<ItemEntity>()
            .Select(item => item.ToItemInfo())
            .Concat(player.User.ActiveRewards.Select(reward => reward.ToItemInfo()));
        return string.Join(
            '\n',
            DescribeItems(items),
            DescribeItems(player.SeenItemList),
            string.Join(' ', player.User.SeasonPassEntity!.Seasons.Select(season => $"{season.ID}: {season.Point} {season.IsPaid}")),
            string.Join(
                ' ',
                player.GetPopupOffersEntity().Offers.Select(offer => $"{offer.OfferID} {offer.CalculatedEndTimeMillis} {offer.Ended}")
            ),
            $"album {CardAlbumManager.Current?.CurrentAlbum?.ID}",
            $"party {DailyChallengeManager.Current?.CurrentDayHandler?.ID}"
        );

        // Sorting makes the order irrelevant, while duplicates stay: losing one of two equal items
        // still changes the text.
        static string DescribeItems(IEnumerable<ItemInfo> items) => string.Join(' ', items.Select(item => $"{item}").Order());
    }
}
