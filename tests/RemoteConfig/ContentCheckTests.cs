using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>The content check finds mistakes of designers, and accepts what is only unusual.</summary>
public sealed class ContentCheckTests
{
    private const string SeasonCycleJson = "AnchorYear: 2026, AnchorMonth: 1, AnchorDay: 7, SeasonDurationDays: 28, SeasonsPerCycle";

    /// <summary>The config of the Moonlight Garden with the ids of the Midnight Bakery.</summary>
    private static string BakeryBoardWeekJson =>
        Regex.Replace($"{LocalConfigProfile.FindFeatureOverride("qr_fashion_show_config")!["Events"]![0]}", "101(0[0-4])", "102$1");

    /// <summary>Adds a chest, which the Midnight Bakery does not have.</summary>
    private const string ConfigRuleAddingChestToGardenBoard =
        "Force: { '$base': 'qr_fashion_show_config', 'Events[0].InitialPositionData[18]': { IsItemPresent: true, SetID: 111, LevelID: 1 } }";

    /// <summary>A season pass whose last step takes as many points as all steps together.</summary>
    private const string ConfigRuleWithTooManyPointsInLastSeasonStep =
        "Force: { '$base': 'default_season_pass_config', 'SeasonPasses[0].JsonData.Phases[14]': { PhaseID: 15, TotalPoint: 3800 } }";

    [Fact]
    public void TheContentFilesOfTheGameHaveNoErrors() => Assert.Empty(ContentCheckRunner.FindAllErrors());

    [Fact]
    public void TheContentCheckReportsEachKindOfMistake()
    {
        (string Feature, string Record, string Fault)[] records =
        [
            ("shop_config", "{ GemPackageList: [{ ID: 1, PriceCent: 149 }] }", "leaves out NewShopActive"),
            ("energy_multiplier", "{ CurrencyClosestLevelProbability: 0.5 }", "leaves out IsActive"),
            ("shop_config", "{ GemPackageList: [{ ID: 1, PriceCent: 1.49 }] }", "PriceCent: 1.49 must be a whole number"),
            ("shop_config", "{ GemPackageList: [{ ID: 1, PriceCent: 0 }] }", "PriceCent must be at least 1"),
            ("offers", "{ SpecialOffers: [{ OfferID: 'treat', Type: '1+3' }] }", "there is no kind of offer 1+3"),
            (
                "offers",
                "{ SpecialOffers: [{ OfferID: 'treat', Packages: [{ Rewards: { BoosterCountById: [0, 0, 0, 0, 1] } }] }] }",
                "there is no booster 5"
            ),
            ("offers", "{ SpecialOffers: [{ OfferID: 'treat', Title: { en: 'Treat' } }] }", "there is no text key_offer_treat_desc"),
            (
                "offers",
                "{ '$base': 'qr_offers', 'SpecialOffers[0].Title': { en: 'Treat', de: 'Nascherei', ko: ' ' } }",
                "Offer double_treat has a Title without ja, fr, es, ko, it, pt: players with these languages see 'Treat'"
            ),
            ("offers", "{ SpecialOffers: [] }", "leaves out FeatureOffers"),
            ("online_logic", "{ PopupShowIntervalSeconds: 60, PopupShowIntervalSeconds: 90 }", "'PopupShowIntervalSeconds' already exists"),
            (
                "offers",
                "{ SpecialOffers: [{ OfferID: 'double_treat', Packages: [{ SerializedPackageID: 'double_treat_gift', Rewards: { GemAmount: 9 } }] }] }",
                "leaves out SpecialOffers[double_treat].Packages[double_treat_gift].IsFree"
            ),
            (
                "offers",
                "{ SpecialOffers: [{ OfferID: 'treat', Packages: [{ SerializedPackageID: 'double_treat_gift', Rewards: { GemAmount: 9 } }] }] }",
                "Offer treat sells double_treat_gift, which is not a product"
            ),
            (
                "offers",
                "{ '$base': 'qr_offers', 'FeatureOffers[+]': { OfferID: 'double_treat', Active: true } }",
                "Offer double_treat is listed 2 times, but only the first is sold"
            ),
            (
                "chest_config",
                "{ '$base': 'default_chest_config', 'PerishableConfigs[+]': { SetIDLevel: '60_1', Capacity: 3 } }",
                "PerishableConfigs: 60_1 is listed 2 times, but only one entry is used"
            ),
            (
                "spawner_config",
                "{ '$base': 'default_spawner_config', 'SpawnerConfigs[0]': { SetIDLevel: '10_4', ChargeTime: 60 } }",
                "leaves out SpawnerConfigs[10_4].UsesEnergy"
            ),
            ("balance_collectable_config", "{ ExtraItemMinLevel: 3 }", "leaves out CollectableItems"),
            ("season_pass_config", "{ SeasonPasses: [] }", "players lose their unclaimed rewards"),
            (
                "endless_config",
                "{ EndlessOfferDataList: [{ Id: 1 }], DaduvOfferDataList: [] }",
                "step 1 of the treasure trail sells the unknown package"
            ),
            (
                "dynamic_board_task_config",
                "{ '$base': 'default_dynamic_board_task_config', 'BoardTaskLevelConfigList[0]': { Level: 1 } }",
                "BoardTaskLevelConfigList[0].TierConfigs is missing, empty or 0: players get no tasks"
            ),
            (
                "boardtask_config",
                $"{{ CompressedString: '{JsonUtils.Compress("{ BoardTaskData: { TaskList: [{ TaskNo: 1, XP: 4 }] } }")}' }}",
                "task 1 must give coins and XP"
            ),
            ("meta_task_config", $"{{ CompressedString: '{JsonUtils.Compress("{}")}' }}", "makeovers give no rewards"),
            (
                "offers",
                "{ '$base': 'qr_offers', 'SpecialOffers[0].Packages[+]': { IsFree: true, Rewards: { EnergyAmount: 100 } } }",
                "Offer double_treat must have 2 packages, as its Type says, not 3"
            ),
            (
                "offers",
                "{ SpecialOffers: [{ OfferID: 'treat', Packages: [{ Rewards: { BundleItemsExtra: [{ SetID: 10102, LevelID: 3 }] } }] }] }",
                "1 of Item 10102_3: this item exists only on the board of its board week"
            ),
            (
                "orlans_date_night_config",
                "{ '$base': 'qr_orlans_date_night_config', 'Rewards[1]': { NeededPoint: 50, Items: [{ SetId: 10102, Level: 4 }] } }",
                "1 of Item 10102_4: this item exists only on the board of its board week"
            ),
            (
                "daily_supplies_config",
                "{ '$base': 'default_daily_supplies_config', DurationMs: 86400 }",
                "DurationMs: 86400 ms is only 1 min 26 s. If you meant seconds, write 86400000"
            ),
            ("endless_config", "{ '$base': 'default_endless_config', StartTimeMs: 1736668800 }", "is a date in January 1970"),
            (
                "spawner_config",
                "{ '$base': 'default_spawner_config', 'SpawnerConfigs[0].ChargeTime': 180000 }",
                "ChargeTime: 180000 s is 50 h 0 min. If you meant milliseconds, write 180"
            ),
            (
                "starter_pack_config",
                "{ '$base': 'qr_starter_pack_config', StarterPackIntervalListSecond: [3600, 7200000] }",
                "StarterPackIntervalListSecond[1]: 7200000 s is 2000 h"
            ),
            (
                "balance_calendar_config",
                "{ '$base': 'default_calendar_config', 'DailyRewardDataList[11].UnlimitedEnergy.Duration': 300000 }",
                "unlimited energy for 5000 hours"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].TotalEnergyFillTime': 129600000 }",
                "If you meant milliseconds, write 129600"
            ),
            (
                "hat_trick_config",
                "{ '$base': 'qr_hat_trick_config', 'MainConfig.InitialEventCurrency': 1.5 }",
                "InitialEventCurrency: 1.5 must be a whole number"
            ),
            (
                "hat_trick_config",
                "{ '$base': 'qr_hat_trick_config', 'MainConfig.InitalEventCurrency': 6 }",
                "MainConfig.InitalEventCurrency: there is no such member"
            ),
            (
                "daily_supplies_config",
                "{ '$base': 'default_daily_supplies_config', 'DailySuppliesList[2]': { Type: 3 } }",
                "DailySuppliesList[2].Type: 3 is not allowed here"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].InitialPositionData[+]': {} }",
                "board week 10100: InitialPositionData must have"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].Tasks.TaskList[+]': [{ TaskNo: 35, LevelCondition: 8, XP: 5, Goals: [{ ItemSet: 10104, ItemLevel: 1, Quantity: 1 }] }] }",
                "task 35 asks for an item of a set that no spawner gives"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].Levels.LevelItems[3]': { Level: 5, TotalXP: 180 } }",
                "the tasks of level 4 must give exactly its 180 XP"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].Tasks.TaskList[+]': { TaskNo: 34 } }",
                "board week 10100: task 34 is listed 2 times"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].Tasks.TaskList[+]': {} }",
                "board week 10100: task 0 never appears"
            ),
            (
                "fashion_show_config",
                "{ '$base': 'qr_fashion_show_config', 'Events[0].InitialPositionData[17]': {} }",
                "board week 10100: players cannot start"
            ),
            ("fashion_show_config", "{ Events: [{ Index: 10100, Disabled: true }, { Index: 10100 }] }", "board week 10100 is listed twice"),
            (
                "feature_calendar",
                $"{{ SeasonPassCycle: {{ {SeasonCycleJson}: 1, Seasons: [{{ AddressableLabel: 'season_pass_9' }}] }} }}",
                "no season season_pass_9"
            ),
            (
                "feature_calendar",
                $"{{ CardCollectionCycle: {{ {SeasonCycleJson}: 1, Seasons: [{{ AddressableLabel: 'gosip' }}] }} }}",
                "did you mean gossip?"
            ),
            (
                "feature_calendar",
                $"{{ CardCollectionCycle: {{ {SeasonCycleJson}: 1, Seasons: [{{ AddressableLabel: 'gossip' }}, {{ AddressableLabel: 'postcards' }}] }} }}",
                "postcards is never used: SeasonsPerCycle is 1"
            ),
            (
                "feature_calendar",
                $"{{ CardCollectionCycle: {{ {SeasonCycleJson.Replace("2026", "2096")}: 1, Seasons: [{{ AddressableLabel: 'gossip' }}] }} }}",
                "there is no season before 2096"
            ),
            (
                "feature_calendar",
                $"{{ CardCollectionCycle: {{ {SeasonCycleJson}: 1, EndGapSeconds: 3600000, Seasons: [{{ AddressableLabel: 'gossip' }}] }} }}",
                "EndGapSeconds is as long as a season"
            ),
            ("feature_calendar", "{ DefaultBoardEventIndexes: [10250] }", "there is no board week 10250"),
            ("feature_calendar", "{ DefaultBoardEventIndexes: [10100] }", "without WeeklyRotation there are no events"),
            (
                "feature_calendar",
                "{ DefaultBoardEventIndexes: [10100], WeeklyRotation: { CycleWeeks: 1, Weeks: [{}] } }",
                "board week 10100 never starts"
            ),
            (
                "feature_calendar",
                "{ BoardEventYearlyThemes: [{ BoardEventIndex: 1030, StartMonth: 12, StartDay: 1, EndMonth: 12, EndDay: 31 }] }",
                "there is no board week 1030"
            ),
            (
                "feature_calendar",
                "{ OfferCalendar: { SeasonalDateRanges: [{ OfferID: 'cristmas', StartMonth: 14, StartDay: 1, EndMonth: 12, EndDay: 31 }] } }",
                "there is no offer cristmas"
            ),
            (
                "feature_calendar",
                "{ OfferCalendar: { SeasonalDateRanges: [{ OfferID: 'double_treat', StartMonth: 14, StartDay: 1, EndMonth: 12, EndDay: 31 }] } }",
                "the start or end is not a valid date"
            ),
            (
                "feature_calendar",
                "{ OfferCalendar: { Weeks: [{ Parts: [{ SeasonalOfferIDs: ['treat'] }] }] } }",
                "the offer treat never appears: it has no dates"
            ),
            (
                "feature_calendar",
                "{ OfferCalendar: { Weeks: [{ Parts: [{ DefaultOfferIDs: ['generic_buyall'] }] }] } }",
                "generic_buyall refers to a list of offers that is empty"
            ),
        ];
        (string Feature, string Rule, string Fault)[] rules =
        [
            ("energy_refill_config", "{ Condition: { Level: { $gte: 10 } }, Force: { InitialCost: 12 } }", "a Condition uses 'Level'"),
            ("energy_refill_config", "{ Condition: { level: { gte: 10 } }, Force: { InitialCost: 12 } }", "a Condition uses 'gte'"),
            ("energy_refill_config", "{ Condition: null, Force: { InitialCost: 12 } }", "rule 3 applies to all players"),
            ("energy_refill_config", "{ HashAttribute: 'user_id', Variations: [{ InitialCost: 12 }] }", "needs at least two Variations"),
            (
                "hot_sales_config",
                "{ HashAttribute: 'user_id', Weights: [90, 10], Variations: [{ Disable: true }, { Disable: true }] }",
                "write 10% as 0.1"
            ),
            (
                "mini_board_progression_config",
                """
                { HashAttribute: 'user_id', Variations: [{ '$base': 'qr_mini_board_progression_config' },
                    { '$base': 'qr_mini_board_progression_config', 'MiniBoardProgression.TargetItemLevels[+]': 11 }] }
                """,
                "the last of the TargetItemLevels must be the highest level of set"
            ),
        ];
        (string File, string Good, string Bad, string Fault)[] looks =
        [
            ("events/2/event", "date/scene", "date/sceen", "Look.Scene: there is no picture events/date/sceen"),
            ("events/10100/event", "garden/header", "garden/haeder", "HeaderImage: there is no picture"),
            ("events/10100/event", "\"on-night\"", "\"on-nigth\"", "TitleFontMaterial: there is no style on-nigth"),
            ("events/10100/board", "\"EnergySetID\": 10104", "\"EnergySetID\": 10204", "EnergySetID is 10204"),
            ("events/10100/items", "\"FeatureID\": 10100", "\"FeatureID\": 10200", "must have the FeatureID 10100, not 10200"),
            ("events/10100/items", "\"Count\": 7", "\"Count\": 6", "the balance uses 10103_7, 10102_7"),
            ("events/10100/board", "garden/cell-light", "garden/cell-ligth", "BoardCellData.BackgroundWarm: there is no picture"),
            ("seasons/season_pass_1", "opera/start", "opera/strat", "StartImage: there is no picture"),
            ("seasons/season_pass_2", "\"FreeTextColor\": \"#", "\"FreeTextColor\": \"#F", "FreeTextColor: #F"),
            ("albums/gossip", "girl-pigtails:CALM", "girl-pigtials:CALM", "Pages[0].Cards[2]: there is no picture"),
            ("events/7/event", "GLASSES_PINK RIBBON_BLUE", "GLASSES_PINK RIBON_BLUE", "there is no hat RIBON_BLUE"),
            ("events/8/event", "\"GuessWhoPopup\"", "\"GuesWhoPopup\"", "MainPopup: there is no view GuesWhoPopup"),
            ("challenge/concepts", "\"Emblem\"", "\"Emblm\"", "102.Emblm: there is no such member"),
        ];
        using var content = new ContentFolderCopy();
        WriteConfigRules(
            content,
            records.Select(slip => (slip.Feature, $"{{ Force: {slip.Record} }}")).Concat(rules.Select(slip => (slip.Feature, slip.Rule)))
        );
        foreach (var (file, good, bad, _) in looks)
            content.WriteFile(file + ".json", Assets.ReadText(file + ".json").Replace(good, bad));
        content.WriteFile("seasons2/winter.json", "{}");
        content.WriteFile("albums/torn.json", """{ "Pages": [{ "Cards": ["2010_3 0 -2"] }] }""");

        var faults = ContentCheckRunner.FindAllErrors(content.FolderPath);

        foreach (
            var (file, error) in records
                .Select(slip => ("tried/qr_" + slip.Feature, slip.Fault))
                .Concat(rules.Select(slip => ("tried/qr_" + slip.Feature, slip.Fault)))
                .Concat(looks.Select(slip => (slip.File, slip.Fault)))
                .Append(("seasons2/winter", "the game does not read this file"))
                .Append(("albums/torn", "needs a name, a position and a size"))
        )
            Assert.True(
                faults.Exists(named => named.Contains(file) && named.Contains(error)),
                $"{file}: {error}\n{string.Join('\n', faults)}"
            );
    }

    [Fact]
    public void TheContentCheckAcceptsUnusualButValidConfigs()
    {
        using var content = new ContentFolderCopy();
        WriteConfigRules(
            content,
            [
                ("energy_refill_config", "{ Force: { InitialCost: 12 } }"),
                (
                    "energy_refill_config",
                    "{ Key: 'refill', HashAttribute: 'user_id', Variations: [{ InitialCost: 15 }, { InitialCost: 20 }] }"
                ),
                ("energy_refill_config", "{ Key: 'refill', HashAttribute: 'user_id', Variations: [0, { InitialCost: 15 }] }"),
                (
                    "energy_refill_config",
                    """
                    { HashAttribute: 'user_id', Weights: [0.33, 0.33, 0.33], Variations: [{ InitialCost: 15 }, { InitialCost: 20 }, { InitialCost: 25 }],
                        Condition: { $or: [{ country: { $in: ['DE', 'AT'] } }, { feature_value_qr_offers: { $not: { $exists: true } } }] } }
                    """
                ),
                ("rewarded_energy", "{ Force: 33 }"),
                ("shop_config", "{ Force: { '$base': 'default_shop_config', GemPackageList: [{ ID: 1, PriceCent: 149 }] } }"),
                ("shop_config", "{ Force: { NewShopActive: false } }"),
                // This package is sold on the board to which its items belong.
                (
                    "shop_config",
                    "{ Force: { '$base': 'default_shop_config', TieredPackageList: [{ ID: 40, BundleItemsExtra: [{ SetID: 10102, LevelID: 3 }] }] } }"
                ),
                ("energy_multiplier", "{ Force: { IsActive: false } }"),
                ("timelimited_task_config", "{ Force: { IsActive: false } }"),
                ("hat_trick_config", "{ Force: { '$base': 'qr_hat_trick_config', 'MainConfig.InitialEventCurrency': 6 } }"),
                ("pool_race_config", "{ Force: { '$base': 'qr_pool_race_config', 'BotConfig.UpdateIntervalMs': 45000 } }"),
                ("chest_config", "{ Force: { '$base': 'default_chest_config', 'ChestConfigs[0].ChargeTime': 172800 } }"),
                ("starter_pack_config", "{ Force: { '$base': 'qr_starter_pack_config', StarterPackDurationSecond: 604800 } }"),
                ("fashion_show_config", "{ Force: { '$base': 'qr_fashion_show_config', 'Events[0].TotalEnergyFillTime': 120000 } }"),
                ("endless_config", "{ Force: { EndlessOfferDataList: [], DaduvOfferDataList: [] } }"),
                ("hot_sales_config", "{ Force: { Slots: [], InitialStocks: [] } }"),
                ("fashion_show_config", "{ Force: { Events: [{ Index: 10100, Disabled: true }] } }"),
                ("offers", "{ Force: { SpecialOffers: [{ OfferID: 'double_treat', Active: false, Type: '1+1' }], FeatureOffers: [] } }"),
                (
                    "offers",
                    "{ Force: { '$base': 'qr_offers', 'SpecialOffers[+]': { OfferID: 'double_treat', Active: false, Type: '1+1' } } }"
                ),
                (
                    "offers",
                    "{ Condition: { country: 'KR' }, Force: { '$base': 'qr_offers', 'SpecialOffers[0].Title': { en: 'Chuseok', ko: '추석' } } }"
                ),
                ("season_pass_config", "{ Force: { SeasonPasses: [{ ID: 1, Enabled: false }] } }"),
                (
                    "card_collection",
                    "{ Force: { '$base': 'qr_card_collection', 'Collections[0].CardSalesConfig': { DisableCardSales: true } } }"
                ),
                // In the built-in config, the first day also offers an ad clip.
                (
                    "balance_calendar_config",
                    "{ Force: { '$base': 'default_calendar_config', 'DailyRewardDataList[0]': { ID: 1, Currencies: [{ Id: 62, Quantity: 3 }] } } }"
                ),
                ("fashion_show_config", $"{{ Force: {{ '$base': 'qr_fashion_show_config', 'Events[+]': {BakeryBoardWeekJson} }} }}"),
                // Task numbers may have gaps.
                (
                    "fashion_show_config",
                    """
                    { Force: { '$base': 'qr_fashion_show_config', 'Events[0].Tasks.TaskList[5]':
                        { TaskNo: 60, LevelCondition: 2, XP: 10, Goals: [{ ItemSet: 10102, ItemLevel: 4, Quantity: 1 }] } } }
                    """
                ),
                ("orlans_pinata_party_config", "{ Force: { ID: 1, Disable: true } }"),
                ("mini_board_progression_config", "{ Force: { MainConfig: { ID: 10, Disable: true } } }"),
                (
                    "offers",
                    """
                    { Force: { SpecialOffers: [{
                        OfferID: 'christmas_treat', AddressableLabel: 'DoubleTreat', IsSpecial: true, Type: '1+1',
                        Title: { en: 'Christmas Treat' }, Description: { en: 'Take one' }, Packages: [
                            { SerializedPackageID: 'double_treat', Rewards: { GemAmount: 200 } },
                            { SerializedPackageID: 'christmas_gift', IsFree: true, Rewards: { EnergyAmount: 200 } }
                        ]
                    }], FeatureOffers: [] } }
                    """
                ),
                (
                    "feature_calendar",
                    $$"""
                    { Force: {
                        '$base': 'default_feature_calendar_config', DefaultBoardEventIndexes: [10100, 10200],
                        SeasonPassCycle: { {{SeasonCycleJson}}: 4, Seasons: [{ AddressableLabel: 'season_pass_1' }, { AddressableLabel: 'season_pass_2' }] },
                        BoardEventYearlyThemes: [{ BoardEventIndex: 10200, StartMonth: 12, StartDay: 20, EndMonth: 2, EndDay: 29 }],
                        OfferCalendar: { Weeks: [{ Parts: [{ DurationDays: 3, SeasonalOfferIDs: ['christmas_treat'], DefaultOfferIDs: ['double_treat'] }] }],
                            SeasonalDateRanges: [{ OfferID: 'christmas_treat', StartMonth: 12, StartDay: 20, EndMonth: 1, EndDay: 6 }] }
                    } }
                    """
                ),
            ]
        );
        content.WriteFile(
            "seasons/season_pass_1.json",
            Assets.ReadText("seasons/season_pass_1.json").Replace("\"seasons/opera/icon\"", "\"ui/gem\"")
        );
        AllowChestsInMoonlightGarden(content);
        content.WriteFile("service/garden/qr_fashion_show_config.json", $"{{ Rules: [{{ {ConfigRuleAddingChestToGardenBoard} }}] }}");
        content.WriteFile(
            "service/garden/qr_season_pass_config.json",
            $"{{ Rules: [{{ {CreateConfigRuleCopyingSeasonOrAlbum("default_season_pass_config", "SeasonPasses", 1002, "season_pass_2")} }}] }}"
        );
        content.WriteFile(
            "service/double/qr_season_pass_config.json",
            $"{{ Rules: [{{ {CreateConfigRuleThatSetsStepsOfFirstSeason(stepCount: 15, pointFactor: 2)} }}] }}"
        );
        content.WriteFile("service/slow/qr_season_pass_config.json", $"{{ Rules: [{{ {ConfigRuleWithTooManyPointsInLastSeasonStep} }}] }}");
        content.WriteFile(
            "service/slow/qr_feature_calendar.json",
            $$"""
            { Rules: [{ Force: { '$base': 'default_feature_calendar_config',
                SeasonPassCycle: { {{SeasonCycleJson.Replace("28", "56")}}: 1, Seasons: [{ AddressableLabel: 'season_pass_1' }] } } }] }
            """
        );

        Assert.Empty(ContentCheckRunner.FindAllErrors(content.FolderPath));
    }

    /// <summary>A build must not fail only because the last season has ended.</summary>
    [Fact]
    public void TheContentCheckAcceptsSeasonsAndAlbumsThatAreLongOverOrFarAway()
    {
        using var content = CreateContentWithPastAndFutureSeasons();

        Assert.Empty(ContentCheckRunner.FindAllErrors(content.FolderPath));
    }

    /// <summary>The error explains the IDs, because the designer may have entered a list position.</summary>
    [Fact]
    public void TheForecastListsSeasonsAndAlbumsThatEndedMoreThanAYearAgo()
    {
        using var content = CreateContentWithPastAndFutureSeasons();

        Assert.Equal(
            [
                "past: season 4 ended more than a year ago: IDs count all seasons of the calendar, and the next season_pass_2 has the ID 26",
                "past: album 2002 ended more than a year ago: IDs count all albums of the calendar, and the next gossip has the ID 2013",
            ],
            EventForecast.FindMissingEvents(ForecastStart, ConfigProfileWithEndedSeason)
        );
        // One year earlier, the season and the album had ended only recently.
        Assert.Empty(EventForecast.FindMissingEvents(ForecastStart.AddYears(-1), ConfigProfileWithEndedSeason));
    }

    [Fact]
    public void TheForecastListsSeasonsThatStartInMoreThanAYear()
    {
        using var content = CreateContentWithPastAndFutureSeasons();

        // Season 36 starts in less than a year.
        Assert.Equal(
            [
                "season38: season 38 starts in more than a year: IDs count all seasons of the calendar, and the next season_pass_2 has the ID 26",
            ],
            EventForecast.FindMissingEvents(ForecastStart, "season36", "season38")
        );
    }

    [Fact]
    public void TheContentCheckReportsFilesThatDoNotMatchOtherFilesOfTheirProfile()
    {
        (string File, string Rule, string Fault)[] slips =
        [
            (
                "one/qr_spawner_config",
                """
                HashAttribute: 'user_id', Variations: [{ '$base': 'default_spawner_config' }, { '$base': 'default_spawner_config',
                    "SpawnerConfigs[?(@.SetIDLevel == '10_4')]['SetIDLevel']": '10_3' }]
                """,
                "no complete entry for 10_4"
            ),
            (
                "two/qr_initial_board_config",
                "Force: { '$base': 'default_initial_board_config', 'InitialPositionData[27]': {} }",
                "Cell 27 of the first board must be 10_4"
            ),
            (
                "three/qr_initial_board_config",
                "Force: { '$base': 'default_initial_board_config', InitialPositionData: [{}] }",
                "its table is incomplete"
            ),
            ("four/qr_fashion_show_config", $"Force: {{ Events: [{BakeryBoardWeekJson}] }}", "Events lacks board week 10100"),
            (
                "five/qr_fashion_show_config",
                ConfigRuleAddingChestToGardenBoard,
                "does not define (it has no balance of its own, so it uses that of board week 10100)"
            ),
            (
                "six/qr_season_pass_config",
                CreateConfigRuleCopyingSeasonOrAlbum("default_season_pass_config", "SeasonPasses", 1, "season_pass_2"),
                "season 1 is listed twice"
            ),
            (
                "seven/qr_season_pass_config",
                CreateConfigRuleCopyingSeasonOrAlbum("default_season_pass_config", "SeasonPasses", 1001, "season_pass_2"),
                "season 1001 uses season_pass_1, not season_pass_2"
            ),
            (
                "eight/qr_season_pass_config",
                CreateConfigRuleCopyingSeasonOrAlbum("default_season_pass_config", "SeasonPasses", 2, "season_pass_2"),
                "season 2 ended more than a year ago: IDs count all seasons of the calendar, and the next season_pass_2 has the ID"
            ),
            (
                "ten/qr_spawner_config",
                $"Force: {Assets.ReadText("defaults/default_spawner_config.json").Replace("\"87_", "\"86_")}",
                "an intro task asks for 87_3, which players cannot make at level 7"
            ),
            (
                "nine/qr_season_pass_config",
                ConfigRuleWithTooManyPointsInLastSeasonStep,
                "players need 85 days to complete season 1, which lasts 28: TotalPoint is the number of points from one phase to the next"
            ),
            (
                "eleven/qr_season_pass_config",
                CreateConfigRuleThatSetsStepsOfFirstSeason(stepCount: 5, pointFactor: 1),
                "players need 5 days to complete season 1, which lasts 28: its phases need 445 points, but players earn about 2352 in 28 days"
            ),
        ];
        using var content = new ContentFolderCopy();
        AllowChestsInMoonlightGarden(content);
        content.WriteFile(
            "service/five/qr_feature_calendar.json",
            "{ Rules: [{ Force: { '$base': 'default_feature_calendar_config', DefaultBoardEventIndexes: [10100, 10200] } }] }"
        );
        content.WriteFile("service/four/qr_energy_refill_config.json", "{ Rules: [{ Force: { InitialCost: 12 } }] }");
        foreach (var (file, rule, _) in slips)
            content.WriteFile($"service/{file}.json", $"{{ Rules: [{{ {rule} }}] }}");

        var faults = ContentCheckRunner.FindAllErrors(content.FolderPath);

        Assert.All(slips, slip =>
            Assert.Contains(faults, error => error.StartsWith($"content/service/{slip.File}.json: ") && error.Contains(slip.Fault))
        );
        Assert.All(faults, error => Assert.Contains(slips, slip => error.StartsWith($"content/service/{slip.File}.json: ")));
    }

    /// <summary>
    /// The profile "tried" has a config of the Midnight Bakery only for players from level 50 on. For all others, the bakery uses the
    /// config of the Moonlight Garden, whose chest the bakery does not have.
    /// </summary>
    [Fact]
    public void TheDefaultConfigIsCheckedTooIfTheRuleOfAProfileAppliesOnlyToSomePlayers()
    {
        using var content = new ContentFolderCopy();
        PlanGardenAndBakery();
        AddConfigOfBakeryForPlayersFromLevel50On();
        AllowChestsInMoonlightGarden(content);
        AddChestToBoardOfGarden();

        Assert.Contains(ContentCheckRunner.FindAllErrors(content.FolderPath), error =>
            error.StartsWith("content/service/tried/qr_feature_calendar.json: ") && error.Contains("uses that of board week 10100")
        );

        void PlanGardenAndBakery() =>
            content.WriteFile(
                "service/tried/qr_feature_calendar.json",
                "{ Rules: [{ Force: { '$base': 'default_feature_calendar_config', DefaultBoardEventIndexes: [10100, 10200] } }] }"
            );

        void AddConfigOfBakeryForPlayersFromLevel50On() =>
            content.WriteFile(
                "service/tried/qr_fashion_show_config.json",
                $"{{ Rules: [{{ Condition: {{ level: {{ $gte: 50 }} }}, Force: {{ $base: 'qr_fashion_show_config', 'Events[+]': {BakeryBoardWeekJson} }} }}] }}"
            );

        void AddChestToBoardOfGarden()
        {
            const int AnyCell = 18,
                WoodenChest = 111;
            var defaultConfig = LocalConfigProfile.FindFeatureOverride("qr_fashion_show_config")!.DeepClone();
            defaultConfig["Events"]![0]!["InitialPositionData"]![AnyCell] = JObject.Parse(
                $"{{ IsItemPresent: true, SetID: {WoodenChest}, LevelID: 1 }}"
            );
            content.WriteFile("service/default/qr_fashion_show_config.json", $"{{ Rules: [{{ Force: {defaultConfig} }}] }}");
        }
    }

    [Fact]
    public void AMemberThatOverridesTheBaseConfigCanBeginWithALowerCaseLetter()
    {
        const int PublishedCost = 12;
        using var game = new HeadlessGame();
        using var content = new ContentFolderCopy();
        WriteConfigRules(
            content,
            [("energy_refill_config", $"{{ Force: {{ '$base': 'default_energy_refill_config', initialCost: {PublishedCost} }} }}")]
        );

        var (_, feature, json) = Assert.Single(BalanceChecks.AllConfigProfileValues, value =>
            value.ConfigFilePathWithoutExtension == "service/tried/qr_energy_refill_config"
        );

        Assert.Equal(PublishedCost, ((EnergyRefillPriceConfig)feature.ReadValue(json)!).InitialCost);
    }

    /// <summary>The config of the profile "tried" is based on that of the default profile, which is based on the built-in one.</summary>
    [Fact]
    public void ABaseConfigCanHaveItsOwnBaseConfig()
    {
        const int BuiltInUnlockLevel = 3,
            ChangedUnlockLevel = 5,
            BuiltInSupplyCount = 4;
        using var game = new HeadlessGame();
        using var content = new ContentFolderCopy();
        content.WriteFile(
            "service/default/qr_daily_supplies_config.json",
            $"{{ Rules: [{{ Force: {{ '$base': 'default_daily_supplies_config', UnlockedLevel: {ChangedUnlockLevel} }} }}, {{ Force: {{ '$base': 'qr_daily_supplies_config' }} }}] }}"
        );
        WriteConfigRules(content, [("daily_supplies_config", "{ Force: { '$base': 'qr_daily_supplies_config', DurationMs: 43200000 } }")]);

        var supplies = BalanceChecks.GetConfigsOfType<DailySuppliesConfig>().Select(config => config.Value).ToList();

        // The built-in config, two rules of the default profile, and the profile "tried".
        Assert.Equal(
            [BuiltInUnlockLevel, ChangedUnlockLevel, ChangedUnlockLevel, ChangedUnlockLevel],
            supplies.Select(config => config.UnlockedLevel)
        );
        Assert.All(supplies, config => Assert.Equal(BuiltInSupplyCount, config.DailySuppliesList.Length));
    }

    [Fact]
    public void TheContentCheckReportsConfigsThatAreBasedOnEachOther()
    {
        using var content = new ContentFolderCopy();
        content.WriteFile("service/default/qr_shop_config.json", "{ Rules: [{ Force: { '$base': 'qr_offers' } }] }");
        content.WriteFile("service/default/qr_offers.json", "{ Rules: [{ Force: { '$base': 'qr_shop_config' } }] }");

        Assert.Contains(
            "content/service/default/qr_shop_config.json: the \"$base\" of qr_offers leads back to qr_offers itself",
            ContentCheckRunner.FindAllErrors(content.FolderPath)
        );
    }

    [Fact]
    public void TheContentCheckReportsAnUnknownBaseConfigOnce()
    {
        using var content = new ContentFolderCopy();
        WriteConfigRules(content, [("shop_config", "{ Force: { '$base': 'default_shp_config' } }")]);

        var error = Assert.Single(ContentCheckRunner.FindAllErrors(content.FolderPath));

        Assert.StartsWith("content/service/tried/qr_shop_config.json: \"$base\" is default_shp_config, but there is no such config", error);
    }

    [Fact]
    public void TheContentCheckReportsPacksWithTheSameFilesInOneLine()
    {
        using var packFolder = new ContentFolderCopy("tutorial");
        foreach (
            var file in (string[])
                ["bakery/art/a.svg", "bakery/art/b.svg", "copy/art/a.svg", "copy/art/b.svg", "copy/art/c.svg", "kites/art/d.svg"]
        )
            packFolder.WriteFile(file, "");

        var error = Assert.Single(
            ContentPackWriter.FindFilesInSeveralPacks(
                new[] { "bakery", "copy", "kites" }.Select(pack => Path.Combine(packFolder.FolderPath, pack))
            )
        );

        Assert.StartsWith("packs/bakery and packs/copy ", error);
        Assert.Contains("art/a.svg and 1 more", error);
    }

    [Fact]
    public void TheContentCheckReportsAPackWhoseNameTheGameDoesNotKnow()
    {
        using var game = new HeadlessGame();
        ContentPacks.Initialize("", GameBoot.ContentPackFileReadersByFolder);
        using var packFolder = new ContentFolderCopy("seasons");
        const string Season = "content/seasons/season_pass_3.json",
            KnownPack = "season_pass_3",
            MisspelledPack = "season_pas_3";
        foreach (var pack in (string[])[KnownPack, MisspelledPack])
            packFolder.WriteFile($"{pack}/{Season}", Assets.ReadText("seasons/season_pass_1.json"));

        Assert.Empty(ContentPackWriter.FindErrorsInPackFile(Path.Combine(packFolder.FolderPath, KnownPack), Season));
        var error = Assert.Single(ContentPackWriter.FindErrorsInPackFile(Path.Combine(packFolder.FolderPath, MisspelledPack), Season));
        Assert.EndsWith(KnownPack, error);
    }

    [Fact]
    public void TheContentCheckReportsAPackThatReplacesAPictureOfTheGame()
    {
        using var game = new HeadlessGame();
        ContentPacks.Initialize("", GameBoot.ContentPackFileReadersByFolder);
        using var packFolder = new ContentFolderCopy("tutorial");
        const string Shipped = "art/events/garden/header.svg",
            New = "art/events/kites/header.svg";
        foreach (var picture in (string[])[Shipped, New])
            packFolder.WriteFile($"kites/{picture}", File.ReadAllText(Path.Combine(Assets.RootFolder, Shipped)));

        Assert.Contains(
            "the game already has a file with this name",
            Assert.Single(ContentPackWriter.FindErrorsInPackFile(Path.Combine(packFolder.FolderPath, "kites"), Shipped))
        );
        Assert.Empty(ContentPackWriter.FindErrorsInPackFile(Path.Combine(packFolder.FolderPath, "kites"), New));
    }

    private static readonly DateTime ForecastStart = new(2026, 11, 9);

    /// <summary>A config profile whose season and album ended more than a year before the forecast.</summary>
    private const string ConfigProfileWithEndedSeason = "past";

    private static ContentFolderCopy CreateContentWithPastAndFutureSeasons()
    {
        var content = new ContentFolderCopy();
        foreach (var (profile, season) in new[] { (ConfigProfileWithEndedSeason, 4), ("season36", 36), ("season38", 38) })
            content.WriteFile(
                $"service/{profile}/qr_season_pass_config.json",
                $"{{ Rules: [{{ {CreateConfigRuleCopyingSeasonOrAlbum("default_season_pass_config", "SeasonPasses", season, "season_pass_2")} }}] }}"
            );
        content.WriteFile(
            $"service/{ConfigProfileWithEndedSeason}/qr_card_collection.json",
            $"{{ Rules: [{{ {CreateConfigRuleCopyingSeasonOrAlbum("qr_card_collection", "Collections", 2002, "")} }}] }}"
        );
        return content;
    }

    private static void AllowChestsInMoonlightGarden(ContentFolderCopy content) =>
        content.WriteFile(
            "events/10100/board.json",
            Assets
                .ReadText("events/10100/board.json")
                .Replace("\"items/currencies.json\"", "\"items/currencies.json\", \"items/chests.json\"")
        );

    private static string CreateConfigRuleCopyingSeasonOrAlbum(string configName, string listName, int idOfCopy, string labelOfCopy)
    {
        var entry = (LocalConfigProfile.FindFeatureOverride(configName) ?? Assets.ReadJsonTree($"defaults/{configName}.json"))[listName]![
            0
        ]!.DeepClone();
        (entry["ID"], entry["AddressableLabel"]) = (idOfCopy, labelOfCopy);
        return $"Force: {{ '$base': '{configName}', '{listName}[+]': {entry} }}";
    }

    /// <summary>The factor applies to the points that steps take and tasks give.</summary>
    private static string CreateConfigRuleThatSetsStepsOfFirstSeason(int stepCount, int pointFactor)
    {
        var season = Assets.ReadJsonTree("defaults/default_season_pass_config.json")["SeasonPasses"]![0]!.DeepClone();
        var track = season["JsonData"]!;
        (track["DefaultPointMultiplier"], track["Phases"]) = (pointFactor, new JArray(track["Phases"]!.Take(stepCount)));
        foreach (var step in track["Phases"]!)
            step["TotalPoint"] = pointFactor * (int)step["TotalPoint"]!;
        return $"Force: {{ SeasonPasses: [{season}] }}";
    }

    /// <summary>Rules without a condition get one, so that none applies to all players.</summary>
    private static void WriteConfigRules(ContentFolderCopy content, IEnumerable<(string Feature, string Rule)> rules)
    {
        foreach (var feature in rules.GroupBy(each => each.Feature, each => each.Rule))
            content.WriteFile($"service/tried/qr_{feature.Key}.json", $"{{ Rules: [{string.Join(", ", feature.Select(AddCondition))}] }}");

        static string AddCondition(string rule) =>
            rule.Contains(" Condition:") ? rule : rule.Insert(1, " Condition: { level: { $gte: 2 } },");
    }
}
