namespace RibbonRoom;

/// <summary>Which of the popup screens a popup lies on.</summary>
public enum PopupScreenType
{
    Default,
    HeightScaled,
    World,
}

/// <summary>The drawing orders that a popup's layer can get.</summary>
public enum PopupSortingOrder
{
    PopupSortingOrder_1 = 100,
    PopupSortingOrder_2 = 200,
    PopupSortingOrder_3 = 300,
    PopupSortingOrder_4 = 400,
    PopupSortingOrder_5 = 500,
}

/// <summary>The pooled full-screen layer that holds one open popup and its dim.</summary>
public sealed class PopupLayerContainer : Component
{
    public PopupSortingOrder SortingOrder { get; private set; }
    public PopupScreenType PopupScreenType { get; set; }
    public BasePopup? ActivePopup { get; private set; }
    public PopupBackgroundView? ActiveBackground { get; set; }

    public void SetPopup(BasePopup popup) => (popup.Layer, ActivePopup) = (this, popup);

    public void SetSortingOrder(PopupSortingOrder order)
    {
        SortingOrder = order;
        Node.Name = $"Layer {order}";
        SortingLayerManager.SetSortingData(Node, SortingLayer.Popup, (int)order);
    }

    /// <summary>The orders that a popup's parts have on the "Popup" layer count from that of its layer.</summary>
    public void MovePopupPartsToLayerOrder(BasePopup popup)
    {
        foreach (var sorting in popup.Node.GetComponentsInChildren<Sorting>())
            if (sorting.Layer == nameof(SortingLayer.Popup))
                popup.SetSortingAbovePopup(sorting.Node, sorting.Order);
    }

    public void ClearPopup() => (ActivePopup, ActiveBackground) = (null, null);
}
