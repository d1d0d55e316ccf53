/*
 * Holds one XP factor for each of five task types and picks the matching one through a single
 * switch, so callers need not know the fields.
 */
namespace RibbonRoom;

/// <summary>The XP that tasks grant for each coin of their reward, by type of task.</summary>
public class XpRewardSettings
{
    public int Version;

    [RequiredContent("customers pay no stars")]
    public float GemIndexXpMultiplier;

    [RequiredContent("customers pay no stars")]
    public float TimeLimitedXpMultiplier;
    public float SpecialXpMultiplier;

    [RequiredContent("customers pay no stars")]
    public float InterstitialXpMultiplier;

    [RequiredContent("customers pay no stars")]
    public float SweeperXpMultiplier;

    /// <summary>
    /// A task type without a case falls through to 0, which turns any product with this factor into
    /// 0. A new type that should grant XP needs its own case.
    /// </summary>
    public float GetXpMultiplier(BoardTaskType taskType) =>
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
