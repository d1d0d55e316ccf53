namespace RibbonRoom;

/// <summary>One item in the information popup, shown as well as the player knows it.</summary>
public sealed class ItemTreeCell : Component
{
    private const float BlurredAlpha = 0.4f;

    public Node Arrow = null!,
        QuestionMark = null!,
        SelectedFrame = null!,
        DiscoveredImage = null!,
        ItemDetailsPopupButton = null!;
    public Picture ItemImage = null!,
        EnergyImage = null!;
    public Label Percentage = null!;

    private ItemCollectionElement.Type _known;

    public BoardItemData Item { get; private set; } = null!;

    private bool IsFound => _known is ItemCollectionElement.Type.Discovered or ItemCollectionElement.Type.RewardCollectable;

    public void Inject(BoardItemData item)
    {
        (Item, ItemImage.Sprite) = (item, item.Image);
        if (
            CurrentGame.ShownBoardData is { EnergyTopUI: { } energy } board
            && board.IsEvent()
            && board.BoardItemDictionary.ContainsKey(item.SetID)
        )
            EnergyImage.Sprite = energy;
        _known = ItemCollectionHandler.Current?.GetDiscoverType(item.ToItemInfo()) ?? default;
    }

    public void Initialize(bool isSelected, bool hasArrow)
    {
        var isHidden = _known == ItemCollectionElement.Type.Unknown;
        Show(IsFound, IsFound);
        (ItemImage.Node.Active, QuestionMark.Active) = (!isHidden, isHidden);
        (Arrow.Active, SelectedFrame.Active) = (hasArrow, isSelected && !isHidden);
        EnergyImage.Node.Active &= IsFound;
        ItemDetailsPopupButton.Active = isSelected && IsFound && Item.IsAutoSpawner();
    }

    public void InitializeForChest(string percentage)
    {
        Show(isSharp: true, onLightGround: true);
        (Percentage.Text, Percentage.Node.Active) = (percentage, true);
    }

    public void InitializeForCreation() => Show(IsFound, onLightGround: false);

    public void InitializeForNexLevel() => Show(isSharp: true, onLightGround: false);

    public void DetailsClicked() => PopupManager.Open<AutoSpawnerDetailsPopup>(popup => popup.Initialize(Item));

    private void Show(bool isSharp, bool onLightGround)
    {
        DiscoveredImage.Active = onLightGround;
        ItemImage.Alpha = EnergyImage.Alpha = isSharp ? 1 : BlurredAlpha;
        EnergyImage.Node.Active = Item is BoardItemDefaultSpawner || Item is BoardItemPerishableSpawner { Config.UsesEnergy: true };
    }
}
