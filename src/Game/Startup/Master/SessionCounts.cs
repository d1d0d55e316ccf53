namespace RibbonRoom;

/// <summary>Counters of this run of the game. They are never saved.</summary>
public sealed partial class SessionCounts
{
    public int DynamicTaskCount;
    public int BubblePinUseCount;
    public int BubblePinInterstitialCount;
    public int BoardItemsSessionStartAnalyticEventCount;
}
