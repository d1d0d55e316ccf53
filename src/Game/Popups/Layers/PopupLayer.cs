namespace RibbonRoom;

/// <summary>The kinds of popup containers. They determine how the popups in them are scaled and placed.</summary>
public enum PopupContainerType
{
    Default,
    HeightScaled,
    World,
}

public enum PopupSortingOrder
{
    PopupSortingOrder_1 = 100,
    PopupSortingOrder_2 = 200,
    PopupSortingOrder_3 = 300,
    PopupSortingOrder_4 = 400,
    PopupSortingOrder_5 = 500,
}

/// <summary>The full-screen node that contains one open popup and its dim background. Layers are pooled.</summary>
public sealed class PopupLayer : Component
{
    public PopupSortingOrder SortingOrder { get; private set; }
    public PopupContainerType PopupContainerType { get; set; }
    public BasePopup? ActivePopup { get; private set; }
    public PopupBackgroundView? ActiveBackground { get; set; }

    public void SetPopup(BasePopup popup) => (popup.Layer, ActivePopup) = (this, popup);

    public void SetSortingOrder(PopupSortingOrder order)
    {
        SortingOrder = order;
        Node.Name = $"Layer {order}";
        SortingLayerManager.SetLayerAndOrder(Node, SortingLayer.Popup, (int)order);
    }

    /// <summary>Draws all parts of the popup in this layer. The parts keep their order relative to each other.</summary>
    public void MovePopupPartsToLayer(BasePopup popup)
    {
        foreach (var sorting in popup.Node.GetComponentsInChildren<Sorting>())
            if (sorting.Layer == SortingLayer.Popup)
                popup.SetSortingAbovePopup(sorting.Node, sorting.Order);
    }

    public void ClearPopupReferences() => (ActivePopup, ActiveBackground) = (null, null);
}
