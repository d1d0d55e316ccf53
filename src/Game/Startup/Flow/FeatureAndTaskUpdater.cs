namespace RibbonRoom;

/// <summary>
/// Updates in each frame what goes on without the player: features, popups that become due, and tasks with a time limit. It starts when the
/// board of the scene is complete.
/// </summary>
public sealed class FeatureAndTaskUpdater : GameComponent
{
    public BoardController Board = null!;

    protected override void UpdateEveryFrame()
    {
        if (!Board.IsInitialized)
            return;
        var features = GameRoot.Instance.FeatureManager;
        if (Board.IsEventBoard)
        {
            features.UpdateFeaturesOnEventBoard();
            PopupManager.TryOpenDuePopup();
            return;
        }
        features.UpdateFeatures();
        PopupManager.TryOpenDuePopup();
        CurrentGame.ItemChains.ArchivedItemExchange.RemoveExpiredTasks();
        CurrentGame.GeneratedTasks?.UpdateTasks(Time.DeltaSeconds);
    }
}
