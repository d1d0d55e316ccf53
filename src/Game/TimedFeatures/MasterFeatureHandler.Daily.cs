/*
 * Holds the handlers of the daily calendar and the daily jackpot, and prepares the daily features
 * by starting the item collection before both handlers set up their conversion of item rewards.
 */
namespace VevazAzovaz.TimedFeatures;

public partial class MasterFeatureHandler
{
    public DailyCalendarHandler DailyCalendarHandler { get; } = new();

    public DailyJackpotHandler DailyJackpotHandler { get; } = new();

    /// <summary>These come before the events, which enter their own items in the album.</summary>
    private void InitializeDailyFeatures(BoardEntity player)
    {
        // The local config is used only if the client returns null.
        var album = VeskClient.GetFeatureValue<VeskItemCollectionConfig>(Features.KeyItemCollectionConfig)
            ?? LocalFeatureValues.VeskItemCollectionConfig;
        StartHandler(new ItemCollectionHandler(album, Live.MainBoard, player, ItemCollectionConfig.Load()));
        DailyJackpotHandler.InitializeItemRewardConversion();
        DailyCalendarHandler.InitializeItemRewardConversion();
    }
}
