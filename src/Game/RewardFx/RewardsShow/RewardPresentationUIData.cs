namespace RibbonRoom;

/// <summary>The configured appearance of one kind of rewards show.</summary>
public sealed class RewardPresentationUIData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string Background = "";
    public RewardsPositionData? RewardsPositions;
    public ParticleLabel ParticleLabel;
    public AfterArrivalLabel AfterArrivalLabel;

    /// <summary>Returns the configured appearance for a rewards show.</summary>
    public static RewardPresentationUIData Load(RewardPresentationOptions options)
    {
        bool hasChest = options is LevelUpPresentationOptions or { ChestArtName: not null };
        var showsByName = JsonUtils.DeserializeContentFile<Dictionary<string, RewardPresentationUIData>>("rewards/shows")!;
        return showsByName[hasChest ? "LevelUpChest" : "Empty"];
    }
}
