namespace RibbonRoom;

/// <summary>Writes down how the latest shelf came about, for the testers' pages.</summary>
public sealed class HotSalesTester : HotSalesItemPickerTesterBase, ITesterHandler
{
    private const int EntriesInARow = 4,
        NoSlot = -1;

    private static HotSalesTester? _instance;

    private readonly List<TesterMemoryItem> _log = [];
    private readonly List<string> _removedTasks = [],
        _removedWishes = [],
        _removedProducts = [];
    private int _slot = NoSlot;

    /// <summary>Where in the choice something happened: the step, then R for removed, E for an exception and S for success.</summary>
    public enum TestCodes
    {
        NONE,
        REMOVE_CODE_1R1,
        REMOVE_CODE_1R2,
        EXCEPTION_CODE_1E1,
        EXCEPTION_CODE_1E2,
        SUCCESS_CODE_1S,
        REMOVE_CODE_2R1,
        REMOVE_CODE_2R2,
        REMOVE_CODE_2R3,
        REMOVE_CODE_2R4,
        SUCCESS_CODE_2S,
        EXCEPTION_CODE_3E1,
        EXCEPTION_CODE_3E2,
        SUCCESS_CODE_3S,
        REMOVE_CODE_4R1,
        REMOVE_CODE_4R2,
        REMOVE_CODE_4R3,
        REMOVE_CODE_4R4,
        REMOVE_CODE_4R5,
        EXCEPTION_CODE_4E1,
        SUCCESS_CODE_4S,
        SUCCESS_CODE_5S,
        SUCCESS_CODE_6S,
        SUCCESS_CODE_7S,
    }

    public static HotSalesTester Instance => _instance ??= new();

    public IReadOnlyList<TesterMemoryItem> GetMemoryItems() => _log;

    /// <summary>Nothing on these pages runs out.</summary>
    public long GetRemainingTime() => 0;

    /// <summary>"1R1" of "REMOVE_CODE_1R1".</summary>
    public static string ExtractCodePart(TestCodes code) => code.ToString().Split('_') is [.., _, _, var part] ? part : "";

    public override void Start()
    {
        _log.Clear();
        _removedTasks.Clear();
        _slot = NoSlot;
    }

    public override void StartForSlot(HotSalesSlotConfig slot)
    {
        _slot = slot.Properties.SlotID;
        _removedWishes.Clear();
        _removedProducts.Clear();
    }

    public override void Remove_1R1_AddRemoveCompletedBoardTaskItem(BoardTaskItem? task) =>
        Remove(_removedTasks, task?.TaskNo, TestCodes.REMOVE_CODE_1R1);

    public override void Remove_1R2_AddRemoveDoneableBoardTaskItem(BoardTaskItem? task) =>
        Remove(_removedTasks, task?.TaskNo, TestCodes.REMOVE_CODE_1R2);

    public override void Exception_1E1_NoBoardTaskAvailable() =>
        Note(TestCodes.EXCEPTION_CODE_1E1, "Board Task Interval", "No Task Close Slot!");

    public override void Exception_1E2_MaxIntegerStartTask() =>
        Note(TestCodes.EXCEPTION_CODE_1E2, "Board Task Interval", "No Completed Task and Active Task");

    public override void Success_1S_BoardTaskListFound(List<BoardTaskItem> tasks) =>
        Note(
            TestCodes.SUCCESS_CODE_1S,
            "Board Task Interval",
            $"[{tasks[0].TaskNo}, {tasks[^1].TaskNo}]\nRemove Tasks: \n{List(_removedTasks)}"
        );

    public override void Remove_2R1_ItemIsAlreadySelected(ItemInfo item) => Remove(_removedWishes, item, TestCodes.REMOVE_CODE_2R1);

    public override void Remove_2R2_ItemIsAlreadySelected(ItemInfo item) => Remove(_removedWishes, item, TestCodes.REMOVE_CODE_2R2);

    public override void Remove_2R3_ItemIsNotInValueList(ItemInfo item) => Remove(_removedWishes, item, TestCodes.REMOVE_CODE_2R3);

    public override void Remove_2R4_ItemSetIsNotInCatalogue(ItemInfo item) => Remove(_removedWishes, item, TestCodes.REMOVE_CODE_2R4);

    public override void Success_2S_ItemValueListFound(List<ItemInfo> items, HotSalesRankService ranks) =>
        Note(
            TestCodes.SUCCESS_CODE_2S,
            "Value List",
            List(items.Select(item => ranks.TryGetItemConfig(item, out var value) ? $"({item}, {value})" : "SHOULD NOT HAPPEN"))
                + $"\nRemove Items: \n{List(_removedWishes)}"
        );

    public override void Exception_3E1_NoEligibleItemOnValueListWithRandom(ItemInfo random) =>
        Note(TestCodes.EXCEPTION_CODE_3E1, "Value List Next Item", $"Value List Empty:!\nRandom Item: {random}");

    public override void Exception_3E2_NoAvailableSetForRandomOnValueList() =>
        Note(TestCodes.EXCEPTION_CODE_3E2, "Value List Next Item", "No Random Item Close Slot!");

    public override void Success_3S_ItemFoundOnValueList(ItemInfo item)
    {
        Note(TestCodes.SUCCESS_CODE_3S, "Value List Next Item", $"Selected Item: ({item})");
        _removedProducts.Clear();
    }

    public override void Remove_4R1_ItemIsNotInCatalogue(ItemInfo item) => Remove(_removedProducts, item, TestCodes.REMOVE_CODE_4R1);

    public override void Remove_4R2_ItemIsAlreadySelected(ItemInfo item) => Remove(_removedProducts, item, TestCodes.REMOVE_CODE_4R2);

    public override void Remove_4R3_ItemIsLocked(ItemInfo item) => Remove(_removedProducts, item, TestCodes.REMOVE_CODE_4R3);

    public override void Remove_4R4_ItemIsNotRewarded(ItemInfo item) => Remove(_removedProducts, item, TestCodes.REMOVE_CODE_4R4);

    public override void Remove_4R5_ItemIsNotInRangeOrDoesntExits(ItemInfo item) =>
        Remove(_removedProducts, item, TestCodes.REMOVE_CODE_4R5);

    public override void Exception_4E1_NoEligibleItem(int targetLowLevel, int targetHighLevel) =>
        Note(
            TestCodes.EXCEPTION_CODE_4E1,
            "Catalogue Search",
            $"TargetLevels: [{targetLowLevel}, {targetHighLevel}]\nCatalogue Empty!\nRemove Items: \n{List(_removedProducts)}"
        );

    public override void Success_4S_CatalogueSearch(List<HotSalesProduct> catalogue, int targetLowLevel, int targetHighLevel) =>
        Note(
            TestCodes.SUCCESS_CODE_4S,
            "Catalogue Search",
            $"TargetLevels: [{targetLowLevel}, {targetHighLevel}]\n{List(catalogue.Select(product => $"({product.ItemInfo})"))}\n"
                + $"Remove Items: \n{List(_removedProducts)}"
        );

    public override void Success_5S_Randomizer(List<HotSalesProduct> catalogue, int randomizer) =>
        Note(
            TestCodes.SUCCESS_CODE_5S,
            "Randomizer",
            $"{List(catalogue.Select((product, index) => $"({product.ItemInfo}, {index})"))}\nRandomizerIndex: {randomizer}"
        );

    public override void Success_6S_FinishSlot(ItemInfo result) =>
        Note(TestCodes.SUCCESS_CODE_6S, "Slot Result", $"Selected Item {result}");

    public override void Success_7S_Summary(List<HotSalesSlot> slots) =>
        _log.Add(new("Summary", string.Concat(slots.Select(slot => $"{slot}\n"))));

    private static void Remove(List<string> removed, object? what, TestCodes code) => removed.Add($"({what}, {ExtractCodePart(code)})");

    private static string List(IEnumerable<string> entries) =>
        $"{{ {string.Join(",", entries.Select((entry, index) => index > 0 && index % EntriesInARow == 0 ? "\n" + entry : entry))} }}";

    private void Note(TestCodes code, string step, string text) => _log.Add(new($"SlotID: {_slot}\n[{ExtractCodePart(code)}]{step}", text));
}
