/*
 * Opens the popups about one item: bubbles, pick boxes, item trees and the auto spawner lesson.
 * PopupManager passes each on to the factory, which fills the popup from the item or the board's
 * data. Only the lesson has a condition, and it is checked again after a short wait.
 */
namespace VevazAzovaz.Popups;

// The popups of single board items.
public static partial class PopupManager
{
    public static void ShowBubblePopPopup(ItemController selectedItem) => ShowNow(() => Factory.ShowBubblePopPopup(selectedItem));

    public static void ShowPickBoxSelectionPopup(ItemController itemController) =>
        ShowNow(() => Factory.ShowPickBoxSelectionPopup(itemController));

    public static void ShowPickBoxInfo(BoardItemData item) => ShowNow(() => Factory.ShowPickBoxInfo(item));

    public static void ShowItemTreeDetails(BoardItemData item) => ShowNow(() => Factory.ShowItemTreeDetails(item));

    public static void ShowAutoSpawnerTutorialPopup() =>
        ShowNow(() => Factory.ShowAutoSpawnerTutorialPopup().Forget(), ValidateAutoSpawnerTutorial);

    /// <summary>
    /// The board is tested first, so the later parts are not evaluated without one.
    /// </summary>
    public static bool ValidateAutoSpawnerTutorial() =>
        Board is not null && IsGameplayActive && !BoardEntity.IsTutorialStepCompleted(TutorialIndex.AutoSpawner);
}

public sealed partial class PopupFactory
{
    public void ShowBubblePopPopup(ItemController selectedItem) =>
        Show<BubblePopPopup>(false, popup => popup.Initialize(selectedItem, false, !IsMeta));

    public void ShowPickBoxSelectionPopup(ItemController itemController) =>
        Show<ItemPickBoxSelectionPopup>(true, popup => popup.Initialize(itemController));

    public void ShowPickBoxInfo(BoardItemData item) => Show<ItemInfoPickBoxPopup>(true, popup => popup.Initialize(item));

    /// <summary>
    /// The item's set must be found in the board data, as the result is used without a null check.
    /// </summary>
    public void ShowItemTreeDetails(BoardItemData item) =>
        Show<AutoSpawnerDetailsPopup>(true, popup => popup.Initialize(Board.BoardData.GetBoardItemSetFallback(item.SetID, false)!, item));

    public async Task ShowAutoSpawnerTutorialPopup()
    {
        // Input is held for half a second and released when the block ends, even if the delay is
        // cancelled.
        using (ScreenInput.Hold())
            await Async.Delay(0.5f, service.Life);
        // The player may have left the board or finished the lesson during the wait.
        if (!PopupManager.ValidateAutoSpawnerTutorial())
            return;
        // Marked before the popup shows, so a second call still in its wait fails the check above.
        Board.BoardEntity.AddToCompletedTutorials(TutorialIndex.AutoSpawner, true, false);
        var set = Board.BoardData.GetBoardItemSetFallback(ItemSetIDs.Camera, false)!;
        Show<AutoSpawnerDetailsPopup>(true, popup => popup.InitializeWithTutorial(set));
    }
}
