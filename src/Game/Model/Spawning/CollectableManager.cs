/*
 * Holds the balance records of currency items and the two extra items that a merge or a finished
 * bubble can leave behind, in one shared instance made at first access. Initialize fills it from
 * the balance model, and the Find methods only read what it stored. Until a complete model has
 * arrived, no currency item has a record.
 */
using static RibbonRoom.BalanceCollectableConfigModel;

namespace RibbonRoom;

/// <summary>The amounts that currency items grant, and the currency items that merges and burst bubbles leave behind.</summary>
public class CollectableManager
{
    public const int CoinSetID = (int)CollectableType.Coin;

    private static CollectableManager? _instance;

    private readonly Dictionary<ItemInfo, BalanceCollectableItemModel> _collectableConfigs = [];
    private ItemInfo _collectableOnMerge;
    private ItemInfo _collectableOnBubbleFinished;

    public static CollectableManager Instance => _instance ??= new();

    public CollectableOverrides? CollectableOverrides { get; private set; }

    public void Initialize(CollectableOverrides? collectableModel, BalanceCollectableConfigModel? balanceCollectableModel)
    {
        CollectableOverrides = collectableModel;
        // An incomplete model leaves the earlier records and extra items in force, although the
        // overrides above are already replaced, even by null.
        if (
            balanceCollectableModel
            is not { ExtraItemIdOnBubble: { } onBubble, ExtraItemIdOnMerge: { } onMerge, CollectableItems: { } items }
        )
            return;

        _collectableOnMerge = ItemKeyParser.ParseItemInfo(onMerge);
        _collectableOnBubbleFinished = ItemKeyParser.ParseItemInfo(onBubble);
        _collectableConfigs.Clear();
        foreach (var item in items)
        {
            var kind = ItemKeyParser.ParseItemInfo(item?.SetIDLevel);
            // Of two records for the same item the first stays; the second is only logged.
            var isAdded = kind != ItemInfo.Empty && _collectableConfigs.TryAdd(kind, item!);
            if (!isAdded)
                LogManager.LogWarningAlways($"Collectable '{item?.SetIDLevel}' is skipped: its name is unreadable or taken");
        }
    }

    public BoardItemData? FindExtraItemForMerge(BoardData boardData) => boardData.GetExactItemData(_collectableOnMerge, skipWarning: true);

    public BoardItemData? FindExtraItemForBubble(BoardData boardData) =>
        boardData.GetExactItemData(_collectableOnBubbleFinished, skipWarning: true);

    public BalanceCollectableItemModel? FindCollectableConfig(int setID, int level) =>
        _collectableConfigs.GetValueOrDefault(new(setID, level));

    /// <summary>
    /// Compares the set alone, so a coin of any level counts.
    /// </summary>
    public bool ShouldOverrideTutorialText46() => _collectableOnBubbleFinished.SetID == CoinSetID;
}
