/*
 * Starts the repairs when a screen change begins while an initialized, non-event board is shown.
 * Event points are checked on each such change, but XP and spawners only once per controller.
 */
namespace RibbonRoom;

// Restores missing XP, event points and spawners when the player opens or leaves the board screen.
public partial class BoardController : IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>
{
    private bool _hasAdjustedXpAndRestoredSpawners;

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => RepairSaveOnScreenChange();

    private void RepairSaveOnScreenChange()
    {
        if (IsEventBoard || !IsInitialized || !CurrentGame.IsBoardShown)
            return;
        AddMissingEventPointsToTasks();
        // While TempLevelUpPopupInfo is set, the flag stays false, so the next screen change tries
        // again.
        if (_hasAdjustedXpAndRestoredSpawners || User.TempLevelUpPopupInfo.Set)
            return;
        // Set before the work, so a failure in either step is not retried by this controller.
        _hasAdjustedXpAndRestoredSpawners = true;
        GameRoot.AdjustXpToBalanceTestGroup(DesignedTasks, LevelTable, isScreenSwitch: true);
        RestoreMissingSpawners();
    }

    public void RestoreMissingSpawners()
    {
        if (IsEventBoard)
            return;
        var hasGrantedItems = new MissingSpawnerRestorer(PlayerSave, BoardData, Features.ItemChainManager).RestoreMissingSpawners();
        if (hasGrantedItems)
            EventRaiser.RequestRewardsAreaUpdate();
        TutorialController.ShowTutorialItemInRewardsArea();
    }
}
