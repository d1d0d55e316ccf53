namespace RibbonRoom;

/// <summary>The authored look of one kind of show.</summary>
public sealed class RewardsShowUIData
{
    [Names(Named.Picture)]
    public string Background = "";
    public RewardsPositionData? RewardsPositions;
    public ParticleLabel ParticleLabel;
    public AfterArrivalLabel AfterArrivalLabel;

    /// <summary>A kind without data of its own looks like the level-up chest.</summary>
    public static RewardsShowUIData Load(MainAnimationType type)
    {
        var shows = JsonUtils.LoadFromFile<Dictionary<MainAnimationType, RewardsShowUIData>>("rewards/shows")!;
        return shows.GetValueOrDefault(type) ?? shows[MainAnimationType.LevelUpChest];
    }
}
