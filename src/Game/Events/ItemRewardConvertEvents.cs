namespace RibbonRoom;

/// <summary>A feature's items were swapped with their stand-ins.</summary>
public static partial class ItemRewardConvertEvents
{
    public record struct FeatureAvailabilityChanged(
        ItemRewardConvertType ItemRewardConvertType,
        List<ItemRewardConvertConfig> ConvertConfigs
    );

    public record struct UpdateRewardImages : IEvent;

    public record struct ResetRewardImages : IEvent;
}
