namespace VevazAzovaz.Tutorial;

// The discovery boxes, and the lessons for what comes out of them.
public static partial class TutorialStepFactory
{
    private const int FirstBox = 201,
        FirstUntaughtBox = 207,
        SewingMachineSet = 85,
        VendingMachineSet = 95;

    private static TutorialStepBase? Boxes(int index) =>
        index switch
        {
            29 => new RewardsAreaStep(set => set == FirstBox) { When = () => !IsDone(30), Then = [30] },
            30 => new SpawnerStep(() => Find(FirstBox, 1)) { IsPreselected = true },
            36 => new BoxHintStep(set => set is 160 or 60),
            49 => new RewardsAreaStep(set => set == 202) { When = () => !IsDone(50) },
            50 => new BoxHintStep(set => set == 202) { IsRepeated = true },
            66 => new RewardsAreaStep(set => set == 203) { When = () => !IsDone(67) },
            67 => new BoxHintStep(set => set == 203),
            71 => new RewardsAreaStep(set => set == 204) { When = () => !IsDone(72) },
            72 => new BoxHintStep(set => set == 204),
            83 => new RewardsAreaStep(set => set == 205) { RenewsHint = 84, Then = [85] },
            84 => new BoxHintStep(set => set == 205),
            85 => new RewardsAreaStep(set => set == 206),
            86 => new BoxHintStep(set => set == 206),
            4000 => new RewardsAreaStep(IsUntaughtBox)
            {
                MayLieBehind = false,
                IsRecorded = false,
                IsReported = false,
                When = ArchiveComesLater,
                Then = [144],
            },
            4001 => new BoxHintStep(set => set == FirstBox || IsUntaughtBox(set)) { IsRecorded = false, IsRepeated = true },
            _ => null,
        };

    private static TutorialStepBase? Chest(int index) =>
        index switch
        {
            78 => new RewardsAreaStep(set => set == LessonChest.SetID) { When = () => Board.ChargingChestCount == 0 },
            79 => new SelectionStep(() => FindChest(ChestState.WAITING)) { When = () => Board.ChargingChestCount == 0, Then = [80] },
            80 => new StripButtonStep(() => FindChest(ChestState.WAITING), strip => strip.UnlockButton, GuideKind.Hand) { Then = [81] },
            81 => new StripButtonStep(() => FindChest(ChestState.CHARGING), strip => strip.ChestGemSkipButton, GuideKind.Hand),
            82 => new BoxHintStep(set => set == LessonChest.SetID),
            _ => null,
        };

    // Three times over: the machine says what it wants, the sewing box gives it, the player feeds it.
    private static TutorialStepBase? SewingMachine(int index) =>
        index switch
        {
            87 => Supply(new(80, 4), new(SewingMachineSet, 1), then: 88),
            88 => new SelectionStep(() => Find(SewingMachineSet, 1)) { Then = [89] },
            89 => new DragStep(() => GoalAndMachine(1)) { Then = [90] },
            90 => new SelectionStep(() => Find(SewingMachineSet, 2)) { Then = [91] },
            91 => Supply(new(80, 4), new(SewingMachineSet, 2), then: 92),
            92 => new DragStep(() => GoalAndMachine(2)) { Then = [96, 93] },
            93 => new SelectionStep(() => Find(SewingMachineSet, 3)) { When = () => !UsesVariantItems, Then = [94] },
            94 => Supply(new(80, 4), new(SewingMachineSet, 3), then: 95),
            95 => new DragStep(() => GoalAndMachine(3)) { Then = [96] },
            96 => new SpawnerStep(() => Find(SewingMachineSet, UsesVariantItems ? 3 : 4)),
            97 => new SelectionStep(() => Find(SewingMachineSet, 1)),
            _ => null,
        };

    private static TutorialStepBase? VendingMachine(int index) =>
        index switch
        {
            98 => Supply(new(90, 1), new(VendingMachineSet, 1), then: 99),
            99 => new SelectionStep(() => Find(91, 1)) { Then = [100] },
            100 => new DragStep(() => (Find(91, 1), FindVendingMachine())) { Then = [101] },
            101 => new SpawnerStep(() => Find(VendingMachineSet, 2)) { Then = [102] },
            102 => new ItemStep(FindVendingMachine),
            103 => new DragStep(() => Twins(new(91, 1))) { Then = [104] },
            104 => new DragStep(() => (Find(91, 2), FindVendingMachine())) { Then = [105] },
            105 => new ItemStep(() => Find(VendingMachineSet, 2)),
            _ => null,
        };

    /// <summary>Has the spawner give what the machine is waiting for.</summary>
    private static SpawnerStep Supply(ItemInfo spawner, ItemInfo machine, int then) =>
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
        return IsDone(146)
            && tasks.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() == false
            && tasks.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited) is { } timed
            && chains.GetItemLink(waiting.LinkId) is { } link
            && timed.GetGoals().Exists(goal => link.ContainsItemSet(ItemChainManager.GetDefaultSetIDFromArchivedID(goal.ItemSet)));
    }
}
