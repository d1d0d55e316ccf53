namespace VevazAzovaz.Daily;

/// <summary>What the calendar and the wheel do alike with their rewards.</summary>
internal static class DailyRewardExtensions
{
    /// <summary>The item's counterpart after a feature began or ended; the item itself if it has none.</summary>
    public static (int SetID, int Level) Converted(this ItemRewardConvertEvent.FeatureStatusUpdated status, int setID, int level) =>
        ItemRewardConvertHandler.TryGetBackupItem(status.ItemRewardConvertType, status.ConvertConfigs, setID, level, out var other)
            ? (other.SetID, other.Level)
            : (setID, level);

    public static void Show(this BaseRewardImage image, RewardFace? face) =>
        image.Init(
            new()
            {
                SpriteAsset = face?.Sprite,
                AmountString = face?.Caption,
                DisableInfoButton = true,
            }
        );
}
