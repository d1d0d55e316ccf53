/*
 * Builds the tutorial steps for discovery boxes, the tutorial chest, the sewing machine and the
 * vending machine, with one switch method for each group. An id from another group gives null. The
 * finder methods below the switches are passed on inside lambdas, so they search the board again
 * each time a step calls them, and a null result means the item is not there now. NextSteps
 * carries a lesson from one step to the next, while OpenCondition can keep a step closed. Before a
 * later discovery box is taught, CanOpenTutorialOfCameraBoxOrLaterBox decides whether the archive
 * tutorial must go first.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// The steps about discovery boxes and the items that come out of them.
public static partial class TutorialStepFactory
{
    /// <summary>
    /// The bathroom, garden and coffee rewards steps close when their hint step is completed. The
    /// sewing box has no such condition: it names its hint in BoxHintStepToShowAgain and goes on to
    /// the snack box. LaterBox and LaterBoxHint serve a whole range of boxes under one id each, and
    /// neither saves its completion, because a saved completion would stand for all those boxes at
    /// once.
    /// </summary>
    private static TutorialStepBase? CreateItemBoxStep(TutorialStepId stepId) =>
        stepId switch
        {
            TakeFirstBox => new RewardsAreaTutorialStep(set => set == ItemSetIDs.SportsDiscoveryBox)
            {
                HighlightsNewItems = false,
                OpenCondition = () => !IsStepCompleted(OpenFirstBox),
                NextSteps = [OpenFirstBox],
            },
            OpenFirstBox => new SpawnerTutorialStep(() => FindUsableItem(ItemSetIDs.SportsDiscoveryBox, 1))
            {
                EndsWithAnyNewItem = false,
                EndsBeforeSpawnedItemFlies = true,
                SelectsSpawnerWhenStepOpens = true,
            },
            EnergyBoxHint => new BoxHintTutorialStep(set => set is ItemSetIDs.EnergyBox or ItemSetIDs.BigEnergyBox),
            BathroomBox => new RewardsAreaTutorialStep(set => set == ItemSetIDs.BathroomDiscoveryBox)
            {
                HighlightsNewItems = false,
                OpenCondition = () => !IsStepCompleted(BathroomBoxHint),
            },
            BathroomBoxHint => new BoxHintTutorialStep(set => set == ItemSetIDs.BathroomDiscoveryBox) { RepeatsHintForEveryBox = true },
            GardenBox => new RewardsAreaTutorialStep(set => set == ItemSetIDs.GardenDiscoveryBox)
            {
                HighlightsNewItems = false,
                OpenCondition = () => !IsStepCompleted(GardenBoxHint),
            },
            GardenBoxHint => new BoxHintTutorialStep(set => set == ItemSetIDs.GardenDiscoveryBox),
            CoffeeBox => new RewardsAreaTutorialStep(set => set == ItemSetIDs.CoffeeDiscoveryBox)
            {
                HighlightsNewItems = false,
                OpenCondition = () => !IsStepCompleted(CoffeeBoxHint),
            },
            CoffeeBoxHint => new BoxHintTutorialStep(set => set == ItemSetIDs.CoffeeDiscoveryBox),
            SewingBox => new RewardsAreaTutorialStep(set => set == ItemSetIDs.SewingDiscoveryBox)
            {
                HighlightsNewItems = false,
                BoxHintStepToShowAgain = SewingBoxHint,
                NextSteps = [SnackBox],
            },
            SewingBoxHint => new BoxHintTutorialStep(set => set == ItemSetIDs.SewingDiscoveryBox),
            SnackBox => new RewardsAreaTutorialStep(set => set == ItemSetIDs.SnackDiscoveryBox) { HighlightsNewItems = false },
            SnackBoxHint => new BoxHintTutorialStep(set => set == ItemSetIDs.SnackDiscoveryBox),
            LaterBox => new RewardsAreaTutorialStep(IsCameraBoxOrLaterDiscoveryBox)
            {
                HighlightsNewItems = false,
                CanBoxBeBelowOtherRewards = false,
                SavesCompletion = false,
                ReportsCompletion = false,
                OpenCondition = CanOpenTutorialOfCameraBoxOrLaterBox,
                NextSteps = [OpenBagForArchive],
            },
            LaterBoxHint => new BoxHintTutorialStep(set => set == ItemSetIDs.SportsDiscoveryBox || IsCameraBoxOrLaterDiscoveryBox(set))
            {
                SavesCompletion = false,
                RepeatsHintForEveryBox = true,
            },
            _ => null,
        };

    /// <summary>
    /// The first three steps open only when the saved board has no charging chest. SkipChest leaves
    /// that condition out, because its chest is the one that is charging. SkipChest can complete
    /// without being shown, and it completes SelectChest with it. For SelectChest, the selected
    /// item must be the very chest that FindChestInState returns: with two waiting chests,
    /// selecting the second does not count as done.
    /// </summary>
    private static TutorialStepBase? CreateChestStep(TutorialStepId stepId) =>
        stepId switch
        {
            TakeChest => new RewardsAreaTutorialStep(set => set == TutorialChest.SetID)
            {
                OpenCondition = () => ChestLock.CountChargingChests(Board.SavedBoard) == 0,
            },
            SelectChest => new SelectItemTutorialStep(() => FindChestInState(ChestState.WAITING))
            {
                // While this step must wait for the pause between two topics, selecting the chest does not complete it.
                IsActionAlreadyDone = () =>
                    Board.Selection.SelectedPosition?.Item is { } item
                    && item == FindChestInState(ChestState.WAITING)
                    && ChestLock.CountChargingChests(Board.SavedBoard) == 0
                    && !Tutorials.IsStepPostponed(SelectChest),
                OpenCondition = () => ChestLock.CountChargingChests(Board.SavedBoard) == 0,
                NextSteps = [UnlockChest],
            },
            UnlockChest => new SelectedItemButtonTutorialStep(
                () => FindChestInState(ChestState.WAITING),
                strip => strip.UnlockChestButton,
                TutorialHandOrArrow.Hand
            )
            {
                OpenCondition = () => ChestLock.CountChargingChests(Board.SavedBoard) == 0,
                NextSteps = [SkipChest],
            },
            SkipChest => new SelectedItemButtonTutorialStep(
                () => FindChestInState(ChestState.CHARGING),
                strip => strip.SkipChestUnlockTimeWithGemsButton,
                TutorialHandOrArrow.Hand
            )
            {
                CanCompleteWithoutBeingShown = true,
                StepsToCompleteWithThis = [SelectChest],
            },
            ChestEmptied => new BoxHintTutorialStep(set => set == TutorialChest.SetID),
            _ => null,
        };

    // Creates the steps about the sewing machine. In each of three rounds, the player feeds the machine with an item from the sewing box.
    private static TutorialStepBase? CreateSewingMachineStep(TutorialStepId stepId) =>
        stepId switch
        {
            SewingThread => CreateStepToSpawnItemForMachine(
                new(ItemSetIDs.SewingBox, 4),
                new(ItemSetIDs.SewingMachine, 1),
                nextStep: AskSewingMachine
            ),
            AskSewingMachine => new SelectItemTutorialStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 1))
            {
                MustReturnToOwnCell = true,
                NextSteps = [FeedSewingMachine],
            },
            FeedSewingMachine => new DragItemTutorialStep(() => FindItemAndSewingMachineToFeed(1)) { NextSteps = [AskSewingMachineAgain] },
            AskSewingMachineAgain => new SelectItemTutorialStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 2))
            {
                MustReturnToOwnCell = true,
                HighlightsNewItems = false,
                NextSteps = [SewingBead],
            },
            SewingBead => CreateStepToSpawnItemForMachine(
                new(ItemSetIDs.SewingBox, 4),
                new(ItemSetIDs.SewingMachine, 2),
                nextStep: FeedSewingMachineAgain,
                highlightsNewItems: true
            ),
            FeedSewingMachineAgain => new DragItemTutorialStep(() => FindItemAndSewingMachineToFeed(2))
            {
                NextSteps = [UseSewingMachine, AskSewingMachineLast],
            },
            AskSewingMachineLast => new SelectItemTutorialStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 3))
            {
                MustReturnToOwnCell = true,
                HighlightsNewItems = false,
                OpenCondition = () => !UsesVariantItemSets,
                NextSteps = [SewingLastPiece],
            },
            SewingLastPiece => CreateStepToSpawnItemForMachine(
                new(ItemSetIDs.SewingBox, 4),
                new(ItemSetIDs.SewingMachine, 3),
                nextStep: FeedSewingMachineLast,
                highlightsNewItems: true
            ),
            FeedSewingMachineLast => new DragItemTutorialStep(() => FindItemAndSewingMachineToFeed(3)) { NextSteps = [UseSewingMachine] },
            UseSewingMachine => new SpawnerTutorialStep(() => FindUsableItem(ItemSetIDs.SewingMachine, UsesVariantItemSets ? 3 : 4))
            {
                MustReturnToOwnCell = true,
                HasFreeSpawns = true,
                HighlightsNewItems = false,
            },
            SewingMachineStartsOver => new SelectItemTutorialStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 1))
            {
                MustReturnToOwnCell = true,
                HighlightsNewItems = false,
            },
            _ => null,
        };

    /// <summary>
    /// The steps form two chains with no NextSteps link between them. The first takes a level 1
    /// token from the pouch to the machine and ends with VendingMachineCharge. The second starts at
    /// MergeTokens and ends with VendingMachineBar.
    /// </summary>
    private static TutorialStepBase? CreateVendingMachineStep(TutorialStepId stepId) =>
        stepId switch
        {
            GetToken => CreateStepToSpawnItemForMachine(
                new(ItemSetIDs.TokenPouch, 1),
                new(ItemSetIDs.VendingMachine, 1),
                nextStep: SelectToken
            ),
            SelectToken => new SelectItemTutorialStep(() => FindUsableItem(ItemSetIDs.Tokens, 1))
            {
                MustReturnToOwnCell = true,
                NextSteps = [InsertToken],
            },
            InsertToken => new DragItemTutorialStep(() => (FindUsableItem(ItemSetIDs.Tokens, 1), FindVendingMachine()))
            {
                // The next step looks for a machine at exactly level 2, so it has no spawner to
                // show until the inserted token has moved the machine up from level 1.
                NextSteps = [UseVendingMachine],
            },
            UseVendingMachine => new SpawnerTutorialStep(() => FindUsableItem(ItemSetIDs.VendingMachine, 2))
            {
                MustReturnToOwnCell = true,
                HasFreeSpawns = true,
                HighlightsNewItems = false,
                NextSteps = [VendingMachineCharge],
            },
            VendingMachineCharge => new BoardItemTutorialStep(FindVendingMachine),
            MergeTokens => new DragItemTutorialStep(() => FindPairToMerge(new(ItemSetIDs.Tokens, 1)))
            {
                // This drag is for merging two level 1 tokens. Charging is the subject of the next
                // step, which needs the level 2 token that the merge leaves behind.
                CanChargeMachines = false,
                NextSteps = [TopUpVendingMachine],
            },
            TopUpVendingMachine => new DragItemTutorialStep(() => (FindUsableItem(ItemSetIDs.Tokens, 2), FindVendingMachine()))
            {
                // A set id carries no level, so it fits the machine at level 1 as well as at level
                // 2, the two levels FindVendingMachine can return.
                HighlightedItemSetId = ItemSetIDs.VendingMachine,
                NextSteps = [VendingMachineBar],
            },
            VendingMachineBar => new BoardItemTutorialStep(() => FindUsableItem(ItemSetIDs.VendingMachine, 2)),
            _ => null,
        };

    /// <summary>
    /// Serves the token pouch step and the three sewing box steps. The machine must be on the board
    /// at the exact level given, or the step does not open: SewingBead, for example, needs the
    /// sewing machine at level 2, so it waits until the first feeding has had its effect. The
    /// machine is looked up separately for the highlight and for the condition, so each sees the
    /// board as it is at that moment.
    /// </summary>
    private static SpawnerTutorialStep CreateStepToSpawnItemForMachine(
        ItemInfo spawner,
        ItemInfo machine,
        TutorialStepId nextStep,
        bool highlightsNewItems = false
    ) =>
        new(() => TutorialStepBase.FindUsableItem(spawner))
        {
            SpawnsTutorialItems = true,
            HasFreeSpawns = true,
            MustReturnToOwnCell = true,
            HighlightsNewItems = highlightsNewItems,
            FindOtherItemToHighlight = () => TutorialStepBase.FindUsableItem(machine),
            OpenCondition = () => TutorialStepBase.FindUsableItem(machine) != null,
            NextSteps = [nextStep],
        };

    /// <summary>
    /// The comparison relies on the numeric order of the item set ids. A box with an id below
    /// CameraDiscoveryBox is not matched even if the board data lists it, and a higher id is not
    /// matched unless it is listed.
    /// </summary>
    private static bool IsCameraBoxOrLaterDiscoveryBox(int itemSetId) =>
        itemSetId >= ItemSetIDs.CameraDiscoveryBox && Board.BoardData.DiscoveryBoxIdList.Contains(itemSetId);

    /// <summary>
    /// Usable tutorial chests can be in different states at the same time, so set and level alone
    /// do not identify the right one. The first match is returned, or null if no chest is in that
    /// state.
    /// </summary>
    private static ItemController? FindChestInState(ChestState state) =>
        TutorialStepBase.FindUsableItems(TutorialChest).FirstOrDefault(chest => chest.Entity.ChestState == state);

    /// <summary>
    /// Level 1 is tried first, so it wins if machines of both levels are on the board.
    /// TopUpVendingMachine depends on the fallback when the machine is already at level 2.
    /// </summary>
    private static ItemController? FindVendingMachine() =>
        FindUsableItem(ItemSetIDs.VendingMachine, 1) ?? FindUsableItem(ItemSetIDs.VendingMachine, 2);

    /// <summary>
    /// The machine's level tells the rounds apart: FeedSewingMachine passes 1,
    /// FeedSewingMachineAgain 2 and FeedSewingMachineLast 3. With variant item sets
    /// AskSewingMachineLast does not open, so the third round is left out and UseSewingMachine
    /// expects level 3 instead of 4.
    /// </summary>
    private static (ItemController?, ItemController?) FindItemAndSewingMachineToFeed(int machineLevel)
    {
        var machine = FindUsableItem(ItemSetIDs.SewingMachine, machineLevel);
        // If there is no machine, the null-conditional call yields null, the comparison with true
        // fails for every item, and the result is null. Items in jelly, a bubble or a box are
        // passed over even if the machine wants them. Among several matches, the last in
        // Board.Items is used.
        var wantedItem = Board.Items.LastOrDefault(item =>
            machine?.IsMachineThatWantsItem(item.Entity) == true && !item.Entity.IsInJellyOrBubbleOrBox()
        );
        return (wantedItem, machine);
    }

    /// <summary>True if no items can be traded in, or a timed task still needs them. Otherwise the archive tutorial comes first.</summary>
    private static bool CanOpenTutorialOfCameraBoxOrLaterBox()
    {
        var chains = CurrentGame.ItemChains;
        // With no chain version archived at the player's level, there is no archive tutorial to
        // give way to, so the box may be taught now.
        if (chains.GetChainVersionsArchivedAtPlayerLevel(PlayerSave.User.Level).Count == 0)
            return true;
        // ArchiveTaskItems may be null. The search then gives null as well and is treated like a
        // list without a waiting task.
        var archiveTask = PlayerSave.Inventory.ArchiveTaskItems?.Find(task => task.IsWaitingToBeShown());
        if (archiveTask == null)
            return true;

        // This test must stay ahead of the timed task check. While ArchiveInfo is pending, the box
        // step remains closed even if a timed task is holding the archive task back.
        var mustArchiveTutorialComeFirst = Tutorials.IsStepPending(ArchiveInfo);
        if (mustArchiveTutorialComeFirst)
            return false;
        // A missing timed task gives null here, and null is not equal to false, so it counts as
        // not running.
        var isTimedTaskRunning = PlayerSave.BoardTask.TimeLimitedTaskEntity?.IsExpired() == false;
        // The tests run from left to right and stop at the first failure: the chain version is
        // looked up only while a timed task runs, and a version that cannot be found counts as not
        // blocked.
        var isArchiveTaskBlockedByTimedTask =
            isTimedTaskRunning
            && chains.GetChainVersion(archiveTask.LinkId) is { } archivedVersion
            && DoesTimedTaskNeedItemOfChainVersion(archivedVersion);
        // For example, if the running timed task needs an item of the archived chain version, the
        // result is true and the box step can open. If it needs other items, the result is false
        // and the archive comes first.
        return isArchiveTaskBlockedByTimedTask;
    }

    /// <summary>
    /// The caller has checked the expiry on TimeLimitedTaskEntity, but the requirements are read
    /// from the entry in ActiveTasks. If no time-limited task is in that list, the answer is false.
    /// </summary>
    private static bool DoesTimedTaskNeedItemOfChainVersion(ItemChainVersion chainVersion)
    {
        var timedTask = PlayerSave.BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited);
        return timedTask != null && timedTask.RequiresItemOfChainVersion(chainVersion);
    }
}
