/*
 * Plants mistakes in copies of the game's content and checks that ContentCheckRunner.FindAllErrors
 * reports them. Each test works on its own ContentFolderCopy, writes damaged files into it and
 * passes the folder's path to the check. The first test puts many mistakes into one copy and looks
 * for each expected text in the shared list of errors. The others make a single mistake and accept
 * exactly one error, so they also fail if the rest of the content gives an error. Mistakes are
 * made by text replacement, so the tests depend on the exact wording and spacing of the content
 * files.
 */
using System.Text;

namespace Tests.RemoteConfigTests;

public sealed class BalanceContentCheckTests
{
    /// <summary>
    /// All mistakes are checked in a single run, so the check has to carry on after a damaged file
    /// and still report the others. A row passes if at least one error contains its text. Further
    /// errors that follow from the same mistake do no harm here.
    /// </summary>
    [Fact]
    public void TheContentCheckReportsEachKindOfErrorInTheConfig()
    {
        (string File, string Original, string Broken, string Error)[] mistakes =
        [
            ("defaults/default_spawner_config", "\"22_1\"", "\"22_77\"", "there is no item 22_77"),
            ("defaults/default_spawner_config", "\"151_3\"", "\"15l_3\"", "there is no item 15l_3"),
            ("defaults/default_spawner_config", "\"30_5\"", "\"30_4\"", "no complete entry for 30_5"),
            // At level 4 the first sports bag is the player's only source of these items.
            (
                "defaults/default_spawner_config",
                "\"32_1\", \"Probability\": 0.43",
                "\"32_1\", \"Probability\": 0",
                "asks for 32_3, which players cannot make at level 4"
            ),
            ("defaults/default_dynamic_board_task_config", "\"11_4\"", "\"11_3\"", "11_3 is listed twice in ItemCoin"),
            ("defaults/default_jackpot_config", "0.25", "0.5", "default_jackpot_config.json: the probabilities"),
            ("defaults/default_booster_config", "AxeSplitCount", "AxeSplit", "AxeSplit: there is no such member"),
            (
                "defaults/default_daily_challenge",
                "Disable",
                "Disabled",
                "default_daily_challenge.json: Disabled: there is no such member: did you mean Disable?"
            ),
            (
                "defaults/default_spawner_config",
                "\"42_",
                "\"41_",
                "content/items/chains.json: spawner 41 must give the items of set 42: add 42_1 to its SpawnedItems"
            ),
            ("daily/album", "150, 151", "150", "content/daily/album.json: players can't see the items of set 151: add 151 to"),
            ("defaults/default_initial_board_config", "\"SetID\": 10, \"LevelID\": 4", "\"SetID\": 10, \"LevelID\": 3", "Cell 27"),
            ("defaults/default_level_reward_config", "\"ItemSet\": 300", "\"ItemSet\": 60", "Level 1 has no surprise box"),
            ("defaults/default_item_set_config", "\"BubbleGroupId\": 2", "\"BubbleGroupId\": 9", "Bubble group 9"),
            ("service/group-a/qr_balance_config", "\"Group\"", "\"Grope\"", "Grope: there is no such member"),
            ("service/group-a/qr_item_set_config", "\"Description\"", "\"Coverage\": 0.5, \"Description\"", "a rule never applies"),
            (
                "service/default/qr_hat_trick_config",
                "\"SideReward\"",
                "\"EmptyReward\": 0, \"SideReward\"",
                "the game does not use EmptyReward"
            ),
            ("defaults/default_season_pass_config", "\"PhaseID\": 3,", "\"PhaseID\": 2,", "PhaseID must count up from 1 without gaps"),
            ("defaults/default_feature_calendar_config", "\"WeekIndex\": 3", "\"WeekIndex\": 4", "WeekIndex 4 is outside the cycle"),
            ("defaults/default_hot_sales_config", "\"11_5\", \"GemCost\"", "\"11_4\", \"GemCost\"", "two entries for level 4"),
            ("defaults/default_hot_sales_config", "\"11_5\", \"Value\"", "\"11_6\", \"Value\"", "two entries for level 6"),
            ("service/default/qr_fashion_show_config", "\"LevelItems\": [", "\"LevelItems\": [], \"Old\": [", "it has no levels"),
            ("service/default/qr_orlans_date_night_config", "\"ID\": 2,", "\"ID\": 7,", "ID must be 2, not 7"),
            ("service/default/qr_daily_challenge", "\"ConceptID\": 105", "\"ConceptID\": 150", "there is no daily challenge 150"),
            ("events/5/event", "4501", "4510", "content/events/5/event.json: CurrencySet is 4510"),
            ("tasks/plan", "\"Goals\": \"12_3\", ", "", "task 3 asks for 0_0"),
            ("service/default/qr_hat_trick_config", "\"ID\": 7,", "\"Disable\": true,", "ID must be 7, not 0"),
            // A price in a list has no built-in value to replace it.
            ("service/default/qr_card_collection", "\"StarPrice\": 60,", "", "'StarPrice'"),
            (
                "defaults/default_special_task_config",
                "\"GemSkipAmount\": 4,",
                "",
                "default_special_task_config.json: Required property 'GemSkipAmount'"
            ),
            (
                "defaults/default_chest_config",
                "\"GemSkipAmount\"",
                "\"GemDecreaseCount\"",
                "default_chest_config.json: Required property 'GemSkipAmount'"
            ),
            ("defaults/default_calendar_config", "\"RequiredDays\": 8,", "", "'RequiredDays'"),
            ("service/default/qr_energy_multiplier", "\"Multiplier\": 2,", "", "qr_energy_multiplier.json: Required property 'Multiplier'"),
        ];
        (string File, string Record, string Error)[] publishedConfigs =
        [
            ("default/qr_balance_calendar_config", "{ 'ShowLevel': 5 }", "the calendar needs DailyRewardDataList and ChestConfigList"),
            (
                "default/qr_feature_calendar",
                "{ 'SeasonPassCycle': { 'AnchorYear': 2026, 'AnchorMonth': 4, 'AnchorDay': 1, 'StartHourUTC': 24, 'Seasons': [{}] } }",
                "the start of the first season is not a valid date and time"
            ),
            (
                "group-a/qr_feature_calendar",
                "{ 'CardCollectionCycle': { 'AnchorYear': 2026, 'AnchorMonth': 2, 'AnchorDay': 29, 'Seasons': [{}] } }",
                "the start of the first season is not a valid date and time"
            ),
        ];
        using var content = new ContentFolderCopy();
        // Several rows change the same file, so each pass has to read the text that the pass
        // before it wrote. Otherwise only the last mistake in that file would be left. Replace
        // changes every occurrence and returns the text as it was if there is none. A row whose
        // original text has gone from the content therefore plants no mistake, and its error is
        // missing at the end.
        foreach (var (file, original, broken, _) in mistakes)
            content.WriteFile(file + ".json", Assets.ReadText(file + ".json").Replace(original, broken));
        // An empty object is valid JSON, so the only thing to report about this file is its name.
        const string FileWithWrongName = "defaults/default_refill_config.json";
        content.WriteFile(FileWithWrongName, "{}");
        // Each record becomes the value of one rule without a condition, and the text replaces the
        // whole file. None of these files occurs in the list of mistakes, so no earlier mistake is
        // overwritten. The two season dates fail for different reasons: hour 24 is past the last
        // hour of a day, and February 2026 has only 28 days.
        foreach (var (file, record, _) in publishedConfigs)
            content.WriteFile($"service/{file}.json", $"{{ 'Rules': [{{ 'Force': {record} }}] }}");

        var errors = ContentCheckRunner.FindAllErrors(content.FolderPath);

        Assert.Contains(errors, error => error.StartsWith($"content/{FileWithWrongName}: the game does not read this file"));
        // Two rows expect the same words about the first season, so the file must match as well.
        // Otherwise one error could satisfy both rows.
        Assert.All(publishedConfigs, mistake =>
            Assert.Contains(errors, error => error.Contains(mistake.File) && error.Contains(mistake.Error))
        );
        // Only the text is compared here. Where the reported file matters, the row's text includes
        // its name, as in "default_jackpot_config.json: the probabilities".
        Assert.All(mistakes, mistake => Assert.Contains(errors, error => error.Contains(mistake.Error)));
    }

    [Fact]
    public void TheContentCheckReportsAFileWithAHiddenExtension()
    {
        using var content = new ContentFolderCopy();
        content.WriteFile("service/winter/qr_item_set_config.json.txt", "{}");
        Assert.Contains(
            "qr_item_set_config.json.txt: its name ends with .txt",
            Assert.Single(ContentCheckRunner.FindAllErrors(content.FolderPath))
        );
    }

    /// <summary>
    /// Each row damages something that other checks build on: the syntax of a file, a kind of item,
    /// the number of a set or a reference to another file. The check must report the cause alone
    /// and not the errors that would follow from it. In the last row the error belongs to
    /// board.json, which holds the misspelt reference, and not to the file that it names.
    /// </summary>
    [Theory]
    // The JSON library words this error, so any text is accepted.
    [InlineData("service/default/qr_daily_challenge", "\"UnlockLevel\": 7,", "\"UnlockLevel\": 7", "")]
    [InlineData("items/features", "\"Perishable\"", "\"Perishible\"", "'Perishible' is not a valid Kind of item, in set ")]
    [InlineData("events/10100/items", "\"SetID\": 10102", "\"SetID\": 10103", "set 10103 is defined twice")]
    [InlineData("events/10100/board", "10100/items", "10100/itmes", "itmes.json")]
    public void TheContentCheckReportsOnlyOneErrorForAFileThatCannotBeLoaded(
        string fileName,
        string originalText,
        string brokenText,
        string expectedError
    )
    {
        var file = $"{fileName}.json";
        using var content = new ContentFolderCopy();
        content.WriteFile(file, Assets.ReadText(file).Replace(originalText, brokenText));
        AssertOnlyErrorInContentIs(content, file, expectedError);
    }

    [Fact]
    public void TheContentCheckReportsAFileThatAnOlderEditorHasSavedWithoutUtf8()
    {
        const string File = "texts/de/settings.json";
        using var content = new ContentFolderCopy();
        // Latin-1 stores a letter such as ü as the single byte 0xFC, which is not valid UTF-8.
        // Plain ASCII text has the same bytes in both encodings, so the test needs a text with at
        // least one such letter. The class name is written in full because the constant File hides
        // it.
        System.IO.File.WriteAllText(Path.Combine(content.FolderPath, File), Assets.ReadText(File), Encoding.Latin1);
        AssertOnlyErrorInContentIs(content, File, "save the file as UTF-8");
    }

    private static void AssertOnlyErrorInContentIs(ContentFolderCopy content, string file, string expectedError)
    {
        // Single fails if there is no error and also if there are several, so a follow-on error
        // breaks the test. It returns the only error, whose beginning must then name the damaged
        // file by its path below the content folder.
        var reported = Assert.Single(ContentCheckRunner.FindAllErrors(content.FolderPath));
        Assert.StartsWith($"content/{file}: ", reported);
        Assert.Contains(expectedError, reported);
    }
}
