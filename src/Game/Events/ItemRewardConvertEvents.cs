namespace RibbonRoom;

/// <summary>Messages for replacing the items of an unavailable feature in rewards.</summary>
public static partial class ItemRewardConvertEvents
{
    public record struct FeatureAvailabilityChanged(
        ItemRewardConvertType ConversionType,
        List<ItemRewardConvertConfig> ItemConversionConfigs
    );

    public record struct UpdateRewardImages : IEvent;

    public record struct ResetRewardImages : IEvent;
}
