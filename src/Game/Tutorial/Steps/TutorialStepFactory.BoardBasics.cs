/*
 * Builds the tutorial steps for single board features, such as refilling energy, storing or
 * selling an item and popping a bubble. A switch maps each id to a new step, and init properties
 * set its rules. The item finders below are passed on as delegates, so creating a step does not
 * run them. StoreItem leads to OpenBag and Bubble to PopBubble through NextSteps.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

public static partial class TutorialStepFactory
{
    /// <summary>
    /// Returns null for an id that has no case here. OpenCondition of RemoveItem is also checked
    /// while the step is open: with 25 completed tasks it opens on a full board, and a cell that
    /// stays free cancels it.
    /// </summary>
    private static TutorialStepBase? CreateBoardBasicsStep(TutorialStepId stepId) =>
        stepId switch
        {
            FreeRefill => new EnergyRefillTutorialStep
            {
                PausesGame = false,
                CanCompleteWithoutBeingShown = true,
                FindOtherNodeToHighlight = () => TopBar.EnergyPanel,
            },
            Collectable => new CollectCurrencyItemTutorialStep(),
            EmptySpawner => new SelectedItemButtonTutorialStep(
                FindEmptySpawner,
                strip => strip.RechargeSpawnerWithGemsButton,
                TutorialHandOrArrow.ArrowFromBelow
            )
            {
                PausesGame = false,
                CanCompleteWithoutBeingShown = true,
            },
            StoreItem => new InventoryTutorialStep { PausesGame = false, NextSteps = [OpenBag] },
            OpenBag => new ButtonTutorialStep(() => BoardScreen.InventoryButton.Node, TutorialHandOrArrow.Hand),
            RemoveItem => new SelectedItemButtonTutorialStep(FindItemToSell, strip => strip.SellButton, TutorialHandOrArrow.Hand)
            {
                PausesGame = false,
                CanStoreItems = false,
                OpenCondition = () => Board.Grid.IsFull() && PlayerSave.BoardTask.GetCompletedTaskCountOfAllTypes() >= 25,
            },
            UndoRemoval => new UndoItemRemovalTutorialStep { PausesGame = false },
            Bubble => new BubbleTutorialStep { PausesGame = false, NextSteps = [PopBubble] },
            PopBubble => new BubblePopTutorialStep
            {
                PausesGame = false,
                CanCompleteWithoutBeingShown = true,
                StepsToCompleteWithThis = [Bubble],
            },
            _ => null,
        };

    /// <summary>
    /// Takes the first match in the order of Board.Items, or null if no item passes all three
    /// checks.
    /// </summary>
    private static ItemController? FindEmptySpawner() =>
        Board.Items.FirstOrDefault(item =>
            item.SpawnerReadiness == SpawnerReadiness.Empty
            && !item.Entity.IsInJellyOrBubbleOrBox()
            && !item.Entity.IsSpecialTaskItem(Board.BoardData)
        );

    /// <summary>Prefers an item that the player can neither merge now nor use for an open task later.</summary>
    private static ItemController? FindItemToSell() =>
        Board
            .Items.Where(item =>
                item.Data is PlainBoardItem
                && !item.Entity.IsInJellyOrBubbleOrBox()
                && item.IsSellable()
                && !TutorialStepBase.IsNeededByTaskOrMachine(item)
            )
            .MinBy(item => (IsStillUseful: TutorialStepBase.CanBecomeTaskItem(item) || HasMergePartner(item), item.Entity.Level));

    /// <summary>
    /// Excludes the item itself, which would otherwise count as its own partner. FindItemToSell
    /// sorts by this result before the level, and false comes first: a level 5 item without a use
    /// is chosen before a level 1 item with a partner.
    /// </summary>
    private static bool HasMergePartner(ItemController item) =>
        TutorialStepBase.FindUsableItems(item.ToItemInfo()).Any(other => other != item);
}
