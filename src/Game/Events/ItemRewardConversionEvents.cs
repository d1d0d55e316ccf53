namespace RibbonRoom;

/// <summary>Events for replacing rewards of features that are not running.</summary>
public static partial class ItemRewardConversionEvents
{
    public record struct ItemReplacementPairs(FeatureItemOrPlaceholder ConversionType, List<ItemRewardConversionConfig> PlaceholderPairs);

    public record struct UpdateRewardImages : IEvent;

    public record struct UpdateRewardImagesAfterItemChainChange : IEvent;
}
