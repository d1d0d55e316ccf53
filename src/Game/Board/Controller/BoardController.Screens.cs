/*
 * Cancels running drags on request and, on camera changes while the main board is shown, refreshes
 * task feature info and repairs missing XP and spawner items once.
 */
namespace RibbonRoom;

// How the board answers the screens around it.
public partial class BoardController : IEventReceiver<CameraEvent.CameraChangedRequest>
{
    private bool _missingXpAndSpawnersCalculated;

    public void RevertDraggingBoardItems()
    {
        foreach (var item in Items.Where(item => item.Movable.MoveStatus == DraggableItem.Status.DRAGGING))
            item.CancelDrag();
    }

    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        if (IsEventBoard || !IsInitialized || !CurrentGame.IsBoardShown)
            return;
        FixFeatureInfoForBoardTasks();
        if (_missingXpAndSpawnersCalculated || User.TempLevelUpPopupInfo.Set)
            return;
        // Set only past the check above, so a pending level-up merely postpones the repairs to a
        // later camera change.
        _missingXpAndSpawnersCalculated = true;
        Master.FixMissingXp(BoardTaskData, LevelData, cameraChange: true);
        FixMissingSpawnerItems();
    }
}
