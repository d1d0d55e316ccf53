namespace RibbonRoom;

/// <summary>The chest that helps with tasks.</summary>
public sealed class TaskSupportChestFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new TaskSupportChestHandler(player, CurrentGame.MainBoard));
}
