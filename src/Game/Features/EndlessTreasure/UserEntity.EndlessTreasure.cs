namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>When the cycle ends in which the two indexes count.</summary>
    public long EndlessTreasureCycleEnd;

    /// <summary>When that cycle began, and which of the two trails it has. Older records know only its end.</summary>
    public long EndlessTreasureCycleStart;
    public bool IsEndlessTreasureFashion;

    /// <summary>The trail of that cycle as it was when the player set out.</summary>
    public List<EndlessTreasureOfferData>? EndlessTreasureSteps;

    /// <summary>What the last step that she bought has opened, and she has yet to take; none in older records.</summary>
    public List<EndlessTreasureOfferData>? EndlessTreasureGifts;

    /// <summary>The end of the cycle on whose trail they lie. Then she is sent them.</summary>
    public long EndlessTreasureGiftsEnd;

    /// <summary>How far the player came on the trails of other cycles, by their end.</summary>
    public Dictionary<long, int> EndlessTreasureLeft = [];

    /// <summary>The package with which she last walked on. Others, paid late, don't change her way.</summary>
    public int EndlessTreasureBought;

    /// <summary>The end of the last cycle whose trail has opened by itself.</summary>
    public long EndlessTreasureShownCycle;
}
