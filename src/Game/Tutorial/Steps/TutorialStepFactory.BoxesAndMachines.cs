using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// The steps about discovery boxes and the items that come out of them.
public static partial class TutorialStepFactory
{
    private static TutorialStepBase? CreateBoxStep(TutorialStepId stepId) =>
        stepId switch
        {
            TakeFirstBox => new RewardsAreaStep(set => set == ItemSetIDs.SportsDiscoveryBox)
            {
                OpenCondition = () => !IsStepCompleted(OpenFirstBox),
                NextSteps = [OpenFirstBox],
            },
            OpenFirstBox => new SpawnerStep(() => FindUsableItem(ItemSetIDs.SportsDiscoveryBox, 1)) { SelectsSpawnerOnOpen = true },
            EnergyBoxHint => new BoxHintStep(set => set is ItemSetIDs.EnergyBox or ItemSetIDs.BigEnergyBox),
            BathroomBox => new RewardsAreaStep(set => set == ItemSetIDs.BathroomDiscoveryBox)
            {
                OpenCondition = () => !IsStepCompleted(BathroomBoxHint),
            },
            BathroomBoxHint => new BoxHintStep(set => set == ItemSetIDs.BathroomDiscoveryBox) { RepeatsForEveryBox = true },
            GardenBox => new RewardsAreaStep(set => set == ItemSetIDs.GardenDiscoveryBox)
            {
                OpenCondition = () => !IsStepCompleted(GardenBoxHint),
            },
            GardenBoxHint => new BoxHintStep(set => set == ItemSetIDs.GardenDiscoveryBox),
            CoffeeBox => new RewardsAreaStep(set => set == ItemSetIDs.CoffeeDiscoveryBox)
            {
                OpenCondition = () => !IsStepCompleted(CoffeeBoxHint),
            },
            CoffeeBoxHint => new BoxHintStep(set => set == ItemSetIDs.CoffeeDiscoveryBox),
            SewingBox => new RewardsAreaStep(set => set == ItemSetIDs.SewingDiscoveryBox)
            {
                HintStepToReset = SewingBoxHint,
                NextSteps = [SnackBox],
            },
            SewingBoxHint => new BoxHintStep(set => set == ItemSetIDs.SewingDiscoveryBox),
            SnackBox => new RewardsAreaStep(set => set == ItemSetIDs.SnackDiscoveryBox),
            SnackBoxHint => new BoxHintStep(set => set == ItemSetIDs.SnackDiscoveryBox),
            LaterBox => new RewardsAreaStep(IsBoxWithoutOwnTutorial)
            {
                CanBeBelowOtherRewards = false,
                SavesCompletion = false,
                IsCompletionReported = false,
                OpenCondition = CanOpenBoxStepBeforeArchive,
                NextSteps = [OpenBagForArchive],
            },
            LaterBoxHint => new BoxHintStep(set => set == ItemSetIDs.SportsDiscoveryBox || IsBoxWithoutOwnTutorial(set))
            {
                SavesCompletion = false,
                RepeatsForEveryBox = true,
            },
            _ => null,
        };

    private static TutorialStepBase? CreateChestStep(TutorialStepId stepId) =>
        stepId switch
        {
            TakeChest => new RewardsAreaStep(set => set == TutorialChest.SetID) { OpenCondition = () => Board.ChargingChestCount == 0 },
            SelectChest => new SelectItemStep(() => FindChest(ChestState.WAITING))
            {
                // Selecting the chest does not count as long as the step must wait.
                IsAlreadyDone = () =>
                    Board.SelectedPosition?.Item is { } item
                    && item == FindChest(ChestState.WAITING)
                    && Board.ChargingChestCount == 0
                    && !TutorialController.Instance.MustStepWait(SelectChest),
                OpenCondition = () => Board.ChargingChestCount == 0,
                NextSteps = [UnlockChest],
            },
            UnlockChest => new InfoPanelButtonStep(() => FindChest(ChestState.WAITING), strip => strip.UnlockChestButton, PointerKind.Hand)
            {
                OpenCondition = () => Board.ChargingChestCount == 0,
                NextSteps = [SkipChest],
            },
            SkipChest => new InfoPanelButtonStep(
                () => FindChest(ChestState.CHARGING),
                strip => strip.SkipChestWithGemsButton,
                PointerKind.Hand
            )
            {
                CompletesWithoutBeingShown = true,
                StepsCompletedWithThisStep = [SelectChest],
            },
            ChestEmptied => new BoxHintStep(set => set == TutorialChest.SetID),
            _ => null,
        };

    // Three rounds: the machine shows the item that it needs, the sewing box gives the item, and the player feeds the machine.
    private static TutorialStepBase? CreateSewingMachineStep(TutorialStepId stepId) =>
        stepId switch
        {
            SewingThread => CreateSpawnerStepForMachine(
                new(ItemSetIDs.SewingBox, 4),
                new(ItemSetIDs.SewingMachine, 1),
                nextStep: AskSewingMachine
            ),
            AskSewingMachine => new SelectItemStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 1)) { NextSteps = [FeedSewingMachine] },
            FeedSewingMachine => new DragStep(() => FindGoalAndMachine(1)) { NextSteps = [AskSewingMachineAgain] },
            AskSewingMachineAgain => new SelectItemStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 2)) { NextSteps = [SewingBead] },
            SewingBead => CreateSpawnerStepForMachine(
                new(ItemSetIDs.SewingBox, 4),
                new(ItemSetIDs.SewingMachine, 2),
                nextStep: FeedSewingMachineAgain
            ),
            FeedSewingMachineAgain => new DragStep(() => FindGoalAndMachine(2)) { NextSteps = [UseSewingMachine, AskSewingMachineLast] },
            AskSewingMachineLast => new SelectItemStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 3))
            {
                OpenCondition = () => !UsesVariantItems,
                NextSteps = [SewingLastPiece],
            },
            SewingLastPiece => CreateSpawnerStepForMachine(
                new(ItemSetIDs.SewingBox, 4),
                new(ItemSetIDs.SewingMachine, 3),
                nextStep: FeedSewingMachineLast
            ),
            FeedSewingMachineLast => new DragStep(() => FindGoalAndMachine(3)) { NextSteps = [UseSewingMachine] },
            UseSewingMachine => new SpawnerStep(() => FindUsableItem(ItemSetIDs.SewingMachine, UsesVariantItems ? 3 : 4)),
            SewingMachineStartsOver => new SelectItemStep(() => FindUsableItem(ItemSetIDs.SewingMachine, 1)),
            _ => null,
        };

    private static TutorialStepBase? CreateVendingMachineStep(TutorialStepId stepId) =>
        stepId switch
        {
            GetToken => CreateSpawnerStepForMachine(
                new(ItemSetIDs.TokenPouch, 1),
                new(ItemSetIDs.VendingMachine, 1),
                nextStep: SelectToken
            ),
            SelectToken => new SelectItemStep(() => FindUsableItem(ItemSetIDs.Tokens, 1)) { NextSteps = [InsertToken] },
            InsertToken => new DragStep(() => (FindUsableItem(ItemSetIDs.Tokens, 1), FindVendingMachine()))
            {
                NextSteps = [UseVendingMachine],
            },
            UseVendingMachine => new SpawnerStep(() => FindUsableItem(ItemSetIDs.VendingMachine, 2)) { NextSteps = [VendingMachineCharge] },
            VendingMachineCharge => new ItemStep(FindVendingMachine),
            MergeTokens => new DragStep(() => FindPairToMerge(new(ItemSetIDs.Tokens, 1))) { NextSteps = [TopUpVendingMachine] },
            TopUpVendingMachine => new DragStep(() => (FindUsableItem(ItemSetIDs.Tokens, 2), FindVendingMachine()))
            {
                NextSteps = [VendingMachineBar],
            },
            VendingMachineBar => new ItemStep(() => FindUsableItem(ItemSetIDs.VendingMachine, 2)),
            _ => null,
        };

    /// <summary>Creates a step in which the spawner gives the item that the machine needs.</summary>
    private static SpawnerStep CreateSpawnerStepForMachine(ItemInfo spawner, ItemInfo machine, TutorialStepId nextStep) =>
        new(() => TutorialStepBase.FindUsableItem(spawner))
        {
            SpawnsTutorialItems = true,
            FindRelatedItem = () => TutorialStepBase.FindUsableItem(machine),
            OpenCondition = () => TutorialStepBase.FindUsableItem(machine) != null,
            NextSteps = [nextStep],
        };

    private static bool IsBoxWithoutOwnTutorial(int setID) =>
        setID >= ItemSetIDs.CameraDiscoveryBox && Board.BoardData.DiscoveryBoxIdList.Contains(setID);

    private static ItemController? FindChest(ChestState state) =>
        TutorialStepBase.FindUsableItems(TutorialChest).FirstOrDefault(chest => chest.Entity.ChestState == state);

    private static ItemController? FindVendingMachine() =>
        FindUsableItem(ItemSetIDs.VendingMachine, 1) ?? FindUsableItem(ItemSetIDs.VendingMachine, 2);

    private static (ItemController?, ItemController?) FindGoalAndMachine(int level)
    {
        var machine = FindUsableItem(ItemSetIDs.SewingMachine, level);
        var wantedItem = Board.Items.LastOrDefault(item => machine?.WantsItem(item.Entity) == true && !item.Entity.IsInJellyBubbleOrBox());
        return (wantedItem, machine);
    }

    /// <summary>
    /// If an item chain is due for the archive, its tutorial comes before that of a new box, unless a timed task still needs the chain.
    /// </summary>
    private static bool CanOpenBoxStepBeforeArchive()
    {
        var chains = Board.Features.ItemChainManager;
        if (chains.GetItemLinksAtArchiveLevel(Player.User.Level).Count == 0)
            return true;
        var archiveTask = Player.Inventory.ArchiveTaskItems?.Find(task => task.IsWaitingForActivation());
        if (archiveTask == null)
            return true;

        var isTimedTaskRunning = Player.BoardTask.TimeLimitedTaskEntity?.IsExpired() == false;
        if (!IsStepCompleted(ArchiveInfo) || !isTimedTaskRunning)
            return false;
        var timedTask = Player.BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited);
        var archivedLink = chains.GetItemLink(archiveTask.LinkId);
        return timedTask != null && archivedLink != null && timedTask.RequiresItemFromLink(archivedLink);
    }
}
