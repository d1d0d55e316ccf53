using System.Text;
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

public sealed class BalanceContentCheckTests
{
    [Fact]
    public void TheContentCheckReportsEachKindOfErrorInTheConfig()
    {
        (string File, string Original, string Broken, string Error)[] mistakes =
        [
            ("defaults/default_spawner_config", "\"22_1\"", "\"22_77\"", "there is no item 22_77"),
            ("defaults/default_spawner_config", "\"151_3\"", "\"15l_3\"", "there is no item 15l_3"),
            ("defaults/default_spawner_config", "\"30_5\"", "\"30_4\"", "no usable record for 30_5"),
            // At level 4 the first sports bag is the player's only source of these items.
            (
                "defaults/default_spawner_config",
                "\"32_1\", \"Probability\": 0.43",
                "\"32_1\", \"Probability\": 0",
                "asks for 32_3, which cannot be made at level 4"
            ),
            ("defaults/default_dynamic_board_task_config", "\"11_4\"", "\"11_3\"", "11_3 stands twice in ItemCoin"),
            ("defaults/default_jackpot_config", "0.25", "0.5", "default_jackpot_config.json: the shares"),
            ("defaults/default_booster_config", "AxeSplitCount", "AxeSplit", "AxeSplit: there is no such member"),
            ("defaults/default_initial_board_config", "\"SetID\": 10, \"LevelID\": 4", "\"SetID\": 10, \"LevelID\": 3", "Cell 27"),
            ("defaults/default_level_reward_config", "\"ItemSet\": 300", "\"ItemSet\": 60", "Level 1 has no surprise box"),
            ("defaults/default_item_set_config", "\"BubbleGroupId\": 2", "\"BubbleGroupId\": 9", "Bubble group 9"),
            ("service/group-a/qr_balance_config", "\"Group\"", "\"Grope\"", "Grope: there is no such member"),
            ("service/group-a/qr_item_set_config", "\"Description\"", "\"Coverage\": 0.5, \"Description\"", "reaches nobody"),
            ("service/default/qr_hat_trick_config", "\"SideReward\"", "\"EmptyReward\": 0, \"SideReward\"", "never reads EmptyReward"),
            ("defaults/default_season_pass_config", "\"PhaseID\": 3,", "\"PhaseID\": 2,", "its phases need the numbers from 1 on"),
            ("defaults/default_feature_calendar_config", "\"WeekIndex\": 3", "\"WeekIndex\": 4", "a week 4 never comes"),
            ("defaults/default_hot_sales_config", "\"11_5\", \"GemCost\"", "\"11_4\", \"GemCost\"", "two rows for level 4"),
            ("defaults/default_hot_sales_config", "\"11_5\", \"Value\"", "\"11_6\", \"Value\"", "two rows for level 6"),
            ("service/default/qr_fashion_show_config", "\"LevelItems\": [", "\"LevelItems\": [], \"Old\": [", "no levels to play"),
            ("service/default/qr_orlans_date_night_config", "\"ID\": 2,", "\"ID\": 7,", "its ID is 7, and the event's own is 2"),
            ("service/default/qr_daily_challenge", "\"ConceptID\": 105", "\"ConceptID\": 150", "there is no party 150"),
            ("events/5/event", "4501", "4510", "content/events/5/event.json: the event has no set 4510"),
            ("tasks/plan", "\"Goals\": \"12_3\", ", "", "task 3 asks for 0_0"),
            ("service/default/qr_hat_trick_config", "\"ID\": 7,", "\"Disable\": true,", "its ID is 0, and the event's own is 7"),
            // A price in a list has no built-in value to replace it.
            ("service/default/qr_card_collection", "\"StarPrice\": 60,", "", "'StarPrice'"),
            (
                "defaults/default_special_task_config",
                "\"GemSkipAmount\": 4,",
                "",
                "default_special_task_config: Required property 'GemSkipAmount'"
            ),
            (
                "defaults/default_chest_config",
                "\"GemSkipAmount\"",
                "\"GemDecreaseCount\"",
                "default_chest_config: Required property 'GemSkipAmount'"
            ),
            ("defaults/default_calendar_config", "\"RequiredDays\": 8,", "", "'RequiredDays'"),
            ("service/default/qr_energy_multiplier", "\"Multiplier\": 2,", "", "qr_energy_multiplier: Required property 'Multiplier'"),
        ];
        (string File, string Record, string Error)[] publishedConfigs =
        [
            ("default/qr_balance_calendar_config", "{ 'ShowLevel': 5 }", "without gifts and chests there is no calendar"),
            (
                "default/qr_feature_calendar",
                "{ 'SeasonPassCycle': { 'AnchorYear': 2026, 'AnchorMonth': 4, 'AnchorDay': 1, 'StartHourUTC': 24, 'Seasons': [{}] } }",
                "its first season begins on no date, or at no hour"
            ),
            (
                "group-a/qr_feature_calendar",
                "{ 'CardCollectionCycle': { 'AnchorYear': 2026, 'AnchorMonth': 2, 'AnchorDay': 29, 'Seasons': [{}] } }",
                "its first season begins on no date, or at no hour"
            ),
        ];
        using var content = new ContentCopy();
        foreach (var (file, original, broken, _) in mistakes)
            content.Write(file + ".json", Assets.ReadText(file + ".json").Replace(original, broken));
        foreach (var (file, record, _) in publishedConfigs)
            content.Write($"service/{file}.json", $"{{ 'Rules': [{{ 'Force': {record} }}] }}");

        var errors = ContentCheck.FindAllErrors(content.Folder);

        Assert.All(publishedConfigs, mistake =>
            Assert.Contains(errors, error => error.Contains(mistake.File) && error.Contains(mistake.Error))
        );
        Assert.All(mistakes, mistake => Assert.Contains(errors, error => error.Contains(mistake.Error)));
    }

    [Fact]
    public void TheContentCheckReportsAFileWithAHiddenExtension()
    {
        using var content = new ContentCopy();
        content.Write("service/winter/qr_item_set_config.json.txt", "{}");
        Assert.Contains("qr_item_set_config.json.txt: its name ends with .txt", Assert.Single(ContentCheck.FindAllErrors(content.Folder)));
    }

    [Theory]
    [InlineData("service/default/qr_daily_challenge", "\"UnlockLevel\": 7,", "\"UnlockLevel\": 7", "")]
    [InlineData("texts/de/settings", "", "", "save the file as UTF-8")]
    [InlineData("items/features", "\"Perishable\"", "\"Perishible\"", "'Perishible' is no Kind of item, in set ")]
    [InlineData("events/10100/items", "\"SetID\": 10102", "\"SetID\": 10103", "set 10103 stands there twice")]
    [InlineData("events/10100/board", "10100/items", "10100/itmes", "itmes.json")]
    public void TheContentCheckReportsAnUnreadableFileOnce(string name, string original, string broken, string error)
    {
        var file = $"{name}.json";
        using var content = new ContentCopy();
        // Older editors save files in this encoding.
        File.WriteAllText(
            Path.Combine(content.Folder, file),
            original == "" ? Assets.ReadText(file) : Assets.ReadText(file).Replace(original, broken),
            Encoding.Latin1
        );

        var reported = Assert.Single(ContentCheck.FindAllErrors(content.Folder));

        Assert.StartsWith($"content/{file}: ", reported);
        Assert.Contains(error, reported);
    }
}
