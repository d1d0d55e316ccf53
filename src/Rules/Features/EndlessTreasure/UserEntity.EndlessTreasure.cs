namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>The end of the cycle to which the player's position on the trail belongs.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long EndlessTreasureCycleEnd;

    /// <summary>The start of the current cycle, or 0 in older saves.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long EndlessTreasureCycleStart;
    public bool IsEndlessTreasureFashion;

    /// <summary>The steps of the current cycle, as they were at its start.</summary>
    public List<RewardBundleData>? EndlessTreasureSteps;

    /// <summary>The unclaimed free steps after the last bought step. Null in older saves.</summary>
    public List<RewardBundleData>? EndlessTreasureGifts;

    /// <summary>
    /// The end of the cycle to which <see cref="EndlessTreasureGifts"/> belong. After that, the player gets their rewards automatically.
    /// </summary>
    [SavedTime(SavedTimeKind.Date)]
    public long EndlessTreasureGiftsEnd;

    /// <summary>The number of passed steps in other cycles, by the end of the cycle.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public Dictionary<long, int> EndlessTreasureLeft = [];

    /// <summary>The id of the package that the player bought for the last paid step.</summary>
    public int EndlessTreasureBought;

    /// <summary>The end of the last cycle whose popup has opened automatically.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long EndlessTreasureShownCycle;
}
