// Events for replacing rewards of features that are not running.
namespace RibbonRoom.ItemRewardConversionEvents;

public record struct ItemReplacementRule(
    ReplacementItemKind ReplacementItemKind,
    List<ItemRewardConversionConfig> FeatureItemAndPlaceholderPairs
);

public record struct UpdateRewardImages : IBusEvent;

public record struct UpdateRewardImagesAfterItemChainChange : IBusEvent;
