using static VevazAzovaz.Tutorial.TutorialIndex;

namespace VevazAzovaz.Tutorial;

// The discovery boxes, and the lessons for what comes out of them.
public static partial class TutorialStepFactory
{
    private const int FirstBox = 201,
        FirstUntaughtBox = 207,
        SewingMachineSet = 85,
        VendingMachineSet = 95;

    private static TutorialStepBase? Boxes(TutorialIndex index) =>
        index switch
        {
            TakeFirstBox => new RewardsAreaStep(set => set == FirstBox) { When = () => !IsDone(OpenFirstBox), Then = [OpenFirstBox] },
            OpenFirstBox => new SpawnerStep(() => Find(FirstBox, 1)) { IsPreselected = true },
            EnergyBoxHint => new BoxHintStep(set => set is 160 or 60),
            BathroomBox => new RewardsAreaStep(set => set == 202) { When = () => !IsDone(BathroomBoxHint) },
            BathroomBoxHint => new BoxHintStep(set => set == 202) { IsRepeated = true },
            GardenBox => new RewardsAreaStep(set => set == 203) { When = () => !IsDone(GardenBoxHint) },
            GardenBoxHint => new BoxHintStep(set => set == 203),
            CoffeeBox => new RewardsAreaStep(set => set == 204) { When = () => !IsDone(CoffeeBoxHint) },
            CoffeeBoxHint => new BoxHintStep(set => set == 204),
            SewingBox => new RewardsAreaStep(set => set == 205) { RenewsHint = SewingBoxHint, Then = [SnackBox] },
            SewingBoxHint => new BoxHintStep(set => set == 205),
            SnackBox => new RewardsAreaStep(set => set == 206),
            SnackBoxHint => new BoxHintStep(set => set == 206),
            LaterBox => new RewardsAreaStep(IsUntaughtBox)
            {
                MayLieBehind = false,
                IsRecorded = false,
                IsReported = false,
                When = ArchiveComesLater,
                Then = [OpenBagForArchive],
            },
            LaterBoxHint => new BoxHintStep(set => set == FirstBox || IsUntaughtBox(set)) { IsRecorded = false, IsRepeated = true },
            _ => null,
        };

    private static TutorialStepBase? Chest(TutorialIndex index) =>
        index switch
        {
            TakeChest => new RewardsAreaStep(set => set == LessonChest.SetID) { When = () => Board.ChargingChestCount == 0 },
            SelectChest => new SelectionStep(() => FindChest(ChestState.WAITING))
            {
                When = () => Board.ChargingChestCount == 0,
                Then = [UnlockChest],
            },
            UnlockChest => new StripButtonStep(() => FindChest(ChestState.WAITING), strip => strip.UnlockButton, GuideKind.Hand)
            {
                Then = [SkipChest],
            },
            SkipChest => new StripButtonStep(() => FindChest(ChestState.CHARGING), strip => strip.ChestGemSkipButton, GuideKind.Hand),
            ChestEmptied => new BoxHintStep(set => set == LessonChest.SetID),
            _ => null,
        };

    // Three times over: the machine says what it wants, the sewing box gives it, the player feeds it.
    private static TutorialStepBase? SewingMachine(TutorialIndex index) =>
        index switch
        {
            SewingThread => Supply(new(80, 4), new(SewingMachineSet, 1), then: AskSewingMachine),
            AskSewingMachine => new SelectionStep(() => Find(SewingMachineSet, 1)) { Then = [FeedSewingMachine] },
            FeedSewingMachine => new DragStep(() => GoalAndMachine(1)) { Then = [AskSewingMachineAgain] },
            AskSewingMachineAgain => new SelectionStep(() => Find(SewingMachineSet, 2)) { Then = [SewingBead] },
            SewingBead => Supply(new(80, 4), new(SewingMachineSet, 2), then: FeedSewingMachineAgain),
            FeedSewingMachineAgain => new DragStep(() => GoalAndMachine(2)) { Then = [UseSewingMachine, AskSewingMachineLast] },
            AskSewingMachineLast => new SelectionStep(() => Find(SewingMachineSet, 3))
            {
                When = () => !UsesVariantItems,
                Then = [SewingLastPiece],
            },
            SewingLastPiece => Supply(new(80, 4), new(SewingMachineSet, 3), then: FeedSewingMachineLast),
            FeedSewingMachineLast => new DragStep(() => GoalAndMachine(3)) { Then = [UseSewingMachine] },
            UseSewingMachine => new SpawnerStep(() => Find(SewingMachineSet, UsesVariantItems ? 3 : 4)),
            SewingMachineStartsOver => new SelectionStep(() => Find(SewingMachineSet, 1)),
            _ => null,
        };

    private static TutorialStepBase? VendingMachine(TutorialIndex index) =>
        index switch
        {
            GetToken => Supply(new(90, 1), new(VendingMachineSet, 1), then: SelectToken),
            SelectToken => new SelectionStep(() => Find(91, 1)) { Then = [InsertToken] },
            InsertToken => new DragStep(() => (Find(91, 1), FindVendingMachine())) { Then = [UseVendingMachine] },
            UseVendingMachine => new SpawnerStep(() => Find(VendingMachineSet, 2)) { Then = [VendingMachineCharge] },
            VendingMachineCharge => new ItemStep(FindVendingMachine),
            MergeTokens => new DragStep(() => Twins(new(91, 1))) { Then = [TopUpVendingMachine] },
            TopUpVendingMachine => new DragStep(() => (Find(91, 2), FindVendingMachine())) { Then = [VendingMachineBar] },
            VendingMachineBar => new ItemStep(() => Find(VendingMachineSet, 2)),
            _ => null,
        };

    /// <summary>Has the spawner give what the machine is waiting for.</summary>
    private static SpawnerStep Supply(ItemInfo spawner, ItemInfo machine, TutorialIndex then) =>
        new(() => TutorialStepBase.Find(spawner))
        {
            IsScripted = true,
            Beside = () => TutorialStepBase.Find(machine),
            When = () => TutorialStepBase.Find(machine) != null,
            Then = [then],
        };

    private static bool IsUntaughtBox(int setID) => setID >= FirstUntaughtBox && Board.BoardData.DiscoveryBoxIdList.Contains(setID);

    private static ItemController? FindChest(ChestState state) =>
        TutorialStepBase.FindAll(LessonChest).FirstOrDefault(chest => chest.Entity.ChestState == state);

    private static ItemController? FindVendingMachine() => Find(VendingMachineSet, 1) ?? Find(VendingMachineSet, 2);

    private static (ItemController?, ItemController?) GoalAndMachine(int level)
    {
        var machine = Find(SewingMachineSet, level);
        return (Board.Items.LastOrDefault(item => machine?.IsGoal(item.Entity) == true && !item.Entity.IsInactiveItem()), machine);
    }

    /// <summary>A chain that is due for the archive goes before the new box, unless a timed task is holding it back.</summary>
    private static bool ArchiveComesLater()
    {
        var (chains, tasks) = (Board.Features.ItemChainManager, Player.BoardTask);
        if (
            chains.GetItemLinksAtArchiveLevel(Player.User.Level).Count == 0
            || Player.Inventory.ArchiveTaskItems?.Find(task => task.IsWaitingForInitializing()) is not { } waiting
        )
            return true;
        return IsDone(ArchiveInfo)
            && tasks.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() == false
            && tasks.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited) is { } timed
            && chains.GetItemLink(waiting.LinkId) is { } link
            && timed.GetGoals().Exists(goal => link.ContainsItemSet(ItemChainManager.GetDefaultSetIDFromArchivedID(goal.ItemSet)));
    }
}
