namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    public record struct PrizeWheelSpun(string RewardName, int SpinIndex, PlayerSave PlayerSave) : IBusEvent;
}
