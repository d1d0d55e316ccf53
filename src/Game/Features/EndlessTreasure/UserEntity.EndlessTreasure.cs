namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>The end of the cycle to which the player's position on the trail belongs.</summary>
    public long EndlessTreasureCycleEnd;

    /// <summary>The start of the current cycle. 0 in older saves, which contain only the end.</summary>
    public long EndlessTreasureCycleStart;
    public bool IsEndlessTreasureFashion;

    /// <summary>The steps of the current cycle, as they were when the player started the trail.</summary>
    public List<RewardBundleData>? EndlessTreasureSteps;

    /// <summary>The free steps after the last bought step that the player has not claimed yet. Null in older saves.</summary>
    public List<RewardBundleData>? EndlessTreasureGifts;

    /// <summary>
    /// The end of the cycle to which the free steps in <see cref="EndlessTreasureGifts"/> belong. After it, the player gets their rewards
    /// automatically.
    /// </summary>
    public long EndlessTreasureGiftsEnd;

    /// <summary>The number of steps that the player has passed in other cycles. The key is the end of the cycle.</summary>
    public Dictionary<long, int> EndlessTreasureLeft = [];

    /// <summary>
    /// The id of the package that paid for the last paid step on the trail. A purchase that is confirmed late does not change it.
    /// </summary>
    public int EndlessTreasureBought;

    /// <summary>The end of the last cycle for which the popup has opened automatically.</summary>
    public long EndlessTreasureShownCycle;
}
