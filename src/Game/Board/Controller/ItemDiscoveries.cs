/*
 * Compares items on the board with the player's item collection. Reporting only asks whether an
 * item is undiscovered, while marking changes the collection and tells the caller whether the item
 * is new. Items that are still enclosed do not count as obtained.
 */
namespace RibbonRoom;

/// <summary>Marks items that the player finds for the first time, and shows a text for them.</summary>
public sealed class ItemDiscoveries(BoardSession session, BoardActionReports reports)
{
    public void ReportNewlyDiscoveredItem(BoardItemData data, ItemEntity entity, ItemOrigin origin)
    {
        var isHidden = session.IsEventBoard && entity.IsBoxed;
        // Without a collection the comparison with true also fails, so nothing is reported.
        if (isHidden || session.ItemCollection?.IsUndiscovered(data.ToItemInfo()) != true)
            return;
        reports.ReportSpecialTaskItemLevel(data);
        // Items shown while the board is still loading are not reported as discoveries, but their
        // level still counts for special tasks.
        if (session.IsInitialized)
            reports.ReportDiscoveredSpawnerOrCurrency(data, origin);
    }

    /// <returns>True if the player has found this kind of item for the first time.</returns>
    public bool TryMarkFoundInItemCollection(ItemController item)
    {
        if (session.ItemCollection == null)
            return false;
        // An archived item counts as its original, so it is not discovered twice.
        var kind = item.Entity.ToItemInfo().ToOriginalOfArchivedItem();
        if (item.Entity.IsInJellyButNotInBox())
        {
            // An item in jelly is visible but not yet owned, so it can still be found for the
            // first time later.
            session.ItemCollection.TryMarkSeenButNotObtained(kind);
            return false;
        }
        if (item.Entity.IsInBubbleOrBox())
            return false;
        return session.ItemCollection.TryMarkObtained(kind);
    }

    public bool ShouldShowNewItemFoundText(ItemController item) =>
        !session.IsEventBoard
        && session.ItemCollection is { IsUnlocked: true, AreDiscoveryGemsEnabled: true }
        && session.ItemCollection.IsVisibleInCollection(item.Entity.ToItemInfo().ToOriginalOfArchivedItem());

    public void ShowNewItemFoundText(ItemController item, bool isTutorialActive) =>
        GameRoot
            .Instance.CrossSceneViewPool.WarningTextPresenter.ShowWarningOfType(
                BoardWarningType.NEW_ITEM_FOUND,
                item.Node.WorldPosition + new Vector2(0, 0.56f)
            )
            ?.SetLayerAndOrder(isTutorialActive);
}
