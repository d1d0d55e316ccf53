/*
 * Shows one item of a pick box as a card, with a button to choose it and another that opens its
 * details. The owner passes in the action for choosing and sets the selection mark.
 */
namespace RibbonRoom;

/// <summary>One of the cards to choose from in a pick box.</summary>
public sealed class PickBoxOption : Component
{
    public Button Button = null!;
    public Button InfoButton = null!;
    public Picture ItemImage = null!;
    public Label ItemName = null!;
    public Node Selection = null!;

    /// <summary>
    /// Call this once per card, because each call adds further click handlers.
    /// </summary>
    public void Show(BoardItemData? item, Action chosen)
    {
        Node.SetActive(item is not null);
        ItemImage.Sprite = item?.Image;
        ItemName.Text = Localizer.Instance.GetLocalizedBoardItemSting(item);
        Button.Clicked += chosen;
        if (item is not null)
            InfoButton.Clicked += () => PopupManager.Open<ItemInfoPickBoxPopup>(popup => popup.Initialize(item));
        SetSelected(false);
    }

    public void SetSelected(bool selected)
    {
        Selection.SetActive(selected);
        // Only selecting plays the animation, so the initial SetSelected(false) stays still.
        if (selected)
            AnimationLoop.Named("Punch").StartAnim(ItemImage.Node);
    }
}
