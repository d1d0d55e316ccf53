/*
 * Turns the collectables config into lookups by item. BalanceLoader calls Initialize on each
 * update of the active balance, and the finder methods then answer from the keys parsed there.
 * Until a complete config arrives, the dictionary is empty and both item keys have their default
 * value.
 */
using static RibbonRoom.CollectablesConfig;

namespace RibbonRoom;

/// <summary>Determines how much each currency item grants, and which currency items appear after merges and when bubbles burst.</summary>
public class CurrencyItemRules
{
    public const int CoinSetID = (int)CollectableType.Coin;

    private static readonly PerGame<CurrencyItemRules> CurrentInstance = new(static () => new());

    private readonly Dictionary<ItemInfo, CollectableItemConfig> _collectableConfigs = [];
    private ItemInfo _extraItemAfterMerge;
    private ItemInfo _itemLeftByDestroyedBubble;

    public static CurrencyItemRules Instance => CurrentInstance.Value;

    public CurrencyItemSettings? CurrencyItemSettings { get; private set; }

    public void Initialize(CurrencyItemSettings? collectableOverrides, CollectablesConfig? collectablesConfig)
    {
        CurrencyItemSettings = collectableOverrides;
        // If the config, one of the keys or the list is null, the items of an earlier call stay in
        // use, although the settings above are already replaced.
        if (collectablesConfig is not { ExtraItemIdOnBubble: { } onBubble, ExtraItemIdOnMerge: { } onMerge, CollectableItems: { } items })
            return;

        _extraItemAfterMerge = ItemKeyConverter.ParseItemInfo(onMerge);
        _itemLeftByDestroyedBubble = ItemKeyConverter.ParseItemInfo(onBubble);
        _collectableConfigs.Clear();
        foreach (var item in items)
        {
            var itemInfo = ItemKeyConverter.ParseItemInfo(item?.SetIDLevel);
            // If two entries have the same key, the first one stays.
            var isAdded = itemInfo != ItemInfo.Empty && _collectableConfigs.TryAdd(itemInfo, item!);
            if (!isAdded)
                LogManager.LogWarningAlways($"Collectable '{item?.SetIDLevel}' is skipped: its name is unreadable or taken");
        }
    }

    public BoardItemData? FindExtraItemAfterMerge(BoardData boardData) => boardData.GetItemData(_extraItemAfterMerge, skipWarning: true);

    public BoardItemData? FindItemLeftByDestroyedBubble(BoardData boardData) =>
        boardData.GetItemData(_itemLeftByDestroyedBubble, skipWarning: true);

    /// <summary>
    /// Needs an exact match of set and level, without the fallback to the first chain version that
    /// ItemConfigRegistry has.
    /// </summary>
    public CollectableItemConfig? FindCollectableConfig(int itemSetId, int level) =>
        _collectableConfigs.GetValueOrDefault(new(itemSetId, level));

    /// <summary>
    /// Compares only the set, so a coin of any level counts.
    /// </summary>
    public bool DoDestroyedBubblesLeaveCoins() => _itemLeftByDestroyedBubble.SetID == CoinSetID;
}
