namespace RibbonRoom;

/// <summary>
/// Plays the configured visual effects. Their views define all sizes in screen units, which are converted when an effect appears in the
/// world.
/// </summary>
public static class VisualEffects
{
    private const int SortingOrderAboveTutorial = 30;

    public static Vector2 ScreenToWorldScale => new(1 / Screen.ScreenUnitsPerWorldUnit);

    /// <summary>Plays an effect at a world position. Short effects remove themselves.</summary>
    public static Node Play(string viewName, Vector2 worldPosition, Node? parent = null)
    {
        var effect = ViewFactory.Create(viewName, parent);
        effect.WorldScale = ScreenToWorldScale;
        effect.WorldPosition = worldPosition;
        RaiseToParentLayer(effect, parent);
        return effect;
    }

    /// <summary>Plays an effect in front of a counter or icon, but behind popups that open later.</summary>
    public static void PlayInFrontOf(string viewName, Node target)
    {
        var (layer, order) = Sorting.GetLayerAndOrder(target);
        SortingLayerManager.SetLayerAndOrder(Play(viewName, target.WorldRect.Center), layer, order + 1);
    }

    /// <summary>
    /// Adds an effect to the center of a node, so that it moves and scales with the node. Effects on items are measured in board cells.
    /// </summary>
    public static Node PlayAttachedTo(string viewName, Node parent)
    {
        var effect = ViewFactory.Create(viewName, parent);
        if (parent.GetComponentInParents<ScreenSpaceRoot>() is null || parent.GetComponentInParents<ItemControllerBase>() is not null)
            effect.Scale = ScreenToWorldScale;
        RaiseToParentLayer(effect, parent);
        return effect;
    }

    /// <summary>Draws the effect in its parent's layer if that layer is above the effect's own layer, for example in a popup.</summary>
    private static void RaiseToParentLayer(Node effect, Node? parent)
    {
        var sorting = effect.GetComponent<Sorting>();
        if (parent != null && sorting?.Layer < Sorting.GetLayerAndOrder(parent).Layer)
            sorting.SetLayerAndOrder(layer: null, sorting.Order);
    }

    /// <summary>Draws the effect above the dim background during a tutorial.</summary>
    public static Node ShowAboveTutorial(this Node effect)
    {
        if (BoardSceneController.Instance?.CurrentState == BoardSceneController.State.TUTORIAL)
            SortingLayerManager.SetLayerAndOrder(effect, SortingLayer.Default, SortingOrderAboveTutorial);
        return effect;
    }
}
