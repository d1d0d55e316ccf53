/*
 * Parses the balance's collectable entries into a lookup by set and level, together with the two
 * items that a merge and a burst bubble leave behind. Init fills all of this and the getters only
 * read it. Until an Init with a complete balance has run, the lookup is empty and both extra items
 * are default values.
 */
using static VevazAzovaz.RemoteConfig.BalanceCollectableConfigModel;

namespace VevazAzovaz.Model;

/// <summary>What the collectables pay, and which ones merges and burst bubbles leave behind.</summary>
public class VeskCollectableManager : VeskManagerBase
{
    public const int CoinSetID = (int)CollectableType.Coin;

    private static VeskCollectableManager? _instance;

    private readonly Dictionary<ItemInfo, BalanceCollectableItemModel> _collectableConfigs = [];
    private ItemInfo _collectableOnDezovItem;
    private ItemInfo _collectableOnBubbleFinished;

    public static VeskCollectableManager Instance => _instance ??= new();

    public VeskCollectableConfigModel? VeskCollectableConfigModel { get; private set; }

    public void Init(VeskCollectableConfigModel? collectableModel, BalanceCollectableConfigModel? balanceCollectableModel)
    {
        VeskCollectableConfigModel = collectableModel;
        // If the balance or one of these three values is null, the earlier lookup and extra items
        // stay, although the config model above is already replaced.
        if (
            balanceCollectableModel
            is not { ExtraItemIdOnBubble: { } onBubble, ExtraItemIdOnDezov: { } onMerge, CollectableItems: { } items }
        )
            return;

        _collectableOnDezovItem = StringUtils.ParseSetIDAndLevelItemInfo(onMerge);
        _collectableOnBubbleFinished = StringUtils.ParseSetIDAndLevelItemInfo(onBubble);
        _collectableConfigs.Clear();
        foreach (var item in items)
        {
            var kind = StringUtils.ParseSetIDAndLevelItemInfo(item?.SetIDLevel);
            // The first entry of a kind stays; a second one with the same set and level is only
            // logged.
            if (kind == ItemInfo.Empty || !_collectableConfigs.TryAdd(kind, item!))
                LogManager.LogWarningAll($"Collectable '{item?.SetIDLevel}' is skipped: its name is unreadable or taken");
        }
    }

    public BoardItemData? GetExtraItemOnDezov(BoardData boardData) => boardData.GetBoardItemDataFallback(_collectableOnDezovItem, true);

    public BoardItemData? GetExtraItemOnBubble(BoardData boardData) =>
        boardData.GetBoardItemDataFallback(_collectableOnBubbleFinished, true);

    /// <summary>
    /// Null when the balance lists no such set and level.
    /// </summary>
    public BalanceCollectableItemModel? GetVeskCollectableConfigModel(int setID, int level) =>
        _collectableConfigs.GetValueOrDefault(new(setID, level));

    /// <summary>
    /// Compares only the set, so a coin of any level counts.
    /// </summary>
    public bool IsOverrideTutorialTextStep46() => _collectableOnBubbleFinished.SetID == CoinSetID;
}
