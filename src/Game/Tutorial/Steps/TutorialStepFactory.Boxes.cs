/*
 * Builds the tutorial steps for discovery boxes, the lesson chest, the sewing machine and the
 * vending machine. Four methods switch over a TutorialIndex and return null for an index outside
 * their group. Steps are given lookup functions instead of items, so the board is searched when a
 * step calls them and not when the step is built. The order of a lesson lies in the Then links,
 * not in the order of the switch arms, and When adds a condition on the board or on earlier steps.
 */
using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// The discovery boxes, and the lessons for what comes out of them.
public static partial class TutorialStepFactory
{
    /// <summary>
    /// The bathroom, garden and coffee boxes have a rewards step that is closed once the matching
    /// hint step is done, so a player who has had the hint is not told to take the box again.
    /// LaterBoxHint accepts the sports box as well, because that box has no hint step of its own in
    /// this switch.
    /// </summary>
    private static TutorialStepBase? Boxes(TutorialIndex index) =>
        index switch
        {
            TakeFirstBox => new RewardsAreaStep(set => set == ItemSetIDs.SportsDiscoveryBox)
            {
                When = () => !IsDone(OpenFirstBox),
                Then = [OpenFirstBox],
            },
            OpenFirstBox => new SpawnerStep(() => Find(ItemSetIDs.SportsDiscoveryBox, 1)) { IsPreselected = true },
            EnergyBoxHint => new BoxHintStep(set => set is ItemSetIDs.EnergyBox or ItemSetIDs.BigEnergyBox),
            BathroomBox => new RewardsAreaStep(set => set == ItemSetIDs.BathroomDiscoveryBox) { When = () => !IsDone(BathroomBoxHint) },
            BathroomBoxHint => new BoxHintStep(set => set == ItemSetIDs.BathroomDiscoveryBox) { IsRepeated = true },
            GardenBox => new RewardsAreaStep(set => set == ItemSetIDs.GardenDiscoveryBox) { When = () => !IsDone(GardenBoxHint) },
            GardenBoxHint => new BoxHintStep(set => set == ItemSetIDs.GardenDiscoveryBox),
            CoffeeBox => new RewardsAreaStep(set => set == ItemSetIDs.CoffeeDiscoveryBox) { When = () => !IsDone(CoffeeBoxHint) },
            CoffeeBoxHint => new BoxHintStep(set => set == ItemSetIDs.CoffeeDiscoveryBox),
            SewingBox => new RewardsAreaStep(set => set == ItemSetIDs.SewingDiscoveryBox) { RenewsHint = SewingBoxHint, Then = [SnackBox] },
            SewingBoxHint => new BoxHintStep(set => set == ItemSetIDs.SewingDiscoveryBox),
            SnackBox => new RewardsAreaStep(set => set == ItemSetIDs.SnackDiscoveryBox),
            SnackBoxHint => new BoxHintStep(set => set == ItemSetIDs.SnackDiscoveryBox),
            LaterBox => new RewardsAreaStep(IsUntaughtBox)
            {
                MayLieBehind = false,
                IsRecorded = false,
                IsReported = false,
                When = ArchiveComesLater,
                Then = [OpenBagForArchive],
            },
            LaterBoxHint => new BoxHintStep(set => set == ItemSetIDs.SportsDiscoveryBox || IsUntaughtBox(set))
            {
                IsRecorded = false,
                IsRepeated = true,
            },
            _ => null,
        };

    /// <summary>
    /// TakeChest, SelectChest and UnlockChest require that no chest is charging. SkipChest must not
    /// have that condition, since it looks for a chest in the CHARGING state. IsKnown compares the
    /// selected item's ItemInfo with LessonChest and does not look at the chest's state.
    /// </summary>
    private static TutorialStepBase? Chest(TutorialIndex index) =>
        index switch
        {
            TakeChest => new RewardsAreaStep(set => set == LessonChest.SetID) { When = () => Board.ChargingChestCount == 0 },
            SelectChest => new SelectionStep(() => FindChest(ChestState.WAITING))
            {
                IsKnown = () => Board.SelectedPosition?.Item?.ToItemInfo() == LessonChest,
                When = () => Board.ChargingChestCount == 0,
                Then = [UnlockChest],
            },
            UnlockChest => new StripButtonStep(() => FindChest(ChestState.WAITING), strip => strip.UnlockButton, GuideKind.Hand)
            {
                When = () => Board.ChargingChestCount == 0,
                Then = [SkipChest],
            },
            SkipChest => new StripButtonStep(() => FindChest(ChestState.CHARGING), strip => strip.ChestGemSkipButton, GuideKind.Hand)
            {
                IsLearnedAlone = true,
                Covers = [SelectChest],
            },
            ChestEmptied => new BoxHintStep(set => set == LessonChest.SetID),
            _ => null,
        };

    // Three times over: the machine says what it wants, the sewing box gives it, the player feeds it.
    private static TutorialStepBase? SewingMachine(TutorialIndex index) =>
        index switch
        {
            SewingThread => Supply(new(ItemSetIDs.SewingBox, 4), new(ItemSetIDs.SewingMachine, 1), then: AskSewingMachine),
            AskSewingMachine => new SelectionStep(() => Find(ItemSetIDs.SewingMachine, 1)) { Then = [FeedSewingMachine] },
            FeedSewingMachine => new DragStep(() => GoalAndMachine(1)) { Then = [AskSewingMachineAgain] },
            AskSewingMachineAgain => new SelectionStep(() => Find(ItemSetIDs.SewingMachine, 2)) { Then = [SewingBead] },
            SewingBead => Supply(new(ItemSetIDs.SewingBox, 4), new(ItemSetIDs.SewingMachine, 2), then: FeedSewingMachineAgain),
            FeedSewingMachineAgain => new DragStep(() => GoalAndMachine(2)) { Then = [UseSewingMachine, AskSewingMachineLast] },
            AskSewingMachineLast => new SelectionStep(() => Find(ItemSetIDs.SewingMachine, 3))
            {
                When = () => !UsesVariantItems,
                Then = [SewingLastPiece],
            },
            SewingLastPiece => Supply(new(ItemSetIDs.SewingBox, 4), new(ItemSetIDs.SewingMachine, 3), then: FeedSewingMachineLast),
            FeedSewingMachineLast => new DragStep(() => GoalAndMachine(3)) { Then = [UseSewingMachine] },
            UseSewingMachine => new SpawnerStep(() => Find(ItemSetIDs.SewingMachine, UsesVariantItems ? 3 : 4)),
            SewingMachineStartsOver => new SelectionStep(() => Find(ItemSetIDs.SewingMachine, 1)),
            _ => null,
        };

    /// <summary>
    /// There are two separate chains here. GetToken leads through to VendingMachineCharge: a level
    /// 1 token goes into the machine, and UseVendingMachine then looks for the machine at level 2.
    /// MergeTokens starts the second chain, and no Then link in this switch leads to it: two level
    /// 1 tokens are merged, and TopUpVendingMachine looks for the level 2 token.
    /// </summary>
    private static TutorialStepBase? VendingMachine(TutorialIndex index) =>
        index switch
        {
            GetToken => Supply(new(ItemSetIDs.TokenPouch, 1), new(ItemSetIDs.VendingMachine, 1), then: SelectToken),
            SelectToken => new SelectionStep(() => Find(ItemSetIDs.Tokens, 1)) { Then = [InsertToken] },
            InsertToken => new DragStep(() => (Find(ItemSetIDs.Tokens, 1), FindVendingMachine())) { Then = [UseVendingMachine] },
            UseVendingMachine => new SpawnerStep(() => Find(ItemSetIDs.VendingMachine, 2)) { Then = [VendingMachineCharge] },
            VendingMachineCharge => new ItemStep(FindVendingMachine),
            MergeTokens => new DragStep(() => Twins(new(ItemSetIDs.Tokens, 1))) { Then = [TopUpVendingMachine] },
            TopUpVendingMachine => new DragStep(() => (Find(ItemSetIDs.Tokens, 2), FindVendingMachine())) { Then = [VendingMachineBar] },
            VendingMachineBar => new ItemStep(() => Find(ItemSetIDs.VendingMachine, 2)),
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

    /// <summary>
    /// Both tests are needed: the id must not be below CameraDiscoveryBox, and the board data must
    /// list it as a discovery box. The first test depends on the numeric order of the set ids, so
    /// renumbering them changes which boxes count.
    /// </summary>
    private static bool IsUntaughtBox(int setID) =>
        setID >= ItemSetIDs.CameraDiscoveryBox && Board.BoardData.DiscoveryBoxIdList.Contains(setID);

    /// <summary>
    /// Several lesson chests can be on the board in different states. The first one in the wanted
    /// state is taken, and null means there is none.
    /// </summary>
    private static ItemController? FindChest(ChestState state) =>
        TutorialStepBase.FindAll(LessonChest).FirstOrDefault(chest => chest.Entity.ChestState == state);

    /// <summary>
    /// A level 1 machine wins if both levels are present. The fallback keeps the machine findable
    /// after it has moved on to level 2.
    /// </summary>
    private static ItemController? FindVendingMachine() => Find(ItemSetIDs.VendingMachine, 1) ?? Find(ItemSetIDs.VendingMachine, 2);

    /// <summary>
    /// Returns the item to drag first and the machine second. The level stands for the feeding
    /// round: 1, 2, then 3. With variant items AskSewingMachineLast stays closed, so the machine is
    /// fed at levels 1 and 2 and UseSewingMachine looks for level 3 instead of 4.
    /// </summary>
    private static (ItemController?, ItemController?) GoalAndMachine(int level)
    {
        var machine = Find(ItemSetIDs.SewingMachine, level);
        // Without a machine, the null-conditional call gives null, which is not equal to true, so
        // no item matches and both halves of the pair are null. If several items match, the last
        // one in Board.Items is dragged.
        return (Board.Items.LastOrDefault(item => machine?.IsGoal(item.Entity) == true && !item.Entity.IsInactiveItem()), machine);
    }

    /// <summary>A chain that is due for the archive goes before the new box, unless a timed task is holding it back.</summary>
    private static bool ArchiveComesLater()
    {
        // A missing task list counts the same as a list with no waiting task: Find is skipped, the
        // pattern fails and the method returns true. Past this test, waiting is known to be set.
        var (chains, tasks) = (Board.Features.ItemChainManager, Player.BoardTask);
        if (
            chains.GetItemLinksAtArchiveLevel(Player.User.Level).Count == 0
            || Player.Inventory.ArchiveTaskItems?.Find(task => task.IsWaitingForInitializing()) is not { } waiting
        )
            return true;
        // One failed test gives false, which keeps LaterBox closed. A missing timed task entity
        // fails too, because null is not equal to false. For example, if ArchiveInfo is done but
        // the timed task has expired, nothing holds the archive back and the box has to wait.
        return IsDone(ArchiveInfo)
            && tasks.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() == false
            && tasks.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited) is { } timed
            && chains.GetItemLink(waiting.LinkId) is { } link
            && timed.AsksFor(link);
    }
}
