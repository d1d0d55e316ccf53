/*
 * Keeps the strings that identify nodes by tag and pools by key in one place, so that the code
 * that sets one and the code that compares it share a spelling. The values all differ and must
 * stay so, or two buttons or pools could no longer be told apart. ObjectPooler writes its key into
 * the same Tag property that the button checks read.
 */
namespace VevazAzovaz.Ui;

/// <summary>The tags of the board's buttons and the keys of the shared pools.</summary>
public static class TagManager
{
    public const string InventoryButtonTag = "InventoryButton";
    public const string SellButton = "SellButton";
    public const string RefillButton = "RefillButton";
    public const string PoolRaceBagelHare = "PoolRaceBagelHare";
    public const string WarningText = "WarningText";
    public const string ItemController = "ItemController";
    public const string ItemSpawnerClock = "ItemSpawnerClock";
    public const string ItemDialogue = "ItemDialogue";
    public const string ItemTick = "ItemTick";
    public const string ItemProgressBar = "ItemProgressBar";
    public const string ItemMaxBadge = "ItemMaxBadge";
    public const string ItemDebug = "ItemDebug";
    public const string ItemBox = "ItemBox";
    public const string ItemLock = "ItemLock";
    public const string ItemTreasureBoxUnlock = "ItemTreasureBoxUnlock";
    public const string ItemSpawnerEnergy = "ItemSpawnerEnergy";
    public const string ItemProgressText = "ItemProgressText";
    public const string ItemTreasureBoxOpenSprite = "ItemTreasureBoxOpenSprite";
    public const string ItemTreasureBoxOpened = "ItemTreasureBoxOpened";
    public const string ItemBubble = "ItemBubble";
    /// <summary>
    /// The prefix keeps these keys apart from their namesakes above, such as ItemBox and
    /// MiniBoardItemBox.
    /// </summary>
    public const string MiniBoardCellController = "MiniBoardCellController";
    public const string MiniBoardItemController = "MiniBoardItemController";
    public const string MiniBoardItemBox = "MiniBoardItemBox";
    public const string MiniBoardItemDebug = "MiniBoardItemDebug";
    public const string MiniBoardItemLock = "MiniBoardItemLock";
    public const string MiniBoardItemMaxBadge = "MiniBoardItemMaxBadge";
    public const string MiniBoardItemRewardIcon = "MiniBoardItemRewardIcon";
    public const string MiniBoardItemRewardHolderIcon = "MiniBoardItemRewardHolderIcon";

    /// <summary>
    /// An exact, case-sensitive comparison. A copy that ObjectPooler has tagged with another key
    /// does not pass.
    /// </summary>
    public static bool IsInventoryButton(Node node) => node.Tag == InventoryButtonTag;

    public static bool IsSellButton(Node node) => node.Tag == SellButton;
}
