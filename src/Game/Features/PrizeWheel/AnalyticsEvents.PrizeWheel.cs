/*
 * Reports one wheel spin, with its reward name and index.
 */
namespace RibbonRoom.AnalyticsEvents;

public record struct PrizeWheelSpun(string RewardName, int SpinIndex, PlayerSave PlayerSave) : IPlayerEvent;
