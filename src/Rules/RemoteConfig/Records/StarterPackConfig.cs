namespace RibbonRoom;

/// <summary>The duration of the starter pack offer, and the intervals at which it is shown.</summary>
public class StarterPackConfig
{
    public const int MinPlayerLevel = 3,
        MaxPlayerLevel = 6;

    [RequiredContent("the starter pack is never for sale")]
    public int StarterPackDurationSecond = 172800;
    public int GuaranteedTriggerOffsetSecond = 7200;
    public List<int> StarterPackIntervalListSecond = [3600];
}
