namespace RibbonRoom;

/// <summary>The chest that helps with tasks.</summary>
public sealed class TaskSupportChestFeature : GameFeature
{
    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new TaskSupportChestHandler(player, CurrentGame.MainBoardData));
}
