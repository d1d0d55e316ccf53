namespace RibbonRoom;

/// <summary>Events for replacing rewards whose items belong to a feature that is not running.</summary>
public static partial class ItemRewardConversionEvents
{
    public record struct FeatureAvailabilityChanged(
        ItemRewardConversionType ConversionType,
        List<ItemRewardConversionConfig> ItemConversionConfigs
    );

    public record struct UpdateRewardImages : IEvent;

    public record struct ResetRewardImages : IEvent;
}
