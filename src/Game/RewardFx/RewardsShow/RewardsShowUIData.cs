namespace RibbonRoom;

/// <summary>The authored look of one kind of show.</summary>
public sealed class RewardsShowUIData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string Background = "";
    public RewardsPositionData? RewardsPositions;
    public ParticleLabel ParticleLabel;
    public AfterArrivalLabel AfterArrivalLabel;

    /// <summary>All chests leave the same room for what comes out of them.</summary>
    public static RewardsShowUIData Load(RewardsShowOptions options)
    {
        bool hasChest = options is LevelUpShowOptions or { ChestFigureName: not null };
        var showsByName = JsonUtils.LoadFromFile<Dictionary<string, RewardsShowUIData>>("rewards/shows")!;
        return showsByName[hasChest ? "LevelUpChest" : "Empty"];
    }
}
