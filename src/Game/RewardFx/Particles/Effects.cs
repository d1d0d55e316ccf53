namespace RibbonRoom;

/// <summary>Starts the authored effects. They are views measured in screen units, whatever they are put under.</summary>
public static class Effects
{
    private const int TutorialSortingOrder = 30;

    public static Vector2 ScreenToWorldScale => new(1 / Screen.UnitsPerWorldUnit);

    /// <summary>Plays an effect at a place in the world; a burst removes itself when it is over.</summary>
    public static Node Play(string viewName, Vector2 worldPosition, Node? parent = null)
    {
        var effect = Views.Create(viewName, parent);
        effect.WorldScale = ScreenToWorldScale;
        effect.WorldPosition = worldPosition;
        KeepAboveParentLayer(effect, parent);
        return effect;
    }

    /// <summary>Plays an effect over a counter or an icon that was hit. A popup that opens meanwhile covers both.</summary>
    public static void PlayInFrontOf(string viewName, Node target)
    {
        var (layer, order) = Sorting.GetLayerAndOrder(target);
        SortingLayerManager.SetSortingData(Play(viewName, target.WorldRect.Center), layer, order + 1);
    }

    /// <summary>Puts an effect in the middle of a node, to move and grow with it. Items are measured in cells, also on a board in a popup.</summary>
    public static Node Attach(string viewName, Node parent)
    {
        var effect = Views.Create(viewName, parent);
        if (parent.GetComponentInParents<ScreenSpace>() is null || parent.GetComponentInParents<ItemControllerBase>() is not null)
            effect.Scale = ScreenToWorldScale;
        KeepAboveParentLayer(effect, parent);
        return effect;
    }

    /// <summary>
    /// An effect names the layer that suits the main board. On a board that lies above that, in a popup, it keeps its order among the items.
    /// </summary>
    private static void KeepAboveParentLayer(Node effect, Node? parent)
    {
        var sorting = effect.GetComponent<Sorting>();
        if (parent == null || sorting?.Layer == null)
            return;
        int effectLayer = Sorting.Layers.IndexOf(sorting.Layer);
        int parentLayer = Sorting.Layers.IndexOf(Sorting.GetLayerAndOrder(parent).Layer);
        if (effectLayer < parentLayer)
            sorting.SetLayerAndOrder(layer: null, sorting.Order);
    }

    /// <summary>During a lesson the board lies under a dim sheet, and its effects must not.</summary>
    public static Node ShowAboveTutorial(this Node effect)
    {
        if (SceneController.Instance?.CurrentState == SceneController.State.TUTORIAL)
            SortingLayerManager.SetSortingData(effect, SortingLayer.Default, TutorialSortingOrder);
        return effect;
    }
}
