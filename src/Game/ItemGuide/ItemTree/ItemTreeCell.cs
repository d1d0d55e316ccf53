/*
 * Displays an item with a look that depends on where the cell stands and on whether the player has
 * discovered the item. SetItem must come first, because it stores the item and discovery state
 * that the Show methods read. One Show method then chooses opacity, background and extra marks.
 */
namespace RibbonRoom;

/// <summary>One item in the item information, discovered or not.</summary>
public sealed class ItemTreeCell : Component
{
    private const float UndiscoveredAlpha = 0.4f;

    public Node ArrowToNextItem = null!,
        QuestionMark = null!,
        SelectionFrame = null!,
        LightBackground = null!,
        SpawnerInfoButton = null!;
    public Picture ItemImage = null!,
        EnergyImage = null!;
    public Label SpawnChanceText = null!;

    private DiscoverableItem.Type _itemDiscoveryState;

    public BoardItemData Item { get; private set; } = null!;

    private bool IsDiscovered => _itemDiscoveryState is DiscoverableItem.Type.Discovered or DiscoverableItem.Type.RewardCollectable;

    public void SetItem(BoardItemData item)
    {
        Item = item;
        ItemImage.Sprite = item.Image;
        var board = CurrentGame.ShownBoardData;
        var isEventItem = board.IsEventBoard() && board.BoardItemDictionary.ContainsKey(item.SetID);
        // Event items show the event's own energy picture, if it has one.
        if (isEventItem && board.EnergyTopUI != null)
            EnergyImage.Sprite = board.EnergyTopUI;
        // Without a collection handler the state is the enum's default value.
        _itemDiscoveryState = ItemCollectionHandler.Current?.GetDiscoveryState(item.ToItemInfo()) ?? default;
    }

    public void ShowInMergeChain(bool isSelected, bool hasArrow)
    {
        // An unknown item becomes a question mark. One that is known but not yet discovered keeps
        // its picture, faded to 0.4.
        var isHidden = _itemDiscoveryState == DiscoverableItem.Type.Unknown;
        UpdateAlphaAndBackground(IsDiscovered, IsDiscovered);
        ItemImage.Node.Active = !isHidden;
        QuestionMark.Active = isHidden;
        ArrowToNextItem.Active = hasArrow;
        SelectionFrame.Active = isSelected && !isHidden;
        // Must follow UpdateAlphaAndBackground, which sets this flag from the item type. This step
        // can only switch it off.
        EnergyImage.Node.Active &= IsDiscovered;
        SpawnerInfoButton.Active = isSelected && IsDiscovered && Item.IsAutoSpawner();
    }

    public void ShowWithSpawnChance(string chanceText)
    {
        // Always opaque, whatever the discovery state.
        UpdateAlphaAndBackground(isOpaque: true, hasLightBackground: true);
        SpawnChanceText.Text = chanceText;
        SpawnChanceText.Node.Active = true;
    }

    public void ShowAsSpawnedItemOrSource() => UpdateAlphaAndBackground(IsDiscovered, hasLightBackground: false);

    public void ShowAsItemSpawnedByNextLevel() => UpdateAlphaAndBackground(isOpaque: true, hasLightBackground: false);

    public void OnSpawnerInfoClicked() => PopupManager.Open<AutoSpawnerInfoPopup>(popup => popup.Initialize(Item));

    private void UpdateAlphaAndBackground(bool isOpaque, bool hasLightBackground)
    {
        LightBackground.Active = hasLightBackground;
        ItemImage.Alpha = EnergyImage.Alpha = isOpaque ? 1 : UndiscoveredAlpha;
        // The energy picture marks tap spawners, and perishable spawners only if their config uses
        // energy.
        EnergyImage.Node.Active = Item is TapSpawnerBoardItem || Item is PerishableSpawnerBoardItem { Config.UsesEnergy: true };
    }
}
