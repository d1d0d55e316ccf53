namespace RibbonRoom;

/// <summary>The task support chest, whose items help to complete tasks.</summary>
public sealed class TaskSupportChestFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new TaskSupportChestHandler(player, CurrentGame.MainBoardData));
}
