/*
 * Holds the look of a reward presentation and loads it from shared content, choosing between a
 * chest entry and a chestless one.
 */
namespace RibbonRoom;

/// <summary>The configured appearance of one kind of reward presentation.</summary>
public sealed class RewardPresentationUIData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string Background = "";
    public RewardsPositionData? RewardsPositions;
    public ParticleLabel ParticleLabel;
    public AfterArrivalLabel AfterArrivalLabel;

    public static RewardPresentationUIData Load(RewardPresentationOptions options)
    {
        bool hasChest = options is LevelUpPresentationOptions or { ChestArtName: not null };
        var showsByName = JsonUtils.DeserializeContentFile<Dictionary<string, RewardPresentationUIData>>("rewards/shows");
        // Null content gives a blank instance, but a missing key in loaded content throws
        // KeyNotFoundException.
        return showsByName is null ? new() : showsByName[hasChest ? "LevelUpChest" : "Empty"];
    }
}
