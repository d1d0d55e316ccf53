/*
 * Puts a table of mistakes into a copy of the content and uses it twice: the content check must
 * report each mistake, and the game must stay playable in spite of them. CreateContentWithMistakes
 * builds the copy by applying each entry with ChangeConfigValue. Both tests work on all mistakes
 * at once, so a new entry in the table affects both, and it must not make the place of another
 * entry unreachable.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class UnplayableConfigTests
{
    /// <summary>
    /// The paths have no extension, because CreateContentWithMistakes adds ".json" when it reads
    /// and writes, and the first test searches the errors for the bare file name.
    /// </summary>
    private const string DailyChallengeConfigPath = "service/default/qr_daily_challenge",
        PinataPartyConfigPath = "service/default/qr_orlans_pinata_party_config",
        CardAlbumConfigPath = "service/default/qr_card_collection",
        DollsHouseConfigPath = "service/default/qr_mini_board_progression_config",
        OffersConfigPath = "service/default/qr_offers";

    /// <summary>Valid JSON that makes no sense in the game.</summary>
    private static readonly (string File, string Place, string? Value, string ExpectedError)[] ConfigMistakes =
    [
        (
            "defaults/default_calendar_config",
            "DailyRewardDataList[0].Currencies[0].Id",
            "65",
            "of Collectable 65: there is no such currency"
        ),
        ("defaults/default_calendar_config", "DailyRewardDataList[1]", "{ ID: 2 }", "the reward is empty"),
        (
            "defaults/default_daily_supplies_config",
            "DailySuppliesList[0].BoosterReward",
            "{ ID: 1 }",
            "a slot must sell exactly one reward"
        ),
        (
            "defaults/default_daily_supplies_config",
            "DailySuppliesList[1]",
            "{ Type: 2, ItemReward: { SetIDLevel: '11_2' } }",
            "DailySuppliesList[1]: a slot of Type 2 needs a GemCost"
        ),
        (
            "defaults/default_jackpot_config",
            "SpinDataList[0].ItemDataList[0].GemAmount",
            "3",
            "a slice of the wheel must have exactly one kind of reward"
        ),
        (
            "defaults/default_time_limited_task_config",
            "TaskBuckets[0].TaskRewards[0].CurrencyRewards[0].CurrencyType",
            "'ENERGY'",
            "only coins and gems"
        ),
        (
            "defaults/default_time_limited_task_config",
            "TaskBuckets[1].TaskGoals[0].Goals[0].Quantity",
            "0",
            "Quantity is missing, empty or 0: the task asks for no items"
        ),
        ("defaults/default_time_limited_task_config", "TaskBuckets[2].TaskRewards[0]", null, "each task needs one reward"),
        (
            "defaults/default_new_spawner_config",
            "ItemChains[0].Links[0].ArchiveReward",
            null,
            "players who trade in these items get nothing"
        ),
        ("defaults/default_endless_config", "EndlessOfferDataList", "[{ ProductId: 'FREE' }]", "one of them needs a price"),
        ("defaults/default_energy_refill_config", "Multiplier", "0", "refills become free"),
        ("defaults/default_hot_sales_config", "CatalogueConfig.CatalogueSetList[0].Items[0].GemCost", null, "GemCost"),
        ("defaults/default_dynamic_board_task_config", "BoardTaskLevelConfigList", "[]", "players get no tasks"),
        (
            "defaults/default_orlans_safe_config",
            "OrlansSafeData.MinMaxGems[0].Max",
            "0",
            "MinMaxGems[0].Max is missing, empty or 0: the safe stays empty"
        ),
        (
            "defaults/default_calendar_config",
            "ChestConfigList[1].ChestData.ProbabilityTierList[7]",
            null,
            "the chest never opens: it needs tables"
        ),
        (
            "defaults/default_season_pass_config",
            "SeasonPasses[0].JsonData.SuperPointMultiplier",
            null,
            "players with the super pass earn no points"
        ),
        ("defaults/default_season_pass_config", "SeasonPasses[0].JsonData.Phases[0].Reward.Items[0].Level", null, "there is no item"),
        ("defaults/default_daily_supplies_config", "DailySuppliesList[3].Type", null, "DailySuppliesList[3] has no Type"),
        (
            "defaults/default_feature_calendar_config",
            "SeasonPassCycle.SeasonDurationDays",
            "0",
            "SeasonDurationDays and SeasonsPerCycle must be at least 1"
        ),
        (
            "defaults/default_feature_calendar_config",
            "WeeklyRotation.Weeks[0].Parts[0].DurationDays",
            "20",
            "these events end after 13 days, not 20"
        ),
        ("defaults/default_feature_calendar_config", "WeeklyRotation.Weeks[0].Parts[0].Events[0].EventID", "77", "there is no event 77"),
        ("defaults/default_feature_calendar_config", "OfferCalendar.Generic1Plus1OfferIDs[0]", "'double_treta'", "no offer double_treta"),
        (PinataPartyConfigPath, "Rewards[1].NeededPoint", "0", "step 2 needs a NeededPoint"),
        ("service/default/qr_orlans_rush_config", "BoardTaskEventPointEconomy", "{}", "players cannot earn points or items"),
        ("service/default/qr_orlans_date_night_config", "CurrencyRewardEconomy", "[]", "players cannot earn points or items"),
        ("service/default/qr_hat_trick_config", "ExtraConfig.EnergyStickConfigList", "[]", "players cannot earn points or items"),
        (
            "service/default/qr_fashion_show_config",
            "Events[0].Tasks.TaskList[3].Goals",
            null,
            "TaskList[3].Goals is missing, empty or 0: the task asks for no items"
        ),
        ("service/default/qr_guess_who_config", "GuessWho.HammerProbability", "[]", "players cannot earn points or items"),
        ("service/default/qr_galactic_dream_config", "ExtraConfig.SpawnerList", "[]", "players cannot earn points or items"),
        (PinataPartyConfigPath, "Rewards[2].Boosters", "[{ Id: 9 }]", "1 of Booster 9: there is no such booster"),
        (DailyChallengeConfigPath, "DayConfigDictionary.1[0].BigReward", null, "completing all tasks of the day gives no reward"),
        (CardAlbumConfigPath, "Collections[0].Categories[0].Reward", null, "completing the page gives no reward"),
        (CardAlbumConfigPath, "Collections[0].CardPackData.NormalCardPacks[0].PackRewards", "[]", "the pack contains no cards"),
        (CardAlbumConfigPath, "Collections[0].StarStoreConfig.ChestConfigs[1].StarPrice", "0", "the chest has no price"),
        (CardAlbumConfigPath, "Collections[0].StarStoreConfig.ChestConfigs[0].Reward", "{ ID: 1 }", "the reward is empty"),
        (DollsHouseConfigPath, "MiniBoardProgression.SpawnerList", "[]", "players cannot earn points or items"),
        (DollsHouseConfigPath, "MiniBoardProgression.UseTasksForItemGet", "false", "players cannot earn points or items"),
        (DollsHouseConfigPath, "MiniBoardProgression.ItemDezovRewardList[0].Rewards[0].Quantity", "3", "Quantity must be 1"),
        (
            DollsHouseConfigPath,
            "MiniBoardProgression.ItemDezovRewardList[1].Rewards[0].SetIDLevel",
            "'11_3'",
            "11_3, which does not exist on this board"
        ),
        (DollsHouseConfigPath, "MiniBoardProgression.ItemDezovRewardList[4].Rewards[0].Reward", null, "5000_8 gives an empty gift"),
        (OffersConfigPath, "SpecialOffers[0].Packages[0].Rewards", "{}", "the package is empty"),
        ("shop/packages", "Packages[?(@.ID == 10)]", "{ Kind: 'Tiered', ID: 10, Tag: 'starter_pack' }", "package 10 is empty"),
    ];

    [Fact]
    public void TheContentCheckReportsValuesThatMakeNoSenseInTheGame()
    {
        // The copy has to exist until the check has read it, and is disposed of at the end of the
        // test.
        using var content = CreateContentWithMistakes();

        // One run has to find all the mistakes, so a check that gave up at the first error would
        // fail here.
        var errors = ContentCheckRunner.FindAllErrors(content.FolderPath);

        // File name and text must occur in the same error, so that a similar message about another
        // file does not count. On failure, the message lists all errors found, which shows whether
        // the wording changed or the report is missing.
        foreach (var (file, place, _, expectedError) in ConfigMistakes)
            Assert.True(
                errors.Exists(error => error.Contains(Path.GetFileName(file)) && error.Contains(expectedError)),
                $"{file} {place}: {expectedError}\n{string.Join('\n', errors)}"
            );
    }

    /// <summary>The test fails if the game logs any other error than the expected one.</summary>
    [Fact]
    public void TheGameIgnoresValuesThatMakeNoSenseAndCanBePlayed()
    {
        // The content is created before the game, so that the game starts with the mistakes.
        // Disposal runs in reverse order, so the game ends before its content goes away.
        using var content = CreateContentWithMistakes();
        using var game = new HeadlessGame();
        // A file that lacks a required value cannot be read.
        game.ExpectedErrorText = "defaults/default_hot_sales_config.json is broken: Required property 'GemCost'";
        const string AllFeatures = "";
        // Has to be set before Start, so that the features are enabled when the game loads.
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = AllFeatures;
        game.Start().SetPlayerLevelAndBoosters(16, 1);
        // One of the mistakes is in Monday's daily challenge.
        const int Day = 86_400,
            DaysUntilMonday = 5;
        // Lets 5 × 86,400 = 432,000 seconds pass, which leads to a Monday if the game's clock
        // begins on a Wednesday. Another starting day would need another number here, or the
        // broken challenge would not be the current one.
        game.Restart(DaysUntilMonday * Day);
        // The popups below are opened from the home screen, so the game has to get there first.
        game.Tap("HomeButton");
        game.RunFor(5);
        // These popups show configs with mistakes.
        foreach (
            var (_, open) in PopupOpeners
                .GetHomePopupOpeners(game)
                .Where(popup => popup.Name is "Shop" or "ChallengeMain" or "Wheel" or "Calendar")
        )
        {
            // The popup gets two seconds of game time to build its content, so that an error in
            // showing a broken value is logged during the test.
            open();
            game.RunFor(2);
        }
        // One of the mistakes empties BoardTaskLevelConfigList, which the content check describes
        // as players getting no tasks. The player must have some all the same.
        Assert.NotEmpty(game.GameRoot.PlayerSave.BoardTask.ActiveTasks);
    }

    /// <summary>
    /// The caller owns the returned copy and must dispose of it.
    /// </summary>
    private static ContentFolderCopy CreateContentWithMistakes()
    {
        var content = new ContentFolderCopy();
        // All the mistakes of a file go into one tree, which is then written once. GroupBy keeps
        // the order of the table, so a removed array element shifts the indexes that later entries
        // for the same array have to use.
        foreach (var file in ConfigMistakes.GroupBy(mistake => mistake.File))
        {
            var json = JToken.Parse(Assets.ReadText(file.Key + ".json"));
            // Service files wrap the value in a rule, and places in the table start inside it. A
            // file without such a rule is itself the record. For example, "Rewards[1].NeededPoint"
            // is looked up below Rules[0].Force, but "Multiplier" at the top.
            var record = json.SelectToken("Rules[0].Force") ?? json;
            foreach (var (_, place, value, _) in file)
                ChangeConfigValue(record, place, value);
            // The record is a part of this tree, so writing the whole tree saves the changes
            // together with the rule around them.
            content.WriteFile(file.Key + ".json", json.ToString());
        }
        return content;
    }

    /// <summary>
    /// Changes one place in one of three ways. A place that does not exist is added, one that
    /// exists is replaced by the parsed value, and a null value removes it. Values are JSON, so
    /// "65" gives a number and "'ENERGY'" a string.
    /// </summary>
    private static void ChangeConfigValue(JToken config, string jsonPath, string? value)
    {
        // To add a value, the path is split at its last dot: "DailySuppliesList[0].BoosterReward"
        // sets BoosterReward on the object DailySuppliesList[0]. That object must exist, the path
        // needs a dot, and the value must not be null. Paths without a dot, or with a filter such
        // as the one for package 10, therefore have to match something. On removal, a member goes
        // together with its property, because Json.NET does not let a property lose its value
        // alone; an array element such as ProbabilityTierList[7] is removed itself.
        if (config.SelectToken(jsonPath) is not { } found)
            ((JObject)config.SelectToken(jsonPath[..jsonPath.LastIndexOf('.')])!)[jsonPath[(jsonPath.LastIndexOf('.') + 1)..]] =
                JToken.Parse(value!);
        else if (value != null)
            found.Replace(JToken.Parse(value));
        else
            (found.Parent as JProperty ?? found).Remove();
    }
}
