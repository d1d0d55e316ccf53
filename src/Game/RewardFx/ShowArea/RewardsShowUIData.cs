namespace RibbonRoom;

/// <summary>The authored look of one kind of show.</summary>
public sealed class RewardsShowUIData
{
    [Names(Named.Picture)]
    public string Background = "";
    public RewardsPositionData? RewardsPositions;
    public ParticleLabel ParticleLabel;
    public AfterArrivalLabel AfterArrivalLabel;

    /// <summary>All chests leave the same room for what comes out of them.</summary>
    public static RewardsShowUIData Load(RewardsLook look) =>
        JsonUtils.LoadFromFile<Dictionary<string, RewardsShowUIData>>("rewards/shows")![
            look is LevelUpLook or { Figure: not null } ? "LevelUpChest" : "Empty"
        ];
}
