/*
 * Displays one offered item and reports a press through the callback given to Show. It does not
 * select itself: its owner decides and answers through SetSelected.
 */
namespace RibbonRoom;

/// <summary>One of the items that a pick box offers.</summary>
public sealed class PickBoxOption : Component
{
    public Button Button = null!;
    public Button InfoButton = null!;
    public Picture ItemImage = null!;
    public Label ItemNameText = null!;
    public Node SelectionFrame = null!;

    public void Show(BoardItemData? item, Action onSelected)
    {
        Node.SetActive(item is not null);
        ItemImage.Sprite = item?.Image;
        ItemNameText.Text = Localizer.Instance.GetItemName(item);
        // Handlers are added, not replaced, so Show should run once per option; after a second
        // call, one press would run both callbacks.
        Button.Clicked += onSelected;
        if (item is not null)
            InfoButton.Clicked += () => PopupManager.Open<PickBoxItemInfoPopup>(popup => popup.Initialize(item));
        SetSelected(false);
    }

    public void SetSelected(bool isSelected)
    {
        SelectionFrame.SetActive(isSelected);
        if (isSelected)
            AnimationPreset.GetByName("Punch").StartAnimation(ItemImage.Node);
    }
}
