namespace RibbonRoom;

/// <summary>Which of the popup screens a popup lies on.</summary>
public enum PopupParentType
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
    public PopupSortingOrder PopupSortingOrder { get; private set; }
    public PopupParentType PopupParentType { get; set; }
    public BasePopup? ActivePopup { get; private set; }
    public PopupBackgroundView? ActiveBackground { get; set; }

    public void Inject(BasePopup basePopup) => (basePopup.Layer, ActivePopup) = (this, basePopup);

    public void SetSortingLayer(PopupSortingOrder order)
    {
        PopupSortingOrder = order;
        Node.Name = $"Layer {order}";
        SortingLayerManager.SetObjectSortingData(Node, SortingLayer.Popup, (int)order);
    }

    /// <summary>The orders that a popup's parts have on the "Popup" layer count from that of its layer.</summary>
    public void SetPopupSortingLayer(BasePopup basePopup)
    {
        foreach (var sorting in basePopup.Node.GetAllInChildren<Sorting>())
            if (sorting.Layer == nameof(SortingLayer.Popup))
                basePopup.SetSortingLayerWithBase(sorting.Node, sorting.Order);
    }

    public void ResetContainer() => (ActivePopup, ActiveBackground) = (null, null);
}
