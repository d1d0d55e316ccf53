/*
 * Trades the items of an archived link for a gift. ProcessArchiveItems takes the items out of the
 * board's record, pays the reward, marks the task for removal and saves. The items' views remain
 * on the board until FlyIntoIcon has moved them into the icon and destroyed them. The icon is then
 * removed and the gift flies.
 */
namespace RibbonRoom;

public partial class ArchivePopup
{
    private void ProcessArchiveItems(ArchiveTaskScrollableIconModel model)
    {
        // Returning here leaves the record untouched, because the removal comes after this check.
        if (Chains.GetArchiveReward(_itemLink.LinkID) is not { } reward)
            return;
        var leaving = RemoveFromRecord(model);
        EventBusRaiser.RewardAreaUIUpdate();
        EventBusRaiser.InventoryUpdated();
        var gift = reward.Pay(_itemLink.GetReportName());
        Chains.SetArchiveTaskForRemoval(_itemLink.LinkID);
        EventBus<ReportEvent.ArchiveTaskDone>.Raise(new(_itemLink, _board.BoardEntity));
        EventBus<TaskEvent.FocusScrollableItem>.Raise(new(_iconTransform));
        EventBusRaiser.SaveBoard();
        // Needs the icon's position, so _iconTransform must not be null here. The task is not
        // awaited and goes on after this method returns.
        FlyIntoIcon(leaving, _iconTransform!.WorldPosition, gift).Forget();
    }

    /// <summary>Answers the items that still stand on the board; their views stay until they have flown.</summary>
    private List<ItemController> RemoveFromRecord(ArchiveTaskScrollableIconModel model)
    {
        var record = _board.BoardEntity;
        List<BoardPosition> leaving = [];
        // An order from the old days keeps what was gathered for it.
        var wanted = record.BoardTask.ActiveTasks.SelectMany(task => task.GetTakenItems()).Select(item => item.SetID);
        // Set ids that an active order still needs are left out, and repeated ids are handled
        // once. If the model gives 3, 3 and 4 and an order needs 4, just 3 is removed.
        foreach (var set in model.GetCurrentBoardItemSetIDs().Except(wanted).ToList())
        {
            leaving.AddRange(_board.Positions.Where(position => position.Item?.ItemRuntimeData?.ItemEntity?.SetID == set));
            record.RemoveFromGame(set);
        }

        // SelectMany is lazy, so the spawners of a later set are looked up after those of the
        // earlier sets have been cleared in the record.
        foreach (var position in model.GetSpawnerSetIDs().SelectMany(set => Chains.GetSpawnersToRemoveByArchive(_board.Positions, set)))
        {
            record.Positions.Find(saved => saved.Index == position.Index)?.Clear();
            leaving.Add(position);
        }

        // Skips positions without a view and keeps a view that occurs twice once, so that it gets
        // one flight and is destroyed once.
        return [.. leaving.Select(position => position.Item).OfType<ItemController>().Distinct()];
    }

    // Outlives the popup, which closes at once.
    private async Task FlyIntoIcon(List<ItemController> items, Vector2 icon, GrantedRewards gift)
    {
        using (ScreenInput.Hold())
        {
            await Task.WhenAll(
                items.Select(item =>
                    ArchiveItemAnimationLoop.StartAnim(item.Node, icon).OnComplete(() => _board.DestroyItem(item)).Wait(_board.Life)
                )
            );
        }

        // These steps wait for the last flight; with an empty list they follow at once.
        Chains.SetWaitingArchiveTasksReadyForRemoval();
        EventBus<BoardEvent.RemoveArchiveTask>.Raise(new(_itemLink.LinkID));
        EventBusRaiser.SaveBoard();
        gift.Fly();
    }
}
