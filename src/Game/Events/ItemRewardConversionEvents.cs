namespace RibbonRoom;

/// <summary>Messages for replacing the items of an unavailable feature in rewards.</summary>
public static partial class ItemRewardConversionEvents
{
    public record struct FeatureAvailabilityChanged(
        ItemRewardConversionType ConversionType,
        List<ItemRewardConversionConfig> ItemConversionConfigs
    );

    public record struct UpdateRewardImages : IEvent;

    public record struct ResetRewardImages : IEvent;
}
