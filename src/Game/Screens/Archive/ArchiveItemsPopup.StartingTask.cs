/*
 * Puts a newly offered archive task on the task strip after the player continues in the
 * introduction. AddArchiveTaskToTaskStrip adds a hidden icon, activates the saved task and flies
 * the popup's picture to the icon, which is shown when the picture has arrived. Input stays
 * blocked until the popup has been told to close.
 */
namespace RibbonRoom;

public partial class ArchiveItemsPopup
{
    private async Task AddArchiveTaskToTaskStrip()
    {
        using var inputBlock = InputBlocker.Block();
        var icon = CurrentGame.TaskStrip!.Icons.AddHiddenArchiveTaskIcon(_itemChainVersion, _board);
        ActivateSavedArchiveTask();

        // The icon's position is read after this wait and after the scroll call, since it is the
        // target of the flight.
        await Async.WaitForEndOfFrame(DestroyToken);
        CurrentGame.TaskStrip?.ScrollToEntry(icon.Node);
        await FlyTaskToStrip(icon.Node.WorldRect.Center).WaitForEnd(DestroyToken);
        TaskPicture.Destroy();
        icon.SetVisible(true);
        Close();
    }

    private void ActivateSavedArchiveTask()
    {
        // Without a saved task for this version nothing is activated, but a save is still
        // requested.
        var savedTask = _board.PlayerSave.Inventory.ArchiveTaskItems?.Find(task => task.LinkId == _itemChainVersion.VersionId);
        if (savedTask != null)
        {
            savedTask.Activated = true;
            savedTask.EndTimeSeconds = ItemChains.ArchivedItemExchange.GetEndUnixSecondsOfNewTask();
        }
        EventRaiser.RequestPlayerDataSave();
    }

    private Tween FlyTaskToStrip(Vector2 targetPosition)
    {
        var fadeOut = FadeOutAnimation.StartAnimation(FadeOutGroup.Node, FadeOutGroup);
        Layer?.ActiveBackground?.FadeOut(BackgroundFadeSeconds, fadeOut.TotalDuration);

        // The picture first moves away from the icon, then flies to it.
        var distance = targetPosition - TaskPicture.WorldPosition;
        // A distance of almost zero has no usable direction, and normalizing a zero vector would
        // give NaN. The picture then skips the move away.
        var directionToIcon = distance.Length() > 1e-5f ? Vector2.Normalize(distance) : Vector2.Zero;
        var moveAwayDistance = FlyTaskToStripAnimation.FindStepByKey<DoAnchorPosOffset>(MoveAwayFromIconStepKey)!.Offset.Length();
        // Keeps the length of the configured offset but turns it away from the icon. A distance of
        // (30, 40) gives the direction (0.6, 0.8), so a configured length of 10 becomes the offset
        // (-6, -8).
        return FlyTaskToStripAnimation
            .CopyWithStep<DoAnchorPosOffset>(MoveAwayFromIconStepKey, step => step with { Offset = -moveAwayDistance * directionToIcon })
            .StartAnimation(TaskPicture, targetPosition);
    }
}
