/*
 * Plants the mistakes of one table in a copy of the game's content files, runs ContentCheck once
 * over the whole copy and expects a fault for each planted mistake. The mistakes share a single
 * run, so the check must go on after its first fault and report them together.
 */
using Tests.EngineTests;

namespace Tests.RemoteConfigTests;

public sealed class BalanceCheckTests
{
    /// <summary>
    /// File is a path without its extension, and Fault is only a fragment of the expected message.
    /// An empty Bad deletes the property, which tests that a required value is missed.
    /// </summary>
    [Fact]
    public void EachKindOfMistakeInTheBalanceIsNamed()
    {
        (string File, string Good, string Bad, string Fault)[] mistakes =
        [
            ("defaults/default_spawner_config", "\"22_1\"", "\"22_77\"", "unknown item 22_77"),
            ("defaults/default_spawner_config", "\"30_5\"", "\"30_4\"", "no usable record for 30_5"),
            ("defaults/default_jackpot_config", "0.25", "0.5", "default_jackpot_config.json: the shares"),
            ("defaults/default_booster_config", "AxeSplitCount", "AxeSplit", "'AxeSplit'"),
            ("defaults/default_initial_board_config", "\"SetID\": 10, \"LevelID\": 4", "\"SetID\": 10, \"LevelID\": 3", "Cell 27"),
            ("defaults/default_level_reward_config", "\"ItemSet\": 300", "\"ItemSet\": 60", "Level 1 has no surprise box"),
            ("defaults/default_item_set_config", "\"BubbleGroupId\": 2", "\"BubbleGroupId\": 9", "Bubble group 9"),
            ("service/group-a/qr_balance_config", "\"Group\"", "\"Grope\"", "'Grope'"),
            ("service/group-a/qr_item_set_config", "\"Description\"", "\"Coverage\": 0.5, \"Description\"", "reaches nobody"),
            ("service/default/qr_hat_trick_config", "\"SideReward\"", "\"EmptyReward\": 0, \"SideReward\"", "never reads EmptyReward"),
            ("defaults/default_season_pass_config", "\"PhaseID\": 3,", "\"PhaseID\": 2,", "its phases need the numbers from 1 on"),
            ("defaults/default_feature_calendar_config", "\"WeekIndex\": 3", "\"WeekIndex\": 4", "a week 4 never comes"),
            // A price in a list has nothing to stand in for it.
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
        using var content = new ContentCopy();
        // Replace leaves the text as it is when Good does not occur, so a renamed key in the
        // content shows up below as a missing fault. Two rows edit default_spawner_config, and
        // both faults can appear only if the second edit starts from text that contains the first.
        foreach (var (file, good, bad, _) in mistakes)
            content.Write(file + ".json", Assets.Text(file + ".json").Replace(good, bad));

        var faults = ContentCheck.Faults(content.Folder);

        // Faults may come in any order, and additional ones do not fail the test.
        Assert.All(mistakes, mistake => Assert.Contains(faults, fault => fault.Contains(mistake.Fault)));
    }
}
