/*
 * Keeps a booster button in step with the board by answering its events. Most handlers end in
 * RedrawOrTeach, which may also open the booster's lesson, while a few call Redraw, which changes
 * the look alone. The level-up handlers share _levelUpPopupActive: between the two events IsFrozen
 * is true, and neither method does anything. A used booster lowers the saved count here, and an
 * arriving reward saves the board.
 */
namespace RibbonRoom;

public partial class BoosterItemController
    : IEventReceiver<EntityUpdateEvent.RewardAnimationStatusChange>,
        IEventReceiver<BoardEvent.BoosterUsed>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<BoardEvent.RewardBoosterArrived>,
        IEventReceiver<BoardEvent.BoardItemRemoveFinished>,
        IEventReceiver<BoardEvent.MergeCompleted>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>,
        IEventReceiver<BoardEvent.SpawnerStateChanged>,
        IEventReceiver<BoardEvent.BoardItemPositionUpdateStart>,
        IEventReceiver<BoardEvent.UpdateUIBooster>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>
{
    private const int CrowdedLessonLevel = 3;

    public void OnEvent(BoardEvent.BoardItemRemoveFinished e) => RedrawOrTeach();

    public void OnEvent(BoardEvent.MergeCompleted e) => RedrawOrTeach();

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => UpdateAfterArrival().Forget();

    public void OnEvent(BoardEvent.UpdateUIBooster e) => UpdateUIBooster();

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e) => _levelUpPopupActive = true;

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        // The flag must be cleared first, because Redraw does nothing while it is set.
        _levelUpPopupActive = false;
        Redraw();
    }

    public void OnEvent(EntityUpdateEvent.RewardAnimationStatusChange e)
    {
        if (!e.IsStart)
            RedrawOrTeach();
    }

    public void OnEvent(BoardEvent.BoosterUsed e)
    {
        // The event reaches the button of each booster, so a button must ignore the uses of the
        // others.
        if (e.BoosterItemController != this || BoosterEntity == null)
            return;
        BoosterEntity.DecreaseBoosterCount();
        // The number is refreshed here because RedrawOrTeach returns without drawing while the
        // button is frozen, for instance during a lesson.
        ShowCount();
        EventBus<ReportEvent.BoosterUse>.Raise(new(_boardEntity, e.BoardItemData, BoosterItemData));
        if (BoosterItemData is SpawnerSkipBoosterData)
            EventBus<ReportEvent.SpawnerRecharge>.Raise(new(e.BoardItemData, "super_charger"));
        RedrawOrTeach();
    }

    public void OnEvent(BoardEvent.RewardBoosterArrived e)
    {
        if (BoosterEntity == null || e.ID != ID)
            return;
        ShowCount();
        if (CurrentGame.IsBoardShown)
        {
            Effects.Attach("CounterStars", Node);
            AnimationLoop.Named("Punch").StartAnim(Button.Node);
        }
        EventBusRaiser.SaveBoard();
        Redraw();
    }

    public void OnEvent(BoardEvent.BoardItemPositionUpdateStart e)
    {
        // The wand and bubble lessons need a particular item: IsLessonDue answers false for both
        // when it gets none. That is why this handler passes the item on, while the others call
        // RedrawOrTeach without one.
        var couldTeach = BoosterItemData switch
        {
            BubbleBoosterData => e.Type == ItemController.PositionUpdateType.BUBBLE,
            LevelBoosterData => e.Type == ItemController.PositionUpdateType.SPAWN && ItemSetIDs.IsFirstProduct(e.Item.Entity.SetID),
            _ => false,
        };
        if (couldTeach)
            RedrawOrTeach(e.Item);
    }

    public void OnEvent(BoardEvent.SpawnerStateChanged e)
    {
        if (!e.IsBought && BoosterItemData is SpawnerSkipBoosterData)
            RedrawOrTeach();
    }

    public void UpdateUIBooster()
    {
        // At a count of zero this returns before the text is touched, so it can't be used to show
        // that the last booster is gone.
        if (BoosterEntity is not { BoosterCount: > 0 })
            return;
        ShowCount();
        Redraw();
    }

    private async Task UpdateAfterArrival()
    {
        // The null check follows the wait, so a board that is initialized within these three
        // frames still gets its update.
        await Async.Frames(3, Life);
        if (BoosterEntity == null)
            return;

        // These levels greet the player with a lesson of their own.
        var level = _boardEntity.User.Level;
        // On an event board the call can't open a lesson, because IsLessonDue is false there, so
        // it just redraws. On the main board level 3 is skipped, and so is a level with a
        // discovery box among its rewards.
        var boxes = CurrentGame.Balance.BalanceLevelRewardConfig.DiscoveryBoxConfig.DiscoveryRewardListGetter;
        if (BoardController.IsEventBoard || (level != CrowdedLessonLevel && !boxes.Exists(box => box.RewardLevel == level)))
            RedrawOrTeach();
    }
}
