/*
 * Holds one XP rate per task type and selects the matching one;
 * GeneratedTaskConfig.CalculateTaskXp takes such a rate for items without an entry in its XP
 * table.
 */
namespace RibbonRoom;

/// <summary>The XP that tasks grant for each coin of their reward, by type of task.</summary>
public class XpRewardSettings
{
    public int Version;

    [RequiredContent("these tasks give no XP")]
    public float GemIndexXpMultiplier;

    [RequiredContent("these tasks give no XP")]
    public float TimeLimitedXpMultiplier;
    public float SpecialXpMultiplier;

    [RequiredContent("these tasks give no XP")]
    public float InterstitialXpMultiplier;

    [RequiredContent("these tasks give no XP")]
    public float SweeperXpMultiplier;

    /// <summary>
    /// A type without a case gets 0. With a rate of 0.5, an item worth 5 coins gives 2 XP, because
    /// CalculateTaskXp cuts off the fraction.
    /// </summary>
    public float GetXpPerCoin(BoardTaskType taskType) =>
        taskType switch
        {
            BoardTaskType.Special => SpecialXpMultiplier,
            BoardTaskType.Short => InterstitialXpMultiplier,
            BoardTaskType.TimeLimited => TimeLimitedXpMultiplier,
            BoardTaskType.GemIndex => GemIndexXpMultiplier,
            BoardTaskType.Sweeper => SweeperXpMultiplier,
            _ => 0,
        };
}
